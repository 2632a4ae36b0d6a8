/**
 * Computer players that are installed for a test:
 *
 *     InstalledScripts scripts;
 *     scripts.Add("Sleeper", "function Start() { while (true) Sleep(10) }");
 *     AI::Rescan();
 *
 * They stand in a folder that goes with the test.
 */
#pragma once

#include "ai/ai.h"
#include "files/fileio.h"
#include "support/temp_directory.h"

class InstalledScripts : public TempDirectory {
public:
	InstalledScripts() { _searchpaths[SP_PERSONAL_DIR] = this->path; }
	~InstalledScripts()
	{
		AI::KillAll();
		_searchpaths[SP_PERSONAL_DIR].clear();
		AI::Rescan();
	}

	/** The members of a script's class and those of its description, besides what every description has. */
	void Add(const std::string &name, const std::string &members, int version = 1, const std::string &described = "")
	{
		const std::string folder = "ai/" + name + "-" + std::to_string(version) + "/";
		this->Write(folder + "main.nut", "class " + name + " extends AIController { " + members + " }");
		this->Write(folder + "info.nut", MakeInfo(name, version, described));
	}

	/** A script's `info.nut`, with further members. */
	static std::string MakeInfo(const std::string &name, int version, const std::string &described = "")
	{
		return "class Info extends AIInfo { " + Describe(name, version) + described + " }\nRegisterAI(Info())";
	}

	/** The methods that every description has. */
	static std::string Describe(const std::string &name, int version)
	{
		return "function GetAuthor() { return \"A tester\" } function GetName() { return \"" + name +
			   "\" } function GetShortName() { return \"TEST\" } function GetDescription() { return \"For tests\" } "
			   "function GetVersion() { return " +
			   std::to_string(version) +
			   " } function GetDate() { return \"2026-01-01\" } function CreateInstance() { return \"" + name + "\" } ";
	}
};
