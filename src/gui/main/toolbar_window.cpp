/*
 * Turns clicks and keys into the actions of the toolbars' buttons, and keeps the lowered buttons
 * in step with the game. A click, or a key that stands for a button, leads to Press, which looks
 * up the button's row in `_toolbar_buttons` and runs it or opens its menu. The choice from that
 * menu comes back through OnDropdownSelect, which reads the same row. Other keys open a window
 * directly or go to the tools for land. Pause, speed and the shown half aren't stored in the
 * window: ShowStates reads them anew each time.
 */
#include "gui/main/toolbar_window.h"

#include <algorithm>

#include "catalogue/sounds.h"
#include "catalogue/texts/menu.h"
#include "command/pause.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "gui/main/main_gui.h"
#include "gui/main/toolbar_layout.h"
#include "gui/main/toolbar_menus.h"
#include "gui/map/smallmap_gui.h"
#include "gui/map/viewport_gui.h"
#include "gui/options/settings_gui.h"
#include "settings/game_mode.h"
#include "sound/sound_func.h"
#include "video/frame.h"
#include "viewport/viewport_func.h"
#include "window/row.h"

namespace {

/** The keys that both toolbars know. */
constexpr ToolbarKey _shared_keys[] = {
	{F(1), WTB_PAUSE},
	{WKC_PAUSE, WTB_PAUSE},
	{F(2), ShowGameOptions},
	{'M', ShowSmallMap},
	{'V', [] { ShowExtraViewPortWindow(); }},

	{WKC_SHIFT | F(5), WTB_ZOOM_IN},
	{WKC_NUM_PLUS, WTB_ZOOM_IN},
	{WKC_EQUALS, WTB_ZOOM_IN},
	{WKC_SHIFT | WKC_EQUALS, WTB_ZOOM_IN},
	{WKC_SHIFT | F(6), WTB_ZOOM_OUT},
	{WKC_NUM_MINUS, WTB_ZOOM_OUT},
	{WKC_MINUS, WTB_ZOOM_OUT},
	{WKC_SHIFT | WKC_MINUS, WTB_ZOOM_OUT},

	{WKC_CTRL | 'S', [] { MakeScreenshot(SCREENSHOT_SCREEN); }},
	{WKC_CTRL | 'G', [] { MakeScreenshot(SCREENSHOT_WORLD); }},
};

/** An option with a tick in front when it is on. */
struct DropDownListCheckedItem : DropDownListStringItem {
	DropDownListCheckedItem(StringID string, int value, bool ticked)
		: DropDownListStringItem(string, value), mark_width(GetStringBoundingBox(TXT_MENU_TICK).width), ticked(ticked)
	{
	}

	int mark_width;
	bool ticked;

	int Width() const override { return DropDownListStringItem::Width() + this->mark_width; }

	void Draw(int left, int right, int top, int, bool sel, Colours) const override
	{
		const TextColour colour = sel ? TC_WHITE : TC_BLACK;
		RowRect row({left + 2, top, right - 2, top});
		if (this->ticked) DrawString(row, TXT_MENU_TICK, colour);
		// Taken off whether or not there is a tick, so that the texts of all switches line up.
		row.TakeStart(this->mark_width);
		DrawString(row, this->String(), colour);
	}
};

} // namespace

void PopupMenu(Window *w, int button, DropDownList list, int selected, int width)
{
	ShowDropDownList(w, std::move(list), selected, button, width, true, true);
	SndPlayFx(SND_CLICK);
}

void ToolbarWindow::Init(const WindowDesc &desc)
{
	this->CreateNestedTree(desc);
	for (int i = 0; i < TOOLBAR_BUTTONS; i++) {
		// A toolbar needn't have every button of the table, so the array may have holes or end
		// early.
		const bool is_here = i < static_cast<int>(this->nested_array.size()) && this->nested_array[i] != nullptr;
		if (is_here) this->GetWidget<NWidgetCore>(i)->SetDataTip(_toolbar_buttons[i].picture, _toolbar_buttons[i].tip);
	}
	this->FinishInitNested(desc, 0);
	this->flags &= ~WFL_WHITE_BORDER_MASK;
	this->ShowStates();
}

