/*
 * Tells scripts what lies on a tile, how the land slopes and what works on it cost, and orders
 * those works. Queries check their arguments, read the map and give false, -1 or an invalid value
 * for bad input. Works check theirs with `Require` and then send a command. Searches over areas,
 * industries or towns charge the script's account before they start, so that large questions cost
 * more. The class reuses names of the game for some types and functions, so `::` decides which one
 * is meant.
 */
#include "ai/api/ai_tile.h"

#include <algorithm>

#include "ai/api/ai_map.h"
#include "ai/api/ai_town.h"
#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "grid/tilearea_type.h"
#include "grid/track_func.h"
#include "industry/industry.h"
#include "map/clear_map.h"
#include "map/terraform.h"
#include "map/tree.h"
#include "map/water_map.h"
#include "road/road_map.h"
#include "script/scrmem.h"
#include "station/station_func.h"
#include "town/town.h"
#include "town/town_func.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AITile),
	CONSTANT(AITile, ERR_TILE_BASE),
	CONSTANT(AITile, ERR_TILE_TOO_HIGH),
	CONSTANT(AITile, ERR_TILE_TOO_LOW),
	CONSTANT(AITile, ERR_AREA_ALREADY_FLAT),
	CONSTANT(AITile, ERR_EXCAVATION_WOULD_DAMAGE),
	CONSTANT(AITile, CORNER_W),
	CONSTANT(AITile, CORNER_S),
	CONSTANT(AITile, CORNER_E),
	CONSTANT(AITile, CORNER_N),
	CONSTANT(AITile, CORNER_INVALID),
	CONSTANT(AITile, SLOPE_FLAT),
	CONSTANT(AITile, SLOPE_W),
	CONSTANT(AITile, SLOPE_S),
	CONSTANT(AITile, SLOPE_E),
	CONSTANT(AITile, SLOPE_N),
	CONSTANT(AITile, SLOPE_STEEP),
	CONSTANT(AITile, SLOPE_NW),
	CONSTANT(AITile, SLOPE_SW),
	CONSTANT(AITile, SLOPE_SE),
	CONSTANT(AITile, SLOPE_NE),
	CONSTANT(AITile, SLOPE_EW),
	CONSTANT(AITile, SLOPE_NS),
	CONSTANT(AITile, SLOPE_ELEVATED),
	CONSTANT(AITile, SLOPE_NWS),
	CONSTANT(AITile, SLOPE_WSE),
	CONSTANT(AITile, SLOPE_SEN),
	CONSTANT(AITile, SLOPE_ENW),
	CONSTANT(AITile, SLOPE_STEEP_W),
	CONSTANT(AITile, SLOPE_STEEP_S),
	CONSTANT(AITile, SLOPE_STEEP_E),
	CONSTANT(AITile, SLOPE_STEEP_N),
	CONSTANT(AITile, SLOPE_INVALID),
	CONSTANT(AITile, TRANSPORT_RAIL),
	CONSTANT(AITile, TRANSPORT_ROAD),
	CONSTANT(AITile, TRANSPORT_WATER),
	CONSTANT(AITile, TRANSPORT_AIR),
	CONSTANT(AITile, TRANSPORT_INVALID),
	CONSTANT(AITile, BT_FOUNDATION),
	CONSTANT(AITile, BT_TERRAFORM),
	CONSTANT(AITile, BT_BUILD_TREES),
	CONSTANT(AITile, BT_CLEAR_GRASS),
	CONSTANT(AITile, BT_CLEAR_ROUGH),
	CONSTANT(AITile, BT_CLEAR_ROCKY),
	CONSTANT(AITile, BT_CLEAR_FIELDS),
	CONSTANT(AITile, BT_CLEAR_HOUSE),
	REFUSAL(TXT_ERROR_LAND_TOO_HIGH, AITile::ERR_TILE_TOO_HIGH),
	REFUSAL(TXT_ERROR_LAND_TOO_LOW, AITile::ERR_TILE_TOO_LOW),
	REFUSAL(TXT_ERROR_LAND_ALREADY_LEVEL, AITile::ERR_AREA_ALREADY_FLAT),
	REFUSAL(TXT_ERROR_WOULD_DAMAGE_TUNNEL, AITile::ERR_EXCAVATION_WOULD_DAMAGE),
	METHOD(AITile, IsBuildable),
	METHOD(AITile, IsBuildableRectangle),
	METHOD(AITile, IsWaterTile),
	METHOD(AITile, IsCoastTile),
	METHOD(AITile, IsStationTile),
	METHOD(AITile, IsSteepSlope),
	METHOD(AITile, IsHalftileSlope),
	METHOD(AITile, HasTreeOnTile),
	METHOD(AITile, IsFarmTile),
	METHOD(AITile, IsRockTile),
	METHOD(AITile, IsRoughTile),
	METHOD(AITile, IsSnowTile),
	METHOD(AITile, IsDesertTile),
	METHOD(AITile, GetSlope),
	METHOD(AITile, GetComplementSlope),
	METHOD(AITile, GetMinHeight),
	METHOD(AITile, GetMaxHeight),
	METHOD(AITile, GetCornerHeight),
	METHOD(AITile, GetOwner),
	METHOD(AITile, HasTransportType),
	METHOD(AITile, GetCargoAcceptance),
	METHOD(AITile, GetCargoProduction),
	METHOD(AITile, GetDistanceManhattanToTile),
	METHOD(AITile, GetDistanceSquareToTile),
	METHOD(AITile, RaiseTile),
	METHOD(AITile, LowerTile),
	METHOD(AITile, LevelTiles),
	METHOD(AITile, DemolishTile),
	METHOD(AITile, PlantTree),
	METHOD(AITile, PlantTreeRectangle),
	METHOD(AITile, IsWithinTownInfluence),
	METHOD(AITile, GetClosestTown),
	METHOD(AITile, GetBuildCost),
};

