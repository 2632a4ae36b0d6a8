/**
 * Land that rises and sinks.
 */
#pragma once

#include "grid/tile_type.h"

/** Where the last terraforming failed, or INVALID_TILE. */
extern TileIndex _terraform_err_tile;
