/**
 * The windows of towns: what they list, what they found, and what authorities do for money.
 */
#include <gtest/gtest.h>

#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "grid/tile_map.h"
#include "gui/every_window.h"
#include "gui/gestures.h"
#include "gui/map/town_gui.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "map/water_map.h"
#include "settings/client_settings.h"
#include "settings/climate_type.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/waypoint.h"
#include "support/industry_world.h"
#include "support/slow_network.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "viewport/viewport_func.h"

namespace {

/* Widgets. */
constexpr int SORT_BY_NAME = 0;
constexpr int SORT_BY_POPULATION = 1;
constexpr int LIST = 2; ///< of the directory, and of what an authority does
// DO, NAME and RENAME are all 5 and don't clash: they count widgets of three windows, that of the
// authority, the one that founds towns, and that of a town.
constexpr int DO = 5;
constexpr int NEW_TOWN = 1;
constexpr int RANDOM_TOWN = 2;
constexpr int NAME = 5;
constexpr int SIZE_SMALL = 8;
constexpr int CITY = 12;
constexpr int GRID_3 = 17;
constexpr int RENAME = 5;
constexpr int EXPAND = 6;
constexpr int DELETE = 7;

// Makes the local company rated and the holder of the exclusive rights, so that the window has
// both to show. Ratings take a bit per company: company 0 gives 1, company 3 would give 8.
void OpenAuthority()
{
	Town *t = Town::Get(0);
	t->rated_companies = 1 << _local_company;
	t->exclusive_company = _local_company;
	ShowTownAuthorityWindow(0);
}

void OpenTown() { ShowTownViewWindow(0); }

/** With all lines that there can be. */
void OpenTownInDesert()
{
	_settings_game.game_creation.landscape = CLIMATE_TROPIC;
	_settings_game.economy.station_noise_level = true;
	SetTropicZone(Town::Get(0)->centre_tile, TROPICZONE_DESERT);
	ShowTownViewWindow(0);
}

// Takes the opener as a template argument, which leaves a plain function for the table below. The
// mode changes first, so the window is made for the editor.
template <void (*OPEN)()>
void OpenInEditor()
{
	_game_mode = GM_EDITOR;
	OPEN();
}

} // namespace

TRY_WINDOWS(Towns, {"TownDirectory", ShowTownDirectory, WCL_TOWN_DIRECTORY}, {"Town", OpenTown, WCL_TOWN_VIEW},
	{"TownInDesert", OpenTownInDesert, WCL_TOWN_VIEW}, {"TownInEditor", OpenInEditor<OpenTown>, WCL_TOWN_VIEW},
	{"TownAuthority", OpenAuthority, WCL_TOWN_AUTHORITY}, {"FoundTown", ShowFoundTownWindow, WCL_FOUND_TOWN},
	{"FoundTownInEditor", OpenInEditor<ShowFoundTownWindow>, WCL_FOUND_TOWN});

// Which town a row stands for is read from the main view: a click on the row takes the view to
// that town, and is_shown asks whether it has arrived.
TEST(TownWindows, ListTownsInTheOrderThatThePlayerWants)
{
	PlayOnBuildingSite([](Robot &robot) {
		struct {
			const char *name;
			uint32_t population;
			TileIndex centre;
		} static constexpr towns[] = {{"Beech", 50, At(40, 20)}, {"Alder", 700, At(20, 40)}, {"Cedar", 6, At(45, 45)}};
		// Created in an order that fits neither names nor populations, so an unsorted list would
		// fail. With Far Away, the town of the site, there are four rows.
		for (const auto &row : towns) {
			Town *t = Town::Create(row.centre);
			t->custom_name = row.name;
			t->population = row.population;
		}
		ShowTownDirectory();
		robot.Wait();
		// A false return means that there was nothing left to scroll, so the view was already on
		// the town; hence the negation.
		const auto is_shown = [&](int town) { return !ScrollMainWindowToTile(towns[town].centre, true); };
		const auto click = [&](int row) {
			robot.ClickRow(WCL_TOWN_DIRECTORY, 0, LIST, row);
			robot.Wait(200); // the view glides
		};
		click(0);
		EXPECT_TRUE(is_shown(1));
		robot.Click(WCL_TOWN_DIRECTORY, 0, SORT_BY_POPULATION); // Far Away has nobody
		// Upwards by population: Far Away with 0, Cedar with 6, Beech with 50, Alder with 700. Row
		// 1 is Cedar, towns[2].
		click(1);
		EXPECT_TRUE(is_shown(2));
		robot.Click(WCL_TOWN_DIRECTORY, 0, SORT_BY_POPULATION);
		click(0);
		EXPECT_TRUE(is_shown(1));
		robot.Click(WCL_TOWN_DIRECTORY, 0, SORT_BY_NAME); // still downwards
		// Another criterion keeps the direction: Far Away, Cedar, Beech, Alder, so row 2 is Beech,
		// towns[0].
		click(2);
		EXPECT_TRUE(is_shown(0));
		robot.Click(WCL_TOWN_DIRECTORY, 0, SORT_BY_NAME); // the next window begins like this one
	});
}

