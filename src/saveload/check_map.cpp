/** The map: its border, its heights, and what each type of tile keeps in its bytes. */
#include "base/math_func.h"
#include "company/company_base.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "industry/industry.h"
#include "map/animated_tile.h"
#include "map/clear_map.h"
#include "map/tree_map.h"
#include "map/unmovable_map.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "saveload/check.h"
#include "settings/game_rules.h"
#include "station/depot.h"
#include "town/town.h"

namespace {

constexpr unsigned MAX_FENCE = 6;
constexpr unsigned MAX_HQ_SIZE = 4;

void CheckClearTile(TileIndex tile)
{
	const ClearGround ground = GetRawClearGround(tile);
	Require(ground <= CLEAR_DESERT && ground != CLEAR_SNOW, "Invalid ground");
	Require(GetFenceSE(tile) <= MAX_FENCE && GetFenceSW(tile) <= MAX_FENCE, "Invalid fence");
	// Only fields name a type of crop and a farm, so these bits are left unread on other ground.
	if (ground != CLEAR_FIELDS) return;
	const IndustryID farm = GetIndustryIndexOfField(tile);
	// A field may have no farm, but one that it names must exist.
	const bool is_sound =
		GetFieldType(tile) < NUM_FIELD_TYPES && (farm == INVALID_INDUSTRY || Industry::IsValidID(farm));
	Require(is_sound, "Invalid field");
}

void CheckTreeTile(TileIndex tile)
{
	const bool is_sound = GetTreeType(tile) < TREE_END && GetTreeGrowth(tile) <= TREE_GROWTH_LAST &&
						  GetTreeGround(tile) <= TREE_GROUND_ROUGH_SNOW;
	Require(is_sound, "Invalid trees");
}

void CheckHouseTile(TileIndex tile) { Require(Town::IsValidID(GetTownIndex(tile)), "A house without a town"); }

/** The two neighbours of a lock's middle are its ends. */
bool IsSoundLock(TileIndex tile)
{
	// An end looks for its middle, and the middle for both ends. As each tile of a lock comes
	// here, none of the three can be missing.
	const LockPart part = GetLockPart(tile);
	if (part > LOCK_PART_UPPER) return false;
	if (part != LOCK_PART_MIDDLE) {
		const DiagDirection up = GetLockDirection(tile);
		// The direction points from the lower end to the upper one, so the upper end finds its
		// middle the other way.
		const TileIndex middle = TileAddByDiagDir(tile, part == LOCK_PART_LOWER ? up : ReverseDiagDir(up));
		return middle < MapSize() && IsLockTile(middle) && GetLockPart(middle) == LOCK_PART_MIDDLE &&
			   GetLockDirection(middle) == up;
	}
	const DiagDirection up = GetLockDirection(tile);
	const TileIndex upper = TileAddByDiagDir(tile, up);
	const TileIndex lower = TileAddByDiagDir(tile, ReverseDiagDir(up));
	// Each neighbour is compared with the size of the map before its bytes are read.
	return upper < MapSize() && lower < MapSize() && IsLockTile(upper) && GetLockPart(upper) == LOCK_PART_UPPER &&
		   IsLockTile(lower) && GetLockPart(lower) == LOCK_PART_LOWER;
}

void CheckWaterTile(TileIndex tile)
{
	const uint8_t kind = _m[tile].m5;
	// Allowed are 0 and 1, then 0x10 to 0x1F by the upper four bits, and 0x80 to 0x83 by the upper
	// six.
	Require(kind <= 1 || GB(kind, 4, 4) == 1 || GB(kind, 2, 6) == 0x20, "Invalid water");
	Require(GetWaterClass(tile) != WATER_CLASS_INVALID, "Invalid water class for tile");
	if (IsLockTile(tile)) Require(IsSoundLock(tile), "Invalid lock");
	if (!IsShipDepotTile(tile)) return;
	// Either half leads to the northern one, and `IsSoundDepot` then tests the pair from there.
	const TileIndex north = GetShipDepotNorthTile(tile);
	Require(north < MapSize() && IsShipDepotTile(north) && IsSoundDepot(north), "Invalid depot");
}

void CheckIndustryTile(TileIndex tile)
{
	const Industry *i = Industry::GetIfValid(GetIndustryIndex(tile));
	// The link is tested from the tile's side: the industry must exist and its area must cover the
	// tile.
	Require(i != nullptr && i->location.Contains(tile), "A tile without its industry");
}

void CheckUnmovableTile(TileIndex tile)
{
	Require(GetUnmovableType(tile) < UNMOVABLE_END, "Invalid object");
	switch (GetUnmovableType(tile)) {
		case UNMOVABLE_STATUE: Require(Town::IsValidID(GetStatueTownID(tile)), "A statue without a town"); break;
		case UNMOVABLE_HQ: {
			const unsigned section = GetCompanyHQSection(tile);
			const Company *c = Company::GetIfValid(GetTileOwner(tile));
			// The section tells how far the tile is from the company's `hq_tile`: its upper bit in
			// x, its lower bit in y. Section 2 lies one tile further in x, section 3 one further
			// in both.
			const bool is_sound = c != nullptr && GetCompanyHQSize(tile) <= MAX_HQ_SIZE &&
								  c->hq_tile == tile - TileDiffXY(section >> 1, section & 1);
			Require(is_sound, "Invalid headquarters");
			break;
		}
		default: break;
	}
}

/** By `TileType`. */
constexpr void (*CHECKS[MP_END])(TileIndex tile) = {
	CheckClearTile,
	CheckRailTile,
	CheckRoadTile,
	CheckHouseTile,
	CheckTreeTile,
	CheckStationTile,
	CheckWaterTile,
	nullptr,
	CheckIndustryTile,
	CheckTunnelBridgeTile,
	CheckUnmovableTile,
};

// The other types aren't tested for an owner at all.
bool HasOwner(TileType type) { return type != MP_HOUSE && type != MP_INDUSTRY && type != MP_VOID; }

bool IsBorder(TileIndex tile)
{
	// Without freeform edges nothing is below 0, so only the last row and column are border. With
	// them, row and column 0 are border as well.
	const unsigned first = HasFreeformEdges() ? 1 : 0;
	return TileX(tile) < first || TileY(tile) < first || TileX(tile) == MapMaxX() || TileY(tile) == MapMaxY();
}

bool IsCliff(TileIndex a, TileIndex b) { return Delta(TileHeight(a), TileHeight(b)) > 1; }

/** Whether there is a foundation that carries what stands on a tile. */
bool FitsItsSlope(TileIndex tile)
{
	// The foundation comes from the procedure of the tile's type, so the type must be valid, and
	// its own check is run first. An inclined foundation needs a steep slope or one with a single
	// raised corner.
	const Slope slope = GetTileSlope(tile);
	const Foundation foundation = _tile_type_procs[GetTileType(tile)]->get_foundation(tile, slope);
	if (IsInclinedFoundation(foundation)) return IsSteepSlope(slope) || IsSlopeWithOneCornerRaised(slope);
	return foundation != FOUNDATION_INVALID;
}

/** Before any tile is looked at with its neighbours. */
void CheckLand()
{
	// Comparing each tile with the one before it in x and in y covers each pair of neighbours
	// once. Heights 3 and 4 may meet, 3 and 5 may not. The types have to be valid before
	// `CheckLoadedMap` uses them as places in tables.
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		Require(GetTileType(tile) < MP_END, "Invalid tile");
		Require(IsTileType(tile, MP_VOID) == IsBorder(tile), "Invalid border of the map");
		const bool is_cliff =
			(TileX(tile) > 0 && IsCliff(tile, tile - 1)) || (TileY(tile) > 0 && IsCliff(tile, tile - MapSizeX()));
		Require(!is_cliff, "Invalid height");
	}
}

