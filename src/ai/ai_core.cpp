/**
 * Who plays, and when it is his turn.
 */
#include <algorithm>
#include <array>
#include <bitset>
#include <cstdint>
#include <memory>

#include "ai/ai.h"
#include "ai/ai_config.h"
#include "ai/ai_instance.h"
#include "ai/ai_scanner.h"
#include "base/log.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/players.h"
#include "network/network_func.h"
#include "script/scrmem.h"
#include "settings/game_settings.h"
#include "window/window_func.h"

namespace {

constexpr int ALL_COMPANIES = -1; ///< for the window with the logs

// The slot owns the script of its company. A dead one stays in it until it is stopped or replaced.
std::array<std::unique_ptr<AIInstance>, MAX_COMPANIES> _instances;
// Null before the first Initialize and after everything has been forgotten.
std::unique_ptr<AIScanner> _scanner;
uint32_t _frame_counter_of_scripts; ///< ticks in which scripts could run

/** Whose script runs on with its settings, though another scan may have found it changed or gone. */
std::bitset<MAX_COMPANIES> _keeps_old_config;

const AIScanner &Installed()
{
	// An empty scanner answers while there is no real one, so the lookups below need no test for
	// null.
	static const AIScanner nothing;
	return _scanner != nullptr ? *_scanner : nothing;
}

/** Finds a chosen script again; a choice whose script is gone is dropped. */
void ResetConfig(AIConfig &config)
{
	// A choice that has no description anyway is left alone, and so keeps its name.
	if (!config.HasAI() || config.ResetInfo()) return;
	// The name has to be logged before ChangeAI clears it.
	DEBUG(ai, 0, "After a reload, the AI by the name '%s' was no longer found, and removed from the list.",
		config.GetName().c_str());
	config.ChangeAI("");
}

void ResetConfigs()
{
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		ResetConfig(AIConfig::GetConfig(company, SETTING_SOURCE_NEWGAME));
		// The next game's choice is looked up at once, but a running script's waits until
		// StopComputerPlayer, so that its settings don't change under it.
		_keeps_old_config[company] = _instances[company] != nullptr;
		if (!_keeps_old_config[company]) ResetConfig(AIConfig::GetConfig(company, SETTING_SOURCE_GAME));
	}
}

// Ends one script at most; it is called again after each turn and each start.
void EndGreediest()
{
	if (ScrMemoryInUse() <= AI::max_memory) return;
	const auto get_memory = [](const auto &instance) { return instance != nullptr ? instance->GetMemoryInUse() : 0; };
	const auto greediest = std::ranges::max_element(_instances, {}, get_memory);
	// Empty slots and dead scripts count as 0. Without this test an empty slot could be
	// dereferenced when no script holds any memory.
	if (get_memory(*greediest) > 0) (*greediest)->End(SCR_ERROR_MEMORY);
}

} // namespace

/* The handheld has 64 MB for the whole game, and one script may take 16 of them in a single turn. */
size_t AI::max_memory = sizeof(void *) == 4 ? 20 << 20 : SIZE_MAX;

/* ---- Beginning and end ---- */

void AI::Initialize()
{
	_frame_counter_of_scripts = 0;
	// The scanner is made only once. A later call ends the scripts and scans again, but keeps the
	// choices.
	if (_scanner != nullptr) return Uninitialize(true);
	_scanner = std::make_unique<AIScanner>();
	_scanner->RescanAIDir();
}

void AI::Uninitialize(bool keep_configs)
{
	// With all slots empty, the rescan below looks up the running game's choices too, instead of
	// putting them off.
	KillAll();
	if (keep_configs) return Rescan();
	_scanner.reset();
	_settings_game.ai_config = {};
	_settings_newgame.ai_config = {};
}

void AI::Rescan()
{
	if (_scanner == nullptr) return;
	_scanner->RescanAIDir();
	// Must follow the scan, as each choice is looked up in the new lists.
	ResetConfigs();

	InvalidateWindowData(WCL_AI_LIST, 0);
	DeleteWindowByClass(WCL_AI_SETTINGS); // their script may have changed
	SetWindowDirty(WCL_OPTIONS_DIALOG, 0);
}

/* ---- What is installed ---- */

const AI::InfoList &AI::GetInfoList() { return Installed().GetAIInfoList(); }
const AI::InfoList &AI::GetUniqueInfoList() { return Installed().GetUniqueAIInfoList(); }
const std::vector<std::string> &AI::GetFaults() { return Installed().GetFaults(); }
void AI::GetConsoleList(std::string &text) { text += Installed().GetAIConsoleList(); }
bool AI::HasAI(const ContentInfo &content, bool md5sum) { return Installed().HasAI(content, md5sum); }

