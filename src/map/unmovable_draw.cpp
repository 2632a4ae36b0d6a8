/**
 * The look of objects.
 */
#include "base/log.h"
#include "catalogue/sprites.h"
#include "company/company_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "map/bridge.h"
#include "map/land.h"
#include "map/tile_draw.h"
#include "map/unmovable_map.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"

namespace {

/** A picture with its body, which is counted from the tile's north corner. */
struct ObjectSprite {
	int x, y;
	// The box that the sprite is sorted by, not the size of the picture in pixels.
	int size_x, size_y, size_z;
	SpriteID image;
};

/* By UnmovableType. */
constexpr ObjectSprite _draw_tile_transmitterlighthouse_data[] = {
	{7, 7, 2, 2, 70, SPR_TRANSMITTER},
	{4, 4, 7, 7, 61, SPR_LIGHTHOUSE},
};
constexpr ObjectSprite STATUE = {0, 0, 16, 16, 25, SPR_STATUE};

void AddObject(const TileInfo *ti, const ObjectSprite &object, PaletteID pal)
{
	// Only the object disappears; its ground was drawn by the caller and stays visible.
	if (IsInvisibilitySet(TO_STRUCTURES)) return;
	AddSortableSpriteToDraw(object.image, pal, ti->x + object.x, ti->y + object.y, object.size_x, object.size_y,
		object.size_z, ti->z, IsTransparencySet(TO_STRUCTURES));
}

/** Small headquarters are flat pictures; large ones have a building on three of their four tiles. */
void DrawCompanyHQ(const TileInfo *ti, PaletteID pal)
{
	constexpr unsigned FIRST_LARGE = 2;
	constexpr SpriteID SIZES[] = {SPR_HQ_0, SPR_HQ_1, SPR_HQ_2, SPR_HQ_3, SPR_HQ_4};
	// The zeros belong to the flat sizes 0 and 1, which return before a height is read.
	constexpr int HEIGHTS[] = {0, 0, 20, 50, 60};
	constexpr unsigned SOUTH_TILE = 3;

	const unsigned size = GetCompanyHQSize(ti->tile);
	const unsigned section = GetCompanyHQSection(ti->tile);
	const bool large = size >= FIRST_LARGE;
	// Small sizes have one sprite for each section, large ones a ground followed by its building.
	// Size 2, section 1 takes SPR_HQ_2 + 2 as ground and SPR_HQ_2 + 3 as building; the south tile
	// takes SPR_HQ_2 + 6 and has no building.
	const SpriteID ground = SIZES[size] + section * (large ? 2 : 1);
	DrawGroundSprite(ground | SPRITE_MODIFIER_RECOLOUR, pal);
	if (!large || section == SOUTH_TILE) return;
	AddObject(ti, {0, 0, TILE_SIZE, TILE_SIZE, HEIGHTS[size], (ground + 1) | SPRITE_MODIFIER_RECOLOUR}, pal);
}

/** A flag in the colour of whoever bought the land. */
void DrawOwnedLand(const TileInfo *ti, PaletteID pal)
{
	constexpr int MIDDLE = TILE_SIZE / 2;
	constexpr int FLAG_HEIGHT = 6;
	DrawClearLandTile(ti, 0);
	const unsigned x = ti->x + MIDDLE, y = ti->y + MIDDLE;
	// Bought land gets no foundation and may slope, so the flag takes the height of the surface at
	// the middle of the tile instead of ti->z.
	AddSortableSpriteToDraw(SPR_LAND_SIGN, pal, x, y, 1, 1, FLAG_HEIGHT, GetSlopeZ(x, y));
	DrawBridgeMiddle(ti);
}

} // namespace

void DrawTile_Unmovable(TileInfo *ti)
{
	const UnmovableType type = GetUnmovableType(ti->tile);
	// The same rule as in GetFoundation_Unmovable; the two must agree, or objects are drawn at
	// another height than the game reckons with. It comes first, so that the ground is drawn on
	// top of the foundation.
	if (type != UNMOVABLE_OWNED_LAND && ti->tileh != SLOPE_FLAT) DrawFoundation(ti, FOUNDATION_LEVELED);

	const PaletteID pal = GetCompanyPalette(GetTileOwner(ti->tile));
	switch (type) {
		case UNMOVABLE_TRANSMITTER:
		case UNMOVABLE_LIGHTHOUSE:
			DrawClearLandTile(ti, 2);
			// The type is the index: the transmitter is 0 and the lighthouse 1, so these two must
			// stay first in UnmovableType. Palette 0 leaves them without a company's colour.
			AddObject(ti, _draw_tile_transmitterlighthouse_data[type], 0);
			break;
		case UNMOVABLE_STATUE:
			DrawGroundSprite(SPR_GROUND_PAVED, 0);
			AddObject(ti, STATUE, pal);
			break;
		case UNMOVABLE_OWNED_LAND: DrawOwnedLand(ti, pal); break;
		case UNMOVABLE_HQ: DrawCompanyHQ(ti, pal); break;
		default: NOT_REACHED();
	}
}
