/** The window of a list, and where it opens. */
#include "window/dropdown.h"

#include <algorithm>

#include "base/math_func.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "text/language.h"
#include "window/draw.h"
#include "window/frame_parts.h"
#include "window/window.h"

using namespace widgets;

// Lists that open at a button, from placing them to telling the choice. ShowDropDownList closes an
// open list, lets PlaceList find the place and opens a DropdownWindow, which owns the items; these
// measure and draw themselves. While the button is held the window follows the pointer, later it
// takes clicks. A choice is shown for a few frames, then the list closes and its parent hears the
// button and the value.
static TextColour GetItemColour(bool sel, Colours face)
{
	return sel ? TC_WHITE : GetReadableColour(Shade(face, SHADE_FACE));
}

int DropDownListItem::Height(int) const { return GetCharacterHeight(FS_NORMAL); }

// Two lines, a dark one above a light one, look like a groove. With a height of 10 they lie 3 and
// 4 pixels below the top.
void DropDownListItem::Draw(int left, int right, int top, int, bool, Colours bg_colour) const
{
	const int y = top + this->Height(0) / 2 - 2;
	GfxFillRect(left + 1, y, right - 1, y, _colour_gradient[bg_colour][3]);
	GfxFillRect(left + 1, y + 1, right - 1, y + 1, _colour_gradient[bg_colour][7]);
}

int DropDownListStringItem::Width() const { return GetStringBoundingBox(this->String()).width; }

void DropDownListStringItem::Draw(int left, int right, int top, int, bool sel, Colours bg_colour) const
{
	DrawString(left + 2, right - 2, top, this->String(), GetItemColour(sel, bg_colour));
}

// Overwrites the shared text parameters. Width and Draw therefore call it anew each time, right
// before the text is measured or drawn; an id kept from earlier would be shown with the parameters
// of another item.
StringID DropDownListParamStringItem::String() const
{
	std::copy(this->string_params.begin(), this->string_params.end(), _decode_parameters.begin());
	return this->string_id;
}

int DropDownListCharStringItem::Width() const { return GetStringBoundingBox(this->text).width; }

void DropDownListCharStringItem::Draw(int left, int right, int top, int, bool sel, Colours bg_colour) const
{
	DrawString(left + 2, right - 2, top, this->text, GetItemColour(sel, bg_colour));
}

