/** Choosing, shuffling and turning the queue of songs. */
#include "music/playlist.h"

#include <algorithm>

#include "base/random_func.h"
#include "files/fileio.h"
#include "gfx/base_media.h"
#include "music/music_driver.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"
#include "window/window_func.h"
#include "window/window_type.h"

// Keeps a queue of song numbers, hands the front one to the music driver and turns the queue when
// the driver reports the end. MusicLoop drives this: while no song is active, PlayPlaylistSong
// fills the queue if it has to and starts its front. PlayNextSong and PlayPreviousSong only turn
// the queue and clear _song_is_active, so the next MusicLoop starts the new front. InitializeMusic
// has to run before the fixed playlists hold anything.
static constexpr uint8_t TITLE_SONG = 1;

static Playlist _playlist_all;
static Playlist _playlist_old_style;
static Playlist _playlist_new_style;
static Playlist _playlist_ezy_street;

const std::array<Playlist *, PLAYLIST_END> _playlists = {
	&_playlist_all,
	&_playlist_old_style,
	&_playlist_new_style,
	&_playlist_ezy_street,
	&msf.custom_1,
	&msf.custom_2,
};

uint8_t _music_wnd_cursong = TITLE_SONG;
bool _song_is_active = false;

static Playlist _cur_playlist; ///< the queue
static bool _is_queue_mixed = false;

// The search leaves out the last place, so a list without any 0 still ends there: at most 32 songs
// count, and the result can always be read.
static auto EndOfSongs(Playlist &list) { return std::find(list.begin(), list.end() - 1, 0); }

static bool IsSongInSet(uint8_t song)
{
	const MusicSet *set = BaseMusic::GetUsedSet();
	// Songs count from 1 and names from 0; the range is tested first, so 0 or a number that is too
	// high never becomes an index.
	return set != nullptr && song > 0 && song <= MusicSet::NUM_FILES && !set->song_name[song - 1].empty();
}

/** Where the player program finds a song; nothing when it isn't there. */
static std::optional<std::string> FindSongFile(uint8_t song)
{
	if (!IsSongInSet(song)) return std::nullopt;
	return FioFindFullPath(GM_DIR, BaseMusic::GetUsedSet()->files[song - 1].filename);
}

static void RedrawJukebox() { SetWindowDirty(WCL_MUSIC_WINDOW, 0); }

static void FillPlaylist(Playlist &list, uint8_t first, uint8_t last)
{
	list = {};
	auto end = list.begin();
	for (uint8_t song = first; song <= last; song++) {
		// A missing song leaves no gap, since a 0 in the middle would end the list: with 12 and 14
		// but no 13 it begins 12, 14, 0.
		if (IsSongInSet(song)) *end++ = song;
	}
}

/** Forgets songs that the set doesn't have. */
static void ValidatePlaylist(Playlist &list)
{
	const auto is_missing = [](uint8_t song) { return !IsSongInSet(song); };
	const auto end = std::remove_if(list.begin(), EndOfSongs(list), is_missing);
	// Behind the songs that remove_if keeps, old numbers are left over; 5, 9, 7 without 9 has to
	// become 5, 7, 0.
	std::fill(end, list.end(), 0);
}

void InitializeMusic()
{
	FillPlaylist(_playlist_all, 1, 31);
	FillPlaylist(_playlist_old_style, 2, 11);
	FillPlaylist(_playlist_new_style, 12, 21);
	FillPlaylist(_playlist_ezy_street, 22, 31);
	ValidatePlaylist(msf.custom_1);
	ValidatePlaylist(msf.custom_2);

	if (_music_wnd_cursong != 0 && !IsSongInSet(_music_wnd_cursong)) {
		_music_wnd_cursong = 0;
		_song_is_active = false;
		_cur_playlist = {};
	}
}

void SelectPlaylist(uint8_t list)
{
	msf.playlist = list;
	InvalidateWindowData(WCL_MUSIC_TRACK_SELECTION, 0);
	InvalidateWindowData(WCL_MUSIC_WINDOW, 0);
}

