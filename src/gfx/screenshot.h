/**
 * Pictures of the screen and of the whole map, as files.
 */
#pragma once

#include <string>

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
