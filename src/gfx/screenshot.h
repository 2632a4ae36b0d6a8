/**
 * Pictures of the screen and of the whole map, as files.
 *
 * A picture is drawn and written in strips, so that one of the whole map needs little memory.
 */
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>

#include "gfx/gfx_type.h"

enum ScreenshotType : uint8_t {
	SCREENSHOT_SCREEN, ///< the screen without the pointer
	SCREENSHOT_RAW,    ///< the screen as it is
	SCREENSHOT_WORLD,  ///< the whole map from near
};

extern int _num_screenshot_formats;
extern int _cur_screenshot_format;
extern std::string _full_screenshot_name; ///< path of the last picture

void InitializeScreenshotFormats();
void SetScreenshotFormat(int i);
const char *GetScreenshotFormatDesc(int i);

/** Takes a picture and tells the player. Without a name it gets one that no file has. */
bool MakeScreenshot(ScreenshotType t, const std::string &name = {});

/** Bell: what a picture of the running game is called; empty when there is no game with a company. */
std::string GetGameNameForScreenshot();

/* Writers of files. */

/** What a file is made of. */
struct ScreenshotImage {
	/** Draws `n` rows from row y on into `buf`, `pitch` pixels apart. */
	using RowSource = std::function<void(void *buf, unsigned y, unsigned pitch, unsigned n)>;

	RowSource rows;
	unsigned width;
	unsigned height;
	int pixel_format; ///< 8: palette indices; 32: colours
	std::array<Colour, 256> palette;
};

/** Writes a file; false when that failed, or the format cannot hold the picture. */
using ScreenshotWriter = bool (*)(const std::string &filename, const ScreenshotImage &image);

bool MakePNGImage(const std::string &filename, const ScreenshotImage &image);
bool MakeBMPImage(const std::string &filename, const ScreenshotImage &image);
bool MakePCXImage(const std::string &filename, const ScreenshotImage &image);
