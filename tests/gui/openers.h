/**
 * How every window of the game is opened.
 */
#pragma once

#include <span>

#include "window/window_type.h"

struct Opener {
	const char *name; ///< letters and digits only
	void (*open)();   ///< in a new game, in which the player has a company; it may build what it needs
	WindowClass cls;
	int number = 0;
};

std::span<const Opener> GetOpeners();
