/** A whole game without a screen: land with towns, industries and trees, companies, and time that passes. */
#pragma once

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "base/random_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/map.h"
#include "grid/tile_map.h"
#include "industry/industry_func.h"
#include "map/tree.h"
#include "map/unmovable.h"
#include "network/tick.h"
#include "newgrf/loader.h"
#include "settings/game_mode.h"
#include "town/town_func.h"
#include "vehicle/engine.h"

/* SetUp fills the map that it finds before each test and allocates none itself. _generating_world
   is on only while the world is being made. */
class LivingWorld : public testing::Test {
protected:
	void SetUp() override
	{
		_game_mode = GM_NORMAL;
		_current_company = OWNER_NONE;
		StartupEconomy();

		_generating_world = true;
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			/* Tiles with x or y of 0 become void first, so that the next line leaves their height
			   alone. */
			if (TileX(tile) == 0 || TileY(tile) == 0) MakeVoid(tile);
			if (!IsTileType(tile, MP_VOID)) SetTileHeight(tile, 1);
		}
		/* Without a town this leaves SetUp at once, and the body of the test is not run. */
		ASSERT_TRUE(GenerateTowns(TL_ORIGINAL));
		GenerateIndustries();
		GenerateUnmovables();
		GenerateTrees();
		StartupCompanies();
		SetupEngines();
		FinaliseRefitMasks();
		StartupEngines();
		_generating_world = false;
	}
};
