/**
 * Looking up names while the game goes on.
 *
 *     NameLookup lookup(NetworkAddress("game.example.org", 3979), SOCK_STREAM);
 *     if (lookup.IsFinished()) ... lookup.found
 *
 * The system's resolver lets whoever asks it wait, for seconds when no name server answers. So a process of its own
 * does that, and passes on what it hears. Numbers need none: they are there at once.
 */
#pragma once

#include <vector>

#include <sys/types.h>

#include "network/core/address.h"

class NameLookup {
public:
	NameLookup(const NetworkAddress &address, int socktype);
	~NameLookup();
	NameLookup(const NameLookup &) = delete;
	NameLookup &operator=(const NameLookup &) = delete;

	/** Whether the answer is there; waits so many milliseconds for it. */
	bool IsFinished(int wait = 0);

	std::vector<NetworkAddress> found; ///< in the resolver's order; nothing when nobody knows the name

private:
	pid_t process = -1; ///< that asks; -1: none
	Socket answer;
};