namespace {

constexpr int SCROLLBAR_WIDTH = 12;
constexpr int BORDER = 2; ///< above, below and beside the items
constexpr uint8_t COLOUR_OUTLINE = 0;

constexpr uint8_t FRAMES_AFTER_CLICK = 4; ///< in which the player sees what he has chosen
constexpr uint8_t FRAMES_AFTER_RELEASE = 2;

enum DropdownWidgets {
	W_ITEMS,
	W_SCROLLBAR,
};

// The sizes are placeholders: the constructor sets the real ones before the layout is finished.
constexpr Widgets _nested_dropdown_menu_widgets{
	Row{
		Panel{W_ITEMS, MinSize{1, 1}},
		VScrollbar{W_SCROLLBAR},
	},
};

constexpr WindowDesc _dropdown_desc{
	.default_pos = WPOS_MANUAL,
	.cls = WCL_DROPDOWN_MENU,
	.nwid_parts = _nested_dropdown_menu_widgets,
};

/** The part of a button that shows whether its list is open. */
void ShowListOpen(Window *w, int button, bool open)
{
	// A dropdown button only shows its arrow as pressed, any other widget is lowered as a whole.
	auto *nw = w->GetWidget<NWidgetCore>(button);
	if (nw == nullptr) return;
	nw->SetDisplayFlag(nw->type == WGT_DROPDOWN_BTN ? DISP_DROPDOWN_ACTIVE : DISP_LOWERED, open);
	nw->SetDirty(w);
}

/** Where a list opens, and how much of it can be seen. */
struct ListPlace {
	Point corner;
	int width;  ///< with the scrollbar
	int height; ///< of the items
	bool scroll;
};

// Goes through up to three states: it follows the held mouse button, waits for a click, and counts
// down after a choice. The selection is kept as an item's value, not as its row.
struct DropdownWindow : Window {
	DropdownWindow(
		Window *w, DropDownList list, int selected, int button, const ListPlace &place, bool close_on_release)
		: parent_button(button),
		  items(std::move(list)),
		  selected(selected),
		  close_on_release(close_on_release),
		  open_at(place.corner)
	{
		this->parent = w;
		this->CreateNestedTree(_dropdown_desc);

		const Colours colour = w->GetWidget<NWidgetCore>(button)->colour;
		// The scrollbar is taken out of the given width: a list 100 wide leaves 88 for the items.
		const int items_width = place.width - (place.scroll ? SCROLLBAR_WIDTH : 0);
		auto *panel = this->GetWidget<NWidgetCore>(W_ITEMS);
		panel->SetMinimalSize(items_width, place.height + 2 * BORDER);
		panel->colour = colour;
		auto *scrollbar = this->GetWidget<NWidgetCore>(W_SCROLLBAR);
		scrollbar->colour = colour;
		// The scrollbar stays in the widget tree, but gets no width when all items can be seen.
		if (!place.scroll) scrollbar->SetMinimalSize(0, scrollbar->min_height);

		this->FinishInitNested(_dropdown_desc);
		this->flags &= ~WFL_WHITE_BORDER_MASK;

		int total = 0;
		for (const auto &item : this->items) total += item->Height(items_width);
		// Items may differ in height, so the number of visible rows follows from their average: 20
		// items with 200 pixels in all, shown in 60, give 6 rows. The lower bound of 1 prevents a
		// division by zero.
		this->vscroll.SetCapacity(static_cast<int>(this->items.size()) * place.height / std::max(1, total));
		this->vscroll.SetCount(this->items.size());
	}

	int parent_button;

	Point OnInitialPosition(const WindowDesc &, int, int, int) override { return this->open_at; }

	/** A dark line keeps the list apart from the window below, which often has the same colour. */
	void OnPaint() override
	{
		this->DrawWidgets();
		const int right = this->width - 1;
		const int bottom = this->height - 1;
		// Comes after the widgets, whose panel would cover it otherwise.
		GfxFillRect(0, 0, right, BORDER - 1, COLOUR_OUTLINE);
		GfxFillRect(0, bottom - BORDER + 1, right, bottom, COLOUR_OUTLINE);
		GfxFillRect(0, 0, BORDER - 1, bottom, COLOUR_OUTLINE);
		GfxFillRect(right - BORDER + 1, 0, right, bottom, COLOUR_OUTLINE);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_ITEMS) return;
		const Colours colour = this->GetWidget<NWidgetCore>(W_ITEMS)->colour;

		int y = r.top + BORDER;
		for (size_t i = this->vscroll.position; i < this->items.size(); i++) {
			const DropDownListItem &item = *this->items[i];
			const int height = item.Height(r.Width());
			// Only whole items are drawn. Three of 10 pixels make a panel of 34, with r.bottom 33
			// below r.top; the last one ends its check at 32 and still fits.
			if (y + height >= r.bottom) break;

			const bool sel = item.value == this->selected;
			// The bar has to be there before the item draws its white text; the pattern for
			// disabled items comes last, over the text.
			if (sel) GfxFillRect(r.left + 2, y, r.right - 1, y + height - 1, 0);
			item.Draw(r.left + BORDER, r.right - BORDER, y, r.bottom, sel, colour);
			if (item.disabled) {
				GfxFillRect(r.left + 1, y, r.right - 1, y + height - 1, _colour_gradient[colour][5], FILL_CHECKER);
			}
			y += height;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget != W_ITEMS) return;
		// The parent isn't told yet: this only starts the countdown. A click on a line or a
		// disabled item leaves the list open.
		if (const DropDownListItem *item = this->GetDropDownItem()) this->Choose(*item, FRAMES_AFTER_CLICK);
	}

