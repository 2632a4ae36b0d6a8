/** Drawing shapes and pictures on the current target. */
#include "gfx/gfx_func.h"

#include <algorithm>
#include <cstring>

#include "gfx/blitter/factory.h"
#include "gfx/spritecache.h"

DrawPixelInfo _screen;
DrawPixelInfo *_cur_dpi = &_screen;
bool _screen_disable_anim;
const uint8_t *_colour_remap_ptr;

int SharpColumn(int x) { return AtSharpPixel(x + _cur_dpi->on_screen.x) - _cur_dpi->on_screen.x; }
int SharpRow(int y) { return AtSharpPixel(y + _cur_dpi->on_screen.y) - _cur_dpi->on_screen.y; }

/* Shapes. */

void GfxFillRect(int left, int top, int right, int bottom, int colour, FillRectMode mode)
{
	const DrawPixelInfo *dpi = _cur_dpi;
	if (dpi->zoom != ZOOM_NORMAL) return;

	const int x = std::max(0, left - dpi->left);
	const int y = std::max(0, top - dpi->top);
	const int width = std::min(dpi->width, right - dpi->left + 1) - x;
	const int height = std::min(dpi->height, bottom - dpi->top + 1) - y;
	if (width <= 0 || height <= 0) return;

	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	void *dst = blitter->MoveTo(dpi->dst, x, y);
	switch (mode) {
		case FILL_OPAQUE: blitter->DrawRect(dst, width, height, static_cast<uint8_t>(colour)); break;
		case FILL_RECOLOUR: blitter->DrawColourMappingRect(dst, width, height, colour & SPRITE_MASK); break;
		case FILL_CHECKER: {
			/* Counted from the corner that was asked for, so that a cut rectangle has the same pattern. */
			const int shift = x + dpi->left - left + y + dpi->top - top;
			for (int row = 0; row < height; row++) {
				for (int column = (row + shift + 1) & 1; column < width; column += 2) {
					blitter->SetPixel(dst, column, row, static_cast<uint8_t>(colour));
				}
			}
			break;
		}
	}
}

static void DrawLine(int x, int y, int x2, int y2, int colour, ZoomLevel zoom)
{
	const DrawPixelInfo *dpi = _cur_dpi;
	x -= dpi->left;
	x2 -= dpi->left;
	y -= dpi->top;
	y2 -= dpi->top;
	const bool outside = (x < 0 && x2 < 0) || (y < 0 && y2 < 0) || (x > dpi->width && x2 > dpi->width) ||
						 (y > dpi->height && y2 > dpi->height);
	if (outside) return;

	const auto unscale = [zoom](int value) { return UnscaleByZoom(value, zoom); };
	BlitterFactoryBase::CurrentBlitter()->DrawLine(dpi->dst, unscale(x), unscale(y), unscale(x2), unscale(y2),
		unscale(dpi->width), unscale(dpi->height), static_cast<uint8_t>(colour));
}

void GfxDrawLine(int x, int y, int x2, int y2, int colour) { DrawLine(x, y, x2, y2, colour, ZOOM_NORMAL); }

/** A line in pixels of the world. */
static void GfxDrawLineUnscaled(int x, int y, int x2, int y2, int colour)
{
	DrawLine(x, y, x2, y2, colour, _cur_dpi->zoom);
}

void DrawBox(int x, int y, int dx1, int dy1, int dx2, int dy2, int dx3, int dy3)
{
	constexpr int COLOUR = 15;
	const Point origin = {x, y};
	const Point vectors[] = {{dx1, dy1}, {dx2, dy2}, {dx3, dy3}};

	const auto line = [](Point from, Point by) {
		GfxDrawLineUnscaled(from.x, from.y, from.x + by.x, from.y + by.y, COLOUR);
	};
	for (int i = 0; i < 3; i++) {
		line(origin, vectors[i]);
		const Point corner = {origin.x + vectors[i].x, origin.y + vectors[i].y};
		for (int j = 0; j < 3; j++) {
			if (j != i) line(corner, vectors[j]);
		}
	}
}

