/**
 * The place that the player looks at goes with the game.
 */
#pragma once

#include <cstdint>

/* The main view when the game was saved. */
extern int32_t _saved_scrollpos_x;
extern int32_t _saved_scrollpos_y;
extern uint8_t _saved_scrollpos_zoom;

void SaveViewportBeforeSaveGame();
void ResetViewportAfterLoadGame();
