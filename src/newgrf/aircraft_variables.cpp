/** What aircraft do, in the numbers that add-ons know from the predecessor. */
#include "newgrf/station_spec.h"
#include "newgrf/vehicle_variables.h"
#include "station/airport.h"
#include "station/station.h"
#include "vehicle/air/aircraft.h"

// Puts an aircraft's state into fixed numbers, by three lookups that don't depend on each other.
// Airport type and movement state look at the target airport, and fall back to a city airport and
// to flight when there is no valid one. The movement action needs no airport: state, speed and
// current order decide. States without a number of their own give 0.
uint8_t GetOldAirportType(const Aircraft *v)
{
	const Station *st = GetTargetAirportIfValid(v);
	return MapAirportTypeToKZOType(st != nullptr ? st->airport_type : uint8_t{AIRPORT_CITY});
}

uint8_t GetOldMovementState(const Aircraft *v)
{
	constexpr uint8_t IN_FLIGHT = 18;
	constexpr uint8_t LANDS_ON_PAD = 25;
	const Station *st = GetTargetAirportIfValid(v);
	if (st == nullptr) return IN_FLIGHT;

	const AirportFTAClass *airport = st->Airport();
	// A position outside this airport's table counts as having no flags; a plane heading for
	// terminal 1 then gives 7, not 2.
	const AirportMovement flags =
		v->position < airport->GetNumPositions() ? airport->MovingData(v->position)->flags : MOVE_NONE;
	const bool raised_pad = airport->delta_z != 0;
	const bool stands = (flags & MOVE_EXACT_POS) != 0;
	const bool lowers = (flags & MOVE_HELI_LOWER) != 0;
	const bool turns_in_the_air = (flags & MOVE_SLOW_TURN) != 0;

	switch (v->state) {
		case HEADING_HANGAR:
			// Lowering is tested before turning, so a position with both flags gives 25 and not
			// 18.
			if (lowers) return LANDS_ON_PAD;
			if (turns_in_the_air) return IN_FLIGHT;
			return stands ? 0 : 1;
		case HEADING_TERMINAL_1: return stands ? 2 : 7;
		case HEADING_TERMINAL_2: return stands ? 3 : 6;
		case HEADING_TERMINAL_3:
		case HEADING_TERMINAL_4:
		case HEADING_TERMINAL_5:
		case HEADING_TERMINAL_6:
		case HEADING_TERMINAL_7:
		case HEADING_TERMINAL_8: return stands ? 4 : 6;
		case HEADING_HELIPAD_1:
		case HEADING_HELIPAD_2:
		case HEADING_HELIPAD_3:
		case HEADING_HELIPAD_4:
			if (lowers) return LANDS_ON_PAD;
			return turns_in_the_air ? IN_FLIGHT : 7;
		case HEADING_TAKEOFF: return 11;
		case HEADING_START_TAKEOFF: return 13;
		case HEADING_END_TAKEOFF: return 15;
		case HEADING_HELI_TAKEOFF:
			// On a raised pad the flags of the position don't matter; only at ground level do they
			// choose between 23 and 7.
			if (raised_pad) return 26;
			return (flags & MOVE_HELI_RAISE) != 0 ? 23 : 7;
		case HEADING_FLYING: return (flags & MOVE_HOLD) != 0 ? 16 : IN_FLIGHT;
		case HEADING_LANDING: return 21;
		case HEADING_END_LANDING: return (flags & MOVE_BRAKE) != 0 ? 22 : 9;
		case HEADING_HELI_LANDING:
		case HEADING_HELI_END_LANDING:
			// Until it lowers it counts as flying, even above a raised pad.
			if (!lowers) return IN_FLIGHT;
			return raised_pad ? 28 : LANDS_ON_PAD;
		default: return 0;
	}
}

uint8_t GetOldMovementAction(const Aircraft *v)
{
	constexpr uint8_t TO_HANGAR = 17;
	const bool loads = v->current_order.IsType(OT_LOADING);
	switch (v->state) {
		case HEADING_HANGAR: return v->speed != 0 ? TO_HANGAR : 0;
		case HEADING_TERMINAL_1:
		case HEADING_HELIPAD_1: return loads ? 1 : 7;
		// Terminals and helipads share numbers, with 6 added when not loading: 2 becomes 8. From
		// the third on, all share 3 and 9.
		case HEADING_TERMINAL_2:
		case HEADING_HELIPAD_2: return loads ? 2 : 8;
		case HEADING_TERMINAL_3:
		case HEADING_TERMINAL_4:
		case HEADING_TERMINAL_5:
		case HEADING_TERMINAL_6:
		case HEADING_TERMINAL_7:
		case HEADING_TERMINAL_8:
		case HEADING_HELIPAD_3:
		case HEADING_HELIPAD_4: return loads ? 3 : 9;
		case HEADING_TAKEOFF:
		case HEADING_START_TAKEOFF:
		case HEADING_END_TAKEOFF:
		case HEADING_HELI_TAKEOFF: return 13;
		case HEADING_FLYING: return 18;
		case HEADING_LANDING:
		case HEADING_END_LANDING:
		case HEADING_HELI_LANDING:
		// Without a depot order this is the same 7 as for terminal 1 when not loading.
		case HEADING_HELI_END_LANDING: return v->current_order.IsType(OT_GOTO_DEPOT) ? TO_HANGAR : 7;
		default: return 0;
	}
}
