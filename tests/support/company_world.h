/** A small world for tests of companies: flat land, a date, steady prices; everything is gone after the test. */
#pragma once

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "base/random_func.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/map.h"
#include "settings/game_mode.h"
#include "settings/settings_type.h"

class CompanyWorld : public testing::Test {
protected:
	void SetUp() override
	{
		AllocateMap(64, 64);
		SetRandomSeed(1);
		SetDate(ConvertYMDToDate(1950, 0, 1));
		_settings_game = {};
		_settings_game.difficulty.construction_cost = 1;
		_settings_game.difficulty.vehicle_costs = 1;
		_game_mode = GM_NORMAL;
		InitializeCompanies();
		InitializeEconomy();
		StartupEconomy();
		_current_company = _local_company = COMPANY_SPECTATOR;
	}

	void TearDown() override
	{
		InitializeCompanies();
		_settings_game = {};
		_game_mode = GM_MENU;
		_current_company = _local_company = COMPANY_SPECTATOR;
	}
};
