/** Road vehicles that are destroyed: they burn, and vanish part by part. */
#include "base/random_func.h"
#include "station/roadstop.h"
#include "station/station_map.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/road/roadveh_drive.h"
#include "vehicle/vehicle_move.h"

// Gives null away from road stops, so callers check before they use it.
RoadStop *GetRoadStopOf(const RoadVehicle *v)
{
	return IsRoadStopTile(v->tile) ? RoadStop::GetByTile(v->tile, GetRoadStopType(v->tile)) : nullptr;
}

unsigned RoadVehicle::Crash(bool flooded)
{
	constexpr uint16_t NEARLY_GONE = 2000;
	unsigned victims = this->Vehicle::Crash(flooded);
	if (this->IsRoadVehFront()) {
		victims++; // the driver
		// A drive-through stop is left at once, but a bay stays taken until the wreck vanishes, in
		// DeleteLastRoadVeh.
		const bool is_in_queue =
			this->drive_state >= RVS_IN_DT_ROAD_STOP && this->drive_state <= RVS_IN_DT_ROAD_STOP_END;
		RoadStop *stop = is_in_queue ? GetRoadStopOf(this) : nullptr;
		if (stop != nullptr) stop->Leave(this);
	}
	// Starting at 2000 skips explosion and shaking, and leaves 220 ticks until parts begin to
	// vanish. Otherwise the next tick makes 2, and the wreck explodes.
	this->crash_ticks = flooded ? NEARLY_GONE : 1;
	return victims;
}

/** Debris flies about. */
static void RoadVehSetRandomDirection(RoadVehicle *v)
{
	for (; v != nullptr; v = v->Next()) {
		v->direction = ShakeWreck(v->direction, Random());
		v->UpdateViewport(true, true);
	}
}

static void DeleteLastRoadVeh(RoadVehicle *v)
{
	RoadVehicle *last = v->Last();
	const bool is_in_bay = last->drive_state >= RVS_IN_ROAD_STOP && last->drive_state < RVS_IN_DT_ROAD_STOP;
	RoadStop *stop = is_in_bay ? GetRoadStopOf(last) : nullptr;
	// Leaves the bay while the vehicle still exists.
	if (stop != nullptr) stop->Leave(last);
	last->Destroy();
}

bool HandleCrashedRoadVeh(RoadVehicle *v)
{
	constexpr uint16_t EXPLODES = 2;
	constexpr uint16_t COMES_TO_REST = 45;
	constexpr uint16_t VANISHES = 2220;
	v->crash_ticks++;
	if (v->crash_ticks == EXPLODES) {
		CreateEffectVehicleRel(v, 4, 4, 8, EV_EXPLOSION_LARGE);
	} else if (v->crash_ticks <= COMES_TO_REST) {
		// From 3 to 45, the wreck is shaken at each eighth tick.
		if (v->tick_counter % 8 == 0) RoadVehSetRandomDirection(v);
	} else if (v->crash_ticks >= VANISHES && v->tick_counter % 32 == 0) {
		// Must be asked first: a vehicle without followers is itself the last, and is gone
		// afterwards. False tells the caller not to touch `v` again.
		const bool is_last = v->Next() == nullptr;
		DeleteLastRoadVeh(v);
		return !is_last;
	}
	return true;
}
