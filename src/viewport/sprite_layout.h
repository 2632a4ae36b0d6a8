/**
 * Buildings as lists of pictures with boxes, the same for the map and for windows.
 */
#pragma once

#include <cstdint>

#include "gfx/sprite_type.h"
#include "viewport/transparency.h"

struct TileInfo;

/** A picture of a building: a body with a box, or a part on the last body. */
struct DrawTileSeqItem {
	static constexpr int8_t END = INT8_MIN;   ///< as `delta_x`: the list is over
	static constexpr int8_t CHILD = INT8_MIN; ///< as `delta_z`: a part on the last body, at pixels from it

	int8_t delta_x;
	int8_t delta_y;
	int8_t delta_z;
	uint8_t size_x;
	uint8_t size_y;
	uint8_t size_z;
	PalSpriteID image;

	constexpr bool IsTerminator() const { return this->delta_x == END; }
	constexpr bool IsParentSprite() const { return this->delta_z != CHILD; }
};

struct DrawTileSprites {
	PalSpriteID ground; ///< drawn by whoever has the list
	const DrawTileSeqItem *seq;
};

/** Draws a building on the map. Numbers of pictures count from `orig_offset`, those of add-ons from `newgrf_offset`. */
void DrawCommonTileSeq(const TileInfo *ti, const DrawTileSprites *dts, TransparencyOption to, int32_t orig_offset,
	uint32_t newgrf_offset, PaletteID default_palette, bool child_offset_is_unsigned = false);
/** Draws it into a window. */
void DrawCommonTileSeqInGUI(int x, int y, const DrawTileSprites *dts, int32_t orig_offset, uint32_t newgrf_offset,
	PaletteID default_palette, bool child_offset_is_unsigned = false);
