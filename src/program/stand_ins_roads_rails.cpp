/**
 * Stand-ins for railways and roads: no company can build any.
 */
#include "program/stand_in.h"
#include "rail/rail.h"
#include "road/road_func.h"

STAND_IN RailTypes GetCompanyRailtypes(CompanyID) { return 0; }
STAND_IN RoadTypes GetCompanyRoadtypes(CompanyID) { return ROADTYPES_NONE; }
