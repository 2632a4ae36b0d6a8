/**
 * All songs at the left, those of the chosen playlist at the right. A click adds a song there or takes it away.
 *
 * Both lists show all their lines at once, in letters that can be read on the small display, too.
 */
#include "gui/options/music_tracks.h"

#include <algorithm>

#include "catalogue/texts/music.h"
#include "gfx/base_media.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/options/playlist_buttons.inc"
#include "music/playlist.h"
#include "settings/misc_settings.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/window.h"

namespace {

enum TrackSelectionWidgets {
	W_ALL_SONGS,
	W_PLAYLIST_NAME,
	W_PLAYLIST,
	W_PLAYLIST_FIRST, ///< and one for each playlist
	// Comes right after the PLAYLIST_END buttons. W_PLAYLIST_FIRST is 3, so the button of list 2
	// is widget 5; another widget put inside this range would be taken for a playlist by OnClick.
	W_CLEAR = W_PLAYLIST_FIRST + PLAYLIST_END,
};

// The least size of a list; UpdateWidgetSize enlarges it where the songs of the set need more.
constexpr MinSize LIST{180, 194};
constexpr Resize FIXED{0, 0};

constexpr Widgets _nested_music_track_selection_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_MUSIC_TRACKS_CAPTION}},
	Panel{
		Row{
			Spacing{2, 4, 2},
			Column{
				Label{TXT_MUSIC_TRACKS_ALL, Fill{1, 0}},
				Panel{W_ALL_SONGS, Tip{TXT_MUSIC_TRACKS_TIP_ADD}, Rows{}, LIST, Fill{1, 1}, FIXED},
				Spacer{MinSize{0, 2}},
			},
			Column{
				Spacer{MinSize{60, 30}},
				PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_ALL),
				PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_OLD_STYLE),
				PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_NEW_STYLE),
				PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_EZY_STREET),
				PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_CUSTOM_1),
				PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_CUSTOM_2),
				Spacer{MinSize{0, 16}},
				PushTextButton{W_CLEAR, TXT_MUSIC_TRACKS_BUTTON_CLEAR, TXT_MUSIC_TRACKS_TIP_CLEAR, Fill{1, 0}},
				Spacer{Fill{0, 1}},
			},
			Column{
				Label{W_PLAYLIST_NAME, TXT_MUSIC_PLAYLIST_NAME, Fill{1, 0}},
				Panel{W_PLAYLIST, Tip{TXT_MUSIC_TRACKS_TIP_REMOVE}, Rows{}, LIST, Fill{1, 1}, FIXED},
				Spacer{MinSize{0, 2}},
			},
		},
	},
};

constexpr WindowDesc _music_track_selection_desc{
	.cls = WCL_MUSIC_TRACK_SELECTION,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_music_track_selection_widgets,
};

// One comparison is enough as long as the player's own lists stand behind the others in the
// numbering.
bool IsCustom(uint8_t list) { return list >= PLAYLIST_CUSTOM_1; }

// Songs count from 1, the arrays of the set from 0. Song 0 must not get here, as its index would
// wrap round to a huge one.
bool IsInSet(size_t song) { return !BaseMusic::GetUsedSet()->song_name[song - 1].empty(); }

void SetSongParameters(size_t song)
{
	const MusicSet *set = BaseMusic::GetUsedSet();
	SetDParam(0, set->track_nr[song - 1]);
	SetDParam(1, 2); // digits
	SetDParamStr(2, set->song_name[song - 1]);
}

/** The song in a line of a list; 0 below the last one. */
uint8_t GetSong(int list, int row)
{
	// No search here: a playlist holds its songs in the order of its lines, with 0 behind the
	// last.
	if (list == W_PLAYLIST) return (*_playlists[msf.playlist])[row];
	const auto &tracks = BaseMusic::GetUsedSet()->track_nr; // they count the songs that are there
	// For row 0 the search is for track number 1; if the fifth element holds it, song 5 is
	// returned. Songs missing from the set thus leave no gaps between the lines.
	const auto track = std::find(tracks.begin(), tracks.end(), row + 1);
	return track != tracks.end() ? static_cast<uint8_t>(track - tracks.begin() + 1) : 0;
}

