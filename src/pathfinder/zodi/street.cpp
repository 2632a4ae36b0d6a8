/** The price list of streets. */
#include "pathfinder/zodi/street.h"

#include "grid/landscape.h"
#include "grid/level_land.h"
#include "pathfinder/road_stop_cost.h"
#include "pathfinder/zodi/search.h"
#include "road/road_map.h"
#include "station/station_map.h"
#include "vehicle/road/roadveh.h"

// Borrows the conversion and the mask of a destination; the vehicle's road types serve as the sub
// mode.
TrackdirBits GetStreetTrackdirs(const RoadVehicle *v, TileIndex tile)
{
	return ZodiTileDestination(tile, TRANSPORT_ROAD, v->compatible_road_types).trackdirs;
}

int64_t GetStreetTileCost(TileIndex tile, Trackdir td)
{
	const ZodiSettings &pf = _settings_game.pf.zodi;
	// Penalties are added in 64 bits, so that a very high setting can't overflow. With a curve
	// penalty of 100 a corner costs 171.
	if (!IsDiagonalTrackdir(td)) return ZODI_CORNER_LENGTH + int64_t{pf.road_curve_penalty};
	if (IsLevelCrossingTile(tile)) return ZODI_TILE_LENGTH + int64_t{pf.road_crossing_penalty};
	if (!IsRoadStopTile(tile)) return ZODI_TILE_LENGTH;
	const RoadStopPenalties stops = {
		pf.road_stop_penalty, pf.road_stop_occupied_penalty, pf.road_stop_bay_occupied_penalty};
	return ZODI_TILE_LENGTH + GetRoadStopCost(tile, TrackdirToExitdir(td), stops);
}

static unsigned GetHeightOfCentre(TileIndex tile)
{
	/* Most streets are level, and then there is no need to ask their tiles. */
	if (IsTileType(tile, MP_ROAD) && HasLevelCorners(tile)) return TileHeight(tile) * TILE_HEIGHT;
	// The height at the middle of the tile: if TILE_SIZE is 16, tile 3 is measured at 56.
	return GetSlopeZ(TileX(tile) * TILE_SIZE + TILE_SIZE / 2, TileY(tile) * TILE_SIZE + TILE_SIZE / 2);
}

int64_t GetStreetStepCost(const CFollowTrackRoad &step)
{
	constexpr unsigned CLIMB = 2; // smaller steps are no slope
	int64_t cost = step.tiles_skipped * ZODI_TILE_LENGTH;
	// CLIMB is added to the old height, not subtracted from the new one, because unsigned numbers
	// would wrap below zero. From 8 to 10 is a climb, from 8 to 9 is not.
	if (GetHeightOfCentre(step.new_tile) >= GetHeightOfCentre(step.old_tile) + CLIMB) {
		cost += _settings_game.pf.zodi.road_slope_penalty;
	}
	// A vehicle that could do 100 pays 40 where the limit is 60, and nothing where the limit is
	// above its own speed.
	return cost + std::max(0, step.vehicle->max_speed - step.StepSpeedLimit());
}
