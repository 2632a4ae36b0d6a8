/**
 * The game's tables around the loading of add-ons.
 *
 * Before the first file, everything that add-ons can change goes back to what the game brings itself; after the last
 * one, what they defined becomes part of the game. Nothing else is left of an earlier loading.
 */
#include "base/date_func.h"
#include "cargo/cargotype.h"
#include "command/gamelog.h"
#include "command/outside.h"
#include "company/economy.h"
#include "industry/industrytype.h"
#include "map/bridge.h"
#include "map/snow_line.h"
#include "newgrf/file_numbers.h"
#include "newgrf/houses.h"
#include "newgrf/infrastructure.h"
#include "newgrf/loader.h"
#include "newgrf/properties.h"
#include "newgrf/spritegroup.h"
#include "newgrf/station_spec.h"
#include "newgrf/texts.h"
#include "newgrf/townnames.h"
#include "rail/rail.h"
#include "settings/currency.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "settings/setting_desc.h"
#include "settings/setting_value.h"
#include "sound/sound_pool.h"
#include "town/house.h"
#include "vehicle/engine.h"

/** What could be changed since, or is everybody's own, is as it was for the one who began. */
static void RestoreFirstSettings()
{
	for (const SettingDesc &row : _settings) {
		if ((row.flags & SF_READ_BY_ADDONS) == 0) continue;
		const std::optional<int32_t> first = GamelogGetFirstValue(row.key);
		if (first.has_value()) Write_ValidateSetting(row.address(&_settings_game), row, *first);
	}
	_settings_game.construction.signal_side = GameSettings().construction.signal_side;
}

StartOfGameTime::StartOfGameTime()
	: date(_date), date_fract(_date_fract), tick_counter(_tick_counter), display_opt(_display_opt)
{
	if (!_networking) return;
	this->settings = std::make_unique<GameSettings>(_settings_game);
	RestoreFirstSettings();
	SetDate(ConvertYMDToDate(_settings_game.game_creation.starting_year, 0, 1));
	_date_fract = 0;
	_tick_counter = 0;
	_display_opt = 0;
}

StartOfGameTime::~StartOfGameTime()
{
	SetDate(this->date);
	_date_fract = this->date_fract;
	_tick_counter = this->tick_counter;
	_display_opt = this->display_opt;
	if (this->settings != nullptr) _settings_game = *this->settings;
}

void ResetNewGRFData()
{
	CleanUpStrings();
	ForgetWaitingTexts();
	CleanUpGRFTownNames();
	SetupEngines();
	ResetBridges();
	ResetRailTypes();
	ResetEngineData();
	ResetGenericCallbacks();
	ResetPriceBaseMultipliers();
	ResetCurrencies(true);
	ResetHouses();
	ForgetHouseClasses();
	ResetIndustries();
	ResetStationClasses();
	_water_feature = {};
	ClearSnowLine();

	_grf_files.clear();
	_cur_grffile = nullptr;
	for (const std::unique_ptr<GRFConfig> &config : _grfconfig) {
		if ((config->flags & GRF_FLAG_COPY) == 0) config->error.reset();
	}

	SetupCargoForClimate(GetClimate());
	_loaded_newgrf_features = {};
	_misc_grf_features = 0;
	ForgetLastEngines();
	InitializeSoundPool();
	_spritegroup_pool.CleanPool();
}
