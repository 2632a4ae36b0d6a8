/**
 * Buildings of a whole tile: houses, and the tiles of industries.
 *
 * Their tables are made from `assets/houses.txt` and `assets/industry_tiles.txt`.
 */
#pragma once

#include <cstdint>

#include "gfx/sprite_type.h"
#include "viewport/transparency.h"

struct TileInfo;

/** How a tile looks at one stage of building. */
struct BuildingPicture {
	SpriteID ground;
	SpriteID building; ///< hangs on the tile's north corner; 0 for none
	PaletteID palette; ///< 0 with SPRITE_MODIFIER_RECOLOUR: the colour of the industry
	uint8_t height;    ///< of the box by which buildings and vehicles are sorted
	uint8_t moving;    ///< number of the procedure that draws moving parts over the building, 0 for none
};

/** Adds the building on its ground; false when the player looks through it, so that it gets no moving parts. */
bool AddBuilding(const TileInfo *ti, const BuildingPicture &picture, PaletteID palette, TransparencyOption kind);
