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
#include "cargo/cargopacket.h"
#include "cargo/subsidy.h"
#include "catalogue/texts.h"
#include "command/gamelog.h"
#include "command/outside.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "company/players.h"
#include "files/file_to_saveload.h"
#include "gfx/base_media.h"
#include "gfx/gfx_func.h"
#include "grid/tile_map.h"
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
#include "vehicle/vehicle_position.h"
#include "viewport/scene.h"
#include "window/window_func.h"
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

/** Somebody must be there to play. */
static void FoundFirstCompany()
{
	if (!Company::IsValidID(COMPANY_FIRST) && !FollowsServer() && !_network_dedicated) DoStartupNewCompany(false);
}

static void AfterLoadCompanies()
{
	for (Company *c : Company::Iterate()) {
		c->rail_types = GetCompanyRailtypes(c->index);
		c->road_types = GetCompanyRoadtypes(c->index);
		/* Those of a scenario begin on the day when it is played. */
		if (_file_to_saveload.type == FILE_SCENARIO && c->founding_year != 0) c->founding_year = _cur_year;
	}
}

static void AfterLoadTiles()
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsTileType(tile, MP_VOID)) SetTropicZone(tile, TROPICZONE_NORMAL);
	}
}

/** What players see of the game. */
static void AfterLoadWindows()
{
	ResetWindowSystem();
	SetupColoursAndInitialWindow();
	UpdateAllVirtCoords();
	ResetViewportAfterLoadGame();
}

/** What is remembered for speed. */
static void UpdateCaches()
{
	RecomputePrices();
	SetCachedEngineCounts();
	Station::RecomputeIndustriesNearForAll();
	RebuildSubsidisedSourceAndDestinationCache();
	UpdateAirportsNoise();
	CheckTrainsLengths();
}

static void StartScripts()
{
	for (const Company *c : Company::Iterate()) {
		if (c->is_ai && c->ai_script == nullptr) StartComputerPlayer(c->index);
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

	ConnectMultiheadedTrains();
	CargoPacket::AfterLoad();
	AfterLoadVehicles(true);
	if (_game_mode == GM_NORMAL && Town::GetNumItems() == 0) {
		SetSaveLoadError(TXT_SAVELOAD_REASON_NO_TOWN);
		return false;
	}
	FoundFirstCompany();
	AfterLoadCargoPayments();
	AfterLoadStationTiles();

	NotifyTrackLayoutChange();
	AfterLoadCompanies();
	AfterLoadStations();
	SettingsDisableElrail(_settings_game.vehicle.disable_elrails);
	ChooseDefaultRailType();
	UpdateHousesAndTowns();
	AfterLoadTiles();
	RescueLostAircraft();

	AfterLoadRoadStops();
	AfterLoadLabelMaps();
	GamelogPrintDebug(1);
	AfterLoadWindows();
	UpdateCaches();
	ShowNewGRFError();
	ShowAIDebugWindowIfAIError();
	StartScripts();
	return true;
}

void ReloadNewGRFData()
{
	GfxLoadSprites();
	LoadStringWidthTable();
	RecomputePrices();
	ResetVehiclePosHash();
	AfterLoadVehicles(false);
	StartupEngines();
	SetCachedEngineCounts();
	AfterLoadStations();
	UpdateHousesAndTowns();
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		InvalidateWindowData(WCL_COMPANY_LIVERY, company);
	}
	MarkWholeScreenDirty();
	CheckTrainsLengths();
}
