/**
 * Moving and sizing windows with the pointer.
 *
 * A moved window snaps to the edges of others. Invariant: enough of its title bar stays in sight to take hold of it
 * again.
 */
#include <algorithm>
#include <cstdlib>

#include "base/math_func.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "settings/client_settings.h"
#include "window/mouse.h"
#include "window/window.h"

namespace {

constexpr int MIN_VISIBLE_TITLE_BAR = 13; ///< pixels by which a window can be taken hold of again

// Tells only that a drag is going on; which window it is, and whether it moves or is sized, stands
// in that window's `flags`.
bool _dragging_window;
Point _drag_delta; ///< from the pointer to the window's corner; while sizing, the last place of the pointer

enum PreventHideDirection { PHD_UP, PHD_DOWN };

/** A title bar that would vanish behind a bar stays below or above it, or beside it when it comes from there. */
void PreventHiding(int *nx, int *ny, const Rect &rect, const Window *v, int px, PreventHideDirection dir)
{
	if (v == nullptr) return;
	const int v_right = v->left + v->width;
	const int v_bottom = v->top + v->height;
	// The height at which 13 pixels of the title bar show past the bar: with `v_bottom` 22 and
	// `rect.bottom` 14 it is 22 + 13 - 14 = 21.
	const int safe_y =
		dir == PHD_UP ? v->top - MIN_VISIBLE_TITLE_BAR - rect.top : v_bottom + MIN_VISIBLE_TITLE_BAR - rect.bottom;

	if (*ny + rect.top <= v->top - MIN_VISIBLE_TITLE_BAR) return;
	if (*ny + rect.bottom >= v_bottom + MIN_VISIBLE_TITLE_BAR) return;

	if (*nx + rect.left + MIN_VISIBLE_TITLE_BAR < v->left) {
		// Beside a bar that begins less than 13 pixels from the screen's edge there is too little
		// to take hold of, so the window gives way vertically.
		if (v->left < MIN_VISIBLE_TITLE_BAR) *ny = safe_y;
		return;
	}
	if (*nx + rect.right - MIN_VISIBLE_TITLE_BAR > v_right) {
		if (v_right > _screen.width - MIN_VISIBLE_TITLE_BAR) *ny = safe_y;
		return;
	}

	// `px` is where the window was before this step, and so tells from which side it comes.
	if (px + rect.left < v->left && v->left >= MIN_VISIBLE_TITLE_BAR) {
		*nx = v->left - MIN_VISIBLE_TITLE_BAR - rect.left;
	} else if (px + rect.right > v_right && v_right <= _screen.width - MIN_VISIBLE_TITLE_BAR) {
		*nx = v_right + MIN_VISIBLE_TITLE_BAR - rect.right;
	} else {
		*ny = safe_y;
	}
}

/** The place nearest to `pos` at which an edge of the window meets that of another. */
Point SnapToOthers(const Window *w, Point pos)
{
	Point snapped = pos;
	int hsnap = _settings_client.gui.window_snap_radius;
	int vsnap = hsnap;
	if (hsnap == 0) return pos;

	const auto snap_x = [&](int x) {
		if (std::abs(x - pos.x) > hsnap) return;
		// The radius shrinks to the distance just found, so only an edge as near or nearer
		// replaces it: with radius 10 and `pos.x` 207, 200 is taken first, then 205.
		hsnap = std::abs(x - pos.x);
		snapped.x = x;
	};
	const auto snap_y = [&](int y) {
		if (std::abs(y - pos.y) > vsnap) return;
		vsnap = std::abs(y - pos.y);
		snapped.y = y;
	};

	for (const Window *v : WindowsFromBack()) {
		if (v == w) continue;
		const int v_right = v->left + v->width;
		const int v_bottom = v->top + v->height;

		if (pos.y + w->height > v->top && pos.y < v_bottom) {
			snap_x(v_right);
			snap_x(v->left - w->width);
		}
		// Flush edges count only for windows that touch or overlap. This asks the present place,
		// not `pos`, since the window may be snapped there while the pointer is some pixels off.
		if (w->top + w->height >= v->top && w->top <= v_bottom) {
			snap_x(v->left);
			snap_x(v_right - w->width);
		}
		if (pos.x + w->width > v->left && pos.x < v_right) {
			snap_y(v_bottom);
			snap_y(v->top - w->height);
		}
		if (w->left + w->width >= v->left && w->left <= v_right) {
			snap_y(v->top);
			snap_y(v_bottom - w->height);
		}
	}
	return snapped;
}

void DragWindow(Window *w)
{
	w->SetDirtyWithThoseBelow();
	// `_drag_delta` stays as it was at the start, so snapping never adds up, and pulling further
	// than the radius frees the window.
	Point to = SnapToOthers(w, {_cursor.pos.x + _drag_delta.x, _cursor.pos.y + _drag_delta.y});

	const NWidgetBase *caption = w->nested_root->GetWidgetOfType(WGT_CAPTION);
	const int caption_left = caption->pos_x;
	const int caption_top = caption->pos_y;
	const Rect bar{caption_left, caption_top, caption_left + static_cast<int>(caption->current_width),
		caption_top + static_cast<int>(caption->current_height)};
	to.x = Clamp(to.x, MIN_VISIBLE_TITLE_BAR - bar.right, _screen.width - MIN_VISIBLE_TITLE_BAR - bar.left);
	to.y = Clamp(to.y, 0, _screen.height - MIN_VISIBLE_TITLE_BAR);
	// `w->left` must still be the old place here, so `MoveWindow` comes after both calls.
	PreventHiding(&to.x, &to.y, bar, FindWindowById(WCL_MAIN_TOOLBAR, 0), w->left, PHD_DOWN);
	PreventHiding(&to.x, &to.y, bar, FindWindowById(WCL_STATUS_BAR, 0), w->left, PHD_UP);

	MoveWindow(w, to.x, to.y);
	w->SetDirty();
}

void SizeWindow(Window *w)
{
	const bool at_left = (w->flags & WFL_SIZING_LEFT) != 0;
	// Signed on purpose: `dx` may be negative, and `%` with the unsigned step would turn it into a
	// huge number.
	const int step_x = w->resize.step_width;
	const int step_y = w->resize.step_height;
	int dx = step_x == 0 ? 0 : at_left ? _drag_delta.x - _cursor.pos.x : _cursor.pos.x - _drag_delta.x;
	int dy = step_y == 0 ? 0 : _cursor.pos.y - _drag_delta.y;

	dy = std::min(dy, _screen.height - w->height - w->top);
	// Rounds towards zero, to whole steps: 17 with a step of 10 gives 10, and -17 gives -10.
	if (step_x > 1) dx -= dx % step_x;
	if (step_y > 1) dy -= dy % step_y;
	dx = std::max(dx, static_cast<int>(w->nested_root->smallest_width) - w->width);
	dy = std::max(dy, static_cast<int>(w->nested_root->smallest_height) - w->height);
	if (dx == 0 && dy == 0) return;

	if (at_left && dx != 0) {
		// Only what was applied is taken off, so the rest counts next time: of 17 pixels 7 remain,
		// and 3 more make another step of 10. The sign is turned because here the window grows as
		// the pointer goes left.
		_drag_delta.x -= dx;
		w->SetDirtyWithThoseBelow();
		// The left edge moves by as much as the width changes, which keeps the right edge in
		// place.
		w->left -= dx;
	} else {
		_drag_delta.x += dx;
	}
	_drag_delta.y += dy;
	ResizeWindow(w, dx, dy);
}

} // namespace

