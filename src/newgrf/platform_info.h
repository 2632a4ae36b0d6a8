/**
 * What add-ons can find out about the platforms and rails around a station's tile.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"

/**
 * The tile's place among its station's, packed as by GetPlatformInfo. Tiles count from this one on in straight lines;
 * with `check_type` only those of the same look, with `check_axis` only those of the same direction.
 */
uint32_t GetPlatformInfoHelper(TileIndex tile, bool check_type, bool check_axis, bool centred);
/** A bit for each neighbour, along the platform first: 0 to 7 if trains can reach it, 8 to 15 if it has rails. */
uint32_t GetRailContinuationInfo(TileIndex tile);
