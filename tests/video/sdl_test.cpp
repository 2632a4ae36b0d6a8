/**
 * The device's keys, on a display that nobody sees.
 */
#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include <SDL.h>
#include <gtest/gtest.h>

#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "video/frame.h"
#include "video/video_driver.h"

namespace {

// Drives the SDL video driver with made-up events and checks the pointer, the buttons and the
// pixels that reach the display. Press puts a key stroke in SDL's queue, and RunDriver puts a quit
// behind it and runs the main loop until it gets there. Each test chooses the blitter before it
// selects the driver, because the driver refuses one that does not suit it. Tests that start the
// driver also stop it, so that the next one can start it again.
void Press(SDLKey key, bool down)
{
	SDL_Event event = {};
	event.type = down ? SDL_KEYDOWN : SDL_KEYUP;
	event.key.keysym.sym = key;
	SDL_PushEvent(&event);
}

/** Lets the driver deal with everything that was pressed. */
void RunDriver()
{
	SDL_Event quit = {};
	quit.type = SDL_QUIT;
	SDL_PushEvent(&quit);
	// An exit left over from an earlier run would otherwise end the loop too soon.
	_exit_game = false;
	VideoDriver::Current()->MainLoop();
}

} // namespace

TEST(SDLVideo, KeysMoveThePointer)
{
	BlitterFactoryBase::ChooseBlitter("32bpp-anim");
	ASSERT_STREQ(DriverFactoryBase::SelectDriver("sdl", Driver::DRIVER_VIDEO)->GetName(), "sdl");
	EXPECT_EQ(_screen.width, 640);
	EXPECT_EQ(_screen.height, 480);

	_cursor.pos = {620, 3};
	Press(SDLK_RIGHT, true);
	Press(SDLK_UP, true);
	Press(SDLK_LALT, true);
	RunDriver();
	// The pointer moves 6 to the right, and upwards it stops at the edge instead of going from 3
	// to below 0.
	EXPECT_EQ(_cursor.pos, Point({626, 0}));
	EXPECT_TRUE(_left_button_down);

	_left_button_clicked = true;
	Press(SDLK_LALT, false);
	Press(SDLK_LSHIFT, true);
	Press(SDLK_RIGHT, true);
	Press(SDLK_SPACE, true);
	Press(SDLK_DOWN, true); // scrolls the map
	Press(SDLK_SPACE, false);
	RunDriver();
	// With shift the step is longer and ends at the screen's width, 640. Space was held during the
	// stroke downwards, so y is still 0.
	EXPECT_EQ(_cursor.pos, Point({640, 0}));
	EXPECT_FALSE(_left_button_down);
	EXPECT_FALSE(_left_button_clicked);

	SDL_Event wheel = {};
	// SDL reports a turn of the wheel here as the press of a mouse button.
	wheel.type = SDL_MOUSEBUTTONDOWN;
	wheel.button.button = SDL_BUTTON_WHEELDOWN;
	SDL_PushEvent(&wheel);
	RunDriver();
	EXPECT_EQ(_cursor.wheel, 1);
	EXPECT_EQ(_cursor.wheel_v, 40);

	// The wrong width shows that the call sets the size anew. It reports success but keeps to 640
	// whatever size was asked for.
	_screen.width = 0;
	EXPECT_TRUE(ChangeResInGame(1024, 768));
	EXPECT_EQ(_screen.width, 640);
	VideoDriver::Current()->Stop();
}

