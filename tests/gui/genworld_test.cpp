/**
 * The windows that make new worlds: what is chosen there is what the next game gets.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <cstring>

#include "base/log.h"
#include "base/string_func.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "command/rename.h"
#include "files/fileio.h"
#include "gfx/palette.h"
#include "gfx/screenshot.h"
#include "grid/tile_map.h"
#include "gui/every_window.h"
#include "gui/worldgen/genworld_gui.h"
#include "gui/worldgen/genworld_widgets.h"
#include "gui/worldgen/progress_gui.h"
#include "gui/worldgen/replace_scenario.h"
#include "map/clear_map.h"
#include "map/terraform.h"
#include "map/unmovable_map.h"
#include "map/worldgen_progress.h"
#include "settings/client_settings.h"
#include "settings/climate_type.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/switch_mode.h"
#include "support/robot.h"
#include "support/temp_directory.h"
#include "town/town.h"
#include "video/frame.h"
#include "video/video_driver.h"
#include "window/window.h"
#include "worldgen/genworld.h"

namespace {

// The first two belong to the window that asks for a text, the last two to the one that asks yes
// or no, so 2 means another button in each.
constexpr int QUERY_DEFAULT = 2; ///< buttons of questions
constexpr int QUERY_OK = 4;
constexpr int QUERY_NO = 2;
constexpr int QUERY_YES = 3;

void ClickIn(Robot &robot, int widget, int window = GLWM_GENERATE)
{
	robot.Click(WCL_GENERATE_LANDSCAPE, window, widget);
}

/** Answers a question with a text in place of the one that it shows. */
void Answer(Robot &robot, const char *text)
{
	// Ctrl+U empties the field first, or the new text would be added to the old.
	robot.Key(WKC_CTRL | 'U');
	robot.Type(text);
	robot.Click(WCL_QUERY_STRING, 0, QUERY_OK);
}

/** Chooses from a list, whose rows are as high as their letters. */
void Choose(Robot &robot, int widget, int row)
{
	ClickIn(robot, widget);
	const Window *list = FindWindowById(WCL_DROPDOWN_MENU, 0);
	ASSERT_NE(list, nullptr);
	// Rows are 10 pixels high, and 7 down from the top lies in row 0; row 4 is clicked 47 down.
	robot.Click({list->left + 10, list->top + 7 + 10 * row});
	robot.Wait(5);
}

/** The heightmap shows nothing but sea. */
FileToLoad MakeHeightmap(const TempDirectory &folder, unsigned width, unsigned height)
{
	const auto plain = [](void *pixels, unsigned, unsigned pitch, unsigned rows) {
		constexpr int DARK_GREY = 4; // high enough for towns
		std::memset(pixels, DARK_GREY, pitch * rows);
	};
	FileToLoad heightmap{folder.path + "plain.png", "Hills and valleys around the old town", SL_PNG};
	EXPECT_TRUE(MakePNGImage(heightmap.name, {plain, width, height, 8, _cur_palette}));
	return heightmap;
}

/** With a picture that is twice as wide as high. */
void OpenHeightmapWindow()
{
	const TempDirectory folder;
	ShowHeightmapLoad(MakeHeightmap(folder, 256, 128));
}

} // namespace

TRY_WINDOWS(NewWorlds, {"WorldGeneration", ShowGenerateLandscape, WCL_GENERATE_LANDSCAPE, GLWM_GENERATE},
	{"HeightmapWorld", OpenHeightmapWindow, WCL_GENERATE_LANDSCAPE, GLWM_HEIGHTMAP},
	{"NewScenario", ShowCreateScenario, WCL_GENERATE_LANDSCAPE, GLWM_SCENARIO},
	{"WorldGenerationProgress", ShowGenerateWorldProgress, WCL_GENERATE_PROGRESS});

