/**
 * The window that plants trees, and the landscaping window of the scenario editor.
 */
#include <gtest/gtest.h>

#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "grid/tile_map.h"
#include "grid/tilearea_type.h"
#include "gui/construction/road_gui.h"
#include "gui/construction/terraform_gui.h"
#include "gui/construction/tree_gui.h"
#include "gui/every_window.h"
#include "gui/gestures.h"
#include "map/clear_map.h"
#include "map/unmovable_map.h"
#include "settings/climate_type.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/base_station.h"
#include "support/sound_world.h"
#include "window/window.h"

namespace {

constexpr int MIXED_TREES = 12;
constexpr int BUY_LAND = 4;

// Numbers of the widgets, counted on from DEMOLISH = 1 to RESET = 11. They have to follow the
// order of the buttons in the window.
enum EditorButton {
	DEMOLISH = 1,
	LOWER,
	RAISE,
	LEVEL,
	ROCKS,
	LIGHTHOUSE,
	TRANSMITTER,
	LARGER,
	SMALLER,
	NEW_SCENARIO,
	RESET,
};

// The function to open is a template argument, so each instance is a plain function without
// parameters and can stand in the table of windows.
template <void (*OPEN)()>
void OpenInEditor()
{
	_game_mode = GM_EDITOR;
	OPEN();
}

template <Climate CLIMATE>
void OpenTrees()
{
	// The climate is set before the window opens, because it decides which trees are on offer.
	_settings_game.game_creation.landscape = CLIMATE;
	ShowBuildTreesToolbar();
}

// A command to plant carries the end of the drag as its tile and the start as its last parameter:
// for the wood these are (33, 36) and (30, 34). The parameter between them is the kind of tree,
// with 255 for a mixture.
constexpr Gesture _gestures[] = {
	{"an oak", ShowBuildTreesToolbar, WCL_BUILD_TREES, 0, 3, {32, 32}, {32, 32}, PLAIN,
		{{{CMD_PLANT_TREE, At(32, 32), 3, At(32, 32)}}}},
	{"a mixed wood", ShowBuildTreesToolbar, WCL_BUILD_TREES, 0, MIXED_TREES, {30, 34}, {33, 36}, PLAIN,
		{{{CMD_PLANT_TREE, At(33, 36), 255, At(30, 34)}}}},
	{"land of one's own", [] { ShowTerraformToolbar(); }, WCL_SCEN_LAND_GEN, 0, BUY_LAND, {34, 34}, {34, 34}, PLAIN,
		{{{CMD_PURCHASE_LAND_AREA, At(34, 34), 0, 0}}}},
};

} // namespace

TRY_WINDOWS(Landscape, {"Trees", OpenTrees<CLIMATE_TEMPERATE>, WCL_BUILD_TREES},
	{"TreesOfTheTropics", OpenTrees<CLIMATE_TROPIC>, WCL_BUILD_TREES},
	{"TreesOfTheArctic", OpenTrees<CLIMATE_ARCTIC>, WCL_BUILD_TREES},
	{"TreesOfTheEditor", OpenInEditor<ShowBuildTreesToolbar>, WCL_BUILD_TREES},
	{"EditorLandscaping", OpenInEditor<ShowEditorTerraformToolbar>, WCL_SCEN_LAND_GEN});

TEST(LandscapeTools, ChangeWhatThePlayerDraws)
{
	TryGestures(_gestures, [] { ShowBuildRoadToolbar(ROADTYPE_ROAD); });
}

