/**
 * The windows to load and save, and the keyboard on the screen that types names into them.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "base/log.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/outside.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "files/fileio.h"
#include "gui/every_window.h"
#include "gui/main/main_gui.h"
#include "gui/main/saveload_gui.h"
#include "gui/network/network_gui.h"
#include "gui/news/news_queue.h"
#include "gui/news/news_type.h"
#include "newgrf/grf_config.h"
#include "saveload/saveload_func.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "settings/switch_mode.h"
#include "support/predecessor_game.h"
#include "support/robot.h"
#include "window/querystring.h"
#include "worldgen/genworld.h"
#include "worldgen/reset.h"

namespace {

// These are widget numbers, so they have to follow the order of the windows' own widgets.
constexpr int SORT_NAME = 1; ///< buttons of the dialog
constexpr int FILES = 6;
constexpr int NAME = 9;
constexpr int DELETE_FILE = 10;
constexpr int SAVE = 11;

constexpr int QUERY_NO = 2; ///< of a question
constexpr int QUERY_YES = 3;

constexpr int OSK_CANCEL = 2; ///< and of the keyboard
constexpr int OSK_CONFIRM = 3;
constexpr int OSK_BACKSPACE = 4;
constexpr int OSK_CAPS = 6;
constexpr int OSK_SHIFT = 7;
// The keys for characters are numbered on from here, in the order of the keyboard's layout. With q
// at place 14 and a at place 26, their widgets are 11 + 14 = 25 and 11 + 26 = 37.
constexpr int OSK_LETTERS = 11;
constexpr int OSK_Q = OSK_LETTERS + 14;
constexpr int OSK_A = OSK_LETTERS + 26;

// Gives null when the dialog is closed, which the tests use to see that it has gone. It is looked
// up at each call because the window may have closed and opened again in between.
QueryStringBaseWindow *Dialog() { return static_cast<QueryStringBaseWindow *>(FindWindowById(WCL_SAVELOAD, 0)); }
// The dialog must be open here, for its text is read without a check.
const std::string &TypedName() { return Dialog()->text_buffer.text; }

/** Empties the box, and opens the keyboard for it. */
void OpenKeyboard(Robot &robot)
{
	robot.Key(WKC_CTRL | 'U');
	robot.Click(WCL_SAVELOAD, 0, NAME);
	// An ASSERT leaves just this function; the test that called it goes on.
	ASSERT_NE(FindWindowById(WCL_OSK, 0), nullptr);
}

/** Full of files whose names are as long as those that the game makes. */
template <SaveLoadDialogMode MODE>
void OpenFileDialog()
{
	// The dialog opens first, and the thirty made-up files are then added to the list that it
	// shows.
	ShowSaveLoadDialog(MODE);
	const FiosType type = MODE == DIALOG_LOAD_HEIGHTMAP ? FIOS_TYPE_PNG : FIOS_TYPE_FILE;
	for (int day = 1; day <= 30; day++) {
		_fios_items.push_back({type, day, "Great Northern Transport, 1950-10-" + std::to_string(day), ""});
	}
	// The rows were added past the dialog, so its scrollbar has to be told how many there are now.
	Dialog()->vscroll.SetCount(_fios_items.size());
}

} // namespace

// The mode is a template argument so that each row has a function without parameters. All five
// look for the same window class, as the modes share one window.
TRY_WINDOWS(Files, {"LoadGame", OpenFileDialog<DIALOG_LOAD_GAME>, WCL_SAVELOAD},
	{"LoadScenario", OpenFileDialog<DIALOG_LOAD_SCENARIO>, WCL_SAVELOAD},
	{"LoadHeightmap", OpenFileDialog<DIALOG_LOAD_HEIGHTMAP>, WCL_SAVELOAD},
	{"SaveGame", OpenFileDialog<DIALOG_SAVE_GAME>, WCL_SAVELOAD},
	{"SaveScenario", OpenFileDialog<DIALOG_SAVE_SCENARIO>, WCL_SAVELOAD});

