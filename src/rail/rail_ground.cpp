/**
 * The ground under rails: it lives, the sea reaches for it, and it can be reshaped.
 *
 * Grass grows over bare ground, then companies put up fences where no track leads on, and snow and desert cover both.
 */
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/autoslope.h"
#include "map/snow_line.h"
#include "map/water.h"
#include "rail/rail_cmd.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "settings/game_rules.h"
#include "viewport/viewport_func.h"

/* Snow, desert and fences. */

/** How high the highest track lies above the tile's base. */
static unsigned GetHeightOfTracks(Slope tileh, TrackBits tracks)
{
	switch (GetRailFoundation(tileh, tracks)) {
		case FOUNDATION_NONE: return IsSlopeWithThreeCornersRaised(tileh) ? TILE_HEIGHT : 0;
		case FOUNDATION_INCLINED_X:
		case FOUNDATION_INCLINED_Y: return IsSteepSlope(tileh) ? TILE_HEIGHT : 0;
		case FOUNDATION_STEEP_LOWER: return TILE_HEIGHT;
		default: return IsSteepSlope(tileh) ? 2 * TILE_HEIGHT : TILE_HEIGHT;
	}
}

/** Whether a foundation lifts one half of the tile above the other. */
static bool LiftsOneHalf(Foundation f) { return f == FOUNDATION_STEEP_BOTH || IsNonContinuousFoundation(f); }

/** RAIL_GROUND_BARREN where no snow lies. */
static RailGroundType GetSnow(TileIndex tile)
{
	unsigned z;
	const Slope tileh = GetTileSlope(tile, &z);
	if (!IsPlainRail(tile)) {
		if (tileh != SLOPE_FLAT) z += TILE_HEIGHT;
		return z > GetSnowLine() ? RAIL_GROUND_ICE_DESERT : RAIL_GROUND_BARREN;
	}

	const TrackBits tracks = GetTrackBits(tile);
	z += GetHeightOfTracks(tileh, tracks);
	if (z <= GetSnowLine()) return RAIL_GROUND_BARREN;
	const bool only_upper_half = LiftsOneHalf(GetRailFoundation(tileh, tracks)) && z - TILE_HEIGHT == GetSnowLine();
	return only_upper_half ? RAIL_GROUND_HALF_SNOW : RAIL_GROUND_ICE_DESERT;
}

namespace {

/** An edge along which a company may put up a fence. */
struct FencedEdge {
	DiagDirection edge;
	TrackBits diagonal;  ///< two tracks that both stay away from the edge
	TrackBits along;     ///< the straight track beside it
	TrackBits none_of;   ///< tracks that come too close to it
	TrackBits behind[2]; ///< single tracks beyond the edge that stay away from it, too
	RailGroundType fence;
	RailGroundType other; ///< the fence on the opposite side, if there is one
	RailGroundType both;
};

} // namespace

static constexpr FencedEdge FENCED_EDGES[] = {
	{DIAGDIR_NW, TRACK_BIT_LOWER | TRACK_BIT_RIGHT, TRACK_BIT_X, TRACK_BIT_3WAY_NW, {TRACK_BIT_UPPER, TRACK_BIT_LEFT},
		RAIL_GROUND_FENCE_NW, RAIL_GROUND_FENCE_SE, RAIL_GROUND_FENCE_SENW},
	{DIAGDIR_SE, TRACK_BIT_UPPER | TRACK_BIT_LEFT, TRACK_BIT_X, TRACK_BIT_3WAY_SE, {TRACK_BIT_LOWER, TRACK_BIT_RIGHT},
		RAIL_GROUND_FENCE_SE, RAIL_GROUND_FENCE_NW, RAIL_GROUND_FENCE_SENW},
	{DIAGDIR_NE, TRACK_BIT_LOWER | TRACK_BIT_LEFT, TRACK_BIT_Y, TRACK_BIT_3WAY_NE, {TRACK_BIT_UPPER, TRACK_BIT_RIGHT},
		RAIL_GROUND_FENCE_NE, RAIL_GROUND_FENCE_SW, RAIL_GROUND_FENCE_NESW},
	{DIAGDIR_SW, TRACK_BIT_UPPER | TRACK_BIT_RIGHT, TRACK_BIT_Y, TRACK_BIT_3WAY_SW, {TRACK_BIT_LOWER, TRACK_BIT_LEFT},
		RAIL_GROUND_FENCE_SW, RAIL_GROUND_FENCE_NE, RAIL_GROUND_FENCE_NESW},
};

