/**
 * The window with the map. It lies behind all others, and gets the keys that none of them wants.
 */
#include "gui/main/main_gui.h"

#include <algorithm>
#include <iterator>

#include "base/bitmath_func.h"
#include "base/math_func.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gfx/spritecache.h"
#include "grid/map.h"
#include "gui/console/console_func.h"
#include "gui/main/statusbar_gui.h"
#include "gui/main/toolbar_gui.h"
#include "gui/map/smallmap_gui.h"
#include "gui/map/transparency_gui.h"
#include "gui/network/network_gui.h"
#include "network/network_func.h"
#include "settings/game_mode.h"
#include "sound/sound_func.h"
#include "video/frame.h"
#include "viewport/scene.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"
#include "window/window.h"
#include "worldgen/reset.h"

using namespace widgets;

namespace {

constexpr unsigned FIRST_VIEW = 32; ///< x and y of the tile in the middle of a new view

enum MainWidgets { W_VIEWPORT };

constexpr Widgets _nested_main_window_widgets{
	Viewport{W_VIEWPORT, Resize{1, 1}},
};

constexpr WindowDesc _main_window_desc{
	.default_pos = WPOS_MANUAL,
	.cls = WCL_MAIN_WINDOW,
	.nwid_parts = _nested_main_window_widgets,
};

/** The program's name in large letters, over the title screen's game. */
void DrawTitle(int window_width)
{
	constexpr SpriteID title_sprites[] = {
		SPR_TITLE_Q, SPR_TITLE_U, SPR_TITLE_A, SPR_TITLE_R, SPR_TITLE_V, SPR_TITLE_E, SPR_TITLE_X};
	constexpr int GAP = 10;
	constexpr int TOP = 50;

	// Seven letters have six gaps, 60 in all. If the letters together are 340 wide, the name takes
	// 400 and starts at 300 in a window of 1000.
	int width = GAP * (std::size(title_sprites) - 1);
	for (const SpriteID letter : title_sprites) width += GetSprite(letter)->width;
	int x = (window_width - width) / 2;
	for (const SpriteID letter : title_sprites) {
		DrawSprite(letter, 0, x, TOP);
		x += GetSprite(letter)->width + GAP;
	}
}

/* Keys. */

/** Goes to what lies under the pointer, from near with `zoom_in`. */
void CentreOnCursor(Window *w, bool zoom_in)
{
	// The point is taken before any zooming, which would change what lies under the pointer. An x
	// of -1 means that there is no tile.
	const Point pt = GetTileBelowCursor();
	if (pt.x == -1) return;
	// Ends when DoZoomInOutWindow answers false, at the nearest zoom.
	while (zoom_in && DoZoomInOutWindow(ZOOM_IN, w)) {}
	ScrollMainWindowTo(pt.x, pt.y, -1);
}

void OpenChat(WindowKeyCode held)
{
	// Does nothing outside a network game. Shift writes to all and Ctrl to the company; without
	// either, the client's own preference decides.
	if (!_networking) return;
	if (held == WKC_SHIFT) {
		ShowNetworkChatQueryWindow(DEST_ALL, 0);
		return;
	}
	const NetworkClientInfo *client = NetworkFindClientInfoFromClientID(_network_own_client_id);
	if (client == nullptr) return;
	const bool team = held == WKC_CTRL || NetworkClientPreferTeamChat(client);
	ShowNetworkChatQueryWindow(team ? DEST_COMPANY : DEST_ALL, client->client_playas);
}

void ToggleInvisibility(TransparencyOption option)
{
	// Something counts as invisible only when both bits are set, and both are then written alike.
	// From transparent alone the first press sets both, and the second clears both.
	const bool invisible = HasBit(_invisibility_opt, option) && HasBit(_transparency_opt, option);
	SB(_invisibility_opt, option, 1, !invisible);
	SB(_transparency_opt, option, 1, !invisible);
}

/** Looks through everything, or through nothing; what the player has locked stays. */
void ToggleAllTransparency()
{
	// Keeps the complement of the lock below to bits that stand for an option; without it the
	// higher bits would be set too.
	constexpr uint32_t ALL = (1u << TO_END) - 1;
	// One unlocked option that is on is enough to switch all unlocked ones off. With lock 0001 and
	// options 0101 the result is 0001; the next press finds no unlocked one on and sets them all.
	if ((_transparency_opt & ~_transparency_lock) != 0) {
		_transparency_opt &= _transparency_lock;
	} else {
		_transparency_opt |= ~_transparency_lock & ALL;
	}
}

/** Keys that change how the map looks; false for all others. */
bool HandleLookKey(uint16_t keycode)
{
	constexpr uint16_t FIRST_TRANSPARENCY = WKC_CTRL | '1';
	// The digits follow each other, so Ctrl+3 is option 2. The upper bounds are excluded:
	// TO_LOADING and what comes after it have no key for invisibility.
	constexpr uint16_t FIRST_INVISIBILITY = WKC_CTRL | WKC_SHIFT | '1';

	if (IsInsideMM(keycode, FIRST_TRANSPARENCY, FIRST_TRANSPARENCY + TO_END)) {
		ToggleBit(_transparency_opt, keycode - FIRST_TRANSPARENCY);
	} else if (IsInsideMM(keycode, FIRST_INVISIBILITY, FIRST_INVISIBILITY + TO_LOADING)) {
		ToggleInvisibility(static_cast<TransparencyOption>(keycode - FIRST_INVISIBILITY));
	} else if (keycode == 'X') {
		ToggleAllTransparency();
	} else if (keycode != (WKC_CTRL | 'R')) {
		return false;
	}
	// Ctrl+R gets here without having changed anything, and so just draws the screen anew.
	MarkWholeScreenDirty();
	return true;
}

struct MainWindow : Window {
	MainWindow()
	{
		this->InitNested(_main_window_desc);
		ResizeWindow(this, _screen.width, _screen.height);
		this->flags &= ~WFL_WHITE_BORDER_MASK;
	}

