/**
 * The frames of a network game.
 */
#include "base/log.h"
#include "command/outside.h"
#include "network/command_queue.h"
#include "network/network_func.h"
#include "network/network_state.h"
#include "network/tick.h"
#include "settings/settings_type.h"

static void RunServerFrame()
{
	_frame_counter++;
	if (_frame_counter > _frame_counter_max) {
		_frame_counter_max = _frame_counter + _settings_client.network.frame_freq;
	}
	/* The server's own stamps are never late. */
	if (!NetworkExecuteLocalCommandQueue()) NOT_REACHED();
	StateGameLoop();
}

void NetworkGameLoop()
{
	if (_network_server) RunServerFrame();
}
