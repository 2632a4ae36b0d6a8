/**
 * Stand-ins for towns: there are none.
 */
#include "program/stand_in.h"
#include "town/town_func.h"

STAND_IN bool GenerateTowns(TownLayout) { return true; }
