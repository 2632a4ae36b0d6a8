/**
 * The four computer players of `tests/rivals/`, installed for a test:
 *
 *     const InstalledRivals rivals;
 *     InstalledRivals::Found();
 */
#pragma once

#include <filesystem>
#include <iterator>
#include <span>

#include "ai/ai_config.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "settings/game_settings.h"
#include "support/installed_scripts.h"
#include "support/paths.h"

class InstalledRivals : public InstalledScripts {
public:
	static constexpr const char *PLAYERS[] = {"Buses", "CoalTrains", "Ships", "Aircraft"};

	InstalledRivals()
	{
		std::filesystem::copy(
			std::string(SOURCE_DIR) + "/tests/rivals", this->path + "ai", std::filesystem::copy_options::recursive);
		AI::Rescan();
	}

	/** Each of the first `count` gets a company in the running game, and thinks as fast as the game allows. */
	static void Found(size_t count = std::size(PLAYERS))
	{
		_settings_game.difficulty.competitor_speed = 4;
		for (const char *player : std::span(PLAYERS).first(count)) {
			int free = COMPANY_FIRST;
			while (Company::IsValidID(free)) free++;
			const auto company = static_cast<CompanyID>(free);
			AIConfig::GetConfig(company, SETTING_SOURCE_GAME).ChangeAI(player);
			DoStartupNewCompany(true, company);
		}
	}
};
