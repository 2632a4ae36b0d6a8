/** Moving scrollbars, by numbers and by clicks. */
#include "window/scrollbar.h"

#include <algorithm>

#include "base/math_func.h"
#include "gfx/cursor.h"
#include "text/language.h"
#include "window/mouse.h"
#include "window/window.h"

// Keeps scroll positions within their lists, works out where thumbs lie, and turns clicks and
// drags on bars into positions. `ScrollbarClickHandler` scrolls at once by an item or a page, or
// takes hold of the thumb; `HandleScrollbarScrolling` then follows the pointer until the left
// button is up. The two share the drag variables below, and the window's flags tell the second
// which bar is held. Moves of either kind end in `SetPosition`, which clamps them.
uint8_t _scroller_click_timeout;

namespace {

constexpr int BUTTON_SIZE = 10;
constexpr uint8_t TICKS_TO_REPEAT = 3; ///< while a button is held

Scrollbar &GetScrollbar(Window *w, WidgetType type)
{
	switch (type) {
		case WGT_HSCROLLBAR: return w->hscroll;
		case WGT_VSCROLLBAR2: return w->vscroll2;
		default: return w->vscroll;
	}
}

/* The thumb that the pointer holds, as it was when it was taken hold of. */
bool _scrolling_scrollbar;
int _scrollbar_start_pos; ///< from the end of the first button
int _scrollbar_size;      ///< of the track
Point _cursorpos_drag_start;

/** Languages that are read from the right turn level scrollbars round. */
bool IsMirrored(const Scrollbar &scrollbar) { return !scrollbar.vertical && IsRightToLeft(); }

} // namespace

// The position is set anew because a shorter list may end before it: with 10 items seen and
// position 40, a count of 30 moves it to 20.
void Scrollbar::SetCount(int count)
{
	this->count = ClampToU16(count);
	this->SetPosition(this->position);
}

void Scrollbar::SetCapacity(int capacity)
{
	this->capacity = ClampToU16(capacity);
	this->SetPosition(this->position);
}

void Scrollbar::SetPosition(int position) { this->position = Clamp(position, 0, this->LastPosition()); }

void Scrollbar::ScrollTowards(int item)
{
	if (item < this->position) {
		this->SetPosition(item);
	} else if (item >= this->position + this->capacity) {
		// The item becomes the last one seen: item 25 with a capacity of 10 gives position 16,
		// which shows 16 to 25.
		this->SetPosition(item - this->capacity + 1);
	}
}

void Scrollbar::SetCapacityFromWidget(const Window *w, int widget)
{
	const auto *items = w->GetWidget<NWidgetBase>(widget);
	const int size = this->vertical ? items->current_height : items->current_width;
	const int step = this->vertical ? items->resize_y : items->resize_x;
	// A part of an item doesn't count: 125 pixels at 10 a step hold 12. A step of 0 is taken as 1,
	// as it can't divide.
	this->SetCapacity(size / std::max(1, step));
}

// The track is shared out among the items before, in and behind the view. A bar from 0 to 119 has
// its track from 10 to 109; with 50 items, 10 seen and position 10, the thumb is 30 to 49, or 70
// to 89 when mirrored. For an empty list it fills the track.
ScrollbarThumb GetScrollbarThumb(const Scrollbar &scrollbar, int start, int end)
{
	int first = start + BUTTON_SIZE;
	int behind = end - BUTTON_SIZE + 1;
	if (const int count = scrollbar.count; count != 0) {
		const int track = behind - first;
		const int below = count - scrollbar.position - std::min(scrollbar.capacity, scrollbar.count);
		first += track * scrollbar.position / count;
		behind -= track * below / count;
	}
	if (IsMirrored(scrollbar)) return {start + end + 1 - behind, start + end - first};
	return {first, behind - 1};
}

Scrollbar *NWidgetLeaf::FindScrollbar(Window *w, bool allow_next) const
{
	if (this->type == WGT_VSCROLLBAR || this->type == WGT_VSCROLLBAR2) return &GetScrollbar(w, this->type);
	return this->FindNextScrollbar(w, allow_next);
}

