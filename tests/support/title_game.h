/**
 * The living world behind the menu: a small town by the sea with trains, lorries, ships and aircraft.
 *
 * Land and town are laid out for the view that players see when the program starts; a company builds the rest by
 * commands. Invariant: every build and machine makes the same game, and nothing in it ever stops.
 */
#pragma once

#include <string>

/** Makes the game, plays until everything is on its way, and saves it with its view. */
void WriteTitleGame(const std::string &file);
