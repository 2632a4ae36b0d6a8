/** What things cost, and how that changes over the years. */
#include "company/economy.h"

#include <algorithm>
#include <array>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "cargo/cargotype.h"
#include "grid/map.h"
#include "newgrf/grf_file.h"
#include "settings/game_settings.h"
#include "vehicle/vehicle_type.h"
#include "window/window_func.h"

Money _price[BPR_END];
Economy _economy;

static constexpr uint8_t GLOBAL = PriceBaseSpec::GLOBAL_FEATURE;
static constexpr uint8_t TRAINS = VEH_TRAIN;
static constexpr uint8_t ROAD_VEHICLES = VEH_ROAD;
static constexpr uint8_t SHIPS = VEH_SHIP;
static constexpr uint8_t AIRCRAFT = VEH_AIRCRAFT;

const PriceBaseSpec _price_base_specs[BPR_END] = {
#define PRICE(name, start_price, category, feature, fallback) {start_price, category, feature, fallback},
#include "company/price_table.inc"
};

/** What add-ons make of each price, as a power of two. */
static std::array<int8_t, BPR_END> _price_base_multiplier;

/** 1.0 as a 16.16 number. */
static constexpr uint64_t NO_INFLATION = 1 << 16;
/** Afterwards prices stay, or they would grow beyond all bounds. */
static constexpr Year INFLATION_YEARS = 170;
/** The part of a percent by which a 16.16 factor grows in a month: 65536 / 100 / 12. */
static constexpr uint64_t MONTHLY_PERCENT = 54;
static constexpr uint64_t MAX_MONTHLY_INFLATION = 0x7FFF'FFFF;

void InitializeEconomy() { _economy.price_inflation = _economy.payment_inflation = NO_INFLATION; }

void StartupEconomy()
{
	const uint8_t interest = _settings_game.difficulty.initial_interest;
	_economy.interest_rate = _economy.inflation_amount = interest;
	_economy.payment_inflation_amount = interest == 0 ? 0 : interest - 1;
	_economy.cycle = static_cast<int16_t>(GB(Random(), 0, 8) + 168);

	RecomputePrices();
	StartupIndustryDailyChanges(true);
}

void StartupIndustryDailyChanges(bool init_counter)
{
	constexpr uint32_t DAYS_IN_MONTH = 31;
	_economy.industry_change_increment = MapSize() / DAYS_IN_MONTH; // one change a month on a map of 256 x 256 tiles
	if (init_counter) _economy.industry_change_counter = 0;
}

/** The level of difficulty that a price follows: low, medium or high. */
static uint8_t GetPriceLevel(PriceCategory category)
{
	switch (category) {
		case PCAT_RUNNING: return _settings_game.difficulty.vehicle_costs;
		case PCAT_CONSTRUCTION: return _settings_game.difficulty.construction_cost;
		default: return 1;
	}
}

static Money ComputePrice(Price index)
{
	const PriceBaseSpec &spec = _price_base_specs[index];
	Money price = spec.start_price;
	switch (GetPriceLevel(spec.category)) {
		case 0: price = price * 3 >> 2; break;
		case 1: break;
		default: price = price * 9 >> 3; break;
	}

	/* The multiplier and the fraction of the inflation are one shift, so that nothing is rounded in between. */
	price = static_cast<int64_t>(static_cast<uint64_t>(static_cast<int64_t>(price)) * _economy.price_inflation);
	price >>= 16 - _price_base_multiplier[index];

	if (price == 0) return spec.start_price < 0 ? -1 : 1;
	return price;
}

void RecomputePrices()
{
	const uint64_t max_loan = (_settings_game.difficulty.max_loan * _economy.price_inflation) >> 16;
	_economy.max_loan = static_cast<int64_t>(max_loan / MAX_LOAN_INTERVAL * MAX_LOAN_INTERVAL);

	for (uint8_t i = 0; i < BPR_END; i++) _price[i] = ComputePrice(static_cast<Price>(i));

	for (CargoID cargo : SetBits(_cargo_mask)) {
		CargoSpec *spec = CargoSpec::Get(cargo);
		spec->current_payment = static_cast<int64_t>((spec->initial_payment * _economy.payment_inflation) >> 16);
	}

	for (WindowClass cls : {WCL_BUILD_VEHICLE, WCL_REPLACE_VEHICLE, WCL_VEHICLE_DETAILS, WCL_VEHICLE_REFIT,
			 WCL_ENGINE_PREVIEW, WCL_BUILD_INDUSTRY}) {
		SetWindowClassesDirty(cls);
	}
	SetWindowDirty(WCL_PAYMENT_RATES, 0);
}

/** Adds a month of a yearly percentage. */
static void Inflate(uint64_t &factor, uint8_t percent)
{
	factor += std::min((factor * percent * MONTHLY_PERCENT) >> 16, MAX_MONTHLY_INFLATION);
}

void AddInflation(bool check_year)
{
	if (check_year && _cur_year - _settings_game.game_creation.starting_year >= INFLATION_YEARS) return;
	Inflate(_economy.price_inflation, _economy.inflation_amount);
	Inflate(_economy.payment_inflation, _economy.payment_inflation_amount);
}

Money GetPrice(Price index, unsigned cost_factor, const GRFFile *grf_file, int shift)
{
	if (index >= BPR_END) return 0;
	const Money cost = _price[index] * cost_factor;
	if (grf_file != nullptr) shift += grf_file->price_base_multipliers[index];
	return shift >= 0 ? cost << shift : cost >> -shift;
}

void ResetPriceBaseMultipliers() { _price_base_multiplier.fill(0); }

void SetPriceBaseMultiplier(Price price, int factor)
{
	_price_base_multiplier[price] = static_cast<int8_t>(Clamp<int>(factor, MIN_PRICE_MODIFIER, MAX_PRICE_MODIFIER));
}
