/**
 * What building, production and the tiles of industries ask of each other.
 */
#pragma once

#include "grid/tile_type.h"
#include "industry/industry_type.h"

struct Industry;

/** Builds an industry for nobody, in a layout of the game's choice; null when it cannot stand there. */
Industry *CreateNewIndustry(TileIndex tile, IndustryType type);
/** A tile of an industry has its turn: the stations around it take what waits. */
void MoveIndustryCargoToStations(TileIndex tile);
/** Fells the trees of a tile if one of them is full grown; true when it did. */
bool SearchLumberMillTrees(TileIndex tile);
