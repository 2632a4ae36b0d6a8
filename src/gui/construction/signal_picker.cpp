/**
 * The tool that places signals, and the window that chooses their kind.
 *
 * Without the window, signals are of the kind that the settings prefer, and as modern as the year allows.
 */
#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/signal.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "grid/landscape.h"
#include "grid/track_func.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/rail_tools.h"
#include "rail/rail_cmd.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "text/strings_func.h"
#include "window/draw.h"

using namespace widgets;

// Chooses a kind of signal and places it, one by one or along a dragged line. The window writes
// the variables here and the spacing in the client settings; the tool reads them when it composes
// a command. Type, variant and the convert switch count only while the window is open, otherwise
// the settings and the year decide. A click starts in `PlaceRail_AutoSignals`, which either
// converts at once or starts a drag that ends in `PlaceSignals`. Each change in the window ends in
// `OnInvalidateData`, which derives the state of the buttons anew.
SignalType _cur_signal_type = SIGTYPE_NORMAL;
SignalVariant _cur_signal_variant = SIG_ELECTRIC;
bool _convert_signal_button = false;

namespace {

constexpr uint8_t MIN_DENSITY = 1;
constexpr uint8_t MAX_DENSITY = SignalLine::MAX_DENSITY;

// The kinds come first and without gaps, since a widget's number is also its index in
// `_signal_lookup` and is taken apart arithmetically in `OnClick`.
enum SignalPickerWidgets {
	W_SEMAPHORES, ///< six, by type
	W_ELECTRIC = W_SEMAPHORES + SIGTYPE_END,
	W_CONVERT = W_ELECTRIC + SIGTYPE_END,
	W_DENSITY,
	W_DENSITY_NUMBER,
	W_DENSITY_DECREASE,
	W_DENSITY_INCREASE,
};

// The layout passes plain numbers, 0 to 5 for semaphores and 6 to 11 for electric signals; they
// must stay in step with the enum and with the order of the signal types.
template <int WIDGET, StringID TIP>
constexpr auto KIND = Panel{Index{WIDGET}, Fill{1, 1}, Tip{TIP}};

constexpr Widgets _nested_signal_builder_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_SIGNAL_PICKER_CAPTION}},
	Column{
		NCF_EQUAL_SIZE,
		Row{
			NCF_EQUAL_SIZE,
			KIND<0, TXT_SIGNAL_PICKER_TIP_SEMAPHORE_BLOCK>,
			KIND<1, TXT_SIGNAL_PICKER_TIP_SEMAPHORE_ENTRY>,
			KIND<2, TXT_SIGNAL_PICKER_TIP_SEMAPHORE_EXIT>,
			KIND<3, TXT_SIGNAL_PICKER_TIP_SEMAPHORE_COMBO>,
			KIND<4, TXT_SIGNAL_PICKER_TIP_SEMAPHORE_PATH>,
			KIND<5, TXT_SIGNAL_PICKER_TIP_SEMAPHORE_PATH_ONE_WAY>,
			ImageButton{W_CONVERT, SPR_ICON_CONVERT_SIGNAL, TXT_SIGNAL_PICKER_TIP_CONVERT, Fill{1, 1}},
		},
		Row{
			NCF_EQUAL_SIZE,
			KIND<6, TXT_SIGNAL_PICKER_TIP_ELECTRIC_BLOCK>,
			KIND<7, TXT_SIGNAL_PICKER_TIP_ELECTRIC_ENTRY>,
			KIND<8, TXT_SIGNAL_PICKER_TIP_ELECTRIC_EXIT>,
			KIND<9, TXT_SIGNAL_PICKER_TIP_ELECTRIC_COMBO>,
			KIND<10, TXT_SIGNAL_PICKER_TIP_ELECTRIC_PATH>,
			KIND<11, TXT_SIGNAL_PICKER_TIP_ELECTRIC_PATH_ONE_WAY>,
			Panel{
				W_DENSITY,
				Tip{TXT_SIGNAL_PICKER_TIP_SPACING},
				Fill{1, 1},
				Label{W_DENSITY_NUMBER, TXT_COMMON_NUMBER_BLACK, TXT_SIGNAL_PICKER_TIP_SPACING, Fill{1, 1}},
				Row{
					Spacing{2, 0, 2},
					Spacer{Fill{1, 0}},
					ArrowButton{W_DENSITY_DECREASE, COLOUR_GREY, ARROW_DECREASE, TXT_SIGNAL_PICKER_TIP_SPACING_DOWN,
						MinSize{9, 12}},
					ArrowButton{W_DENSITY_INCREASE, COLOUR_GREY, ARROW_INCREASE, TXT_SIGNAL_PICKER_TIP_SPACING_UP,
						MinSize{9, 12}},
					Spacer{Fill{1, 0}},
				},
				Spacer{MinSize{0, 2}},
			},
		},
	},
};