TEST(TownWindows, FoundWhatThePlayerHasChosen)
{
	PlayOnBuildingSite([](Robot &robot) {
		_settings_game.economy.found_town = 2;
		ShowFoundTownWindow();
		robot.Click(WCL_FOUND_TOWN, 0, NEW_TOWN);
		{
			// Commands are held back here and TakeSent takes them away, so neither town comes into
			// being. The count of 2 towns further down relies on that.
			const SlowNetwork network(1000); // towns keep apart from each other once they are there
			robot.Click(Spot{32, 34}.OnScreen());
			for (const int widget : {SIZE_SMALL, CITY, GRID_3}) robot.Click(WCL_FOUND_TOWN, 0, widget);
			// Typing goes to the focused widget. The "!" is added to the suggested name, and a
			// changed name is sent as text, where the first click sent none.
			FindWindowById(WCL_FOUND_TOWN, 0)->SetFocusedWidget(NAME);
			robot.Type("!");
			robot.Click(Spot{36, 34}.OnScreen());
			const std::vector<CommandPacket> sent = SlowNetwork::TakeSent();
			ASSERT_EQ(sent.size(), 2u);
			const CommandPacket &plain = sent[0];
			EXPECT_EQ(plain.cmd & CMDW_NUMBER_MASK, CMD_FOUND_TOWN);
			EXPECT_EQ(plain.tile, At(32, 34));
			// From the left: three bits of layout, one for a city, two of size. The first click
			// gives 1, the second 0b011100, which is layout 3, a city, size 0.
			EXPECT_EQ(plain.p1, 0b000'0'01u) << "medium, no city, the layout of the game";
			EXPECT_EQ(plain.text, "") << "its seed makes the name";
			const CommandPacket &named = sent[1];
			EXPECT_EQ(named.tile, At(36, 34));
			EXPECT_EQ(named.p1, 0b011'1'00u);
			EXPECT_NE(named.p2, plain.p2);
			EXPECT_TRUE(named.text.ends_with("!"));
		}

		/* Alone. */
		ClearBuildingSite();
		_settings_game.economy.found_town = 1;
		_settings_client.gui.persistent_buildingtools = false;
		ShowFoundTownWindow();
		FindWindowById(WCL_FOUND_TOWN, 0)->InvalidateData();
		robot.Click(WCL_FOUND_TOWN, 0, GRID_3); // not in this game
		robot.Click(WCL_FOUND_TOWN, 0, NEW_TOWN);
		const Money before = Company::Get(_local_company)->money;
		robot.Click(Spot{32, 34}.OnScreen());
		ASSERT_EQ(Town::GetNumItems(), 2u);
		EXPECT_EQ(Town::Get(1)->centre_tile, At(32, 34));
		EXPECT_EQ(Town::Get(1)->road_layout, TL_ORIGINAL);
		EXPECT_LT(Company::Get(_local_company)->money, before);
		EXPECT_FALSE(FindWindowById(WCL_FOUND_TOWN, 0)->IsWidgetLowered(NEW_TOWN)) << "the tool is still in hand";
		Robot::KeepPicture("new town");
	});
}

