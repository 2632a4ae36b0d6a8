/**
 * The vehicles' clock: what they do in each tick, day and year.
 */
#include "vehicle/vehicle_tick.h"

#include "vehicle/vehicle.h"
#include "vehicle/vehicle_windows.h"
#include "window/window_func.h"

uint8_t _age_cargo_skip_counter = 1;
std::vector<VehicleToAutoreplace> _vehicles_to_autoreplace;

void StopAllVehicles()
{
	for (Vehicle *v : Vehicle::Iterate()) {
		v->status |= VS_STOPPED;
		v->MarkDirty();
		SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VEHICLE_VIEW_START_STOP);
		SetWindowDirty(WCL_VEHICLE_DEPOT, v->tile);
	}
}
