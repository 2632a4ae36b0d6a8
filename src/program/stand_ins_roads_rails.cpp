/**
 * Stand-ins for railways and roads: no company can build any.
 */
#include "program/stand_in.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_func.h"
#include "road/road_func.h"

STAND_IN RailTypes GetCompanyRailtypes(CompanyID) { return 0; }
STAND_IN RoadTypes GetCompanyRoadtypes(CompanyID) { return ROADTYPES_NONE; }
STAND_IN RailtypeInfo _railtypes[RAILTYPE_END] = {};
STAND_IN Train *GetTrainForReservation(TileIndex, Track) { return nullptr; }
STAND_IN Foundation GetRailFoundation(Slope, TrackBits) { return FOUNDATION_NONE; }
STAND_IN bool FloodHalftile(TileIndex) { return false; }
