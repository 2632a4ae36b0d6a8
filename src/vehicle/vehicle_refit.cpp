/**
 * What vehicles can carry, and how they are refitted for other cargos.
 *
 * Invariant: after a refit no part has more aboard than it can carry, and nothing of another cargo.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "company/economy.h"
#include "newgrf/texts.h"
#include "newgrf/vehicles.h"
#include "vehicle/engine.h"
#include "vehicle/refit_options.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_windows.h"
#include "window/window_func.h"

// Finds what a vehicle can carry by giving it the cargo in question for a moment, asking the
// engine's properties and callbacks, and putting the old cargo back. RefitByCommand checks an
// order, RefitVehicle goes through the parts to price and, with DCF_EXECUTE, change them, and
// FinishRefit renews what hangs on the cargo. The list of options and the search for a fitting
// subtype rest on the same supposition, made for one subtype after another. Each RefitVehicle,
// even a mere test, leaves the summed capacity of the parts in the variable below.
uint16_t _returned_refit_capacity = 0;

namespace {

/** Makes a vehicle carry something else for a question, and forget what add-ons were told of it before. */
class SupposedCargo {
public:
	SupposedCargo(Vehicle *v, CargoID cargo, uint8_t subtype)
		: v(v), cargo_before(v->cargo_type), subtype_before(v->cargo_subtype)
	{
		this->Suppose(cargo, subtype);
	}
	// Runs on every way out of the scope, so callers that return from inside a loop restore the
	// vehicle too.
	~SupposedCargo() { this->Suppose(this->cargo_before, this->subtype_before); }
	SupposedCargo(const SupposedCargo &) = delete;
	SupposedCargo &operator=(const SupposedCargo &) = delete;

	// May be called again and again, since the values to restore were saved at construction. The
	// variables are forgotten from the first vehicle of the chain, not just from this part.
	void Suppose(CargoID cargo, uint8_t subtype)
	{
		this->v->cargo_type = cargo;
		this->v->cargo_subtype = subtype;
		ForgetVariables(this->v->First());
	}

private:
	Vehicle *v;
	CargoID cargo_before;
	uint8_t subtype_before;
};

/** How many times the room of a passenger a unit of cargo takes, but for the smallest ones. */
unsigned GetCargoWeight(CargoID cargo)
{
	switch (cargo) {
		case CARGO_PASSENGERS: return 1;
		case CARGO_MAIL:
		case CARGO_GOODS: return 2;
		default: return 4;
	}
}

uint16_t GetMailCapacity(const Engine *e, const Vehicle *v)
{
	return GetVehicleProperty(v, PROP_AIRCRAFT_MAIL_CAPACITY, e->air.mail_capacity);
}

unsigned GetAircraftCapacity(const Engine *e, const Vehicle *v)
{
	unsigned room = GetVehicleProperty(v, PROP_AIRCRAFT_PASSENGER_CAPACITY, e->air.passenger_capacity);
	if (!IsCargoInClass(v->cargo_type, CC_PASSENGERS)) room += GetMailCapacity(e, v);
	// Room is counted in passengers, and mail takes it undivided. With places for 100 passengers
	// and 20 mail, a cargo outside the passenger class starts from 120: that is 120 of mail, or 30
	// of a cargo that weighs 4.
	return v->cargo_type == CARGO_MAIL ? room : room / GetCargoWeight(v->cargo_type);
}

/** What an engine's room for its own cargo is for another one. */
unsigned GetLandVehicleCapacity(const Engine *e, const Vehicle *v)
{
	const unsigned own = e->type == VEH_TRAIN ? GetVehicleProperty(v, PROP_TRAIN_CARGO_CAPACITY, e->rail.capacity)
											  : GetVehicleProperty(v, PROP_ROADVEH_CARGO_CAPACITY, e->road.capacity);
	// Multiplying first keeps the fraction until the end: 30 units of a cargo that weighs 2 make
	// 30 * 2 / 4 = 15 of one that weighs 4. For the engine's own cargo both weights cancel out.
	return own * GetCargoWeight(e->info.cargo_type) / GetCargoWeight(v->cargo_type);
}

std::optional<uint16_t> AskForCargoSuffix(const Vehicle *v)
{
	return GetVehicleCallback(CBID_VEHICLE_CARGO_SUFFIX, 0, 0, v->engine, v);
}

/** Whether there is the kind of cargo that a vehicle is supposed to carry. */
bool HasCargoKind(const Vehicle *v)
{
	constexpr uint16_t NO_SUCH_KIND = 0xFF;
	return AskForCargoSuffix(v).value_or(NO_SUCH_KIND) != NO_SUCH_KIND;
}

bool HasCargoSuffixes(const Engine *e) { return e->addon.Answers(CBID_VEHICLE_CARGO_SUFFIX); }

} // namespace

