/**
 * Prices, inflation and the ups and downs of the economy.
 *
 * Everything is paid in multiples of sixty base prices. Invariant: `_price` follows from the difficulty, the inflation
 * and the add-ons; who changes one of them calls RecomputePrices.
 */
#pragma once

#include "base/money.h"

struct GRFFile;

/** Indices of `_price`. */
enum Price : uint8_t {
#define PRICE(name, start_price, category, feature, fallback) name,
#include "company/price_table.inc"
#undef PRICE
	BPR_END,
	INVALID_PRICE = 255,
};

extern Money _price[BPR_END];

/** The difficulty setting that scales a price. */
enum PriceCategory : uint8_t {
	PCAT_NONE,
	PCAT_RUNNING,      ///< `vehicle_costs`
	PCAT_CONSTRUCTION, ///< `construction_cost`
};

struct PriceBaseSpec {
	/** A feature that is no kind of vehicle: the price is the same for everybody. */
	static constexpr uint8_t GLOBAL_FEATURE = 17;

	Money start_price;
	PriceCategory category;
	uint8_t grf_feature;  ///< the kind of vehicles whose add-ons keep a multiplier of their own
	Price fallback_price; ///< whose multiplier it takes when an add-on sets none for it
};
extern const PriceBaseSpec _price_base_specs[BPR_END];

/** Multipliers of add-ons are powers of two. */
constexpr int8_t MIN_PRICE_MODIFIER = -8;
constexpr int8_t MAX_PRICE_MODIFIER = 16;

struct Economy {
	Money max_loan = 0;                   ///< now
	int16_t cycle = 0;                    ///< months of good times left; 0 to -12 in a recession
	uint8_t interest_rate = 0;            ///< of loans, in percent a year, as the next two
	uint8_t inflation_amount = 0;         ///< of prices
	uint8_t payment_inflation_amount = 0; ///< of what cargo earns
	uint32_t industry_change_counter = 0; ///< 16.16: whole ones are changes due today
	uint32_t industry_change_increment = 0;
	uint64_t price_inflation = 1 << 16; ///< 16.16, since the game began
	uint64_t payment_inflation = 1 << 16;
	/* Only old savegames fill these, until they are converted. */
	Money old_max_loan_unrounded = 0;
	uint16_t old_max_loan_fraction = 0;

	/** Houses and industries produce half as much. */
	bool IsRecession() const { return this->cycle <= 0; }
};
extern Economy _economy;

constexpr int64_t LOAN_INTERVAL = 10'000;     ///< the step in which loans are taken and repaid
constexpr int64_t MAX_LOAN_INTERVAL = 50'000; ///< to which the largest loan is rounded down
constexpr int64_t MAX_GIFT = 20'000'000;      ///< from one company to another

void InitializeEconomy();
/** Begins a game's economy by its difficulty settings. */
void StartupEconomy();
void RecomputePrices();
/** A month of inflation; with `check_year`, only in the first 170 years. */
void AddInflation(bool check_year = true);
/** Sets the pace at which industries change, by the size of the map. */
void StartupIndustryDailyChanges(bool init_counter);

/** A base price times a factor and 2^shift, with the multiplier that an add-on has for its own vehicles. */
Money GetPrice(Price index, unsigned cost_factor, const GRFFile *grf_file, int shift = 0);
void ResetPriceBaseMultipliers();
void SetPriceBaseMultiplier(Price price, int factor);
