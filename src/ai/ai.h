/**
 * Computer players: scripts that run companies.
 *
 * The world starts and stops them by `company/players.h`, and tells them events by `command/script_event.h`.
 */
#pragma once

#include <map>
#include <string>

#include "grid/owner_type.h"

class AIInfo;
struct ContentInfo;

class AI {
public:
	using InfoList = std::map<std::string, AIInfo *>;

	/** Finds the installed scripts; running ones end. */
	static void Initialize();
	/** Ends all scripts. With `keep_configs` it finds out again which are installed, else it forgets everything. */
	static void Uninitialize(bool keep_configs);
	/** Finds the installed scripts again; choices of those that are gone are dropped. */
	static void Rescan();
	/** Once per tick. */
	static void GameLoop();
	static void KillAll();

	/** All installed scripts by name and version, and the newest of each by name. */
	static const InfoList &GetInfoList();
	static const InfoList &GetUniqueInfoList();
	/** Adds a list for the help text. */
	static void GetConsoleList(std::string &text);
	/** Whether a script or library is installed; with `md5sum`, in this very version. */
	static bool HasAI(const ContentInfo &content, bool md5sum);

	/** Name and version of the script that runs a company. */
	static std::string GetScriptName(CompanyID company);
};
