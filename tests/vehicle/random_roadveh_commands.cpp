/** Random commands for road vehicles, which drive while others build and remove their roads. */
#include <gtest/gtest.h>

#include <map>

#include "command/acting.h"
#include "command/command_func.h"
#include "map/random_commands.h"
#include "road/road_map.h"
#include "station/roadstop.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// Only the front is picked, so a command names the vehicle and not one of its rear parts.
bool IsOwn(const RoadVehicle *v) { return v->owner == _current_company && v->IsRoadVehFront(); }
VehicleID OwnRoadVehicle() { return AnyOf<RoadVehicle>(IsOwn); }
// With false this yields all that are not stopped in a depot, among them vehicles that were
// stopped on the road.
VehicleID OwnRoadVehicleInDepot(bool in_depot)
{
	return AnyOf<RoadVehicle>([=](const RoadVehicle *v) { return IsOwn(v) && v->IsStoppedInDepot() == in_depot; });
}

Parameters NewRoadVehicle(TileIndex t)
{
	const EngineID engine =
		AnyOf<Engine>([](const Engine *e) { return IsEngineBuildable(e->index, VEH_ROAD, _current_company); });
	// The search starts at the given tile, so different tiles can lead to different depots of the
	// company.
	const TileIndex depot = NextTile(t, [](TileIndex tile) {
		return IsRoadDepotTile(tile) && IsTileOwner(tile, _current_company) && HasTileRoadType(tile, ROADTYPE_ROAD);
	});
	return {depot, VehicleToBuild{engine}};
}

Parameters RefittedRoadVehicle(TileIndex)
{
	const CargoID cargo = static_cast<CargoID>(Dice(NUM_CARGO));
	return {0, VehicleRefit{.vehicle = OwnRoadVehicleInDepot(true), .cargo = cargo}};
}

} // namespace

// One of the two start and stop entries takes any vehicle and may halt it on the road. The other
// takes only those that wait in depots, so new ones get out.
const std::vector<RandomCommand> ROADVEH_COMMANDS = {
	{CMD_BUILD_ROAD_VEH, NewRoadVehicle},
	{CMD_BUILD_ROAD_VEH, NewRoadVehicle},
	{CMD_SELL_ROAD_VEH, [](TileIndex) { return Parameters(0, VehicleToSell{OwnRoadVehicleInDepot(true)}); }},
	{CMD_REFIT_ROAD_VEH, RefittedRoadVehicle, 10},
	{CMD_START_STOP_VEHICLE, [](TileIndex) { return Parameters(0, VehicleToStartStop{OwnRoadVehicle()}); }},
	{CMD_START_STOP_VEHICLE, [](TileIndex) { return Parameters(0, VehicleToStartStop{OwnRoadVehicleInDepot(true)}); }},
	{CMD_TURN_ROAD_VEH, [](TileIndex) { return Parameters(0, OwnRoadVehicleInDepot(false)); }, 5},
	{CMD_SEND_ROAD_VEH_TO_DEPOT, [](TileIndex) { return Parameters(0, VehicleToDepot{OwnRoadVehicleInDepot(false)}); },
		10},
};

// Compares two records of the same fact: the state of each vehicle and the bays that each stop
// holds as taken.
void ExpectRoadVehiclesToBeOnTheirWay()
{
	std::map<const RoadStop *, int> visitors;
	for (const RoadVehicle *v : RoadVehicle::Iterate()) {
		ASSERT_TRUE(v->IsSound()) << v->index << " in state " << int{v->drive_state} << " at " << v->tile;
		// The upper bound leaves out vehicles in drive-through stops, which take no bay.
		const bool is_in_bay = v->drive_state >= RVS_IN_ROAD_STOP && v->drive_state < RVS_IN_DT_ROAD_STOP;
		if (is_in_bay) visitors[RoadStop::GetByTile(v->tile, v->IsBus() ? ROADSTOP_BUS : ROADSTOP_TRUCK)]++;
	}
	for (const RoadStop *stop : RoadStop::Iterate()) {
		// A stop has two bays, so the left side is 0, 1 or 2. A stop without visitors is counted
		// as 0, so a bay still held for a vehicle that has gone shows up as 1 against 0.
		ASSERT_EQ(!stop->IsFreeBay(0) + !stop->IsFreeBay(1), visitors[stop]) << "bays at " << stop->tile;
	}
}
