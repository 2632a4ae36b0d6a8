/*
 * Builds one depot for a vehicle type, then buys and sells vehicles there by player commands that
 * go through Give. The constructor must come first: it puts engines on sale and settles the depot
 * tile, which Buy passes to its command. Buy and Sell pick their commands from tables indexed by
 * the vehicle type.
 */
#include "gui/garage.h"

#include <gtest/gtest.h>

#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "map/water.h"
#include "map/water_map.h"
#include "rail/rail_cmd.h"
#include "road/road_cmd.h"
#include "station/airport.h"
#include "station/port_cmd.h"
#include "vehicle/engine.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"

static void Give(auto command, TileIndex tile, const auto &what)
{
	const CommandCost result = DoCommandP(tile, what, command);
	// A failure is only recorded, so the caller goes on even when nothing was built.
	EXPECT_TRUE(result.Succeeded()) << GetCommandName(command) << ": " << result.GetErrorMessage();
}

Garage::Garage(VehicleType type) : type(type)
{
	for (Engine *e : Engine::Iterate()) {
		if ((e->info.climates & 1) != 0) e->available_to = EVERY_COMPANY;
	}
	Company *c = Company::Get(_local_company);
	c->rail_types = 0xF;
	c->road_types = ROADTYPES_ROAD;
	switch (type) {
		case VEH_TRAIN: Give(CMD_BUILD_TRAIN_DEPOT, depot, TrainDepotToBuild{}); break;
		case VEH_ROAD: Give(CMD_BUILD_ROAD_DEPOT, depot, RoadDepotToBuild{}); break;
		case VEH_SHIP:
			MakeSea(this->depot);
			MakeSea(this->depot + 1);
			Give(CMD_BUILD_SHIP_DEPOT, this->depot, ShipDepotToBuild{AXIS_X});
			break;
		default: {
			const AirportToBuild airport = {.type = AIRPORT_COUNTRY, .join = {.station = NEW_STATION}};
			Give(CMD_BUILD_AIRPORT, this->depot, airport);
			// Vehicles are bought at the hangar, not at the corner from which the airport is
			// built.
			this->depot += ToTileIndexDiff(AirportSpec::Get(AIRPORT_COUNTRY)->depot_table.front());
		}
	}
}

Vehicle *Garage::Buy(EngineID engine) const
{
	Give(_veh_build_proc_table[this->type], this->depot, VehicleToBuild{engine});
	return Vehicle::Get(_new_vehicle_id);
}

Vehicle *Garage::Buy() const
{
	constexpr EngineID USUAL[VEH_COMPANY_END] = {0, 118, 206, 221};
	constexpr EngineID COAL_WAGON = 28;
	Vehicle *v = this->Buy(USUAL[this->type]);
	if (this->type != VEH_TRAIN) return v;
	for (int i = 0; i < 2; i++) {
		const Vehicle *wagon = this->Buy(COAL_WAGON);
		// A new wagon may already hang on the train; only a loose one is moved.
		if (wagon->First() == v) continue;
		// Last() is read anew, so the second wagon goes behind the first.
		Give(CMD_MOVE_RAIL_VEHICLE, 0, TrainPartToMove{.part = wagon->index, .behind = v->Last()->index});
	}
	return v;
}

void Garage::Sell(const Vehicle *v) const { Give(_veh_sell_proc_table[this->type], v->tile, VehicleToSell{v->index}); }
