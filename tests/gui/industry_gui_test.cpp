/**
 * The windows of industries: what they list, and what they build.
 */
#include <gtest/gtest.h>

#include "base/random_func.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "gui/construction/rail_gui.h"
#include "gui/every_window.h"
#include "gui/gestures.h"
#include "gui/map/industry_gui.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "industry/industrytype.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "support/slow_network.h"
#include "town/town.h"
#include "viewport/viewport_func.h"

namespace {

/* Widgets. */
constexpr int TYPES = 0; ///< of the funding window
constexpr int BUILD = 3;
constexpr int ORDER = 0; ///< of the directory
constexpr int LIST = 2;
constexpr int INFO = 2; ///< of an industry

/* Types. */
constexpr IndustryType COAL_MINE = 0;
constexpr IndustryType POWER_STATION = 1;

/** The first type of the list is chosen; what the window draws by lot is always the same. */
template <int RAW_INDUSTRIES>
void OpenFunding()
{
	// The setting has to stand before the window opens, as it decides what the list begins with:
	// with 0 the tests below get a power station from its first row, with 2 a coal mine.
	_settings_game.construction.raw_industry_construction = RAW_INDUSTRIES;
	// The command of a gesture is compared with fixed numbers, so a draw that goes into it has to
	// come out the same on each run.
	_interactive_random.SetSeed(1);
	ShowBuildIndustryWindow();
}

// The result starts as null, so a caller can tell from it that no industry came about. The test of
// the directory checks this before it uses the pointers.
Industry *Build(IndustryType type, TileIndex tile)
{
	Industry *built = nullptr;
	CreateNewIndustryHelper({.tile = tile, .type = type}, DCF_EXECUTE, &built);
	return built;
}

/** With all lines that there can be, and buttons that change what it produces. */
void OpenMine()
{
	_cheats.setup_production.value = true;
	// Industry 0 has to exist already; this opener changes it instead of building one.
	Industry *i = Industry::Get(0);
	i->accepted_cargo.fill(INVALID_CARGO);
	i->produced_cargo = {1, 3};
	// The second cargo has a rate of zero, so the window lists one that flows next to one that has
	// dried up.
	i->production_rate = {100, 0};
	ShowIndustryViewWindow(0);
}

// The power station is what OpenFunding<0> has chosen. Its type goes into the low byte of the
// first parameter: 2 << 8 | 1 is 513.
constexpr Gesture _gestures[] = {
	{"power station", OpenFunding<0>, WCL_BUILD_INDUSTRY, 0, BUILD, {30, 30}, {30, 30}, PLAIN,
		{{{CMD_BUILD_INDUSTRY, At(30, 30), 2 << 8 | POWER_STATION, 0x63E89495}}}},
};

} // namespace

TRY_WINDOWS(Industries, {"IndustryDirectory", ShowIndustryDirectory, WCL_INDUSTRY_DIRECTORY},
	{"Industry", [] { ShowIndustryViewWindow(0); }, WCL_INDUSTRY_VIEW}, {"Mine", OpenMine, WCL_INDUSTRY_VIEW},
	{"FundIndustry", OpenFunding<2>, WCL_BUILD_INDUSTRY},
	{"FundIndustryInEditor",
		[] {
			// The mode is set first, because the window for the editor differs from the one in a
			// game: it has an entry for many industries at once.
			_game_mode = GM_EDITOR;
			ShowBuildIndustryWindow();
		},
		WCL_BUILD_INDUSTRY});

TEST(IndustryWindows, BuildWhereThePlayerClicks)
{
	TryGestures(_gestures, [] { ShowBuildRailToolbar(RAILTYPE_RAIL, 0); });
}

// With setting 2 the button itself sends the command, and the tile is 0 since no place is chosen.
// The click on the map that follows must add nothing, hence exactly one packet.
TEST(IndustryWindows, ProspectWithoutATool)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenFunding<2>();
		// From here on commands are collected instead of taking effect at once, and TakeSent hands
		// them over for a look.
		const SlowNetwork network(10);
		robot.Click(WCL_BUILD_INDUSTRY, 0, BUILD);
		robot.Click(Spot{32, 34}.OnScreen());
		const std::vector<CommandPacket> sent = SlowNetwork::TakeSent();
		ASSERT_EQ(sent.size(), 1u);
		// The mask strips the flags from the command, so that its bare number can be compared.
		EXPECT_EQ(sent[0].cmd & CMDW_NUMBER_MASK, CMD_BUILD_INDUSTRY);
		EXPECT_EQ(sent[0].tile, 0u);
		EXPECT_EQ(sent[0].p1, COAL_MINE);
	});
}

