/**
 * The windows that show vehicles.
 */
#include <gtest/gtest.h>

#include "command/clicked.h"
#include "gui/building_site.h"
#include "gui/every_window.h"
#include "gui/garage.h"
#include "gui/vehicle/vehicle_gui.h"

namespace {

template <VehicleType TYPE>
const Vehicle *BuyFirst()
{
	ClearBuildingSite();
	return Garage(TYPE).Buy();
}

template <VehicleType TYPE>
void OpenView()
{
	ShowVehicleViewWindow(BuyFirst<TYPE>()->index);
}

template <VehicleType TYPE>
void OpenDetails()
{
	ShowVehicleDetailsWindow(BuyFirst<TYPE>());
}

template <VehicleType TYPE>
void OpenRefit()
{
	ShowVehicleRefitWindow(BuyFirst<TYPE>(), INVALID_VEH_ORDER_ID, nullptr);
}

} // namespace

TRY_WINDOWS(VehicleView, {"TrainView", OpenView<VEH_TRAIN>, WCL_VEHICLE_VIEW},
	{"RoadVehicleView", OpenView<VEH_ROAD>, WCL_VEHICLE_VIEW}, {"ShipView", OpenView<VEH_SHIP>, WCL_VEHICLE_VIEW},
	{"AircraftView", OpenView<VEH_AIRCRAFT>, WCL_VEHICLE_VIEW});

TRY_WINDOWS(VehicleDetails, {"TrainDetails", OpenDetails<VEH_TRAIN>, WCL_VEHICLE_DETAILS},
	{"RoadVehicleDetails", OpenDetails<VEH_ROAD>, WCL_VEHICLE_DETAILS},
	{"ShipDetails", OpenDetails<VEH_SHIP>, WCL_VEHICLE_DETAILS},
	{"AircraftDetails", OpenDetails<VEH_AIRCRAFT>, WCL_VEHICLE_DETAILS});

TRY_WINDOWS(VehicleRefit, {"TrainRefit", OpenRefit<VEH_TRAIN>, WCL_VEHICLE_REFIT},
	{"RoadVehicleRefit", OpenRefit<VEH_ROAD>, WCL_VEHICLE_REFIT}, {"ShipRefit", OpenRefit<VEH_SHIP>, WCL_VEHICLE_REFIT},
	{"AircraftRefit", OpenRefit<VEH_AIRCRAFT>, WCL_VEHICLE_REFIT});