TEST(SaveLoadDialog, HoldsTheGameUntilItCloses)
{
	Robot::Play([](Robot &robot) {
		// Both states are tried because the dialog adds a flag of its own to the pause. On closing
		// it must take back that flag alone, and not the pause that the player had chosen.
		for (const PauseMode before : {PM_UNPAUSED, PM_PAUSED_NORMAL}) {
			if (before != PM_UNPAUSED) robot.Key(WKC_F1);
			ASSERT_EQ(_pause_mode, before);
			ShowSaveLoadDialog(DIALOG_SAVE_GAME);
			EXPECT_EQ(_pause_mode, before | PM_PAUSED_SAVELOAD);

			OpenKeyboard(robot);
			for (const int key : {OSK_A, OSK_Q, OSK_Q}) robot.Click(WCL_OSK, 0, key);
			EXPECT_EQ(TypedName(), "aqq");
			// Typing on the keyboard, which is a second window, must not lift the pause either.
			EXPECT_EQ(_pause_mode, before | PM_PAUSED_SAVELOAD);

			// One key closes the dialog and the keyboard that belongs to it.
			robot.Key(WKC_ESC);
			EXPECT_EQ(Dialog(), nullptr);
			EXPECT_EQ(FindWindowById(WCL_OSK, 0), nullptr);
			EXPECT_EQ(_pause_mode, before);
		}
		// The second round leaves the player's own pause on; this takes it off.
		robot.Key(WKC_F1);
	});
}

TEST(SaveLoadDialog, ListsAndDeletesFiles)
{
	Robot::Play([](Robot &robot) {
		const std::string folder = FioGetDirectory(SAVE_DIR) + '/';
		std::filesystem::create_directories(folder);
		const std::string first = "robot a.sav";
		const std::string last = "robot " + std::string(70, 'b') + ".sav"; // its title in the list is shorter
		for (const std::string &name : {first, last}) std::ofstream(folder + name) << "no game";

		ShowSaveLoadDialog(DIALOG_SAVE_GAME);
		robot.Click(WCL_SAVELOAD, 0, SORT_NAME);
		// Compares the end of the name, as a folder may stand before it. A file that isn't listed
		// gives the size of the list, which no row has; the check after the deletion relies on
		// that.
		const auto row_of = [](const std::string &name) {
			const auto item =
				std::ranges::find_if(_fios_items, [&](const FiosItem &i) { return i.name.ends_with(name); });
			return static_cast<int>(item - _fios_items.begin());
		};
		// Both names begin alike, so they stand next to each other, and the second click on the
		// button must swap them. The entry for the parent folder keeps its place at the top in
		// either order.
		EXPECT_EQ(row_of(last), row_of(first) + 1);
		EXPECT_EQ(_fios_items.front().type, FIOS_TYPE_PARENT);
		robot.Click(WCL_SAVELOAD, 0, SORT_NAME);
		EXPECT_EQ(row_of(first), row_of(last) + 1);
		EXPECT_EQ(_fios_items.front().type, FIOS_TYPE_PARENT);

		// The box must receive the whole file name and not the shortened title from the list, or
		// the deletion would miss the file.
		robot.ClickRow(WCL_SAVELOAD, 0, FILES, row_of(last));
		EXPECT_EQ(TypedName(), last);
		// "No" has to come first, since "yes" removes the file. After each answer the file may
		// exist just if the answer was no.
		for (const int answer : {QUERY_NO, QUERY_YES}) {
			robot.Click(WCL_SAVELOAD, 0, DELETE_FILE);
			robot.Wait(10);
			robot.Click(WCL_CONFIRM_QUERY, 0, answer);
			EXPECT_EQ(std::filesystem::exists(folder + last), answer == QUERY_NO);
		}
		EXPECT_TRUE(std::filesystem::exists(folder + first));
		// The deleted file must have left the list as well as the disk.
		EXPECT_EQ(row_of(last), static_cast<int>(_fios_items.size()));

		ShowNetworkStartServerWindow(); // which lists scenarios
		// The new window has listed files of another kind, and the saved game must still be found
		// among the items.
		EXPECT_LT(row_of(first), static_cast<int>(_fios_items.size()));
		std::filesystem::remove(folder + first);
	});
}

/** Games of the predecessor stand among the others. */
TEST(SaveLoadDialog, OpensOldGamesByAClick)
{
	Robot::Play([](Robot &robot) {
		_debug_sl_level = _debug_ai_level = -1; // a file is refused, and no rival is installed
		const std::string folder = FioGetDirectory(SAVE_DIR);
		std::filesystem::create_directories(folder);
		// The file is written before the dialog opens, because the list takes the title from its
		// contents. Each call overwrites the same file, so one removal at the end is enough.
		const auto open = [&](const std::string &file, const char *title) {
			std::ofstream(folder + "/robot.ss1", std::ios::binary) << file;
			ShowSaveLoadDialog(DIALOG_LOAD_GAME);
			const auto item = std::ranges::find(_fios_items, title, &FiosItem::title);
			ASSERT_NE(item, _fios_items.end()) << title;
			robot.ClickRow(WCL_SAVELOAD, 0, FILES, static_cast<int>(item - _fios_items.begin()));
			robot.Wait(10);
		};

		std::string file = MakeEightCompanies(R"(game KZO "The north coast")").Pack();
		// Raising the first byte spoils the file and turns the T of the title into U, hence "Uhe"
		// in the list. It is lowered again below, which gives back the intact file.
		file[0]++;
		open(file, "(broken) Uhe north coast");
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
		// The refused file must leave the running game alone, with its one company.
		EXPECT_EQ(Company::GetNumItems(), 1);
		file[0]--;
		open(file, "(KZO) The north coast");
		EXPECT_EQ(Company::GetNumItems(), 8);
		// This game is loaded over one that already has eight companies; there must be eight
		// again, and not sixteen.
		open(MakeEightCompanies(R"(game KZQ "First")").Pack(), "(KZQ) First");
		EXPECT_EQ(Company::GetNumItems(), 8);
		std::filesystem::remove(folder + "/robot.ss1");
	});
}

