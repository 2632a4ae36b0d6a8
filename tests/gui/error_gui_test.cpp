/**
 * Messages about what went wrong: beside the place, for a while.
 */
#include <gtest/gtest.h>

#include "catalogue/texts/error.h"
#include "catalogue/texts/face.h"
#include "catalogue/texts/network.h"
#include "catalogue/texts/news.h"
#include "catalogue/texts/screenshot.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/news.h"
#include "company/company_func.h"
#include "files/fileio.h"
#include "gfx/base_media.h"
#include "gfx/cursor.h"
#include "grid/landscape.h"
#include "gui/building_site.h"
#include "gui/construction/dock_gui.h"
#include "gui/construction/rail_gui.h"
#include "gui/every_window.h"
#include "gui/main/toolbar_widgets.h"
#include "map/water.h"
#include "saveload/saveload_func.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "settings/switch_mode.h"
#include "support/robot.h"
#include "video/frame.h"
#include "viewport/viewport_func.h"
#include "window/error.h"

namespace {

// Waits below are written as multiples of this, so with a duration of 2 a message has 2 * 100 =
// 200 frames to live.
constexpr int FRAMES_PER_UNIT = 100; ///< of the duration that players choose

// Looked up anew at each call, because a newer message replaces the window of an older one. The
// result is null when no message is open, and a pointer from before another message or a wait may
// be stale.
Window *Message() { return FindWindowById(WCL_ERRMSG, 0); }

// With stay set, the message is shown even to players who want none, and time alone doesn't take
// it away. The place is in map units, not tiles.
void Tell(bool stay = false, Point place = {})
{
	ShowErrorMessage(TXT_ERROR_SITE_UNSUITABLE, INVALID_STRING_ID, place.x, place.y, stay);
}

/** A company's manager says it himself. */
void OpenErrorAboutOwner()
{
	// Called for its side effect, as nothing is returned into a variable here. It has to come
	// right before the message whose detail text names the owner.
	GetNameOfOwner(_local_company, 0);
	ShowErrorMessage(TXT_ERROR_CANT_CLEAR_AREA, TXT_ERROR_OWNED_BY, 500, 500, true);
}

} // namespace

// The openers leave out the number, so it is 0, the same one that Message() looks for. Each name
// becomes a part of a test's name and has to differ from the others of this group.
TRY_WINDOWS(Errors,
	{"ErrorMessage", [] { ShowErrorMessage(TXT_SCREENSHOT_FAILED, TXT_SCREENSHOT_TOO_MANY_COLOURS, 0, 0, true); },
		WCL_ERRMSG},
	{"Note", [] { ShowNote(TXT_FACE_MESSAGE_SAVED); }, WCL_ERRMSG},
	{"ErrorAboutOwner", OpenErrorAboutOwner, WCL_ERRMSG});

TEST(ErrorMessage, StaysAsLongAsThePlayerWants)
{
	Robot::Play([](Robot &robot) {
		uint8_t &duration = _settings_client.gui.errmsg_duration;
		// The old value is kept for the last line of the script, so that the shorter duration
		// doesn't leak into what is played later.
		const uint8_t usual = std::exchange(duration, 2);
		Tell();
		robot.Wait(FRAMES_PER_UNIT / 2);
		// This message starts at frame 50 and so ends at 250. The checks come at frame 150, when
		// it must still be there, and at 250, when it must be gone.
		Tell(); // the newer one takes the place of the other
		robot.Wait(FRAMES_PER_UNIT);
		EXPECT_NE(Message(), nullptr);
		robot.Wait(FRAMES_PER_UNIT);
		EXPECT_EQ(Message(), nullptr);

		Tell(true);
		// Neither the held right button nor 300 frames, which is more than the 200 of the setting,
		// may close a message that was told to stay.
		_right_button_down = true;
		robot.Wait(3 * FRAMES_PER_UNIT);
		EXPECT_NE(Message(), nullptr) << "this one waits";
		_right_button_down = false;
		duration = 0;
		// With a duration of 0 no new message opens, and the waiting one from above is gone as
		// well: the check would find either.
		Tell();
		EXPECT_EQ(Message(), nullptr) << "no messages wanted";
		Tell(true);
		EXPECT_NE(Message(), nullptr);
		robot.Key(WKC_SPACE);
		EXPECT_EQ(Message(), nullptr);
		duration = usual;
	});
}

