/**
 * The pass after loading, for games of this version.
 *
 * Invariant: each step may use what the steps before it have found. Scripts start last, when all is there that they may
 * ask for.
 */
#include "saveload/after_load.h"

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/log.h"
#include "cargo/subsidy.h"
#include "catalogue/texts.h"
#include "command/gamelog.h"
#include "command/outside.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "gfx/base_media.h"
#include "gfx/gfx_func.h"
#include "newgrf/grf_config.h"
#include "newgrf/grf_file.h"
#include "pathfinder/pathfinder.h"
#include "rail/rail.h"
#include "road/road_func.h"
#include "saveload/load_crash.h"
#include "saveload/view.h"
#include "settings/changed.h"
#include "settings/game_mode.h"
#include "settings/settings_type.h"
#include "settings/switch_mode.h"
#include "station/station.h"
#include "station/station_func.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "viewport/scene.h"
#include "window/window_system.h"
#include "worldgen/reset.h"

/** Whether this is a player's machine in a network game: it changes nothing on its own. */
static bool FollowsServer() { return _networking && !_network_server; }

/** A game that was paused for players of the last session goes on; one that was paused for a fault doesn't. */
static bool SettlePause()
{
	if (_network_dedicated && (_pause_mode & PM_PAUSED_ERROR) != 0) {
		DEBUG(net, 0, "The loading savegame was paused due to an error state.");
		DEBUG(net, 0, "  The savegame cannot be used for multiplayer!");
		return false;
	}
	if (!FollowsServer()) _pause_mode &= ~(PM_PAUSED_JOIN | PM_PAUSED_ACTIVE_CLIENTS);
	return true;
}

/** Finds the game's add-ons. Alone one may play without some of them, after a warning. */
static bool FindNewGRFs()
{
	const GRFListMatch found = IsGoodGRFConfigList();
	if (found == GRF_LIST_ALL_GOOD) return true;
	if (_networking) {
		SetSaveLoadError(TXT_NETWORK_REASON_NEWGRF_MISMATCH);
		return false;
	}
	if (found == GRF_LIST_COMPATIBLE) {
		_switch_mode_errorstr = TXT_NEWGRF_LOADED_COMPATIBLE;
	} else {
		_switch_mode_errorstr = TXT_NEWGRF_LOADED_MISSING;
		_pause_mode = PM_PAUSED_ERROR;
	}
	return true;
}

/** Files of former versions counted the parts of a day in smaller steps. */
static void RepairDate()
{
	constexpr unsigned OLD_DAY_FRACTIONS = 885;
	if (_date_fract >= DAY_TICKS) _date_fract /= OLD_DAY_FRACTIONS;
	SetDate(_date);
}

static void AfterLoadCompanies()
{
	if (!Company::IsValidID(COMPANY_FIRST) && !FollowsServer() && !_network_dedicated) DoStartupNewCompany(false);
	for (Company *c : Company::Iterate()) {
		c->rail_types = GetCompanyRailtypes(c->index);
		c->road_types = GetCompanyRoadtypes(c->index);
	}
}

bool AfterLoadGame()
{
	LoadCrashGuard guard;
	GamelogTestRevision();
	GamelogTestMode();
	if (!SettlePause()) return false;
	if (_settings_game.vehicle.road_side != 0) _settings_game.vehicle.road_side = 1;
	if (!FindNewGRFs()) return false;
	guard.TellNewGRFs();

	RepairDate();
	GfxLoadSprites();
	LoadStringWidthTable();
	CopyTempEngineData();

	if (_game_mode == GM_NORMAL && Town::GetNumItems() == 0) {
		SetSaveLoadError(TXT_SAVELOAD_REASON_NO_TOWN);
		return false;
	}

	NotifyTrackLayoutChange();
	AfterLoadCompanies();
	SettingsDisableElrail(_settings_game.vehicle.disable_elrails);
	ChooseDefaultRailType();

	AfterLoadLabelMaps();
	GamelogPrintDebug(1);
	ResetWindowSystem();
	SetupColoursAndInitialWindow();
	UpdateAllVirtCoords();
	ResetViewportAfterLoadGame();

	RecomputePrices();
	SetCachedEngineCounts();
	Station::RecomputeIndustriesNearForAll();
	RebuildSubsidisedSourceAndDestinationCache();
	UpdateAirportsNoise();
	ShowNewGRFError();
	return true;
}
