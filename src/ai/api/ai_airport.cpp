/*
 * Answers a script's questions about airport types and the airports on the map, and turns its
 * wishes to build or remove one into commands. Questions about a type go through FindSpec, or
 * through FindAvailableSpec where the type must be buildable now. Questions about a station's
 * airport go through FindAirport or FindOwnAirport. These helpers return null for whatever doesn't
 * exist or isn't the script's business, and the public methods turn that into -1, false or an
 * invalid constant.
 */
#include "ai/api/ai_airport.h"

#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/economy.h"
#include "script/scrmem.h"
#include "settings/game_settings.h"
#include "station/port_cmd.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "town/town.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIAirport),
	CONSTANT(AIAirport, AT_SMALL),
	CONSTANT(AIAirport, AT_LARGE),
	CONSTANT(AIAirport, AT_METROPOLITAN),
	CONSTANT(AIAirport, AT_INTERNATIONAL),
	CONSTANT(AIAirport, AT_COMMUTER),
	CONSTANT(AIAirport, AT_INTERCON),
	CONSTANT(AIAirport, AT_HELIPORT),
	CONSTANT(AIAirport, AT_HELISTATION),
	CONSTANT(AIAirport, AT_HELIDEPOT),
	CONSTANT(AIAirport, AT_INVALID),
	CONSTANT(AIAirport, PT_HELICOPTER),
	CONSTANT(AIAirport, PT_SMALL_PLANE),
	CONSTANT(AIAirport, PT_BIG_PLANE),
	CONSTANT(AIAirport, PT_INVALID),
	METHOD(AIAirport, IsValidAirportType),
	METHOD(AIAirport, IsAirportInformationAvailable),
	METHOD(AIAirport, GetPrice),
	METHOD(AIAirport, IsHangarTile),
	METHOD(AIAirport, IsAirportTile),
	METHOD(AIAirport, GetAirportWidth),
	METHOD(AIAirport, GetAirportHeight),
	METHOD(AIAirport, GetAirportCoverageRadius),
	METHOD(AIAirport, GetNumHangars),
	METHOD(AIAirport, GetHangarOfAirport),
	METHOD(AIAirport, BuildAirport),
	METHOD(AIAirport, RemoveAirport),
	METHOD(AIAirport, GetAirportType),
	METHOD(AIAirport, GetNoiseLevelIncrease),
	METHOD(AIAirport, GetNearestTown),
};

/** A type that can be built in some years; null when there is none. */
const AirportSpec *FindSpec(int32_t type)
{
	// The range is checked before the cast, since 256 would otherwise wrap to 0 and pass for a
	// real type.
	return IsInsideMM(type, 0, NUM_AIRPORTS) ? AirportSpec::Get(static_cast<uint8_t>(type)) : nullptr;
}

/** The same for one that can be built now. */
const AirportSpec *FindAvailableSpec(int32_t type)
{
	const AirportSpec *spec = FindSpec(type);
	return spec != nullptr && spec->IsAvailable() ? spec : nullptr;
}

/** The station on a tile, if the script may know it and it has an airport; else null. */
const Station *FindAirport(TileIndex tile)
{
	// Only a station tile holds a station index, so the kind of tile is checked before the index
	// is read.
	if (!IsValidTile(tile) || !IsTileType(tile, MP_STATION)) return nullptr;
	const Station *st = KnownStation(GetStationIndex(tile));
	return st != nullptr && st->airport_tile != INVALID_TILE ? st : nullptr;
}

/** The same without oil rigs. */
const Station *FindOwnAirport(TileIndex tile)
{
	// An oil rig gets through FindAirport, but the company doesn't own it; comparing the owner
	// drops it.
	const Station *st = FindAirport(tile);
	return st != nullptr && st->owner == _current_company ? st : nullptr;
}

// The script pays for the search by the size of the town pool, before it starts. Callers check
// `spec` and `tile` first; nothing is checked here.
const Town *FindTown(const AirportSpec *spec, TileIndex tile)
{
	_scr_account->Charge(Town::GetPoolSize());
	return AirportGetNearestTown(spec, tile);
}

} // namespace

const ApiClass AIAirport::script_class("AIAirport", MEMBERS);

/* ---- Types ---- */

bool AIAirport::IsValidAirportType(int32_t type) { return FindAvailableSpec(type) != nullptr; }
bool AIAirport::IsAirportInformationAvailable(int32_t type) { return FindSpec(type) != nullptr; }

