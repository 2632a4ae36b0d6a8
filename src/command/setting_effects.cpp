/**
 * What changes in the world with a setting.
 */
#include <utility>

#include "catalogue/texts/difficulty.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/news.h"
#include "command/outside.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "gfx/gfx_func.h"
#include "grid/tile_map.h"
#include "map/water_map.h"
#include "newgrf/reload.h"
#include "pathfinder/pathfinder.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "settings/difficulty.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_func.h"
#include "town/town_func.h"
#include "vehicle/engine.h"
#include "vehicle/livery.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"
#include "window/error.h"
#include "window/window.h"
#include "window/window_func.h"

bool RedrawScreen(int32_t)
{
	MarkWholeScreenDirty();
	return true;
}

/** Vehicles remember the colours in which they were drawn. */
bool LiveriesShownChanged(int32_t value)
{
	ResetVehicleColourMap();
	return RedrawScreen(value);
}

/** A value that differs from those of a level makes the level "custom". */
bool DifficultyChange(int32_t)
{
	DifficultySettings &difficulty = GetVisibleSettings().difficulty;
	const uint8_t level = std::exchange(difficulty.diff_level, DIFFICULTY_LEVEL_CUSTOM);
	if (_game_mode != GM_MENU) RecordSettingChange("difficulty.diff_level", level, difficulty.diff_level);
	if (_game_mode == GM_MENU && level != DIFFICULTY_LEVEL_CUSTOM) {
		ShowNote(TXT_DIFFICULTY_NOW_CUSTOM);
		SetWindowClassesDirty(WCL_SELECT_GAME);
	}

	/* The server has changed what this player is looking at; the window holds a copy. */
	if (_networking && FindWindowById(WCL_OPTIONS_DIALOG, 0) != nullptr) ShowGameDifficulty();
	return true;
}

bool DifficultyNoiseChange(int32_t value)
{
	if (_game_mode == GM_NORMAL) {
		UpdateAirportsNoise();
		if (_settings_game.economy.station_noise_level) InvalidateTownViewWindow(value);
	}
	return DifficultyChange(value);
}

bool DifficultyReset(int32_t level)
{
	SetDifficultyLevel(level, GetVisibleSettings().difficulty);
	SetWindowClassesDirty(WCL_SELECT_GAME); // it names the level
	return true;
}

bool CheckRoadSide(int32_t)
{
	if (_game_mode == GM_MENU || !RoadVehiclesAreBuilt()) return true;
	ShowErrorMessage(TXT_ERROR_SETTING_VEHICLES_EXIST, INVALID_STRING_ID, 0, 0);
	return false;
}

bool TrainAccelerationModelChanged(int32_t)
{
	for (Train *t : Train::Iterate()) {
		if (!t->IsFrontEngine()) continue;
		t->curve_speed_limit = t->GetCurveSpeedLimit();
		t->UpdateAcceleration();
	}
	return true;
}

bool TrainSlopeSteepnessChanged(int32_t)
{
	for (Train *t : Train::Iterate()) {
		if (t->IsFrontEngine()) t->CargoChanged();
	}
	return true;
}

bool UpdateConsists(int32_t)
{
	for (Train *t : Train::Iterate()) {
		if (t->IsFrontEngine() || t->IsFreeWagon()) t->ConsistChanged(true);
	}
	return true;
}

/** Engines get new numbers, which no vehicle may hold then. */
bool ChangeDynamicEngines(int32_t)
{
	if (_game_mode == GM_MENU) return true;
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->type >= VEH_COMPANY_END) continue;
		ShowErrorMessage(TXT_ERROR_SETTING_VEHICLES_EXIST, INVALID_STRING_ID, 0, 0);
		return false;
	}
	DeleteEngineNews();
	_engine_mngr.ResetToDefaultMapping();
	ReloadNewGRFData();
	return true;
}

bool StationCatchmentChanged(int32_t)
{
	Station::RecomputeIndustriesNearForAll();
	return true;
}