/** Whether a company's tracks end at an edge: behind it lies nothing of the company's that could belong to them. */
static bool EndsAtEdge(TileIndex tile, const FencedEdge &side)
{
	const TileIndex neighbour = TileAddWrap(tile, _tileoffs_by_diagdir[side.edge]);
	if (neighbour == INVALID_TILE || !IsTileType(neighbour, MP_RAILWAY)) return true;
	if (GetTileOwner(neighbour) != GetTileOwner(tile)) return true;
	const TrackBits behind = IsPlainRail(neighbour) ? GetTrackBits(neighbour) : TRACK_BIT_NONE;
	return behind == side.behind[0] || behind == side.behind[1];
}

static RailGroundType GetFences(TileIndex tile)
{
	const TrackBits tracks = GetTrackBits(tile);
	switch (tracks) {
		case TRACK_BIT_UPPER: return RAIL_GROUND_FENCE_UPPER;
		case TRACK_BIT_LOWER: return RAIL_GROUND_FENCE_LOWER;
		case TRACK_BIT_LEFT: return RAIL_GROUND_FENCE_LEFT;
		case TRACK_BIT_RIGHT: return RAIL_GROUND_FENCE_RIGHT;
		default: break;
	}

	RailGroundType ground = RAIL_GROUND_GRASS;
	for (const FencedEdge &side : FENCED_EDGES) {
		const bool beside = tracks == side.diagonal || ((tracks & side.along) != 0 && (tracks & side.none_of) == 0);
		if (beside && EndsAtEdge(tile, side)) ground = ground == side.other ? side.both : side.fence;
	}
	return ground;
}

static RailGroundType GetNextGround(TileIndex tile)
{
	if (GetClimate() == CLIMATE_ARCTIC) {
		const RailGroundType snow = GetSnow(tile);
		if (snow != RAIL_GROUND_BARREN) return snow;
	}
	if (GetClimate() == CLIMATE_TROPIC && GetTropicZone(tile) == TROPICZONE_DESERT) {
		return RAIL_GROUND_ICE_DESERT;
	}
	const bool grass_first = !IsPlainRail(tile) || GetRailGroundType(tile) == RAIL_GROUND_BARREN;
	return grass_first ? RAIL_GROUND_GRASS : GetFences(tile);
}

void TileLoop_Track(TileIndex tile)
{
	if (GetRailGroundType(tile) == RAIL_GROUND_WATER) {
		TileLoop_Water(tile);
		return;
	}
	const RailGroundType ground = GetNextGround(tile);
	if (ground == GetRailGroundType(tile)) return;
	SetRailGroundType(tile, ground);
	MarkTileDirtyByTile(tile);
}

/* The sea. */

static void CoverHalfWithWater(TileIndex tile)
{
	SetRailGroundType(tile, RAIL_GROUND_WATER);
	MarkTileDirtyByTile(tile);
}

/** The track at the low corner is lost; the one at the raised corner stays on its half. */
static bool FloodLowHalf(TileIndex tile, Slope tileh)
{
	const TrackBits low = _corner_to_trackbits[OppositeCorner(GetHighestSlopeCorner(tileh))];
	const TrackBits left = GetTrackBits(tile) & ~low;
	const bool removed = left != GetTrackBits(tile);
	if (removed) {
		const ActAs sea(OWNER_WATER);
		const TrackPiece piece{FindFirstTrack(low)};
		if (DoCommand(tile, piece, DCF_EXECUTE, CMD_REMOVE_SINGLE_RAIL).Failed()) return false;
	}

	if (left == TRACK_BIT_NONE) {
		MakeShore(tile);
		MarkTileDirtyByTile(tile);
		return true;
	}
	if (!LiftsOneHalf(GetRailFoundation(tileh, left))) return removed;
	CoverHalfWithWater(tile);
	return true;
}

bool FloodHalftile(TileIndex tile)
{
	if (GetRailGroundType(tile) == RAIL_GROUND_WATER) return false;
	Slope tileh = GetTileSlope(tile);
	if (IsSlopeWithOneCornerRaised(tileh)) return FloodLowHalf(tile, tileh);

	/* The foot of a slope gets wet unless a foundation keeps it dry. */
	const unsigned rise = ApplyFoundationToSlope(GetRailFoundation(tileh, GetTrackBits(tile)), &tileh);
	if (rise != 0 || !(IsSteepSlope(tileh) || IsSlopeWithThreeCornersRaised(tileh))) return false;
	CoverHalfWithWater(tile);
	return true;
}