	void OnPaint() override
	{
		if (IsGeneratingWorld()) { // half a world can't be drawn
			GfxFillRect(0, 0, this->width - 1, this->height - 1, 0);
			return;
		}
		this->DrawWidgets();
		// Drawn after the widgets, so that the letters lie on the map.
		if (_game_mode == GM_MENU) DrawTitle(this->width);
	}

	EventState OnKeyPress(char32_t, uint16_t keycode) override
	{
		// The order of the checks decides when a key works: leaving the program even while a world
		// is generated, the console and the bounding boxes also on the title screen, everything
		// further down only in a game or the editor. A new key belongs behind the check that it
		// needs.
		if (keycode == (WKC_CTRL | 'Q') || keycode == (WKC_META | 'Q')) {
			HandleExitGameRequest();
			return ES_HANDLED;
		}
		if (IsGeneratingWorld()) return ES_NOT_HANDLED;

		switch (keycode) {
			case WKC_BACKQUOTE: IConsoleSwitch(); return ES_HANDLED;
			case WKC_CTRL | 'B':
				_draw_bounding_boxes = !_draw_bounding_boxes;
				MarkWholeScreenDirty();
				return ES_HANDLED;
			default: break;
		}
		if (_game_mode == GM_MENU) return ES_NOT_HANDLED;
		if (HandleLookKey(keycode)) return ES_HANDLED;

		switch (keycode) {
			case 'C':
			case 'Z': CentreOnCursor(this, keycode == 'Z'); break;
			case WKC_ESC: ResetObjectToPlace(); break;
			case WKC_DELETE: DeleteNonVitalWindows(); break;
			case WKC_SHIFT | WKC_DELETE: DeleteAllNonVitalWindows(); break;
			case WKC_CTRL | 'X': ShowTransparencyToolbar(); break;

			case WKC_RETURN:
			case 'T': OpenChat(WKC_NONE); break;
			case WKC_CTRL | WKC_RETURN:
			case WKC_CTRL | 'T': OpenChat(WKC_CTRL); break;
			case WKC_SHIFT | WKC_RETURN:
			case WKC_SHIFT | 'T': OpenChat(WKC_SHIFT); break;

			default: return ES_NOT_HANDLED;
		}
		return ES_HANDLED;
	}

	void OnScroll(Point delta) override
	{
		// Once the pointer has left the map the dragging ends. Both flags have to go, or the
		// pointer would stay pinned with nothing to scroll.
		if (IsPtInWindowViewport(this, _cursor.pos.x, _cursor.pos.y) == nullptr) {
			_cursor.pinned = false;
			_scrolling_viewport = false;
			return;
		}
		ScrollView(*this->viewport, delta);
	}

	void OnMouseWheel(int wheel) override { ZoomInOrOutToCursorWindow(wheel < 0, this); }

	void OnResize() override { this->GetWidget<NWidgetViewport>(W_VIEWPORT)->UpdateViewportCoordinates(this); }

	/** The toolbar shows how near the view is. */
	void OnInvalidateData(int data) override { InvalidateWindowData(WCL_MAIN_TOOLBAR, 0, data); }
};

/** Windows take their colours from the maps that turn vehicles and houses into a company's colour. */
void FillColourGradients()
{
	constexpr int FIRST_SHADE = 198;
	for (Colours colour = COLOUR_DARK_BLUE; colour < COLOUR_END; ++colour) {
		// Copies as many entries as a gradient has shades, beginning at FIRST_SHADE; with eight
		// shades these are entries 198 to 205.
		std::copy_n(GetRecolourTable(SPR_MAP_COMPANY + colour) + FIRST_SHADE, std::size(_colour_gradient[0]),
			_colour_gradient[colour]);
	}
}

} // namespace