/** The title screen keeps the order. */
static bool ShallMixQueue() { return msf.shuffle && _game_mode != GM_MENU; }

static void ShuffleQueue()
{
	for (int i = 0; i < 500; i++) {
		const uint32_t r = _interactive_random.Next();
		uint8_t &a = _cur_playlist[r % 32];
		uint8_t &b = _cur_playlist[(r >> 8) % 32];
		// Places that hold 0 take no part, so the songs stay together at the front.
		if (a != 0 && b != 0) std::swap(a, b);
	}
}

void SelectSongToPlay()
{
	Playlist &list = *_playlists[msf.playlist];
	_cur_playlist = {};
	std::copy_if(list.begin(), EndOfSongs(list), _cur_playlist.begin(),
		[](uint8_t song) { return FindSongFile(song).has_value(); });
	_is_queue_mixed = ShallMixQueue();
	if (_is_queue_mixed) ShuffleQueue();

	/* The others follow the song that plays. */
	const auto end = EndOfSongs(_cur_playlist);
	// A queue of 4, 7, 2, 9 becomes 2, 9, 4, 7 while 2 plays. PlayNextSong relies on the playing
	// song being in front.
	const auto playing = std::find(_cur_playlist.begin(), end, _music_wnd_cursong);
	if (_song_is_active && playing != end) std::rotate(_cur_playlist.begin(), playing, end);
}

static void DoPlaySong()
{
	if (const std::optional<std::string> path = FindSongFile(_music_wnd_cursong)) {
		MusicDriver::Current()->PlaySong(*path);
	}
	RedrawJukebox();
}

void StopMusic()
{
	_music_wnd_cursong = 0;
	MusicDriver::Current()->StopSong();
	_song_is_active = false;
	RedrawJukebox();
}

void PlayNextSong()
{
	if (!_song_is_active) return;
	const auto end = EndOfSongs(_cur_playlist);
	// 1, 2, 3 becomes 2, 3, 1. An empty queue has to be left out, as begin() + 1 would lie behind
	// its end.
	if (end != _cur_playlist.begin()) std::rotate(_cur_playlist.begin(), _cur_playlist.begin() + 1, end);
	_song_is_active = false;
	RedrawJukebox();
}

void PlayPreviousSong()
{
	const auto end = EndOfSongs(_cur_playlist);
	if (!_song_is_active || end == _cur_playlist.begin()) return;
	std::rotate(_cur_playlist.begin(), end - 1, end);
	_song_is_active = false;
	RedrawJukebox();
}

static void PlayPlaylistSong()
{
	// A queue made in order on the title screen is made anew once a game with shuffling runs.
	const bool is_from_title = ShallMixQueue() && !_is_queue_mixed;
	if (_cur_playlist[0] == 0 || is_from_title) SelectSongToPlay();
	if (_cur_playlist[0] == 0) {
		StopMusic(); // a song that has left the list may still play
		// Otherwise MusicLoop would try to fill the queue again at each call.
		msf.playing = false;
		return;
	}
	_music_wnd_cursong = _cur_playlist[0];
	_song_is_active = true;
	DoPlaySong();
}

void ResetMusic()
{
	_music_wnd_cursong = TITLE_SONG;
	DoPlaySong();
}

void MusicLoop()
{
	MusicDriver *const driver = MusicDriver::Current();
	if (!msf.playing) {
		if (_song_is_active) StopMusic();
		driver->IsSongPlaying(); // the driver may still have to see to the end of the last song
		return;
	}

	if (!_song_is_active) PlayPlaylistSong();
	if (!_song_is_active || driver->IsSongPlaying()) return;

	if (_game_mode == GM_MENU && FindSongFile(TITLE_SONG).has_value()) {
		ResetMusic();
		return;
	}
	// The queue has to turn before StopMusic clears _song_is_active, without which PlayNextSong
	// does nothing.
	PlayNextSong();
	StopMusic();
	PlayPlaylistSong();
}