/** What he has asked for, and what he would lose otherwise. */
TEST(ErrorMessage, TellsWhoWantsNoneWhatMatters)
{
	PlayOnBuildingSite([](Robot &robot) {
		_settings_client.gui.errmsg_duration = 0;
		// Shift turns the command into a question about its cost. It is released right after, so
		// that nothing later in the script is taken for a question too.
		_shift_pressed = true;
		DoCommandP(TileXY(30, 30), WaterwayToDig{TileXY(30, 30)}, CMD_BUILD_CANAL);
		_shift_pressed = false;
		EXPECT_NE(Message(), nullptr) << "what a canal would cost";
		// An estimate was asked for, so it shows in spite of the duration of 0, but it also goes
		// by itself within these 2000 frames. The failures below have to outlast the same wait.
		robot.Wait(20 * FRAMES_PER_UNIT);
		EXPECT_EQ(Message(), nullptr);

		// Looks before and after a long wait, then closes the message, so that the next check
		// can't pass with a message left over from this one. A failed ASSERT leaves only this
		// lambda, not the script.
		const auto expect = [&robot](const char *what) {
			ASSERT_NE(Message(), nullptr) << what;
			robot.Wait(20 * FRAMES_PER_UNIT);
			ASSERT_NE(Message(), nullptr) << what;
			Message()->Close();
		};
		RequestSwitch({.mode = SWITCH_LOAD_GAME, .file = {.name = "/no folder/game.sav"}});
		robot.Wait();
		expect("a game can't be loaded");

		// With an empty list of folders each attempt to save fails. The list is kept and put back
		// at the end, since it is global.
		const auto folders = std::exchange(_searchpaths, {}); // there is none to save in
		_do_autosave = true;
		robot.Wait();
		// Saving may go on after the frame that began it, so its failure can be looked for only
		// when it has ended.
		WaitTillSaved();
		expect("a game isn't saved by itself");
		_settings_client.gui.autosave_on_exit = true;
		// The failed save keeps the game from ending at once. A question opens instead, and the
		// message has to lie above it without covering it.
		HandleExitGameRequest();
		EXPECT_FALSE(_exit_game);
		ASSERT_NE(FindWindowById(WCL_CONFIRM_QUERY, 0), nullptr);
		EXPECT_LE(Message()->top + Message()->height, FindWindowById(WCL_CONFIRM_QUERY, 0)->top);
		expect("nor when he leaves");
		_searchpaths = folders;
	});
}

TEST(ErrorMessage, GoesWhenTheNextCommandWorks)
{
	PlayOnBuildingSite([](Robot &robot) {
		// It clicks on the same tile each time, so the result depends on what was done before: on
		// bare land a canal is built, on a canal the click fails.
		const auto use_tool = [&robot] { robot.Click(Spot{30, 30}.OnScreen()); };
		ShowBuildDocksToolbar();
		robot.Click(WCL_BUILD_TOOLBAR, TRANSPORT_WATER, 0);
		robot.Click(WCL_MAIN_TOOLBAR, 0, WTB_PAUSE);
		use_tool();
		EXPECT_NE(Message(), nullptr) << "tools don't work now, and the player must hear of that";
		// Ending the pause is itself a command that works, and thus takes the message away.
		robot.Click(WCL_MAIN_TOOLBAR, 0, WTB_PAUSE);
		EXPECT_EQ(Message(), nullptr);

		use_tool();
		EXPECT_EQ(Message(), nullptr);
		use_tool();
		EXPECT_NE(Message(), nullptr) << "there is a canal already";
		// Besides removing the message, this makes the tile bare again, which the last use of the
		// tool needs in order to succeed.
		EXPECT_TRUE(DoCommandP(TileXY(30, 30), NoFields{}, CMD_LANDSCAPE_CLEAR).Succeeded());
		EXPECT_EQ(Message(), nullptr);

		Tell(true);
		use_tool();
		EXPECT_NE(Message(), nullptr) << "this one waits";
	});
}

