/** The jukebox: buttons, volumes and playlists. What they show and change lives with the player of songs. */
#include "gui/options/music_gui.h"

#include <algorithm>

#include "catalogue/sprites.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/music.h"
#include "gfx/base_media.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/options/music_tracks.h"
#include "gui/options/playlist_buttons.inc"
#include "music/music_driver.h"
#include "music/playlist.h"
#include "settings/misc_settings.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/error.h"
#include "window/window.h"

namespace {

// Draws the jukebox and turns clicks into changes of the state it shares with the player of songs.
// Volumes, shuffling and whether music plays are kept in msf, and the current song in
// _music_wnd_cursong, which is drawn but not changed here. A changed order or playlist is stored
// first, then StartPlaylistAnew makes the player take it up. Sliders write the volume they are
// given by reference, and the music driver is told when its own has moved. The playlist buttons
// come last, because their numbers are W_PLAYLIST_FIRST plus the playlist.
enum MusicWidgets {
	W_PREVIOUS,
	W_NEXT,
	W_STOP,
	W_PLAY,
	W_SLIDERS,
	W_MUSIC_VOLUME,
	W_METER,
	W_EFFECT_VOLUME,
	W_TRACK_INFO,
	W_TRACK_CAPTION,
	W_TRACK,
	W_TITLE_CAPTION,
	W_TITLE,
	W_SHUFFLE,
	W_PROGRAMME,
	W_PLAYLIST_FIRST, ///< and one for each playlist
};

// Both ends of a slider rest on this: volumes run from 0 to 127, and positions are scaled by it
// when drawing and when clicking.
constexpr int MAX_VOLUME = 127;
constexpr uint64_t TRACK_DIGITS = 2;

constexpr MinSize BUTTON{22, 22};

/** A slider between its title and its scale. */
constexpr auto VolumeColumn(MusicWidgets slider, StringID title, StringID tip)
{
	constexpr auto dash = [] { return Label{TXT_MUSIC_JUKEBOX_SCALE_DASH, Fill{1, 0}}; };
	return Column{
		Label{title, Fill{1, 0}},
		Empty{slider, MinSize{67, 0}, TextLines{1}, Tip{tip}, Fill{1, 0}},
		Row{
			Label{TXT_MUSIC_JUKEBOX_SCALE_MIN},
			dash(),
			dash(),
			dash(),
			dash(),
			dash(),
			Label{TXT_MUSIC_JUKEBOX_SCALE_MAX},
		},
	};
}

// The pictures of the buttons for previous, next and play are those for reading from left to
// right; OnInit replaces them to suit the language.
constexpr Widgets _nested_music_window_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_MUSIC_JUKEBOX_CAPTION}},
	Row{
		Column{
			Panel{Fill{1, 1}},
			Row{
				PushImageButton{W_PREVIOUS, SPR_ICON_JUKEBOX, TXT_MUSIC_JUKEBOX_TIP_PREVIOUS, BUTTON},
				PushImageButton{W_NEXT, SPR_ICON_JUKEBOX + 1, TXT_MUSIC_JUKEBOX_TIP_NEXT, BUTTON},
				PushImageButton{W_STOP, SPR_ICON_JUKEBOX + 2, TXT_MUSIC_JUKEBOX_TIP_STOP, BUTTON},
				PushImageButton{W_PLAY, SPR_ICON_JUKEBOX + 3, TXT_MUSIC_JUKEBOX_TIP_PLAY, BUTTON},
			},
			Panel{Fill{1, 1}},
		},
		Panel{
			W_SLIDERS,
			Fill{1, 1},
			Row{
				Spacing{20, 0, 20},
				VolumeColumn(W_MUSIC_VOLUME, TXT_MUSIC_JUKEBOX_MUSIC_VOLUME, TXT_MUSIC_JUKEBOX_TIP_MUSIC_VOLUME),
				Panel{W_METER, MinSize{16, 20}, Padding{1, 11, 1, 11}},
				VolumeColumn(W_EFFECT_VOLUME, TXT_MUSIC_JUKEBOX_EFFECT_VOLUME, TXT_MUSIC_JUKEBOX_TIP_SLIDERS),
			},
		},
	},
	Panel{
		W_TRACK_INFO,
		Row{
			Spacing{6, 0, 6},
			Column{
				Spacer{Fill{0, 1}},
				TextButton{W_SHUFFLE, TXT_MUSIC_JUKEBOX_BUTTON_SHUFFLE, TXT_MUSIC_JUKEBOX_TIP_SHUFFLE, MinSize{50, 8}},
				Spacer{Fill{0, 1}},
			},
			Column{
				Padding{0, 0, 3, 3},
				Label{W_TRACK_CAPTION, TXT_MUSIC_JUKEBOX_TRACK},
				Panel{W_TRACK, Fill{1, 0}},
			},
			Column{
				Padding{0, 3, 3, 0},
				Label{W_TITLE_CAPTION, TXT_MUSIC_JUKEBOX_TITLE, Fill{1, 0}},
				Panel{W_TITLE, Fill{1, 0}},
			},
			Column{
				Spacer{Fill{0, 1}},
				PushTextButton{
					W_PROGRAMME, TXT_MUSIC_JUKEBOX_BUTTON_PROGRAMME, TXT_MUSIC_JUKEBOX_TIP_PROGRAMME, MinSize{50, 8}},
				Spacer{Fill{0, 1}},
			},
		},
	},
	Row{
		NCF_EQUAL_SIZE,
		PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_ALL),
		PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_OLD_STYLE),
		PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_NEW_STYLE),
		PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_EZY_STREET),
		PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_CUSTOM_1),
		PlaylistButton(W_PLAYLIST_FIRST, PLAYLIST_CUSTOM_2),
	},
};