TEST(TownWindows, LetTheAuthorityAct)
{
	PlayOnBuildingSite([](Robot &robot) {
		ShowTownAuthorityWindow(0);
		robot.Wait();
		const Money before = Company::Get(_local_company)->money;
		robot.Click(WCL_TOWN_AUTHORITY, 0, DO); // nothing is chosen
		// Row 0 is the title above the actions. Neither a click without a choice nor one on the
		// title may cost money, so one comparison serves both.
		robot.ClickRow(WCL_TOWN_AUTHORITY, 0, LIST, 0);
		robot.Click(WCL_TOWN_AUTHORITY, 0, DO);
		EXPECT_EQ(Company::Get(_local_company)->money, before) << "the title is no action";

		robot.ClickRow(WCL_TOWN_AUTHORITY, 0, LIST, 4);
		{
			const SlowNetwork network(10);
			robot.Click(WCL_TOWN_AUTHORITY, 0, DO);
			const std::vector<CommandPacket> sent = SlowNetwork::TakeSent();
			ASSERT_EQ(sent.size(), 1u);
			EXPECT_EQ(sent[0].cmd & CMDW_NUMBER_MASK, CMD_DO_TOWN_ACTION);
			EXPECT_EQ(sent[0].p1, 0u);
			EXPECT_EQ(sent[0].p2, TOWN_ACTION_ROAD_REBUILD);
		}
		// The choice has outlasted the first click. The slow network ended with its block, so this
		// time the command is carried out, costs money and starts the works.
		robot.Click(WCL_TOWN_AUTHORITY, 0, DO);
		EXPECT_GT(Town::Get(0)->road_works_months, 0);
		EXPECT_LT(Company::Get(_local_company)->money, before);

		/* What the company can't pay any longer. */
		Company::Get(_local_company)->money = -1'000'000'000;
		// Long enough for the window to look at the company's money again by itself; nothing here
		// tells it of the change.
		robot.Wait(110);
		EXPECT_TRUE(FindWindowById(WCL_TOWN_AUTHORITY, 0)->IsWidgetDisabled(DO));
	});
}

/** On the handheld no window can be moved. */
TEST(TownWindows, MakeRoomForAllCompaniesAboveTheStatusBar)
{
	PlayOnBuildingSite([](Robot &robot) {
		ShowTownAuthorityWindow(0);
		Window *w = FindWindowById(WCL_TOWN_AUTHORITY, 0);
		// Right down to the status bar, so a window that grew without moving up would reach over
		// it.
		MoveWindow(w, w->left, GetMainViewBottom() - w->height);
		// Chosen before the height is taken, so that what a choice adds to the window isn't
		// mistaken for room made for companies.
		robot.ClickRow(WCL_TOWN_AUTHORITY, 0, LIST, 3);
		const int height = w->height;
		while (Company::CanAllocateItem()) DoStartupNewCompany(false);
		Town::Get(0)->rated_companies = 0x7FFF;
		w->SetDirty();
		robot.Wait(8);
		EXPECT_GT(w->height, height);
		EXPECT_LE(w->top + w->height, GetMainViewBottom());
		Robot::KeepPicture("authority and many companies");
	});
}

/** A finished rig at sea, near a town. */
static void PutOilRigNear(const Town *t)
{
	// For a town at 32, 34 the rig goes to 48, 34 and the sea covers x from 43 to 54 and y from 29
	// to 40, which leaves the centre dry.
	const TileIndex tile = t->centre_tile + TileDiffXY(16, 0);
	for (const TileIndex sea : TileArea(tile - TileDiffXY(5, 5), 12, 12)) MakeSea(sea);
	// The flag is global, so it goes up for this one call and down straight after; left on, it
	// would hold for later building too.
	_ignore_restrictions = true;
	CreateNewIndustryHelper({.tile = tile, .type = OIL_RIG}, DCF_EXECUTE);
	_ignore_restrictions = false;
	BuildOilRig(tile);
	ASSERT_EQ(Station::GetByTile(tile)->town, t);
}

