/**
 * The pointer: what it presses, drags, turns and rests on becomes events of the window below it.
 *
 * Each frame is offered to those who may be in the middle of something, one after the other. Only when nobody is does a
 * click reach a widget or the map.
 */
#include "window/mouse.h"

#include <cstdlib>
#include <utility>

#include "base/log.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "video/frame.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/dropdown.h"
#include "window/error.h"
#include "window/outside.h"
#include "window/querystring.h"
#include "window/tooltip.h"
#include "window/window.h"

// Turns the state of buttons, wheel and pointer into calls on windows, once per frame.
// HandleMouseEvents takes the click and the wheel, and OfferToAll passes them along the running
// drags until one answers ES_HANDLED; what is left goes to ClickWindow, which picks a view, a
// widget or a title bar. State between frames lies in `_last_click`, `_held`, the cursor and this
// flag, which stays set while a view is being scrolled. Handlers may close windows, so IsClosed is
// asked again after calls into them.
bool _scrolling_viewport;

namespace {

constexpr uint32_t DOUBLE_CLICK_TIME = 500; ///< milliseconds
constexpr int DOUBLE_CLICK_DISTANCE = 4;

constexpr uint8_t WHEEL_SCROLLS = 1; ///< value of `scrollwheel_scrolling`

enum class Click { NONE, LEFT, RIGHT, DOUBLE_LEFT };

struct {
	uint32_t time = 0; ///< 0: there was none
	Point pos;
} _last_click;

bool IsWheelScrolling()
{
	return _settings_client.gui.scrollwheel_scrolling == WHEEL_SCROLLS &&
		   (_cursor.wheel_v != 0 || _cursor.wheel_h != 0);
}

// Widgets count positions from the window's corner, the cursor from the screen's: with a window at
// 200 and the pointer at 250, x is 50.
Point FromCornerOf(const Window *w) { return {_cursor.pos.x - w->left, _cursor.pos.y - w->top}; }

/** A widget, and the row if it is a list. Only compared, since its window may have closed. */
struct Target {
	const NWidgetCore *widget = nullptr;
	int row = -1;
	bool operator==(const Target &) const = default;
};

// Gives the widget and row that a press is compared with. Where there is no widget the result is
// an empty Target, which IsStillHeld never takes for a held one.
Target GetTargetUnderPointer()
{
	const Window *w = FindWindowFromPt(_cursor.pos.x, _cursor.pos.y);
	if (w == nullptr) return {};
	const Point pt = FromCornerOf(w);
	const NWidgetCore *nw = w->nested_root->GetWidgetFromPos(pt.x, pt.y);
	return nw != nullptr ? Target{nw, w->GetRowAt(nw->index, pt)} : Target{};
}

/* Clicks. */

/**
 * Whoever clears `_left_button_clicked` when he is clicked hears the button again as long as it is held. Nobody else
 * does when the pointer slips off him.
 */
Target _held;

bool IsStillHeld() { return _held.widget != nullptr && _held == GetTargetUnderPointer(); }

Click TakeClick()
{
	// A press is reported once, when `_left_button_clicked` is still false, and again in later
	// frames only while the pointer stays on the target that asked for repeats. On a list, the row
	// must be the same too.
	if (_left_button_down && (!_left_button_clicked || IsStillHeld())) {
		// The second click must come less than 500 ms after the first and at most 4 pixels away in
		// each direction: 499 ms and 4 pixels still pass, 500 ms do not. Each click becomes the
		// first of the next pair, so a quick third one is double again.
		const bool is_double =
			_last_click.time != 0 && _realtime_tick - _last_click.time < DOUBLE_CLICK_TIME && _last_click.pos.x != 0 &&
			std::abs(_cursor.pos.x - _last_click.pos.x) <= DOUBLE_CLICK_DISTANCE && _last_click.pos.y != 0 &&
			std::abs(_cursor.pos.y - _last_click.pos.y) <= DOUBLE_CLICK_DISTANCE;
		_last_click.time = _realtime_tick;
		_last_click.pos = _cursor.pos;
		_left_button_clicked = true;
		_input_events_this_tick++;
		return is_double ? Click::DOUBLE_LEFT : Click::LEFT;
	}
	// Reached only when no left click was taken; otherwise the flag stays set and the right click
	// waits for a later frame.
	if (_right_button_clicked) {
		_right_button_clicked = false;
		_input_events_this_tick++;
		return Click::RIGHT;
	}
	return Click::NONE;
}

int TakeWheel()
{
	// Set to 0 at once, so each turn is reported in one frame only.
	const int wheel = _cursor.wheel;
	_cursor.wheel = 0;
	if (wheel != 0) _input_events_this_tick++;
	return wheel;
}

/* Placement tools. */

void HandlePlacePresize()
{
	if (_special_mouse_mode != MOUSE_MODE_PRESIZE) return;
	Window *w = GetCallbackWnd();
	if (w == nullptr) return;

	const Point pt = GetTileBelowCursor();
	// The x of -1 means that no tile lies below the pointer; the end of the drag is marked the
	// same way and the window is not asked.
	if (pt.x == -1) {
		_thd.drag_end.x = -1;
		return;
	}
	w->OnPlacePresize(pt, TileVirtXY(pt.x, pt.y));
}

EventState HandleDragDrop()
{
	if (_special_mouse_mode != MOUSE_MODE_DRAG_DROP) return ES_NOT_HANDLED;
	// While the button is down the drag claims each frame, which keeps hovering and clicks from
	// other windows.
	if (_left_button_down) return ES_HANDLED;

	if (Window *w = GetCallbackWnd()) {
		const Point pt = FromCornerOf(w);
		w->OnDragDrop(pt, GetWidgetFromPos(w, pt.x, pt.y));
	}
	// Outside the condition, so that the mode also ends when there is no window left to take what
	// was dropped.
	ResetObjectToPlace();
	return ES_HANDLED;
}

/* Dragging views. */

EventState HandleViewportScroll()
{
	if (!_scrolling_viewport) return ES_NOT_HANDLED;

	const bool by_wheel = IsWheelScrolling();
	const bool by_left_button = _settings_client.gui.left_mouse_btn_scrolling && _left_button_down;
	Window *w = FindWindowFromPt(_cursor.pos.x, _cursor.pos.y);
	// Nothing drives the scrolling any more, or the pointer has left all windows. The frame is
	// given back, so hovering and clicks work again at once.
	if (w == nullptr || !(_right_button_down || by_wheel || by_left_button)) {
		_cursor.pinned = false;
		_scrolling_viewport = false;
		return ES_NOT_HANDLED;
	}

	// A view that follows a vehicle is released first. The flag stays set, so if the button is
	// still down the scrolling begins in the next frame; this frame's movement is dropped.
	if (w->window_class == WCL_MAIN_WINDOW && w->viewport != nullptr &&
		w->viewport->follow_vehicle != WindowViewPort::NO_VEHICLE) {
		StopFollowing(w);
		return ES_NOT_HANDLED;
	}

	Point delta = _cursor.delta;
	// A movement of {5, -3} becomes {-5, 3}. With both conditions true it is still turned round
	// only once.
	if (_settings_client.gui.reverse_scroll || by_left_button) delta = {-delta.x, -delta.y};
	// The wheel replaces the pointer's movement and is not reversed. Clearing it here ends
	// scrolling by wheel in the next frame, unless it has turned again or a button is down.
	if (by_wheel) {
		delta = {_cursor.wheel_h, _cursor.wheel_v};
		_cursor.wheel_h = _cursor.wheel_v = 0;
	}
	if (delta != Point{}) w->OnScroll(delta);
	return ES_HANDLED;
}

void StartViewportScroll(bool pinned)
{
	_scrolling_viewport = true;
	_cursor.pinned = pinned;
}

void HandleMouseOver()
{
	Window *w = FindWindowFromPt(_cursor.pos.x, _cursor.pos.y);
	Window *before = std::exchange(_mouseover_last_w, w);
	// The point {-1, -1} tells the former window that the pointer has left it.
	if (before != nullptr && before != w) before->OnMouseOver({-1, -1}, 0);
	// Asked only after the former window's event, which could have closed this one.
	if (w == nullptr || w->IsClosed()) return;

	const Point pt = FromCornerOf(w);
	const NWidgetCore *nw = w->nested_root->GetWidgetFromPos(pt.x, pt.y);
	if (nw == nullptr) return;
	ExplainAtRest(*w, *nw, pt);
	w->OnMouseOver(pt, nw->index);
}

/* What a click does. */

/** A clicked window comes to the front. False when a question lies over it that must be answered first. */
bool MaybeBringWindowToFront(Window *w)
{
	const auto stays_in_place = [](const Window *v) {
		switch (v->window_class) {
			case WCL_MAIN_WINDOW:
			case WCL_MAIN_TOOLBAR:
			case WCL_STATUS_BAR:
			case WCL_NEWS_WINDOW:
			case WCL_CHAT:
			case WCL_TOOLTIPS:
			case WCL_DROPDOWN_MENU: return true;
			default: return false;
		}
	};
	if (stays_in_place(w)) return true;

	// A rolled-up window is measured at its full size, so it also comes forward when it would be
	// covered once unrolled.
	const int w_width = w->IsShaded() ? w->unshaded_size.width : w->width;
	const int w_height = w->IsShaded() ? w->unshaded_size.height : w->height;
	bool is_covered = false;
	// Walks from the window towards the front. An open modal child found on the way gets a white
	// border and stops the click altogether.
	for (Window *v = w->z_front; v != nullptr; v = v->z_front) {
		if (v->IsClosed()) continue;
		if (v->parent == w && (v->desc_flags & WDFL_MODAL) != 0) {
			v->flags |= WFL_WHITE_BORDER_MASK;
			v->SetDirty();
			return false;
		}
		if (stays_in_place(v)) continue;
		// Edges that merely touch do not overlap: a window from 0 with width 100 is not covered by
		// one that begins at 100.
		is_covered |= w->left + w_width > v->left && v->left + v->width > w->left && w->top + w_height > v->top &&
					  v->top + v->height > w->top;
	}
	if (is_covered) BringWindowToFront(w);
	return true;
}

/** Gives the keys to the clicked window and widget; true when they went elsewhere before. */
bool MoveFocus(Window *w, const NWidgetCore *nw)
{
	bool changed = false;
	const WidgetType type = nw != nullptr ? nw->type : WGT_EMPTY;
	// A close box does not draw the focus to a window that is about to go.
	if (_focused_window != w && (w->desc_flags & WDFL_NO_FOCUS) == 0 && type != WGT_CLOSE_BOX) {
		if (w->window_class != WCL_OSK) DeleteWindowById(WCL_OSK, 0);
		SetFocusedWindow(w);
		changed = true;
	}
	// A click on a title bar or a disabled widget gives the window the keys, but leaves its
	// focused widget as it was.
	if (nw == nullptr || nw->IsDisabled() || type == WGT_CAPTION) return changed;

	const NWidgetCore *before = w->nested_focus;
	if (before != nullptr && before != nw && before->type == WGT_EDIT_BOX && w->window_class != WCL_OSK) {
		DeleteWindowById(WCL_OSK, 0);
	}
	// SetFocusedWidget comes first in the expression, so it runs even when the window's focus has
	// already changed.
	return w->SetFocusedWidget(nw->index) || changed;
}

void DispatchLeftClickEvent(Window *w, int x, int y, int click_count)
{
	NWidgetCore *nw = w->nested_root->GetWidgetFromPos(x, y);
	const bool focus_changed = MoveFocus(w, nw);
	if (nw == nullptr || nw->IsDisabled() || w->IsClosed()) return;

	/* A second click on a button closes its list. */
	const int closed_list_of = HideDropDownMenu(w);
	// Without this the same click would go on to the button and open the list again. The test for
	// 0 or more keeps a negative answer from matching a widget whose index is -1.
	if (closed_list_of >= 0 && closed_list_of == nw->index) return;

	switch (nw->type) {
		case WGT_VSCROLLBAR:
		case WGT_VSCROLLBAR2:
		case WGT_HSCROLLBAR: ScrollbarClickHandler(w, nw, x, y); break;

		// Cases that return are dealt with here in full; those that break also reach HandleClick
		// below, if the widget has a number. The distance passed is corner minus pointer: -50 for
		// a window at 200 held at 250.
		case WGT_CAPTION: StartWindowDrag(w, WFL_DRAGGING, {w->left - _cursor.pos.x, w->top - _cursor.pos.y}); return;
		case WGT_RESIZE_BOX: {
			// The half of the window that the box lies in decides which edge moves: in a window
			// 300 wide, a box at 0 sizes the left and one at 288 the right.
			const bool on_left = static_cast<int>(nw->pos_x) < w->width / 2;
			StartWindowDrag(w, on_left ? WFL_SIZING_LEFT : WFL_SIZING_RIGHT, _cursor.pos);
			nw->SetDirty(w);
			return;
		}
		case WGT_SHADE_BOX:
			nw->SetDirty(w);
			w->SetShaded(!w->IsShaded());
			return;
		case WGT_STICKY_BOX:
			w->flags = w->flags ^ WFL_STICKY;
			nw->SetDirty(w);
			return;
		case WGT_CLOSE_BOX: w->Close(); return;

		case WGT_EDIT_BOX:
			// The click that brings the focus only does that; a further click on the focused edit
			// box opens the keyboard window.
			if (auto *typed = dynamic_cast<QueryStringBaseWindow *>(w); typed != nullptr && !focus_changed) {
				typed->OnOpenOSKWindow(nw->index);
			}
			break;

		default:
			// Button types carry the WGT_PUSH bit and get HandleButtonClick before the window
			// hears of the click.
			if ((nw->type & WGT_PUSH) != 0) w->HandleButtonClick(nw->index);
			break;
	}
	if (nw->index >= 0) w->HandleClick({x, y}, nw->index, click_count);
}

void DispatchRightClickEvent(Window *w, int x, int y)
{
	const NWidgetCore *nw = w->nested_root->GetWidgetFromPos(x, y);
	if (nw == nullptr) return;
	// A tooltip takes precedence: OnRightClick is called only for widgets that have none.
	if (nw->tooltip != 0) {
		GuiShowTooltips(TXT_COMMON_RAW_TEXT, {StringParameter(GetTooltip(*w, *nw))});
	} else if (nw->index >= 0) {
		w->OnRightClick({x, y}, nw->index);
	}
}

/** Turns of the wheel over title bars roll windows up, over lists they scroll them. */
void DispatchMouseWheelEvent(Window *w, int x, int y, int wheel)
{
	const NWidgetCore *nw = w->nested_root->GetWidgetFromPos(x, y);
	if (nw == nullptr) return;
	if (nw->type == WGT_CAPTION || nw->type == WGT_SHADE_BOX) {
		w->SetShaded(!w->IsShaded());
		return;
	}
	Scrollbar *scrollbar = nw->FindScrollbar(w, true);
	// When all rows fit there is nothing to scroll, and the turn is ignored.
	if (scrollbar == nullptr || scrollbar->count <= scrollbar->capacity) return;
	scrollbar->ScrollBy(wheel);
	w->SetDirty();
}

/** Whether the tool in hand works now; questions and signs always do. */
bool MayUseTool()
{
	return _cursor.sprite == SPR_CURSOR_QUERY || _cursor.sprite == SPR_CURSOR_SIGN || !IsGamePaused() ||
		   CanBuildInPause();
}

/** Or tells why it does nothing. */
void UseTool()
{
	if (MayUseTool()) return PlaceObject();
	const Point pt = GetTileBelowCursor();
	// The message belongs to a tile, so off the map none appears.
	if (pt.x != -1) ShowErrorMessage(TXT_ERROR_GAME_PAUSED, INVALID_STRING_ID, pt.x, pt.y);
}

void ClickView(Window *w, const ViewPort *vp, Click click)
{
	const bool may_scroll = (w->flags & WFL_NO_VP_SCROLL) == 0;
	// Tested before the tool, so that a view can be scrolled with a tool in hand.
	if (click == Click::RIGHT || IsWheelScrolling()) {
		if (may_scroll) StartViewportScroll(true);
		return;
	}
	if (click == Click::NONE) return;

	DEBUG(misc, 2, "Cursor: 0x%X (%u)", _cursor.sprite, _cursor.sprite);
	if (_thd.tool_style != HLS_NONE) {
		// A tool in hand gets the click before anything on the map does. Without one, a left click
		// that hits nothing may start scrolling, if the setting allows it.
		UseTool();
	} else if (!HandleViewportClicked(vp, _cursor.pos.x, _cursor.pos.y) && may_scroll &&
			   _settings_client.gui.left_mouse_btn_scrolling) {
		StartViewportScroll(false);
	}
}

void ClickWindow(Click click, int wheel)
{
	Window *w = FindWindowFromPt(_cursor.pos.x, _cursor.pos.y);
	if (w == nullptr || !MaybeBringWindowToFront(w)) return;
	const ViewPort *vp = IsPtInWindowViewport(w, _cursor.pos.x, _cursor.pos.y);
	// In the menu and during world generation views ignore clicks and wheel, while windows without
	// a view under the pointer still work.
	if (vp != nullptr && (_game_mode == GM_MENU || IsGeneratingWorld())) return;

	const auto [x, y] = FromCornerOf(w);
	if (wheel != 0) {
		// OnMouseWheel may close the window, so that is checked before the widget below the
		// pointer gets the same turn.
		if (_settings_client.gui.scrollwheel_scrolling == 0) w->OnMouseWheel(wheel);
		if (vp == nullptr && !w->IsClosed()) DispatchMouseWheelEvent(w, x, y, wheel);
	}
	if (w->IsClosed()) return;

	if (vp != nullptr) {
		ClickView(w, vp, click);
		return;
	}
	switch (click) {
		case Click::LEFT: DispatchLeftClickEvent(w, x, y, 1); break;
		case Click::DOUBLE_LEFT: DispatchLeftClickEvent(w, x, y, 2); break;
		case Click::RIGHT: DispatchRightClickEvent(w, x, y); break;
		case Click::NONE:
			// Over the small map a sideways or vertical wheel movement without a click counts as a
			// right click.
			if (IsWheelScrolling() && w->window_class == WCL_SMALLMAP) DispatchRightClickEvent(w, x, y);
			break;
	}
}

void OfferToAll(Click click, int wheel)
{
	// These two run in every frame, before anyone can claim it. After them the order decides:
	// whoever answers ES_HANDLED keeps the click from all that follow, and it is not offered
	// again, since TakeClick has already used it up.
	HandlePlacePresize();
	UpdateTileSelection();
	if (VpHandlePlaceSizingDrag() == ES_HANDLED) return;
	if (HandleDragDrop() == ES_HANDLED) return;
	if (HandleWindowDragging() == ES_HANDLED) return;
	if (HandleScrollbarScrolling() == ES_HANDLED) return;
	if (HandleViewportScroll() == ES_HANDLED) return;
	HandleMouseOver();
	if (click != Click::NONE || wheel != 0 || IsWheelScrolling()) ClickWindow(click, wheel);
}

} // namespace

