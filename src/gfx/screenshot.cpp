/** Taking pictures of the screen or of the whole map, and finding names for their files. */
#include "gfx/screenshot.h"

#include <algorithm>
#include <cstdio>

#include "base/string_func.h"
#include "catalogue/texts/screenshot.h"
#include "files/fileio.h"
#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "grid/map.h"
#include "settings/misc_settings.h"
#include "text/strings_func.h"
#include "viewport/viewport_func.h"
#include "window/error.h"

namespace {

struct ScreenshotFormat {
	const char *label;
	const char *file_ext;
	ScreenshotWriter writer;
	bool has_all_colours = true; ///< else the screen must have a palette
};

constexpr ScreenshotFormat _screenshot_formats[] = {
	{"PNG", "png", MakePNGImage},
	{"BMP", "bmp", MakeBMPImage},
	{"PCX", "pcx", MakePCXImage, false},
};

std::string _screenshot_name; ///< of the last picture, without its folder

/** Rows of the screen as it is. */
void CurrentScreenCallback(void *buf, unsigned y, unsigned pitch, unsigned n)
{
	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	blitter->CopyImageToBuffer(blitter->MoveTo(_screen.dst, 0, y), buf, _screen.width, n, pitch);
}

/** Draws rows of the world; the blitter takes the strip for the screen meanwhile. */
void LargeWorldCallback(const ViewPort &vp, void *buf, unsigned y, unsigned pitch, unsigned n)
{
	constexpr int BLOCK_WIDTH = 1600; // bounds the number of things that are sorted at once

	const DrawPixelInfo screen = _screen;
	const int rows = n, top = y;

	_screen_disable_anim = true;
	_screen = {buf, 0, 0, static_cast<int>(pitch), rows, static_cast<int>(pitch), ZOOM_NORMAL};
	DrawPixelInfo dpi = {buf, vp.left, top, vp.width, rows, static_cast<int>(pitch), vp.zoom};
	const DrawInto strip(dpi);
	for (int left = 0; left < vp.width; left += BLOCK_WIDTH) {
		const int right = std::min(left + BLOCK_WIDTH, vp.width);
		ViewportDoDraw(
			&vp, left + vp.virtual_left, top + vp.virtual_top, right + vp.virtual_left, top + rows + vp.virtual_top);
	}

	_screen = screen;
	_screen_disable_anim = false;
}

/** All of the map from near. */
ViewPort WholeMap()
{
	ViewPort vp;
	vp.left = 1; // as in the game, where the map's middle lies at an odd column and labels at even ones
	vp.width = vp.virtual_width = static_cast<int>((MapSizeX() + MapSizeY() - 2) * TILE_PIXELS);
	vp.height = vp.virtual_height = vp.width / 2;
	vp.virtual_left = -static_cast<int>((MapSizeX() - 1) * TILE_PIXELS);
	return vp;
}

/** Names the file; one without a name of its own gets a number when there is one like it. */
void MakeScreenshotName(const std::string &wanted, const char *ext)
{
	std::string name = wanted;
	if (name.empty()) name = GetGameNameForScreenshot();
	if (name.empty()) name = "screenshot";

	_screenshot_name = str_fmt("%s.%s", name.c_str(), ext);
	for (int serial = 1; wanted.empty() && FileExists(_personal_dir + _screenshot_name); serial++) {
		_screenshot_name = str_fmt("%s#%d.%s", name.c_str(), serial, ext);
	}
	_full_screenshot_name = _personal_dir + _screenshot_name;
}

/** What was there under this name stays until the new picture is complete. */
bool WriteFile(ScreenshotWriter writer, const ScreenshotImage &image)
{
	const std::string unfinished = _full_screenshot_name + ".new";
	if (writer(unfinished, image) && std::rename(unfinished.c_str(), _full_screenshot_name.c_str()) == 0) return true;
	std::remove(unfinished.c_str());
	return false;
}

} // namespace

int _num_screenshot_formats = std::size(_screenshot_formats);
int _cur_screenshot_format;
std::string _full_screenshot_name;

void InitializeScreenshotFormats()
{
	const auto format = std::find_if(std::begin(_screenshot_formats), std::end(_screenshot_formats),
		[](const ScreenshotFormat &f) { return _screenshot_format_name == f.file_ext; });
	_cur_screenshot_format =
		format == std::end(_screenshot_formats) ? 0 : static_cast<int>(format - std::begin(_screenshot_formats));
}

void SetScreenshotFormat(int i)
{
	_cur_screenshot_format = i;
	_screenshot_format_name = _screenshot_formats[i].file_ext;
}

const char *GetScreenshotFormatDesc(int i) { return _screenshot_formats[i].label; }

bool MakeScreenshot(ScreenshotType t, const std::string &name)
{
	if (t == SCREENSHOT_SCREEN) {
		UndrawMouseCursor();
		DrawDirtyBlocks();
	}

	ScreenshotImage image = {CurrentScreenCallback, static_cast<unsigned>(_screen.width),
		static_cast<unsigned>(_screen.height), BlitterFactoryBase::CurrentBlitter()->GetScreenDepth(), _cur_palette};
	if (t == SCREENSHOT_WORLD) {
		const ViewPort vp = WholeMap();
		image.width = vp.width;
		image.height = vp.height;
		image.rows = [vp](void *buf, unsigned y, unsigned pitch, unsigned n) {
			LargeWorldCallback(vp, buf, y, pitch, n);
		};
	}

	const ScreenshotFormat &format = _screenshot_formats[_cur_screenshot_format];
	MakeScreenshotName(name, format.file_ext);
	const bool written = WriteFile(format.writer, image);
	if (written) {
		SetDParamStr(0, _screenshot_name);
		ShowNote(TXT_SCREENSHOT_SAVED);
	} else {
		const bool has_too_many_colours = image.pixel_format != 8 && !format.has_all_colours;
		const StringID reason = has_too_many_colours ? TXT_SCREENSHOT_TOO_MANY_COLOURS : INVALID_STRING_ID;
		ShowErrorMessage(TXT_SCREENSHOT_FAILED, reason, 0, 0, true);
	}
	return written;
}
