/**
 * A server without players whose frames run ahead: whatever is done comes back some frames later, as it does for
 * somebody far away from his server.
 */
#pragma once

#include <vector>

#include "network/command_queue.h"

class SlowNetwork {
public:
	/** So many frames pass between a command and the frame that executes it. */
	explicit SlowNetwork(unsigned delay = 0);
	~SlowNetwork();
	SlowNetwork(const SlowNetwork &) = delete;
	SlowNetwork &operator=(const SlowNetwork &) = delete;

	/** Runs frames without a player; with one, the robot does. */
	static void Run(int frames = 1);
	/** After each frame: notes what went out, and lets the others run on. */
	static void EndFrame();
	/** All that went out since the last call. */
	static std::vector<CommandPacket> TakeSent();
};
