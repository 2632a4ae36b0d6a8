/**
 * The player of songs: which one comes next.
 *
 * Songs have the numbers 1 to 31, their places in the set of songs; the first one belongs to the title screen. The
 * queue begins with the song that plays. It is made from the chosen playlist, and turned when a song has ended.
 */
#pragma once

#include <array>
#include <cstdint>

/** Numbers of songs, ended by 0. */
using Playlist = std::array<uint8_t, 33>;

enum PlaylistIndex : uint8_t {
	PLAYLIST_ALL,
	PLAYLIST_OLD_STYLE,
	PLAYLIST_NEW_STYLE,
	PLAYLIST_EZY_STREET,
	PLAYLIST_CUSTOM_1, ///< from here on the player chooses the songs
	PLAYLIST_CUSTOM_2,
	PLAYLIST_END,
};

extern const std::array<Playlist *, PLAYLIST_END> _playlists;

extern uint8_t _music_wnd_cursong; ///< the song that plays; 0: none
extern bool _song_is_active;       ///< a song of the queue plays

/** Makes the playlists anew from the set of songs. */
void InitializeMusic();

void SelectPlaylist(uint8_t list);
/** Fills the queue from the chosen playlist, mixed if the player likes that. */
void SelectSongToPlay();
void StopMusic();
/** The neighbour of the playing song in the queue is next. */
void PlayNextSong();
void PlayPreviousSong();

/** Plays the title song. */
void ResetMusic();
/** Once per frame: the next song follows the one that has ended. */
void MusicLoop();
