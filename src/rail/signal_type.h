/**
 * Kinds, looks and states of railway signals.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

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
