/**
 * The windows of a company: clicks change the game exactly as the commands do.
 */
#include <gtest/gtest.h>

#include "base/date_func.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/pause.h"
#include "command/rename.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "company/manager_face.h"
#include "gfx/cursor.h"
#include "gui/building_site.h"
#include "gui/company/livery_gui.h"
#include "gui/company/manager_face_gui.h"
#include "gui/every_window.h"
#include "newgrf/grf_file.h"
#include "saveload/state_hash.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "viewport/tilehighlight.h"
#include "window/keys.h"

namespace {

constexpr auto PLAYER = static_cast<CompanyID>(0);
constexpr auto RIVAL = static_cast<CompanyID>(1);

/* Widgets of the company's window. */
constexpr int NEW_FACE = 11;
constexpr int COLOUR_SCHEME = 12;
constexpr int PRESIDENT_NAME = 13;
constexpr int COMPANY_NAME = 14;
constexpr int BUY_SHARE = 15;
constexpr int SELL_SHARE = 16;
constexpr int BUILD_HQ = 19;
constexpr int MOVE_HQ = 21;
/* Of a question for a text. */
constexpr int QUERY_DEFAULT = 2;
constexpr int QUERY_OK = 4;
/* Of the window with colours. */
constexpr int CLASS_RAIL = 2;
constexpr int CLASS_ROAD = 3;
constexpr int PRIMARY = 7;
constexpr int SCHEMES = 9;
constexpr int FINANCES_SIZE = 1;
/* Of the window with the face. */
constexpr int FACE_OK = 3;
constexpr int FACE_FEMALE = 5;
constexpr int FACE_MODE = 12;
constexpr int FACE_LOAD = 14;
constexpr int FACE_NUMBER = 15;
constexpr int FACE_SAVE = 16;
constexpr int FACE_HAS_MOUSTACHE = 20;
constexpr int FACE_LESS_HAIR = 24;
constexpr int FACE_MORE_LIPS = 46;

Company *AddRival()
{
	// Takes the first free index, which is 1 as long as only the player's company exists; the
	// tests rely on this when they use RIVAL.
	Company *rival = DoStartupNewCompany(false);
	rival->custom_name = "Rival of the Long Name Inc.";
	rival->founding_year = _cur_year - 10;
	rival->money = 1'000'000;
	_settings_game.economy.allow_shares = true;
	return rival;
}

void OpenOwnCompany()
{
	Company *c = Company::Get(_local_company);
	AddRival();
	// Gives each share an owner of its own, so the window has to find room for as many names as
	// possible.
	for (CompanyID &owner : c->share_owners) owner = DoStartupNewCompany(false)->index;
	ShowCompany(_local_company);
}

void OpenRival() { ShowCompany(AddRival()->index); }

void OpenOfferOfCompany()
{
	Company *rival = AddRival();
	rival->offer_value = 123'456'789;
	ShowBuyCompanyDialog(rival->index);
}

void OpenLiveries() { ShowCompanyLiveryWindow(_local_company); }

void OpenTrainLiveries()
{
	OpenLiveries();
	// Calls the handler directly, since no robot is at hand while a window is being opened for
	// TRY_WINDOWS.
	FindWindowById(WCL_COMPANY_LIVERY, _local_company)->OnClick({}, CLASS_RAIL, 1);
}

/** With the second colour that add-ons may show. */
void OpenTwoColours()
{
	// Set before the window opens, so that it is laid out with the second colour from the start.
	_loaded_newgrf_features.uses_2cc = true;
	OpenTrainLiveries();
}

void OpenFace() { ShowManagerFaceWindow(_local_company, nullptr); }

void OpenAdvancedFace()
{
	OpenFace();
	FindWindowById(WCL_COMPANY_MANAGER_FACE, _local_company)->OnClick({}, FACE_MODE, 1);
}

void OpenSmallFinances()
{
	ShowCompanyFinances(PLAYER);
	FindWindowById(WCL_FINANCES, PLAYER)->OnClick({}, FINANCES_SIZE, 1);
}

/** What becomes of a game that stands still while the player, who has a rival, does something. */
uint64_t HashAfter(const std::function<void(Robot &)> &script)
{
	// Each call plays a game of its own from the same beginning, so two equal hashes mean that two
	// scripts had the same effect. The pause keeps the number of waits from mattering, as clicking
	// takes longer than giving commands, and the cheat allows building despite it. The hash is
	// taken inside the game, before it ends.
	uint64_t hash = 0;
	PlayOnBuildingSite([&](Robot &robot) {
		_pause_mode = PM_PAUSED_NORMAL;
		_cheats.build_in_pause.value = true;
		AddRival();
		script(robot);
		hash = StateHash();
	});
	return hash;
}

void Answer(Robot &robot, const char *text)
{
	constexpr int LONGEST_NAME = 31;
	// The field opens with the present name in it; deleting as many characters as a name can have
	// empties it, whatever was there.
	for (int i = 0; i < LONGEST_NAME; i++) robot.Key(WKC_BACKSPACE);
	robot.Type(text);
	robot.Click(WCL_QUERY_STRING, 0, QUERY_OK);
}

/** A point of a widget, counted from its corner. */
void ClickInside(Robot &robot, WindowClass cls, int widget, int x, int y)
{
	const Window *w = FindWindowById(cls, 0);
	ASSERT_NE(w, nullptr);
	const Rect r = w->GetWidget<NWidgetBase>(widget)->GetCurrentRect();
	robot.Click({w->left + r.left + x, w->top + r.top + y});
}

// Rows are 14 pixels high and are hit in the middle: row 3 at 3 * 14 + 7 = 49.
void ClickScheme(Robot &robot, int row, int x) { ClickInside(robot, WCL_COMPANY_LIVERY, SCHEMES, x, row * 14 + 7); }

void ChooseColour(Robot &robot, Colours colour)
{
	robot.Click(WCL_COMPANY_LIVERY, 0, PRIMARY);
	// The entries stand in the order of the colours' numbers, so the number gives the height at
	// which to click.
	ClickInside(robot, WCL_DROPDOWN_MENU, 0, 50, colour * 14 + 8);
	robot.Wait(5);
}

// The command that a choice in the window must equal, given without the window.
void Paint(LiveryScheme scheme, LiveryPart part, uint8_t value)
{
	EXPECT_TRUE(DoCommandP(0, LiveryChange{scheme, part, value}, CMD_SET_COMPANY_COLOUR).Succeeded());
}

} // namespace

