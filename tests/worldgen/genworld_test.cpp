/**
 * Whole worlds: every way of making them, what holds for all of them, and that a seed always makes the same one.
 */
#include "settings/game_settings.h"
#include "support/generated_world.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <stdexcept>

#include "catalogue/sprites.h"
#include "gfx/spritecache.h"
#include "map/clear_map.h"
#include "map/water_map.h"
#include "saveload/state_hash.h"
#include "settings/climate_type.h"
#include "support/run_program.h"
#include "video/frame.h"

// Makes three worlds for each case, from the seeds 1, 2 and 1 again. The third must match the
// first although another world was made in between, so nothing that one generation leaves behind
// may reach the next.
TEST_F(GeneratedWorld, IsTheSameForTheSameSeed)
{
	const struct {
		Climate climate;
		LandGenerator generator;
		unsigned size_x;
		unsigned size_y;
		bool freeform_edges;
		uint8_t roughness;
		uint8_t variety;
		uint8_t terrain;
		uint8_t sea;
		uint8_t water_borders;
	} cases[] = {
		{CLIMATE_TEMPERATE, LG_PERLIN, 64, 64, true, 1, 0, 1, 0, 15},
		{CLIMATE_ARCTIC, LG_PERLIN, 64, 256, false, 0, 1, 3, 1, 15},
		{CLIMATE_TROPIC, LG_PERLIN, 128, 64, true, 2, 5, 0, 2, 16},
		{CLIMATE_TOYLAND, LG_PERLIN, 64, 64, true, 3, 3, 2, 3, 0},
		{CLIMATE_TEMPERATE, LG_ORIGINAL, 64, 64, true, 0, 0, 3, 0, 0},
		{CLIMATE_ARCTIC, LG_ORIGINAL, 128, 128, false, 0, 0, 0, 0, 0},
		{CLIMATE_TROPIC, LG_ORIGINAL, 256, 64, true, 0, 0, 0, 0, 0},
		{CLIMATE_TOYLAND, LG_ORIGINAL, 64, 128, false, 0, 0, 1, 3, 0},
	};
	for (const auto &c : cases) {
		SCOPED_TRACE(testing::Message() << "climate " << int{c.climate} << ", generator " << int{c.generator});
		GameCreationSettings &creation = _settings_newgame.game_creation;
		creation.landscape = c.climate;
		creation.land_generator = c.generator;
		creation.tgen_smoothness = c.roughness;
		creation.variety = c.variety;
		creation.water_borders = c.water_borders;
		_settings_newgame.construction.freeform_edges = c.freeform_edges;
		_settings_newgame.difficulty.terrain_type = c.terrain;
		_settings_newgame.difficulty.quantity_sea_lakes = c.sea;

		// Takes only the seed, because the loop has put the rest into the settings that `creation`
		// refers to.
		const auto generate = [&](uint32_t seed) {
			creation.generation_seed = seed;
			Generate(GW_NEWGAME, c.size_x, c.size_y);
			CheckLand();
			return StateHash();
		};
		const uint64_t first = generate(1);
		// Without this, a generator that ignored its seed would pass the comparison below.
		EXPECT_NE(generate(2), first);
		EXPECT_EQ(generate(1), first);
	}
}

TEST_F(GeneratedWorld, OfAMillionTilesIsMadeInFiveSeconds)
{
#if !defined(NDEBUG) || defined(__SANITIZE_ADDRESS__)
	GTEST_SKIP() << "only the finished program is fast";
#endif
	if (std::string(PROGRAM).ends_with(".sh")) GTEST_SKIP() << "an emulator is slow";

	/* The best of three runs, and of the processor's time, because the machine may have other work. */
	double best = 1000;
	// A run below the limit ends the loop, and a slow one gets at most two more chances: times of
	// 6.2 and 4.8 give 4.8 without a third run. `best` starts far above 5 so that the first run
	// takes place.
	for (int run = 0; run < 3 && best >= 5; run++) {
		const std::clock_t start = std::clock();
		Generate(GW_NEWGAME, 1024, 1024);
		best = std::min(best, static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
	}
	EXPECT_LT(best, 5);
	CheckLand();
}

/** What is built for another machine makes the release build's worlds. */
TEST(GeneratedWorlds, AreTheSameOnEveryMachine)
{
	if (std::string(PROGRAM) == RELEASE_PROGRAM) GTEST_SKIP() << "this is the release build";
	for (const char *climate : {"temperate", "arctic", "tropic", "toyland"}) {
		for (int generator : {LG_ORIGINAL, LG_PERLIN}) {
			const std::string config = std::string(getenv("HOME")) + "/world.cfg";
			// The stream is a temporary that closes at the end of this statement, so the whole
			// file is written before a program reads it. Each pass replaces the file.
			std::ofstream(config) << "[game_creation]\nmap_x = 6\nmap_y = 7\nvariety = 3\nlandscape = " << climate
								  << "\nland_generator = " << generator << '\n';
			const std::string options = HEADLESS + ("-c " + config) + " -v null:ticks=1 -g -G 5";
			const std::string here = RunProgram(options, PROGRAM).output;
			// Two programs that fail alike would also print the same text, so the output must
			// first prove to be a state.
			EXPECT_TRUE(here.starts_with("Game state: ")) << here;
			EXPECT_EQ(here, RunProgram(options, RELEASE_PROGRAM).output) << climate << ", generator " << generator;
		}
	}
}

TEST_F(GeneratedWorld, HasDesertsAndRainForestsInTheTropics)
{
	_settings_newgame.game_creation.landscape = CLIMATE_TROPIC;
	for (LandGenerator generator : {LG_ORIGINAL, LG_PERLIN}) {
		_settings_newgame.game_creation.land_generator = generator;
		Generate(GW_NEWGAME, 256, 256);
		unsigned tiles[3] = {};
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			if (IsTileType(tile, MP_VOID) || IsTileType(tile, MP_WATER)) continue;
			tiles[GetTropicZone(tile)]++;
			if (GetTropicZone(tile) != TROPICZONE_DESERT) continue;
			ASSERT_LT(TileHeight(tile), 4u) << tile;
			ASSERT_GT(GetClosestWaterDistance(tile, true), 5u) << tile;
		}
		// The share is taken of the whole map, water included: 65536 / 20 is 3276, so each zone
		// needs at least 3277 land tiles.
		for (unsigned count : tiles) EXPECT_GT(count, MapSize() / 20) << int{generator};
	}
}

