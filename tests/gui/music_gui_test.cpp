/** The jukebox: what its buttons do, and the player's own lists. */
#include <gtest/gtest.h>

#include "gfx/fontcache.h"
#include "gui/every_window.h"
#include "gui/options/music_gui.h"
#include "gui/options/music_tracks.h"
#include "music/playlist.h"
#include "settings/misc_settings.h"
#include "support/robot.h"

namespace {

// LISTS is the first of several buttons in a row; the number of a playlist is added to it to reach
// its button. TRACKS_LISTS serves the same way in the other window.
enum Jukebox { PREVIOUS, NEXT, STOP, PLAY, MUSIC_VOLUME = 5, EFFECT_VOLUME = 7, SHUFFLE = 13, PROGRAMME, LISTS };
enum Tracks { ALL_SONGS, LIST = 2, TRACKS_LISTS, CLEAR = 9 };

void OpenFullList()
{
	msf.playlist = PLAYLIST_CUSTOM_1;
	// The player's own list becomes a copy of the list of all songs, so both sides of the window
	// are filled.
	msf.custom_1 = *_playlists[PLAYLIST_ALL];
	ShowMusicTrackSelection();
}

/** A line of one of the two lists. */
Point FindSong(int list, int row)
{
	const Window *w = FindWindowById(WCL_MUSIC_TRACK_SELECTION, 0);
	const int line = GetCharacterHeight(FS_NORMAL);
	const Rect r = w->GetWidget<NWidgetBase>(list)->GetCurrentRect();
	return {w->left + r.left + 20, w->top + r.top + 1 + row * line + line / 2};
}

} // namespace

TRY_WINDOWS(
	Music, {"Jukebox", ShowMusicWindow, WCL_MUSIC_WINDOW}, {"TrackSelection", OpenFullList, WCL_MUSIC_TRACK_SELECTION});

TEST(Jukebox, PlaysWhatIsChosen)
{
	Robot::Play([](Robot &robot) {
		// The settings start from their defaults, which the expected volumes and lists below rely
		// on.
		msf = {};
		ShowMusicWindow();
		const auto click = [&robot](int widget) {
			robot.Click(WCL_MUSIC_WINDOW, 0, widget);
			robot.Wait(3);
		};

		click(LISTS + PLAYLIST_NEW_STYLE);
		const Playlist &songs = *_playlists[PLAYLIST_NEW_STYLE];
		// A zero ends a playlist, so this makes sure that there is a second song for NEXT to go
		// to.
		ASSERT_NE(songs[1], 0);
		EXPECT_EQ(_music_wnd_cursong, songs[0]);
		click(NEXT);
		EXPECT_EQ(_music_wnd_cursong, songs[1]);
		click(PREVIOUS);
		EXPECT_EQ(_music_wnd_cursong, songs[0]);
		click(STOP);
		EXPECT_FALSE(_song_is_active);
		click(PLAY);
		EXPECT_TRUE(_song_is_active);
		click(SHUFFLE);
		EXPECT_TRUE(msf.shuffle);
		EXPECT_TRUE(FindWindowById(WCL_MUSIC_WINDOW, 0)->IsWidgetLowered(SHUFFLE));

		click(MUSIC_VOLUME);
		// The click lands in the middle of the slider, about half of 127. The other volume must
		// not move with it.
		EXPECT_NEAR(msf.music_vol, 63, 2);
		EXPECT_EQ(msf.effect_vol, 127);
		click(EFFECT_VOLUME);
		EXPECT_NEAR(msf.effect_vol, 63, 2);
	});
}

TEST(Jukebox, FillsOwnLists)
{
	Robot::Play([](Robot &robot) {
		msf = {};
		ShowMusicWindow();
		robot.Click(WCL_MUSIC_WINDOW, 0, PROGRAMME);
		ASSERT_NE(FindWindowById(WCL_MUSIC_TRACK_SELECTION, 0), nullptr);

		robot.Click(FindSong(ALL_SONGS, 3)); // the list of all songs can't be changed
		robot.Click(WCL_MUSIC_TRACK_SELECTION, 0, CLEAR);
		EXPECT_EQ((*_playlists[PLAYLIST_ALL])[0], 1);

		robot.Click(WCL_MUSIC_TRACK_SELECTION, 0, TRACKS_LISTS + PLAYLIST_CUSTOM_2);
		// Row n of all songs holds song n + 1, so rows 3, 0 and 5 add 4, 1 and 6, in the order of
		// the clicks.
		for (const int row : {3, 0, 5}) robot.Click(FindSong(ALL_SONGS, row));
		EXPECT_EQ(msf.custom_2, (Playlist{4, 1, 6}));
		// A click in the player's own list removes: row 1 holds song 1, and what follows moves up.
		robot.Click(FindSong(LIST, 1));
		robot.Click(FindSong(LIST, 2)); // below the last one
		EXPECT_EQ(msf.custom_2, (Playlist{4, 6}));

		// The list holds 31 songs and a closing zero. Two are in it, so 29 of the 35 clicks add
		// song 2 and the last six must change nothing.
		for (int i = 0; i < 35; i++) robot.Click(FindSong(ALL_SONGS, 1));
		EXPECT_EQ(msf.custom_2[30], 2);
		EXPECT_EQ(msf.custom_2[31], 0);
		robot.Click(WCL_MUSIC_TRACK_SELECTION, 0, CLEAR);
		EXPECT_EQ(msf.custom_2, Playlist{});
	});
}
