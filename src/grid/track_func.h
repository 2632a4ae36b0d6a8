/**
 * Conversions between tracks, trackdirs and the edges they join.
 */
#pragma once

#include "base/bitmath_func.h"
#include "grid/direction_type.h"
#include "grid/map.h"
#include "grid/slope_type.h"
#include "grid/track_type.h"

/* Read-only tables. INVALID_TRACKDIR stands where a track does not touch the edge. */
extern const Trackdir _track_exitdir_to_trackdir[TRACK_END][DIAGDIR_END];  ///< by the edge left through
extern const Trackdir _track_enterdir_to_trackdir[TRACK_END][DIAGDIR_END]; ///< by the way moved on entering
extern const Trackdir _track_direction_to_trackdir[TRACK_END][DIR_END];
extern const Trackdir _dir_to_diag_trackdir[DIAGDIR_END];
extern const TrackBits _corner_to_trackbits[CORNER_END];
extern const TrackBits _track_crosses_tracks[TRACK_END];
extern const TrackdirBits _track_crosses_trackdirs[TRACK_END];
extern const TrackdirBits _exitdir_reaches_trackdirs[DIAGDIR_END];
extern const TrackdirBits _uphill_trackdirs[32];
extern const Trackdir _next_trackdir[TRACKDIR_END];
extern const DiagDirection _trackdir_to_exitdir[TRACKDIR_END];
extern const TileIndexDiffC _trackdelta[TRACKDIR_END];

constexpr TrackBits TrackToTrackBits(Track t) { return static_cast<TrackBits>(1 << t); }
constexpr Track AxisToTrack(Axis a) { return static_cast<Track>(a); }
constexpr TrackBits AxisToTrackBits(Axis a) { return TrackToTrackBits(AxisToTrack(a)); }
constexpr Track DiagDirToDiagTrack(DiagDirection d) { return static_cast<Track>(d & 1); }
constexpr TrackBits DiagDirToDiagTrackBits(DiagDirection d) { return TrackToTrackBits(DiagDirToDiagTrack(d)); }
constexpr bool IsDiagonalTrack(Track t) { return t == TRACK_X || t == TRACK_Y; }

constexpr Track TrackdirToTrack(Trackdir t) { return static_cast<Track>(t & 7); }
constexpr Trackdir TrackToTrackdir(Track t) { return static_cast<Trackdir>(t); }
constexpr Trackdir ReverseTrackdir(Trackdir t) { return static_cast<Trackdir>(t ^ 8); }
constexpr bool IsDiagonalTrackdir(Trackdir t) { return IsDiagonalTrack(TrackdirToTrack(t)); }
constexpr bool IsReversingRoadTrackdir(Trackdir t) { return (t & 7) >= 6; }

constexpr TrackdirBits TrackdirToTrackdirBits(Trackdir t) { return static_cast<TrackdirBits>(1 << t); }
constexpr TrackdirBits TrackBitsToTrackdirBits(TrackBits b) { return static_cast<TrackdirBits>(b * 0x101); }
constexpr TrackdirBits TrackToTrackdirBits(Track t) { return TrackBitsToTrackdirBits(TrackToTrackBits(t)); }
constexpr TrackBits TrackdirBitsToTrackBits(TrackdirBits b) { return static_cast<TrackBits>((b | b >> 8) & 0x3F); }

/** The lowest track of a set, or INVALID_TRACK. */
constexpr Track FindFirstTrack(TrackBits tracks)
{
	return tracks == TRACK_BIT_NONE ? INVALID_TRACK : static_cast<Track>(FindFirstBit(tracks));
}
/** The lowest trackdir of a set, or INVALID_TRACKDIR. */
constexpr Trackdir FindFirstTrackdir(TrackdirBits trackdirs)
{
	return trackdirs == TRACKDIR_BIT_NONE ? INVALID_TRACKDIR : static_cast<Trackdir>(FindFirstBit(trackdirs));
}
/** Takes the lowest track out of a set. */
constexpr Track RemoveFirstTrack(TrackBits *tracks)
{
	const Track track = FindFirstTrack(*tracks);
	*tracks = KillFirstBit(*tracks);
	return track;
}
/** Takes the lowest trackdir out of a set. */
constexpr Trackdir RemoveFirstTrackdir(TrackdirBits *trackdirs)
{
	const Trackdir trackdir = FindFirstTrackdir(*trackdirs);
	*trackdirs = KillFirstBit(*trackdirs);
	return trackdir;
}

/** Whether trains on some of these tracks would meet; two parallel corner tracks do not. */
constexpr bool TracksOverlap(TrackBits bits)
{
	return CountBits(static_cast<uint8_t>(bits)) > 1 && bits != TRACK_BIT_HORZ && bits != TRACK_BIT_VERT;
}
/** Whether another track could be laid beside these without meeting one. */
constexpr bool TrackOverlapsTracks(TrackBits tracks, Track track)
{
	return (tracks & TrackToTrackBits(track)) != 0 || TracksOverlap(tracks | TrackToTrackBits(track));
}

inline DiagDirection TrackdirToExitdir(Trackdir t) { return _trackdir_to_exitdir[t]; }
inline Trackdir TrackExitdirToTrackdir(Track t, DiagDirection exit) { return _track_exitdir_to_trackdir[t][exit]; }
inline Trackdir TrackEnterdirToTrackdir(Track t, DiagDirection enter) { return _track_enterdir_to_trackdir[t][enter]; }
inline Trackdir TrackDirectionToTrackdir(Track t, Direction d) { return _track_direction_to_trackdir[t][d]; }
/** Whether a vehicle with this heading follows the track, one way or the other. */
inline bool IsAlongTrack(Track t, Direction d) { return TrackDirectionToTrackdir(t, d) != INVALID_TRACKDIR; }
inline Trackdir DiagDirToDiagTrackdir(DiagDirection d) { return _dir_to_diag_trackdir[d]; }
/** The trackdirs that can be taken on the next tile after leaving through an edge. */
inline TrackdirBits DiagdirReachesTrackdirs(DiagDirection exit) { return _exitdir_reaches_trackdirs[exit]; }
inline TrackBits DiagdirReachesTracks(DiagDirection exit)
{
	return TrackdirBitsToTrackBits(DiagdirReachesTrackdirs(exit));
}
inline TrackdirBits TrackdirReachesTrackdirs(Trackdir t) { return DiagdirReachesTrackdirs(TrackdirToExitdir(t)); }
inline TrackBits TrackCrossesTracks(Track t) { return _track_crosses_tracks[t]; }
inline TrackdirBits TrackdirCrossesTrackdirs(Trackdir t) { return _track_crosses_trackdirs[TrackdirToTrack(t)]; }
inline Trackdir NextTrackdir(Trackdir t) { return _next_trackdir[t]; }
inline bool IsUphillTrackdir(Slope slope, Trackdir t) { return HasBit(_uphill_trackdirs[slope & 0x1F], t); }

constexpr TrackStatus CombineTrackStatus(TrackdirBits trackdirs, TrackdirBits red_signals)
{
	return static_cast<TrackStatus>(trackdirs) | static_cast<TrackStatus>(red_signals) << 16;
}
constexpr TrackdirBits TrackStatusToTrackdirBits(TrackStatus ts) { return static_cast<TrackdirBits>(ts & 0xFFFF); }
constexpr TrackBits TrackStatusToTrackBits(TrackStatus ts)
{
	return TrackdirBitsToTrackBits(TrackStatusToTrackdirBits(ts));
}
constexpr TrackdirBits TrackStatusToRedSignals(TrackStatus ts) { return static_cast<TrackdirBits>(ts >> 16); }
