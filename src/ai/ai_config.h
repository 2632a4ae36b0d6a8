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

#include "ai/ai_info.h"
#include "grid/owner_type.h"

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
	/** Null when none is chosen, or it isn't installed. */
	const AIInfoPtr &GetInfo() const { return this->info; }
	const std::string &GetName() const { return this->name; }
	int32_t GetVersion() const { return this->version; }
	bool IsRandomAI() const { return this->is_random_ai; }

	/** What can be set; without a script, only when it starts. Choosing another script changes the list. */
	const std::vector<AIConfigItem> &GetConfigList() const;
	/** What counts now: the stored value at the level "custom", else the level's own; -1 for no setting. */
	int32_t GetSetting(const std::string &name) const;
	void SetSetting(const std::string &name, int32_t value);
	void ResetSettings() { this->settings.clear(); }
	void AddRandomDeviation();

	/* "name=value", separated by commas. */
	std::string SettingsToString() const;
	void StringToSettings(const std::string &text);

private:
	const AIConfigItem *GetConfigItem(const std::string &name) const;

	std::string name;
	int32_t version = -1;
	AIInfoPtr info;
	std::map<std::string, int32_t> settings;
	bool is_random_ai = false;
};