constexpr WindowDesc _music_window_desc{
	.cls = WCL_MUSIC_WINDOW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_music_window_widgets,
};

void DrawSlider(const Rect &r, int volume)
{
	constexpr int KNOB_WIDTH = 4;
	DrawFrameRect(r.left, r.top + 2, r.right, r.bottom - 2, COLOUR_GREY, FRAME_LOWERED);
	// Multiplied first, as whole numbers would otherwise lose the fraction. On a slider with 66
	// pixels from left to right, volume 64 gives 64 * 66 / 127 = 33.
	const int from_start = volume * (r.right - r.left) / MAX_VOLUME;
	// Near the right edge the knob is held back so that its 4 pixels still fit: with r.right at 66
	// it starts at 63 at most.
	const int knob = std::min(RowRect(r).At(from_start), r.right - KNOB_WIDTH + 1);
	/* Grey ones get lost on the small display. */
	DrawFrameRect(knob, r.top, knob + KNOB_WIDTH - 1, r.bottom, COLOUR_YELLOW);
}

/** Eight lamps, the loudest at the top. */
void DrawMeter(const Rect &r)
{
	// The colours are listed from the bottom up, since drawing starts there.
	constexpr uint8_t LAMPS[] = {208, 208, 208, 208, 208, 191, 191, 184};
	GfxFillRect(r.left, r.top, r.right, r.bottom, 0);
	int y = r.bottom;
	for (const uint8_t colour : LAMPS) {
		GfxFillRect(r.left, y, r.right, y, colour);
		// Steps of two leave a dark line between the lamps. Eight of them take 15 pixels, which
		// fit into the least height of 20 given to the meter.
		y -= 2;
	}
}

struct MusicWindow : Window {
	MusicWindow(const WindowDesc &desc, int number)
	{
		this->CreateNestedTree(desc);
		// Needs the widgets of CreateNestedTree, and comes before the window is finished so that
		// the buttons are right from the start.
		this->ShowChoices();
		this->FinishInitNested(desc, number);
	}

	void OnInit() override
	{
		const auto show = [this](
							  int widget, SpriteID picture) { this->GetWidget<NWidgetCore>(widget)->data = picture; };
		// Whether the language is read from right to left counts as 0 or 1 here. From left to
		// right, previous gets picture + 0 and next picture + 1; the other way round they swap, so
		// the arrows point along the reading direction.
		show(W_PREVIOUS, SPR_ICON_JUKEBOX + IsRightToLeft());
		show(W_NEXT, SPR_ICON_JUKEBOX + !IsRightToLeft());
		show(W_PLAY, IsRightToLeft() ? SPR_ICON_PLAY_LEFT : SPR_ICON_JUKEBOX + 3);
	}

