/**
 * Computer players in the configuration file and in savegames.
 */
#include <array>
#include <vector>

#include "ai/ai.h"
#include "ai/ai_config.h"
#include "ai/ai_instance.h"
#include "ai/ai_scanner.h"
#include "base/log.h"
#include "catalogue/texts/ai.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "files/ini.h"
#include "saveload/chunks.h"
#include "settings/changed.h"
#include "settings/groups.h"
#include "window/error.h"
#include "worldgen/reset.h"

/* ---- The configuration file: who plays the next game ---- */

static constexpr const char *GROUP = "ai_players";
static constexpr const char *NOBODY = "none";

/** The n-th line is about the n-th company. */
void LoadAIPlayers(IniFile &ini)
{
	// Everyone is cleared first, so companies for which the group has no line end up without a
	// script.
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		AIConfig::GetConfig(company, SETTING_SOURCE_NEWGAME).ChangeAI("");
	}
	CompanyID company = COMPANY_FIRST;
	for (const IniItem &item : ini.GetGroup(GROUP).items) {
		if (company == MAX_COMPANIES) break;
		AIConfig &config = AIConfig::GetConfig(company, SETTING_SOURCE_NEWGAME);
		// Counted before the name is looked at: a script that isn't found still uses up its line,
		// and those after it keep their companies.
		++company;
		config.ChangeAI(item.name);
		// A line for nobody has settings too, and they are kept. Only a name that is neither found
		// nor "none" loses them.
		if (config.HasAI() || item.name == NOBODY) {
			config.StringToSettings(item.value.value_or(""));
		} else {
			DEBUG(ai, 0, "The AI by the name '%s' was no longer found, and removed from the list.", item.name.c_str());
		}
	}
}

void SaveAIPlayers(IniFile &ini)
{
	IniGroup &group = ini.GetGroup(GROUP);
	group.Clear();
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		const AIConfig &config = AIConfig::GetConfig(company, SETTING_SOURCE_NEWGAME);
		// A company without a script gets a line as well, because `LoadAIPlayers` goes by
		// position. With scripts for the first and third company only, the second line must be
		// "none".
		group.items.push_back({.name = config.HasAI() ? config.GetName() : NOBODY, .value = config.SettingsToString()});
	}
}

bool MaxNoAIsChange(int32_t value)
{
	const bool runs_scripts = !FollowsServer();
	// This only warns; the new value goes on to `DifficultyChange` all the same. Who follows a
	// server isn't warned, as the scripts don't run there.
	if (value != 0 && runs_scripts && AI::GetInfoList().empty()) {
		ShowErrorMessage(TXT_AI_NONE_INSTALLED, INVALID_STRING_ID, 0, 0, true);
	}
	return DifficultyChange(value);
}

/* ---- Savegames ---- */

namespace {

/** What the game that is being loaded has brought. */
struct LoadedAI {
	std::string settings;
	int32_t version; ///< of the script that has written the data
	std::vector<uint8_t> data;
};

} // namespace

// Filled by `RestoreSavedAI` while a savegame is read, and used up by `StartSavedAIs` once the
// companies can get their scripts. An entry whose data was not accepted keeps version 0 and no
// data.
static std::array<LoadedAI, MAX_COMPANIES> _loaded;

void InitializeAIs()
{
	_loaded = {}; // a game that couldn't be played has left its own
	AI::Initialize();
}

SavedAI GetSavedAI(CompanyID company)
{
	const AIConfig &config = AIConfig::GetConfig(company, SETTING_SOURCE_GAME);
	SavedAI saved{.settings = config.SettingsToString(), .is_random = config.IsRandomAI()};
	const AIInstance *instance = AI::GetInstance(company);
	// The running script goes before the configuration. The dummy counts as no script here, so
	// that its name is saved only if the configuration has it.
	if (instance != nullptr && &instance->GetInfo() != GetDummyAIInfo().get()) {
		saved.name = instance->GetInfo().name; // it may not be installed any more
		saved.version = instance->GetSavedVersion();
	} else if (config.HasAI()) {
		saved.name = config.GetName();
		saved.version = config.GetVersion();
	}
	return saved;
}

std::vector<uint8_t> GetScriptData(CompanyID company)
{
	if (AIInstance *instance = AI::GetInstance(company)) return instance->Save();
	// One zero byte sets a company whose script runs elsewhere apart from a company without a
	// script, which gives no bytes at all.
	if (Company::IsValidAiID(company)) return {0}; // where scripts don't run
	return {};
}

void ForgetSavedAIs()
{
	_loaded = {};
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		AIConfig::GetConfig(company, SETTING_SOURCE_GAME).ChangeAI("");
	}
}

/** Chooses a saved script, or what comes closest to it; returns whether that understands the saved data. */
static bool ChooseSavedAI(AIConfig &config, const SavedAI &ai)
{
	// A saved version of -1 means that it isn't known. The script may still be chosen then, but
	// the result is false and its data is dropped.
	const int32_t version = static_cast<int32_t>(ai.version);
	config.ChangeAI(ai.name, version, false, ai.is_random);
	if (config.HasAI() || ai.name.empty()) return version != -1;

	// Second try, with -1 for whatever version is the newest. Every way out from here returns
	// false, even when a script of that name was found, so the saved data never reaches another
	// version.
	config.ChangeAI(ai.name, -1, false, ai.is_random);
	if (ai.name == GetDummyAIInfo()->main_script_path) {
		DEBUG(ai, 0, "The savegame had no AIs available at the time of saving.");
		DEBUG(ai, 0, "A random available AI will be loaded now.");
		return false;
	}
	DEBUG(ai, 0, "The savegame has an AI by the name '%s', version %d which is no longer available.", ai.name.c_str(),
		version);
	if (config.HasAI()) {
		DEBUG(ai, 0,
			"The latest version of that AI has been loaded instead, but it'll not get the savegame data as "
			"it's incompatible.");
	} else {
		DEBUG(ai, 0, "A random other AI will be loaded in its place.");
	}
	return false;
}

void RestoreSavedAI(CompanyID company, const SavedAI &ai, std::span<const uint8_t> data)
{
	if (FollowsServer()) return;
	AIConfig &config = AIConfig::GetConfig(company, SETTING_SOURCE_GAME);
	// Kept even if the data is refused, since `StartSavedAIs` applies the settings once more.
	_loaded[company].settings = ai.settings;
	if (ChooseSavedAI(config, ai)) {
		_loaded[company].version = static_cast<int32_t>(ai.version);
		_loaded[company].data.assign(data.begin(), data.end());
	}
	// The reset has to come after the script is chosen and before the saved text is read, which
	// then overrides the values it names.
	config.ResetSettings();
	config.StringToSettings(ai.settings);
}

void StartSavedAIs()
{
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		if (!Company::IsValidAiID(company)) continue;
		AIInstance *instance = AI::StartNew(company, false);
		if (instance == nullptr) continue;
		const LoadedAI &loaded = _loaded[company];
		instance->Load(loaded.version, loaded.data);
		/* Perhaps chance had to choose again, which changes the settings. */
		AIConfig &config = AIConfig::GetConfig(company, SETTING_SOURCE_GAME);
		// Without a fixed script in the configuration the settings start afresh for the one that
		// chance has picked, and then take the saved values.
		if (!config.HasAI()) config.ResetSettings();
		config.StringToSettings(loaded.settings);
	}
	// The data has been handed over; a later start must not find it again.
	_loaded = {};
}
