/** The tool that puts up signs. */
#pragma once

#include "grid/tile_type.h"

/** A sign on the tile that the player clicked. */
void PlaceProc_Sign(TileIndex tile);
