/*
 * Lets a script read settings of the game and of its own company as numbers by name, where IsValid
 * guards GetValue, and ask which vehicle types computer players may not have.
 */
#include "ai/api/ai_game_settings.h"

#include "ai/script_convert.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "script/scrmem.h"
#include "settings/find_setting.h"
#include "settings/game_settings.h"
#include "settings/setting_value.h"
#include "vehicle/vehicle_type.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIGameSettings),
	METHOD(AIGameSettings, IsValid),
	METHOD(AIGameSettings, GetValue),
	METHOD(AIGameSettings, IsDisabledVehicleType),
};

} // namespace

const ApiClass AIGameSettings::script_class("AIGameSettings", MEMBERS);

bool AIGameSettings::IsValid(const std::string &setting)
{
	constexpr int SEARCH_DELAY = 250; // through all settings
	// The delay comes before the search, so unknown names cost as much as known ones, and GetValue
	// pays it too by calling here.
	_scr_account->Delay(SEARCH_DELAY);
	const SettingDesc *row = GetSettingFromName(setting);
	return row != nullptr && row->kind != SK_STRING;
}

int32_t AIGameSettings::GetValue(const std::string &setting)
{
	if (!IsValid(setting)) return -1;
	const SettingDesc *row = GetSettingFromName(setting);
	void *record = &_settings_game;
	// The row finds its value relative to a record, so a company setting must be read from the
	// company's settings, not from the game's.
	if (IsCompanySetting(*row)) record = &Company::Get(_current_company)->settings;
	return static_cast<int32_t>(ReadSetting(row->address(record), *row));
}

bool AIGameSettings::IsDisabledVehicleType(int32_t vehicle_type)
{
	const AISettings &settings = _settings_game.ai;
	switch (vehicle_type) {
		case VEH_TRAIN: return settings.ai_disable_veh_train;
		case VEH_ROAD: return settings.ai_disable_veh_roadveh;
		case VEH_SHIP: return settings.ai_disable_veh_ship;
		case VEH_AIRCRAFT: return settings.ai_disable_veh_aircraft;
		// A number that is none of these types counts as disabled.
		default: return true;
	}
}
