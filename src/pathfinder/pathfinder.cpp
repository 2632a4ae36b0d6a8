/** Hands each question to the pathfinder that the settings choose, and counts the changes of the network. */
#include "pathfinder/pathfinder.h"

#include "pathfinder/npf/npf.h"
#include "pathfinder/ship/chart.h"
#include "pathfinder/ship/opf_ship.h"
#include "pathfinder/zodi/zodi.h"
#include "settings/game_settings.h"

// Counting is all that happens on a change; whoever remembers costs compares the number later. It
// wraps round to 0 after the largest value, so only a difference means something, not the order.
static uint32_t _track_layout_version = 0;

void ZodiNotifyTrackLayoutChange() { _track_layout_version++; }
uint32_t GetTrackLayoutVersion() { return _track_layout_version; }

void NotifyWaterwayChange(TileIndex tile) { _chart.Update(tile); }

// NotifyWaterwayChange can't do this: it corrects a single tile, and does nothing when the chart
// has another size than the map.
void NotifyNewWaterways()
{
	_chart.Clear();
	OPFShipForgetWays();
}

// Every type other than trains and road vehicles is answered with the setting for ships.
static uint8_t GetPathfinder(VehicleType type)
{
	const auto &pf = _settings_game.pf;
	switch (type) {
		case VEH_TRAIN: return pf.pathfinder_for_trains;
		case VEH_ROAD: return pf.pathfinder_for_roadvehs;
		default: return pf.pathfinder_for_ships;
	}
}

uint32_t GetMaxServiceDepotCost(VehicleType type)
{
	// 12 tiles at 100 each, 1200 in all; unlike the other two, this pathfinder has no setting for
	// it.
	constexpr uint32_t OPF_LIMIT = 12 * 100;
	switch (GetPathfinder(type)) {
		case VPF_OPF: return OPF_LIMIT;
		case VPF_NPF: return _settings_game.pf.npf.maximum_go_to_depot_penalty;
		default: return _settings_game.pf.zodi.maximum_go_to_depot_penalty;
	}
}

TrainPath DoTrainPathfind(const Train *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks, bool reserve)
{
	// Whatever isn't VPF_NPF goes to Zodi, so VPF_OPF has no effect for trains or road vehicles.
	// Both functions need the same signature, because one pointer stands for either.
	const auto choose = GetPathfinder(VEH_TRAIN) == VPF_NPF ? NPFTrainChooseTrack : ZodiTrainChooseTrack;
	return choose(v, tile, enterdir, tracks, reserve);
}

bool TryReserveSafeTrack(const Train *v, TileIndex tile, Trackdir td, bool override_railtype)
{
	const auto find = GetPathfinder(VEH_TRAIN) == VPF_NPF ? NPFTrainFindNearestSafeTile : ZodiTrainFindNearestSafeTile;
	return find(v, tile, td, override_railtype);
}

bool TrainCheckReverse(const Train *v)
{
	return GetPathfinder(VEH_TRAIN) == VPF_NPF ? NPFTrainCheckReverse(v) : ZodiTrainCheckReverse(v);
}

NearestDepotResult TrainFindNearestDepot(const Train *v, uint32_t max_cost)
{
	const auto find = GetPathfinder(VEH_TRAIN) == VPF_NPF ? NPFTrainFindNearestDepot : ZodiTrainFindNearestDepot;
	return find(v, max_cost);
}

Trackdir RoadVehicleChooseTrack(const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs)
{
	const auto choose = GetPathfinder(VEH_ROAD) == VPF_NPF ? NPFRoadVehicleChooseTrack : ZodiRoadVehicleChooseTrack;
	return choose(v, tile, enterdir, trackdirs);
}

NearestDepotResult RoadVehicleFindNearestDepot(const RoadVehicle *v, uint32_t max_cost)
{
	const bool npf = GetPathfinder(VEH_ROAD) == VPF_NPF;
	return npf ? NPFRoadVehicleFindNearestDepot(v, max_cost) : ZodiRoadVehicleFindNearestDepot(v, max_cost);
}

// Zodi is told whichever pathfinder road vehicles use. The destructor ends it on every way out of
// the scope, so keep that scope free of changes to roads and stops.
UnchangedRoads::UnchangedRoads() { ZodiRememberStreets(true); }
UnchangedRoads::~UnchangedRoads() { ZodiRememberStreets(false); }

Track ShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks)
{
	// The only question about a way that three pathfinders can answer, since ships have their own
	// simple one.
	switch (GetPathfinder(VEH_SHIP)) {
		case VPF_OPF: return OPFShipChooseTrack(v, tile, enterdir, tracks);
		case VPF_NPF: return NPFShipChooseTrack(v, tile, enterdir, tracks);
		default: return ZodiShipChooseTrack(v, tile, enterdir, tracks);
	}
}