void ToolbarWindow::ShowStates()
{
	const auto show = [this](int button, bool on) {
		// ShowStates runs on every tick, so a button that is already right isn't drawn again.
		if (this->IsWidgetLowered(button) == on) return;
		this->SetWidgetLoweredState(button, on);
		this->SetWidgetDirty(button);
	};
	show(WTB_PAUSE, _pause_mode != PM_UNPAUSED);
	show(WTB_FAST_FORWARD, _fast_forward);
	show(WTB_SWITCH, _toolbar_mode == TB_LOWER);
}

void ToolbarWindow::Press(int button)
{
	const ToolbarButton &row = _toolbar_buttons[button];
	if (row.click != nullptr) return row.click(this, button);
	if (row.open != nullptr) {
		this->HandleButtonClick(button);
		SndPlayFx(SND_CLICK);
		return row.open();
	}

	DropDownList list;
	for (const ToolbarMenuEntry &entry : row.menu) {
		// The place in the whole menu, not among the entries shown: if the second of three isn't
		// offered, the others keep 0 and 2, and OnDropdownSelect finds them by that number.
		const int index = static_cast<int>(&entry - row.menu.begin());
		if (!entry.IsOffered()) continue;
		if (entry.text == 0) {
			list.push_back(std::make_unique<DropDownListItem>());
		} else if (entry.is_on != nullptr) {
			list.push_back(std::make_unique<DropDownListCheckedItem>(entry.text, index, entry.is_on()));
		} else {
			list.push_back(std::make_unique<DropDownListStringItem>(entry.text, index));
		}
	}
	PopupMenu(this, button, std::move(list));
}

EventState ToolbarWindow::OnKeyPress(char32_t key, uint16_t keycode)
{
	// These come before both tables, so a row for one of them there would never be reached. With
	// Ctrl or Shift the keycode differs and goes on to the tables.
	if (keycode == 'D' || keycode == 'E' || keycode == 'Q' || keycode == 'W') {
		this->take_land_tool(key, keycode);
		return ES_HANDLED;
	}
	for (const std::span<const ToolbarKey> keys : {std::span<const ToolbarKey>(_shared_keys), this->keys}) {
		const auto found = std::ranges::find(keys, keycode, &ToolbarKey::keycode);
		if (found == keys.end()) continue;
		// A key with `open` has TOOLBAR_BUTTONS as its button, which is no row of the table and
		// mustn't get to Press.
		if (found->open != nullptr) {
			found->open();
		} else {
			this->Press(found->button);
		}
		return ES_HANDLED;
	}
	return ES_NOT_HANDLED;
}

void ToolbarWindow::OnClick(Point, int widget, int)
{
	const bool is_button = widget >= 0 && widget < TOOLBAR_BUTTONS;
	if (_game_mode != GM_MENU && is_button && !this->IsWidgetDisabled(widget)) this->Press(widget);
}

void ToolbarWindow::OnDropdownSelect(int widget, int index)
{
	const ToolbarButton &row = _toolbar_buttons[widget];
	if (row.choose != nullptr) return row.choose(widget, index);
	const ToolbarMenuEntry &entry = row.menu.begin()[index];
	// Asked again, because the game may have changed while the menu was open.
	if (entry.choose != nullptr && entry.IsOffered()) entry.choose();
}

void ToolbarWindow::OnPlaceObject(Point, TileIndex tile) { _place_proc(tile); }

void ToolbarWindow::OnTimeout()
{
	this->RaiseButtons();
	// Comes after RaiseButtons, so that buttons which show a state are down again if they were
	// raised with the rest.
	this->ShowStates();
}

void ToolbarWindow::OnInvalidateData(int)
{
	const Window *main_window = FindWindowById(WCL_MAIN_WINDOW, 0);
	if (main_window == nullptr || main_window->viewport == nullptr) return;
	HandleZoomMessage(this, main_window->viewport.get(), WTB_ZOOM_IN, WTB_ZOOM_OUT);
}
