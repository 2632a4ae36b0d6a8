/**
 * What roads have to do with their surroundings: the neighbours they can join, and the towns they lie near.
 */
#include "base/bitmath_func.h"
#include "grid/landscape.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "town/town.h"
#include "town/town_func.h"

/** Whether a road that comes along an axis could cross these rails. */
static bool CanCrossRails(TileIndex tile, Axis road)
{
	return GetRailTileType(tile) == RAIL_TILE_NORMAL && GetTrackBits(tile) == AxisToTrackBits(OtherAxis(road)) &&
		   GetFoundationSlope(tile) == SLOPE_FLAT;
}

/** Whether a road that leaves its tile through an edge finds something to join on the next one. */
static bool CanJoinNeighbour(TileIndex neighbour, DiagDirection dir)
{
	switch (GetTileType(neighbour)) {
		case MP_CLEAR:
		case MP_TREES: return true;
		case MP_RAILWAY: return CanCrossRails(neighbour, DiagDirToAxis(dir));
		case MP_WATER: return !IsWaterTile(neighbour);
		case MP_ROAD:
		case MP_STATION:
		case MP_TUNNELBRIDGE: {
			const RoadBits there = GetAnyRoadBits(neighbour, ROADTYPE_ROAD) | GetAnyRoadBits(neighbour, ROADTYPE_TRAM);
			const bool single_piece = CountBits(static_cast<uint8_t>(there)) == 1;
			return single_piece || (there & DiagDirToRoadBits(ReverseDiagDir(dir))) != ROAD_NONE;
		}
		default: return false;
	}
}

RoadBits CleanUpRoadBits(TileIndex tile, RoadBits org_rb)
{
	if (!IsValidTile(tile) || GetTileType(tile) > MP_VOID) return ROAD_NONE;
	for (DiagDirection dir = DIAGDIR_NE; dir < DIAGDIR_END; ++dir) {
		const TileIndex neighbour = TileAddWrap(tile, _tileoffs_by_diagdir[dir]);
		if (neighbour == INVALID_TILE || !CanJoinNeighbour(neighbour, dir)) org_rb &= ~DiagDirToRoadBits(dir);
	}
	return org_rb;
}

void UpdateNearestTownForRoadTiles(bool invalidate)
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (!IsTileType(tile, MP_ROAD) || IsRoadDepot(tile) || HasTownOwnedRoad(tile)) continue;
		SetTownIndex(tile, invalidate ? INVALID_TOWN : FindNearestTown(tile));
	}
}