/* Each pixel of the display shows four of the game's, wherever a change begins and ends. */
TEST(SDLVideo, ShowsWhatHasChanged)
{
	BlitterFactoryBase::ChooseBlitter("32bpp-anim");
	DriverFactoryBase::SelectDriver("sdl", Driver::DRIVER_VIDEO);
	VideoDriver *driver = VideoDriver::Current();
	const SDL_Surface *display = SDL_GetVideoSurface();
	const auto shown = [display](int x, int y) {
		// The pitch is in bytes and may be more than a row's pixels need, so the row is found in
		// bytes before x counts whole pixels.
		const uint8_t *row = static_cast<const uint8_t *>(display->pixels) + y * display->pitch;
		return reinterpret_cast<const uint32_t *>(row)[x] & 0xFFFFFF;
	};
	uint32_t *pixels = static_cast<uint32_t *>(_screen.dst);
	std::fill_n(pixels, 640 * 480, 0);
	driver->MakeDirty(0, 0, 640, 480);
	driver->ShowScreen();

	std::fill_n(pixels, 640 * 480, 0x804020);
	// Columns 39 and 40 and rows 5 and 6 belong to display pixels 19 to 20 and 2 to 3, so the
	// start is rounded down and the end up. The next two areas reach over the screen's edges and
	// are cut off there; the last two are empty or wholly below it and change nothing.
	driver->MakeDirty(39, 5, 2, 2);
	driver->MakeDirty(639, 479, 5, 5);
	driver->MakeDirty(-4, 100, 5, 1);
	driver->MakeDirty(200, 200, 0, 10);
	driver->MakeDirty(200, 480, 10, 10);
	driver->ShowScreen();
	for (const Point &changed : {Point{19, 2}, {20, 3}, {319, 239}, {0, 50}}) {
		EXPECT_EQ(shown(changed.x, changed.y), 0x804020u) << changed.x << ", " << changed.y;
	}
	// Pixels right beside the changed areas, or in the same rows farther along, still show the old
	// black: only what was marked may be copied.
	for (const Point &same : {Point{19, 1}, {20, 4}, {300, 239}, {319, 238}, {0, 51}, {100, 100}, {160, 2}}) {
		EXPECT_EQ(shown(same.x, same.y), 0u) << same.x << ", " << same.y;
	}
	driver->Stop();
}

/** Who holds the key for long repeats its stroke, until there is no room for its release. */
TEST(SDLVideo, ReleasesTheButtonBeforeTheScreenChanges)
{
	BlitterFactoryBase::ChooseBlitter("32bpp-anim");
	DriverFactoryBase::SelectDriver("sdl", Driver::DRIVER_VIDEO);
	_left_button_down = _left_button_clicked = true;
	for (int i = 0; i < 200; i++) Press(SDLK_LALT, true);
	// SDL's queue holds a limited number of events and Press does not look at the result, so this
	// release can get lost. The change of screen has to let go of the button by itself.
	Press(SDLK_LALT, false);
	EXPECT_TRUE(ToggleFullScreen(true));
	_exit_game = true; // once it has dealt with the strokes
	VideoDriver::Current()->MainLoop();
	EXPECT_FALSE(_left_button_down);
	EXPECT_TRUE(ToggleFullScreen(false));
	VideoDriver::Current()->Stop();
}

TEST(SDLVideo, SaysThatThereIsNoDisplay)
{
	if (std::filesystem::exists("/dev/fb0") || std::filesystem::exists("/dev/dri")) GTEST_SKIP() << "there is one";
	BlitterFactoryBase::ChooseBlitter("32bpp-anim");
	const auto start = [] {
		// EXPECT_EXIT runs this in a child process, so the other tests keep their environment.
		for (const char *display : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"}) unsetenv(display);
		DriverFactoryBase::SelectDriver("sdl", Driver::DRIVER_VIDEO);
	};
	EXPECT_EXIT(start(), testing::ExitedWithCode(1), "There is no display");
}

TEST(SDLVideo, NeedsTrueColours)
{
	BlitterFactoryBase::ChooseBlitter("8bpp-simple");
	EXPECT_EXIT(DriverFactoryBase::SelectDriver("sdl", Driver::DRIVER_VIDEO), testing::ExitedWithCode(1),
		"Can't use a blitter that blits 8 bpp");
}
