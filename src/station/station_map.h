/**
 * Station tiles: platforms, stops, airports, docks, oil rigs, buoys and waypoints.
 *
 * Bytes: m2 the station or waypoint; m3 of rail tiles bits 0-3 rail type and 4-7 random bits, of road stops 4-7 owner
 * of the tram, of tiles on water 0-1 their class; m4 of rail tiles their place in the station's `spec_list`; m5 the
 * look, which holds the axis or direction; m6 bits 3-5 kind, 2 reserved; m7 of rail and airport tiles the animation, of
 * road stops the same as on roads (`road_map.h`).
 */
#pragma once

#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/station_type.h"

inline StationID GetStationIndex(TileIndex tile) { return _m[tile].m2; }
inline StationType GetStationType(TileIndex tile) { return static_cast<StationType>(GB(_m[tile].m6, 3, 3)); }
inline bool IsStationTypeTile(TileIndex tile, StationType type)
{
	return IsTileType(tile, MP_STATION) && GetStationType(tile) == type;
}

/** The look of the tile; what it means depends on the kind. */
inline uint8_t GetStationGfx(TileIndex tile) { return _m[tile].m5; }
inline void SetStationGfx(TileIndex tile, uint8_t gfx) { _m[tile].m5 = gfx; }

/* Rails: platforms, and waypoints, which are no part of a station. */
inline bool IsRailStation(TileIndex tile) { return GetStationType(tile) == STATION_RAIL; }
inline bool IsRailStationTile(TileIndex tile) { return IsStationTypeTile(tile, STATION_RAIL); }
inline bool IsRailWaypoint(TileIndex tile) { return GetStationType(tile) == STATION_WAYPOINT; }
inline bool IsRailWaypointTile(TileIndex tile) { return IsStationTypeTile(tile, STATION_WAYPOINT); }
/** Either of them. */
inline bool HasStationRail(TileIndex tile) { return IsRailStation(tile) || IsRailWaypoint(tile); }
inline bool HasStationTileRail(TileIndex tile) { return IsTileType(tile, MP_STATION) && HasStationRail(tile); }

inline Axis GetRailStationAxis(TileIndex tile) { return static_cast<Axis>(GB(_m[tile].m5, 0, 1)); }
inline Track GetRailStationTrack(TileIndex tile) { return AxisToTrack(GetRailStationAxis(tile)); }
inline TrackBits GetRailStationTrackBits(TileIndex tile) { return AxisToTrackBits(GetRailStationAxis(tile)); }
inline bool HasStationReservation(TileIndex tile) { return HasBit(_m[tile].m6, 2); }
inline void SetRailStationReservation(TileIndex tile, bool reserved) { SB(_m[tile].m6, 2, 1, reserved); }

/** The place of the tile's custom look in the station's `spec_list`; 0 for the built-in one. */
inline uint8_t GetCustomStationSpecIndex(TileIndex tile) { return _m[tile].m4; }
inline void SetCustomStationSpecIndex(TileIndex tile, uint8_t index) { _m[tile].m4 = index; }
inline unsigned GetStationTileRandomBits(TileIndex tile) { return GB(_m[tile].m3, 4, 4); }
inline void SetStationTileRandomBits(TileIndex tile, unsigned bits) { SB(_m[tile].m3, 4, 4, bits); }
/** Also of airports. */
inline uint8_t GetStationAnimationFrame(TileIndex tile) { return _me[tile].m7; }
inline void SetStationAnimationFrame(TileIndex tile, uint8_t frame) { _me[tile].m7 = frame; }

inline bool IsAirport(TileIndex tile) { return GetStationType(tile) == STATION_AIRPORT; }
inline bool IsAirportTile(TileIndex tile) { return IsStationTypeTile(tile, STATION_AIRPORT); }