/** By BuildType. */
constexpr Price PRICES[] = {BPR_FOUNDATION_BUILD, BPR_TERRAFORM, BPR_TREE_PLANT, BPR_GRASS_CLEAR, BPR_ROUGH_CLEAR,
	BPR_ROCKS_CLEAR, BPR_FIELDS_CLEAR, BPR_HOUSE_CLEAR};

// Reading the type of a tile outside the map must not happen, so validity comes first; the
// one-line queries below rely on that.
bool IsOfType(TileIndex tile, TileType type) { return IsValidTile(tile) && IsTileType(tile, type); }

/** What one sees of open land. */
bool ShowsGround(TileIndex tile, ClearGround ground) { return IsOfType(tile, MP_CLEAR) && IsClearGround(tile, ground); }
/** The same under snow, too. */
bool HasGround(TileIndex tile, ClearGround ground)
{
	// Reads the ground that is kept beneath snow, so one tile can be both a rock tile and a snow
	// tile for a script.
	return IsOfType(tile, MP_CLEAR) && GetRawClearGround(tile) == ground;
}

/** Whether a road ends here that the company may use as it likes. */
bool IsDeadEnd(TileIndex tile)
{
	// Tiles that also carry tram tracks drop out here, as does anything that isn't plain road. The
	// road bits below are read only after that.
	if (GetRoadTypes(tile) != ROADTYPES_ROAD || !IsNormalRoad(tile)) return false;
	const Owner owner = GetRoadOwner(tile, ROADTYPE_ROAD);
	// A single road bit means that the road leaves the tile at one edge only. The road must be a
	// town's or the acting company's own.
	return HasExactlyOneBit(GetRoadBits(tile, ROADTYPE_ROAD)) && (owner == OWNER_TOWN || owner == _current_company);
}

