/**
 * What the sources of this room tell each other while a view is drawn.
 */
#pragma once

#include "gfx/gfx_type.h"
#include "grid/tile_type.h"

struct TileInfo;
struct ViewPort;

/** No building of the game itself reaches higher above its ground, in pixels. */
constexpr int HIGHEST_BUILDING = 122;
/** Trees and their shadows reach at most so far beyond the sides of their tile, in pixels. */
constexpr int OVERHANG = 12;

/** The two levels on which a tile's ground can lie, when a foundation lifts one half of it. */
enum FoundationPart : uint8_t {
	FOUNDATION_PART_NORMAL,
	FOUNDATION_PART_HALFTILE,
	FOUNDATION_PART_END,
	FOUNDATION_PART_NONE = 0xFF, ///< nothing was drawn on the tile yet
};

/** A mark on the ground of a tile, or on the foundation that carries this part of it. */
void DrawSelectionSprite(SpriteID image, PaletteID pal, const TileInfo *ti, int z_offset, FoundationPart part);

/** The tile of what stands on the land and is seen at a point of the screen; INVALID_TILE where nothing does. */
TileIndex GetTileOfBodyAt(const ViewPort *vp, int x, int y);

/** Draws the labels that were added, into a view at this zoom level; then there are none. */
void DrawLabels(const DrawPixelInfo *view);
