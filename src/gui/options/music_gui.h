/**
 * The player of songs.
 */
#pragma once

void ShowMusicWindow();

/** Once per frame: the next song follows the one that has ended. */
void MusicLoop();
/** Begins the list of songs anew. */
void ResetMusic();
