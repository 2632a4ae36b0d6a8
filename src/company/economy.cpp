/** The tables of prices. */
#include "company/economy.h"

#include "vehicle/vehicle_type.h"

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
