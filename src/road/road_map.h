/**
 * Roads and trams: streets, level crossings and depots.
 *
 * Bytes: m1 owner of the road, of a crossing its rails', of a depot the depot's; m2 the town, or a depot's number; m3
 * bits 0-3 tram pieces, of a crossing the rail type, 4-7 owner of the tram; m5 bits 6-7 kind, of a street 0-3 road
 * pieces and 4-5 closed ways, of a crossing 0 its road's axis, 4 reserved, 5 barred, of a depot 0-1 its exit; m6 bits
 * 3-5 roadside; m7 bits 6-7 road types, 5 snow or desert, and 0-3 counter of road works, or outside streets 0-4 owner
 * of the road.
 *
 * Road types, their owners and the ground are read the same way on road stops, tunnels and bridges.
 */
#pragma once

#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "rail/rail_type.h"
#include "road/road_type.h"
#include "station/station_type.h"
#include "town/town_type.h"

enum RoadTileType : uint8_t {
	ROAD_TILE_NORMAL,
	ROAD_TILE_CROSSING,
	ROAD_TILE_DEPOT,
};

constexpr RoadBits DiagDirToRoadBits(DiagDirection d) { return static_cast<RoadBits>(1 << (d ^ 3)); }
constexpr RoadBits AxisToRoadBits(Axis a) { return a == AXIS_X ? ROAD_X : ROAD_Y; }
/** Each piece replaced by the one opposite. */
constexpr RoadBits MirrorRoadBits(RoadBits r) { return static_cast<RoadBits>((r >> 2 & 3) | (r & 3) << 2); }
constexpr bool IsStraightRoad(RoadBits r) { return r == ROAD_X || r == ROAD_Y; }

inline RoadTileType GetRoadTileType(TileIndex tile) { return static_cast<RoadTileType>(GB(_m[tile].m5, 6, 2)); }
inline bool IsNormalRoad(TileIndex tile) { return GetRoadTileType(tile) == ROAD_TILE_NORMAL; }
inline bool IsNormalRoadTile(TileIndex tile) { return IsTileType(tile, MP_ROAD) && IsNormalRoad(tile); }
inline bool IsLevelCrossing(TileIndex tile) { return GetRoadTileType(tile) == ROAD_TILE_CROSSING; }
inline bool IsLevelCrossingTile(TileIndex tile) { return IsTileType(tile, MP_ROAD) && IsLevelCrossing(tile); }
inline bool IsRoadDepot(TileIndex tile) { return GetRoadTileType(tile) == ROAD_TILE_DEPOT; }
inline bool IsRoadDepotTile(TileIndex tile) { return IsTileType(tile, MP_ROAD) && IsRoadDepot(tile); }

/** What the tile carries. */
inline RoadTypes GetRoadTypes(TileIndex tile) { return static_cast<RoadTypes>(GB(_me[tile].m7, 6, 2)); }
inline void SetRoadTypes(TileIndex tile, RoadTypes types) { SB(_me[tile].m7, 6, 2, types); }
inline bool HasTileRoadType(TileIndex tile, RoadType rt) { return HasRoadType(GetRoadTypes(tile), rt); }

inline Owner GetRoadOwner(TileIndex tile, RoadType rt)
{
	if (rt == ROADTYPE_ROAD) {
		return static_cast<Owner>(GB(IsNormalRoadTile(tile) ? _m[tile].m1 : _me[tile].m7, 0, 5));
	}
	/* Towns have no trams, so their number stands for nobody in the four bits. */
	const Owner owner = static_cast<Owner>(GB(_m[tile].m3, 4, 4));
	return owner == OWNER_TOWN ? OWNER_NONE : owner;
}
inline void SetRoadOwner(TileIndex tile, RoadType rt, Owner owner)
{
	if (rt == ROADTYPE_TRAM) {
		SB(_m[tile].m3, 4, 4, owner == OWNER_NONE ? OWNER_TOWN : owner);
	} else {
		SB(IsNormalRoadTile(tile) ? _m[tile].m1 : _me[tile].m7, 0, 5, owner);
	}
}
/** Whether a town owns the road itself. */
inline bool HasTownOwnedRoad(TileIndex tile)
{
	return HasTileRoadType(tile, ROADTYPE_ROAD) && GetRoadOwner(tile, ROADTYPE_ROAD) == OWNER_TOWN;
}

/** The pieces of a street. */
inline RoadBits GetRoadBits(TileIndex tile, RoadType rt)
{
	return static_cast<RoadBits>(GB(rt == ROADTYPE_ROAD ? _m[tile].m5 : _m[tile].m3, 0, 4));
}
inline void SetRoadBits(TileIndex tile, RoadBits bits, RoadType rt)
{
	SB(rt == ROADTYPE_ROAD ? _m[tile].m5 : _m[tile].m3, 0, 4, bits);
}
/** Road and tram together. */
inline RoadBits GetAllRoadBits(TileIndex tile)
{
	return GetRoadBits(tile, ROADTYPE_ROAD) | GetRoadBits(tile, ROADTYPE_TRAM);
}
/**
 * The pieces of one type on any tile that a road vehicle can be on. The head of a tunnel or bridge has the piece of its
 * open side, or with the last parameter the whole straight road.
 */
