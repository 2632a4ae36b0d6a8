/**
 * A loaded game may bring the program down before it runs, most likely because add-ons are missing. Then the player
 * reads so before the crash is reported.
 */
#pragma once

#include <csignal>

/** While it lives, a crash is explained. */
class LoadCrashGuard {
public:
	LoadCrashGuard();
	~LoadCrashGuard();

	/** The add-ons have been looked for: prepares what a crash will say. In a crash nothing can be put together. */
	static void TellNewGRFs();
};
