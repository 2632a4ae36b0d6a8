/**
 * The variables of vehicles.
 *
 * Most show a field as it is. What needs a walk along the whole vehicle is remembered by its parts, until the vehicle
 * forgets it (ForgetVariables): every change of parts, cargo, owner or colours must see to that.
 */
#include "newgrf/vehicle_variables.h"

#include <algorithm>
#include <array>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/log.h"
#include "base/math_func.h"
#include "cargo/cargotype.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "newgrf/grf_file.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/livery.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"

namespace {

// FindMostCommon also returns it when nothing was counted, so it stands for a missing subtype as
// well.
constexpr uint8_t NONE = 0xFF; ///< in the place of a cargo

/* What vehicles and models have in common. */

uint32_t DescribeCargo(CargoID cargo, const GRFFile *file)
{
	if (cargo >= NUM_CARGO) return NONE;
	const CargoSpec *cs = CargoSpec::Get(cargo);
	// Without a file the number is 0, which differs from the NONE of a missing cargo.
	const uint8_t number = file != nullptr ? file->cargo_map[cargo] : 0;
	// The number fills the lowest byte, the weight starts at bit 8 and the classes at bit 16:
	// number 3, weight 16 and classes 0x20 give 0x00201003.
	return number | cs->weight << 8 | uint32_t{cs->classes} << 16;
}

uint32_t DescribeOwner(CompanyID owner, EngineID engine, EngineID front_engine, const Vehicle *v)
{
	uint32_t colours = 0;
	// An owner that is no company has no livery, so its colours stay 0.
	if (Company::IsValidID(owner)) {
		const Livery *livery = GetEngineLivery(engine, owner, front_engine, v, LIT_ALL);
		// The second colour takes the upper four bits: colours 2 and 5 give 0x52.
		colours = static_cast<uint8_t>(livery->colour1 + livery->colour2 * 16);
	}
	// The owner is in the lowest byte, bit 16 marks a company played by the computer, and the
	// colours are in the highest byte.
	return owner | static_cast<uint32_t>(Company::IsValidAiID(owner)) << 16 | colours << 24;
}

uint32_t GetOldYear(Year year)
{
	// Years count from 0 to 170 and so fit in a byte. Earlier ones give 0, later ones 170.
	constexpr Year LAST = ORIGINAL_BASE_YEAR + 170;
	return Clamp(year, ORIGINAL_BASE_YEAR, LAST) - ORIGINAL_BASE_YEAR;
}

/* What needs a walk. */

/** Counts parts on one side of a vehicle's part, as long as they fit. */
template <class Fits>
uint8_t CountParts(const Vehicle *v, Vehicle *(Vehicle::*step)() const, Fits fits)
{
	uint8_t count = 0;
	// Starts at the neighbour, so v itself isn't counted, and ends at the first part that doesn't
	// fit, even if fitting ones follow.
	for (const Vehicle *u = (v->*step)(); u != nullptr && fits(u); u = (u->*step)()) count++;
	return count;
}

uint32_t GetPosition(const Vehicle *v)
{
	const auto any = [](const Vehicle *) { return true; };
	const uint32_t before = CountParts(v, &Vehicle::Previous, any);
	const uint32_t after = CountParts(v, &Vehicle::Next, any);
	// The last number is the length less one: the third of five parts gives 2, 2 and 4, together
	// 0x00040202.
	return before | after << 8 | (before + after) << 16;
}

uint32_t GetPositionAmongEqualParts(const Vehicle *v)
{
	const auto is_equal = [v](const Vehicle *u) { return u->engine == v->engine; };
	const uint32_t before = CountParts(v, &Vehicle::Previous, is_equal);
	const uint32_t after = CountParts(v, &Vehicle::Next, is_equal);
	// Here the last number includes the part itself, unlike in GetPosition: the middle one of
	// three equal parts gives 0x00030101. Equal parts beyond a different one don't count.
	return before | after << 8 | (before + after + 1) << 16;
}

/** The index of the highest count, the first one of several; NONE when nothing was counted. */
template <size_t N>
uint8_t FindMostCommon(const std::array<uint16_t, N> &counts)
{
	const auto most = std::ranges::max_element(counts);
	return *most == 0 ? NONE : static_cast<uint8_t>(most - counts.begin());
}

/** What a part and those behind it carry. */
uint32_t SumUpCargo(const Vehicle *v)
{
	// Besides leaving out parts that can't carry anything, this keeps cargo_type within the bounds
	// of cargos.
	const auto carries = [](const Vehicle *u) { return u->cargo_capacity != 0 && u->cargo_type < NUM_CARGO; };
	std::array<uint16_t, NUM_CARGO> cargos{};
	// The result has one byte for the classes, so those above bit 7 are cut off.
	uint8_t classes = 0;
	uint8_t user_data = 0;
	for (const Vehicle *u = v; u != nullptr; u = u->Next()) {
		// This comes before the check for cargo, so that engines and other parts without capacity
		// add their bits too.
		if (const Train *t = Train::From(u)) user_data |= t->user_data;
		if (!carries(u)) continue;
		classes |= CargoSpec::Get(u->cargo_type)->classes;
		cargos[u->cargo_type]++;
	}

	const uint8_t cargo = FindMostCommon(cargos);
	// Needs a second walk: subtypes count only for the most common cargo, which isn't known before
	// the first walk ends.
	std::array<uint16_t, 256> subtypes{};
	for (const Vehicle *u = v; u != nullptr; u = u->Next()) {
		if (carries(u) && u->cargo_type == cargo) subtypes[u->cargo_subtype]++;
	}
	const uint8_t bitnum = cargo == NONE ? NONE : CargoSpec::Get(cargo)->bitnum;
	// From the lowest byte up: classes, cargo, subtype, user data. When nothing can be carried,
	// cargo and subtype are both 0xFF.
	return classes | bitnum << 8 | FindMostCommon(subtypes) << 16 | uint32_t{user_data} << 24;
}

uint32_t DescribeOwnerOf(const Vehicle *v)
{
	// The livery can depend on the engine in front. Vehicles other than trains and road vehicles
	// keep INVALID_ENGINE.
	EngineID front_engine = INVALID_ENGINE;
	if (const Train *t = Train::From(v)) front_engine = t->lead_engine_type;
	if (const RoadVehicle *rv = RoadVehicle::From(v)) front_engine = rv->first_engine;
	return DescribeOwner(v->owner, v->engine, front_engine, v);
}

/** Variables 0x40 to 0x43. */
uint32_t GetRemembered(const Vehicle *v, uint8_t variable)
{
	// The order must follow the variables, since entry picks both the function here and the place
	// in grf_cache.
	static constexpr uint32_t (*FIND[])(const Vehicle *) = {
		GetPosition, GetPositionAmongEqualParts, SumUpCargo, DescribeOwnerOf};
	const uint8_t entry = variable - 0x40;
	// v is const, so the vehicle is fetched again by its index to be written to.
	Vehicle *record = Vehicle::Get(v->index); // that remembers the answer
	// The bit says that the entry holds an answer. Until it is cleared the function isn't called
	// again, even if the parts have changed.
	if (!HasBit(record->grf_cache_valid, entry)) {
		record->grf_cache[entry] = FIND[entry](v);
		SetBit(record->grf_cache_valid, entry);
	}
	return record->grf_cache[entry];
}

/* Where it is. */

/** How a part stands to those before and behind it, as turns of 45 degrees. */
uint32_t GetCurvature(const Vehicle *v)
{
	if (v->type != VEH_TRAIN && v->type != VEH_ROAD) return 0;
	const auto get_turn = [](const Vehicle *from, const Vehicle *to) -> unsigned {
		// Adding DIR_END keeps the difference from being negative: from direction 1 to direction 3
		// is (1 - 3 + 8) % 8 = 6. At either end of the vehicle there is no neighbour, which counts
		// as straight.
		return from == nullptr || to == nullptr ? 0 : (from->direction - to->direction + DIR_END) % DIR_END;
	};
	// Turns 5 to 7 are short ones the other way round. Adding 8 makes them negative numbers of
	// four bits: 6 becomes 14, which is -2.
	const auto with_sign = [](unsigned turn) { return turn > 4 ? turn + 8 : turn; }; // to the left, in four bits
	const unsigned before = get_turn(v->Previous(), v);
	const unsigned behind = get_turn(v, v->Next());
	// The third turn, from the part before to the part behind, is added up from the plain turns
	// and gets its sign last: 7 and 2 give 9 % 8 = 1.
	return with_sign(before) | with_sign(behind) << 8 | with_sign((before + behind) % DIR_END) << 16;
}

uint32_t DescribeFlight(const Vehicle *v)
{
	const Aircraft *a = Aircraft::From(v);
	// All bits set tell that this is no aircraft.
	if (a == nullptr) return 0xFFFFFFFF;
	const Vehicle *shadow = a->Next();
	// The next part of an aircraft is its shadow, so the difference is the height above the
	// shadow; without one it is 0.
	const uint16_t height = shadow != nullptr ? a->z_pos - shadow->z_pos : 0;
	return GetOldAirportType(a) | uint32_t{height} << 8;
}

/** Only trains can have several parts that matter. */
uint32_t CountPartsOfModel(const Vehicle *v, uint8_t local_id)
{
	uint32_t count = 0;
	// A train is counted from this part to its end, without the parts in front. For other vehicles
	// the loop ends after v itself.
	for (const Vehicle *u = v; u != nullptr; u = v->type == VEH_TRAIN ? u->Next() : nullptr) {
		count += Engine::Get(u->engine)->addon.local_id == local_id;
	}
	return count;
}

/* What it is and does. */

uint32_t GetOldSubtype(const Vehicle *v)
{
	enum : uint8_t { ENGINE = 0, WAGON = 2, FREE_WAGON = 4 };
	switch (v->type) {
		case VEH_TRAIN: {
			const Train *t = Train::From(v);
			// The engine is tested first, so only a part that isn't one can be a free wagon.
			return t->IsEngine() ? ENGINE : t->IsFreeWagon() ? FREE_WAGON : WAGON;
		}
		case VEH_AIRCRAFT:
		case VEH_DISASTER: return v->subtype;
		case VEH_EFFECT: return v->subtype * 2;
		default: return 0;
	}
}

uint32_t GetWaitingTime(const Vehicle *v)
{
	// Loading comes before the type, so a train that loads shows its loading time and not
	// wait_ticks.
	if (v->current_order.IsType(OT_LOADING)) return v->load_unload_ticks;
	if (const Train *t = Train::From(v)) return t->wait_ticks;
	if (const Aircraft *a = Aircraft::From(v)) return a->turn_counter;
	return 0;
}

uint32_t GetOldSpeed(const Vehicle *v, unsigned speed)
{
	// The speed of aircraft is converted, with the multiplication first so that less is lost in
	// rounding: 320 gives 3200 / 128 = 25. Others keep their number. Both are cut to 16 bits.
	return static_cast<uint16_t>(v->type == VEH_AIRCRAFT ? speed * 10 / 128 : speed);
}

uint32_t GetMaxSpeed(const Vehicle *v)
{
	const Train *t = Train::From(v);
	// Each part of a train answers with the limit stored in the first part, not with its own.
	return t != nullptr ? t->First()->parts_max_speed : GetOldSpeed(v, v->max_speed);
}

uint32_t GetOldSpriteSet(const Vehicle *v)
{
	const Train *t = Train::From(v);
	// Only a train part with its add-on's own sprites can be shown as reversed; a flipped part
	// with another sprite set keeps the number of that set.
	const bool is_reversed =
		t != nullptr && t->sprite_set == CUSTOM_VEHICLE_SPRITE && (t->rail_flags & TF_FLIPPED) != 0;
	return is_reversed ? CUSTOM_VEHICLE_SPRITE_REVERSED : v->sprite_set;
}

uint32_t GetOldFlags(const Vehicle *v)
{
	enum : uint16_t { POWERED = 1 << 5, UNPOWERED = 1 << 6, HAS_REVERSED = 1 << 8, PROTOTYPE = 1 << 10 };
	uint32_t flags = (v->state_flags & VSF_BUILT_AS_PROTOTYPE) != 0 ? PROTOTYPE : 0;
	const Train *t = Train::From(v);
	// The remaining flags need rail fields, so other vehicles have at most PROTOTYPE.
	if (t == nullptr) return flags;

	if ((t->rail_flags & TF_REVERSE_TOGGLE) != 0) flags |= HAS_REVERSED;
	// A powered wagon gets its power from the front, so the rail type of the first part decides.
	// An engine goes by its own. Wagons without power get neither POWERED nor UNPOWERED.
	const bool is_driven = (t->rail_flags & TF_POWERED_WAGON) != 0;
	if (is_driven || t->IsEngine()) {
		const RailType below = GetTileRailType(t->tile);
		const RailType needed = is_driven ? t->First()->rail_type : t->rail_type;
		// A tile without a rail type counts as unpowered. It is tested first, so that
		// HasPowerOnRail isn't asked about INVALID_RAILTYPE.
		flags |= below != INVALID_RAILTYPE && HasPowerOnRail(needed, below) ? POWERED : UNPOWERED;
	}
	return flags;
}

/**
 * Numbers that are longer than a byte stand in two variables, an even one with all of it and an odd one with its second
 * byte; or in four, each from a later byte on.
 */
uint32_t FromPair(uint8_t variable, uint32_t number) { return variable % 2 == 0 ? number : GB(number, 8, 8); }
// The variable must be one of the four from first on, or the shift is wrong: with first 0xD2 and
// the number 0x12345678, 0xD4 shifts by 16 and gives 0x1234.
uint32_t FromFour(uint8_t variable, uint8_t first, uint32_t number) { return number >> 8 * (variable - first); }
uint32_t FromMoney(uint8_t variable, uint8_t first, Money money)
{
	// Sums beyond 32 bits are limited before they are split. Negative ones keep their sign bit in
	// the first variable: -2 gives 0xFFFFFFFE.
	return FromFour(variable, first, ClampToI32(money));
}

std::optional<uint32_t> GetAnyVehiclesVariable(const Vehicle *v, uint8_t variable, uint8_t parameter)
{
	const auto pair = [variable](uint32_t number) { return FromPair(variable, number); };
	const Engine *e = Engine::Get(v->engine);
	// VehicleGetVariable asks here first, so a number with a case here never reaches the functions
	// for single types.
	switch (variable) {
		case 0x25: return GetEngineGRFID(v->engine);
		case 0x40:
		case 0x41:
		case 0x42:
		case 0x43: return GetRemembered(v, variable);
		case 0x44: return DescribeFlight(v);
		case 0x45: return GetCurvature(v);
		case 0x46: return v->motion_counter;
		case 0x47: return DescribeCargo(v->cargo_type, e->addon.file);
		case 0x48: return e->flags;
		case 0x49: return v->build_year;
		case 0x60: return CountPartsOfModel(v, parameter);

		case 0x80: return v->type + 0x10;
		case 0x81: return GetOldSubtype(v);
		case 0x84:
		case 0x85: return pair(v->index);
		case 0x8A: return v->current_order.MapOldOrder();
		case 0x8B: return v->current_order.dest;
		case 0x8C: return v->GetNumOrders();
		case 0x8D: return v->current_order_index;
		case 0x90:
		case 0x91: return pair(GetWaitingTime(v));
		case 0x92:
		// Counted from the original base year to suit 16 bits; later days than that allows stay at
		// 65535.
		case 0x93: return pair(ClampToU16(v->last_service_date - DAYS_TILL_ORIGINAL_BASE_YEAR));
		case 0x94:
		case 0x95: return pair(v->service_interval);
		case 0x96: return v->last_station;
		case 0x97: return v->tick_counter;
		case 0x98:
		case 0x99: return pair(GetMaxSpeed(v));
		case 0x9A:
		case 0x9B: return pair(v->x_pos);
		case 0x9C:
		case 0x9D: return pair(v->y_pos);
		case 0x9E: return v->z_pos;
		case 0x9F: return v->direction;
		case 0xA8:
		case 0xA9: return pair(static_cast<uint16_t>(v->image));
		case 0xB2: return v->status;
		// Answered with a fixed 0, so it isn't logged as unhandled.
		case 0xB3: return 0;
		case 0xB4:
		case 0xB5: return pair(GetOldSpeed(v, v->speed));
		case 0xB6: return v->speed_fraction;
		case 0xB7: return v->acceleration;
		case 0xB9: return v->cargo_type;
		case 0xBA:
		case 0xBB: return pair(v->cargo_capacity);
		case 0xBC:
		case 0xBD: return pair(ClampToU16(v->cargo.Count()));
		case 0xBE: return v->cargo.Source();
		// Limited to what a byte can hold, so long journeys stay at 255.
		case 0xBF: return std::min(v->cargo.DaysInTransit(), 0xFFu);
		case 0xC0:
		case 0xC1: return pair(v->age);
		case 0xC2:
		// A negative max_age shows as the highest number, not as 0.
		case 0xC3: return pair(v->max_age < 0 ? 0xFFFF : ClampToU16(v->max_age));
		// The year in a single byte; variable 0x49 gives it in full.
		case 0xC4: return GetOldYear(v->build_year);
		case 0xC5: return v->unit_number;
		case 0xC6:
		case 0xC7: return pair(e->addon.local_id);
		case 0xC8: return GetOldSpriteSet(v);
		case 0xC9: return v->day_counter;
		case 0xCA: return v->breakdowns_since_service;
		case 0xCB: return v->breakdown_counter;
		case 0xCC: return v->breakdown_delay;
		case 0xCD: return v->breakdown_chance;
		case 0xCE:
		case 0xCF: return pair(v->reliability);
		case 0xD0:
		case 0xD1: return pair(v->reliability_decay);
		case 0xD2:
		case 0xD3:
		case 0xD4:
		case 0xD5: return FromMoney(variable, 0xD2, v->GetDisplayProfitThisYear());
		case 0xD6:
		case 0xD7:
		case 0xD8:
		case 0xD9: return FromMoney(variable, 0xD6, v->GetDisplayProfitLastYear());
		// The last part has no follower and gives INVALID_VEHICLE.
		case 0xDA: return v->Next() == nullptr ? INVALID_VEHICLE : v->Next()->index;
		case 0xDC:
		case 0xDD:
		case 0xDE:
		case 0xDF: return FromMoney(variable, 0xDC, v->value);
		case 0xF2: return v->cargo_subtype;
		case 0xFA: return v->random_bits;
		case 0xFB: return v->pending_triggers;
		case 0xFE:
		// Variable 0xFF shows the flags from bit 8 on: HAS_REVERSED appears there as 1 and
		// PROTOTYPE as 4.
		case 0xFF: return pair(GetOldFlags(v));
		default: return {};
	}
}

std::optional<uint32_t> GetTrainVariable(const Train *t, uint8_t variable)
{
	switch (variable) {
		case 0xE2: return t->track_bits;
		case 0xE6: return t->rail_type;
		case 0xF3: return t->part_length;
		case 0xF4:
		case 0xF5:
		case 0xF6:
		// The power is kept for the whole train in its first part, and counts as 0 as long as that
		// part doesn't know it.
		case 0xF7: return FromFour(variable, 0xF4, t->First()->knows_power ? t->First()->consist_power : 0);
		case 0xFC:
		case 0xFD: return FromPair(variable, t->First()->index);
		default: return {};
	}
}

std::optional<uint32_t> GetRoadVehicleVariable(const RoadVehicle *rv, uint8_t variable)
{
	switch (variable) {
		case 0xE2: return rv->drive_state;
		case 0xE4:
		case 0xE5: return FromPair(variable, rv->blocked_counter);
		case 0xE6: return rv->overtaking;
		case 0xE7: return rv->overtaking_counter;
		case 0xE8:
		case 0xE9: return FromPair(variable, rv->crash_ticks);
		default: return {};
	}
}

std::optional<uint32_t> GetAircraftVariable(const Aircraft *a, uint8_t variable)
{
	switch (variable) {
		case 0xE2: return GetOldMovementState(a);
		case 0xE3: return a->target_airport;
		case 0xE6: return GetOldMovementAction(a);
		default: return {};
	}
}

std::optional<uint32_t> GetVariableOfType(const Vehicle *v, uint8_t variable)
{
	// The same number means different things by type: 0xE2 is track_bits for a train and
	// drive_state for a road vehicle. The type is settled here, so the functions above use their
	// pointer without a test.
	switch (v->type) {
		case VEH_TRAIN: return GetTrainVariable(Train::From(v), variable);
		case VEH_ROAD: return GetRoadVehicleVariable(RoadVehicle::From(v), variable);
		case VEH_AIRCRAFT: return GetAircraftVariable(Aircraft::From(v), variable);
		default: return {};
	}
}

} // namespace