bool PopulationInLabelActive(int32_t)
{
	UpdateAllTownVirtCoords();
	return true;
}

/** Percent and days are not the same thing: the intervals begin anew. */
bool CheckInterval(int32_t in_percent)
{
	Company *company = _game_mode == GM_MENU ? nullptr : Company::GetIfValid(_current_company);
	VehicleDefaultSettings &defaults = (company == nullptr ? _settings_client.company : company->settings).vehicle;
	if (in_percent != 0) {
		constexpr uint16_t PERCENT = 50;
		defaults = {true, PERCENT, PERCENT, PERCENT, PERCENT};
	} else {
		defaults = {};
	}
	for (Vehicle *v : Vehicle::Iterate()) {
		const bool is_concerned = company != nullptr && v->owner == company->index && v->IsPrimaryVehicle();
		if (is_concerned) v->service_interval = GetUsualServiceInterval(v);
	}
	return InvalidateDetailsWindow(0);
}

namespace {

/** Whether ships or stations keep the north edges of the map from being taken away. */
bool AreNorthEdgesInUse()
{
	const auto is_edge = [](TileIndex tile) { return TileX(tile) == 0 || TileY(tile) == 0; };
	for (const Ship *ship : Ship::Iterate()) {
		if (is_edge(ship->tile)) return true;
	}
	for (const Station *station : Station::Iterate()) {
		if (is_edge(station->sign_tile)) return true;
	}
	/* Buoys have no sign of a station, but void tiles would swallow them. */
	for (unsigned x = 0; x < MapMaxX(); x++) {
		if (IsTileType(TileXY(x, 0), MP_STATION)) return true;
	}
	for (unsigned y = 0; y < MapMaxY(); y++) {
		if (IsTileType(TileXY(0, y), MP_STATION)) return true;
	}
	return false;
}

/** Whether all land ends before the edges, so that sea can surround it. */
bool IsSeaAround()
{
	const unsigned max_x = MapMaxX();
	const unsigned max_y = MapMaxY();
	for (unsigned x = 0; x < max_x; x++) {
		if (TileHeight(TileXY(x, 1)) != 0) return false;
		if (x > 0 && (!IsTileType(TileXY(x, max_y - 1), MP_WATER) || TileHeight(TileXY(x, max_y)) != 0)) return false;
	}
	for (unsigned y = 0; y < max_y; y++) {
		if (TileHeight(TileXY(1, y)) != 0) return false;
		if (y > 0 && (!IsTileType(TileXY(max_x - 1, y), MP_WATER) || TileHeight(TileXY(max_x, y)) != 0)) return false;
	}
	return true;
}

void MakeSeaEdge(TileIndex tile)
{
	SetTileHeight(tile, 0);
	MakeSea(tile);
}

} // namespace

/** The north edges are void while land may reach the edges, and sea while it may not. */
bool CheckFreeformEdges(int32_t freeform)
{
	if (_game_mode == GM_MENU) return true;

	if (freeform != 0) {
		if (AreNorthEdgesInUse()) {
			ShowErrorMessage(TXT_ERROR_MAP_EDGE_NOT_EMPTY, INVALID_STRING_ID, 0, 0);
			return false;
		}
		for (unsigned x = 0; x <= MapMaxX(); x++) MakeVoid(TileXY(x, 0));
		for (unsigned y = 0; y <= MapMaxY(); y++) MakeVoid(TileXY(0, y));
	} else {
		if (!IsSeaAround()) {
			ShowErrorMessage(TXT_ERROR_MAP_EDGE_NOT_WATER, INVALID_STRING_ID, 0, 0);
			return false;
		}
		for (unsigned x = 0; x < MapMaxX(); x++) MakeSeaEdge(TileXY(x, 0));
		for (unsigned y = 0; y < MapMaxY(); y++) MakeSeaEdge(TileXY(0, y));
	}
	NotifyNewWaterways();
	MarkWholeScreenDirty();
	return true;
}