/** Each tile is there once: else it would be animated after it has become something else. */
void CheckAnimatedTiles()
{
	std::vector<bool> is_listed(MapSize());
	for (const TileIndex tile : _animated_tile_list) {
		// The range comes first, since the tile is then used as a place in the list and on the
		// map. Its type must have a procedure to animate it.
		const bool is_sound =
			tile < MapSize() && !is_listed[tile] && _tile_type_procs[GetTileType(tile)]->animate_tile != nullptr;
		Require(is_sound, "Invalid animated tile");
		is_listed[tile] = true;
	}
}

} // namespace

bool IsSoundDepot(TileIndex tile)
{
	if (!IsRailDepotTile(tile) && !IsRoadDepotTile(tile) && !IsShipDepotTile(tile)) return false;
	const Depot *depot = Depot::GetIfValid(_m[tile].m2);
	// The tile's number leads to the record, and the record must lead back to this same tile.
	if (depot == nullptr || depot->tile != tile) return false;
	if (!IsShipDepotTile(tile)) return true;
	const TileIndex other = GetOtherShipDepotTile(tile);
	// A ship depot is recorded at its northern half. The other half must exist, lead back here and
	// bear the same depot number.
	return GetShipDepotPart(tile) == DEPOT_PART_NORTH && other < MapSize() && IsShipDepotTile(other) &&
		   GetOtherShipDepotTile(other) == tile && _m[other].m2 == _m[tile].m2;
}

void CheckLoadedMap()
{
	CheckLand();
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const TileType type = GetTileType(tile);
		if (HasOwner(type)) Require(IsSoundOwner(GetTileOwner(tile)), "Invalid owner of a tile");
		// A type without a check is passed over, and so is the test of its slope.
		if (CHECKS[type] == nullptr) continue;
		CHECKS[type](tile);
		Require(FitsItsSlope(tile), "Invalid height");
	}
	// Ramps are tested tile by tile in the loop above, so the marks between them can only be
	// judged after it.
	CheckBridgeMarks();
	CheckAnimatedTiles();
}
