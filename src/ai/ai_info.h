/**
 * What an installed script or library says about itself, in its `info.nut` or `library.nut`.
 *
 * Invariant: a description never changes, and whoever holds one may keep it after the script was deleted.
 */
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/enum_type.h"

/** Scripts know these numbers, too. */
enum AIConfigFlags : uint8_t {
	AICONFIG_NONE = 0x0,
	AICONFIG_RANDOM = 0x1, ///< chance sets it when the script is chosen during a game
	AICONFIG_BOOLEAN = 0x2,
	AICONFIG_INGAME = 0x4, ///< can be changed while the game runs
};
DECLARE_ENUM_AS_BIT_SET(AIConfigFlags)

/** A setting that a script offers. Its numbers are whatever the script says, also limits the wrong way round. */
struct AIConfigItem {
	std::string name;
	std::string description;
	int32_t min_value = 0;
	int32_t max_value = 1;
	/* What it is before anybody changes it, by level of difficulty. */
	int32_t custom_value = 0;
	int32_t easy_value = 0;
	int32_t medium_value = 0;
	int32_t hard_value = 0;
	int32_t random_deviation = 0; ///< each game differs from it by so much at most
	int32_t step_size = 1;
	AIConfigFlags flags = AICONFIG_NONE;
	std::map<int32_t, std::string> labels; ///< texts for some values

	int32_t GetDefaultValue(int difficulty_level) const;
	/** The closest value that it may have. */
	int32_t Clamp(int64_t value) const;
};

/** The texts have passed `str_validate`; windows show them by SetDParamStr. */
struct ScriptFileInfo {
	std::string main_script_path; ///< the path of its `main.nut`
	std::string author;
	std::string name;
	std::string short_name; ///< four letters that tell it from all others
	std::string description;
	std::string date;
	std::string instance_name; ///< the class that plays, or that other scripts import
	std::string url;           ///< empty when it has none
	int32_t version = 0;
};

/** The setting that all scripts have: the days between the start of the company before and theirs. */
extern const AIConfigItem _start_date_config;

struct AIInfo : ScriptFileInfo {
	std::vector<AIConfigItem> config_items{_start_date_config};
	int32_t min_version_to_load = 0;
	bool use_as_random_ai = true;
	std::string api_version = "0.7";

	/** Whether it takes over settings and saved data of that version of itself; -1 is any. */
	bool CanLoadFromVersion(int32_t version) const
	{
		return version == -1 || (this->min_version_to_load <= version && version <= this->version);
	}
};
using AIInfoPtr = std::shared_ptr<const AIInfo>;

struct AILibrary : ScriptFileInfo {
	std::string category;
};
using AILibraryPtr = std::shared_ptr<const AILibrary>;

/** What a folder or archive holds: one of the two, or nothing that works. */
struct InstalledScript {
	AIInfoPtr ai;
	AILibraryPtr library;
	std::string fault; ///< of the description, if it has one
};

/** Runs descriptions one after the other; whoever has installed them hears on the log what is wrong. */
class InfoReader {
public:
	InfoReader();
	~InfoReader();
	InstalledScript Read(const std::string &info_script, const std::string &main_script_path);

private:
	std::unique_ptr<class InfoEngine> engine; ///< null until it is needed, and after a description that went wrong
};