void AppendSong(Playlist &list, uint8_t song)
{
	const auto end = std::find(list.begin(), list.end(), 0);
	// The first 0 marks where the songs end. When NUM_FILES songs stand before it, the list is
	// full and stays as it is. A song that is already in the list is added once more.
	if (end - list.begin() < static_cast<int>(MusicSet::NUM_FILES)) *end = song;
}

/** Later songs move up. */
void RemoveSong(Playlist &list, int row)
{
	// With 3, 7, 9, 0 and row 1 this gives 3, 9, 0, 0. Without the 0 put at the back, a list
	// filled to its last element would end with the same song twice.
	std::copy(list.begin() + row + 1, list.end(), list.begin() + row);
	list.back() = 0;
}

struct MusicTrackSelectionWindow : Window {
	MusicTrackSelectionWindow(const WindowDesc &desc, int number)
	{
		this->CreateNestedTree(desc);
		this->SetWidgetsLoweredState(true, W_ALL_SONGS, W_PLAYLIST);
		// The count is fixed, however few songs the set or the playlist has. For a line without a
		// song GetSong answers 0, which drawing and clicking both check.
		this->vscroll.SetCount(MusicSet::NUM_FILES);
		this->OnInvalidateData(0);
		this->FinishInitNested(desc, number);
	}

	void OnInvalidateData(int) override
	{
		PressPlaylistButton(this, W_PLAYLIST_FIRST);
		this->SetWidgetDisabledState(W_CLEAR, !IsCustom(msf.playlist));
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_PLAYLIST_NAME) SetDParam(0, TXT_MUSIC_PLAYLIST_ALL + msf.playlist);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		if (widget == W_PLAYLIST_NAME) {
			// Makes room for the longest name, so that the label fits whichever list is chosen.
			// The names are found by adding the number of the list, so they must stand in the same
			// order as the playlists.
			for (int list = 0; list < PLAYLIST_END; list++) {
				SetDParam(0, TXT_MUSIC_PLAYLIST_ALL + list);
				MakeRoomFor(size, {}, TXT_MUSIC_PLAYLIST_NAME);
			}
		} else if (widget == W_ALL_SONGS || widget == W_PLAYLIST) {
			// As wide as the widest song and as high as one line for each song of the set, since
			// neither list has a scrollbar.
			Dimension lines{};
			for (size_t song = 1; song <= MusicSet::NUM_FILES; song++) {
				if (!IsInSet(song)) continue;
				SetSongParameters(song);
				lines.width = std::max(lines.width, GetStringBoundingBox(TXT_MUSIC_SONG_LINE).width);
				lines.height += GetCharacterHeight(FS_NORMAL);
			}
			*size = maxdim(*size, {lines.width + padding.width + 4, lines.height + padding.height + 2});
		}
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_ALL_SONGS && widget != W_PLAYLIST) return;
		GfxFillRect(r.left + 1, r.top + 1, r.right - 1, r.bottom - 1, 0);
	}

	void DrawRow(RowRect r, int widget, int row) const override
	{
		const uint8_t song = GetSong(widget, row);
		if (song == 0) return;
		SetSongParameters(song);
		DrawString(r, TXT_MUSIC_SONG_LINE);
	}

	/** Only lists of the player's own change. The song that plays goes on. */
	void OnRowClick(int widget, int row, int, int) override
	{
		const uint8_t song = GetSong(widget, row);
		if (!IsCustom(msf.playlist) || song == 0) return;
		Playlist &list = *_playlists[msf.playlist];
		// Removal goes by the row and not by the song, because the same song may stand in several
		// lines.
		widget == W_PLAYLIST ? RemoveSong(list, row) : AppendSong(list, song);
		this->SetDirty();
		SelectSongToPlay();
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_CLEAR:
				// Since 0 ends a list, one filled with it is empty.
				_playlists[msf.playlist]->fill(0);
				this->SetDirty();
				StartPlaylistAnew();
				break;
			default:
				// W_CLEAR has its own case, so what remains from W_PLAYLIST_FIRST on is a playlist
				// button.
				if (widget < W_PLAYLIST_FIRST) break;
				SelectPlaylist(static_cast<uint8_t>(widget - W_PLAYLIST_FIRST));
				StartPlaylistAnew();
				break;
		}
	}
};

} // namespace

void ShowMusicTrackSelection() { AllocateWindowDescFront<MusicTrackSelectionWindow>(_music_track_selection_desc, 0); }
