/**
 * Stand-ins for the windows of places on the map: nothing opens.
 */
#include "newgrf/loaded.h"
#include "program/stand_in.h"

STAND_IN void InitGRFTownGeneratorNames() {}
