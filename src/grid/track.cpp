/**
 * Tables that join tracks, trackdirs and edges.
 */
#include "grid/track_func.h"

namespace {
constexpr Trackdir NO = INVALID_TRACKDIR;
constexpr Trackdir T(int t) { return static_cast<Trackdir>(t); }
constexpr TrackdirBits B(int bits) { return static_cast<TrackdirBits>(bits); }
} // namespace

const Trackdir _track_exitdir_to_trackdir[TRACK_END][DIAGDIR_END] = {
	/* NE     SE     SW     NW */
	{T(0), NO, T(8), NO},  // X
	{NO, T(1), NO, T(9)},  // Y
	{T(2), NO, NO, T(10)}, // upper
	{NO, T(3), T(11), NO}, // lower
	{NO, NO, T(4), T(12)}, // left
	{T(13), T(5), NO, NO}, // right
};

const Trackdir _track_enterdir_to_trackdir[TRACK_END][DIAGDIR_END] = {
	/* NE     SE     SW     NW */
	{T(0), NO, T(8), NO},  // X
	{NO, T(1), NO, T(9)},  // Y
	{NO, T(2), T(10), NO}, // upper
	{T(3), NO, NO, T(11)}, // lower
	{T(12), T(4), NO, NO}, // left
	{NO, NO, T(5), T(13)}, // right
};

const Trackdir _track_direction_to_trackdir[TRACK_END][DIR_END] = {
	/* N   NE    E     SE    S     SW    W      NW */
	{NO, T(0), NO, NO, NO, T(8), NO, NO},  // X
	{NO, NO, NO, T(1), NO, NO, NO, T(9)},  // Y
	{NO, NO, T(2), NO, NO, NO, T(10), NO}, // upper
	{NO, NO, T(3), NO, NO, NO, T(11), NO}, // lower
	{T(12), NO, NO, NO, T(4), NO, NO, NO}, // left
	{T(13), NO, NO, NO, T(5), NO, NO, NO}, // right
};

const Trackdir _dir_to_diag_trackdir[DIAGDIR_END] = {TRACKDIR_X_NE, TRACKDIR_Y_SE, TRACKDIR_X_SW, TRACKDIR_Y_NW};

const TrackBits _corner_to_trackbits[CORNER_END] = {TRACK_BIT_LEFT, TRACK_BIT_LOWER, TRACK_BIT_RIGHT, TRACK_BIT_UPPER};

const TrackBits _track_crosses_tracks[TRACK_END] = {
	TRACK_BIT_Y,
	TRACK_BIT_X,
	TRACK_BIT_VERT,
	TRACK_BIT_VERT,
	TRACK_BIT_HORZ,
	TRACK_BIT_HORZ,
};

const TrackdirBits _track_crosses_trackdirs[TRACK_END] = {
	B(0x0202),
	B(0x0101),
	B(0x3030),
	B(0x3030),
	B(0x0C0C),
	B(0x0C0C),
};

const TrackdirBits _exitdir_reaches_trackdirs[DIAGDIR_END] = {B(0x1009), B(0x0016), B(0x0520), B(0x2A00)};

const TrackdirBits _uphill_trackdirs[32] = {
	/* by slope: flat, W, S, SW, E, ... */
	B(0),
	B(0x0300),
	B(0x0102),
	B(0x0100),
	B(0x0003),
	B(0),
	B(0x0002),
	B(0),
	B(0x0201),
	B(0x0200),
	B(0),
	B(0),
	B(0x0001),
	B(0),
	B(0),
	B(0),
	B(0),
	B(0),
	B(0),
	B(0),
	B(0),
	B(0),
	B(0),
	B(0x0102), // steep S
	B(0),
	B(0),
	B(0),
	B(0x0300), // steep W
	B(0),
	B(0x0201), // steep N
	B(0x0003), // steep E
	B(0),
};

const Trackdir _next_trackdir[TRACKDIR_END] = {
	T(0),
	T(1),
	T(3),
	T(2),
	T(5),
	T(4),
	NO,
	NO,
	T(8),
	T(9),
	T(11),
	T(10),
	T(13),
	T(12),
	NO,
	NO,
};

const DiagDirection _trackdir_to_exitdir[TRACKDIR_END] = {
	DIAGDIR_NE,
	DIAGDIR_SE,
	DIAGDIR_NE,
	DIAGDIR_SE,
	DIAGDIR_SW,
	DIAGDIR_SE,
	DIAGDIR_NE,
	DIAGDIR_NE,
	DIAGDIR_SW,
	DIAGDIR_NW,
	DIAGDIR_NW,
	DIAGDIR_SW,
	DIAGDIR_NW,
	DIAGDIR_NE,
	DIAGDIR_NE,
	DIAGDIR_NE,
};

const TileIndexDiffC _trackdelta[TRACKDIR_END] = {
	{-1, 0},
	{0, 1},
	{-1, 0},
	{0, 1},
	{1, 0},
	{0, 1},
	{0, 0},
	{0, 0},
	{1, 0},
	{0, -1},
	{0, -1},
	{1, 0},
	{0, -1},
	{-1, 0},
	{0, 0},
	{0, 0},
};