	void OnMouseLoop() override
	{
		// Once something is chosen the pointer is no longer followed, so moving it can't change
		// the choice during the countdown.
		if (this->close_countdown != 0) {
			if (--this->close_countdown == 0) this->CloseAndTell();
		} else if (this->tracking_press) {
			this->FollowPointer();
		}
	}

	// FollowPointer asks for scrolling every frame, but the list moves here by one row per tick at
	// most, however many frames pass between.
	void OnTick() override
	{
		if (this->scroll_request == 0) return;
		const uint16_t before = this->vscroll.position;
		this->vscroll.ScrollBy(this->scroll_request);
		this->scroll_request = 0;
		if (this->vscroll.position != before) this->SetDirty();
	}

protected:
	void OnClose() override
	{
		if (Window *w = this->GetListeningParent()) ShowListOpen(w, this->parent_button, false);
	}

private:
	/** The item under the pointer, if it can be chosen. */
	const DropDownListItem *GetDropDownItem() const
	{
		if (GetWidgetFromPos(this, _cursor.pos.x - this->left, _cursor.pos.y - this->top) < 0) return nullptr;

		const auto *panel = this->GetWidget<NWidgetCore>(W_ITEMS);
		// Counted from the top of the first visible item. With rows of 10 pixels, 25 passes two
		// rows and ends in the third, 5 pixels down.
		int y = _cursor.pos.y - this->top - panel->pos_y - BORDER;
		for (size_t i = this->vscroll.position; i < this->items.size(); i++) {
			const DropDownListItem &item = *this->items[i];
			const int height = item.Height(panel->current_width - 2 * BORDER);
			if (y < height) return item.disabled || !item.Selectable() ? nullptr : &item;
			y -= height;
		}
		return nullptr;
	}

	/** Whether the marked item is in the list at all, and can be chosen. */
	bool CanTakeSelected() const
	{
		// The caller may pass a value that no item has, for example that of a text hidden by the
		// mask in ShowDropDownMenu.
		return std::ranges::any_of(this->items, [this](const auto &item) {
			return item->value == this->selected && !item->disabled && item->Selectable();
		});
	}

	void Choose(const DropDownListItem &item, uint8_t frames)
	{
		this->selected = item.value;
		this->close_countdown = frames;
		this->SetDirty();
	}

	/** The button that opened the list may still be held: releasing it chooses. */
	void FollowPointer()
	{
		const DropDownListItem *item = this->GetDropDownItem();
		if (!_left_button_down) {
			// Never set again: after the first release, only clicks choose from this list.
			this->tracking_press = false;
			if (item != nullptr) {
				this->Choose(*item, FRAMES_AFTER_RELEASE);
			} else if (this->close_on_release) {
				const Window *w = this->parent;
				const bool on_button =
					GetWidgetFromPos(w, _cursor.pos.x - w->left, _cursor.pos.y - w->top) == this->parent_button;
				// Releasing on the button itself takes the marked item, which is the last one that
				// the pointer passed, or else the one given at opening. Anywhere else the list
				// closes and nothing is told.
				if (on_button && this->CanTakeSelected()) {
					this->CloseAndTell();
				} else {
					this->Close();
				}
			}
			return;
		}

		// On the upper or lower border and beyond, the list scrolls and the mark stays where it
		// is.
		if (_cursor.pos.y <= this->top + BORDER) {
			this->scroll_request = -1;
		} else if (_cursor.pos.y >= this->top + this->height - BORDER) {
			this->scroll_request = 1;
		} else if (item != nullptr && item->value != this->selected) {
			this->selected = item->value;
			this->SetDirty();
		}
	}

	/** The list is gone before its window hears of the choice, and may open the next one. */
	void CloseAndTell()
	{
		// The parent is fetched before closing. The members read after Close rely on the window
		// object outliving it; closed windows are freed later, by FreeClosedWindows in InputLoop.
		Window *w = this->GetListeningParent();
		this->Close();
		if (w != nullptr) w->HandleDropdownSelect(this->parent_button, this->selected);
	}

