/**
 * The way of a command from whoever gives it to the frame in which all execute it.
 */
#include "network/command_queue.h"

#include <utility>

#include "command/command_func.h"
#include "command/outside.h"
#include "network/network_state.h"

std::deque<CommandPacket> _local_command_queue;

void NetworkSend_Command(
	TileIndex tile, uint32_t p1, uint32_t p2, uint32_t cmd, CommandCallback *callback, const char *text, Owner company)
{
	const CommandContainer command{tile, p1, p2, cmd, callback, text == nullptr ? "" : text};
	_local_command_queue.push_back({command, company, _frame_counter_max + 1, true});
}

bool NetworkExecuteLocalCommandQueue()
{
	while (!_local_command_queue.empty() && _local_command_queue.front().frame <= _frame_counter) {
		/* It may give further commands, or end the game and with it the queue. */
		CommandPacket next = std::move(_local_command_queue.front());
		_local_command_queue.pop_front();
		if (next.frame < _frame_counter) return false;

		next.cmd |= CMDW_FROM_NETWORK;
		const ActAs company(next.company);
		DoCommandP(next, next.my_cmd);
	}
	return true;
}

void NetworkFreeLocalCommandQueue() { _local_command_queue.clear(); }
