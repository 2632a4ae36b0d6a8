/**
 * High scores: the best companies of each difficulty level, kept in a file, and those of the last network game.
 */
#pragma once

#include <string>

#include "base/strings_type.h"

struct Company;

struct HighScore {
	std::string company; ///< its president's name and its own
	StringID title = 0;  ///< follows from the score
	uint16_t score = 0;
};

constexpr int NUM_HIGHSCORES = 5;          ///< in each table, best first
constexpr int HIGHSCORE_TABLE_NETWORK = 4; ///< behind the four difficulty levels
extern HighScore _highscore_table[HIGHSCORE_TABLE_NETWORK + 1][NUM_HIGHSCORES];

/** A file that can't be read, such as another player's, stays as it is, and none are kept any more. */
void LoadFromHighScore();
void SaveToHighScore();
/** Enters a company, which is saved at once; returns its place, or -1 when it has none. */
int SaveHighScoreValue(const Company *c);
/** Fills the network table; returns the place of this player's company, or -1. */
int SaveHighScoreValueNetwork();
StringID EndGameGetPerformanceTitleFromValue(unsigned value);
