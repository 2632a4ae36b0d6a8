/**
 * Roads, bridges and tunnels of old savegames.
 *
 * A road had its kind, its owners and its ground in other bytes, and the tiles below a bridge were parts of the bridge.
 * The steps follow each other: each one reads bytes as the one before it has left them.
 */
#include <optional>

#include "base/random_func.h"
#include "grid/slope_func.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "road/road_func.h"
#include "saveload/archive.h"
#include "saveload/convert.h"
#include "station/station_map.h"
#include "town/town_func.h"
#include "town/town_map.h"
#include "vehicle/train/train.h"

/** Where the kind of a road stood. */
static RoadTileType GetOldRoadTileType(TileIndex tile) { return static_cast<RoadTileType>(GB(_m[tile].m5, 4, 2)); }

/* Owners. */

void GiveRoadsToTowns(TileIndex tile)
{
	if (!IsTileType(tile, MP_ROAD) && !IsTileType(tile, MP_TUNNELBRIDGE)) return;
	const bool is_crossing = IsTileType(tile, MP_ROAD) && GetOldRoadTileType(tile) == ROAD_TILE_CROSSING;
	if (is_crossing && HasBit(_m[tile].m3, 7)) _m[tile].m3 = OWNER_TOWN;
	if (HasBit(_m[tile].m1, 7)) _m[tile].m1 = OWNER_TOWN;
}

void FindTownOfTile(TileIndex tile)
{
	if (IsTileType(tile, MP_HOUSE)) {
		_m[tile].m4 = GB(_m[tile].m2, 0, 8);
		SetTownIndex(tile, FindNearestTown(tile));
	} else if (IsTileType(tile, MP_ROAD)) {
		_m[tile].m4 |= GB(_m[tile].m2, 0, 4) << 4;
		const uint8_t owner = GetOldRoadTileType(tile) == ROAD_TILE_CROSSING ? _m[tile].m3 : _m[tile].m1;
		SetTownIndex(tile, owner == OWNER_TOWN ? FindNearestTown(tile) : 0);
	}
}

void FindTownsOfRoads() { UpdateNearestTownForRoadTiles(false); }

/* Road types. */

/** What a tunnel or a bridge's ramp carries; nothing for the parts between two ramps, which were tiles, too. */
static std::optional<TransportType> GetOldTransport(TileIndex tile, const SavegameVersion &from)
{
	if (!from.IsOlderThan(42) || !IsBridge(tile)) return GetTunnelBridgeTransportType(tile);
	if (HasBit(_m[tile].m5, 6)) return std::nullopt;
	return static_cast<TransportType>(GB(_m[tile].m5, 1, 2));
}

/** Its kind moves up, to make room for ways that are closed, and the pieces of trams come beside those of the road. */
static void SetRoadTypesOfRoad(TileIndex tile)
{
	uint8_t &m5 = _m[tile].m5;
	const RoadTileType kind = GetOldRoadTileType(tile);
	SB(m5, 6, 2, kind);
	switch (kind) {
		case ROAD_TILE_NORMAL:
			_m[tile].m4 = GB(m5, 0, 4);
			SB(_m[tile].m6, 2, 4, 0);
			break;
		case ROAD_TILE_CROSSING: SB(_m[tile].m4, 5, 2, GB(m5, 2, 2)); break;
		case ROAD_TILE_DEPOT: return;
		default: SlErrorCorrupt("Invalid road tile type");
	}
	SB(m5, 0, 4, OWNER_TOWN); // nobody has trams
}

void ConvertRoadTypes(TileIndex tile, const SavegameVersion &from)
{
	if (IsTileType(tile, MP_ROAD)) {
		SetRoadTypesOfRoad(tile);
	} else if (IsTileType(tile, MP_TUNNELBRIDGE)) {
		if (GetOldTransport(tile, from) != TRANSPORT_ROAD) return;
	} else if (!IsRoadStopTile(tile)) {
		return;
	}
	SetRoadTypes(tile, ROADTYPES_ROAD);
}

/** Moves what a tile has where it belongs today; what belongs nowhere any more is cleared. */
static void SetOwnersOfRoad(TileIndex tile)
{
	const Tile old = _m[tile];
	const uint8_t types = GB(_me[tile].m7, 6, 2) << 6 | GB(old.m3, 7, 1) << 5;
	switch (GetRoadTileType(tile)) {
		case ROAD_TILE_NORMAL:
			_me[tile].m7 = types | GB(old.m3, 0, 4);
			_m[tile].m3 = GB(old.m5, 0, 4) << 4 | GB(old.m4, 4, 4);
			SB(_m[tile].m5, 0, 4, GB(old.m4, 0, 4));
			SetRoadside(tile, static_cast<Roadside>(GB(old.m3, 4, 3)));
			break;
		case ROAD_TILE_CROSSING:
			_me[tile].m7 = types | GB(old.m4, 0, 5);
			SB(_m[tile].m3, 4, 4, GB(old.m5, 0, 4));
			SB(_m[tile].m5, 0, 4, GB(old.m4, 6, 1));
			SetCrossingBarred(tile, HasBit(old.m4, 5));
			SetRoadside(tile, static_cast<Roadside>(GB(old.m3, 4, 3)));
			break;
		case ROAD_TILE_DEPOT:
			_me[tile].m7 = types;
			_m[tile].m3 = 0;
			SB(_m[tile].m5, 2, 4, 0);
			SetRoadOwner(tile, ROADTYPE_ROAD, GetTileOwner(tile));
			SetRoadOwner(tile, ROADTYPE_TRAM, GetTileOwner(tile));
			break;
		default: SlErrorCorrupt("Invalid road tile type");
	}
	_m[tile].m4 = 0;
	if (!IsRoadDepot(tile) && !HasTownOwnedRoad(tile)) SetTownIndex(tile, FindNearestTown(tile));
}

