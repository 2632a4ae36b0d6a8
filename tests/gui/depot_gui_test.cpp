/**
 * The windows in which vehicles are bought, kept and replaced.
 */
#include <gtest/gtest.h>

#include <array>

#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "gui/building_site.h"
#include "gui/every_window.h"
#include "gui/garage.h"
#include "gui/vehicle/vehicle_gui.h"
#include "support/test_language.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// Tiles are numbered row by row, so this is x = 36, y = 34 on a map 64 tiles wide: 34 * 64 + 36 =
// 2212. Depot windows carry this number, so it must match the tile on which Garage builds.
constexpr TileIndex DEPOT = TileIndex{34} * 64 + 36;

void Give(auto command, TileIndex tile, const auto &what)
{
	EXPECT_TRUE(DoCommandP(tile, what, command).Succeeded()) << GetCommandName(command);
}

// Being a template on the type, it yields plain functions without parameters for the tables below.
// The site is cleared first so that the depot lands on the expected tile each time.
template <VehicleType TYPE>
void OpenPurchase()
{
	ClearBuildingSite();
	ShowBuildVehicleWindow(Garage(TYPE).depot, TYPE);
}

template <VehicleType TYPE>
void OpenAvailable()
{
	ClearBuildingSite();
	// The object is gone at the end of the line, but the depot it has built stays. Without a tile,
	// the window is numbered by the vehicle type, as the table below expects.
	Garage{TYPE};
	ShowBuildVehicleWindow(INVALID_TILE, TYPE);
}

/** Of each type two models and a third that is in service with them; trains have wagons, and others are left over. */
void BuyFleet(VehicleType type, TileIndex depot)
{
	// The rows are looked up by vehicle type, so they must keep the order of that enum.
	static constexpr std::array<EngineID, 7> fleets[VEH_COMPANY_END] = {{0, 28, 28, 27, 13, 28, 29},
		{116, 118, 123, 123, 126, 116, 116}, {204, 206, 206, 207, 208, 204, 206}, {215, 217, 221, 224, 253, 254, 221}};
	for (const EngineID engine : fleets[type]) {
		// Each type has its own command for buying; the mask keeps just the command's number from
		// the table's entry.
		Give(Command<VehicleToBuild>{_veh_build_proc_table[type] & CMDW_NUMBER_MASK}, depot,
			VehicleToBuild{engine, true});
		const Train *part = Train::GetIfValid(_new_vehicle_id);
		// Other vehicles give null here. Engines stand alone already, and wagons of model 29 are
		// left without a train on purpose.
		if (part == nullptr || !part->IsFreeWagon() || engine == 29) continue;
		for (Train *train : Train::Iterate()) {
			// A train longer than 24 is passed over, so later wagons go to the next engine. The
			// wagon is put behind the last part of the first train that fits, and the break keeps
			// it from being moved again.
			if (!train->IsFrontEngine() || train->consist_length > 24) continue;
			DoCommandP(0, TrainPartToMove{part->index, train->Last()->index}, CMD_MOVE_RAIL_VEHICLE);
			break;
		}
	}
}

template <VehicleType TYPE>
void OpenDepot()
{
	ClearBuildingSite();
	const TileIndex depot = Garage(TYPE).depot;
	BuyFleet(TYPE, depot);
	ShowDepotWindow(depot, TYPE);
}

template <VehicleType TYPE>
void OpenReplacement()
{
	ClearBuildingSite();
	BuyFleet(TYPE, Garage(TYPE).depot);
	ShowReplaceGroupVehicleWindow(DEFAULT_GROUP, TYPE);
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
// The hangar lies three tiles further along x than the other depots, at 2215.
constexpr int HANGAR = DEPOT + 3;

} // namespace

TRY_WINDOWS(Purchase, {"BuyTrains", OpenPurchase<VEH_TRAIN>, WCL_BUILD_VEHICLE, DEPOT},
	{"BuyRoadVehicles", OpenPurchase<VEH_ROAD>, WCL_BUILD_VEHICLE, DEPOT},
	{"BuyShips", OpenPurchase<VEH_SHIP>, WCL_BUILD_VEHICLE, DEPOT},
	{"BuyAircraft", OpenPurchase<VEH_AIRCRAFT>, WCL_BUILD_VEHICLE, HANGAR},
	{"AvailableTrains", OpenAvailable<VEH_TRAIN>, WCL_BUILD_VEHICLE, VEH_TRAIN},
	{"AvailableAircraft", OpenAvailable<VEH_AIRCRAFT>, WCL_BUILD_VEHICLE, VEH_AIRCRAFT});

TRY_WINDOWS(Depots, {"TrainDepot", OpenDepot<VEH_TRAIN>, WCL_VEHICLE_DEPOT, DEPOT},
	{"RoadVehicleDepot", OpenDepot<VEH_ROAD>, WCL_VEHICLE_DEPOT, DEPOT},
	{"ShipDepot", OpenDepot<VEH_SHIP>, WCL_VEHICLE_DEPOT, DEPOT},
	{"Hangar", OpenDepot<VEH_AIRCRAFT>, WCL_VEHICLE_DEPOT, HANGAR});

TRY_WINDOWS(Replacement, {"ReplaceTrains", OpenReplacement<VEH_TRAIN>, WCL_REPLACE_VEHICLE, VEH_TRAIN},
	{"ReplaceRoadVehicles", OpenReplacement<VEH_ROAD>, WCL_REPLACE_VEHICLE, VEH_ROAD},
	{"ReplaceShips", OpenReplacement<VEH_SHIP>, WCL_REPLACE_VEHICLE, VEH_SHIP},
	{"ReplaceAircraft", OpenReplacement<VEH_AIRCRAFT>, WCL_REPLACE_VEHICLE, VEH_AIRCRAFT});

TRY_WINDOWS(Preview, {"NewLocomotive", OpenPreview<LOCOMOTIVE>, WCL_ENGINE_PREVIEW, LOCOMOTIVE},
	{"NewBus", OpenPreview<BUS>, WCL_ENGINE_PREVIEW, BUS}, {"NewFerry", OpenPreview<FERRY>, WCL_ENGINE_PREVIEW, FERRY},
	{"NewAeroplane", OpenPreview<AEROPLANE>, WCL_ENGINE_PREVIEW, AEROPLANE});

TEST(Replacement, FitsTheScreenInWordyLanguages)
{
	PlayOnBuildingSite([](Robot &) {
		// The longer text has to be in place before the window opens, because it is the width of
		// that new window that is checked. The object lives until the end of the test.
		const LanguageFolder languages;
		languages.Speak("TXT_ENGINE_DETAIL_CAPACITY : {BLACK}Room for this much of its cargo: {CARGO} {STRING}");
		ShowReplaceGroupVehicleWindow(DEFAULT_GROUP, VEH_ROAD);
		EXPECT_LE(FindWindowById(WCL_REPLACE_VEHICLE, VEH_ROAD)->width, _screen.width);
	});
}
