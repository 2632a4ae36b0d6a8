/**
 * Stand-ins for airports and oil rigs.
 */
#include "program/stand_in.h"
#include "station/station_build.h"
#include "station/station_func.h"

// Refuses to remove airports and docks, and makes oil rigs and airport noise do nothing. The flags
// are ignored, so a trial run fails like the real one.
STAND_IN void UpdateAirportsNoise() {}
STAND_IN void BuildOilRig(TileIndex) {}
STAND_IN void DeleteOilRig(TileIndex) {}
STAND_IN CommandCost RemoveAirport(TileIndex, DoCommandFlag) { return CMD_ERROR; }
STAND_IN CommandCost RemoveDock(TileIndex, DoCommandFlag) { return CMD_ERROR; }
