/**
 * Stand-ins for making land: grass from edge to edge, and nothing on it.
 */
#include "map/land.h"
#include "map/tree.h"
#include "map/unmovable.h"
#include "map/water.h"
#include "program/stand_in.h"
#include "worldgen/terrain.h"

STAND_IN void InitializeTrees() {}

STAND_IN void GenerateLandscape(GenWorldMode) {}
STAND_IN void FlatEmptyWorld(uint8_t) {}
STAND_IN void ConvertGroundTilesIntoWaterTiles() {}
STAND_IN void GenerateClearTile() {}
STAND_IN void GenerateUnmovables() {}
STAND_IN void GenerateTrees() {}
