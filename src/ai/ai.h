/**
 * Computer players: scripts that run companies.
 */
#pragma once

#include <memory>
#include <string>

#include "grid/owner_type.h"

class AIConfig;

class AI {
public:
	/** Finds the installed scripts; running ones end. */
	static void Initialize();
	/** Ends all scripts. With `keep_configs` it finds out again which are installed, else it forgets everything. */
	static void Uninitialize(bool keep_configs);
	/** Once per tick. */
	static void GameLoop();
	static void KillAll();
	/** Adds a list for the help text. */
	static void GetConsoleList(std::string &text);

	/** Name and version of the script that runs a company. */
	static std::string GetScriptName(CompanyID company);

	/** A choice of its own that begins as another one is. */
	static std::shared_ptr<AIConfig> CopyConfig(const AIConfig &config);
};