// A chance of 0 must fail and tell so in an error window; the highest 32-bit number must find a
// mine and stay silent. Both expectations compare with chance == 0, so one line serves both
// rounds.
TEST(IndustryWindows, TellOfASearchInVain)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenFunding<2>();
		// The failure comes first: after a success the count of industries would no longer be
		// zero.
		for (const uint32_t chance : {0u, 0xFFFF'FFFFu}) {
			_industry_specs[COAL_MINE].prospecting_chance = chance;
			robot.Click(WCL_BUILD_INDUSTRY, 0, BUILD);
			EXPECT_EQ(Industry::GetNumItems() == 0, chance == 0);
			EXPECT_EQ(FindWindowById(WCL_ERRMSG, 0) != nullptr, chance == 0);
			// Left open, the message of the first round would be taken for one of the second,
			// where none may appear.
			DeleteWindowById(WCL_ERRMSG, 0);
		}
	});
}

/** All tiles of an add-on's industry may lack room. */
TEST(IndustryWindows, OfferNothingThatCannotBeBuilt)
{
	PlayOnBuildingSite([](Robot &) {
		OpenFunding<2>();
		Window *w = FindWindowById(WCL_BUILD_INDUSTRY, 0);
		// The count is kept from before the change, so the test holds for whatever number of types
		// the list offers.
		const int offered = w->vscroll.count;
		_industry_specs[COAL_MINE].layouts.clear();
		// The open window has to be told that the specifications have changed; then it makes its
		// list anew, one row shorter.
		w->InvalidateData();
		EXPECT_EQ(w->vscroll.count, offered - 1);
	});
}

/** Else the next click would pay for another industry, or for prospecting. */
TEST(IndustryWindows, TakeTheToolAwayWithItsIndustry)
{
	PlayOnBuildingSite([](Robot &robot) {
		for (const uint8_t raw_industries : {0, 2}) {
			// Setting 1 gives a tool: the button stays down and waits for a click on the map.
			// Opening this way also undoes the setting that the round before has left.
			OpenFunding<1>();
			robot.Click(WCL_BUILD_INDUSTRY, 0, BUILD);
			EXPECT_TRUE(FindWindowById(WCL_BUILD_INDUSTRY, 0)->IsWidgetLowered(BUILD));
			// The setting changes under the open window. With 0 the chosen coal mine leaves the
			// list, with 2 it would be prospected for; in both cases the tool in hand no longer
			// fits.
			_settings_game.construction.raw_industry_construction = raw_industries;
			FindWindowById(WCL_BUILD_INDUSTRY, 0)->InvalidateData();
			// The network starts after the button has been clicked, so a packet found below can
			// come from nothing but the click on the map.
			const SlowNetwork network(10);
			robot.Click(Spot{32, 34}.OnScreen());
			EXPECT_TRUE(SlowNetwork::TakeSent().empty());
			FindWindowById(WCL_BUILD_INDUSTRY, 0)->Close();
		}
	});
}

TEST(IndustryWindows, PlaceIndustriesAnywhereInTheEditor)
{
	PlayOnBuildingSite([](Robot &robot) {
		_game_mode = GM_EDITOR;
		_settings_game.economy.multiple_industry_per_town = true;
		// The editor has no company of its own. The player's one is kept and put back at the end,
		// together with the game mode.
		const Owner player = std::exchange(_local_company, OWNER_NONE);
		ShowBuildIndustryWindow();
		robot.ClickRow(WCL_BUILD_INDUSTRY, 0, TYPES, 1); // below the entry for many at once
		robot.Click(WCL_BUILD_INDUSTRY, 0, BUILD);
		// The button is clicked once and the map twice, so two industries also prove that the tool
		// stays in hand after the first.
		robot.Click(Spot{30, 34}.OnScreen());
		robot.Click(Spot{35, 34}.OnScreen());
		EXPECT_EQ(Industry::GetNumItems(), 2u);
		// Both flags must be down again after placing; if either stayed up, the expectation would
		// fail.
		EXPECT_FALSE(_generating_world || _ignore_restrictions);
		robot.ClickRow(WCL_BUILD_INDUSTRY, 0, TYPES, 0);
		EXPECT_FALSE(FindWindowById(WCL_BUILD_INDUSTRY, 0)->IsWidgetLowered(BUILD)) << "the tool has nothing to place";
		// With row 0 chosen the button acts by itself and needs no place on the map, so the count
		// has to rise above the two built by hand.
		robot.Click(WCL_BUILD_INDUSTRY, 0, BUILD);
		EXPECT_GT(Industry::GetNumItems(), 2u);
		_local_company = player;
		_game_mode = GM_NORMAL;
	});
}

