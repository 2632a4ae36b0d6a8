/**
 * Water of old savegames: its owner told the sea from canals, and what stood in it didn't know which of them it was.
 */
#include "base/random_func.h"
#include "grid/slope_func.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "map/tree_map.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "saveload/archive.h"
#include "saveload/convert.h"
#include "station/station_map.h"

/* Owners. */

void GiveWaterToSea(TileIndex tile)
{
	// Water owned by a company keeps its owner, as that is how a canal shows. Any owner from
	// MAX_COMPANIES on is no company, so the tile falls to the sea.
	if (IsTileType(tile, MP_WATER) && GetTileOwner(tile) >= MAX_COMPANIES) SetTileOwner(tile, OWNER_WATER);
}

void GiveCanalToNobody(TileIndex tile)
{
	// Rivers keep their owner. IsWaterTile also shuts out coasts, locks and depots, which are
	// MP_WATER too.
	if (!IsWaterTile(tile) || GetWaterClass(tile) == WATER_CLASS_RIVER) return;
	// The sea lies at height 0 only, so sea-owned water at height 1 must be a canal without an
	// owner.
	if (IsTileOwner(tile, OWNER_WATER) && TileHeight(tile) != 0) SetTileOwner(tile, OWNER_NONE);
}

void SetWaterOwnerOfDepot(TileIndex tile)
{
	// For a depot m4 holds the water's owner, not the depot's. ConvertWaterClass reads it from
	// there and then clears it, so this has to come first.
	if (IsShipDepotTile(tile)) _m[tile].m4 = TileHeight(tile) == 0 ? OWNER_WATER : OWNER_NONE;
}

/* Classes. */

void ConvertWaterClass(TileIndex tile)
{
	if (!IsTileType(tile, MP_WATER) || GetWaterClass(tile) == WATER_CLASS_RIVER) return;
	if (IsShipDepotTile(tile)) {
		SetWaterClass(tile, _m[tile].m4 == OWNER_WATER ? WATER_CLASS_SEA : WATER_CLASS_CANAL);
		_m[tile].m4 = 0;
	} else if (IsWaterTile(tile)) {
		if (IsTileOwner(tile, OWNER_WATER)) {
			// From here on the owner decides: water of OWNER_WATER becomes sea, and water of a
			// company or of nobody becomes canal.
			MakeSea(tile);
		} else {
			MakeCanal(tile, GetTileOwner(tile), static_cast<uint8_t>(Random()));
		}
	}
}

/** The water that can be seen on a tile; WATER_CLASS_INVALID for none. */
static WaterClass GetVisibleWater(TileIndex tile)
{
	switch (GetTileType(tile)) {
		case MP_WATER:
			// The order counts: coasts are sea whatever class they hold, and locks show no water,
			// so only the remaining tiles must have a valid class.
			if (IsCoastTile(tile)) return WATER_CLASS_SEA;
			if (IsLockTile(tile)) return WATER_CLASS_INVALID;
			if (GetWaterClass(tile) == WATER_CLASS_INVALID) SlErrorCorrupt("Invalid water class for tile");
			return GetWaterClass(tile);
		case MP_RAILWAY: return GetRailGroundType(tile) == RAIL_GROUND_WATER ? WATER_CLASS_SEA : WATER_CLASS_INVALID;
		case MP_TREES: {
			constexpr unsigned OLD_SHORE = 3;
			// Bits 4 and 5 of m2 tell the ground: 0x35 gives 3, a shore, while 0x25 gives 2 and
			// shows no water.
			return GB(_m[tile].m2, 4, 2) == OLD_SHORE ? WATER_CLASS_SEA : WATER_CLASS_INVALID;
		}
		default: return WATER_CLASS_INVALID;
	}
}

static bool IsAtEdge(TileIndex tile)
{
	return TileX(tile) == 0 || TileY(tile) == 0 || TileX(tile) == MapMaxX() - 1 || TileY(tile) == MapMaxY() - 1;
}

/** Finds out by its neighbours in which water a flat tile lies; WATER_CLASS_INVALID when there is none. */
static WaterClass GetWaterAround(TileIndex tile)
{
	// Returning here also keeps the loop below from stepping off the map, as it would from column
	// 0.
	if (IsAtEdge(tile)) return WATER_CLASS_SEA;
	// The extra element takes WATER_CLASS_INVALID, so neighbours without water need no test of
	// their own.
	bool has[WATER_CLASS_INVALID + 1] = {};
	for (DiagDirection dir = DIAGDIR_NE; dir < DIAGDIR_END; ++dir)
		has[GetVisibleWater(TileAddByDiagDir(tile, dir))] = true;
	// One canal outweighs the rest: beside three sea tiles and a canal the answer is canal. The
	// sea comes last.
	if (has[WATER_CLASS_CANAL]) return WATER_CLASS_CANAL;
	if (has[WATER_CLASS_RIVER]) return WATER_CLASS_RIVER;
	return has[WATER_CLASS_SEA] ? WATER_CLASS_SEA : WATER_CLASS_INVALID;
}

void SetWaterClassBelowStructure(TileIndex tile)
{
	if (!IsLockTile(tile) && !IsDockTile(tile) && !IsBuoyTile(tile)) return;
	// Docks and buoys on a slope keep the class they have.
	if (GetTileSlope(tile) != SLOPE_FLAT) {
		if (IsLockTile(tile)) SetWaterClass(tile, WATER_CLASS_CANAL); // the sea would flow out of it
		return;
	}
	// This reads the classes of neighbouring water, so ConvertWaterClass must have gone over the
	// whole map before.
	const WaterClass around = GetWaterAround(tile);
	SetWaterClass(tile, around == WATER_CLASS_INVALID ? WATER_CLASS_CANAL : around);
}

void GiveEdgesToSea(TileIndex tile)
{
	if (IsAtEdge(tile) && (IsTileType(tile, MP_WATER) || IsBuoyTile(tile))) SetWaterClass(tile, WATER_CLASS_SEA);
}

static bool IsBuiltOnWater(TileIndex industry_tile)
{
	const Industry *i = Industry::GetIfValid(GetIndustryIndex(industry_tile));
	if (i == nullptr) SlErrorCorrupt("A tile without its industry");
	return (GetIndustrySpec(i->type)->behaviour & INDUSTRYBEH_BUILT_ONWATER) != 0;
}

void SetWaterClassOfIndustry(TileIndex tile)
{
	// Oil rigs are tested apart because they need not be MP_INDUSTRY tiles. In the next line, too,
	// the rig test comes first, so no industry is looked up for them.
	if (!IsTileType(tile, MP_INDUSTRY) && !IsOilRigTile(tile)) return;
	const bool is_afloat = (IsOilRigTile(tile) || IsBuiltOnWater(tile)) && GetTileSlope(tile) == SLOPE_FLAT;
	// Unlike SetWaterClassBelowStructure this has no canal to fall back on: a floating tile with
	// no water around it gets WATER_CLASS_INVALID.
	SetWaterClass(tile, is_afloat ? GetWaterAround(tile) : WATER_CLASS_INVALID);
}