RoadBits GetAnyRoadBits(TileIndex tile, RoadType rt, bool straight_tunnel_bridge_entrance = false);

inline OneWayState GetOneWayState(TileIndex tile) { return static_cast<OneWayState>(GB(_m[tile].m5, 4, 2)); }
inline void SetOneWayState(TileIndex tile, OneWayState closed) { SB(_m[tile].m5, 4, 2, closed); }

inline Axis GetCrossingRoadAxis(TileIndex tile) { return static_cast<Axis>(GB(_m[tile].m5, 0, 1)); }
inline Axis GetCrossingRailAxis(TileIndex tile) { return OtherAxis(GetCrossingRoadAxis(tile)); }
inline RoadBits GetCrossingRoadBits(TileIndex tile) { return AxisToRoadBits(GetCrossingRoadAxis(tile)); }
inline Track GetCrossingRailTrack(TileIndex tile) { return AxisToTrack(GetCrossingRailAxis(tile)); }
inline TrackBits GetCrossingRailBits(TileIndex tile) { return AxisToTrackBits(GetCrossingRailAxis(tile)); }
inline bool HasCrossingReservation(TileIndex tile) { return HasBit(_m[tile].m5, 4); }
inline void SetCrossingReservation(TileIndex tile, bool reserved) { SB(_m[tile].m5, 4, 1, reserved); }
/** Whether the barriers are down. */
inline bool IsCrossingBarred(TileIndex tile) { return HasBit(_m[tile].m5, 5); }
inline void SetCrossingBarred(TileIndex tile, bool barred) { SB(_m[tile].m5, 5, 1, barred); }

/** The edge through which vehicles leave. */
inline DiagDirection GetRoadDepotDirection(TileIndex tile) { return static_cast<DiagDirection>(GB(_m[tile].m5, 0, 2)); }

inline bool IsOnSnowOrDesert(TileIndex tile) { return HasBit(_me[tile].m7, 5); }
inline void SetOnSnowOrDesert(TileIndex tile, bool on) { SB(_me[tile].m7, 5, 1, on); }

inline Roadside GetRoadside(TileIndex tile) { return static_cast<Roadside>(GB(_m[tile].m6, 3, 3)); }
inline void SetRoadside(TileIndex tile, Roadside side) { SB(_m[tile].m6, 3, 3, side); }

/** Whether the road is being rebuilt and closed. */
inline bool HasRoadWorks(TileIndex tile) { return GetRoadside(tile) >= ROADSIDE_GRASS_ROAD_WORKS; }
inline void StartRoadWorks(TileIndex tile)
{
	SetRoadside(tile, GetRoadside(tile) > ROADSIDE_GRASS ? ROADSIDE_PAVED_ROAD_WORKS : ROADSIDE_GRASS_ROAD_WORKS);
}
/** Counts a visit of the tile loop; true when the works are finished. */
inline bool IncreaseRoadWorksCounter(TileIndex tile)
{
	const unsigned counter = GB(_me[tile].m7, 0, 4) + 1;
	SB(_me[tile].m7, 0, 4, counter);
	return counter == 15;
}
inline void TerminateRoadWorks(TileIndex tile)
{
	SetRoadside(tile, static_cast<Roadside>(GetRoadside(tile) - ROADSIDE_GRASS_ROAD_WORKS + ROADSIDE_GRASS));
	SB(_me[tile].m7, 0, 4, 0);
}

/** A street; each of `types` gets the same pieces. */
inline void MakeRoadNormal(
	TileIndex tile, RoadBits bits, RoadTypes types, TownID town, Owner road_owner, Owner tram_owner)
{
	MakeTile(tile, MP_ROAD, road_owner,
		{.m2 = town,
			.m3 = HasRoadType(types, ROADTYPE_TRAM) ? bits : ROAD_NONE,
			.m5 = HasRoadType(types, ROADTYPE_ROAD) ? bits : ROAD_NONE,
			.m7 = static_cast<uint8_t>(types << 6)});
	SetRoadOwner(tile, ROADTYPE_TRAM, tram_owner);
}

inline void MakeRoadCrossing(TileIndex tile, Owner road_owner, Owner tram_owner, Owner rail_owner, Axis road_axis,
	RailType rail_type, RoadTypes types, TownID town)
{
	MakeTile(tile, MP_ROAD, rail_owner,
		{.m2 = town,
			.m3 = rail_type,
			.m5 = static_cast<uint8_t>(ROAD_TILE_CROSSING << 6 | road_axis),
			.m7 = static_cast<uint8_t>(types << 6 | road_owner)});
	SetRoadOwner(tile, ROADTYPE_TRAM, tram_owner);
}

inline void MakeRoadDepot(TileIndex tile, Owner owner, DepotID depot, DiagDirection dir, RoadType rt)
{
	MakeTile(tile, MP_ROAD, owner,
		{.m2 = depot,
			.m5 = static_cast<uint8_t>(ROAD_TILE_DEPOT << 6 | dir),
			.m7 = static_cast<uint8_t>(RoadTypeToRoadTypes(rt) << 6 | owner)});
	SetRoadOwner(tile, ROADTYPE_TRAM, owner);
}
