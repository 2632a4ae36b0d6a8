/**
 * Difficulty levels: ready sets of values, and the values of old games.
 */
#pragma once

struct DifficultySettings;
struct GameSettings;

/** Gives a level's values; the custom level leaves all others as they are. */
void SetDifficultyLevel(int level, DifficultySettings &settings);

/** Takes over the values that an old configuration file or savegame brought; `values` of them, from the first on. */
void ConvertOldDifficulty(GameSettings &settings, int values);
