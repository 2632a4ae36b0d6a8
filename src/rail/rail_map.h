/**
 * Rails: tracks with or without signals, and train depots.
 *
 * Bytes: m1 owner; m2 of tracks: bits 0-2 signal type and 3 variant of the first track (x, y, upper or left), 4-7 the
 * same of the second (lower or right), 8-10 a reserved track + 1, 11 its parallel partner is reserved, too; m2 of
 * depots their number; m3 bits 0-3 rail type, 4-7 signals; m4 bits 0-3 ground, 4-7 green signals; m5 bits 6-7 kind, 0-5
 * tracks, or of a depot 0-1 its exit, 4 reserved.
 */
#pragma once

#include <bit>

#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "rail/rail_type.h"
#include "rail/signal_type.h"
#include "station/station_type.h"

enum RailTileType : uint8_t {
	RAIL_TILE_NORMAL, ///< tracks without signals
	RAIL_TILE_SIGNALS,
	RAIL_TILE_DEPOT = 3,
};

enum RailGroundType : uint8_t {
	RAIL_GROUND_BARREN,
	RAIL_GROUND_GRASS,
	RAIL_GROUND_FENCE_NW, ///< grass with a fence along that edge, as the next ones
	RAIL_GROUND_FENCE_SE,
	RAIL_GROUND_FENCE_SENW,
	RAIL_GROUND_FENCE_NE,
	RAIL_GROUND_FENCE_SW,
	RAIL_GROUND_FENCE_NESW,
	RAIL_GROUND_FENCE_LEFT, ///< a fence through the tile beside its only track, as the next ones
	RAIL_GROUND_FENCE_RIGHT,
	RAIL_GROUND_FENCE_UPPER,
	RAIL_GROUND_FENCE_LOWER,
	RAIL_GROUND_ICE_DESERT, ///< snow or desert
	RAIL_GROUND_WATER,      ///< the lower half lies in the sea
	RAIL_GROUND_HALF_SNOW,  ///< snow on the upper half
};

inline RailTileType GetRailTileType(TileIndex tile) { return static_cast<RailTileType>(GB(_m[tile].m5, 6, 2)); }
/** Tracks, with or without signals. */
inline bool IsPlainRail(TileIndex tile) { return !HasBit(_m[tile].m5, 7); }
inline bool IsPlainRailTile(TileIndex tile) { return IsTileType(tile, MP_RAILWAY) && IsPlainRail(tile); }
inline bool HasSignals(TileIndex tile) { return GetRailTileType(tile) == RAIL_TILE_SIGNALS; }
inline void SetHasSignals(TileIndex tile, bool signals) { SB(_m[tile].m5, 6, 1, signals); }
inline bool IsRailDepot(TileIndex tile) { return GetRailTileType(tile) == RAIL_TILE_DEPOT; }
inline bool IsRailDepotTile(TileIndex tile) { return IsTileType(tile, MP_RAILWAY) && IsRailDepot(tile); }

/** On every tile that carries rails: crossings, stations, tunnels and bridges, too. */
inline RailType GetRailType(TileIndex tile) { return static_cast<RailType>(GB(_m[tile].m3, 0, 4)); }
inline void SetRailType(TileIndex tile, RailType rt) { SB(_m[tile].m3, 0, 4, rt); }
/** The same for any tile: INVALID_RAILTYPE where no rails are. */
RailType GetTileRailType(TileIndex tile);

inline TrackBits GetTrackBits(TileIndex tile) { return static_cast<TrackBits>(GB(_m[tile].m5, 0, 6)); }
inline void SetTrackBits(TileIndex tile, TrackBits tracks) { SB(_m[tile].m5, 0, 6, tracks); }
inline bool HasTrack(TileIndex tile, Track track) { return HasBit(GetTrackBits(tile), track); }

/** The edge through which trains leave. */
inline DiagDirection GetRailDepotDirection(TileIndex tile) { return static_cast<DiagDirection>(GB(_m[tile].m5, 0, 2)); }
inline Track GetRailDepotTrack(TileIndex tile) { return DiagDirToDiagTrack(GetRailDepotDirection(tile)); }
inline bool HasDepotReservation(TileIndex tile) { return HasBit(_m[tile].m5, 4); }
inline void SetDepotReservation(TileIndex tile, bool reserved) { SB(_m[tile].m5, 4, 1, reserved); }

inline RailGroundType GetRailGroundType(TileIndex tile) { return static_cast<RailGroundType>(GB(_m[tile].m4, 0, 4)); }
inline void SetRailGroundType(TileIndex tile, RailGroundType ground) { SB(_m[tile].m4, 0, 4, ground); }

/** The reserved tracks of a tile that is no depot. */
inline TrackBits GetRailReservationTrackBits(TileIndex tile)
{
	const unsigned first = GB(_m[tile].m2, 8, 3);
	if (first == 0) return TRACK_BIT_NONE;
	const Track track = static_cast<Track>(first - 1);
	const TrackBits partner = HasBit(_m[tile].m2, 11) ? static_cast<TrackBits>(1 << (track ^ 1)) : TRACK_BIT_NONE;
	return TrackToTrackBits(track) | partner;
}

