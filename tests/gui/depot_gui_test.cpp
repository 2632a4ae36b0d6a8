/**
 * The windows in which vehicles are bought, kept and replaced.
 */
#include <gtest/gtest.h>

#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "grid/map.h"
#include "gui/building_site.h"
#include "gui/every_window.h"
#include "gui/vehicle/vehicle_gui.h"
#include "map/water_map.h"
#include "rail/rail_cmd.h"
#include "road/road_cmd.h"
#include "station/airport.h"
#include "station/port_cmd.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"

namespace {

constexpr TileIndex DEPOT = TileIndex{34} * 64 + 36;

void Give(uint32_t command, TileIndex tile, CommandParameters p)
{
	EXPECT_TRUE(DoCommandP(tile, p, command).Succeeded()) << GetCommandName(command);
}

/** On the building site, where every model of the climate is for sale. Tells the tile. */
TileIndex BuildDepot(VehicleType type)
{
	for (Engine *e : Engine::Iterate()) {
		if ((e->info.climates & 1) != 0) e->available_to = EVERY_COMPANY;
	}
	Company *c = Company::Get(_local_company);
	c->rail_types = 0xF;
	c->road_types = ROADTYPES_ROAD;
	switch (type) {
		case VEH_TRAIN: Give(CMD_BUILD_TRAIN_DEPOT, DEPOT, TrainDepotToBuild{}.Pack()); return DEPOT;
		case VEH_ROAD: Give(CMD_BUILD_ROAD_DEPOT, DEPOT, RoadDepotToBuild{}.Pack()); return DEPOT;
		case VEH_SHIP:
			MakeSea(DEPOT);
			MakeSea(DEPOT + 1);
			Give(CMD_BUILD_SHIP_DEPOT, DEPOT, {AXIS_X, 0});
			return DEPOT;
		default: {
			const AirportToBuild airport = {.type = AIRPORT_COUNTRY, .join = {.station = NEW_STATION}};
			Give(CMD_BUILD_AIRPORT, DEPOT, airport.Pack());
			return DEPOT + ToTileIndexDiff(AirportSpec::Get(AIRPORT_COUNTRY)->depot_table.front());
		}
	}
}

template <VehicleType TYPE>
void OpenPurchase()
{
	ClearBuildingSite();
	ShowBuildVehicleWindow(BuildDepot(TYPE), TYPE);
}

template <VehicleType TYPE>
void OpenAvailable()
{
	ClearBuildingSite();
	BuildDepot(TYPE);
	ShowBuildVehicleWindow(INVALID_TILE, TYPE);
}

template <EngineID ENGINE>
void OpenPreview()
{
	ShowEnginePreviewWindow(ENGINE);
}

constexpr EngineID LOCOMOTIVE = 23;
constexpr EngineID BUS = 118;
constexpr EngineID FERRY = 206;
constexpr EngineID AEROPLANE = 221;
constexpr int HANGAR = DEPOT + 3;

} // namespace

TRY_WINDOWS(Purchase, {"BuyTrains", OpenPurchase<VEH_TRAIN>, WCL_BUILD_VEHICLE, DEPOT},
	{"BuyRoadVehicles", OpenPurchase<VEH_ROAD>, WCL_BUILD_VEHICLE, DEPOT},
	{"BuyShips", OpenPurchase<VEH_SHIP>, WCL_BUILD_VEHICLE, DEPOT},
	{"BuyAircraft", OpenPurchase<VEH_AIRCRAFT>, WCL_BUILD_VEHICLE, HANGAR},
	{"AvailableTrains", OpenAvailable<VEH_TRAIN>, WCL_BUILD_VEHICLE, VEH_TRAIN},
	{"AvailableAircraft", OpenAvailable<VEH_AIRCRAFT>, WCL_BUILD_VEHICLE, VEH_AIRCRAFT});

TRY_WINDOWS(Preview, {"NewLocomotive", OpenPreview<LOCOMOTIVE>, WCL_ENGINE_PREVIEW, LOCOMOTIVE},
	{"NewBus", OpenPreview<BUS>, WCL_ENGINE_PREVIEW, BUS}, {"NewFerry", OpenPreview<FERRY>, WCL_ENGINE_PREVIEW, FERRY},
	{"NewAeroplane", OpenPreview<AEROPLANE>, WCL_ENGINE_PREVIEW, AEROPLANE});
