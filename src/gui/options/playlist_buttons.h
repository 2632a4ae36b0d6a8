/**
 * The buttons of the playlists, of which the chosen one is pressed. Their numbers follow each other.
 */
#pragma once

#include "music/playlist.h"
#include "settings/misc_settings.h"
#include "window/window.h"

inline void PressPlaylistButton(Window *w, int first)
{
	for (int list = 0; list < PLAYLIST_END; list++) w->SetWidgetLoweredState(first + list, list == msf.playlist);
}

/** After another choice: its songs begin at once. */
inline void StartPlaylistAnew()
{
	StopMusic();
	SelectSongToPlay();
}