	void OnInvalidateData(int) override { this->ShowChoices(); }

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget == W_TRACK) {
			MakeRoomFor(size, {4, 2}, TXT_MUSIC_TRACK_NONE);
			// A sample number with as many digits as a track number is given; the real one is set
			// when drawing.
			SetDParam(0, 88);
			SetDParam(1, TRACK_DIGITS);
			MakeRoomFor(size, {4, 2}, TXT_MUSIC_TRACK_NUMBER);
		} else if (widget == W_TITLE) {
			MakeRoomFor(size, {4, 2}, TXT_MUSIC_TITLE_NONE);
			// Measures each title of the set, so the window need not grow when the next song has a
			// longer one. Here a music set has to be in use.
			for (const std::string &title : BaseMusic::GetUsedSet()->song_name) {
				SetDParamStr(0, title);
				MakeRoomFor(size, {4, 2}, TXT_MUSIC_TITLE);
			}
		}
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		switch (widget) {
			case W_MUSIC_VOLUME: DrawSlider(r, msf.music_vol); break;
			case W_EFFECT_VOLUME: DrawSlider(r, msf.effect_vol); break;
			case W_METER: DrawMeter(r); break;
			case W_TRACK: {
				// Songs are counted from 1 and 0 means none, so song 1 is entry 0 of the set.
				// Without this test, 0 would read before the start of the list.
				const bool shown = _song_is_active && _music_wnd_cursong != 0;
				if (shown) SetDParam(0, BaseMusic::GetUsedSet()->track_nr[_music_wnd_cursong - 1]);
				SetDParam(1, TRACK_DIGITS);
				GfxFillRect(r.left + 1, r.top + 1, r.right, r.bottom, 0);
				DrawString(r.left + 2, r.right - 2, r.top + 1, shown ? TXT_MUSIC_TRACK_NUMBER : TXT_MUSIC_TRACK_NONE);
				break;
			}
			case W_TITLE: {
				const bool shown = _song_is_active && _music_wnd_cursong != 0;
				if (shown) SetDParamStr(0, BaseMusic::GetUsedSet()->song_name[_music_wnd_cursong - 1]);
				GfxFillRect(r.left, r.top + 1, r.right - 1, r.bottom, 0);
				DrawString(r.left + 2, r.right - 2, r.top + 1, shown ? TXT_MUSIC_TITLE : TXT_MUSIC_TITLE_NONE, TC_KEEP,
					ALIGN_CENTRE);
				break;
			}
			default: break;
		}
	}

	void OnClick(Point pt, int widget, int) override
	{
		switch (widget) {
			case W_PREVIOUS: PlayPreviousSong(); break;
			case W_NEXT: PlayNextSong(); break;
			// This and the next button just set the wish; the player of songs acts on it.
			case W_STOP: msf.playing = false; break;
			case W_PLAY: msf.playing = true; break;
			case W_MUSIC_VOLUME:
				// MoveSlider reports whether the volume really changed, so holding the button
				// still does not trouble the driver.
				if (this->MoveSlider(pt, widget, msf.music_vol)) MusicDriver::Current()->SetVolume(msf.music_vol);
				break;
			case W_EFFECT_VOLUME: this->MoveSlider(pt, widget, msf.effect_vol); break;
			case W_SHUFFLE:
				msf.shuffle = !msf.shuffle;
				this->ShowChoices();
				// Comes after the switch, so that the new start already uses the new order.
				StartPlaylistAnew();
				this->SetDirty();
				break;
			case W_PROGRAMME: ShowMusicTrackSelection(); break;
			default:
				// Clicks on the panels and captions end up here too and have to be ignored, or the
				// subtraction below would give a negative playlist.
				if (widget < W_PLAYLIST_FIRST) break;
				SelectPlaylist(static_cast<uint8_t>(widget - W_PLAYLIST_FIRST));
				StartPlaylistAnew();
				this->SetDirty();
				break;
		}
	}

private:
	void ShowChoices()
	{
		this->SetWidgetLoweredState(W_SHUFFLE, msf.shuffle);
		PressPlaylistButton(this, W_PLAYLIST_FIRST);
	}

	/** The slider follows the pointer as long as the button is held. */
	bool MoveSlider(Point pt, int widget, uint8_t &volume)
	{
		// Marks the click as not yet handled, so that the held button brings another one and
		// OnClick runs again at the new place.
		_left_button_clicked = false;
		const Rect r = this->GetWidget<NWidgetBase>(widget)->GetCurrentRect();
		// The reverse of DrawSlider: 33 pixels from the start of a slider 67 wide give 33 * 127 /
		// 67 = 62.
		const auto wanted = static_cast<uint8_t>(RowRect(r).FromStart(pt.x) * MAX_VOLUME / r.Width());
		if (wanted == volume) return false;
		volume = wanted;
		this->SetDirty();
		return true;
	}
};

} // namespace

void ShowMusicWindow()
{
	// The message does not stop the window from opening, so the volumes can be set even without
	// songs.
	if (BaseMusic::GetUsedSet()->num_available == 0) ShowErrorMessage(TXT_ERROR_NO_MUSIC, INVALID_STRING_ID, 0, 0);
	AllocateWindowDescFront<MusicWindow>(_music_window_desc, 0);
}
