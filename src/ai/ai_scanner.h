/**
 * Finds the scripts and libraries that are installed.
 *
 * Each is a folder or a tar archive in `ai/` or `ai/library/` of a search path, with a `main.nut` and a file that
 * describes it. Descriptions are scripts, which take their time; so a scan only runs those that are new or have changed
 * since the last one.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "ai/ai.h"
#include "ai/ai_info.h"
#include "files/fileio.h"

class AIScanner {
public:
	/** What it found before is forgotten, unless it is still there. */
	void RescanAIDir();

	const AI::InfoList &GetAIInfoList() const { return this->info_list; }
	const AI::InfoList &GetUniqueAIInfoList() const { return this->unique_info_list; }

	/** As AI::FindInfo. */
	AIInfoPtr FindInfo(const std::string &name, int32_t version, bool force_exact_match) const;
	/** One that wants to play by chance; the dummy when there is none. */
	AIInfoPtr SelectRandomAI() const;
	/** Why others can't play that lie in the folder of scripts; for their authors. */
	const std::vector<std::string> &GetFaults() const { return this->faults; }
	std::string GetAIConsoleList() const;
	bool HasAI(const ContentInfo &content, bool md5sum) const;

	/** A library by category, name and version, for instance "graph.aystar", 4; throws a ScriptError without it. */
	AILibraryPtr FindLibrary(const std::string &library, int32_t version) const;

private:
	template <class Info>
	using ByVersion = std::map<std::string, std::shared_ptr<const Info>>;

	/** What stood in a folder or archive when it was last read. */
	struct KnownScript {
		std::string state; ///< of its files
		InstalledScript script;
	};
	using KnownScripts = std::map<std::string, KnownScript>;

	/** What a scan needs while it lasts. */
	struct Scan {
		const KnownScripts before;
		InfoReader reader;
	};
	void ScanScriptDir(Subdirectory subdir, Scan &scan);
	std::string FindFolderInArchive(const std::string &path, const std::string &info_file_name);
	void ScanScript(const std::string &path, Subdirectory subdir, Scan &scan);

	KnownScripts known;                          ///< by the path of its `main.nut`
	std::map<std::string, std::string> archives; ///< the state of each when it was indexed, by path
	AI::InfoList info_list;
	AI::InfoList unique_info_list;
	ByVersion<AILibrary> library_list;
	std::vector<std::string> faults;
};

/** Plays when no script is installed, by saying so. */
const AIInfoPtr &GetDummyAIInfo();
/** The source of its script, which also tells the faults of those that are installed in vain. */
std::string MakeDummyAI(const std::vector<std::string> &faults);
