/** Views of the map beside the main one. */
#pragma once

#include "grid/tile_type.h"

/** Opens another view, of a tile or of what the main view shows. */
void ShowExtraViewPortWindow(TileIndex tile = INVALID_TILE);