TEST(SaveLoadDialog, ShowsTheWholeNameThatItProposes)
{
	Robot::Play([](Robot &robot) {
		// The long name is set before the dialog opens, since that is when the proposal is made.
		Company::Get(_local_company)->custom_name = "Hanwell City and County Transport";
		ShowSaveLoadDialog(DIALOG_SAVE_GAME);
		robot.Wait();
		Robot::KeepPicture("LongName");
		constexpr int BESIDE_TEXT = 11;
		// The box needs room for the text and 11 pixels more: a name 200 pixels wide asks for a
		// box of at least 211.
		EXPECT_GE(
			Dialog()->GetWidget<NWidgetBase>(NAME)->current_width, Dialog()->text_buffer.pixel_width + BESIDE_TEXT);
	});
}

TEST(SaveLoadDialog, SavesUnderPlainNames)
{
	Robot::Play([](Robot &robot) {
		const std::string folder = BuildWithFullPath(FioGetDirectory(SAVE_DIR));
		ShowSaveLoadDialog(DIALOG_SAVE_GAME);
		robot.Key(WKC_CTRL | 'U');
		// This name would lead out of the folder for saved games. It must be refused with a
		// message, nothing may be written one folder up, and the dialog stays for another try.
		robot.Type("../robot");
		robot.Click(WCL_SAVELOAD, 0, SAVE);
		robot.Wait(10);
		EXPECT_FALSE(std::filesystem::exists(folder + "../robot.sav"));
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
		ASSERT_NE(Dialog(), nullptr);

		// The refused name is still in the box and has to be removed before the next one is typed.
		robot.Key(WKC_CTRL | 'U');
		robot.Type("robot");
		robot.Key(WKC_RETURN);
		robot.Wait(10);
		// The game is written while play goes on, so the file may be incomplete until this
		// returns.
		WaitTillSaved();
		// Removing gives true just if there was a file, so this is check and tidying in one.
		EXPECT_TRUE(std::filesystem::remove(folder + "robot.sav"));
	});
}

/** The player's own files don't need it: he has saved there before, or has come from there. */
TEST(SaveLoadDialog, AsksBeforeAnotherGameIsReplaced)
{
	Robot::Play([](Robot &robot) {
		const std::string folder = BuildWithFullPath(FioGetDirectory(SAVE_DIR));
		std::filesystem::create_directories(folder);
		// Types the name, confirms it, and tells whether the game asks before it overwrites. The
		// question is left open for the caller to answer.
		const auto save = [&](const char *name) {
			ShowSaveLoadDialog(DIALOG_SAVE_GAME);
			robot.Key(WKC_CTRL | 'U');
			robot.Type(name);
			robot.Key(WKC_RETURN);
			robot.Wait(10);
			return FindWindowById(WCL_CONFIRM_QUERY, 0) != nullptr;
		};
		// Tells a game from the text put there at first, which has 11 bytes, by a size above 100.
		// It waits for the writing to end, or the size could be that of a half-written file.
		const auto is_game = [&] {
			WaitTillSaved();
			return std::filesystem::file_size(folder + "robot.sav") > 100;
		};

		std::ofstream(folder + "robot.sav") << "another one";
		EXPECT_TRUE(save("robot"));
		// Escape answers no: the foreign file stays as it was.
		robot.Key(WKC_ESC);
		EXPECT_FALSE(is_game());
		ASSERT_NE(Dialog(), nullptr) << "he may type another name";
		EXPECT_TRUE(save("robot"));
		robot.Key(WKC_RETURN);
		robot.Wait(10);
		EXPECT_TRUE(is_game());
		EXPECT_EQ(Dialog(), nullptr);
		// The game now knows this file as its own, so the same name brings no question.
		EXPECT_FALSE(save("robot"));

		RequestSwitch({.mode = SWITCH_LOAD_GAME, .file = {.name = folder + "robot.sav"}});
		robot.Wait(2);
		EXPECT_FALSE(save("robot"));
		// A new game has no tie to the file, though the name is the same, so the question returns.
		RequestSwitch({SWITCH_NEW_GAME});
		robot.Wait(2);
		EXPECT_TRUE(save("robot"));
		std::filesystem::remove(folder + "robot.sav");
	});
}

