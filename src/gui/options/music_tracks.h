/** The window in which the player fills the two playlists of his own. */
#pragma once

void ShowMusicTrackSelection();