/* Road stops: bays with one entrance, and stops on a straight road. */
inline bool IsRoadStop(TileIndex tile)
{
	return GetStationType(tile) == STATION_TRUCK || GetStationType(tile) == STATION_BUS;
}
inline bool IsRoadStopTile(TileIndex tile) { return IsTileType(tile, MP_STATION) && IsRoadStop(tile); }
inline RoadStopType GetRoadStopType(TileIndex tile)
{
	return GetStationType(tile) == STATION_TRUCK ? ROADSTOP_TRUCK : ROADSTOP_BUS;
}
constexpr uint8_t GFX_DRIVE_THROUGH_STOP = 4; ///< the first look of drive-through stops
inline bool IsStandardRoadStopTile(TileIndex tile)
{
	return IsRoadStopTile(tile) && GetStationGfx(tile) < GFX_DRIVE_THROUGH_STOP;
}
inline bool IsDriveThroughStopTile(TileIndex tile)
{
	return IsRoadStopTile(tile) && GetStationGfx(tile) >= GFX_DRIVE_THROUGH_STOP;
}
/** The entrance of a bay; of a drive-through stop NE for the x axis, SE for the y axis. */
inline DiagDirection GetRoadStopDir(TileIndex tile)
{
	return static_cast<DiagDirection>(GetStationGfx(tile) % GFX_DRIVE_THROUGH_STOP);
}

inline bool IsOilRigTile(TileIndex tile) { return IsStationTypeTile(tile, STATION_OILRIG); }
inline bool IsBuoyTile(TileIndex tile) { return IsStationTypeTile(tile, STATION_BUOY); }
inline bool IsDockTile(TileIndex tile) { return IsStationTypeTile(tile, STATION_DOCK); }
constexpr uint8_t GFX_DOCK_WATER_PART = 4; ///< the first look of docks' water tiles
/** From the dock's tile on land to the one in the water. */
inline DiagDirection GetDockDirection(TileIndex land_tile)
{
	return static_cast<DiagDirection>(GetStationGfx(land_tile));
}

/** A station tile without the bytes that only some kinds have. */
inline void MakeStation(TileIndex tile, Owner owner, StationID station, StationType type, uint8_t gfx)
{
	MakeTile(tile, MP_STATION, owner, {.m2 = station, .m5 = gfx, .m6 = static_cast<uint8_t>(type << 3)});
}

/** The axis takes the place of the look's lowest bit. */
inline void MakeRailStation(TileIndex tile, Owner owner, StationID station, Axis axis, uint8_t gfx, RailType rt)
{
	MakeStation(tile, owner, station, STATION_RAIL, (gfx & ~1) | axis);
	SetRailType(tile, rt);
}

inline void MakeRailWaypoint(TileIndex tile, Owner owner, StationID waypoint, Axis axis, uint8_t gfx, RailType rt)
{
	MakeStation(tile, owner, waypoint, STATION_WAYPOINT, (gfx & ~1) | axis);
	SetRailType(tile, rt);
}

inline void MakeRoadStop(
	TileIndex tile, Owner owner, StationID station, RoadStopType type, RoadTypes types, DiagDirection entrance)
{
	MakeStation(tile, owner, station, type == ROADSTOP_TRUCK ? STATION_TRUCK : STATION_BUS, entrance);
	SetRoadTypes(tile, types);
	SetRoadOwner(tile, ROADTYPE_ROAD, owner);
	SetRoadOwner(tile, ROADTYPE_TRAM, owner);
}

inline void MakeDriveThroughRoadStop(TileIndex tile, Owner station_owner, Owner road_owner, Owner tram_owner,
	StationID station, RoadStopType type, RoadTypes types, Axis axis)
{
	MakeStation(tile, station_owner, station, type == ROADSTOP_TRUCK ? STATION_TRUCK : STATION_BUS,
		GFX_DRIVE_THROUGH_STOP + axis);
	SetRoadTypes(tile, types);
	SetRoadOwner(tile, ROADTYPE_ROAD, road_owner);
	SetRoadOwner(tile, ROADTYPE_TRAM, tram_owner);
}

/** Both tiles of a dock. */
inline void MakeDock(TileIndex land_tile, Owner owner, StationID station, DiagDirection dir, WaterClass water)
{
	const TileIndex water_tile = TileAddByDiagDir(land_tile, dir);
	MakeStation(land_tile, owner, station, STATION_DOCK, dir);
	MakeStation(water_tile, owner, station, STATION_DOCK, GFX_DOCK_WATER_PART + DiagDirToAxis(dir));
	SetWaterClass(water_tile, water);
}

inline void MakeBuoy(TileIndex tile, Owner owner, StationID waypoint, WaterClass water)
{
	MakeStation(tile, owner, waypoint, STATION_BUOY, 0);
	SetWaterClass(tile, water);
}

inline void MakeOilRig(TileIndex tile, StationID station, WaterClass water)
{
	MakeStation(tile, OWNER_NONE, station, STATION_OILRIG, 0);
	SetWaterClass(tile, water);
}
