/** Drawing lists of pictures on the map and in windows. */
#include "viewport/sprite_layout.h"

#include "catalogue/sprites.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "grid/landscape.h"
#include "viewport/viewport_func.h"

namespace {

/** Where the numbers of pictures count from, and what recolours those that have no colour map of their own. */
struct LayoutPictures {
	int32_t orig_offset;
	uint32_t newgrf_offset;
	PaletteID default_palette;

	/** The picture that is drawn, and its colour map. */
	PalSpriteID Resolve(PalSpriteID image) const
	{
		const bool custom = (image.sprite & SPRITE_MODIFIER_CUSTOM) != 0;
		image.sprite += custom ? this->newgrf_offset : this->orig_offset;
		if ((image.sprite & (SPRITE_MODIFIER_RECOLOUR | SPRITE_MODIFIER_TRANSPARENT)) == 0) {
			image.pal = 0;
		} else if (image.pal == 0) {
			image.pal = this->default_palette;
		}
		return image;
	}
};

/** Entries without a picture keep their place in the list, and nothing is drawn. */
bool HasPicture(PalSpriteID image) { return (image.sprite & (SPRITE_MASK | SPRITE_MODIFIER_CUSTOM)) != 0; }

/** The place of a part in pixels. */
Point GetChildOffset(const DrawTileSeqItem &item, bool is_unsigned)
{
	if (is_unsigned) return {static_cast<uint8_t>(item.delta_x), static_cast<uint8_t>(item.delta_y)};
	return {item.delta_x, item.delta_y};
}

} // namespace

void DrawCommonTileSeq(const TileInfo *ti, const DrawTileSprites *dts, TransparencyOption to, int32_t orig_offset,
	uint32_t newgrf_offset, PaletteID default_palette, bool child_offset_is_unsigned)
{
	const LayoutPictures pictures{orig_offset, newgrf_offset, default_palette};
	bool has_body = false;
	for (const DrawTileSeqItem *item = dts->seq; !item->IsTerminator(); item++) {
		if (!HasPicture(item->image)) continue;
		const bool opaque = (item->image.sprite & SPRITE_MODIFIER_OPAQUE) != 0;
		if (IsInvisibilitySet(to) && !opaque) return;
		const bool transparent = IsTransparencySet(to) && !opaque;

		auto [image, pal] = pictures.Resolve(item->image);
		if (item->IsParentSprite()) {
			has_body = true;
			AddSortableSpriteToDraw(image, pal, ti->x + item->delta_x, ti->y + item->delta_y, item->size_x,
				item->size_y, item->size_z, ti->z + item->delta_z, transparent);
			continue;
		}
		const Point offset = GetChildOffset(*item, child_offset_is_unsigned);
		if (has_body) {
			AddChildSpriteScreen(image, pal, offset.x, offset.y, transparent);
			continue;
		}
		if (transparent) {
			image |= SPRITE_MODIFIER_TRANSPARENT;
			pal = SPR_MAP_TRANSPARENT;
		}
		DrawGroundSprite(image, pal, nullptr, offset.x, offset.y);
	}
}

void DrawCommonTileSeqInGUI(int x, int y, const DrawTileSprites *dts, int32_t orig_offset, uint32_t newgrf_offset,
	PaletteID default_palette, bool child_offset_is_unsigned)
{
	const LayoutPictures pictures{orig_offset, newgrf_offset, default_palette};
	Point body; // top left corner of the last one
	for (const DrawTileSeqItem *item = dts->seq; !item->IsTerminator(); item++) {
		if (!HasPicture(item->image)) continue;

		const auto [image, pal] = pictures.Resolve(item->image);
		if (item->IsParentSprite()) {
			const Point pt = RemapCoords(item->delta_x, item->delta_y, item->delta_z);
			DrawSprite(image, pal, x + pt.x, y + pt.y);
			const Sprite *sprite = GetSprite(image & SPRITE_MASK);
			body = {pt.x + sprite->x_offs, pt.y + sprite->y_offs};
		} else {
			const Point offset = GetChildOffset(*item, child_offset_is_unsigned);
			DrawSprite(image, pal, x + body.x + offset.x, y + body.y + offset.y);
		}
	}
}