	DropDownList items;
	int selected;
	uint8_t close_countdown = 0; ///< frames until the choice is told; 0: none was made
	// Starts as true, because the press that opened the list may still go on.
	bool tracking_press = true;
	bool close_on_release;
	int scroll_request = 0;
	Point open_at;
};

/** Below the button, or above it; where it fits in neither place, below with a scrollbar. */
ListPlace PlaceList(const Window *w, const NWidgetBase &button, const DropDownList &list, int width, bool fit_width)
{
	const int button_top = w->top + button.pos_y;
	const int button_width = button.current_width;
	int top = button_top + button.current_height;
	if (width == 0) width = button_width;

	int widest = 0;
	int height = 0;
	for (const auto &item : list) {
		// Nine pixels are added for borders and margin: a text 80 wide asks for 89.
		if (fit_width) widest = std::max(widest, item->Width() + 5 + 2 * BORDER);
		height += item->Height(width);
	}

	bool scroll = false;
	// With the main view ending at 600, a button from 500 to 512 and items of 200 in all, 512 +
	// 200 + 4 is too low, so the list opens above, at 500 - 200 - 4 = 296.
	if (top + height + 2 * BORDER >= GetMainViewBottom()) {
		if (GetMainViewTop() < button_top - height) {
			top = button_top - height - 2 * BORDER;
		} else {
			// Needs a list that isn't empty, which ShowDropDownList has made sure of.
			const int average = std::max<int>(1, height / list.size());
			const int room = GetMainViewBottom() - 2 * BORDER - top;
			scroll = true;
			// Rounded down to whole average rows, but at least one: a room of 96 with rows of 10
			// gives 90.
			height = std::max(1, room / average) * average;
			widest += SCROLLBAR_WIDTH;
		}
	}
	if (fit_width) width = std::max(width, widest);

	const int left = w->left + button.pos_x;
	const bool rtl = IsRightToLeft();
	// From right to left the right edges meet: a button at 100, 60 wide, puts a list of 90 at 70.
	return {{rtl ? left + button_width - width : left, top}, width, height, scroll};
}

} // namespace

void ShowDropDownList(
	Window *w, DropDownList list, int selected, int button, int width, bool fit_width, bool close_on_release)
{
	// Has to come before ShowListOpen: closing a list releases its button, which may be the very
	// one that is pressed next.
	DeleteWindowById(WCL_DROPDOWN_MENU, 0);
	const auto *nw = w->GetWidget<NWidgetCore>(button);
	if (list.empty() || nw == nullptr) return;

	ShowListOpen(w, button, true);
	// The list is measured here, before it is moved into the window.
	const ListPlace place = PlaceList(w, *nw, list, width, fit_width);
	OpenWindow<DropdownWindow>(w, std::move(list), selected, button, place, close_on_release);
}

void ShowDropDownMenu(Window *w, std::span<const StringID> strings, int selected, int button, uint32_t disabled_mask,
	uint32_t hidden_mask, int width)
{
	DropDownList list;
	for (int i = 0; i < static_cast<int>(strings.size()) && strings[i] != INVALID_STRING_ID; i++) {
		const uint32_t bit = 1u << (i % 32);
		// Hidden texts still count for the position: with the second of three hidden, the values
		// are 0 and 2.
		if ((hidden_mask & bit) != 0) continue;
		list.push_back(std::make_unique<DropDownListStringItem>(strings[i], i, (disabled_mask & bit) != 0));
	}
	if (!list.empty()) ShowDropDownList(w, std::move(list), selected, button, width);
}

int HideDropDownMenu(Window *pw)
{
	for (Window *w : WindowsFromBack()) {
		// The class is compared first, since the cast below relies on it.
		if (w->window_class != WCL_DROPDOWN_MENU || w->parent != pw) continue;
		const int button = static_cast<DropdownWindow *>(w)->parent_button;
		w->Close();
		return button;
	}
	return -1;
}