// A number at the end is that of the window, here the index of the rival; the others are opened
// for company 0.
TRY_WINDOWS(Company, {"Company", OpenOwnCompany, WCL_COMPANY}, {"RivalCompany", OpenRival, WCL_COMPANY, 1},
	{"BuyCompany", OpenOfferOfCompany, WCL_BUY_COMPANY, 1}, {"CompanyColours", OpenLiveries, WCL_COMPANY_LIVERY},
	{"TrainColours", OpenTrainLiveries, WCL_COMPANY_LIVERY}, {"TwoColours", OpenTwoColours, WCL_COMPANY_LIVERY},
	{"ManagerFace", OpenFace, WCL_COMPANY_MANAGER_FACE},
	{"ManagerFaceAdvanced", OpenAdvancedFace, WCL_COMPANY_MANAGER_FACE});

TEST(CompanyWindows, RenameCompanyAndPresident)
{
	const uint64_t clicked = HashAfter([](Robot &robot) {
		ShowCompany(PLAYER);
		robot.Click(WCL_COMPANY, 0, PRESIDENT_NAME);
		Answer(robot, "A. Weir");
		robot.Click(WCL_COMPANY, 0, COMPANY_NAME);
		Answer(robot, "Weir Lines");
		// Checked here as well, because equal hashes alone would also come out if neither way had
		// changed anything.
		EXPECT_EQ(Company::Get(0)->custom_name, "Weir Lines");
	});
	PlayOnBuildingSite([](Robot &robot) { // scripts give longer ones than fit beside the face
		ShowCompany(PLAYER);
		robot.Wait();
		Window *w = FindWindowById(WCL_COMPANY, 0);
		const int height = w->height;
		Company::Get(0)->custom_president_name = "Wilhelmina M. Waddington-Moore";
		w->SetDirty();
		robot.Wait();
		// The window has to grow for a name that needs more room, although it was opened with a
		// shorter one.
		EXPECT_GT(w->height, height);
	});
	EXPECT_EQ(clicked, HashAfter([](Robot &) {
		EXPECT_TRUE(DoCommandP(0, NewName{.name = "A. Weir"}, CMD_RENAME_PRESIDENT).Succeeded());
		EXPECT_TRUE(DoCommandP(0, NewName{.name = "Weir Lines"}, CMD_RENAME_COMPANY).Succeeded());
	}));
	// Here and in some tests below the hash is ignored, and the function only serves to set up the
	// paused game with a rival.
	HashAfter([](Robot &robot) { // and the game's own name again
		Company::Get(0)->custom_name = "Weir Lines";
		ShowCompany(PLAYER);
		robot.Click(WCL_COMPANY, 0, COMPANY_NAME);
		robot.Click(WCL_QUERY_STRING, 0, QUERY_DEFAULT);
		EXPECT_EQ(Company::Get(0)->custom_name, "");
	});
}