std::optional<uint32_t> VehicleGetVariable(const Vehicle *v, uint8_t variable, uint8_t parameter)
{
	std::optional<uint32_t> value = GetAnyVehiclesVariable(v, variable, parameter);
	if (!value.has_value()) value = GetVariableOfType(v, variable);
	// Reached only when neither lookup knows the variable. The caller gets an empty value, which
	// differs from a valid 0.
	if (!value.has_value()) DEBUG(grf, 1, "Unhandled vehicle property 0x%X, type 0x%X", variable, v->type);
	return value;
}

std::optional<uint32_t> GetModelVariable(const Engine *e, uint8_t variable)
{
	switch (variable) {
		// A model has no owner and no vehicle, so the company that is acting now lends its
		// colours, without an engine in front.
		case 0x43: return DescribeOwner(_current_company, e->index, INVALID_ENGINE, nullptr);
		case 0x46: return 0;
		case 0x47: return DescribeCargo(e->info.cargo_type, e->addon.file);
		case 0x48: return e->flags;
		// With no build year to show, the current year takes its place, here and in 0xC4.
		case 0x49: return _cur_year;
		case 0xC4: return GetOldYear(_cur_year);
		// A model has no parts behind it, so it answers like the last part of a vehicle.
		case 0xDA: return INVALID_VEHICLE;
		case 0xF2: return 0;
		// Unlike VehicleGetVariable this writes nothing to the log; the empty value is the only
		// sign.
		default: return {};
	}
}
