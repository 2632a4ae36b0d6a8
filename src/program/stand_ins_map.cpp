/**
 * Stand-ins for the land: nobody draws it, and nobody watches how it is made.
 */
#include "industry/industry_func.h"
#include "map/land.h"
#include "map/tile_draw.h"
#include "program/stand_in.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"

STAND_IN void OnTick_Town() {}
STAND_IN void OnTick_Industry() {}
