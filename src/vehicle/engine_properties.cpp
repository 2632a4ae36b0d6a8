/** What players read of an engine before they buy it. Add-ons can change most of it at any time. */
#include "cargo/cargotype.h"
#include "company/economy.h"
#include "newgrf/vehicles.h"
#include "settings/game_settings.h"
#include "vehicle/engine.h"

namespace {

/** Base prices are multiplied by 256ths. */
constexpr int FACTOR_SHIFT = -8;

/** Goods take twice the room of passengers and mail, heavier cargos four times. */
unsigned GetAircraftRoomPerUnit(CargoID cargo)
{
	switch (cargo) {
		case CARGO_PASSENGERS:
		case CARGO_MAIL: return 1;
		case CARGO_GOODS: return 2;
		default: return 4;
	}
}

// For passenger-class cargo the mail hold stays apart and is reported through mail_capacity; for
// other cargos both holds are added up before the division. With 100 seats and 20 units of mail,
// goods get (100 + 20) / 2 = 60, and a cargo of the default case gets 120 / 4 = 30. The pointer
// may be null, and it is left untouched for other cargos, so the caller has to clear its target
// first.
unsigned GetAircraftCapacity(const Engine *e, uint16_t *mail_capacity)
{
	unsigned capacity = GetEngineProperty(e->index, PROP_AIRCRAFT_PASSENGER_CAPACITY, e->air.passenger_capacity);
	const unsigned mail = GetEngineProperty(e->index, PROP_AIRCRAFT_MAIL_CAPACITY, e->air.mail_capacity);
	if (!IsCargoInClass(e->info.cargo_type, CC_PASSENGERS)) {
		capacity += mail;
	} else if (mail_capacity != nullptr) {
		*mail_capacity = mail;
	}
	return capacity / GetAircraftRoomPerUnit(e->info.cargo_type);
}

} // namespace

// Trains and road vehicles are judged by the capacity in their own record, not by an add-on's
// answer. A zero there makes GetDisplayDefaultCapacity return 0 before it asks for the property.
bool Engine::CanCarryCargo() const
{
	if (this->info.cargo_type == INVALID_CARGO) return false;
	switch (this->type) {
		case VEH_TRAIN: return this->rail.capacity != 0;
		case VEH_ROAD: return this->road.capacity != 0;
		default: return true;
	}
}

Money Engine::GetCost() const
{
	const auto cost = [this](Price price, PropertyID property, uint8_t factor) {
		return GetPrice(price, GetEngineProperty(this->index, property, factor), this->addon.file, FACTOR_SHIFT);
	};
	switch (this->type) {
		case VEH_TRAIN:
			// Wagons and engines share the cost property, but start from different base prices.
			return cost(
				this->IsWagon() ? BPR_WAGON_BUY : BPR_TRAIN_ENGINE_BUY, PROP_TRAIN_COST_FACTOR, this->rail.cost_factor);
		case VEH_ROAD: return cost(BPR_ROAD_VEHICLE_BUY, PROP_ROADVEH_COST_FACTOR, this->road.cost_factor);
		case VEH_SHIP: return cost(BPR_SHIP_BUY, PROP_SHIP_COST_FACTOR, this->ship.cost_factor);
		default: return cost(BPR_AIRCRAFT_BUY, PROP_AIRCRAFT_COST_FACTOR, this->air.cost_factor);
	}
}

Money Engine::GetRunningCost() const
{
	const auto cost = [this](uint8_t price, PropertyID property, uint8_t factor) -> Money {
		// This has to come before the cast, because 255 marks a model without running costs and
		// names no base price. The add-on is not asked in that case.
		if (price == NO_RUNNING_COST) return 0;
		const unsigned wanted = GetEngineProperty(this->index, property, factor);
		return GetPrice(static_cast<Price>(price), wanted, this->addon.file, FACTOR_SHIFT);
	};
	switch (this->type) {
		case VEH_TRAIN:
			return cost(this->rail.running_cost_price, PROP_TRAIN_RUNNING_COST_FACTOR, this->rail.running_cost);
		case VEH_ROAD:
			return cost(this->road.running_cost_price, PROP_ROADVEH_RUNNING_COST_FACTOR, this->road.running_cost);
		case VEH_SHIP: return cost(BPR_SHIP_RUNNING, PROP_SHIP_RUNNING_COST_FACTOR, this->ship.running_cost);
		default: return cost(BPR_AIRCRAFT_RUNNING, PROP_AIRCRAFT_RUNNING_COST_FACTOR, this->air.running_cost);
	}
}

// Road vehicles and ships store their speed in half units, so a stored 112 is shown as 56; trains
// and aircraft are shown as stored.
unsigned Engine::GetDisplayMaxSpeed() const
{
	switch (this->type) {
		case VEH_TRAIN: return GetEngineProperty(this->index, PROP_TRAIN_SPEED, this->rail.max_speed);
		case VEH_ROAD: return this->road.max_speed / 2;
		case VEH_SHIP: return GetEngineProperty(this->index, PROP_SHIP_SPEED, this->ship.max_speed) / 2;
		default: return this->air.max_speed;
	}
}

unsigned Engine::GetPower() const { return GetEngineProperty(this->index, PROP_TRAIN_POWER, this->rail.power); }

unsigned Engine::GetDisplayWeight() const
{
	// A multihead engine is bought as a pair, so the weight of both heads counts.
	// GetDisplayMaxTractiveEffort builds on this doubled weight.
	const unsigned heads = this->rail.rail_kind == RAILVEH_MULTIHEAD ? 2 : 1;
	return GetEngineProperty(this->index, PROP_TRAIN_WEIGHT, this->rail.weight) * heads;
}

unsigned Engine::GetDisplayMaxTractiveEffort() const
{
	constexpr unsigned GRAVITY = 10;
	const unsigned effort = GetEngineProperty(this->index, PROP_TRAIN_TRACTIVE_EFFORT, this->rail.tractive_effort);
	// The products come before the shift, which divides by 256 and rounds down: a weight of 100
	// and an effort of 76 give 76000 >> 8 = 296.
	return this->GetDisplayWeight() * effort * GRAVITY >> 8;
}

unsigned Engine::GetDisplayDefaultCapacity(uint16_t *mail_capacity) const
{
	// Cleared first, so that the caller reads 0 after the early return and for the types that have
	// no mail hold.
	if (mail_capacity != nullptr) *mail_capacity = 0;
	if (!this->CanCarryCargo()) return 0;
	switch (this->type) {
		case VEH_TRAIN: {
			const unsigned rear_head = this->rail.rail_kind == RAILVEH_MULTIHEAD ? this->rail.capacity : 0;
			return GetEngineProperty(this->index, PROP_TRAIN_CARGO_CAPACITY, this->rail.capacity) + rear_head;
		}
		case VEH_ROAD: return GetEngineProperty(this->index, PROP_ROADVEH_CARGO_CAPACITY, this->road.capacity);
		case VEH_SHIP: return GetEngineProperty(this->index, PROP_SHIP_CARGO_CAPACITY, this->ship.capacity);
		default: return GetAircraftCapacity(this, mail_capacity);
	}
}

Date Engine::GetLifeLengthInDays() const
{
	// Counting each year as 366 days keeps the life from ending before that many calendar years
	// have passed: 15 years make 5490 days.
	return (this->info.vehicle_life + _settings_game.vehicle.extend_vehicle_life) * DAYS_IN_LEAP_YEAR;
}
