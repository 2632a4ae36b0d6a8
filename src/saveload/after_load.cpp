/**
 * The pass after loading: the steps of `load_steps.inc`, and those of them that belong nowhere else.
 */
#include "saveload/after_load.h"

#include "base/date_func.h"
#include "base/log.h"
#include "cargo/subsidy.h"
#include "catalogue/texts/network.h"
#include "catalogue/texts/newgrf.h"
#include "catalogue/texts/saveload.h"
#include "command/gamelog.h"
#include "command/outside.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "company/sign.h"
#include "gfx/base_media.h"
#include "gfx/gfx_func.h"
#include "grid/tile_map.h"
#include "industry/industry.h"
#include "map/tunnel_map.h"
#include "newgrf/grf_config.h"
#include "newgrf/reload.h"
#include "pathfinder/pathfinder.h"
#include "rail/rail.h"
#include "road/road_func.h"
#include "saveload/check.h"
#include "saveload/chunks.h"
#include "saveload/convert.h"
#include "saveload/load_crash.h"
#include "saveload/old_names.h"
#include "saveload/saveload_func.h"
#include "saveload/view.h"
#include "settings/changed.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/waypoint.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "viewport/scene.h"
#include "window/window_func.h"
#include "window/window_system.h"
#include "worldgen/reset.h"

/* The log of the game. */

static void LogOldVersion(const SavegameVersion &from)
{
	GamelogOldver(from.type, from.type == SGT_QVXD ? from.Number() : from.kzop_version);
}

static void LogNewGRFs() { GamelogGRFAddList(_grfconfig); }
static void PrintGamelog() { GamelogPrintDebug(1); }

/* Settings and globals. */

/** A game that was paused for players of the last session goes on; one that was paused for a fault doesn't. */
static void SettlePause()
{
	if (_network_dedicated && (_pause_mode & PM_PAUSED_ERROR) != 0) {
		DEBUG(net, 0, "The loading savegame was paused due to an error state.");
		DEBUG(net, 0, "  The savegame cannot be used for multiplayer!");
		SlError(TXT_SAVELOAD_REASON_INTERNAL, "paused due to an error state");
	}
	if (!FollowsServer()) _pause_mode &= ~(PM_PAUSED_JOIN | PM_PAUSED_ACTIVE_CLIENTS);
}

/** Whether a game was paused by its player was once told by another number. */
static void SettleOldPause()
{
	constexpr uint8_t OLD_PAUSED = 2;
	_pause_mode = _pause_mode == OLD_PAUSED ? PM_PAUSED_NORMAL : PM_UNPAUSED;
}

static void SettleRoadSide()
{
	if (_settings_game.vehicle.road_side != 0) _settings_game.vehicle.road_side = 1;
}

static void SettleElectricRails() { SettingsDisableElrail(_settings_game.vehicle.disable_elrails); }

/** Finds the game's add-ons. Alone one may play without some of them, after a warning. */
static void FindNewGRFs()
{
	const GRFListMatch found = IsGoodGRFConfigList();
	if (found == GRF_LIST_ALL_GOOD) return;
	if (_networking) SlError(TXT_NETWORK_REASON_NEWGRF_MISMATCH);
	if (found == GRF_LIST_COMPATIBLE) {
		_load_warning = TXT_NEWGRF_LOADED_COMPATIBLE;
	} else {
		_load_warning = TXT_NEWGRF_LOADED_MISSING;
		_pause_mode = PM_PAUSED_ERROR;
	}
}

/** Old versions counted the parts of a day in smaller steps, and some later ones still did so in their files. */
static void SettleDate(const SavegameVersion &from)
{
	constexpr unsigned OLD_DAY_FRACTIONS = 885;
	if (from.IsOlderThan(11, 1) || _date_fract >= DAY_TICKS) _date_fract /= OLD_DAY_FRACTIONS;
	SetDate(_date);
}

/* The world. */

static void RebuildVehicles() { AfterLoadVehicles(true); }

static void RequireTown()
{
	if (_game_mode == GM_NORMAL && Town::GetNumItems() == 0) SlError(TXT_SAVELOAD_REASON_NO_TOWN);
}

/** Somebody must be there to play. */
static void FoundFirstCompany()
{
	if (_game_mode == GM_EDITOR || Company::IsValidID(COMPANY_FIRST)) return;
	if (!FollowsServer() && !_network_dedicated) DoStartupNewCompany(false);
}

static void AfterLoadCompanies()
{
	for (Company *c : Company::Iterate()) {
		c->rail_types = GetCompanyRailtypes(c->index);
		c->road_types = GetCompanyRoadtypes(c->index);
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

/* The pass. */

static void RunStep(void (*step)(), const SavegameVersion &) { step(); }
static void RunStep(void (*step)(const SavegameVersion &from), const SavegameVersion &from) { step(from); }

/** A step that takes a tile, and perhaps the version, gets all of them. */
template <class... From>
static void RunStep(void (*step)(TileIndex tile, From...), [[maybe_unused]] const SavegameVersion &from)
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) step(tile, static_cast<From>(from)...);
}
/** The same for the objects of a pool. */
template <class T, class... From>
static void RunStep(void (*step)(T *object, From...), [[maybe_unused]] const SavegameVersion &from)
{
	for (T *object : T::Iterate()) step(object, static_cast<From>(from)...);
}

namespace {

struct LoadStep {
	VersionRange versions;
	void (*run)(const SavegameVersion &from);
};

} // namespace

static constexpr LoadStep LOAD_STEPS[] = {
#define STEP(versions, function) {versions, [](const SavegameVersion &from) { RunStep(function, from); }},
#define CONVERSION(versions, function, ...) STEP(versions, function)
#include "saveload/load_steps.inc"
#undef CONVERSION
#undef STEP
};

void AfterLoadGame(const SavegameVersion &from)
{
	const LoadCrashGuard guard;
	for (const LoadStep &step : LOAD_STEPS) {
		if (step.versions.Has(from)) step.run(from);
	}
}

/** Trains that stand on the line because nothing pulls them. */
static std::vector<Train *> FindTrainsWithoutPower()
{
	std::vector<Train *> trains;
	for (Train *t : Train::Iterate()) {
		if (t->IsFrontEngine() && t->IsStopped() && t->consist_power == 0 && !t->IsInDepot()) trains.push_back(t);
	}
	return trains;
}

void ReloadNewGRFData()
{
	const std::vector<uint32_t> rail_types = GetRailTypeLabels();
	const std::vector<Train *> without_power = FindTrainsWithoutPower();
	GfxLoadSprites();
	KeepRailTypes(rail_types);
	LoadStringWidthTable();
	RecomputePrices();
	ResetVehiclePosHash();
	AfterLoadVehicles(false);
	StartupEngines();
	SettleElectricRails();
	for (Train *t : without_power) {
		if (t->consist_power != 0) t->status &= ~VS_STOPPED;
	}
	ChooseDefaultRailType(); // that of an open toolbar may have gone
	SetCachedEngineCounts();
	AfterLoadStations();
	UpdateHousesAndTowns();
	ZodiNotifyTrackLayoutChange(); // rails and bridges may have other speeds, and platforms other gaps
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		InvalidateWindowData(WCL_COMPANY_LIVERY, company);
	}
	MarkWholeScreenDirty();
	CheckTrainsLengths();
}