/** A rectangle of any size, as far as it lies on the map. */
TileArea ClipToMap(TileIndex tile, int32_t width, int32_t height)
{
	// Counts the tiles left up to the edge of the map. On a map 256 wide, a tile at x = 250 has 6
	// left, so a width of 10 becomes 6. The tile must be valid, and callers have to rule out
	// negative sides.
	return TileArea(
		tile, std::min<int32_t>(width, MapSizeX() - TileX(tile)), std::min<int32_t>(height, MapSizeY() - TileY(tile)));
}

/** What `count` finds of a cargo around a rectangle; -1 when one of them isn't valid. */
template <class Count>
int32_t CountAround(TileIndex tile, CargoID cargo, int32_t width, int32_t height, int32_t radius, const Count &count)
{
	// The cargo is checked here because it is used as an index into the result below.
	if (!IsValidTile(tile) || cargo >= NUM_CARGO || width < 1 || height < 1 || radius < 0) return -1;
	const TileArea area = ClipToMap(tile, width, height);
	// The radius is adjusted before the charge, so that the area paid for is the one that is
	// counted.
	radius = GetStationRadius(radius);
	ChargeForTiles(GetAreaAround(area, radius), ASKING_A_TILE);
	// `count` finds the amounts for all cargoes at once, and one of them is picked out.
	return static_cast<int32_t>(count(tile, area.w, area.h, radius)[cargo]);
}

bool MoveCorners(TileIndex tile, int32_t slope, bool raise)
{
	// The mask keeps the four corners and drops any other bits that a script passes, such as the
	// one for steep slopes.
	const CornersToMove corners = {static_cast<Slope>(slope & SLOPE_ELEVATED), raise};
	// Asks only that the tile lies within the size of the map, not that `IsValidTile` accepts it.
	return Require(tile < MapSize()) && AIObject::DoCommand(tile, corners, CMD_TERRAFORM_LAND);
}

} // namespace

const ApiClass AITile::script_class("AITile", MEMBERS);

/* ---- What is there ---- */

bool AITile::IsBuildable(TileIndex tile)
{
	if (!IsValidTile(tile)) return false;
	switch (GetTileType(tile)) {
		case MP_CLEAR:
		case MP_TREES: return true;
		// Open water can't be built on, but a coast can.
		case MP_WATER: return ::IsCoastTile(tile);
		case MP_ROAD: return IsDeadEnd(tile);
		default: return false;
	}
}

bool AITile::IsBuildableRectangle(TileIndex tile, int32_t width, int32_t height)
{
	if (!IsValidTile(tile) || width < 0 || height < 0) return false;
	const TileArea area = ClipToMap(tile, width, height);
	// A side that was cut short means that the rectangle leaves the map, so the answer is no.
	// Stopping here also keeps the charge and the loop within the map.
	if (area.w < width || area.h < height) return false;
	// The whole area is charged for, even if the loop ends at its first tile.
	ChargeForTiles(area, ASKING_A_TILE);
	for (TileIndex t : area) {
		if (!IsBuildable(t)) return false;
	}
	return true;
}

bool AITile::IsWaterTile(TileIndex tile) { return IsOfType(tile, MP_WATER) && !::IsCoastTile(tile); }
bool AITile::IsStationTile(TileIndex tile) { return IsOfType(tile, MP_STATION); }
bool AITile::HasTreeOnTile(TileIndex tile) { return IsOfType(tile, MP_TREES); }
bool AITile::IsCoastTile(TileIndex tile)
{
	// A wooded shore has the type of a tree tile, and its coast is remembered only as the ground
	// below the trees.
	if (HasTreeOnTile(tile)) return GetTreeGround(tile) == TREE_GROUND_SHORE;
	// Without the `::` this method would call itself without end.
	return IsValidTile(tile) && ::IsCoastTile(tile);
}

