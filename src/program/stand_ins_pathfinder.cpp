/**
 * Stand-ins for pathfinders: nobody travels.
 */
#include "pathfinder/npf/npf.h"
#include "pathfinder/zodi/zodi.h"
#include "program/stand_in.h"

STAND_IN void InitializeNPF() {}
STAND_IN void ZodiNotifyTrackLayoutChange(TileIndex, Track) {}
