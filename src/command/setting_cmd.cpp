/**
 * Changing settings.
 */
#include "command/setting_cmd.h"

#include <string_view>

#include "base/string_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "pathfinder/pathfinder.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "settings/difficulty.h"
#include "settings/find_setting.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/setting_value.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** Stores a number and asks those who depend on it; true when the value is a new one and nobody refused it. */
bool ChangeValue(void *variable, const SettingDesc &row, int32_t value)
{
	// The old value is kept so that a refusal further down can put it back.
	const int32_t old_value = static_cast<int32_t>(ReadSetting(variable, row));
	Write_ValidateSetting(variable, row, value);
	// What was stored counts, not what was asked for: if it equals the old value, nobody is asked
	// and nothing is recorded or redrawn.
	const int32_t new_value = static_cast<int32_t>(ReadSetting(variable, row));
	if (new_value == old_value) return false;

	// The handler runs with the new value already in place, so it may read the setting itself.
	// When it returns false, as CheckRoadSide does while road vehicles exist, the old value
	// returns without a second call of the handler.
	if (row.on_change != nullptr && !row.on_change(new_value)) {
		Write_ValidateSetting(variable, row, old_value);
		return false;
	}
	if ((row.flags & (SF_NOT_IN_NETWORK | SF_READ_BY_ADDONS)) != 0) RecordSettingChange(row.key, old_value, new_value);
	RedrawSettingsWindows();
	return true;
}

/** A running game may leave its level of difficulty, too: that changes no other setting. */
bool LeavesDifficultyLevel(const SettingDesc &row, int32_t value)
{
	// The row is known by its handler, not by its key, so this holds for a row whose handler is
	// DifficultyReset and for no other.
	return row.on_change == DifficultyReset && value == DIFFICULTY_LEVEL_CUSTOM;
}

/** Changes a setting of the next game. A level of difficulty stands for its values: others make it the custom one. */
void SetForNextGame(const SettingDesc &row, int32_t value)
{
	void *const variable = row.address(&_settings_newgame);
	Write_ValidateSetting(variable, row, value);
	DifficultySettings &difficulty = _settings_newgame.difficulty;
	// Comparing addresses tells whether the level itself was set. Its handler is not called on
	// this path, so the values of the level are filled in here.
	if (variable == &difficulty.diff_level) {
		SetDifficultyLevel(difficulty.diff_level, difficulty);
	} else if (std::string_view(row.key).starts_with("difficulty.")) {
		difficulty.diff_level = DIFFICULTY_LEVEL_CUSTOM;
	}
}

/** Stores a number of this player's own, which nobody can refuse. */
void StoreHere(void *variable, const SettingDesc &row, int32_t value)
{
	Write_ValidateSetting(variable, row, value);
	// The handler's answer is dropped: even after false the value stays.
	if (row.on_change != nullptr) row.on_change(static_cast<int32_t>(ReadSetting(variable, row)));
	RedrawSettingsWindows();
}

} // namespace

GameSettings &GetVisibleSettings(bool new_game)
{
	// The condition groups as (new_game or main menu), so in the menu both values of `new_game`
	// give the same settings.
	return new_game || _game_mode == GM_MENU ? _settings_newgame : _settings_game;
}

const void *GetVisibleValue(const SettingDesc &row, bool new_game)
{
	// A row without an address has no value to show, hence null; callers have to check for it.
	if (!IsCompanySetting(row)) return row.address == nullptr ? nullptr : row.address(&GetVisibleSettings(new_game));
	// Someone who plays no valid company sees the defaults kept for the next one, as in the menu.
	Company *company = new_game || _game_mode == GM_MENU ? nullptr : Company::GetIfValid(_local_company);
	return row.address(company == nullptr ? &_settings_client.company : &company->settings);
}

bool IsChangeable(const SettingDesc &row)
{
	// The main menu is exempt, so that a network game can be prepared before it starts.
	if ((row.flags & SF_NETWORK_GAMES_ONLY) != 0 && !_networking && _game_mode != GM_MENU) return false;
	if ((row.flags & SF_NOT_IN_NETWORK) != 0 && _networking) return false;
	if ((row.flags & SF_NEW_GAME_ONLY) == 0) return true;
	// Rows for new games only are open in the menu, and in the editor just with the extra flag.
	return _game_mode == GM_MENU || (_game_mode == GM_EDITOR && (row.flags & SF_ALSO_IN_EDITOR) != 0);
}