bool AITile::IsFarmTile(TileIndex tile) { return ShowsGround(tile, CLEAR_FIELDS); }
bool AITile::IsRockTile(TileIndex tile) { return HasGround(tile, CLEAR_ROCKS); }
bool AITile::IsRoughTile(TileIndex tile) { return HasGround(tile, CLEAR_ROUGH); }
bool AITile::IsSnowTile(TileIndex tile) { return ShowsGround(tile, CLEAR_SNOW); }
bool AITile::IsDesertTile(TileIndex tile) { return ShowsGround(tile, CLEAR_DESERT); }

int32_t AITile::GetOwner(TileIndex tile)
{
	// Houses and industries belong to no company, so they are answered before the owner is read.
	if (!IsValidTile(tile) || IsTileType(tile, MP_HOUSE) || IsTileType(tile, MP_INDUSTRY)) return -1;
	// Owners that are no companies, such as a town, find nothing here and become -1.
	const Company *company = KnownCompany(GetTileOwner(tile));
	return company != nullptr ? company->index : -1;
}

bool AITile::HasTransportType(TileIndex tile, int32_t transport_type)
{
	// The upper bound is excluded, and `TRANSPORT_INVALID`, being -1, fails at the lower one.
	// After this the cast to the game's own type holds.
	if (!IsValidTile(tile) || !IsInsideMM(transport_type, 0, TRANSPORT_END)) return false;
	const auto mode = static_cast<::TransportType>(transport_type);
	// Asking for all road types lets tram tracks count as road. Only the tracks in the status
	// matter here.
	return TrackStatusToTrackBits(GetTileTrackStatus(tile, mode, ROADTYPES_ALL)) != TRACK_BIT_NONE;
}

int32_t AITile::GetCargoAcceptance(TileIndex tile, CargoID cargo_type, int32_t width, int32_t height, int32_t radius)
{
	return CountAround(tile, cargo_type, width, height, radius,
		[](TileIndex t, int w, int h, int r) { return GetAcceptanceAroundTiles(t, w, h, r); });
}

int32_t AITile::GetCargoProduction(TileIndex tile, CargoID cargo_type, int32_t width, int32_t height, int32_t radius)
{
	// Comes on top of the charge for tiles in `CountAround`, and is due even when that finds the
	// arguments invalid.
	_scr_account->Charge(Industry::GetPoolSize());
	return CountAround(tile, cargo_type, width, height, radius, GetProductionAroundTiles);
}

/* ---- How the land lies ---- */

bool AITile::IsSteepSlope(int32_t slope) { return IsInsideMM(slope, 0, 256) && (slope & SLOPE_STEEP) != 0; }
// The range matters: `SLOPE_INVALID` is 0xFFFF, with all these bits set, and would otherwise pass
// as a halftile slope and as a steep one.
bool AITile::IsHalftileSlope(int32_t slope) { return IsInsideMM(slope, 0, 256) && (slope & SLOPE_HALFTILE) != 0; }

AITile::Slope AITile::GetSlope(TileIndex tile)
{
	return IsValidTile(tile) ? static_cast<Slope>(GetTileSlope(tile)) : SLOPE_INVALID;
}

AITile::Slope AITile::GetComplementSlope(int32_t slope)
{
	// Flips the four corner bits: flat becomes `SLOPE_ELEVATED`, and `SLOPE_N` becomes
	// `SLOPE_WSE`. Steep slopes are out of range, as one bit for each corner can't describe a
	// height of two levels.
	return IsInsideMM(slope, SLOPE_FLAT, SLOPE_STEEP) ? static_cast<Slope>(slope ^ SLOPE_ELEVATED) : SLOPE_INVALID;
}

int32_t AITile::GetMinHeight(TileIndex tile)
{
	// The map gives heights in finer units; dividing by `TILE_HEIGHT` makes levels of them.
	return IsValidTile(tile) ? static_cast<int32_t>(GetTileZ(tile) / TILE_HEIGHT) : -1;
}

int32_t AITile::GetMaxHeight(TileIndex tile)
{
	return IsValidTile(tile) ? static_cast<int32_t>(GetTileMaxZ(tile) / TILE_HEIGHT) : -1;
}