void SetupColoursAndInitialWindow()
{
	// Comes before the first window is opened, since windows are drawn with these colours.
	FillColourGradients();

	Window *w = OpenWindow<MainWindow>();
	// The view is set up only after the window exists.
	w->GetWidget<NWidgetViewport>(W_VIEWPORT)->InitializeViewport(w, TileXY(FIRST_VIEW, FIRST_VIEW), ZOOM_NORMAL);

	if (_game_mode == GM_MENU) {
		ShowSelectGameWindow();
	} else {
		ShowVitalWindows();
	}
}

void ShowVitalWindows()
{
	AllocateToolbar();
	if (_game_mode != GM_EDITOR) ShowStatusBar();
}

bool ScrollMainWindowTo(int x, int y, int z, bool instant)
{
	Window *w = FindWindowById(WCL_MAIN_WINDOW, 0);
	if (w == nullptr || w->viewport == nullptr) return false;
	// When this answers false, the small map is centred on the view instead, and the caller gets
	// false as well.
	if (ScrollWindowTo(x, y, z, w, instant)) return true;
	CentreSmallMapOnView();
	return false;
}

/* Zoom. */

/** Makes the view smaller or larger around its middle. */
static bool ChangeZoom(WindowViewPort &vp, ZoomStep how)
{
	switch (how) {
		case ZOOM_IN:
			// Lower levels are nearer. At either end nothing is changed, and the false also stops
			// loops that zoom as far as they can.
			if (vp.zoom == ZOOM_NORMAL) return false;
			vp.zoom = static_cast<ZoomLevel>(vp.zoom - 1);
			// A quarter of the old width, so it must be added before the width is halved. With
			// scroll_x 1000 and width 1600 the middle is 1800; afterwards they are 1400 and 800,
			// and the middle is still 1800.
			vp.scroll_x += vp.virtual_width >> 2;
			vp.scroll_y += vp.virtual_height >> 2;
			vp.virtual_width >>= 1;
			vp.virtual_height >>= 1;
			break;
		case ZOOM_OUT:
			if (vp.zoom == ZOOM_OUT_8X) return false;
			++vp.zoom;
			// Here the step is half of the old width, before doubling: 1400 and 800 become 1000
			// and 1600, again around 1800.
			vp.scroll_x -= vp.virtual_width >> 1;
			vp.scroll_y -= vp.virtual_height >> 1;
			vp.virtual_width <<= 1;
			vp.virtual_height <<= 1;
			break;
		case ZOOM_KEEP: return true;
	}
	vp.JumpTo(vp.scroll_x, vp.scroll_y);
	return true;
}

bool DoZoomInOutWindow(ZoomStep how, Window *w)
{
	// A window without a view skips this, but is still told to refresh and counts as a success.
	if (WindowViewPort *vp = w->viewport.get()) {
		if (!ChangeZoom(*vp, how)) return false;
		LookAtScrollPosition(*vp);
	}
	// Reached with ZOOM_KEEP too. The main window passes this on to the toolbar.
	w->InvalidateData();
	return true;
}

void ZoomInOrOutToCursorWindow(bool in, Window *w)
{
	if (_game_mode == GM_MENU || w->viewport == nullptr) return;
	// Checked before scrolling, or the view would shift at the last level although it can't zoom
	// any more.
	if (w->viewport->zoom == (in ? ZOOM_NORMAL : ZOOM_OUT_8X)) return;

	const Point pt = GetTileZoomCenterWindow(in, w);
	if (pt.x == -1) return;
	// The view first moves at once to the middle it shall have, because the zoom that follows
	// keeps the middle where it is.
	ScrollWindowTo(pt.x, pt.y, -1, w, true);
	DoZoomInOutWindow(in ? ZOOM_IN : ZOOM_OUT, w);
}

/* Tools. */

bool HandlePlacePushButton(Window *w, int widget, SpriteID cursor, HighLightStyle mode, PlaceProc *proc)
{
	// A disabled button gives no click and leaves the tool in hand alone.
	if (w->IsWidgetDisabled(widget)) return false;

	SndPlayFx(SND_CLICK);
	w->SetDirty();
	// A lowered button means that its tool is in hand, so this click puts it away.
	if (w->IsWidgetLowered(widget)) {
		ResetObjectToPlace();
		return false;
	}

	// The button and `_place_proc` are set after the tool is taken, so that nothing this call does
	// to an earlier tool can undo them. There is one `_place_proc` for all windows, and the last
	// tool taken owns it.
	SetObjectToPlace(cursor, 0, mode, w->window_class, w->window_number);
	w->SetWidgetLoweredState(widget, true);
	_place_proc = proc;
	return true;
}
