/**
 * Stand-ins for the game's tables that add-ons change: they are empty, and stay so.
 */
#include "industry/industrytype.h"
#include "program/stand_in.h"
#include "town/house.h"

STAND_IN void ResetHouses() {}
STAND_IN void ResetIndustries() {}