// The base price is taken once per tile: a type of 4 by 3 tiles costs 12 times
// `_price[BPR_AIRPORT_BUILD]`.
Money AIAirport::GetPrice(int32_t type)
{
	const AirportSpec *spec = FindAvailableSpec(type);
	return spec != nullptr ? _price[BPR_AIRPORT_BUILD] * spec->size_x * spec->size_y : Money(-1);
}

// Goes by FindSpec, so the size is also told for types that can't be built this year, while
// GetPrice gives -1 for them.
int32_t AIAirport::GetAirportWidth(int32_t type)
{
	const AirportSpec *spec = FindSpec(type);
	return spec != nullptr ? spec->size_x : -1;
}

int32_t AIAirport::GetAirportHeight(int32_t type)
{
	const AirportSpec *spec = FindSpec(type);
	return spec != nullptr ? spec->size_y : -1;
}

int32_t AIAirport::GetAirportCoverageRadius(int32_t type)
{
	const AirportSpec *spec = FindSpec(type);
	return spec != nullptr ? static_cast<int32_t>(spec->GetCatchmentRadius()) : -1;
}

/* ---- Airports on the map ---- */

bool AIAirport::IsAirportTile(TileIndex tile) { return IsValidTile(tile) && ::IsAirportTile(tile); }
// Without `::` this is the class's own IsAirportTile, which checks the tile as well; so IsHangar
// is asked about airport tiles only.
bool AIAirport::IsHangarTile(TileIndex tile) { return IsAirportTile(tile) && IsHangar(tile); }

// Any tile of the station will do, even one outside the airport itself, because the type is read
// from the station.
AIAirport::AirportType AIAirport::GetAirportType(TileIndex tile)
{
	const Station *st = FindAirport(tile);
	return st != nullptr ? static_cast<AirportType>(st->airport_type) : AT_INVALID;
}

// 0 and -1 differ: 0 is an own airport whose type has no hangar, -1 means that no own airport was
// found.
int32_t AIAirport::GetNumHangars(TileIndex tile)
{
	const Station *st = FindOwnAirport(tile);
	return st != nullptr ? static_cast<int32_t>(AirportSpec::Get(st->airport_type)->depot_table.size()) : -1;
}

TileIndex AIAirport::GetHangarOfAirport(TileIndex tile)
{
	// Covers both -1 and 0. After it the station can't be null and `depot_table` has a first
	// entry, which the next lines rely on.
	if (GetNumHangars(tile) <= 0) return INVALID_TILE;
	const Station *st = FindOwnAirport(tile);
	// The table holds offsets from `airport_tile`, so the first one has to be added to it to give
	// a tile on the map.
	return st->airport_tile + ToTileIndexDiff(AirportSpec::Get(st->airport_type)->depot_table.front());
}

/* ---- Building ---- */

TownID AIAirport::GetNearestTown(TileIndex tile, int32_t type)
{
	// A type outside its years is accepted here, unlike in GetNoiseLevelIncrease. With a bad type
	// or tile no search takes place, and none is charged.
	const AirportSpec *spec = FindSpec(type);
	const Town *town = spec != nullptr && IsValidTile(tile) ? FindTown(spec, tile) : nullptr;
	return town != nullptr ? town->index : INVALID_TOWN;
}

int32_t AIAirport::GetNoiseLevelIncrease(TileIndex tile, int32_t type)
{
	const AirportSpec *spec = FindAvailableSpec(type);
	if (spec == nullptr || !IsValidTile(tile)) return -1;
	// Answered before FindTown, so the script doesn't pay for a search whose result wouldn't
	// matter.
	if (!_settings_game.economy.station_noise_level) return 1;
	const Town *town = FindTown(spec, tile);
	return town != nullptr ? GetAirportNoiseLevelForTown(spec, town->centre_tile, tile) : -1;
}

bool AIAirport::BuildAirport(TileIndex tile, int32_t type, StationID station_id)
{
	// The type has to pass before the next line narrows it to 8 bits.
	if (!Require(IsValidTile(tile) && IsValidAirportType(type) && CanJoinStation(station_id))) return false;
	const AirportToBuild what = {static_cast<uint8_t>(type), GetStationToJoin(station_id)};
	return DoCommand(tile, what, CMD_BUILD_AIRPORT);
}

bool AIAirport::RemoveAirport(TileIndex tile)
{
	return Require(IsAirportTile(tile)) && DoCommand(tile, {}, CMD_LANDSCAPE_CLEAR);
}
