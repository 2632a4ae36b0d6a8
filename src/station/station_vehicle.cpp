/**
 * Vehicles that come to station tiles: trains brake and stop at their place, road vehicles take a bay.
 */
#include "station/station_vehicle.h"

#include <algorithm>

#include "grid/direction_type.h"
#include "station/roadstop.h"
#include "station/station_map.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"

/** How far along its way over the tile a train is, in sixteenths; -1 when it isn't on the middle of the track. */
static int GetWayOnTile(const Train *v, int x, int y)
{
	constexpr int MIDDLE = TILE_SIZE / 2;
	const DiagDirection dir = DirToDiagDir(v->direction);
	int along = x % TILE_SIZE;
	int across = y % TILE_SIZE;
	if (DiagDirToAxis(dir) == AXIS_Y) std::swap(along, across);
	if (across != MIDDLE) return -1;
	const bool towards_north = dir == DIAGDIR_NE || dir == DIAGDIR_NW;
	return towards_north ? TILE_SIZE - 1 - along : along;
}

static uint32_t EnterPlatform(Train *v, TileIndex tile, int x, int y)
{
	const StationID station = GetStationIndex(tile);
	if (!v->IsFrontEngine() || !v->current_order.ShouldStopAtStation(v, station)) return VETS_CONTINUE;

	int ahead;
	int length;
	const int stop = GetTrainStopLocation(station, tile, v, &ahead, &length);
	const int stop_from_here = stop + ahead - length; // from the beginning of this tile
	if (stop_from_here < 0 || stop_from_here >= TILE_SIZE) return VETS_CONTINUE;

	const int place = GetWayOnTile(v, x, y);
	const int target = stop % TILE_SIZE;
	if (place < 0 || place > target) return VETS_CONTINUE;
	if (place == target) return VETS_ENTERED_STATION | station << VETS_STATION_SHIFT;

	const int speed = std::max((target - place) * 20 - 15, 0);
	v->status |= VS_TRAIN_SLOWING;
	v->speed = std::min<int>(v->speed, speed);
	return VETS_CONTINUE;
}

static uint32_t EnterRoadStop(RoadVehicle *rv, TileIndex tile)
{
	constexpr unsigned DIRECTION_MASK = 7;
	constexpr unsigned FIRST_REVERSING = 6;
	const bool is_reversing = (rv->drive_state & DIRECTION_MASK) >= FIRST_REVERSING;
	if (rv->drive_state >= RVS_IN_ROAD_STOP || is_reversing || rv->frame != 0 || !rv->IsRoadVehFront()) {
		return VETS_CONTINUE;
	}
	RoadStop *stop = RoadStop::GetByTile(tile, GetRoadStopType(tile));
	return stop != nullptr && stop->Enter(rv) ? VETS_CONTINUE : VETS_CANNOT_ENTER;
}

uint32_t VehicleEnter_Station(Vehicle *v, TileIndex tile, int x, int y)
{
	Train *train = Train::From(v);
	if (train != nullptr && IsRailStation(tile)) return EnterPlatform(train, tile, x, y);
	RoadVehicle *rv = RoadVehicle::From(v);
	if (rv != nullptr && IsRoadStop(tile)) return EnterRoadStop(rv, tile);
	return VETS_CONTINUE;
}
