/**
 * Commands that wait for their frame.
 *
 * In a network game no command runs where and when it was given: `DoCommandP` only tests it there, and hands it to
 * `NetworkSend_Command`. The server stamps it with the first frame that nobody may run yet, and every instance, the
 * server among them, executes it when it gets there. Invariant: all execute the same commands, in the same order,
 * before the same tick.
 */
#pragma once

#include <deque>

#include "command/command_type.h"

struct CommandPacket : CommandContainer {
	CompanyID company = COMPANY_SPECTATOR; ///< for whom it acts
	uint32_t frame = 0;                    ///< in which it is executed
	bool my_cmd = false;                   ///< given here: its callback and its refusal are for this player
};

/** What this instance will execute, in this order. */
extern std::deque<CommandPacket> _local_command_queue;

/** Executes what is due in this frame. False when something was due before: this world has left that of the others. */
[[nodiscard]] bool NetworkExecuteLocalCommandQueue();
void NetworkFreeLocalCommandQueue();
