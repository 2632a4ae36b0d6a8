/** Makes whole worlds, with the game's own pictures and without a screen. */
#pragma once

#include <gtest/gtest.h>

#include "base/driver.h"
#include "base/math_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_func.h"
#include "files/fileio.h"
#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "grid/map.h"
#include "grid/tile_map.h"
#include "saveload/state_hash.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "support/fresh_game.h"
#include "support/paths.h"
#include "window/window_system.h"
#include "worldgen/genworld.h"

/* The seed is fixed, so that a test doesn't meet another world on each run. Call Generate before
   CheckLand, which reads the map as it stands. */
class GeneratedWorld : public testing::Test {
protected:
	void SetUp() override
	{
		/* A fatal failure in SetUp keeps the test's body from running, so no test goes on without
		   pictures. */
		ASSERT_TRUE(PrepareToMakeWorlds());
		_settings_newgame.game_creation.generation_seed = 1;
		_game_mode = GM_NORMAL;
	}

	static void Generate(GenWorldMode mode = GW_NEWGAME, unsigned size_x = 64, unsigned size_y = 64)
	{
		GenerateWorld(mode, size_x, size_y, true);
	}

	/** Checks what holds for every world: a void border, and land without cliffs. */
	static void CheckLand()
	{
		/* On a map of 64 x 64, void lies at x or y 63, and with freeform edges also at 0. */
		const unsigned first = _settings_game.construction.freeform_edges ? 1 : 0;
		const auto is_cliff = [](TileIndex a, TileIndex b) { return Delta(TileHeight(a), TileHeight(b)) > 1; };
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			const unsigned x = TileX(tile);
			const unsigned y = TileY(tile);
			const bool border = x < first || y < first || x == MapMaxX() || y == MapMaxY();
			ASSERT_EQ(IsTileType(tile, MP_VOID), border) << x << ", " << y;
			/* The first column has no neighbour at tile - 1: that index is the end of the row
			   before. */
			ASSERT_FALSE(x > 0 && is_cliff(tile, tile - 1)) << x << ", " << y;
			ASSERT_FALSE(y > 0 && is_cliff(tile, tile - MapSizeX())) << x << ", " << y;
		}
	}
};
