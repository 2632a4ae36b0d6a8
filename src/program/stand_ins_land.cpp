/**
 * Stand-ins for making land: grass from edge to edge, and nothing on it.
 */
#include "program/stand_in.h"
#include "worldgen/terrain.h"

STAND_IN void GenerateLandscape(GenWorldMode) {}
STAND_IN void FlatEmptyWorld(uint8_t) {}
