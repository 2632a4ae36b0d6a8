/**
 * Lists in windows: their rows, and the buttons that sort them.
 *
 * Invariant: a list's scrollbar counts the rows that have room in it; so drawing and clicks agree on where they are.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "text/language.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/row.h"
#include "window/sortlist.h"
#include "window/window.h"

namespace {

// Lays out, draws and clicks the rows of lists, and runs the buttons that choose how a window is
// sorted. AskForSize settles how high a row is; CountVisibleRows then gives each list its
// scrollbar and that scrollbar its capacity. Only after that may DrawRows, GetRowAt and
// GetCutTextAt run on a list, since they follow the stored scrollbar. All of them place rows
// through GetRow. HandleClick tries sorting first, then rows, then the window's own OnClick.
constexpr int SIDE_MARGIN = 2;  ///< of rows
constexpr int ROOM_BESIDE = 20; ///< for the scrollbar: however long its rows are, a list fits on the screen

} // namespace

/* Rows. */

Rect RowRect::TakeStart(int width, int gap)
{
	// Both edges belong to a rect, hence the 1 in each sum. With left 10, right 109, width 20 and
	// gap 5, the part taken is 10 to 29 and the rest begins at 29 + 6 = 35, so 5 pixels stay free.
	// Read from right to left, the part is 90 to 109 and the rest ends at 84.
	Rect taken = *this;
	if (IsRightToLeft()) {
		taken.left = this->right - width + 1;
	} else {
		taken.right = this->left + width - 1;
	}
	this->BeginAfter(IsRightToLeft() ? taken.left : taken.right, gap + 1);
	return taken;
}

// Mirrors TakeStart: it cuts from the far end and moves that edge inwards, so calls to both can
// share out one row from its two ends.
Rect RowRect::TakeEnd(int width, int gap)
{
	Rect taken = *this;
	if (IsRightToLeft()) {
		taken.right = this->left + width - 1;
	} else {
		taken.left = this->right - width + 1;
	}
	this->EndBefore(IsRightToLeft() ? taken.right : taken.left, gap + 1);
	return taken;
}

void RowRect::BeginAfter(int x, int gap)
{
	if (IsRightToLeft()) {
		this->right = x - gap;
	} else {
		this->left = x + gap;
	}
}

void RowRect::EndBefore(int x, int gap)
{
	if (IsRightToLeft()) {
		this->left = x + gap;
	} else {
		this->right = x - gap;
	}
}

// Counts from the edge where reading starts; At is the inverse. In a row from 10 to 109, x = 30 is
// 20 from the start, or 79 when read from the right, and At(79) then gives 30 again.
int RowRect::FromStart(int x) const { return IsRightToLeft() ? this->right - x : x - this->left; }
int RowRect::At(int from_start) const { return IsRightToLeft() ? this->right - from_start : this->left + from_start; }

/** A matrix begins with its first row, other lists with the line around them. */
static int GetMargin(const NWidgetCore &list) { return list.type == WGT_MATRIX ? 0 : 1; }

/** Where a row is, counted from the first that is seen. */
static RowRect GetRow(const NWidgetCore &list, int place)
{
	const Rect r = list.GetCurrentRect();
	const int top = r.top + GetMargin(list) + place * list.rows.height;
	return RowRect({r.left + SIDE_MARGIN, top, r.right - SIDE_MARGIN, top + list.rows.height - 1});
}

void NWidgetCore::AskForSize(Window *w, Dimension size, const Dimension &padding)
{
	// Read before the window is asked, because a list's vertical step is replaced by the height of
	// its rows.
	const bool grows = this->resize_y != 0;
	Dimension fill = {this->fill_x, this->fill_y};
	Dimension resize = {this->resize_x, this->resize_y};
	// The height of normal letters is only proposed: UpdateWidgetSize gets a pointer to it, and
	// what it leaves there becomes the height of a row.
	if (this->IsList()) resize.height = GetCharacterHeight(FS_NORMAL);
	if (w != nullptr && this->index >= 0) w->UpdateWidgetSize(this->index, &size, padding, &fill, &resize);
	if (this->IsList()) {
		this->rows.height = resize.height;
		if (!grows) resize.height = 0;
		// Five rows of 10 pixels need 52 in a list with a line around it, and 50 in a matrix.
		const uint32_t height = this->rows.least * this->rows.height + 2 * GetMargin(*this);
		const uint32_t width = this->rows.if_empty != 0 ? GetStringBoundingBox(this->rows.if_empty).width : 0;
		size = maxdim(size, {width + 2 * SIDE_MARGIN, height});
		// On a screen 640 wide, no list asks for more than 620. The inner limit keeps a very
		// narrow screen from giving a negative width, which would become a huge unsigned one.
		size.width = std::min<uint32_t>(size.width, std::max(0, _screen.width - ROOM_BESIDE));
	}
	this->StoreSmallestSize(size, fill, resize);
}

void Window::CountVisibleRows()
{
	/* Of two lists beside each other that have one scrollbar, the first counts. */
	for (auto widget = this->nested_array.rbegin(); widget != this->nested_array.rend(); ++widget) {
		auto *list = dynamic_cast<NWidgetCore *>(*widget);
		if (list == nullptr || !list->IsList()) continue;
		Scrollbar *scrollbar = list->FindScrollbar(this, true);
		if (scrollbar == nullptr) scrollbar = &this->vscroll;
		// The height is unsigned, so it is cast before the subtraction; a list without height
		// would otherwise wrap round to a huge number. Only whole rows count: with rows of 10, a
		// framed list 59 high has 57 inside and a capacity of 5.
		const int inside = static_cast<int>(list->current_height) - 2 * GetMargin(*list);
		// Going backwards, the lowest-numbered list sets a shared scrollbar last, so its capacity
		// is the one that stays.
		scrollbar->SetCapacity(std::max(0, inside) / list->rows.height);
		list->rows.scrollbar = scrollbar;
		if (list->type == WGT_MATRIX) list->SetGrid(1, scrollbar->capacity);
	}
}