TEST(EditorLandscaping, ShapesTheLand)
{
	PlayOnBuildingSite([](Robot &robot) {
		OpenInEditor<ShowEditorTerraformToolbar>();
		const auto click = [&](int button) { robot.Click(WCL_SCEN_LAND_GEN, 0, button); };
		const auto count_at = [](unsigned height) {
			int corners = 0;
			// The height of a tile is that of one of its corners, so counting tiles counts
			// corners. The area reaches well beyond the land that is shaped below, and a stray
			// change would be found too.
			for (const TileIndex tile : TileArea(At(20, 20), At(44, 44))) corners += TileHeight(tile) == height;
			return corners;
		};
		const unsigned ground = TileHeight(At(32, 32));
		// The last two numbers place the pointer within the tile, close to the corner that the
		// tools shall take hold of.
		const Spot corner{32, 32, 2, 2};

		// Two steps up from a single corner give a square of 3 * 3, hence the nine corners that
		// one click raises.
		click(LARGER);
		click(LARGER);
		click(RAISE);
		robot.Click(corner.OnScreen());
		EXPECT_EQ(count_at(ground + 1), 9);
		robot.Click(corner.OnScreen());
		EXPECT_EQ(count_at(ground + 2), 9);
		// Back to a single corner: lowering it leaves 8 of the 9 at the upper height.
		click(SMALLER);
		click(SMALLER);
		click(LOWER);
		robot.Click(corner.OnScreen());
		EXPECT_EQ(count_at(ground + 2), 8);

		click(ROCKS);
		robot.Drag(Spot{28, 36}.OnScreen(), Spot{29, 37}.OnScreen());
		// The tile looked at is the far end of the drag, which shows that the tool fills an area
		// and not just its first tile.
		EXPECT_TRUE(IsTileType(At(29, 37), MP_CLEAR) && GetClearGround(At(29, 37)) == CLEAR_ROCKS);
		click(LIGHTHOUSE);
		robot.Click(Spot{36, 38}.OnScreen());
		EXPECT_TRUE(IsUnmovableTile(At(36, 38), UNMOVABLE_LIGHTHOUSE));
		click(TRANSMITTER);
		robot.Click(Spot{36, 39}.OnScreen());
		EXPECT_TRUE(IsUnmovableTile(At(36, 39), UNMOVABLE_TRANSMITTER));
		// The transmitter is still the tool in hand, so this click does try to build one, and the
		// uneven ground has to refuse it.
		robot.Click(Spot{32, 31}.OnScreen());
		EXPECT_FALSE(IsTileType(At(32, 31), MP_UNMOVABLE)) << "on a slope";
		Robot::KeepPicture("shaped land");
	});
}

TEST(EditorLandscaping, RemovesCompaniesWithAllTheyHave)
{
	PlayOnBuildingSite([](Robot &robot) {
		ShowBuildRoadToolbar(ROADTYPE_ROAD);
		constexpr int ROAD_NUMBER = 1, BUS_STOP = 5;
		robot.Click(WCL_BUILD_TOOLBAR, ROAD_NUMBER, BUS_STOP);
		robot.Click(Spot{32, 35}.OnScreen());
		// Without a station the checks at the end would hold even if nothing were removed.
		ASSERT_TRUE(IsTileType(At(32, 35), MP_STATION));

		// The stop has to be built while the player still has his company; only then does he step
		// out of it, as in the editor.
		SetLocalCompany(OWNER_NONE);
		OpenInEditor<ShowEditorTerraformToolbar>();
		constexpr int NO = 2, YES = 3;
		robot.Click(WCL_SCEN_LAND_GEN, 0, RESET);
		// First the refusal: the company must outlive the question. The same button then asks
		// again, and YES takes the company, its station and the tile of the stop.
		robot.Click(WCL_CONFIRM_QUERY, 0, NO);
		EXPECT_EQ(Company::GetNumItems(), 1u);
		robot.Click(WCL_SCEN_LAND_GEN, 0, RESET);
		robot.Click(WCL_CONFIRM_QUERY, 0, YES);
		EXPECT_EQ(Company::GetNumItems(), 0u);
		EXPECT_EQ(BaseStation::GetNumItems(), 0u);
		EXPECT_FALSE(IsTileType(At(32, 35), MP_STATION));
	});
}
