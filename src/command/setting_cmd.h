/**
 * Changing settings.
 *
 * What belongs to a game changes by a command, on every player's machine in the same tick. What belongs to one player
 * changes at once and here alone.
 */
#pragma once

#include <optional>
#include <string>

#include "command/command_record.h"
#include "settings/setting_desc.h"

struct CompanySettings;
struct GameSettings;

/** What CMD_CHANGE_SETTING and CMD_CHANGE_COMPANY_SETTING take. */
struct NewSettingValue {
	uint32_t row = 0; ///< of `_settings` or `_company_settings`
	int32_t value = 0;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->row);
		fields.P2(0, 32, this->value);
	}
};

/**
 * The settings that players see and change now: the next game's in the main menu and when asked for, else this game's.
 */
GameSettings &GetVisibleSettings(bool new_game = false);

/** Where the value of a row is among them; company settings are those of the player's company, or of the next one. */
const void *GetVisibleValue(const SettingDesc &row, bool new_game = false);

/** Whether a setting may change now. */
bool IsChangeable(const SettingDesc &row);

/**
 * Sets a row of `_settings`; `new_game` means only the next game. False when the game refuses, or when this is a
 * client of a network game and the setting is the server's.
 */
bool SetSettingValue(int index, int32_t value, bool new_game = false);
bool SetSettingValue(int index, const std::string &text, bool new_game = false);

/** Sets a row of `_company_settings` for the player's company, or for the next one that the player founds. */
void SetCompanySetting(int index, int32_t value);

/** Sends the player's own defaults for a company that has just been founded over the network. */
void SyncCompanySettings();
