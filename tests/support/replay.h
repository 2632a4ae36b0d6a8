/**
 * Plays a game again from its log.
 *
 * `-d desync=1` keeps each new world as it began and writes every command into `commands-out.log` beside it; with
 * `desync=3` the game is also saved every 32 days. Where nothing but the commands decides, the same world goes through
 * the same states again. So the first saved game that differs tells when something else did.
 */
#pragma once

#include <string>

/** Plays the last world of a log as far as the saved games agree, and tells how far that was and what differs then. */
std::string ReplayGame(const std::string &log);
