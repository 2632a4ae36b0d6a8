/*
 * Keeps a company's choice of script and the values set for it, once for the running game and once
 * for the next. Values pass through the description of the chosen script: only a setting in its
 * list can be stored, clamped to its limits. So a script has to be chosen before values are set or
 * read from text. When read back, a stored value counts only at the level "custom".
 */
#include "ai/ai_config.h"

#include <algorithm>
#include <cstdlib>

#include "ai/ai.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"

static int GetDifficultyLevel()
{
	return (_game_mode == GM_MENU ? _settings_newgame : _settings_game).difficulty.diff_level;
}

AIConfig::AIConfig(const AIConfig &other)
	: name(other.name),
	  version(other.version),
	  info(other.info),
	  settings(other.settings),
	  is_random_ai(other.is_random_ai)
{
	this->AddRandomDeviation();
}

AIConfig &AIConfig::GetConfig(CompanyID company, AISettingSource source)
{
	// The default source follows the game mode, so the same call means the next game in the menu
	// and the running one elsewhere.
	const bool next_game =
		source == SETTING_SOURCE_NEWGAME || (source == SETTING_SOURCE_DEFAULT && _game_mode == GM_MENU);
	std::shared_ptr<AIConfig> &config = (next_game ? _settings_newgame : _settings_game).ai_config[company];
	// Slots are filled on first access, so callers get a reference and needn't test for null.
	if (config == nullptr) config = std::make_shared<AIConfig>();
	return *config;
}

void AIConfig::ChangeAI(const std::string &name, int32_t version, bool force_exact_match, bool is_random)
{
	this->name = name;
	// A name that isn't found is still kept, with a null `info` and version -1.
	this->info = AI::FindInfo(name, version, force_exact_match);
	this->version = this->HasAI() ? this->info->version : -1;
	this->is_random_ai = is_random;

	/* Of what was set for the script before, only its start stays. */
	const int32_t start_date = this->GetSetting(_start_date_config.name);
	this->settings.clear();
	this->SetSetting(_start_date_config.name, start_date);

	// Chance only draws in a running game; what is chosen in the menu keeps its defaults until
	// then.
	if (_game_mode != GM_NORMAL || !this->HasAI()) return;
	for (const AIConfigItem &item : this->info->config_items) {
		if ((item.flags & AICONFIG_RANDOM) == 0) continue;
		// At least 1, since a script may give its limits the wrong way round. The 64-bit sum holds
		// even the full range of int32_t.
		const uint64_t values = std::max<int64_t>(1, int64_t{item.max_value} - item.min_value + 1);
		// Scales a 32-bit random number to the count: of 4 values, 0x80000000 gives 2.
		const int64_t above_min = static_cast<int64_t>(_interactive_random.Next() * values >> 32);
		this->SetSetting(item.name, item.Clamp(item.min_value + above_min));
	}
	this->AddRandomDeviation();
}

bool AIConfig::ResetInfo()
{
	this->info = AI::FindInfo(this->name, -1, false);
	return this->HasAI();
}

const std::vector<AIConfigItem> &AIConfig::GetConfigList() const
{
	static const std::vector<AIConfigItem> without_script{_start_date_config};
	return this->HasAI() ? this->info->config_items : without_script;
}

const AIConfigItem *AIConfig::GetConfigItem(const std::string &name) const
{
	for (const AIConfigItem &item : this->GetConfigList()) {
		if (item.name == name) return &item;
	}
	return nullptr;
}

int32_t AIConfig::GetSetting(const std::string &name) const
{
	const AIConfigItem *item = this->GetConfigItem(name);
	// Callers can't tell this -1 from a setting whose value is -1.
	if (item == nullptr) return -1;
	const int level = GetDifficultyLevel();
	const auto stored = this->settings.find(name);
	if (level == DIFFICULTY_LEVEL_CUSTOM && stored != this->settings.end()) return stored->second;
	return item->GetDefaultValue(level);
}

void AIConfig::SetSetting(const std::string &name, int32_t value)
{
	const AIConfigItem *item = this->GetConfigItem(name);
	// Names that the script doesn't offer are dropped silently, for instance from the text of an
	// older version.
	if (item != nullptr) this->settings[name] = item->Clamp(value);
}

void AIConfig::AddRandomDeviation()
{
	for (const AIConfigItem &item : this->GetConfigList()) {
		if (item.random_deviation <= 0) continue;
		// With a value of 365 and a deviation of 60, r = 0 gives 305 and r = 60 leaves 365. The
		// sum is made in 64 bits and clamped afterwards, so it can't overflow.
		const int64_t r = _interactive_random.Next(2u * item.random_deviation);
		this->SetSetting(item.name, item.Clamp(this->GetSetting(item.name) + r - item.random_deviation));
	}
}

std::string AIConfig::SettingsToString() const
{
	std::string text;
	for (const auto &[name, value] : this->settings) {
		if (!text.empty()) text += ',';
		text += name + '=' + std::to_string(value);
	}
	return text;
}

void AIConfig::StringToSettings(const std::string &text)
{
	// For "a=5,b=7" the first round takes "a" and 5, then begins again behind the comma. Settings
	// that the text doesn't name keep their values.
	for (size_t begin = 0, equals; (equals = text.find('=', begin)) != std::string::npos;) {
		const int64_t value = std::strtoll(text.c_str() + equals + 1, nullptr, 10);
		this->SetSetting(
			text.substr(begin, equals - begin), static_cast<int32_t>(Clamp<int64_t>(value, INT32_MIN, INT32_MAX)));
		const size_t comma = text.find(',', equals);
		if (comma == std::string::npos) break;
		begin = comma + 1;
	}
}