constexpr WindowDesc _signal_builder_desc{
	.cls = WCL_BUILD_SIGNAL,
	.parent_cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_signal_builder_widgets,
};

/** The look of each kind, by its widget: towards the player, red. */
constexpr SpriteID FACING_PLAYER = 12;
// Indexed by widget, so the order must be that of the buttons: the six semaphores, then the six
// electric signals.
constexpr SpriteID _signal_lookup[] = {SPR_SIGNAL_BLOCK_ARM, SPR_SIGNAL_ENTRY_ARM, SPR_SIGNAL_EXIT_ARM,
	SPR_SIGNAL_COMBO_ARM, SPR_SIGNAL_PATH_ARM, SPR_SIGNAL_ONEWAY_ARM, SPR_SIGNAL_BLOCK_LIGHT, SPR_SIGNAL_ENTRY_LIGHT,
	SPR_SIGNAL_EXIT_LIGHT, SPR_SIGNAL_COMBO_LIGHT, SPR_SIGNAL_PATH_LIGHT, SPR_SIGNAL_ONEWAY_LIGHT};

// Adds the type to the first widget of its row: type 2 is widget 2 as a semaphore and 6 + 2 = 8 as
// an electric signal. `OnClick` does the reverse.
int GetWidgetOfKind() { return _cur_signal_type + (_cur_signal_variant == SIG_ELECTRIC ? +W_ELECTRIC : +W_SEMAPHORES); }

struct BuildSignalWindow : PickerWindowBase {
	explicit BuildSignalWindow(Window *toolbar) : PickerWindowBase(toolbar)
	{
		this->InitNested(_signal_builder_desc, TRANSPORT_RAIL);
		// A new window has to show choices made earlier, so its buttons are set from the variables
		// straight away.
		this->OnInvalidateData(0);
	}

