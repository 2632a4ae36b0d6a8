/**
 * What add-ons can find out about the land around a thing.
 */
#pragma once

#include "grid/tile_type.h"
#include "newgrf/infrastructure.h"

/** A tile some steps away; the offsets stand in the parameter's halves. */
TileIndex GetNearbyTile(uint8_t parameter, TileIndex tile, bool signed_offsets = true);
/** 0 normal, 1 desert, 2 rainforest, 4 snow. */
unsigned GetTerrainType(TileIndex tile, TileContext context = TCX_NORMAL);
/** Type, water, terrain, height and slope of a tile, packed. */
uint32_t GetNearbyTileInformation(TileIndex tile);
