/*
 * Carries out the typed commands that list, rescan, start, stop and reload computer players. The
 * commands that found or delete a company check the words and the state of the game first, and
 * then post company commands through `Control` instead of changing companies themselves. Stopping
 * and reloading share `FindComputerPlayer`, which gives the reason for a refusal itself. Starting
 * works out in advance which company id the newcomer will get, because the chosen AI and its
 * settings are stored under that id before the founding is posted.
 */
#include "gui/console/ai_cmds.h"

#include <algorithm>
#include <sstream>

#include "ai/ai.h"
#include "ai/ai_config.h"
#include "base/string_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/players.h"
#include "network/command_queue.h"
#include "network/connection_string.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"

using Words = std::span<const std::string>;

namespace {

const std::string HELP_ON_COMPANIES =
	" the AI with the given company id. For company-id's, see the list of companies from the dropdown menu. "
	"Company 1 is 1, etc.";

// Returns true so that a command can end with it. False would make `RunCommand` call the command
// again without words, and the usage text would follow the warning.
bool Warn(const std::string &text)
{
	IConsoleWarning(text);
	return true;
}

void Control(CompanyCtrlMode mode, uint32_t company) { DoCommandP(0, CompanyControl{mode, company}, CMD_COMPANY_CTRL); }

/** The computer player whose company somebody has typed; says why there is none. */
std::optional<CompanyID> FindComputerPlayer(const std::string &text, const char *only_on_server)
{
	// Text that can't be read as a company becomes INVALID_COMPANY. The result is only judged
	// further down, after the checks of the game mode and the server.
	const Company *company = Company::GetIfValid(ParseCompany(text).value_or(INVALID_COMPANY));
	if (_game_mode != GM_NORMAL) {
		IConsoleWarning("AIs can only be managed in a game.");
	} else if (FollowsServer()) {
		IConsoleWarning(only_on_server);
	} else if (company == nullptr) {
		IConsolePrint(CC_DEFAULT, str_fmt("Unknown company. Company range is between 1 and %d.", MAX_COMPANIES));
	} else if (!company->is_ai) {
		IConsoleWarning("Company is not controlled by an AI.");
	} else if (company->index == _local_company) {
		IConsoleWarning("You control this company yourself."); // since a cheat
	} else {
		return static_cast<CompanyID>(company->index);
	}
	return std::nullopt;
}

/** Whether a command takes the first free company. */
bool TakesFreeCompany(const CommandPacket &command)
{
	// A founding for an AI with a definite company, as `ConReloadAI` posts it, doesn't count: it
	// takes that id and not the first free one.
	const auto control = ReadCommand(command, CMD_COMPANY_CTRL);
	if (!control.has_value()) return false;
	return control->mode == CCM_FOUND_FOR_CLIENT ||
		   (control->mode == CCM_FOUND_FOR_AI && control->subject == INVALID_COMPANY);
}

/** The company that the next computer player gets, after all that are being founded; MAX_COMPANIES without room. */
CompanyID GetFreeCompany()
{
	// Each queued founding uses up one id that is still free. If the first and third ids are in
	// use and one founding waits, the first is skipped as valid, the second for the queue, the
	// third as valid again, and the fourth is returned. The count only goes down at ids without a
	// company, since `||` stops at a valid one.
	auto taken = std::ranges::count_if(_local_command_queue, TakesFreeCompany);
	CompanyID company = COMPANY_FIRST;
	while (company < MAX_COMPANIES && (Company::IsValidID(company) || taken-- > 0)) ++company;
	return company;
}

} // namespace

bool ConListAI(Words)
{
	std::string text;
	AI::GetConsoleList(text);
	std::istringstream lines(text);
	for (std::string line; std::getline(lines, line);) IConsolePrint(CC_DEFAULT, line);
	return true;
}

bool ConRescanAI(Words argv)
{
	if (argv.empty()) return Help("Rescan the AI dir for scripts. Usage: 'rescan_ai'");
	if (FollowsServer()) return Warn("Only the server can rescan the AI dir for scripts.");
	AI::Rescan();
	return true;
}

bool ConStartAI(Words argv)
{
	if (argv.empty() || argv.size() > 3) {
		return Help("Start a new AI. Usage: 'start_ai [<AI>] [<settings>]'",
			"Start a new AI. If <AI> is given, it starts that specific AI (if found).",
			"If <settings> is given, it is parsed and the AI settings are set to that.");
	}
	if (_game_mode != GM_NORMAL) return Warn("AIs can only be managed in a game.");
	const CompanyID company = GetFreeCompany();
	if (company == MAX_COMPANIES) return Warn("Can't start a new AI (no more free slots).");
	if (FollowsServer()) return Warn("Only the server can start a new AI.");
	if (_networking && !_settings_game.ai.ai_in_multiplayer) {
		Warn("AIs are not allowed in multiplayer by configuration.");
		return Warn("Switch AI -> AI in multiplayer to True.");
	}
	if (!CanStartComputerPlayer()) return Warn("Can't start a new AI.");

	if (argv.size() > 1) {
		// Looked up before the configuration is touched, so an unknown name leaves the slot as it
		// was.
		if (AI::FindInfo(argv[1], -1, false) == nullptr) return Warn("Failed to load the specified AI");
		AIConfig &config = AIConfig::GetConfig(company, SETTING_SOURCE_GAME);
		config.ChangeAI(argv[1]);
		if (argv.size() > 2) config.StringToSettings(argv[2]);
	}
	Control(CCM_FOUND_FOR_AI, INVALID_COMPANY);
	return true;
}

bool ConStopAI(Words argv)
{
	if (argv.size() != 2) {
		return Help("Stop an AI. Usage: 'stop_ai <company-id>'", "Stop" + HELP_ON_COMPANIES);
	}
	// Without a result the warning is already printed, and the command still counts as handled.
	if (const auto company = FindComputerPlayer(argv[1], "Only the server can stop an AI.")) {
		Control(CCM_DELETE, *company);
		IConsolePrint(CC_DEFAULT, "AI stopped, company deleted.");
	}
	return true;
}

bool ConReloadAI(Words argv)
{
	if (argv.size() != 2) {
		return Help("Reload an AI. Usage: 'reload_ai <company-id>'", "Reload" + HELP_ON_COMPANIES);
	}
	if (const auto company = FindComputerPlayer(argv[1], "Only the server can reload an AI.")) {
		// The deletion has to go first: the founding asks for the same id, which the old company
		// holds until then.
		Control(CCM_DELETE, *company);
		Control(CCM_FOUND_FOR_AI, *company);
		IConsolePrint(CC_DEFAULT, "AI reloaded.");
	}
	return true;
}
