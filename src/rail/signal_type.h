/**
 * Railway signals: their kinds, looks and states, and where on a track they stand.
 *
 * A tile has four places for signals: bits 8 and 4 guard the two ways of its first track (x, y, upper or left), bits 2
 * and 1 those of the second (lower or right).
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"
#include "grid/track_type.h"

enum SignalType : uint8_t {
	SIGTYPE_NORMAL,
	SIGTYPE_ENTRY, ///< red also when all exits behind it are
	SIGTYPE_EXIT,
	SIGTYPE_COMBO,      ///< entry and exit
	SIGTYPE_PBS,        ///< guards reserved paths; may be passed from behind
	SIGTYPE_PBS_ONEWAY, ///< the same, but not from behind
	SIGTYPE_END,
};
DECLARE_ENUM_INCREMENT(SignalType)

enum SignalVariant : uint8_t {
	SIG_ELECTRIC,
	SIG_SEMAPHORE,
};

enum SignalState : uint8_t {
	SIGNAL_STATE_RED,
	SIGNAL_STATE_GREEN,
};

/** What a segment of track holds, seen by who enters it. */
enum SignalSegmentState : uint8_t {
	SIGSEG_FREE,
	SIGSEG_FULL, ///< a train, or no way out
	SIGSEG_PBS,  ///< a path signal faces into it
};

/** Whether trains must reserve their way to pass. */
constexpr bool IsPbsSignal(SignalType type) { return type == SIGTYPE_PBS || type == SIGTYPE_PBS_ONEWAY; }

/** The two places on each track. */
inline constexpr uint8_t _signal_on_track[TRACK_END] = {12, 12, 12, 3, 12, 3};
/** The signal that a train on this trackdir obeys. */
inline constexpr uint8_t _signal_along_trackdir[TRACKDIR_END] = {8, 8, 8, 2, 4, 1, 0, 0, 4, 4, 4, 1, 8, 2, 0, 0};
/** The signal of the opposite way. */
inline constexpr uint8_t _signal_against_trackdir[TRACKDIR_END] = {4, 4, 4, 1, 8, 2, 0, 0, 8, 8, 8, 2, 4, 1, 0, 0};

constexpr uint8_t SignalOnTrack(Track track) { return _signal_on_track[track]; }
constexpr uint8_t SignalAlongTrackdir(Trackdir trackdir) { return _signal_along_trackdir[trackdir]; }
constexpr uint8_t SignalAgainstTrackdir(Trackdir trackdir) { return _signal_against_trackdir[trackdir]; }
