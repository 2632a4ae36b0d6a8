/*
 * Turns the numbers that a script passes into objects, prices and directions, and tells whether an
 * action may go on. The Known functions answer with null and leave the last error alone; an error
 * is recorded only when a result goes through Require. Stations, vehicles, engines and groups are
 * judged by _current_company, so the same number can be known to one script and unknown to
 * another.
 */
#include "ai/api/checks.h"

#include <algorithm>

#include "ai/ai_storage.h"
#include "ai/api/ai_station.h"
#include "cargo/cargotype.h"
#include "command/acting.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "grid/tile_map.h"
#include "grid/tilearea_type.h"
#include "rail/rail.h"
#include "road/road_func.h"
#include "script/scrmem.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/train/train.h"

bool Require(bool met, uint32_t error)
{
	// A met condition leaves an earlier error in place, so last_error doesn't show that the latest
	// check failed.
	if (!met) AIObject::GetStorage().last_error = error;
	return met;
}

bool RequireName(const std::optional<std::string> &name)
{
	// The test for null has to come first: && stops there, before size() reads the text. The limit
	// counts bytes, not letters.
	return Require(name && !name->empty()) &&
		   Require(name->size() <= MAX_NAME_LENGTH, AIError::ERR_PRECONDITION_STRING_TOO_LONG);
}

const Company *KnownCompany(int32_t company)
{
	return Company::GetIfValid(company == OWN_COMPANY ? _current_company : company);
}

const CargoSpec *KnownCargo(CargoID cargo)
{
	return cargo < NUM_CARGO && CargoSpec::Get(cargo)->IsValid() ? CargoSpec::Get(cargo) : nullptr;
}

const BaseStation *KnownBaseStation(StationID station)
{
	const BaseStation *st = BaseStation::GetIfValid(station);
	return st != nullptr && (st->owner == _current_company || st->owner == OWNER_NONE) ? st : nullptr;
}

const Station *KnownStation(StationID station) { return Station::From(KnownBaseStation(station)); }
const Waypoint *KnownWaypoint(StationID waypoint) { return Waypoint::From(KnownBaseStation(waypoint)); }

const Vehicle *KnownVehicle(VehicleID vehicle)
{
	const Vehicle *v = Vehicle::GetIfValid(vehicle);
	if (v == nullptr || v->owner != _current_company) return nullptr;
	// The owner isn't enough, since a wagon within a train has one too; it is neither primary nor
	// free, and gives null. The type is tested before Train::From, which is meant for trains only.
	return v->IsPrimaryVehicle() || (v->type == VEH_TRAIN && Train::From(v)->IsFreeWagon()) ? v : nullptr;
}

const Engine *KnownEngine(EngineID engine)
{
	const Engine *e = Engine::GetIfValid(engine);
	if (e == nullptr) return nullptr;
	return CanBuyEngine(engine) || GetGroupNumEngines(_current_company, ALL_GROUP, engine) > 0 ? e : nullptr;
}

const Group *KnownGroup(uint32_t group)
{
	const Group *g = Group::GetIfValid(group);
	return g != nullptr && g->owner == _current_company ? g : nullptr;
}

bool CanBuyEngine(EngineID engine)
{
	const Engine *e = Engine::GetIfValid(engine);
	return e != nullptr && IsEngineBuildable(engine, e->type, _current_company);
}

bool CanUseRailType(int32_t rail_type)
{
	// The range is tested on the plain integer, so that -1 or RAILTYPE_END never gets cast to a
	// RailType.
	return IsInsideMM(rail_type, 0, RAILTYPE_END) && ValParamRailtype(static_cast<RailType>(rail_type));
}

bool CanUseRoadType(int32_t road_type)
{
	return IsInsideMM(road_type, 0, ROADTYPE_END) && ValParamRoadType(static_cast<RoadType>(road_type));
}

DiagDirection FindDirection(TileIndex from, TileIndex to)
{
	if (!IsValidTile(from) || !IsValidTile(to) || from == to) return INVALID_DIAGDIR;
	// In a row with equal y the index grows with x: from x 3 to x 7 gives DIAGDIR_SW, the way back
	// DIAGDIR_NE. The tiles needn't touch, unlike those of FindEdge.
	if (TileY(from) == TileY(to)) return from < to ? DIAGDIR_SW : DIAGDIR_NE;
	if (TileX(from) == TileX(to)) return from < to ? DIAGDIR_SE : DIAGDIR_NW;
	return INVALID_DIAGDIR;
}

DiagDirection FindEdge(TileIndex tile, TileIndex neighbour)
{
	return IsValidTile(tile) && IsValidTile(neighbour) ? DiagdirBetweenTiles(tile, neighbour) : INVALID_DIAGDIR;
}

void ChargeForTiles(size_t tiles, size_t work) { _scr_account->Charge(tiles * work); }
// Widening the first factor makes the whole product a size_t. An area of 10 by 20 tiles with
// TRYING_A_TILE books 200 * 32 = 6400.
void ChargeForTiles(const TileArea &area, size_t work) { ChargeForTiles(size_t{area.w} * area.h, work); }

Money FindPrice(std::span<const Price> prices, int32_t number)
{
	return IsInsideMM(number, 0, prices.size()) ? GetPrice(prices[number], 1, nullptr) : Money(-1);
}

int GetStationRadius(int32_t radius)
{
	constexpr int SAME_FOR_ALL = 4;
	const int farthest = static_cast<int>(std::max(MapSizeX(), MapSizeY()));
	// With modified_catchment, a radius of 1000 on a map of 256 by 512 tiles becomes 512; without
	// it, the result is 4 whatever the script gave.
	return _settings_game.station.modified_catchment ? std::min(radius, farthest) : SAME_FOR_ALL;
}

bool CanJoinStation(StationID station)
{
	return station == AIBaseStation::STATION_NEW || station == AIBaseStation::STATION_JOIN_ADJACENT ||
		   KnownStation(station) != nullptr;
}

StationToJoin GetStationToJoin(StationID station)
{
	// An unknown station yields INVALID_STATION just as a new one does, so callers have to ask
	// CanJoinStation first to tell them apart.
	return {
		KnownStation(station) != nullptr ? station : INVALID_STATION, station != AIBaseStation::STATION_JOIN_ADJACENT};
}
