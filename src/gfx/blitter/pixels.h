/**
 * What blitters with a screen share: moving and copying rows of pixels, whatever a pixel is.
 */
#pragma once

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "gfx/blitter/blitter.h"
#include "gfx/gfx_func.h"

/* Moving a row to a place that may overlap it. */

inline void MoveRow(const uint8_t *from, uint8_t *to, int width) { std::memmove(to, from, width); }

/** That is most of what scrolling costs, and the device's library does it with half as many instructions again. */
template <class Pixel>
void MoveRow(const Pixel *from, Pixel *to, int width)
{
	constexpr int BLOCK = 4;
	const auto move_block = [from, to](int x) {
		const Pixel a = from[x], b = from[x + 1], c = from[x + 2], d = from[x + 3];
		to[x] = a;
		to[x + 1] = b;
		to[x + 2] = c;
		to[x + 3] = d;
	};
	if (to < from) {
		int x = 0;
#pragma GCC unroll 8
		for (; x <= width - BLOCK; x += BLOCK) move_block(x);
		for (; x < width; x++) to[x] = from[x];
	} else {
		int x = width;
#pragma GCC unroll 8
		for (; x >= BLOCK; x -= BLOCK) move_block(x - BLOCK);
		for (; x > 0; x--) to[x - 1] = from[x - 1];
	}
}

/**
 * Moves a part of a picture, and makes the rectangle what received moved pixels. Rows are visited so that none is
 * overwritten before it has moved.
 */
template <class Pixel>
void ScrollPixels(Pixel *picture, int pitch, int &left, int &top, int &width, int &height, int scroll_x, int scroll_y)
{
	const int from_x = left + std::max(-scroll_x, 0);
	const int from_y = top + std::max(-scroll_y, 0);
	left += std::max(scroll_x, 0);
	top += std::max(scroll_y, 0);
	width -= std::abs(scroll_x);
	height -= std::abs(scroll_y);
	if (width <= 0) return;

	const Pixel *src = picture + static_cast<ptrdiff_t>(from_y) * pitch + from_x;
	Pixel *dst = picture + static_cast<ptrdiff_t>(top) * pitch + left;
	int step = pitch;
	if (scroll_y > 0) {
		src += static_cast<ptrdiff_t>(height - 1) * pitch;
		dst += static_cast<ptrdiff_t>(height - 1) * pitch;
		step = -pitch;
	}
	for (int rows = height; rows > 0; rows--) {
		MoveRow(src, dst, width);
		if (rows == 1) break;
		src += step;
		dst += step;
	}
}

template <class Pixel>
class PixelBlitter : public Blitter {
public:
	int GetScreenDepth() override { return sizeof(Pixel) * 8; }
	int GetBytesPerPixel() override { return sizeof(Pixel); }
	int BufferSize(int width, int height) override { return width * height * this->GetBytesPerPixel(); }
	void PaletteAnimate(unsigned, unsigned) override {}

	void *MoveTo(const void *video, int x, int y) override
	{
		return static_cast<Pixel *>(const_cast<void *>(video)) + x + static_cast<ptrdiff_t>(y) * _screen.pitch;
	}

	void CopyFromBuffer(void *video, const void *src, int width, int height) override
	{
		CopyRows(video, _screen.pitch, src, width, width, height);
	}

	void CopyToBuffer(const void *video, void *dst, int width, int height) override
	{
		CopyRows(dst, width, video, _screen.pitch, width, height);
	}

	void CopyImageToBuffer(const void *video, void *dst, int width, int height, int dst_pitch) override
	{
		CopyRows(dst, dst_pitch, video, _screen.pitch, width, height);
	}

	void ScrollBuffer(void *video, int &left, int &top, int &width, int &height, int scroll_x, int scroll_y) override
	{
		ScrollPixels(static_cast<Pixel *>(video), _screen.pitch, left, top, width, height, scroll_x, scroll_y);
	}

private:
	static void CopyRows(void *dst, int dst_pitch, const void *src, int src_pitch, int width, int height)
	{
		Pixel *to = static_cast<Pixel *>(dst);
		const Pixel *from = static_cast<const Pixel *>(src);
		for (int y = 0; y < height; y++) {
			std::copy_n(
				from + static_cast<ptrdiff_t>(y) * src_pitch, width, to + static_cast<ptrdiff_t>(y) * dst_pitch);
		}
	}
};
