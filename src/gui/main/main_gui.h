/**
 * The window with the map, and what belongs to the game as a whole.
 */
#pragma once

/** Asks whether the player really wants to leave the program. */
void AskExitGame();
/** The status bar shows whether an automatic save is due. */
void RedrawAutosave();