TEST(TownWindows, GrowAndDeleteTownsInTheEditor)
{
	PlayOnBuildingSite([](Robot &robot) {
		_settings_game.economy.found_town = 1;
		ShowFoundTownWindow();
		robot.Click(WCL_FOUND_TOWN, 0, NEW_TOWN);
		robot.Click(Spot{32, 34}.OnScreen());
		FindWindowById(WCL_FOUND_TOWN, 0)->Close();
		Town *t = Town::Get(1);
		Waypoint *wp = Waypoint::Create(At(32, 38));
		wp->town = t;

		_game_mode = GM_EDITOR;
		// The editor acts for no company. Both globals are put back at the end of the test.
		const Owner player = std::exchange(_local_company, OWNER_NONE);
		PutOilRigNear(t);
		const uint32_t houses = t->house_count;
		ShowTownViewWindow(1);
		robot.Click(WCL_TOWN_VIEW, 1, EXPAND);
		EXPECT_GT(t->house_count, houses);
		constexpr int NO = 2;
		constexpr int YES = 3;
		for (const int answer : {NO, YES}) {
			robot.Click(WCL_TOWN_VIEW, 1, DELETE);
			robot.Click(WCL_CONFIRM_QUERY, 0, answer);
			EXPECT_EQ(Town::IsValidID(1), answer == NO);
		}
		EXPECT_EQ(FindWindowById(WCL_TOWN_VIEW, 1), nullptr);
		EXPECT_EQ(wp->town, Town::Get(0)) << "the nearest that is left";
		// Waypoints count among the stations, so a sum of 1 means that the rig and its station
		// went with the town.
		EXPECT_EQ(Industry::GetNumItems() + Station::GetNumItems(), 1u) << "but for the waypoint";
		for (TileIndex tile = 0; tile < MapSize(); tile++)
			EXPECT_FALSE(IsTileType(tile, MP_HOUSE) || IsTileType(tile, MP_ROAD));

		ShowFoundTownWindow();
		// City and layout are set first, since the random town is founded at once. It takes number
		// 1, which the deleted town left free.
		for (const int widget : {CITY, GRID_3, RANDOM_TOWN}) robot.Click(WCL_FOUND_TOWN, 0, widget);
		const Town *found = Town::GetIfValid(1);
		EXPECT_TRUE(found != nullptr && found->is_city && found->road_layout == TL_3X3_GRID) << "as the player chose";
		_local_company = player;
		_game_mode = GM_NORMAL;
	});
}

/** Only a server renames towns, so the command itself is nobody's. */
TEST(TownWindows, TellWhyATownKeepsItsName)
{
	PlayOnBuildingSite([](Robot &robot) {
		Town::Create(At(40, 40))->custom_name = "Alder";
		ShowTownViewWindow(0);
		for (const std::string name : {"Alder", "Birch"}) {
			robot.Click(WCL_TOWN_VIEW, 0, RENAME);
			// Empties the field, or the typed letters would be added to the present name.
			FindWindowById(WCL_QUERY_STRING, 0)->OnKeyPress(0, WKC_CTRL | 'U');
			robot.Type(name.c_str());
			robot.Key(WKC_RETURN);
			EXPECT_EQ(FindWindowById(WCL_ERRMSG, 0) != nullptr, name == "Alder") << name;
			DeleteWindowById(WCL_ERRMSG, 0);
		}
		EXPECT_EQ(Town::Get(0)->custom_name, "Birch");
	});
}

/** Between two frames: the player clicks what he still sees. */
TEST(TownWindows, SurviveTheEndOfTheirTown)
{
	PlayOnBuildingSite([](Robot &robot) {
		Town *t = Town::Create(At(40, 40));
		t->custom_name = "Alder";
		ShowTownDirectory();
		ShowTownViewWindow(t->index);
		ShowTownAuthorityWindow(t->index);
		robot.Click(WCL_TOWN_VIEW, t->index, RENAME);
		BringWindowToFrontById(WCL_TOWN_DIRECTORY, 0);
		// Looked up while the town still exists: Alder is row 0, before Far Away. Nothing waits
		// between Destroy and the click, so the list may still hold the town.
		const Point row = Robot::FindRow(WCL_TOWN_DIRECTORY, 0, LIST, 0);
		robot.MoveTo(row);
		t->Destroy();
		robot.Click(row);
		robot.Wait(2);
		for (const WindowClass cls : {WCL_TOWN_VIEW, WCL_TOWN_AUTHORITY, WCL_QUERY_STRING}) {
			EXPECT_EQ(FindWindowByClass(cls), nullptr) << cls;
		}
		EXPECT_EQ(FindWindowById(WCL_TOWN_DIRECTORY, 0)->vscroll.count, 1);
		robot.ClickRow(WCL_TOWN_DIRECTORY, 0, LIST, 1);
	});
}
