/** A small world for tests of companies: flat land, a date and steady prices. */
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
#include "settings/game_mode.h"
#include "settings/game_settings.h"

class CompanyWorld : public testing::Test {
protected:
	void SetUp() override
	{
		_settings_game.difficulty.construction_cost = 1;
		_settings_game.difficulty.vehicle_costs = 1;
		_game_mode = GM_NORMAL;
		StartupEconomy();
	}
};

/** Two companies, of which the first one acts. */
class CompanyAndRival : public CompanyWorld {
protected:
	void SetUp() override
	{
		CompanyWorld::SetUp();
		this->company = DoStartupNewCompany(false);
		this->other = DoStartupNewCompany(false);
		_current_company = _local_company = this->company->index;
	}

	Company *company = nullptr;
	Company *other = nullptr;
};