// Judges the vehicle by the cargo type and subtype set on it now, which is why callers suppose a
// cargo first. If `mail_capacity` is given it is written on every path, and stays 0 unless an
// aircraft has a cargo of the passenger class.
unsigned GetVehicleCapacity(const Vehicle *v, uint16_t *mail_capacity)
{
	if (mail_capacity != nullptr) *mail_capacity = 0;
	const Engine *e = Engine::Get(v->engine);
	if (!e->CanCarryCargo() || v->cargo_type >= NUM_CARGO) return 0; // stations have no place for what is no cargo
	if (mail_capacity != nullptr && e->type == VEH_AIRCRAFT && IsCargoInClass(v->cargo_type, CC_PASSENGERS)) {
		*mail_capacity = GetMailCapacity(e, v);
	}

	// A subtype other than 0 counts as a refit even with the engine's own cargo. Without a refit
	// the callback is not asked, and the properties alone decide.
	const bool is_refitted = v->cargo_type != e->info.cargo_type || v->cargo_subtype != 0;
	if (is_refitted) {
		const std::optional<uint16_t> answer = GetVehicleCallback(CBID_VEHICLE_REFIT_CAPACITY, 0, 0, v->engine, v);
		if (answer.has_value()) return *answer;
	}

	switch (e->type) {
		// No weights here: unless the callback answered, a ship holds the same number of units of
		// whatever cargo.
		case VEH_SHIP: return GetVehicleProperty(v, PROP_SHIP_CARGO_CAPACITY, e->ship.capacity);
		case VEH_AIRCRAFT: return GetAircraftCapacity(e, v);
		default: return GetLandVehicleCapacity(e, v);
	}
}

CommandCost GetRefitCost(EngineID engine)
{
	const Engine *e = Engine::Get(engine);
	const auto cost = [e, engine](ExpensesType type, Price price, int times = 1) {
		return CommandCost(type, GetPrice(price, e->info.refit_cost * times, GetEngineGRF(engine), -10));
	};
	switch (e->type) {
		case VEH_TRAIN: return cost(EXPENSES_TRAIN_RUN, e->IsWagon() ? BPR_WAGON_BUY : BPR_TRAIN_ENGINE_BUY, 2);
		case VEH_ROAD: return cost(EXPENSES_ROADVEH_RUN, BPR_ROAD_VEHICLE_BUY);
		case VEH_SHIP: return cost(EXPENSES_SHIP_RUN, BPR_SHIP_BUY);
		default: return cost(EXPENSES_AIRCRAFT_RUN, BPR_AIRCRAFT_BUY);
	}
}

static void RefitPart(Vehicle *v, CargoID cargo, uint8_t subtype, unsigned capacity, uint16_t mail_capacity)
{
	// Must come before the type is overwritten, as the old type decides what stays: the same cargo
	// is cut down to the new capacity, another one is thrown out entirely.
	v->cargo.Truncate(v->cargo_type == cargo ? capacity : 0);
	v->cargo_type = cargo;
	v->cargo_subtype = subtype;
	v->cargo_capacity = capacity;
	if (v->type != VEH_AIRCRAFT) return;

	Vehicle *shadow = v->Next(); // it carries the mail
	shadow->cargo_capacity = mail_capacity;
	// For a cargo outside the passenger class the mail capacity is 0, so this empties the shadow.
	shadow->cargo.Truncate(mail_capacity);
}

CommandCost RefitVehicle(Vehicle *v, bool only_this, CargoID new_cargo, uint8_t new_subtype, DoCommandFlag flags)
{
	CommandCost cost(v->GetExpenseType(false));
	unsigned total_capacity = 0;
	ForgetVariables(v->First());

	for (Vehicle *part = v; part != nullptr; part = only_this ? nullptr : part->Next()) {
		const Engine *e = Engine::Get(part->engine);
		// Parts that can't take the cargo keep what they have, and add neither cost nor capacity.
		// If that goes for all of them, the result is a cost to which nothing was added.
		if (!e->CanCarryCargo() || !HasBit(e->info.refit_mask, new_cargo)) continue;

		uint16_t mail_capacity;
		unsigned capacity;
		{
			// The block ends the supposition before the lines below compare and change the cargo.
			// If it lasted longer, each part would seem to have the new cargo already: the refit
			// would cost nothing, and RefitPart would keep the old load as if it were the new
			// cargo.
			const SupposedCargo supposed(part, new_cargo, new_subtype);
			capacity = GetVehicleCapacity(part, &mail_capacity);
		}
		total_capacity += capacity;
		// A change of subtype alone is free.
		if (new_cargo != part->cargo_type) cost.AddCost(GetRefitCost(part->engine));
		if (flags & DCF_EXECUTE) RefitPart(part, new_cargo, new_subtype, capacity, mail_capacity);
	}
	_returned_refit_capacity = total_capacity;
	ForgetVariables(v->First());
	return cost;
}