TEST(NewWorlds, AreLikeWhatThePlayerChose)
{
	Robot::Play(
		[](Robot &robot) {
			// In the menu the choices go to _settings_newgame. They are compared with
			// _settings_game only after the world has been made from them.
			GameCreationSettings &creation = _settings_newgame.game_creation;
			ShowGenerateLandscape();
			robot.Wait();
			const Window *w = FindWindowById(WCL_GENERATE_LANDSCAPE, GLWM_GENERATE);

			Choose(robot, GLW_MAPSIZE_X, 0);
			Choose(robot, GLW_MAPSIZE_Y, 1);
			// Sizes are kept as powers of two: row 0 gives 6, which is 64 tiles, and row 1 gives
			// 7, which is 128.
			EXPECT_EQ(creation.map_x, 6);
			EXPECT_EQ(creation.map_y, 7);

			EXPECT_TRUE(w->IsWidgetDisabled(GLW_SNOW));
			ClickIn(robot, GLW_ARCTIC);
			EXPECT_FALSE(w->IsWidgetDisabled(GLW_SNOW));
			ClickIn(robot, GLW_SNOW_UP);
			EXPECT_EQ(creation.snow_line_height, 7);
			ClickIn(robot, GLW_SNOW);
			Answer(robot, "99");
			// 99 is cut to the highest snow line, 13, where the button for one step more is
			// disabled.
			EXPECT_EQ(creation.snow_line_height, 13);
			robot.Wait();
			EXPECT_TRUE(w->IsWidgetDisabled(GLW_SNOW_UP));
			ClickIn(robot, GLW_SNOW);
			robot.Click(WCL_QUERY_STRING, 0, QUERY_DEFAULT);
			EXPECT_EQ(creation.snow_line_height, GameCreationSettings().snow_line_height);

			ClickIn(robot, GLW_YEAR);
			Answer(robot, "9999999");
			EXPECT_EQ(creation.starting_year, 5'000'000);
			ClickIn(robot, GLW_YEAR);
			robot.Click(WCL_QUERY_STRING, 0, QUERY_DEFAULT);
			EXPECT_EQ(creation.starting_year, 1950);

			Choose(robot, GLW_TOWNS, 4);
			EXPECT_EQ(_settings_newgame.difficulty.number_towns, 4);
			// Row 4 asks for a number at once, so there is nothing to click before the answer.
			Answer(robot, "3");
			EXPECT_EQ(creation.custom_town_number, 3);

			Choose(robot, GLW_LAND_GENERATOR, LG_ORIGINAL);
			EXPECT_TRUE(w->IsWidgetDisabled(GLW_SMOOTHNESS));
			EXPECT_TRUE(w->IsWidgetDisabled(GLW_BORDERS));
			Choose(robot, GLW_LAND_GENERATOR, LG_PERLIN);
			// Each edge has one of the four low bits. From 15, all four, the north-east button
			// clears bit 0 and leaves 14. The button for all edges then goes to 16, which has none
			// of these bits, and from there to 0.
			creation.water_borders = 15;
			ClickIn(robot, GLW_BORDER_NE);
			EXPECT_EQ(creation.water_borders, 14);
			ClickIn(robot, GLW_BORDERS);
			EXPECT_EQ(creation.water_borders, 16);
			ClickIn(robot, GLW_BORDERS);
			EXPECT_EQ(creation.water_borders, 0);

			ClickIn(robot, GLW_SEED);
			robot.Key(WKC_CTRL | 'U');
			EXPECT_EQ(creation.generation_seed, 0u);
			robot.Type("4294967295");
			// The highest number of 32 bits becomes one less than GENERATE_NEW_SEED, so that a
			// typed seed can't be taken for the wish for a new one.
			EXPECT_EQ(creation.generation_seed, GENERATE_NEW_SEED - 1);

			ClickIn(robot, GLW_GENERATE);
			robot.Wait(3);
			EXPECT_EQ(_game_mode, GM_NORMAL);
			EXPECT_EQ(MapSizeX(), 64u);
			EXPECT_EQ(MapSizeY(), 128u);
			EXPECT_EQ(_settings_game.game_creation.landscape, 1);
			EXPECT_EQ(_settings_game.game_creation.generation_seed, GENERATE_NEW_SEED - 1);
			EXPECT_EQ(FindWindowByClass(WCL_GENERATE_LANDSCAPE), nullptr);
		},
		{});
}

/** The picture is turned before it is compared with the map. */
TEST(NewWorlds, WarnOfPicturesOfAnotherSize)
{
	// The picture is measured in pixels, the map in powers of two. 64 by 64 pixels may fill 128 by
	// 128 tiles (7, 7), but 256 tiles along x (8) are four times the picture and bring the
	// warning. With rotation 1, a picture of 256 by 64 counts as 64 by 256, which fits 6, 8 and
	// not 8, 6.
	const struct {
		unsigned width;
		unsigned height;
		uint8_t rotation;
		uint8_t map_x;
		uint8_t map_y;
		bool warns;
	} cases[] = {
		{64, 64, 0, 7, 7, false},
		{64, 64, 0, 8, 7, true},
		{256, 64, 0, 8, 6, false},
		{256, 64, 1, 8, 6, true},
		{256, 64, 1, 6, 8, false},
		{256, 64, 0, 6, 6, true},
	};
	for (const auto &c : cases) {
		Robot::Play(
			[&c](Robot &robot) {
				const TempDirectory folder;
				GameCreationSettings &creation = _settings_newgame.game_creation;
				creation.heightmap_rotation = c.rotation;
				creation.map_x = c.map_x;
				creation.map_y = c.map_y;
				// The climate differs from that of the old world, so the last check can tell
				// whether the old world was replaced.
				creation.landscape = CLIMATE_ARCTIC;

				ShowHeightmapLoad(MakeHeightmap(folder, c.width, c.height));
				ClickIn(robot, GLW_GENERATE, GLWM_HEIGHTMAP);
				robot.Wait(3);
				EXPECT_EQ(FindWindowById(WCL_CONFIRM_QUERY, 0) != nullptr, c.warns);
				EXPECT_EQ(_game_mode, c.warns ? GM_MENU : GM_NORMAL);
				if (!c.warns) return;
				robot.Click(WCL_CONFIRM_QUERY, 0, QUERY_NO);
				EXPECT_NE(FindWindowByClass(WCL_GENERATE_LANDSCAPE), nullptr) << "the player may change something";
				EXPECT_EQ(_settings_game.game_creation.landscape, CLIMATE_TEMPERATE) << "the old world is still there";
			},
			{});
	}
}