TEST(CompanyWindows, BuildAndMoveTheHeadquarters)
{
	const uint64_t clicked = HashAfter([](Robot &robot) {
		ShowCompany(PLAYER);
		robot.Click(WCL_COMPANY, 0, BUILD_HQ);
		robot.Click(Spot{36, 34}.OnScreen());
		EXPECT_EQ(Company::Get(0)->hq_tile, TileXY(36, 34));
		// Lets the window notice the new headquarters, so that the button for moving them is there
		// to be clicked.
		robot.Wait();
		robot.Click(WCL_COMPANY, 0, MOVE_HQ);
		robot.Click(Spot{40, 36}.OnScreen());
		robot.Wait();
		// Placing them must release both the button and the pointer; with no tool in hand the
		// callbacks go to the main window.
		EXPECT_FALSE(FindWindowById(WCL_COMPANY, 0)->IsWidgetLowered(MOVE_HQ));
		EXPECT_EQ(GetCallbackWnd()->window_class, WCL_MAIN_WINDOW) << "the tool is still in hand";
	});
	EXPECT_EQ(clicked, HashAfter([](Robot &) {
		EXPECT_TRUE(DoCommandP(TileXY(36, 34), {}, CMD_BUILD_COMPANY_HQ).Succeeded());
		// Moving is the same command as building, given for another tile while headquarters exist.
		EXPECT_TRUE(DoCommandP(TileXY(40, 36), {}, CMD_BUILD_COMPANY_HQ).Succeeded());
	}));
}

TEST(CompanyWindows, TradeShares)
{
	const uint64_t clicked = HashAfter([](Robot &robot) {
		ShowCompany(RIVAL);
		// Four attempts to buy give three shares, so the commands to compare with are three
		// purchases and one sale.
		for (int i = 0; i < 4; i++) { // nobody gets the last one
			robot.Click(WCL_COMPANY, 1, BUY_SHARE);
			robot.Wait();
		}
		EXPECT_EQ(GetAmountOwnedBy(Company::Get(RIVAL), PLAYER), 3u);
		robot.Click(WCL_COMPANY, 1, SELL_SHARE);
	});
	EXPECT_EQ(clicked, HashAfter([](Robot &) {
		for (int i = 0; i < 3; i++) EXPECT_TRUE(DoCommandP(0, OneCompany{1}, CMD_BUY_SHARE_IN_COMPANY).Succeeded());
		EXPECT_TRUE(DoCommandP(0, OneCompany{1}, CMD_SELL_SHARE_IN_COMPANY).Succeeded());
	}));
	HashAfter([](Robot &robot) {
		_settings_game.economy.allow_shares = false;
		ShowCompany(RIVAL);
		robot.Wait();
		EXPECT_TRUE(FindWindowById(WCL_COMPANY, 1)->IsWidgetDisabled(BUY_SHARE));
	});
}

TEST(CompanyWindows, PaintTheVehicles)
{
	const uint64_t clicked = HashAfter([](Robot &robot) {
		Company::Get(1)->colour = COLOUR_PINK;
		// The colours are set by hand in both runs, in the company and in the table, so that the
		// outcome does not depend on what the new companies were given.
		Company::Get(0)->colour = _company_colours[0] = COLOUR_BLUE;
		ShowCompany(PLAYER);
		robot.Click(WCL_COMPANY, 0, COLOUR_SCHEME);
		ChooseColour(robot, COLOUR_PINK); // which the rival has
		Robot::KeepPicture("colours of companies");
		// The colour of another company is refused as the main colour, and the old one stays.
		EXPECT_EQ(Company::Get(0)->colour, COLOUR_BLUE);
		robot.Key(WKC_ESC);
		// The list must be gone before the next choice, whose click on the button is meant to open
		// it anew.
		DeleteWindowById(WCL_DROPDOWN_MENU, 0);
		ChooseColour(robot, COLOUR_GREEN);

		robot.Click(WCL_COMPANY_LIVERY, 0, CLASS_ROAD);
		// Near the left edge the click falls on the box that puts the scheme into use, whereas
		// further right it selects the row.
		ClickScheme(robot, 3, 5); // trams for freight, which stand far behind the buses
		// With Ctrl the buses join the trams in the selection, so one choice of colour paints
		// both. Pink is allowed here, because only the main colour must differ from that of the
		// rival.
		_ctrl_pressed = true;
		ClickScheme(robot, 0, 50);
		_ctrl_pressed = false;
		ChooseColour(robot, COLOUR_PINK);
	});
	EXPECT_EQ(clicked, HashAfter([](Robot &) {
		Company::Get(1)->colour = COLOUR_PINK;
		Company::Get(0)->colour = _company_colours[0] = COLOUR_BLUE;
		Paint(LS_DEFAULT, LP_COLOUR1, COLOUR_GREEN);
		Paint(LS_FREIGHT_TRAM, LP_IN_USE, true);
		Paint(LS_BUS, LP_COLOUR1, COLOUR_PINK);
		Paint(LS_FREIGHT_TRAM, LP_COLOUR1, COLOUR_PINK);
	}));
}

