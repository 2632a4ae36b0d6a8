/** The game as it is when the program starts. */
#pragma once

/** Forgets whatever was there: the world, files and pictures, what was pressed and spoken. */
void StartAfresh();
/** Whole worlds need the game's own pictures, but no screen; false when the game isn't built. */
bool PrepareToMakeWorlds();
/** All settings have their defaults. */
void ForgetSettings();
