/**
 * Servers without a player: in the background, from the first game to the last line typed.
 */
#include "program/dedicated.h"

#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "base/log.h"
#include "base/string_func.h"
#include "command/acting.h"
#include "files/fileio.h"
#include "gui/console/console_func.h"
#include "network/network_func.h"
#include "program/mode_switch.h"
#include "program/options.h"
#include "saveload/saveload_func.h"
#include "settings/game_settings.h"
#include "video/frame.h"
#include "worldgen/reset.h"

[[noreturn]] static void EndFork(const char *reason)
{
	std::perror(reason);
	std::exit(1);
}

void DedicatedFork()
{
	std::signal(SIGHUP, SIG_IGN); // the server outlives its terminal
	const pid_t pid = fork();
	if (pid < 0) EndFork("Unable to fork");
	if (pid > 0) {
		std::puts("Loading dedicated server...");
		std::printf("  - Forked to background with pid %d\n", static_cast<int>(pid));
		std::exit(0);
	}

	FILE *log = std::fopen(_log_file.c_str(), "a"); // stays open: it is what the program writes to
	if (log == nullptr) EndFork("Unable to open logfile");
	if (dup2(fileno(log), STDOUT_FILENO) < 0) EndFork("Rerouting stdout");
	if (dup2(fileno(log), STDERR_FILENO) < 0) EndFork("Rerouting stderr");
}

bool StartDedicatedServer()
{
	_network_dedicated = true;
	_is_network_server = true;
	_local_company = COMPANY_SPECTATOR;

	const GameSwitch wanted = RequestedSwitch();
	if (wanted.mode != SWITCH_LOAD_GAME) {
		_settings_newgame.game_creation.generation_seed = _options.generation_seed; // not that of an older game
		RequestSwitch({SWITCH_NEW_GAME});
	} else if (!SafeSaveOrLoad(wanted.file.name, wanted.file.mode, GM_NORMAL, BASE_DIR)) {
		DEBUG(net, 0, "Loading requested map failed, aborting");
		return _networking = false;
	}
	CarryOutSwitch();
	return _networking;
}

void HandleServerInput(const char *line) { IConsoleCmdExec(str_validate(line)); }