/** Whether a tile is to trains like another one that has no signals: its tracks, their type, owner and reservation. */
inline bool IsSameTrack(TileIndex tile, TileIndex other)
{
	constexpr Tile MATTERS{.type_height = 0xF0, .m1 = 0x1F, .m2 = 0x0F00, .m3 = 0x0F, .m4 = 0, .m5 = 0xFF, .m6 = 0};
	const uint64_t differences = std::bit_cast<uint64_t>(_m[tile]) ^ std::bit_cast<uint64_t>(_m[other]);
	return (differences & std::bit_cast<uint64_t>(MATTERS)) == 0;
}

/** Reserves exactly these: one track, two parallel ones, or none. */
inline void SetTrackReservation(TileIndex tile, TrackBits tracks)
{
	const Track first = RemoveFirstTrack(&tracks);
	SB(_m[tile].m2, 8, 3, first == INVALID_TRACK ? 0 : first + 1);
	SB(_m[tile].m2, 11, 1, tracks != TRACK_BIT_NONE);
}

/** Reserves one more track; false when it is taken, or crosses one that is. */
inline bool TryReserveTrack(TileIndex tile, Track track)
{
	const TrackBits reserved = GetRailReservationTrackBits(tile);
	if (TrackOverlapsTracks(reserved, track)) return false;
	SetTrackReservation(tile, reserved | TrackToTrackBits(track));
	return true;
}

inline void UnreserveTrack(TileIndex tile, Track track)
{
	SetTrackReservation(tile, GetRailReservationTrackBits(tile) & ~TrackToTrackBits(track));
}

/** Where in m2 a track's signal type and variant begin. */
constexpr uint8_t SignalBitsOffset(Track track) { return track == TRACK_LOWER || track == TRACK_RIGHT ? 4 : 0; }

inline SignalType GetSignalType(TileIndex tile, Track track)
{
	return static_cast<SignalType>(GB(_m[tile].m2, SignalBitsOffset(track), 3));
}
/** INVALID_TRACK stands for both tracks, also below. */
inline void SetSignalType(TileIndex tile, Track track, SignalType type)
{
	SB(_m[tile].m2, SignalBitsOffset(track), 3, type);
	if (track == INVALID_TRACK) SB(_m[tile].m2, 4, 3, type);
}

inline SignalVariant GetSignalVariant(TileIndex tile, Track track)
{
	return static_cast<SignalVariant>(GB(_m[tile].m2, SignalBitsOffset(track) + 3, 1));
}
inline void SetSignalVariant(TileIndex tile, Track track, SignalVariant variant)
{
	SB(_m[tile].m2, SignalBitsOffset(track) + 3, 1, variant);
	if (track == INVALID_TRACK) SB(_m[tile].m2, 7, 1, variant);
}

/** The places that hold a signal. */
inline uint8_t GetPresentSignals(TileIndex tile) { return GB(_m[tile].m3, 4, 4); }
inline void SetPresentSignals(TileIndex tile, uint8_t signals) { SB(_m[tile].m3, 4, 4, signals); }
/** The places whose signal is green. */
inline uint8_t GetSignalStates(TileIndex tile) { return GB(_m[tile].m4, 4, 4); }
inline void SetSignalStates(TileIndex tile, uint8_t green) { SB(_m[tile].m4, 4, 4, green); }

/** Whether a track has a signal for either way. */
inline bool HasSignalOnTrack(TileIndex tile, Track track)
{
	return HasSignals(tile) && (GetPresentSignals(tile) & SignalOnTrack(track)) != 0;
}
/** Whether a train on this trackdir meets a signal that faces it. */
inline bool HasSignalOnTrackdir(TileIndex tile, Trackdir trackdir)
{
	return HasSignals(tile) && (GetPresentSignals(tile) & SignalAlongTrackdir(trackdir)) != 0;
}
/** What the signal shows that faces such a train. */
inline SignalState GetSignalStateByTrackdir(TileIndex tile, Trackdir trackdir)
{
	return (GetSignalStates(tile) & SignalAlongTrackdir(trackdir)) != 0 ? SIGNAL_STATE_GREEN : SIGNAL_STATE_RED;
}
inline void SetSignalStateByTrackdir(TileIndex tile, Trackdir trackdir, SignalState state)
{
	const uint8_t signal = SignalAlongTrackdir(trackdir);
	const uint8_t others = GetSignalStates(tile) & ~signal;
	SetSignalStates(tile, state == SIGNAL_STATE_GREEN ? others | signal : others);
}

/** Turns a track's signals: both ways, one, the other; path signals never face both. */
inline void CycleSignalSide(TileIndex tile, Track track)
{
	const uint8_t offset = SignalBitsOffset(track) == 0 ? 6 : 4;
	const unsigned sides = GB(_m[tile].m3, offset, 2);
	SB(_m[tile].m3, offset, 2, sides > 1 ? sides - 1 : IsPbsSignal(GetSignalType(tile, track)) ? 2 : 3);
}

inline void MakeRailNormal(TileIndex tile, Owner owner, TrackBits tracks, RailType rt)
{
	MakeTile(tile, MP_RAILWAY, owner, {.m3 = rt, .m5 = tracks});
}

inline void MakeRailDepot(TileIndex tile, Owner owner, DepotID depot, DiagDirection dir, RailType rt)
{
	MakeTile(tile, MP_RAILWAY, owner, {.m2 = depot, .m3 = rt, .m5 = static_cast<uint8_t>(RAIL_TILE_DEPOT << 6 | dir)});
}
