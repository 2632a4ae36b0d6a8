/**
 * The busy game at its full size: four companies with five hundred vehicles between towns that have grown for thirty
 * years. `full_game.sav` keeps it, for all that has to be measured or to hold in a full world.
 */
#pragma once

#include <functional>
#include <string>

/** Plays the thirty years, which takes minutes, and saves the game. */
void WriteFullGame(const std::string &file);

/** Loads the game that is kept. */
void LoadFullGame();

/** Loads any other that is to be played on. */
void LoadGame(const std::string &file);

/** The same, with a screen that shows its largest town; what is returned draws that anew. */
std::function<void()> LookAtLargestTown();
