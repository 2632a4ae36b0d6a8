/**
 * The description of a setting, and the tables that hold one for each.
 *
 * A row drives everything that happens to its value: the configuration file, the console, the settings window, the
 * commands that change it in a game, and the savegame. The position of a row in `_settings` is the number by which
 * commands name it, and the order, types and versions of the rows are the layout of savegames.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

/** The version of savegames that this program writes. Whatever games keep anew raises it, in `settings_rows.cpp`. */
extern const uint16_t SAVEGAME_VERSION;

/** What a value means; decides how it is written in the configuration file. */
enum SettingKind : uint8_t {
	SK_NUMBER,
	SK_BOOL,
	SK_ONE_OF_MANY,  ///< a number with names
	SK_MANY_OF_MANY, ///< a set of named bits
	SK_INT_LIST,
	SK_STRING,
};

enum SettingFlag : uint16_t {
	SF_NONE = 0,
	SF_ZERO_DISABLES = 0x01,      ///< 0 is allowed below the minimum and means "off"
	SF_PLAIN_NUMBER = 0x02,       ///< shown without grouping digits, as years are
	SF_VALUE_TEXTS = 0x04,        ///< the texts after the caption are those of the values, from the minimum on
	SF_NETWORK_GAMES_ONLY = 0x08, ///< changes only in a network game or in the main menu
	SF_MONEY = 0x10,
	SF_NOT_IN_NETWORK = 0x20, ///< does not change during a network game
	SF_NEW_GAME_ONLY = 0x40,  ///< does not change in a running game, nor in the editor
	SF_ALSO_IN_EDITOR = 0x80, ///< with SF_NEW_GAME_ONLY: changes in the editor
	SF_PER_COMPANY = 0x100,
	SF_READ_BY_ADDONS = 0x200, ///< while they are loaded: changes are logged, so that all players load them alike
};

/** Where a value is not written. */
enum SettingStorage : uint8_t {
	SAVED = 0,
	NOT_SAVED = 1,     ///< never in savegames
	NOT_IN_CONFIG = 2, ///< never written to the configuration file, though read from it
	NOT_SYNCED = 4,    ///< every player of a network game has an own value
};

/** How a value lies in memory. In savegames it has the same type, with the highest byte first. */
enum class VarType : uint8_t {
	NONE, ///< only bytes in savegames, for a value that is gone
	BOOL,
	I8,
	U8,
	I16,
	U16,
	I32,
	U32,
	TEXT,          ///< a `std::string`
	OPTIONAL_TEXT, ///< a `std::optional<std::string>`
	CHARACTER,     ///< a `std::string` that holds one character
};

/** The bytes of a number in memory and in savegames; 0 for texts. */
constexpr int VarTypeSize(VarType type)
{
	switch (type) {
		case VarType::BOOL:
		case VarType::I8:
		case VarType::U8: return 1;
		case VarType::I16:
		case VarType::U16: return 2;
		case VarType::I32:
		case VarType::U32: return 4;
		default: return 0;
	}
}

struct SettingDesc {
	const char *key;                ///< path of the value; the part before the first dot is its group in the file
	void *(*address)(void *object); ///< where the value is, in the record that the table belongs to or anywhere
	VarType type;
	const void *default_value; ///< where the default of a number is
	SettingKind kind;
	uint16_t length = 1; ///< elements of a list; bytes of a text with its end, 0 for any length; bytes of a gap
	const char *default_text = nullptr;
	int32_t minimum = 0;
	uint32_t maximum = 0;

	/* Named where a row has them. */
	uint16_t since = 0;            ///< first version of savegames with this row
	uint8_t storage = SAVED;       ///< a set of `SettingStorage`
	uint16_t until = 255;          ///< last version
	int32_t step = 0;              ///< of the arrows in the settings window; 0: it finds one itself
	bool quoted = false;           ///< the text stands in quotes in the configuration file
	const char *choices = nullptr; ///< names of the values or bits, separated by '|'
	uint16_t flags = SF_NONE;
	uint16_t text = 0;                                   ///< the caption
	bool (*on_change)(int32_t value) = nullptr;          ///< false refuses the new value
	int32_t (*convert)(std::string_view name) = nullptr; ///< knows names of older files; -1: unknown

	/** Whether the setting exists in this version of the game, not only in old savegames. */
	bool IsCurrent() const { return this->IsInVersion(SAVEGAME_VERSION); }
	constexpr bool IsInVersion(int version) const { return this->since <= version && version <= this->until; }
	constexpr bool IsSaved() const { return (this->storage & NOT_SAVED) == 0; }
	constexpr bool IsSynced() const { return (this->storage & NOT_SYNCED) == 0; }
	constexpr bool IsNumeric() const { return this->kind <= SK_MANY_OF_MANY && this->type != VarType::NONE; }
};

using SettingTable = std::span<const SettingDesc>;

extern const SettingTable _settings; ///< of a `GameSettings`, and of the client's windows and network
extern const SettingTable _misc_settings;
extern const SettingTable _music_settings;    ///< of a `MusicFileSettings`
extern const SettingTable _currency_settings; ///< of a `CurrencySpec`
extern const SettingTable _company_settings;  ///< of a `CompanySettings`
extern const SettingTable _gameopt_settings;  ///< of a `GameSettings`; for old files and savegames only

/** Difficulty values of old files and savegames, in the order of the first rows of `_settings`. */
inline constexpr int OLD_DIFFICULTY_VALUES = 18;
extern uint16_t _old_diff_custom[OLD_DIFFICULTY_VALUES];
