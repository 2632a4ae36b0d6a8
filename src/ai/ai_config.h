/**
 * Which script plays a company, and how the player has set it up.
 *
 * Invariant: a stored value lies within the limits of its setting, as long as the script is installed.
 */
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/enum_type.h"
#include "grid/owner_type.h"

class AIInfo;

/** Scripts know these numbers, too. */
enum AIConfigFlags : uint8_t {
	AICONFIG_NONE = 0x0,
	AICONFIG_RANDOM = 0x1, ///< chance sets it when the script is chosen during a game
	AICONFIG_BOOLEAN = 0x2,
	AICONFIG_INGAME = 0x4, ///< can be changed while the game runs
};
DECLARE_ENUM_AS_BIT_SET(AIConfigFlags)

/** A setting that a script offers. */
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
};

/** Whose choice is meant. */
enum AISettingSource : uint8_t {
	SETTING_SOURCE_DEFAULT, ///< the next game's in the main menu, else the running one's
	SETTING_SOURCE_NEWGAME,
	SETTING_SOURCE_GAME,
};

class AIConfig {
public:
	AIConfig() = default;
	/** For another game: values with a deviation are drawn again. */
	AIConfig(const AIConfig &other);
	AIConfig &operator=(const AIConfig &) = delete;

	/** A company's choice; an empty one when nobody has chosen. */
	static AIConfig &GetConfig(CompanyID company, AISettingSource source = SETTING_SOURCE_DEFAULT);

	/** Chooses an installed script; without a name, none. Version -1 takes the newest. */
	void ChangeAI(
		const std::string &name, int32_t version = -1, bool force_exact_match = false, bool is_random = false);
	/** Finds the script again among those installed now. */
	bool ResetInfo();

	bool HasAI() const { return this->info != nullptr; }
	AIInfo *GetInfo() const { return this->info; }
	const std::string &GetName() const { return this->name; }
	int32_t GetVersion() const { return this->version; }
	bool IsRandomAI() const { return this->is_random_ai; }

	/** What can be set; without a script, only when it starts. */
	const std::vector<AIConfigItem> &GetConfigList() const;
	int32_t GetSetting(const std::string &name) const;
	void SetSetting(const std::string &name, int32_t value);
	void ResetSettings() { this->settings.clear(); }
	void AddRandomDeviation();

	/* "name=value", separated by commas. */
	std::string SettingsToString() const;
	void StringToSettings(const std::string &text);

private:
	std::string name;
	int32_t version = -1;
	AIInfo *info = nullptr; ///< the scanner's
	std::map<std::string, int32_t> settings;
	bool is_random_ai = false;
};
