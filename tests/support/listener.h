/**
 * A player who only listens: how loud a saved game is where much happens, and where little does.
 */
#pragma once

#include <string>

/** Prints what is heard in a minute at each place; loudness is in LUFS, 10 less is half as loud. */
void ListenToGame(const std::string &file);