/* Pictures. */

/** The colour map for a picture; a copy if that must be loaded first, which may throw the map out of the cache. */
static const uint8_t *GetRecolourTableFor(SpriteID img, PaletteID pal)
{
	const uint8_t *table = GetRecolourTable(pal & SPRITE_MASK);
	if (IsSpriteLoaded(img & SPRITE_MASK, _cur_dpi->zoom)) return table;
	static uint8_t copy[256];
	std::memcpy(copy, table, sizeof(copy));
	return copy;
}

Dimension GetSpriteSize(SpriteID sprid)
{
	const Sprite *sprite = GetSprite(sprid & SPRITE_MASK);
	return {static_cast<uint32_t>(std::max(0, sprite->x_offs + sprite->width)),
		static_cast<uint32_t>(std::max(0, sprite->y_offs + sprite->height))};
}

/**
 * Cuts a stretch of a picture at both ends of the target. `pos` is in pixels of the world from the target's edge;
 * `skip` and `draw` are in pixels of the target. Tells where drawing begins; `draw` is 0 or less when nothing is left.
 */
static int ClipToTarget(int pos, int &skip, int &draw, int target_size, ZoomLevel zoom)
{
	int dst = 0;
	if (pos < 0) {
		const int hidden = -UnscaleByZoom(pos, zoom);
		skip += hidden;
		draw -= hidden;
		pos = 0;
	} else {
		dst = UnscaleByZoom(pos, zoom);
	}
	const int beyond = pos + ScaleByZoom(draw, zoom) - target_size;
	if (beyond > 0) draw -= UnscaleByZoom(beyond, zoom);
	return dst;
}

/** Cuts a picture to the part that is wanted, and to the target. The point is that of its top left corner in there. */
static void CutPicture(Blitter::BlitterParams &bp, const Sprite *sprite, int x, int y, const SubSprite *sub)
{
	const DrawPixelInfo *dpi = _cur_dpi;
	const ZoomLevel zoom = dpi->zoom;
	if (sub != nullptr) {
		const int skip_left = std::max(0, sub->left - sprite->x_offs);
		const int skip_top = std::max(0, sub->top - sprite->y_offs);
		const int skip_right = std::max(0, sprite->x_offs + sprite->width - 1 - sub->right);
		const int skip_bottom = std::max(0, sprite->y_offs + sprite->height - 1 - sub->bottom);
		bp.skip_columns = UnscaleByZoomLower(skip_left, zoom);
		bp.skip_rows = UnscaleByZoomLower(skip_top, zoom);
		bp.draw_width = UnscaleByZoom(sprite->width - skip_left - skip_right, zoom);
		bp.draw_height = UnscaleByZoom(sprite->height - skip_top - skip_bottom, zoom);
		x += ScaleByZoom(bp.skip_columns, zoom);
		y += ScaleByZoom(bp.skip_rows, zoom);
	}
	bp.dst_x = ClipToTarget(x, bp.skip_columns, bp.draw_width, dpi->width, zoom);
	bp.dst_y = ClipToTarget(y, bp.skip_rows, bp.draw_height, dpi->height, zoom);
}

/** Draws a picture if all of it lies inside the target. */
static bool DrawWholePicture(const Sprite *sprite, int x, int y, BlitterMode mode)
{
	const DrawPixelInfo *dpi = _cur_dpi;
	const int block = ScaleByZoom(1, dpi->zoom);
	const auto fits = [block](int pos, int size, int target_size) {
		return pos >= 0 && pos + ((size + block - 1) & -block) <= target_size;
	};
	x += sprite->x_offs - dpi->left;
	y += sprite->y_offs - dpi->top;
	if (!fits(x, sprite->width, dpi->width) || !fits(y, sprite->height, dpi->height)) return false;

	const ptrdiff_t offset =
		UnscaleByZoom(x, dpi->zoom) + static_cast<ptrdiff_t>(UnscaleByZoom(y, dpi->zoom)) * dpi->pitch;
	BlitterFactoryBase::CurrentBlitter()->DrawWhole(sprite, *dpi, offset, mode);
	return true;
}