	void OnInvalidateData(int) override
	{
		const uint8_t density = _settings_client.gui.drag_signals_density;
		// Every kind is set, not just the new one, so the previous choice is raised without having
		// to be remembered.
		for (int kind = W_SEMAPHORES; kind < W_CONVERT; kind++) {
			this->SetWidgetLoweredState(kind, kind == GetWidgetOfKind());
		}
		this->SetWidgetLoweredState(W_CONVERT, _convert_signal_button);
		// At either end of the range the arrow that would leave it is disabled.
		this->SetWidgetDisabledState(W_DENSITY_DECREASE, density <= MIN_DENSITY);
		this->SetWidgetDisabledState(W_DENSITY_INCREASE, density >= MAX_DENSITY);
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_DENSITY_NUMBER) SetDParam(0, _settings_client.gui.drag_signals_density);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		// The widgets from W_CONVERT on have no entry in `_signal_lookup`, so they must leave
		// before it is read.
		if (widget >= W_CONVERT) return;
		const int pressed = this->IsWidgetLowered(widget) ? 1 : 0;
		// A pressed button shows the sprite that follows the usual one: offset 13 instead of 12
		// from the start of its set.
		const SpriteID picture = _signal_lookup[widget] + FACING_PLAYER + pressed;
		const Sprite *sprite = GetSprite(picture);
		// Sprites carry their own offsets, which are taken off again to centre the picture. With a
		// button from 0 to 21 and a sprite 8 wide with offset -4, x is 11 - 4 + 4 = 11; the sprite
		// then covers 7 to 14, with 7 pixels free on both sides.
		const int x = r.left + (r.right - r.left + 1) / 2 - sprite->width / 2 - sprite->x_offs;
		// The lowest row of the sprite ends two pixels above the button's last row, whatever its
		// height, so that signals of different heights stand on one line.
		const int y = r.bottom + 1 - 2 - (sprite->y_offs + sprite->height);
		DrawSprite(picture, 0, x + pressed, y + pressed);
		if (pressed != 0) DrawChoiceFrame(r);
	}

	void OnClick(Point, int widget, int) override
	{
		// A reference, so that the arrows change the setting itself and the next drag uses the new
		// spacing.
		uint8_t &density = _settings_client.gui.drag_signals_density;
		if (widget >= W_SEMAPHORES && widget < W_CONVERT) {
			// Splits the number into column and row: widget 8 gives type 8 % 6 = 2, and as 8 isn't
			// below W_ELECTRIC, the electric variant.
			_cur_signal_type = static_cast<SignalType>(widget % SIGTYPE_END);
			_cur_signal_variant = widget < W_ELECTRIC ? SIG_SEMAPHORE : SIG_ELECTRIC;
		} else if (widget == W_CONVERT) {
			_convert_signal_button = !_convert_signal_button;
		} else if (widget == W_DENSITY_DECREASE && density > MIN_DENSITY) {
			density--;
			// The same setting may be on view in a settings window, which has to follow.
			RedrawSettingsWindows();
		} else if (widget == W_DENSITY_INCREASE && density < MAX_DENSITY) {
			density++;
			RedrawSettingsWindows();
		}
		this->InvalidateData();
	}
};

// Decides for the whole tool whether the window's choices apply.
bool IsPickerOpen() { return FindWindowById(WCL_BUILD_SIGNAL, TRANSPORT_RAIL) != nullptr; }

SignalVariant GetVariantOfYear()
{
	// The year of the setting itself already counts as electric: with 1950, signals of 1949 are
	// semaphores and those of 1950 are not.
	return _cur_year < _settings_client.gui.semaphore_build_before ? SIG_SEMAPHORE : SIG_ELECTRIC;
}

SignalType GetChosenType()
{
	return IsPickerOpen() ? _cur_signal_type : _default_signal_type[_settings_client.gui.default_signal_type];
}

bool IsSemaphoreChosen() { return (IsPickerOpen() ? _cur_signal_variant : GetVariantOfYear()) == SIG_SEMAPHORE; }

/** The first and last type that Ctrl steps through, by the setting `gui.cycle_signal_types`. */
constexpr struct {
	SignalType first;
	SignalType last;
} _cycle_bounds[] = {
	{SIGTYPE_NORMAL, SIGTYPE_COMBO}, {SIGTYPE_PBS, SIGTYPE_PBS_ONEWAY}, {SIGTYPE_NORMAL, SIGTYPE_PBS_ONEWAY}};

/** The track nearest to where the tile was clicked; TRACK_END when there is none, which the command refuses. */
Track GetClickedTrack(TileIndex tile)
{
	// Parallel tracks are told apart by the point within the tile, other tracks by their bits
	// alone.
	const TrackBits bits = TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_RAIL, 0));
	const Point at = _tile_fract_coords;
	// The diagonal where x equals y divides the tile: a click at (12, 3) names the left track, one
	// at (3, 12) the right. A click on the diagonal itself counts as right.
	if ((bits & TRACK_BIT_VERT) != 0) return at.y < at.x ? TRACK_LEFT : TRACK_RIGHT;
	// Here the other diagonal divides: a sum of x and y below TILE_SIZE is the upper half, and the
	// diagonal itself belongs to the lower.
	if ((bits & TRACK_BIT_HORZ) != 0) return at.x + at.y < TILE_SIZE ? TRACK_UPPER : TRACK_LOWER;
	// Where several bits are left, as on a crossing, the lowest one wins.
	return bits != 0 ? static_cast<Track>(FindFirstBit(bits)) : TRACK_END;
}

