/**
 * The jukebox.
 */
#pragma once

void ShowMusicWindow();