void NWidgetCore::DrawRows(const Window *w) const
{
	if (!this->IsList()) return;
	const Scrollbar &scrollbar = *this->rows.scrollbar;
	if (scrollbar.count == 0 && this->rows.if_empty != 0) {
		DrawString(GetRow(*this, 0), this->rows.if_empty, TC_BLACK);
	}
	// Rows are numbered through the whole list, places from the first one seen: at position 3, row
	// 5 is drawn at place 2.
	for (int row = scrollbar.position; scrollbar.IsVisible(row); row++) {
		w->DrawRow(GetRow(*this, row - scrollbar.position), this->index, row);
	}
}

int Window::GetRowAt(int widget, Point pt) const
{
	const auto *list = this->GetWidget<NWidgetCore>(widget);
	if (list == nullptr || !list->IsList()) return -1;
	const int from_first = pt.y - GetRow(*list, 0).top;
	const int row = list->rows.scrollbar->position + from_first / list->rows.height;
	// The sign is tested as well, because division rounds towards zero: a point 1 pixel above the
	// first row would otherwise count as in it. With rows of 10 and position 3, a point 25 pixels
	// down is in row 5.
	return from_first >= 0 && list->rows.scrollbar->IsVisible(row) ? row : -1;
}

std::string Window::GetCutTextAt(int widget, Point pt) const
{
	const auto *nw = this->GetWidget<NWidgetCore>(widget);
	if (nw == nullptr) return {};
	if (!nw->IsList()) return FindCutText(pt.x, [&] { this->DrawWidget(nw->GetCurrentRect(), widget); });
	const int row = this->GetRowAt(widget, pt);
	if (row < 0) return {};
	const RowRect place = GetRow(*nw, row - nw->rows.scrollbar->position);
	// Passes on the same DrawRow call that DrawRows makes, but for the one row under the pointer.
	return FindCutText(pt.x, [&] { this->DrawRow(place, widget, row); });
}

/* Buttons that sort. */

void NWidgetLeaf::MakeRoomToSort(const Window *w, Dimension *size, const Dimension &padding) const
{
	constexpr uint32_t ROOM_FOR_ARROW = 22;
	if (this->sort_role == SR_CRITERIA) {
		const SortableList &list = *w->sorted_list;
		for (size_t i = 0; i < list.GetCriteria().size(); i++) {
			if (!HasBit(list.GetHiddenCriteria(), i)) MakeRoomFor(size, padding, list.GetCriteria()[i]);
		}
	} else if (this->sort_role != SR_NONE) {
		size->width += ROOM_FOR_ARROW;
	}
}

/** Below the criterion in use, or beside its name, an arrow shows the direction. */
void NWidgetLeaf::DrawSortButtonState(const Window *w) const
{
	constexpr int WIDTH = 11;
	const SortableList &list = *w->sorted_list;
	// Of several buttons with one criterion each, only the one in use goes on to draw the arrow.
	if (this->sort_role == SR_CRITERION && this->data != list.GetCriteria()[list.GetSortType()]) return;
	RowRect r(this->GetCurrentRect());
	const int x = r.TakeEnd(WIDTH).left + this->IsLowered();
	DrawString(
		x, x + WIDTH, r.top + 1 + this->IsLowered(), list.IsDescending() ? DOWNARROW : UPARROW, TC_BLACK, ALIGN_CENTRE);
}

/** False when the button has nothing to do with sorting. */
static bool ClickSortButton(Window *w, const NWidgetCore &button)
{
	if (button.sort_role == SR_NONE) return false;
	SortableList &list = *w->sorted_list;
	const std::span<const StringID> criteria = list.GetCriteria();
	if (button.sort_role == SR_CRITERIA) {
		// Nothing is sorted yet: the choice comes back through HandleDropdownSelect.
		ShowDropDownMenu(w, criteria, list.GetSortType(), button.index, 0, list.GetHiddenCriteria());
		return true;
	}
	if (button.sort_role == SR_DIRECTION || button.data == criteria[list.GetSortType()]) {
		list.FlipSortOrder();
	} else {
		// The criterion's place in the list is its sort type, so the button's text must be one of
		// the criteria.
		list.ChangeSortType(std::ranges::find(criteria, button.data) - criteria.begin());
	}
	w->OnSortingChanged();
	return true;
}

/* Events. */

void Window::HandleClick(Point pt, int widget, int click_count)
{
	const auto *nw = this->GetWidget<NWidgetCore>(widget);
	if (nw != nullptr && ClickSortButton(this, *nw)) return;
	if (const int row = this->GetRowAt(widget, pt); row >= 0) {
		// Every row has the same left and right edge, so the first one serves to measure how far
		// along the row the click was.
		this->OnRowClick(widget, row, click_count, GetRow(*nw, 0).FromStart(pt.x));
	} else {
		this->OnClick(pt, widget, click_count);
	}
}

void Window::HandleDropdownSelect(int widget, int value)
{
	const auto *button = this->GetWidget<NWidgetCore>(widget);
	if (button == nullptr || button->sort_role != SR_CRITERIA) return this->OnDropdownSelect(widget, value);
	// Choosing the criterion in use again changes nothing here, whereas a click on its own button
	// flips the order.
	if (value == this->sorted_list->GetSortType()) return;
	this->sorted_list->ChangeSortType(value);
	this->OnSortingChanged();
}