/** They lie over all other windows, so it goes where another window is below it. */
TEST(ErrorMessage, KeepsClearOfTheNews)
{
	PlayOnBuildingSite([](Robot &robot) {
		ShowBuildRailToolbar(RAILTYPE_RAIL, -1); // in one upper corner, the place in the other
		AddNewsItem(TXT_NEWS_ECONOMY_EURO, NEWS_SUB_ECONOMY);
		// Gives the news time to come up before its window is looked for and its upper edge is
		// compared.
		robot.Wait(300);
		const Window *news = FindWindowById(WCL_NEWS_WINDOW, 0);
		ASSERT_NE(news, nullptr);
		// Tiles are multiplied by TILE_SIZE, because the place of a message is given in map units.
		Tell(true, {31 * TILE_SIZE, 22 * TILE_SIZE});
		EXPECT_LE(Message()->top + Message()->height, news->top);
	});
}

TEST(ErrorMessage, TellsOfMissingSoundsInAnyCase)
{
	Robot::Play(
		[](Robot &robot) {
			const uint8_t usual = std::exchange(_settings_client.gui.errmsg_duration, 0);
			// The set in use is handed out as const, but the test must pretend that it is a
			// fallback. The flag belongs to a set that outlives this script, so it is restored
			// below.
			SoundsSet &sounds = const_cast<SoundsSet &>(*BaseSounds::GetUsedSet());
			const bool is_fallback = std::exchange(sounds.fallback, true);
			_ini_soundsset.clear();
			RequestSwitch({SWITCH_MENU});
			robot.Wait(3 * FRAMES_PER_UNIT);
			EXPECT_NE(Message(), nullptr);
			sounds.fallback = is_fallback;
			_settings_client.gui.errmsg_duration = usual;
		},
		{});
}

TEST(ErrorMessage, TellsInTheMenuWhyAGameEnded)
{
	Robot::Play([](Robot &robot) {
		Tell();
		// The text travels with the request and is shown once the menu is there. The second
		// request carries none, so a message after it could only be the old text again.
		RequestSwitch({.mode = SWITCH_MENU, .message = TXT_NETWORK_ERROR_KICKED});
		robot.Wait(2);
		EXPECT_NE(Message(), nullptr);
		Message()->Close();
		RequestSwitch({SWITCH_MENU});
		robot.Wait(2);
		EXPECT_EQ(Message(), nullptr) << "once is enough";
	});
}

TEST(ErrorMessage, LeavesThePlaceAndTheToolsInSight)
{
	Robot::Play([](Robot &robot) {
		robot.Click(WCL_MAIN_TOOLBAR, 0, WTB_LANDSCAPING);
		const Window *tools = FindWindowById(WCL_SCEN_LAND_GEN, 0);
		ScrollMainWindowToTile(TileXY(32, 32), true);
		robot.Wait(2);
		// Four places around the middle of the view, so that the message has to give way in
		// different directions. {-5, 0} becomes tile 27, 32 and thus 432, 512 in map units.
		for (const Point tiles_away : {Point{-5, 0}, Point{5, 0}, Point{0, -5}, Point{0, 5}}) {
			const Point place{(32 + tiles_away.x) * 16, (32 + tiles_away.y) * 16};
			const Point pt = RemapCoords(place.x, place.y, GetSlopeZ(place.x, place.y));
			const WindowViewPort &vp = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
			for (const StringID detail : {INVALID_STRING_ID, TXT_ERROR_OWNED_BY}) { // a manager says it with his face
				// Repeated in each round, so that the name is there whichever detail is shown.
				GetNameOfOwner(_local_company, 0);
				ShowErrorMessage(TXT_ERROR_CANT_CLEAR_AREA, detail, place.x, place.y);
				const Window *w = Message();
				// The place itself must not be covered. Taking off only the virtual corner is
				// enough while the main view starts at the corner of the screen and isn't zoomed
				// out.
				EXPECT_NE(FindWindowFromPt(pt.x - vp.virtual_left, pt.y - vp.virtual_top), w);
				// Being clear of the tools on one side is enough: wholly below them, or wholly to
				// their left.
				EXPECT_TRUE(w->top >= tools->top + tools->height || w->left + w->width <= tools->left);
				EXPECT_TRUE(FindFaults(Message()).empty());
			}
		}
	});
}
