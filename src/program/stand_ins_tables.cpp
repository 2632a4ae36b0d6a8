/**
 * Stand-ins for the game's tables that add-ons change: they are empty, and stay so.
 */
#include "cargo/cargotype.h"
#include "industry/industrytype.h"
#include "program/stand_in.h"
#include "town/house.h"

STAND_IN void ResetHouses() {}
STAND_IN void ResetIndustries() {}
STAND_IN void SetupCargoForClimate(uint8_t) {}
STAND_IN CargoID GetCargoIDByLabel(CargoLabel) { return INVALID_CARGO; }