/** The game goes on while it is saved, but nobody leaves it before he knows. */
TEST(SaveLoadDialog, TellsWhoLeavesThatHisGameIsNotSaved)
{
	Robot::Play([](Robot &robot) {
		_settings_client.gui.errmsg_duration = 0; // who wants no messages gets this one, too
		// The folder doesn't exist, so the writing fails, and the test is about when the player
		// hears of it.
		RequestSwitch({.mode = SWITCH_SAVE_GAME, .file = {.name = "/no folder/robot.sav"}});
		robot.Wait(1);
		_do_autosave = true; // it doesn't wait for the other one
		robot.Wait(1);
		// The failure is known by now but is held back until the player wants to leave; the
		// autosave in between must not make the game forget it.
		EXPECT_EQ(FindWindowById(WCL_ERRMSG, 0), nullptr);
		AskExitToGameMenu();
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
		EXPECT_EQ(FindWindowById(WCL_CONFIRM_QUERY, 0), nullptr) << "it would lie over the message";
	});
}

TEST(SaveLoadDialog, OpensAgainWhenTheFileCannotBeWritten)
{
	Robot::Play([](Robot &robot) {
		RequestSwitch({.mode = SWITCH_SAVE_GAME, .file = {.name = "/no folder/again.sav"}});
		robot.Wait(1);
		// Asked to load, the game must show the dialog for saving instead, with the failed name in
		// its box but without folder and extension. Return then writes it to the usual folder.
		ShowSaveLoadDialog(DIALOG_LOAD_GAME); // the player believes that it is saved
		ASSERT_NE(Dialog(), nullptr);
		EXPECT_EQ(TypedName(), "again");
		robot.Key(WKC_RETURN);
		robot.Wait(10);
		WaitTillSaved();
		EXPECT_TRUE(std::filesystem::remove(BuildWithFullPath(FioGetDirectory(SAVE_DIR)) + "again.sav"));
		EXPECT_EQ(Dialog(), nullptr);
		EXPECT_EQ(FindWindowById(WCL_ERRMSG, 0), nullptr) << "it isn't true any more";
	});
}

/** That it lacks an add-on, too, matters less. */
TEST(SaveLoadDialog, TellsWhyAGameCannotBePlayed)
{
	Robot::Play([](Robot &robot) {
		GenerateWorld(GW_EMPTY, 64, 64, true);
		// No file stands behind this add-on, so the saved game names one that can't be found when
		// it is loaded.
		_grfconfig.push_back(std::make_unique<GRFConfig>("lost.grf"));
		_grfconfig.back()->grfid = 0x1234;
		ASSERT_EQ(SaveOrLoad("robot.sav", SL_SAVE, SAVE_DIR), SL_OK);
		RequestSwitch({.mode = SWITCH_LOAD_GAME, .file = {.name = "robot.sav"}});
		robot.Wait(2);
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr);
		// Tells the two kinds of message apart: a mere warning about the add-on would outlast this
		// call.
		ForgetCommandError();
		EXPECT_EQ(FindWindowById(WCL_ERRMSG, 0), nullptr) << "warnings stay, but not errors";
	});
}