/** Changes a setting of the game. */
CommandCost CmdChangeSetting(TileIndex, DoCommandFlag flags, const NewSettingValue &wish)
{
	const auto [index, value] = wish;
	// The index is unsigned, so one comparison is enough: a caller's -1 arrives as 4294967295 and
	// is refused.
	if (index >= _settings.size()) return CMD_ERROR;
	const SettingDesc &row = _settings[index];
	if (!row.IsCurrent() || !row.IsNumeric() || !row.IsSynced()) return CMD_ERROR;
	if (!IsChangeable(row) && !LeavesDifficultyLevel(row, value)) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		// A value that is refused or already set still counts as success; only the work that
		// follows a change is left out.
		const bool changed = ChangeValue(row.address(&GetVisibleSettings()), row, value);
		if (changed) {
			ZodiNotifyTrackLayoutChange(); // most penalties are settings
			AskAddOnsAgain();
		}
	}
	return CommandCost();
}

/** Changes a setting of the company that acts. */
CommandCost CmdChangeCompanySetting(TileIndex, DoCommandFlag flags, const NewSettingValue &wish)
{
	const auto [index, value] = wish;
	// The company comes from whoever acts and is no part of the command, so nobody names another
	// company's settings here.
	Company *company = Company::GetIfValid(_current_company);
	if (index >= _company_settings.size() || company == nullptr) return CMD_ERROR;
	const SettingDesc &row = _company_settings[index];

	if (flags & DCF_EXECUTE) ChangeValue(row.address(&company->settings), row, value);
	return CommandCost();
}

// There are three ways: a setting that is not synced is stored at once, one for the next game goes
// to `_settings_newgame`, and the rest becomes a command. `index` must be a valid row, for it is
// not checked here.
bool SetSettingValue(int index, int32_t value, bool new_game)
{
	const SettingDesc &row = _settings[index];
	if (!row.IsSynced()) {
		// In a game, a player's own setting is stored twice, so that the next game begins with it
		// too. In the menu the visible settings are those of the next game already, and one write
		// does.
		if (_game_mode != GM_MENU) Write_ValidateSetting(row.address(&_settings_newgame), row, value);
		StoreHere(row.address(&GetVisibleSettings()), row, value);
		return true;
	}
	if (new_game) {
		SetForNextGame(row, value);
		return true;
	}
	// A client of a network game stops here, before a command is sent.
	if (FollowsServer()) return false;
	return DoCommandP(0, NewSettingValue{static_cast<uint32_t>(index), value}, CMD_CHANGE_SETTING).Succeeded();
}

bool SetSettingValue(int index, const std::string &text, bool new_game)
{
	const SettingDesc &row = _settings[index];
	// The text "(null)" means no text at all, but only in rows whose text is optional; elsewhere
	// it is stored as it is.
	const bool unset = row.type == VarType::OPTIONAL_TEXT && text == "(null)";
	WriteSettingText(row.address(&GetVisibleSettings(new_game)), row,
		unset ? std::nullopt : std::optional<std::string>(str_validate(text)));
	// A text has no number to pass on, so the handler gets 0 and its answer is not used.
	if (row.on_change != nullptr) row.on_change(0);
	return true;
}

void SetCompanySetting(int index, int32_t value)
{
	if (_game_mode != GM_MENU && Company::IsValidID(_local_company)) {
		const ActAs player(_local_company); // in a script, a command before this one may have acted without a company
		DoCommandP(0, NewSettingValue{static_cast<uint32_t>(index), value}, CMD_CHANGE_COMPANY_SETTING);
		return;
	}
	// Without a company to command, the value goes to the defaults that SyncCompanySettings later
	// sends.
	const SettingDesc &row = _company_settings[index];
	StoreHere(row.address(&_settings_client.company), row, value);
}

void SyncCompanySettings()
{
	CompanySettings &current = Company::Get(_current_company)->settings;
	bool intervals_begin_anew = false;
	for (uint32_t i = 0; i < _company_settings.size(); i++) {
		const SettingDesc &row = _company_settings[i];
		const int64_t wanted = ReadSetting(row.address(&_settings_client.company), row);
		// Once the row with CheckInterval is sent, equal rows after it must be sent too. If both
		// sides hold 150, the row looks finished, but turning percent on makes CheckInterval store
		// 50 in its place.
		if (wanted == ReadSetting(row.address(&current), row) && !intervals_begin_anew) continue;
		if (row.on_change == CheckInterval) intervals_begin_anew = true; // they are the next rows
		const NewSettingValue change{i, static_cast<int32_t>(wanted)};
		NetworkSend_Command(change, CMD_CHANGE_COMPANY_SETTING, _local_company);
	}
}
