/**
 * What the windows with details tell of each type of vehicle: model, value, capacity and load.
 */
#pragma once

#include <cstdint>

#include "vehicle/vehicle_type.h"

struct Aircraft;
struct RoadVehicle;
struct Ship;
struct Train;

enum TrainDetailsWindowTabs : uint8_t {
	TDW_TAB_CARGO,
	TDW_TAB_INFO,
	TDW_TAB_CAPACITY,
	TDW_TAB_TOTALS,
	TDW_TAB_END,
};

/** The height of a line in the list of a train's parts. */
int GetTrainDetailsLineHeight();
/** How many lines a tab has; none for a train that is gone. */
int GetTrainDetailsWndVScroll(VehicleID vehicle, TrainDetailsWindowTabs tab);
/** The lines from `vscroll_pos` on, as many as there is room for. */
void DrawTrainDetails(
	const Train *v, int left, int right, int y, int vscroll_pos, uint16_t vscroll_cap, TrainDetailsWindowTabs det_tab);

void DrawRoadVehDetails(const RoadVehicle *v, int left, int right, int y);
void DrawShipDetails(const Ship *v, int left, int right, int y);
void DrawAircraftDetails(const Aircraft *v, int left, int right, int y);
