/*
 * Plays a server whose last allowed frame stays a fixed delay ahead of the current one. EndFrame()
 * must follow each frame, as in Run(): it notes new commands for TakeSent(), then moves the limit.
 */
#include "support/slow_network.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <utility>

#include "network/network_func.h"
#include "network/network_state.h"

namespace {

std::optional<unsigned> _delay; ///< nothing without a slow network
std::vector<CommandPacket> _sent;

} // namespace

SlowNetwork::SlowNetwork(unsigned delay)
{
	_delay = delay;
	_sent.clear();
	NetworkBeginServing();
	_frame_counter_max = delay;
}

SlowNetwork::~SlowNetwork()
{
	_delay.reset();
	NetworkClose();
}

void SlowNetwork::Run(int frames)
{
	for (int i = 0; i < frames; i++) {
		NetworkGameLoop();
		EndFrame();
	}
}

void SlowNetwork::EndFrame()
{
	if (!_delay.has_value()) return;
	// Needs the old limit: were 13 raised to 14 first, a command for frame 14 would be missed.
	std::ranges::copy_if(_local_command_queue, std::back_inserter(_sent),
		[](const CommandPacket &command) { return command.frame > _frame_counter_max; });
	_frame_counter_max = _frame_counter + *_delay;
}

std::vector<CommandPacket> SlowNetwork::TakeSent() { return std::exchange(_sent, {}); }