TEST(CompanyWindows, GiveTheManagerAnotherFace)
{
	HashAfter([](Robot &robot) {
		Company *c = Company::Get(0);
		// A known face to start from, as the steps below count from zero.
		c->manager_face = 0;
		const auto click = [&](int widget) { robot.Click(WCL_COMPANY_MANAGER_FACE, 0, widget); };
		const auto get = [c](CompanyManagerFaceVariable part) {
			return GetCompanyManagerFaceBits(c->manager_face, part);
		};
		const auto open = [&] {
			ShowCompany(PLAYER);
			robot.Click(WCL_COMPANY, 0, NEW_FACE);
			// A newly opened window offers the simple choice, so each round has to switch to the
			// detailed one.
			click(FACE_MODE);
			robot.Wait();
		};
		open();
		click(FACE_LESS_HAIR);
		click(FACE_MORE_LIPS);
		click(FACE_HAS_MOUSTACHE);
		// The same button changes the lips or the moustache, and which of them it is gets settled
		// when the window is drawn again.
		robot.Wait();
		click(FACE_MORE_LIPS); // now it is the moustache
		EXPECT_EQ(c->manager_face, 0u) << "before it was accepted";
		click(FACE_SAVE);
		click(FACE_OK);
		// One step down from 0 goes round to the last kind of hair, which is 8.
		EXPECT_EQ(get(CMFV_HAIR), 8u);
		EXPECT_EQ(get(CMFV_MOUSTACHE), 2u);
		// Saving has put the face aside for later use, and it is the very one that the company
		// accepted.
		EXPECT_EQ(c->manager_face, _company_manager_face);

		open();
		click(FACE_NUMBER);
		Answer(robot, "9999999999"); // more than a face can have
		// A message could cover the buttons that are clicked next.
		DeleteWindowById(WCL_ERRMSG, 0);
		click(FACE_OK);
		// The number is larger than 32 bits can hold, yet a valid face must come of it, and its
		// parts end at their last value, such as 1 for the gender.
		EXPECT_TRUE(IsValidCompanyManagerFace(c->manager_face));
		EXPECT_EQ(get(CMFV_GENDER), 1u);
		EXPECT_EQ(get(CMFV_GLASSES), 1u);

		open();
		click(FACE_NUMBER);
		Answer(robot, "65546"); // a man of the second group with a moustache, and the last lips below it
		DeleteWindowById(WCL_ERRMSG, 0);
		click(FACE_MORE_LIPS);
		click(FACE_OK);
		EXPECT_EQ(get(CMFV_MOUSTACHE), 1u);

		open();
		click(FACE_LOAD);
		DeleteWindowById(WCL_ERRMSG, 0);
		// Loading brought back the saved face, and this click must not alter it, as the comparison
		// below shows.
		click(FACE_FEMALE);
		click(FACE_OK);
		EXPECT_EQ(c->manager_face, _company_manager_face) << "the button of the simple choice is hidden";
	});
}

TEST(CompanyWindows, StayOnTheScreenWhenTheyGrow)
{
	// Windows with a button that makes them larger. The table is static, so the lambda can read it
	// without a capture.
	struct {
		void (*open)();
		WindowClass cls;
		int larger; ///< the button
	} static constexpr windows[] = {
		{OpenLiveries, WCL_COMPANY_LIVERY, CLASS_RAIL},
		{OpenFace, WCL_COMPANY_MANAGER_FACE, FACE_MODE},
		{OpenSmallFinances, WCL_FINANCES, FINANCES_SIZE},
	};
	PlayOnBuildingSite([](Robot &robot) {
		for (const auto &[open, cls, larger] : windows) {
			open();
			robot.Wait();
			Window *w = FindWindowById(cls, PLAYER);
			const int height = w->height;
			// In the lower right corner there is no room left to grow, so the window can only stay
			// on the screen by moving up or to the left.
			MoveWindow(w, 640 - w->width, GetMainViewBottom() - w->height);
			robot.Click(cls, PLAYER, larger);
			robot.Wait();
			// Without this the two checks below would also pass if the button had done nothing.
			EXPECT_GT(w->height, height);
			EXPECT_LE(w->left + w->width, 640) << "window " << cls;
			EXPECT_LE(w->top + w->height, GetMainViewBottom()) << "window " << cls;
			w->Close();
		}
	});
}