TEST(Keyboard, TypesIntoTheBoxOfAnotherWindow)
{
	Robot::Play([](Robot &robot) {
		ShowSaveLoadDialog(DIALOG_SAVE_GAME);
		OpenKeyboard(robot);
		// Returns a copy of the text, so later keys don't change a result already taken.
		const auto type = [&](std::initializer_list<int> keys) {
			for (const int key : keys) robot.Click(WCL_OSK, 0, key);
			return TypedName();
		};
		// Shift holds for one letter.
		EXPECT_EQ(type({OSK_SHIFT, OSK_A, OSK_A}), "Aa");
		// With caps on, shift turns the next letter small and is then spent: Q, q, Q.
		EXPECT_EQ(type({OSK_CAPS, OSK_Q, OSK_SHIFT, OSK_Q, OSK_Q}), "AaQqQ");
		// Caps goes off again, and backspace takes the last Q.
		EXPECT_EQ(type({OSK_CAPS, OSK_BACKSPACE}), "AaQq");
		robot.Type("1234567890");
		const Window *osk = FindWindowById(WCL_OSK, 0);
		// The press alone deletes one character, the 0. Held for the next 32 steps, the key must
		// delete the other nine digits and no more, so this number depends on the delay and pace
		// of the repetition.
		robot.Press(Robot::MiddleOf(osk, osk->GetWidget<NWidgetBase>(OSK_BACKSPACE)));
		EXPECT_EQ(TypedName(), "AaQq123456789");
		robot.Wait(32);
		robot.Release();
		EXPECT_EQ(TypedName(), "AaQq") << "held, it goes on after a moment";
		robot.Type("X"); // a real one works, too
		EXPECT_EQ(TypedName(), "AaQqX");

		robot.Click(WCL_OSK, 0, OSK_CONFIRM);
		EXPECT_EQ(FindWindowById(WCL_OSK, 0), nullptr);
		robot.Click(WCL_SAVELOAD, 0, NAME);
		EXPECT_EQ(type({OSK_A}), "AaQqXa");
		// Cancelling brings back the text from the time the keyboard opened: the last a goes, but
		// the X confirmed before stays.
		robot.Click(WCL_OSK, 0, OSK_CANCEL);
		EXPECT_EQ(FindWindowById(WCL_OSK, 0), nullptr);
		EXPECT_EQ(TypedName(), "AaQqX");
	});
}

TEST(Keyboard, LiesOverWhatTheGameAsks)
{
	Robot::Play([](Robot &robot) {
		ShowSaveLoadDialog(DIALOG_SAVE_GAME);
		OpenKeyboard(robot);
		ShowEnginePreviewWindow(0);
		// The preview has opened after the keyboard, yet the click must still reach the key, and
		// the preview must not be closed by it.
		robot.Click(WCL_OSK, 0, OSK_A);
		EXPECT_EQ(TypedName(), "a");
		EXPECT_NE(FindWindowById(WCL_ENGINE_PREVIEW, 0), nullptr);

		_pause_mode = PM_UNPAUSED; // as in a network game
		// Empties the news first, so that the paper awaited below is the one added here. It refers
		// to engine 0, so that DeleteEngineNews can withdraw it later.
		InitNewsItemStructs();
		AddNewsItem(TXT_NEWS_ECONOMY_EURO, NEWS_SUB_ECONOMY, {NEWS_REF_ENGINE, 0});
		robot.Wait(10);
		EXPECT_EQ(FindWindowById(WCL_NEWS_WINDOW, 0), nullptr) << "papers wait, for they lie over everything";
		// With the keyboard gone nothing holds the paper back, and it appears.
		robot.Click(WCL_OSK, 0, OSK_CONFIRM);
		robot.Wait();
		EXPECT_NE(FindWindowById(WCL_NEWS_WINDOW, 0), nullptr);
		_pause_mode = PM_PAUSED_NORMAL;
		robot.Click(WCL_SAVELOAD, 0, NAME);
		EXPECT_EQ(FindWindowById(WCL_NEWS_WINDOW, 0), nullptr) << "or go";
		// This second item has no engine and outlives the deletion. It could move up when the
		// first is withdrawn, but the keyboard is open again, so it must wait.
		AddNewsItem(TXT_NEWS_ECONOMY_EURO, NEWS_SUB_ECONOMY);
		DeleteEngineNews();
		EXPECT_EQ(FindWindowById(WCL_NEWS_WINDOW, 0), nullptr)
			<< "and none takes the place of one that is no longer true";
	});
}

TEST(Keyboard, HasOnlyTheKeysThatTheBoxTakes)
{
	Robot::Play([](Robot &robot) {
		_keyboard_opt[0] = "a\t1"; // the rest is missing
		ShowSaveLoadDialog(DIALOG_SAVE_GAME);
		// The filter is set before the keyboard opens, so that the keys are built for a box that
		// takes digits alone.
		Dialog()->filter = CS_NUMERAL;
		robot.Click(WCL_SAVELOAD, 0, NAME);
		const Window *osk = FindWindowById(WCL_OSK, 0);
		ASSERT_NE(osk, nullptr);
		// Key 0 is a letter, which the filter refuses, key 1 is a tab, and from key 3 on the
		// layout has no characters. That leaves key 2, the digit.
		for (int key = 0; key < 50; key++) EXPECT_EQ(osk->IsWidgetDisabled(OSK_LETTERS + key), key != 2) << key;
		// The layout is global, so it is cleared for whatever opens a keyboard next.
		_keyboard_opt[0].clear();
	});
}
