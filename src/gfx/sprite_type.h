/**
 * Pictures by number.
 */
#pragma once

#include <cstdint>

/** A picture in bits 0 to 23, and how to draw it above; the constants (`SPR_...`) come from the catalogue. */
using SpriteID = uint32_t;
/** A colour map, which is a picture, too; 0 for none. */
using PaletteID = uint32_t;

constexpr SpriteID SPRITE_MASK = 0x00FF'FFFF;              ///< the picture's number
constexpr SpriteID SPRITE_MODIFIER_OPAQUE = 1u << 28;      ///< never transparent or invisible
constexpr SpriteID SPRITE_MODIFIER_CUSTOM = 1u << 29;      ///< counts from an add-on's first picture
constexpr SpriteID SPRITE_MODIFIER_RECOLOUR = 1u << 30;    ///< drawn through the colour map that comes with it
constexpr SpriteID SPRITE_MODIFIER_TRANSPARENT = 1u << 31; ///< changes the colours behind it by the colour map

/** A picture and the colour map that it is drawn through. */
struct PalSpriteID {
	SpriteID sprite = 0;
	PaletteID pal = 0;

	constexpr bool operator==(const PalSpriteID &) const = default;
};