TEST(IndustryWindows, ChangeProductionOnlyWhenPlayedAlone)
{
	PlayOnBuildingSite([](Robot &robot) {
		Industry *mine = Build(COAL_MINE, At(10, 30));
		// A known rate to start from, whatever the new mine was given: 100 doubles to 200, then to
		// 400, which is cut to 255, and 255 halves to 127.
		mine->production_rate[0] = 100;
		ShowIndustryViewWindow(mine->index);
		robot.Wait();
		const Window *w = FindWindowById(WCL_INDUSTRY_VIEW, mine->index);
		const Rect info = w->GetWidget<NWidgetBase>(INFO)->GetCurrentRect();
		const int y = w->top + info.top + 17; // below the title
		// The distance is counted from the left edge of the panel, as the buttons are drawn in it
		// and are no widgets of their own.
		const auto click = [&](int x) { robot.Click({w->left + info.left + x, y}); };
		constexpr int LESS = 10;
		constexpr int MORE = 20;
		constexpr int VALUE = 60;
		click(MORE);
		EXPECT_EQ(mine->production_rate[0], 100) << "without the cheat";

		_cheats.setup_production.value = true;
		click(MORE);
		EXPECT_EQ(mine->production_rate[0], 200);
		// The month's production follows the rate at once, at eight times its value: 200 * 8 =
		// 1600.
		EXPECT_EQ(mine->last_month_production[0], 1600);
		click(MORE);
		EXPECT_EQ(mine->production_rate[0], 255);
		click(LESS);
		EXPECT_EQ(mine->production_rate[0], 127);
		// Typed numbers are in units of a month, so they are divided by eight: 1000 gives 125.
		// Below zero the rate becomes 0, and 3000 / 8 = 375 is cut to 255.
		for (const auto &[typed, rate] : {std::pair{"1000", 125}, {"-5", 0}, {"3000", 255}}) {
			click(VALUE);
			// The old number has to go first, or the new digits would be added to it. At the
			// highest rate it is 255 * 8 = 2040, so five strokes are enough.
			for (int i = 0; i < 5; i++) robot.Key(WKC_BACKSPACE);
			robot.Type(typed);
			robot.Key(WKC_RETURN);
			EXPECT_EQ(mine->production_rate[0], rate) << typed;
		}

		// The cheat is still on and the same click halved the rate before; in a network it must
		// leave the 255 of the last typed number alone.
		const SlowNetwork network(10);
		click(LESS);
		EXPECT_EQ(mine->production_rate[0], 255);
	});
}

TEST(IndustryWindows, ListIndustriesAndSurviveTheirEnd)
{
	PlayOnBuildingSite([](Robot &robot) {
		Town *near = Town::Create(At(45, 45));
		near->custom_name = "Alder";
		const Industry *first = Build(POWER_STATION, At(20, 20)); // of Far Away
		Industry *second = Build(POWER_STATION, At(40, 40));
		// Without both industries the rest makes no sense, and second is dereferenced below.
		ASSERT_TRUE(first != nullptr && second != nullptr);
		ShowIndustryDirectory();
		robot.Wait();
		const auto expect_shown = [&](int row, TileIndex tile) {
			robot.ClickRow(WCL_INDUSTRY_DIRECTORY, 0, LIST, row);
			robot.Wait(200); // the view glides
			// The call reports whether the view had to move, so false means that the click on the
			// row had already brought it to the tile.
			EXPECT_FALSE(ScrollMainWindowToTile(tile, true)) << row;
		};
		// The list begins sorted by name, and the industry at Alder comes before the one of Far
		// Away although it was built later. The button then turns the order round.
		expect_shown(0, At(40, 40));
		robot.Click(WCL_INDUSTRY_DIRECTORY, 0, ORDER);
		expect_shown(0, At(20, 20));
		expect_shown(1, At(40, 40));
		robot.Click(WCL_INDUSTRY_DIRECTORY, 0, ORDER); // the next window begins like this one

		/* Between two frames: the player clicks what he still sees. */
		ShowIndustryViewWindow(second->index);
		// The place of the row is worked out while the industry still exists; row 0 is the second
		// one, since the order has been turned back.
		const Point row = Robot::FindRow(WCL_INDUSTRY_DIRECTORY, 0, LIST, 0);
		BringWindowToFrontById(WCL_INDUSTRY_DIRECTORY, 0);
		robot.MoveTo(row);
		// The industry goes after the pointer has reached its row and before the list is drawn
		// again. The click must not lead to it, its own window must have closed, and one row
		// remains.
		second->Destroy();
		robot.Click(row);
		EXPECT_EQ(FindWindowByClass(WCL_INDUSTRY_VIEW), nullptr);
		EXPECT_EQ(FindWindowById(WCL_INDUSTRY_DIRECTORY, 0)->vscroll.count, 1);
	});
}