/* Reshaping. */

namespace {

/** A tile's land before or after it changes. */
struct Land {
	unsigned z;
	Slope tileh;

	/** What a foundation for these tracks makes of it. */
	Land Under(TrackBits tracks) const
	{
		Land top = *this;
		top.z += ApplyFoundationToSlope(GetRailFoundation(this->tileh, tracks), &top.tileh);
		return top;
	}
	unsigned HeightAt(Corner corner) const
	{
		return this->z + GetSlopeZInCorner(RemoveHalftileSlope(this->tileh), corner);
	}

	bool operator==(const Land &) const = default;
};

} // namespace

static bool AreFoundationsAdaptable() { return CanBuildOnSlopes() && AutoslopeEnabled(); }

/** Whether tracks keep their place while their foundation follows the land. */
static bool DoTracksStay(TileIndex tile, TrackBits tracks, const Land &before, const Land &after)
{
	if (!AreFoundationsAdaptable()) return false;
	if (CheckRailSlope(after.tileh, tracks, TRACK_BIT_NONE, tile).Failed()) return false;
	const Land top_before = before.Under(tracks);
	const Land top_after = after.Under(tracks);
	const Corner corner = GetCornerOfTrack(tracks);
	if (corner == CORNER_INVALID) return top_before == top_after;
	return top_before.HeightAt(corner) == top_after.HeightAt(corner);
}

/** Whether a single track around a corner isn't touched: only the corner opposite to it moves. */
static bool MovesOnlyFreeCorner(TrackBits tracks, const Land &before, const Land &after)
{
	const Corner corner = GetCornerOfTrack(tracks);
	if (corner == CORNER_INVALID) return false;
	const bool two_opposite_up = before.tileh == SLOPE_EW || before.tileh == SLOPE_NS;
	if (IsRailFoundation(GetRailFoundation(before.tileh, tracks)) && !two_opposite_up) return false;

	for (Corner c = CORNER_W; c < CORNER_END; ++c) {
		if (c != OppositeCorner(corner) && before.HeightAt(c) != after.HeightAt(c)) return false;
	}
	return true;
}

static CommandCost TerraformUnderTracks(TileIndex tile, DoCommandFlag flags, const Land &before, const Land &after)
{
	const TrackBits tracks = GetTrackBits(tile);
	const bool half_in_water = GetRailGroundType(tile) == RAIL_GROUND_WATER && IsSlopeWithOneCornerRaised(before.tileh);

	CommandCost cost(EXPENSES_CONSTRUCTION);
	if (!MovesOnlyFreeCorner(tracks, before, after)) {
		if (!DoTracksStay(tile, tracks, before, after)) return CommandCost(TXT_ERROR_REMOVE_TRACK_FIRST);
		cost.AddCost(_price[BPR_FOUNDATION_BUILD]);
		if (after.tileh == before.tileh) return cost;
	}
	if (half_in_water) cost.AddCost(_price[BPR_WATER_CLEAR]);
	if (flags & DCF_EXECUTE) SetRailGroundType(tile, RAIL_GROUND_BARREN);
	return cost;
}

/** Whether a depot keeps its height and its door. */
static bool DoesDepotStay(TileIndex tile, const Land &after)
{
	if (!AreFoundationsAdaptable() || IsSteepSlope(after.tileh)) return false;
	const unsigned floor = after.z + (after.tileh != SLOPE_FLAT ? TILE_HEIGHT : 0);
	const bool door_free = after.tileh == SLOPE_FLAT || (after.tileh & InclinedSlope(GetRailDepotDirection(tile))) != 0;
	return door_free && floor == GetTileMaxZ(tile);
}

CommandCost TerraformTile_Track(TileIndex tile, DoCommandFlag flags, unsigned z_new, Slope tileh_new)
{
	const Land after{z_new, tileh_new};
	if (IsPlainRail(tile)) {
		Land before;
		before.tileh = GetTileSlope(tile, &before.z);
		return TerraformUnderTracks(tile, flags, before, after);
	}
	if (DoesDepotStay(tile, after)) return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]);
	return DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
}