/** Builds, changes or removes the signal below the pointer. */
void PlaceSignal(TileIndex tile)
{
	const Track track = GetClickedTrack(tile);
	// Removing goes before converting and needs just the track, so the chosen kind plays no part.
	if (_remove_button_clicked) {
		DoCommandP(tile, SignalToRemove{track}, CMD_REMOVE_SINGLE_SIGNAL | CMD_MSG(TXT_ERROR_CANT_REMOVE_SIGNALS),
			CcPlaySound1E);
		return;
	}

	// The switch keeps its value when the window closes, so it must not count without the window.
	const bool convert = IsPickerOpen() && _convert_signal_button;
	const auto &cycle = _cycle_bounds[_settings_client.gui.cycle_signal_types];
	const SignalToBuild signal{.track = track,
		.type = GetChosenType(),
		.semaphore = IsSemaphoreChosen(),
		.control = _ctrl_pressed,
		.convert = convert,
		.cycle_first = cycle.first,
		.cycle_last = cycle.last};
	// Building and converting are one command; the flag in `signal` tells them apart, and the
	// error text follows it.
	DoCommandP(tile, signal,
		CMD_BUILD_SINGLE_SIGNAL | CMD_MSG(convert ? TXT_ERROR_CANT_CONVERT_SIGNALS : TXT_ERROR_CANT_BUILD_SIGNALS),
		CcPlaySound1E);
}

void PlaceSignals(const Drag &drag)
{
	// A drag that never left its tile has an area style without a direction, so it is treated as a
	// click.
	if ((drag.style & HLS_AREA) != 0) return PlaceSignal(drag.end); // a single tile

	// The low bits of the drag's style name the track on which the line starts. Ctrl means
	// autofill here, while on a single tile it is passed on as `control`.
	const SignalLine line{.end = drag.end,
		.track = static_cast<Track>(drag.style & HLS_DIRECTION_MASK),
		.type = GetChosenType(),
		.semaphore = IsSemaphoreChosen(),
		.autofill = _ctrl_pressed,
		.density = _settings_client.gui.drag_signals_density};
	// Both commands take the same line; removing differs in the command and its error text.
	DoCommandP(drag.start, line,
		_remove_button_clicked ? CMD_REMOVE_SIGNAL_TRACK | CMD_MSG(TXT_ERROR_CANT_REMOVE_SIGNALS)
							   : CMD_BUILD_SIGNAL_TRACK | CMD_MSG(TXT_ERROR_CANT_BUILD_SIGNALS),
		CcPlaySound1E);
}

} // namespace

void PlaceRail_AutoSignals(TileIndex tile)
{
	// Converting skips the drag and acts on the tile as soon as it is clicked.
	if (IsPickerOpen() && _convert_signal_button) return PlaceSignal(tile); // one at a time
	VpStartPlaceSizing(tile, PLACE_SIGNAL_PIECES, PlaceSignals);
}

/** Ctrl turns round whether the window comes along. */
void ShowSignalPicker(ConstructionToolbar *toolbar)
{
	// The window opens when exactly one of the setting and Ctrl is on: with the setting on, Ctrl
	// suppresses it; with the setting off, Ctrl brings it up.
	if (_settings_client.gui.enable_signal_gui != _ctrl_pressed) OpenWindow<BuildSignalWindow>(toolbar);
}

bool ResetSignalVariant(int32_t)
{
	// Replaces the player's choice with what suits the current year, then has an open window raise
	// and lower its buttons to match.
	_cur_signal_variant = GetVariantOfYear();
	InvalidateWindowData(WCL_BUILD_SIGNAL, TRANSPORT_RAIL);
	return true;
}
