/**
 * Computer players: scripts that run companies.
 *
 * The world starts and stops them by `company/players.h`, and tells them events by `command/script_event.h`. They only
 * run where the game does: alone, or on the server of a network game.
 */
#pragma once

#include <cstddef>
#include <map>
#include <string>

#include "ai/ai_info.h"
#include "grid/owner_type.h"

class AIInstance;
struct ContentInfo;

class AI {
public:
	using InfoList = std::map<std::string, AIInfoPtr>;

	/** Finds the installed scripts; running ones end. */
	static void Initialize();
	/** Ends all scripts. With `keep_configs` it finds out again which are installed, else it forgets everything. */
	static void Uninitialize(bool keep_configs);
	/** Finds the installed scripts again; choices of those that are gone are dropped. */
	static void Rescan();
	/** Once per tick. */
	static void GameLoop();
	static void KillAll();
	/** Bytes that all scripts may hold together. When they hold more, the greediest ends. */
	static size_t max_memory;

	/** All installed scripts by name and version, and the newest of each by name. */
	static const InfoList &GetInfoList();
	static const InfoList &GetUniqueInfoList();
	/**
	 * An installed script by its name in any letter case, which may end with a version ("name.3"); null when there is
	 * none. Version -1 finds the newest. Any other finds the newest that takes over what this version has saved;
	 * with `force_exact_match` the version itself comes first.
	 */
	static AIInfoPtr FindInfo(const std::string &name, int32_t version, bool force_exact_match);
	/** The same for a library, "category.name"; it throws a ScriptError when there isn't this very version. */
	static AILibraryPtr FindLibrary(const std::string &library, int32_t version);
	/** Why others can't play that lie in the folder of scripts, a line each. */
	static const std::vector<std::string> &GetFaults();
	/** Adds a list for the help text. */
	static void GetConsoleList(std::string &text);
	/** Whether a script or library is installed; with `md5sum`, in this very version. */
	static bool HasAI(const ContentInfo &content, bool md5sum);

	/**
	 * Starts the script that is chosen for a company. With `pick_new_random`, chance chooses again where it had to
	 * before. Null where scripts don't run.
	 */
	static AIInstance *StartNew(CompanyID company, bool pick_new_random);
	/** The script that runs a company, dead or alive; null when there is none. Its log is in AIStorage::Find. */
	static AIInstance *GetInstance(CompanyID company);
	/** Its name and version. */
	static std::string GetScriptName(CompanyID company);
};
