/** What a road vehicle does in each tick: it follows its orders, gets faster, and moves its parts one after another. */
#include <algorithm>

#include "map/bridge.h"
#include "map/bridge_map.h"
#include "settings/client_settings.h"
#include "vehicle/order.h"
#include "vehicle/road/roadveh_drive.h"
#include "vehicle/road/roadveh_step.h"
#include "vehicle/vehicle_tick.h"
#include "window/window_func.h"

/** Returns how far the vehicle gets in this tick. */
static int Accelerate(RoadVehicle *v)
{
	constexpr unsigned ACCELERATION = 256;
	const unsigned gain = v->speed_fraction + (v->overtaking != 0 ? 2 * ACCELERATION : ACCELERATION);
	v->speed_fraction = gain & 0xFF;

	const unsigned limit = v->speed > v->max_speed ? v->speed - v->speed / 10 - 1 : v->max_speed;
	const unsigned wanted = std::min(v->speed + (gain >> 8), limit);
	unsigned speed = wanted;
	if (v->drive_state == RVS_WORMHOLE && !v->IsHidden()) {
		speed = std::min(speed, GetBridgeSpec(GetBridgeType(v->tile))->speed * 2u);
	}
	if (speed != v->speed) {
		v->speed = speed;
		if (_settings_client.gui.vehicle_speed) SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
	}

	const int distance = v->progress + wanted * 3 / 4;
	v->progress = 0;
	return distance;
}

/** A step across a corner is longer than one along an axis. */
static int GetStepLength(const RoadVehicle *v) { return IsDiagonalDirection(v->direction) ? 192 : 256; }

/** One step of all parts; false when the vehicle must stop. */
static bool MoveAllParts(RoadVehicle *front)
{
	const RoadVehicle *prev = nullptr;
	for (RoadVehicle *part = front; part != nullptr; part = part->Next()) {
		if (!MoveRoadVehPart(part, prev)) return false;
		prev = part;
	}
	return true;
}

static void Move(RoadVehicle *v)
{
	int distance = Accelerate(v);
	int step = GetStepLength(v);
	bool is_blocked = false;
	while (distance >= step) {
		distance -= step;
		is_blocked = !MoveAllParts(v);
		if (is_blocked) break;
		step = GetStepLength(v);
		if (distance >= step && RoadVehCheckTrainCrash(v)) break;
	}

	/* A whole step leaves the right pictures behind, but those of add-ons may change at any time. */
	for (RoadVehicle *part = v; part != nullptr; part = part->Next()) {
		if ((is_blocked || part->IsDrawnByAddon()) && !part->IsHidden()) part->UpdateViewport(false, false);
	}
	if (v->progress == 0) v->progress = std::min(is_blocked ? step - 1 : distance, 0xFF);
}

bool RoadVehicle::Tick()
{
	if (!this->IsRoadVehFront()) return true;
	if (!this->IsStopped()) this->running_ticks++;
	this->tick_counter++;
	this->current_order_time++;
	if (this->reverse_counter != 0) this->reverse_counter--;
	if (this->IsCrashed() || RoadVehCheckTrainCrash(this)) return HandleCrashedRoadVeh(this);
	if (HandleBreakdown(this) || this->IsStopped()) return true;

	ProcessOrders(this);
	this->HandleLoading();
	if (this->current_order.IsType(OT_LOADING)) return true;

	if (this->IsInDepot() && RoadVehLeaveDepot(this, true)) return true;
	Move(this);
	return true;
}
