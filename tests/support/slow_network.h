/**
 * A network game without a network: the player's commands come back some ticks after he gave them, as if a server had
 * sent them to everybody.
 */
#pragma once

#include <string>
#include <vector>

#include "command/command_type.h"

/** A command that went out. */
struct SentCommand {
	CommandContainer command;
	Owner company;
	unsigned due; ///< the tick in which it comes back
};

class SlowNetwork {
public:
	explicit SlowNetwork(unsigned delay);
	~SlowNetwork();
	SlowNetwork(const SlowNetwork &) = delete;
	SlowNetwork &operator=(const SlowNetwork &) = delete;

	/** All that went out since the last call. */
	static std::vector<SentCommand> TakeSent();
	/** What those cost that have come back since the last call. */
	static Money TakeCost();
};