TEST(NewWorlds, BeginAsFlatLandInTheEditor)
{
	Robot::Play(
		[](Robot &robot) {
			_settings_newgame.game_creation.map_x = _settings_newgame.game_creation.map_y = 6;
			StartScenarioEditor();
			robot.Wait(3);
			ASSERT_EQ(_game_mode, GM_EDITOR);

			ShowCreateScenario();
			ClickIn(robot, CSW_HEIGHT, GLWM_SCENARIO);
			Answer(robot, "5");
			// One step down from 5 makes 4, the height that the middle of the map of 64 by 64 must
			// have.
			ClickIn(robot, CSW_HEIGHT_DOWN, GLWM_SCENARIO);
			ClickIn(robot, CSW_FLAT, GLWM_SCENARIO);
			robot.Wait(3);
			EXPECT_EQ(_game_mode, GM_EDITOR);
			EXPECT_EQ(TileHeight(TileXY(32, 32)), 4u);

			_settings_newgame.game_creation.generation_seed = 77;
			ShowCreateScenario();
			// This button leads to the window for new games, where the choice of towns is disabled
			// while in the editor.
			ClickIn(robot, CSW_RANDOM, GLWM_SCENARIO);
			robot.Wait();
			EXPECT_TRUE(FindWindowById(WCL_GENERATE_LANDSCAPE, GLWM_GENERATE)->IsWidgetDisabled(GLW_TOWNS));
			Choose(robot, GLW_TERRAIN, 3);
			EXPECT_EQ(_settings_newgame.difficulty.terrain_type, 3);
			ClickIn(robot, GLW_GENERATE);
			robot.Wait(3);
			EXPECT_EQ(_game_mode, GM_EDITOR);
			EXPECT_EQ(_settings_game.game_creation.generation_seed, 77u) << "the editor keeps its seed";
		},
		{});
}

/** Land that was just made may be made again until it pleases. */
TEST(NewWorlds, AskBeforeTheyReplaceAChangedScenario)
{
	Robot::Play(
		[](Robot &robot) {
			_settings_newgame.game_creation.map_x = _settings_newgame.game_creation.map_y = 6;
			const TileIndex site = TileXY(30, 30);
			// Each of these changes must bring the question by itself. Some go through commands,
			// the others write to the map or the town directly.
			void (*changes[])(TileIndex) = {
				[](TileIndex tile) {
					DoCommandP(tile, CornersToMove{SLOPE_N, true}, CMD_TERRAFORM_LAND);
				},
				[](TileIndex tile) { MakeClear(tile, CLEAR_ROCKS, 3); },
				[](TileIndex tile) { MakeUnmovable(tile, UNMOVABLE_LIGHTHOUSE, OWNER_NONE); },
				[](TileIndex tile) { SetTropicZone(tile, TROPICZONE_DESERT); },
				[](TileIndex tile) { DoCommandP(tile, NewName{.name = "Here"}, CMD_PLACE_SIGN); },
				[](TileIndex tile) { Town::Create(tile)->custom_name = "Newton"; },
			};
			StartScenarioEditor();
			robot.Wait(3);
			int number = 0;
			for (const auto change : changes) {
				number++;
				robot.Wait(300); // grass and trees grow
				// Land that nobody has changed since it was made is replaced without a question,
				// even after it has grown for 300 ticks. Then the change is made on fresh land,
				// and the same click must bring the question.
				ShowCreateScenario();
				ClickIn(robot, CSW_FLAT, GLWM_SCENARIO);
				robot.Wait(3);
				ASSERT_EQ(FindWindowById(WCL_CONFIRM_QUERY, 0), nullptr);

				change(site);
				ShowCreateScenario();
				ClickIn(robot, CSW_FLAT, GLWM_SCENARIO);
				ASSERT_NE(FindWindowById(WCL_CONFIRM_QUERY, 0), nullptr) << number;
				robot.Key(WKC_RETURN);
				robot.Wait(3);
				EXPECT_EQ(FindWindowByClass(WCL_GENERATE_LANDSCAPE), nullptr);
			}

			// A save that fails must leave the scenario marked as unsaved, or it could be lost
			// without a question.
			RequestSwitch({.mode = SWITCH_SAVE_GAME, .file = {.name = "/no folder/robot.scn"}});
			robot.Wait(2);
			EXPECT_TRUE(IsScenarioUnsaved()) << "it is still on its way to a file that can't be written";
		},
		{});
}

