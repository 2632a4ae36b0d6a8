/** What blitters for any depth share. */
#include "gfx/blitter/blitter.h"

#include <cstdlib>

#include "gfx/gfx_func.h"

// Holds the code that needs no knowledge of a pixel's form. AllocateRecord asks for header and
// data in one piece and fills the header alone, so the blitter that encodes must still write the
// bytes behind it. DrawWhole turns an uncut picture into parameters for the blitter's own Draw,
// and DrawLine reaches the screen through SetPixel alone.
Sprite *Blitter::AllocateRecord(const SpriteLoader::Sprite *sprite, SpriteAllocator allocator, size_t data_size)
{
	Sprite *record = static_cast<Sprite *>(allocator(sizeof(Sprite) + data_size));
	record->height = sprite->height;
	record->width = sprite->width;
	record->x_offs = sprite->x_offs;
	record->y_offs = sprite->y_offs;
	return record;
}

void Blitter::DrawWhole(const Sprite *sprite, const DrawPixelInfo &target, ptrdiff_t offset, BlitterMode mode)
{
	// Members left out here are zero: nothing is skipped and dst_y is 0, so dst_x carries the
	// whole offset, rows included.
	BlitterParams bp = {
		.sprite_data = sprite->Data(),
		.remap_table = _colour_remap_ptr,
		.draw_width = UnscaleByZoom(sprite->width, target.zoom),
		.draw_height = UnscaleByZoom(sprite->height, target.zoom),
		.full_width = sprite->width,
		.full_height = sprite->height,
		.dst_x = static_cast<int>(offset),
		.dst_buffer = target.dst,
		.dst_pitch = target.pitch,
	};
	this->Draw(&bp, mode, target.zoom);
}

void Blitter::DrawLine(void *video, int x, int y, int x2, int y2, int screen_width, int screen_height, uint8_t colour)
{
	const int step_x = x2 < x ? -1 : 1;
	const int step_y = y2 < y ? -1 : 1;
	const int dx = std::abs(x2 - x) * 2;
	const int dy = std::abs(y2 - y) * 2;

	const auto set_pixel = [&]() {
		if (x >= 0 && y >= 0 && x < screen_width && y < screen_height) this->SetPixel(video, x, y, colour);
	};

	set_pixel();
	if (dx > dy) {
		// From (0,0) to (4,1), dx is 8, dy is 2 and frac starts at -2; it reaches 0 at x = 1, so y
		// steps on the way to x = 2.
		int frac = dy - dx / 2;
		while (x != x2) {
			if (frac >= 0) {
				y += step_y;
				frac -= dx;
			}
			x += step_x;
			frac += dy;
			set_pixel();
		}
	} else {
		int frac = dx - dy / 2;
		while (y != y2) {
			if (frac >= 0) {
				x += step_x;
				frac -= dy;
			}
			y += step_y;
			frac += dx;
			set_pixel();
		}
	}
}