EventState HandleWindowDragging()
{
	if (!_dragging_window) return ES_NOT_HANDLED;
	if (_left_button_down && _cursor.delta == Point{}) return ES_HANDLED;

	constexpr WindowFlags SIZING = WFL_SIZING_LEFT | WFL_SIZING_RIGHT;
	for (Window *w : WindowsFromBack()) {
		if ((w->flags & (WFL_DRAGGING | SIZING)) == 0) continue;

		if (!_left_button_down) {
			if ((w->flags & SIZING) != 0) w->SetDirty();
			w->flags &= ~(WFL_DRAGGING | SIZING);
			break;
		}
		if ((w->flags & WFL_DRAGGING) != 0) {
			DragWindow(w);
		} else {
			SizeWindow(w);
		}
		return ES_HANDLED;
	}
	// Reached after the button was let go, and also when no open window has the flags any longer,
	// as when the dragged one was closed meanwhile.
	_dragging_window = false;
	return ES_HANDLED;
}

void StartWindowDrag(Window *w, WindowFlags flag, Point delta)
{
	// Once moved or sized by hand, the window is no longer put back in the middle when the screen
	// changes.
	w->flags = (w->flags & ~WFL_CENTERED) | flag;
	_dragging_window = true;
	_drag_delta = delta;
	BringWindowToFront(w);
	DeleteWindowById(WCL_DROPDOWN_MENU, 0);
}
