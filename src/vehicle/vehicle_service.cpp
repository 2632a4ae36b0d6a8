/**
 * When vehicles visit a depot by themselves: to be serviced, or because a better engine waits for them.
 */
#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "company/company_base.h"
#include "settings/game_settings.h"
#include "vehicle/articulated.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_stop.h"
#include "window/window_func.h"

// Decides when a vehicle should seek a depot, and resets its wear once it is there. The date and
// reliability written here are what IsServiceDue later measures against. NeedsAutomaticServicing
// first rules out vehicles whose orders speak against a visit, then asks NeedsServicing, which
// wants service to be due and also of some use, be it against breakdowns or for a replacement.
// NeedsAutorenewing stands apart and goes by age and the company's settings.
void VehicleServiceInDepot(Vehicle *v)
{
	v->last_service_date = _date;
	v->breakdowns_since_service = 0;
	v->reliability = Engine::Get(v->engine)->reliability;
	SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);
}

static bool IsServiceDue(const Vehicle *v, const Company *c)
{
	if (!c->settings.vehicle.servint_ispercent) return v->last_service_date + v->service_interval < _date;
	// As a percentage the interval is the loss allowed: with 20 and an engine at 1000, service is
	// due below 800, but not at 800 itself.
	return v->reliability < Engine::Get(v->engine)->reliability * (100 - v->service_interval) / 100;
}

/** The engine that shall replace a part's own, or INVALID_ENGINE; it must carry what the part carries. */
static EngineID GetPendingReplacement(const Vehicle *part, GroupID group, const Company *c)
{
	const EngineID engine = EngineReplacement(c->engine_renewals, part->engine, group);
	const Engine *e = Engine::GetIfValid(engine); // a rule may outlive the add-on of its engine
	if (e == nullptr || !HasBit(e->available_to, c->index)) return INVALID_ENGINE;

	CargoTypes some_part;
	CargoTypes all_parts;
	GetArticulatedRefitMasks(engine, true, &some_part, &all_parts);
	if (some_part == 0) return engine;

	CargoID cargo;
	if (IsArticulatedVehicleCarryingDifferentCargos(part, &cargo)) return INVALID_ENGINE;
	// INVALID_CARGO sets no condition and is tested first, so it is never used as a bit number.
	return cargo == INVALID_CARGO || HasBit(all_parts, cargo) ? engine : INVALID_ENGINE;
}

/** Whether some part can be replaced, and the company can pay for all that can. */
static bool IsReplacementPending(const Vehicle *front, const Company *c)
{
	Money needed = c->settings.engine_renew_money;
	if (c->money < needed) return false;

	bool pending = false;
	const auto next_unit = [](const Vehicle *v) -> const Vehicle * {
		// From gives null for what is no train, so for other types the loop ends after the front.
		const Train *t = Train::From(v);
		return t == nullptr ? nullptr : t->GetNextUnit();
	};
	for (const Vehicle *v = front; v != nullptr; v = next_unit(v)) {
		const EngineID engine = GetPendingReplacement(v, front->group, c);
		if (engine == INVALID_ENGINE) continue;
		pending = true;
		// Twice the price is asked for: with 100 to keep and one engine at 50, the company needs
		// 200.
		needed += Engine::Get(engine)->GetCost() * 2;
		if (c->money < needed) return false;
	}
	return pending;
}

bool Vehicle::NeedsServicing() const
{
	if (this->IsStopped() || this->IsCrashed()) return false;
	const Company *c = Company::Get(this->owner);
	if (!IsServiceDue(this, c)) return false;

	const bool breakdowns = _settings_game.difficulty.vehicle_breakdowns != 0;
	return breakdowns || !_settings_game.order.no_servicing_if_no_breakdowns || IsReplacementPending(this, c);
}

bool Vehicle::NeedsAutomaticServicing() const
{
	if (_settings_game.order.gotodepot && VehicleHasDepotOrders(this)) return false;
	if (this->current_order.IsType(OT_LOADING)) return false;
	// A visit for service may be judged anew, while any other depot order under way is left alone.
	if (this->current_order.IsType(OT_GOTO_DEPOT) && this->current_order.GetDepotOrderType() != ODTF_SERVICE) {
		return false;
	}
	return this->NeedsServicing();
}

bool Vehicle::NeedsAutorenewing(const Company *c) const
{
	constexpr int DAYS_IN_MONTH = 30;
	if (!c->settings.engine_renew || this->age == 0) return false;
	// With a max_age of 5000 days and 6 months set, renewal starts at an age of 5000 + 6 * 30 =
	// 5180 days.
	return this->age - this->max_age >= c->settings.engine_renew_months * DAYS_IN_MONTH;
}