/** Draws what is wanted of a picture and lies inside the target. */
[[gnu::noinline]] static void DrawCutPicture(const Sprite *sprite, int x, int y, BlitterMode mode, const SubSprite *sub)
{
	const DrawPixelInfo *dpi = _cur_dpi;
	const ZoomLevel zoom = dpi->zoom;
	Blitter::BlitterParams bp = {
		.sprite_data = sprite->Data(),
		.remap_table = _colour_remap_ptr,
		.draw_width = UnscaleByZoom(sprite->width, zoom),
		.draw_height = UnscaleByZoom(sprite->height, zoom),
		.full_width = sprite->width,
		.full_height = sprite->height,
		.dst_buffer = dpi->dst,
		.dst_pitch = dpi->pitch,
	};
	CutPicture(bp, sprite, x + sprite->x_offs - dpi->left, y + sprite->y_offs - dpi->top, sub);
	if (bp.draw_width > 0 && bp.draw_height > 0) BlitterFactoryBase::CurrentBlitter()->Draw(&bp, mode, zoom);
}

void GfxMainBlitter(const Sprite *sprite, int x, int y, BlitterMode mode, const SubSprite *sub)
{
	if (sub == nullptr && DrawWholePicture(sprite, x, y, mode)) return; // nearly always
	DrawCutPicture(sprite, x, y, mode, sub);
}

/** Draws a picture in other colours, or as a shadow. */
[[gnu::noinline]] static void DrawRecolouredSprite(SpriteID img, PaletteID pal, int x, int y, const SubSprite *sub)
{
	_colour_remap_ptr = GetRecolourTableFor(img, pal);
	const BlitterMode mode = (img & SPRITE_MODIFIER_TRANSPARENT) != 0 ? BLIT_TRANSPARENT : BLIT_COLOUR_REMAP;
	GfxMainBlitter(GetSprite(img & SPRITE_MASK, ST_NORMAL, _cur_dpi->zoom), x, y, mode, sub);
}

/** Nearly all pictures are whole, in their own colours: these get from here to the blitter without a call. */
[[gnu::flatten]] void DrawSprite(SpriteID img, PaletteID pal, int x, int y, const SubSprite *sub)
{
	if ((img & SPRITE_MODIFIER_TRANSPARENT) != 0 || pal != 0) {
		DrawRecolouredSprite(img, pal, x, y, sub);
	} else {
		GfxMainBlitter(GetSprite(img & SPRITE_MASK, ST_NORMAL, _cur_dpi->zoom), x, y, BLIT_NORMAL, sub);
	}
}

/**
 * Cuts a stretch at both ends of a target; `edge` becomes where the target begins in it. False when nothing is left.
 */
static bool ClipStretch(int &pos, int &size, int &edge, int target_size)
{
	edge = 0;
	if (pos < 0) {
		size += pos;
		edge = -pos;
		pos = 0;
	}
	size = std::min(size, target_size - pos);
	return size > 0;
}

bool FillDrawPixelInfo(DrawPixelInfo *n, int left, int top, int width, int height)
{
	const DrawPixelInfo *o = _cur_dpi;
	const Point on_screen = {o->on_screen.x + left, o->on_screen.y + top};
	left -= o->left;
	top -= o->top;
	int edge_left, edge_top;
	if (!ClipStretch(left, width, edge_left, o->width) || !ClipStretch(top, height, edge_top, o->height)) return false;

	void *dst = BlitterFactoryBase::CurrentBlitter()->MoveTo(o->dst, left, top);
	*n = {dst, edge_left, edge_top, width, height, o->pitch, ZOOM_NORMAL, on_screen};
	return true;
}