static void SetOwnersOfRoadStop(TileIndex tile)
{
	const bool is_on_town_road = HasBit(_m[tile].m6, 2);
	SB(_m[tile].m6, 2, 1, 0);
	_m[tile].m3 = _m[tile].m4 = 0;
	SetRoadOwner(tile, ROADTYPE_ROAD, is_on_town_road ? OWNER_TOWN : GetTileOwner(tile));
	SetRoadOwner(tile, ROADTYPE_TRAM, GetTileOwner(tile));
}

static void SetOwnersOfTunnelBridge(TileIndex tile, TransportType transport)
{
	if (transport == TRANSPORT_ROAD) {
		_m[tile].m3 = 0;
		SetRoadOwner(tile, ROADTYPE_ROAD, GetTileOwner(tile));
		SetRoadOwner(tile, ROADTYPE_TRAM, GetTileOwner(tile));
	}
	SB(_m[tile].m6, 2, 4, GB(_m[tile].m2, 4, 4));
	SetOnSnowOrDesert(tile, HasBit(_m[tile].m4, 7));
	_m[tile].m2 = _m[tile].m4 = 0;
}

void ConvertRoadOwners(TileIndex tile, const SavegameVersion &from)
{
	const bool has_types = !from.IsOlderThan(61); // in other bits
	if (IsTileType(tile, MP_ROAD)) {
		if (has_types) SetRoadTypes(tile, static_cast<RoadTypes>(GB(_me[tile].m7, 5, 2)));
		SetOwnersOfRoad(tile);
	} else if (IsRoadStopTile(tile)) {
		if (has_types) SetRoadTypes(tile, static_cast<RoadTypes>(GB(_m[tile].m3, 0, 2)));
		SetOwnersOfRoadStop(tile);
	} else if (IsTileType(tile, MP_TUNNELBRIDGE)) {
		const std::optional<TransportType> transport = GetOldTransport(tile, from);
		if (!transport) return;
		const bool is_road = transport == TRANSPORT_ROAD;
		if (has_types && is_road) SetRoadTypes(tile, static_cast<RoadTypes>(GB(_m[tile].m3, 0, 2)));
		SetOwnersOfTunnelBridge(tile, *transport);
	}
}

/* Bridges. */

/** What lay below a part of a bridge, and crossed it if it was a way. */
static void MakeGroundBelowBridge(TileIndex tile, Axis axis)
{
	const Owner owner = GetTileOwner(tile);
	const bool is_way = HasBit(_m[tile].m5, 5);
	const bool is_other_kind = GB(_m[tile].m5, 3, 2) != 0;
	if (is_way && is_other_kind) {
		const RoadBits bits = AxisToRoadBits(OtherAxis(axis));
		MakeRoadNormal(tile, bits, ROADTYPES_ROAD, FindNearestTown(tile), owner, OWNER_NONE);
	} else if (is_way) {
		MakeRailNormal(tile, owner, AxisToTrackBits(OtherAxis(axis)), GetRailType(tile));
	} else if (!is_other_kind) {
		MakeClear(tile, CLEAR_GRASS, MAX_DENSITY);
	} else if (GetTileSlope(tile) != SLOPE_FLAT) {
		MakeShore(tile);
	} else if (owner == OWNER_WATER) {
		MakeSea(tile);
	} else {
		MakeCanal(tile, owner, static_cast<uint8_t>(Random()));
	}
}

void ConvertBridge(TileIndex tile)
{
	if (MayHaveBridgeAbove(GetTileType(tile))) ClearBridgeMiddle(tile);
	if (!IsBridgeTile(tile)) return;

	const uint8_t old = _m[tile].m5;
	const Axis axis = static_cast<Axis>(GB(old, 0, 1));
	if (HasBit(old, 6)) {
		MakeGroundBelowBridge(tile, axis);
		SetBridgeMiddle(tile, axis);
		return;
	}
	const bool is_southern = HasBit(old, 5);
	const DiagDirection to_south = AxisToDiagDir(axis);
	_m[tile].m5 = 0x80 | GB(old, 1, 2) << 2 | (is_southern ? ReverseDiagDir(to_south) : to_south);
}

void CloseLevelCrossing(TileIndex tile)
{
	if (IsLevelCrossingTile(tile)) UpdateLevelCrossing(tile, false);
}
