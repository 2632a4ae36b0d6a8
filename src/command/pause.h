/**
 * Why the game stands still: it goes on when no reason is left.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"
#include "command/command_record.h"

enum PauseMode : uint8_t {
	PM_UNPAUSED = 0,
	PM_PAUSED_NORMAL = 0x01,         ///< by a player
	PM_PAUSED_SAVELOAD = 0x02,       ///< the window to save or load is open
	PM_PAUSED_JOIN = 0x04,           ///< somebody joins the network game
	PM_PAUSED_ERROR = 0x08,          ///< something went wrong, and a player must look at it
	PM_PAUSED_ACTIVE_CLIENTS = 0x10, ///< too few players in the network game
};
DECLARE_ENUM_AS_BIT_SET(PauseMode)

extern PauseMode _pause_mode;

/** What CMD_PAUSE does with one reason. */
struct PauseChange {
	uint32_t reason = PM_PAUSED_NORMAL; ///< a PauseMode
	bool pause = true;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->reason);
		fields.P2(0, 32, this->pause);
	}
};