TEST_F(GeneratedWorld, IsFlatInANewScenario)
{
	_game_mode = GM_EDITOR;
	_settings_newgame.game_creation.se_flat_world_height = 3;
	for (bool freeform_edges : {true, false}) {
		_settings_newgame.construction.freeform_edges = freeform_edges;
		Generate(GW_EMPTY);
		CheckLand();
		EXPECT_EQ(TileHeight(TileXY(32, 32)), 3u);
		// With freeform edges the land keeps its height of 3 up to x = 1. Otherwise sea lies along
		// x = 0 and the ground next to it is at 0.
		EXPECT_EQ(TileHeight(TileXY(1, 32)), freeform_edges ? 3u : 0u);
		EXPECT_EQ(IsWaterTile(TileXY(0, 32)), !freeform_edges);
	}
}

TEST_F(GeneratedWorld, CanBeGivenUp)
{
	// Static, because a lambda that captures a local variable can't become the plain function
	// pointer that `generate` takes.
	static bool freed;
	const auto generate = [](GWDoneProc *done) {
		freed = false;
		GenerateWorldSetCallback(done);
		Generate();
	};

	const auto give_up = [] {
		GenerateWorldSetAbortCallback([] { freed = true; });
		HandleGeneratingWorldAbortion();
	};
	generate(give_up);
	EXPECT_TRUE(freed);
	EXPECT_EQ(_game_mode, GM_MENU) << "the title screen follows";
	EXPECT_FALSE(IsGeneratingWorld());

	// The exception must reach the caller, but only after the abort callback has run and both
	// flags are cleared.
	const auto fail = [] {
		GenerateWorldSetAbortCallback([] { freed = true; });
		throw std::runtime_error("no memory");
	};
	EXPECT_THROW(generate(fail), std::runtime_error);
	EXPECT_TRUE(freed);
	EXPECT_FALSE(IsGeneratingWorld() || _generating_world);

	Generate();
	EXPECT_EQ(MapSize(), 64u * 64u) << "the next one can be made";
}

TEST_F(GeneratedWorld, GrowsFromHillsThatEndAtTheirRim)
{
	constexpr SpriteID SHAPES = 37;
	GfxLoadSprites();
	for (SpriteID shape = SPR_LAND_SHAPES; shape < SPR_LAND_SHAPES + SHAPES; shape++) {
		const Sprite *hill = GetSprite(shape, ST_MAP_GENERATOR);
		// Points outside the shape count as level ground at 0. The return type is written out
		// because the two returns have different types.
		const auto height = [hill](int x, int y) -> int {
			if (x < 0 || y < 0 || x >= hill->width || y >= hill->height) return 0;
			return static_cast<const uint8_t *>(hill->Data())[y * hill->width + x];
		};
		int highest = 0;
		// Both loops go one step past the last row and column, and look back one step from the
		// first, so all four rims are compared with the ground around. In a shape 10 wide, x = 10
		// compares column 9 with the outside, so that column may be 1 at most.
		for (int y = 0; y <= hill->height; y++) {
			for (int x = 0; x <= hill->width; x++) {
				ASSERT_LE(std::abs(height(x, y) - height(x - 1, y)), 1) << shape << ": " << x << ", " << y;
				ASSERT_LE(std::abs(height(x, y) - height(x, y - 1)), 1) << shape << ": " << x << ", " << y;
				highest = std::max(highest, height(x, y));
			}
		}
		// An empty shape would pass the checks of the slopes.
		EXPECT_GT(highest, 0) << shape;
	}
}
