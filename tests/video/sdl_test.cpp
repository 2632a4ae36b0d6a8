/**
 * The device's keys, on a display that nobody sees.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "video/frame.h"
#include "video/video_driver.h"

namespace {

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
	EXPECT_EQ(_cursor.pos, Point({640, 0}));
	EXPECT_FALSE(_left_button_down);
	EXPECT_FALSE(_left_button_clicked);

	_screen.width = 0;
	EXPECT_TRUE(ChangeResInGame(1024, 768));
	EXPECT_EQ(_screen.width, 640);
	VideoDriver::Current()->Stop();
}

TEST(SDLVideo, NeedsTrueColours)
{
	BlitterFactoryBase::ChooseBlitter("8bpp-simple");
	EXPECT_EXIT(DriverFactoryBase::SelectDriver("sdl", Driver::DRIVER_VIDEO), testing::ExitedWithCode(1),
		"Can't use a blitter that blits 8 bpp");
}