/** What depends on its cargo is found again, and windows show it. */
static void FinishRefit(Vehicle *front)
{
	front->colour_map = 0;
	AskAddOnsAgain(front);

	InvalidateWindowData(WCL_VEHICLE_DETAILS, front->index); // more or fewer parts may carry something
	SetWindowDirty(WCL_VEHICLE_REFIT, front->index);         // another refit has another price now
	SetWindowDirty(WCL_VEHICLE_DEPOT, front->tile);
	InvalidateWindowClassesData(GetWindowClassForVehicleType(front->type));
}

CommandCost RefitByCommand(VehicleType type, DoCommandFlag flags, const VehicleRefit &order)
{
	Vehicle *v;
	const CommandCost owned = FindOwn(type, order.vehicle, &v);
	if (owned.Failed()) return owned;
	const bool is_aircraft = type == VEH_AIRCRAFT;
	if (is_aircraft && !v->IsPrimaryVehicle()) return CMD_ERROR;
	const CommandCost is_ready = CheckIsInDepot(v, TXT_ERROR_CANT_REFIT_DESTROYED_VEHICLE);
	if (is_ready.Failed()) return is_ready;
	// Has to be settled before RefitVehicle, which uses the cargo as a bit number in the refit
	// mask.
	if (order.cargo >= NUM_CARGO) return CMD_ERROR;

	/* The shadow of an aircraft follows it. */
	const CommandCost cost = RefitVehicle(v, order.only_this || is_aircraft, order.cargo, order.subtype, flags);
	if ((flags & DCF_EXECUTE) != 0) FinishRefit(v->First());
	return cost;
}

StringID GetCargoSubtypeText(const Vehicle *v)
{
	return GetTextOfAnswer(GetEngineGRF(v->engine), AskForCargoSuffix(v)).value_or(TXT_COMMON_EMPTY);
}

// Compares the texts of subtypes, since the same number may mean different things to two engines.
// 0 is returned for a match at 0 as well as when nothing fits, so callers can't tell these apart.
uint8_t GetBestFittingSubType(Vehicle *from, Vehicle *to)
{
	const Engine *e_from = Engine::Get(from->engine);
	const Engine *e_to = Engine::Get(to->engine);
	if (!e_from->CanCarryCargo() || !e_to->CanCarryCargo()) return 0;
	if (!HasCargoSuffixes(e_from) || !HasCargoSuffixes(e_to)) return 0;
	if (!HasBit(e_to->info.refit_mask, from->cargo_type)) return 0;

	const StringID wanted = GetCargoSubtypeText(from);
	SupposedCargo supposed(to, from->cargo_type, 0);
	// The counter is wider than a subtype, because a uint8_t would wrap from 255 to 0 and never
	// reach 256.
	for (unsigned subtype = 0; subtype < 256; subtype++) {
		supposed.Suppose(from->cargo_type, subtype);
		if (!HasCargoKind(to)) return 0;
		if (GetCargoSubtypeText(to) == wanted) return subtype;
	}
	return 0;
}

/** What a part can carry of a cargo: one kind, or those that its add-on tells apart. */
static std::vector<RefitOption> GetKindsOfCargo(Vehicle *part, CargoID cargo)
{
	if (!HasCargoSuffixes(Engine::Get(part->engine))) return {{cargo, 0, TXT_COMMON_EMPTY}};
	std::vector<RefitOption> kinds;
	SupposedCargo supposed(part, cargo, 0);
	for (unsigned subtype = 0; subtype < 256; subtype++) {
		supposed.Suppose(cargo, subtype);
		const bool has_name = HasCargoKind(part);
		// Subtype 0 is listed even without a name, so that the cargo itself is not lost. After it
		// the first gap ends the search: with kinds at 0, 1 and 2 but none at 3, there are three
		// options.
		if (subtype != 0 && !has_name) break;
		kinds.push_back(
			{cargo, static_cast<uint8_t>(subtype), has_name ? GetCargoSubtypeText(part) : TXT_COMMON_EMPTY});
	}
	return kinds;
}

std::vector<RefitOption> BuildRefitList(Vehicle *v)
{
	std::vector<RefitOption> options;
	// Of ships and aircraft only the vehicle itself is asked, so an aircraft's shadow adds no
	// options.
	const bool with_parts = v->type == VEH_TRAIN || v->type == VEH_ROAD;
	for (Vehicle *part = v; part != nullptr; part = with_parts ? part->Next() : nullptr) {
		const Engine *e = Engine::Get(part->engine);
		if (!e->CanCarryCargo()) continue;
		for (CargoID cargo : SetBits(_cargo_mask & e->info.refit_mask)) {
			for (const RefitOption &kind : GetKindsOfCargo(part, cargo)) {
				// Options stay in the order in which they were first found, and a second wagon
				// that offers the same ones adds nothing.
				if (std::find(options.begin(), options.end(), kind) == options.end()) options.push_back(kind);
			}
		}
	}
	return options;
}