AIInfoPtr AI::FindInfo(const std::string &name, int32_t version, bool force_exact_match)
{
	return Installed().FindInfo(name, version, force_exact_match);
}

AILibraryPtr AI::FindLibrary(const std::string &library, int32_t version)
{
	return Installed().FindLibrary(library, version);
}

/* ---- Who plays ---- */

AIInstance *AI::StartNew(CompanyID company, bool pick_new_random)
{
	if (FollowsServer()) return nullptr;
	// Comes before the choice is read, because stopping the predecessor may still drop a choice
	// whose script is gone.
	StopComputerPlayer(company);
	AIConfig &config = AIConfig::GetConfig(company, SETTING_SOURCE_GAME);
	AIInfoPtr info = config.GetInfo();
	if (info == nullptr || (pick_new_random && config.IsRandomAI())) {
		info = Installed().SelectRandomAI();
		// Marked as random, so that a later start with `pick_new_random` draws again.
		config.ChangeAI(info->name, -1, false, true);
	}
	// The constructor already runs the script's files, and GetInstance still gives null for this
	// company meanwhile.
	_instances[company] = std::make_unique<AIInstance>(company, info);
	EndGreediest();
	InvalidateWindowData(WCL_AI_DEBUG, 0, ALL_COMPANIES);
	// The script may be dead already, from an error while loading or for its memory.
	return _instances[company].get();
}

void StartComputerPlayer(CompanyID company) { AI::StartNew(company, true); }

void StopComputerPlayer(CompanyID company)
{
	_instances[company].reset();
	// Makes up for the lookup that ResetConfigs put off while the script was running.
	if (_keeps_old_config[company]) ResetConfig(AIConfig::GetConfig(company, SETTING_SOURCE_GAME));
	_keeps_old_config[company] = false;
	InvalidateWindowData(WCL_AI_DEBUG, 0, ALL_COMPANIES);
	DeleteWindowById(WCL_AI_SETTINGS, company);
}

void AI::KillAll()
{
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		if (_instances[company] != nullptr) StopComputerPlayer(company);
	}
}

// An owner that is no company gives null instead of an index past the array.
AIInstance *AI::GetInstance(CompanyID company) { return company < MAX_COMPANIES ? _instances[company].get() : nullptr; }

std::string AI::GetScriptName(CompanyID company)
{
	const AIInstance *instance = GetInstance(company);
	if (instance == nullptr) return "";
	// For the dummy this gives "DummyAI (v1)".
	return instance->GetInfo().name + " (v" + std::to_string(instance->GetInfo().version) + ')';
}

bool CanStartComputerPlayer() { return !_networking || (_network_server && _settings_game.ai.ai_in_multiplayer); }

unsigned GetComputerPlayerStartDelay()
{
	constexpr unsigned DELAY_WITHOUT_ROOM = 365;
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		// The lowest free number stands for the company that starts next, so its own start setting
		// counts.
		if (!Company::IsValidID(company)) {
			return AIConfig::GetConfig(company, SETTING_SOURCE_GAME).GetSetting(_start_date_config.name);
		}
	}
	return DELAY_WITHOUT_ROOM;
}

/* ---- Turns ---- */

void AI::GameLoop()
{
	constexpr int HIGHEST_SPEED = 4; ///< a turn in each tick
	constexpr uint32_t GARBAGE_INTERVAL = 256;
	// The counter stands still as well while scripts may not run.
	if (!CanStartComputerPlayer()) return;

	_frame_counter_of_scripts++;
	// Speed 4 gives a turn in each tick, 2 in every 4th and 0 in every 16th. The speed must lie
	// within 0 to 4, or the shift is invalid.
	const uint32_t interval = 1u << (HIGHEST_SPEED - _settings_game.difficulty.competitor_speed);
	if (_frame_counter_of_scripts % interval != 0) return;

	/* Whoever has his turn may buy others, who then are gone. */
	for (const std::unique_ptr<AIInstance> &instance : _instances) {
		if (instance != nullptr) instance->GameLoop();
		EndGreediest();
	}

	// Reached only in ticks with a turn, but 256 is a multiple of each interval, so no collection
	// is missed.
	if (_frame_counter_of_scripts % GARBAGE_INTERVAL != 0) return;
	// One company at a time, to spread the work: at 768 ticks it is number 3, if there are that
	// many. The extra value in the modulo is a round in which nobody collects.
	const uint32_t company = _frame_counter_of_scripts / GARBAGE_INTERVAL % (MAX_COMPANIES + 1);
	if (company < MAX_COMPANIES && _instances[company] != nullptr) _instances[company]->CollectGarbage();
}
