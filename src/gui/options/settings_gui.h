/** The windows in which the player sets up the game. */
#pragma once

void ShowGameOptions();
/** All settings, sorted in groups. */
void ShowGameSettings();