// A time of 0 fails the first test for a double click in TakeClick.
void ForgetLastClick() { _last_click = {}; }

bool IsDragging()
{
	// Moving or sizing a window and dragging a scrollbar do not count here.
	return _scrolling_viewport || _special_mouse_mode == MOUSE_MODE_SIZING ||
		   _special_mouse_mode == MOUSE_MODE_DRAG_DROP;
}

void HandleMouseEvents()
{
	if (!IsGeneratingWorld()) ActAsLocalPlayer();
	const Click click = TakeClick();
	const int wheel = TakeWheel();
	WatchRestOfPointer(click != Click::NONE);
	const bool is_press = click == Click::LEFT || click == Click::DOUBLE_LEFT;
	// Noted before the click is handed out, because a handler may close or move what was under the
	// pointer. It must also follow TakeClick, which still compares with the target of the press
	// before.
	if (is_press) _held = GetTargetUnderPointer();
	OfferToAll(click, wheel);
	// TakeClick has set the flag to true; finding it false means that a handler cleared it to ask
	// for repeats, and the target is kept. Otherwise it is forgotten. Either way the flag then
	// follows the button, so a held press is not taken for a new one.
	if (is_press && std::exchange(_left_button_clicked, _left_button_down)) _held = {};
	// When ClickView has just started scrolling by wheel, the values must survive until
	// HandleViewportScroll reads them in the next frame.
	if (!_scrolling_viewport) _cursor.wheel_v = _cursor.wheel_h = 0; // it was no map that the pointer is on
	// Cleared last, so that each movement scrolls a view once.
	_cursor.delta = {};
}