/** What the small display shows. */
std::vector<uint8_t> ReadDisplay()
{
	const SDL_Surface *display = SDL_GetVideoSurface();
	const uint8_t *pixels = static_cast<const uint8_t *>(display->pixels);
	// The bytes are copied, since the surface is drawn on later; pitch is in bytes, so this holds
	// at any colour depth.
	return {pixels, pixels + display->pitch * display->h};
}

/** Nothing else is drawn meanwhile, and a large world takes long. */
TEST(NewWorlds, ShowThePointerThatWaits)
{
	Robot::Play([](Robot &) {
		// A function without captures can reach only what is static, and the callback is one.
		static std::vector<uint8_t> meanwhile;
		VideoDriver::Current()->ShowScreen();
		const std::vector<uint8_t> before = ReadDisplay();
		GenerateWorldSetCallback([] { meanwhile = ReadDisplay(); });
		GenerateWorld(GW_NEWGAME, 64, 64, true);
		EXPECT_TRUE(meanwhile != before);
	});
}

TEST(NewWorlds, CanBeGivenUpOnTheWay)
{
	Robot::Play([](Robot &robot) {
		static Robot *player = &robot;
		GenerateWorldSetCallback([] {
			// Giving up takes two clicks while the world is being made: one to abort and one to
			// confirm. After that GenerateWorld has to come back with the menu in place.
			ShowGenerateWorldProgress(); // as when it takes longer
			player->Click(WCL_GENERATE_PROGRESS, 0, GPW_ABORT);
			player->Click(WCL_CONFIRM_QUERY, 0, QUERY_YES);
		});
		GenerateWorld(GW_NEWGAME, 64, 64, true);
		EXPECT_EQ(_game_mode, GM_MENU);
	});
}

/** What the player left before may be all that he has. */
TEST(NewWorlds, AreNotSavedHalfMadeWhenThePlayerLeaves)
{
	Robot::Play([](Robot &) {
		// A running game with this setting on is what gets saved when the player leaves, so
		// without these two lines the missing file would prove nothing.
		_game_mode = GM_NORMAL;
		_settings_client.gui.autosave_on_exit = true;
		GenerateWorldSetCallback(HandleExitGameRequest);
		GenerateWorld(GW_NEWGAME, 64, 64, true);
		EXPECT_TRUE(_exit_game);
		EXPECT_FALSE(FileExists(_personal_dir + "save/autosave/exit.sav"));
	});
}

/** Servers tell in their log how far a new world is, without telling every unit. */
TEST(NewWorlds, AreCountedInTheLogOfServers)
{
	// These are shared by all tests, so they are put back before the comparison.
	_network_dedicated = true;
	_debug_net_level = 1;
	testing::internal::CaptureStderr();

	PrepareGenerateWorldProgress();
	IncreaseGeneratingWorldProgress(GEN_TOWNS); // nobody has said yet how much there is
	SetGeneratingWorldProgress(GEN_TILE_LOOP, 1280);
	for (int i = 0; i < 1280; i++) IncreaseGeneratingWorldProgress(GEN_TILE_LOOP);
	SetGeneratingWorldProgress(GEN_START, 1);
	IncreaseGeneratingWorldProgress(GEN_START);
	PrepareGenerateWorldProgress();
	SetGeneratingWorldProgress(GEN_LANDSCAPE, 1);

	const std::string log = testing::internal::GetCapturedStderr();
	_debug_net_level = 0;
	_network_dedicated = false;
	std::string expected;
	// 1280 steps and the other calls give five lines in all. The fall from 95 to 5 comes from the
	// second PrepareGenerateWorldProgress, which starts the count anew.
	for (const int percent : {20, 85, 90, 95, 5}) {
		expected += str_fmt("dbg: [net] Map generation percentage complete: %d\n", percent);
	}
	EXPECT_EQ(log, expected);
}