Scrollbar *NWidgetBackground::FindScrollbar(Window *w, bool allow_next) const
{
	return this->child == nullptr ? this->FindNextScrollbar(w, allow_next) : nullptr;
}

Scrollbar *NWidgetViewport::FindScrollbar(Window *, bool) const { return nullptr; }

// Looks just one index further: the neighbour is asked with `allow_next` false, so the search
// can't run on through the window.
Scrollbar *NWidgetCore::FindNextScrollbar(Window *w, bool allow_next) const
{
	if (!allow_next || this->index < 0) return nullptr;
	const auto *next = w->GetWidget<NWidgetCore>(this->index + 1);
	return next != nullptr ? next->FindScrollbar(w, false) : nullptr;
}

void ScrollbarClickHandler(Window *w, const NWidgetCore *nw, int x, int y)
{
	Scrollbar &scrollbar = GetScrollbar(w, nw->type);
	w->flags &= ~(WFL_SCROLL2 | WFL_HSCROLL);
	if (nw->type == WGT_HSCROLLBAR) w->flags |= WFL_HSCROLL;
	if (nw->type == WGT_VSCROLLBAR2) w->flags |= WFL_SCROLL2;

	const int at = scrollbar.vertical ? y : x;
	const int start = scrollbar.vertical ? nw->pos_y : nw->pos_x;
	const int end = start + (scrollbar.vertical ? nw->current_height : nw->current_width);
	const int forwards = IsMirrored(scrollbar) ? -1 : 1;
	w->SetDirty();

	const bool on_first = at < start + BUTTON_SIZE;
	if (on_first || at >= end - BUTTON_SIZE) {
		w->flags |= on_first ? WFL_SCROLL_UP : WFL_SCROLL_DOWN;
		if (_scroller_click_timeout <= 1) {
			_scroller_click_timeout = TICKS_TO_REPEAT;
			scrollbar.ScrollBy(on_first ? -forwards : forwards);
		}
		_left_button_clicked = false; // held, it goes on
		return;
	}

	const ScrollbarThumb thumb = GetScrollbarThumb(scrollbar, start, end);
	if (at < thumb.start) {
		scrollbar.ScrollBy(-forwards * scrollbar.capacity);
	} else if (at > thumb.end) {
		scrollbar.ScrollBy(forwards * scrollbar.capacity);
	} else {
		w->flags |= WFL_SCROLL_THUMB;
		_scrolling_scrollbar = true;
		_scrollbar_start_pos = thumb.start - start - BUTTON_SIZE + 1;
		_scrollbar_size = end - start - 2 * BUTTON_SIZE - 3;
		_cursorpos_drag_start = _cursor.pos;
	}
}

EventState HandleScrollbarScrolling()
{
	if (!_scrolling_scrollbar) return ES_NOT_HANDLED;

	for (Window *w : WindowsFromBack()) {
		if ((w->flags & WFL_SCROLL_THUMB) == 0) continue;
		if (!_left_button_down) {
			w->flags &= ~WFL_SCROLL_THUMB;
			w->SetDirty();
			break;
		}

		const bool level = (w->flags & WFL_HSCROLL) != 0;
		Scrollbar &scrollbar = level ? w->hscroll : (w->flags & WFL_SCROLL2) != 0 ? w->vscroll2 : w->vscroll;
		// Measured from where the drag began, not from the last call, so that rounding doesn't add
		// up.
		const int moved = level ? _cursor.pos.x - _cursorpos_drag_start.x : _cursor.pos.y - _cursorpos_drag_start.y;
		const int at = std::max(0, _scrollbar_start_pos + moved);
		int position = at * scrollbar.count / std::max(1, _scrollbar_size);
		// Mirrored, the thumb's left edge marks the end of what is seen: with 50 items and 10
		// seen, 10 from the left is position 30.
		if (IsMirrored(scrollbar)) position = scrollbar.count - scrollbar.capacity - position;

		const uint16_t before = scrollbar.position;
		scrollbar.SetPosition(position);
		if (scrollbar.position != before) w->SetDirty();
		return ES_HANDLED;
	}
	// Reached on release, and also when no window has the flag any longer, so a drag can't outlive
	// its window.
	_scrolling_scrollbar = false;
	return ES_HANDLED;
}