int32_t AITile::GetCornerHeight(TileIndex tile, int32_t corner)
{
	if (!IsValidTile(tile) || !IsInsideMM(corner, 0, CORNER_END)) return -1;
	unsigned z;
	// The call also writes the height of the lowest corner to `z`, which has no value before.
	const ::Slope slope = GetTileSlope(tile, &z);
	// Adds what this corner rises above the lowest one, and only then turns the sum into levels.
	return static_cast<int32_t>((z + GetSlopeZInCorner(slope, static_cast<::Corner>(corner))) / TILE_HEIGHT);
}

/* ---- Where it is ---- */

int32_t AITile::GetDistanceManhattanToTile(TileIndex tile_from, TileIndex tile_to)
{
	return AIMap::DistanceManhattan(tile_from, tile_to);
}

int32_t AITile::GetDistanceSquareToTile(TileIndex tile_from, TileIndex tile_to)
{
	return AIMap::DistanceSquare(tile_from, tile_to);
}

bool AITile::IsWithinTownInfluence(TileIndex tile, TownID town_id)
{
	return AITown::IsWithinTownInfluence(town_id, tile);
}

TownID AITile::GetClosestTown(TileIndex tile)
{
	if (!IsValidTile(tile)) return INVALID_TOWN;
	// The search may have to look at every town, so the price follows the size of the pool.
	// Invalid tiles have returned before and cost nothing.
	_scr_account->Charge(Town::GetPoolSize());
	const Town *town = ClosestTownFromTile(tile, NO_DISTANCE_LIMIT);
	return town != nullptr ? town->index : INVALID_TOWN;
}

/* ---- Works ---- */

bool AITile::RaiseTile(TileIndex tile, int32_t slope) { return MoveCorners(tile, slope, true); }
bool AITile::LowerTile(TileIndex tile, int32_t slope) { return MoveCorners(tile, slope, false); }

bool AITile::LevelTiles(TileIndex start_tile, TileIndex end_tile)
{
	if (!Require(start_tile < MapSize() && end_tile < MapSize())) return false;
	// Charged at the rate for trying a tile, not for asking about one, since the command attempts
	// work all over the area.
	ChargeForTiles(TileArea(start_tile, end_tile), TRYING_A_TILE);
	// The command is sent to the end tile and carries the start along. They can't be swapped,
	// because the start gives the height.
	return DoCommand(end_tile, LandToLevel{start_tile}, CMD_LEVEL_LAND);
}

bool AITile::DemolishTile(TileIndex tile)
{
	return Require(IsValidTile(tile)) && DoCommand(tile, {}, CMD_LANDSCAPE_CLEAR);
}
bool AITile::PlantTree(TileIndex tile) { return PlantTreeRectangle(tile, 1, 1); }

bool AITile::PlantTreeRectangle(TileIndex tile, int32_t width, int32_t height)
{
	constexpr int32_t MAX_SIDE = 20;
	// `IsInsideMM` excludes its upper bound, hence the + 1 that still allows a side of 20.
	if (!Require(IsValidTile(tile) && IsInsideMM(width, 1, MAX_SIDE + 1) && IsInsideMM(height, 1, MAX_SIDE + 1))) {
		return false;
	}
	const TileArea area = ClipToMap(tile, width, height);
	// The command takes the opposite corner, which is itself planted: 3 by 2 tiles give an offset
	// of 2 and 1. Unlike in `IsBuildableRectangle`, a rectangle that crosses the edge of the map
	// is cut and not refused.
	return DoCommand(tile, TreesToPlant{tile + TileDiffXY(area.w - 1, area.h - 1)}, CMD_PLANT_TREE);
}

// `build_type` picks a row of `PRICES`, so that table must keep the order of the enum:
// `BT_BUILD_TREES` is 2 and finds `BPR_TREE_PLANT`.
Money AITile::GetBuildCost(int32_t build_type) { return FindPrice(PRICES, build_type); }
