/** What aircraft do in each tick: twice, since they are faster than the rest. */
#include "vehicle/air/aircraft.h"
#include "vehicle/air/flight.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/vehicle_move.h"
#include "window/window_func.h"

namespace {

/* Turns of the rotor take longer the higher its speed is; below 16 it stands still. */

void ChangeRotorSpeed(const Aircraft *v, Aircraft *rotor)
{
	constexpr uint16_t STARTING = 112;
	constexpr uint16_t SLOWEST = 128;
	// A rising value slows the rotor by one per tick. From 128 on it waits for the last picture of
	// the turn before it drops to 0, which means standing.
	if (v->current_order.IsType(OT_LOADING) || v->IsStopped()) {
		if (rotor->speed == 0) return;
		rotor->speed++;
		if (rotor->speed >= SLOWEST && rotor->state == HRS_ROTOR_MOVING_3) rotor->speed = 0;
	} else {
		if (rotor->speed == 0) rotor->speed = STARTING;
		// Runs down to just below ROTOR_IDLES; Rise lowers it further before the helicopter lifts
		// off.
		if (rotor->speed >= ROTOR_IDLES) rotor->speed--;
	}
}

void TurnRotor(Aircraft *v)
{
	Aircraft *rotor = v->Next()->Next();
	if (rotor->IsHidden()) return;
	ChangeRotorSpeed(v, rotor);

	rotor->tick_counter++;
	// At speed 112 the picture changes every 112 / 16 = 7 ticks.
	const unsigned ticks_of_turn = rotor->speed / 16;
	if (ticks_of_turn == 0) {
		rotor->state = HRS_ROTOR_STOPPED;
		const SpriteID image = GetRotorImage(v);
		if (rotor->image == image) return;
		rotor->image = image;
	} else {
		if (rotor->tick_counter < ticks_of_turn) return;
		rotor->tick_counter = 0;
		// After the third picture it goes back to the first moving one, not to the stopped one.
		// The state has to change before GetRotorImage reads it.
		rotor->state = rotor->state >= HRS_ROTOR_MOVING_3 ? HRS_ROTOR_MOVING_1 : rotor->state + 1;
		rotor->image = GetRotorImage(v);
	}
	VehicleMove(rotor, true);
}

/** Aircraft don't stand while they are broken down: they smoke and fly slowly. */
void CountDownToBreakdown(Aircraft *v)
{
	constexpr uint8_t BREAKS_DOWN = 2;
	// Above 2 the counter runs towards a breakdown, at 2 it happens, and 1 marks it as under way.
	// It runs in both half ticks, so it falls by two per tick, but pauses while loading.
	if (v->breakdown_counter < BREAKS_DOWN) return;
	if (v->breakdown_counter > BREAKS_DOWN) {
		if (!v->current_order.IsType(OT_LOADING)) v->breakdown_counter--;
		return;
	}
	v->breakdown_counter = 1;
	v->status |= VS_AIRCRAFT_SMOKE;
	if (v->breakdowns_since_service != 255) v->breakdowns_since_service++;
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);
}

// A breakdown ends as soon as the aircraft is slower than 10, for instance when it halts at a
// stand or waits for a block.
void HandleAircraftSmoke(Aircraft *v)
{
	constexpr uint16_t REPAIRED_BELOW = 10; ///< speed
	constexpr int TICKS_OF_CLOUD = 32;
	// Offsets in x and y by direction; opposite directions have opposite signs.
	static constexpr int8_t ENGINES[DIR_END][2] = {
		{5, 5}, {6, 0}, {5, -5}, {0, -6}, {-5, -5}, {-6, 0}, {-5, 5}, {0, 6}};
	if ((v->status & VS_AIRCRAFT_SMOKE) == 0) return;
	if (v->speed < REPAIRED_BELOW) {
		v->status &= ~VS_AIRCRAFT_SMOKE;
		v->breakdown_counter = 0;
	} else if (v->tick_counter % TICKS_OF_CLOUD == 0) {
		CreateEffectVehicleRel(v, ENGINES[v->direction][0], ENGINES[v->direction][1], 2, EV_SMOKE);
	}
}

/** False when the aircraft has vanished. */
bool DoHalfTick(Aircraft *v, bool second)
{
	v->tick_counter++;
	// Comes before the check for stopped, so that a stopped wreck is still handled.
	if (v->IsCrashed()) return HandleCrashedAircraft(v);
	if (v->IsStopped()) return true;

	CountDownToBreakdown(v);
	HandleAircraftSmoke(v);
	ProcessOrders(v);
	v->HandleLoading(second);
	// Asked after ProcessOrders and HandleLoading, as both may change the order; an aircraft that
	// loads or is just leaving the station doesn't move.
	if (!v->current_order.IsType(OT_LOADING) && !v->current_order.IsType(OT_LEAVESTATION)) FlyOneStep(v);
	return true;
}

} // namespace

bool Aircraft::Tick()
{
	// Shadow and rotor do nothing on their own; the body moves them.
	if (!this->IsNormalAircraft()) return true;
	if (!this->IsStopped()) this->running_ticks++;
	if (this->subtype == AIR_HELICOPTER) TurnRotor(this);
	this->current_order_time++;
	// If the first half reports that the aircraft has vanished, the second is skipped, since it
	// would use a vehicle that is gone.
	return DoHalfTick(this, false) && DoHalfTick(this, true);
}
