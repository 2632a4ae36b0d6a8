/** What wear and use cost a vehicle: it stands still while it is broken down, and is paid for by the day. */
#include "base/date_type.h"
#include "catalogue/sounds.h"
#include "company/company_func.h"
#include "newgrf/vehicles.h"
#include "settings/game_rules.h"
#include "sound/sound_func.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/vehicle_tick.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

/* Stages of Vehicle::breakdown_counter; above them it counts down to a breakdown. */
constexpr uint8_t BREAKDOWN_OVER = 0;
constexpr uint8_t BREAKDOWN_STANDS = 1;
constexpr uint8_t BREAKDOWN_BEGINS = 2;

static void PlayBreakdownSound(const Vehicle *v)
{
	// True means that the vehicle's own sound takes the place of the usual one.
	if (PlayVehicleSound(v, VSE_BREAKDOWN)) return;
	const bool is_toy = GetClimate() == CLIMATE_TOYLAND;
	if (v->type == VEH_ROAD) {
		SndPlayVehicleFx(is_toy ? SND_BREAKDOWN_ROAD_TOY : SND_BREAKDOWN_ROAD, v);
	} else {
		SndPlayVehicleFx(is_toy ? SND_BREAKDOWN_TOY : SND_BREAKDOWN_TRAIN_SHIP, v);
	}
}

static void BreakDown(Vehicle *v)
{
	v->breakdown_counter = BREAKDOWN_STANDS;
	v->speed = 0;
	// Stays at 255, since wrapping round to 0 would look like a vehicle fresh from service.
	if (v->breakdowns_since_service != 255) v->breakdowns_since_service++;
	v->MarkDirty();
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);
	PlayBreakdownSound(v);

	if (v->IsHidden()) return;
	EffectVehicle *smoke = CreateEffectVehicleRel(v, 4, 4, 5, EV_BREAKDOWN_SMOKE);
	if (smoke != nullptr) smoke->animation_state = v->breakdown_delay * 2;
}

// True while the vehicle stands, also in the call that ends the breakdown; false while the counter
// still runs down to it. The counter must not be BREAKDOWN_OVER here, since 0 would pass for
// standing.
bool GoOnBreakingDown(Vehicle *v)
{
	if (v->breakdown_counter > BREAKDOWN_BEGINS) {
		if (!v->current_order.IsType(OT_LOADING)) v->breakdown_counter--;
		return false;
	}

	if (v->breakdown_counter == BREAKDOWN_BEGINS) BreakDown(v);
	const uint8_t ticks_to_a_step = v->type == VEH_TRAIN ? 4 : 2;
	// The remainder comes first, so the delay shrinks only when tick_counter is a multiple of the
	// step: at 4, 8 and 12 for a train, at 2, 4 and 6 for others.
	if (v->tick_counter % ticks_to_a_step != 0 || --v->breakdown_delay != 0) return true;
	v->breakdown_counter = BREAKDOWN_OVER;
	v->MarkDirty();
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	return true;
}

void PayRunningCost(Vehicle *v)
{
	if (v->running_ticks == 0) return;
	// The share of a year's cost for the ticks run: half a year's ticks cost half of it.
	// Multiplying first keeps small amounts from being rounded away.
	const Money cost = v->GetRunningCost() * v->running_ticks / (DAYS_IN_YEAR * DAY_TICKS);
	v->profit_this_year -= cost;
	v->running_ticks = 0;
	SubtractMoneyFromCompanyFract(v->owner, CommandCost(v->GetExpenseType(false), cost));
	SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);
	SetWindowClassesDirty(GetWindowClassForVehicleType(v->type));
}
