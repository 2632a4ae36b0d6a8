/**
 * A screen in memory for tests, with any blitter, and a driver that remembers what was shown.
 */
#pragma once

#include <vector>

#include "gfx/blitter/factory.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "video/video_driver.h"

class TestScreen {
public:
	TestScreen(const char *blitter, int width, int height) : pixels(width * height)
	{
		DriverFactoryBase::SelectDriver("test", Driver::DRIVER_VIDEO);
		BlitterFactoryBase::ChooseBlitter(blitter);
		_use_palette = PAL_DOS;
		GfxInitPalettes();
		_screen = {this->pixels.data(), 0, 0, width, height, width, ZOOM_NORMAL};
		_cur_dpi = &_screen;
		ScreenSizeChanged();
		BlitterFactoryBase::CurrentBlitter()->PostResize();
	}
	~TestScreen() { _screen = {}; }

	Colour At(int x, int y) const { return Colour(this->pixels[y * _screen.width + x]); }
	uint8_t IndexAt(int x, int y) const
	{
		return reinterpret_cast<const uint8_t *>(this->pixels.data())[y * _screen.width + x];
	}

	/** What the driver was told to show since the last call; right and bottom edges don't belong to the rectangles. */
	static std::vector<Rect> Shown();

	std::vector<uint32_t> pixels;
};
