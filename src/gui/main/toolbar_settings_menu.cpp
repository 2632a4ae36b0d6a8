/**
 * The menu of settings: windows to open, and options with a tick that switch what the map shows.
 */
#include "base/bitmath_func.h"
#include "catalogue/texts.h"
#include "command/clicked.h"
#include "gfx/gfx_func.h"
#include "gui/main/toolbar_menus.h"
#include "gui/map/transparency_gui.h"
#include "gui/options/newgrf_gui.h"
#include "gui/options/settings_gui.h"
#include "network/network_func.h"
#include "settings/misc_settings.h"
#include "text/language.h"
#include "viewport/transparency.h"
#include "window/window.h"

namespace {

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
		const bool rtl = IsRightToLeft();
		if (this->ticked) DrawString(left + 2, right - 2, top, TXT_MENU_TICK, colour);
		DrawString(left + 2 + (rtl ? 0 : this->mark_width), right - 2 - (rtl ? this->mark_width : 0), top,
			this->String(), colour);
	}
};

enum OptionMenuEntries {
	OME_GAMEOPTIONS,
	OME_DIFFICULTIES,
	OME_SETTINGS,
	OME_NEWGRFSETTINGS,
	OME_TRANSPARENCIES,
	OME_FIRST_SWITCH, ///< from here on they are on or off
};

/** The options that the menu switches: a bit of `_display_opt`, then one of `_transparency_opt`. */
constexpr DisplayOption _display_bits[] = {DO_SHOW_TOWN_NAMES, DO_SHOW_STATION_NAMES, DO_SHOW_WAYPOINT_NAMES,
	DO_SHOW_SIGNS, DO_FULL_ANIMATION, DO_FULL_DETAIL};
constexpr TransparencyOption _transparency_bits[] = {TO_HOUSES, TO_SIGNS};
constexpr int OPTION_SWITCHES = std::size(_display_bits) + std::size(_transparency_bits);

bool IsOptionOn(size_t option)
{
	if (option < std::size(_display_bits)) return HasBit(_display_opt, _display_bits[option]);
	return IsTransparencySet(_transparency_bits[option - std::size(_display_bits)]);
}

} // namespace

void ToolbarOptionsClick(Window *w, int button)
{
	DropDownList list;
	for (int i = 0; i < OME_FIRST_SWITCH; i++) {
		list.push_back(std::make_unique<DropDownListStringItem>(TXT_MENU_SETTINGS_GAME_OPTIONS + i, i));
	}
	list.push_back(std::make_unique<DropDownListItem>());
	for (int i = 0; i < OPTION_SWITCHES; i++) {
		list.push_back(std::make_unique<DropDownListCheckedItem>(
			TXT_MENU_SETTINGS_TOWN_NAMES + i, OME_FIRST_SWITCH + i, IsOptionOn(i)));
	}
	PopupMenu(w, button, std::move(list));
}

void MenuClickSettings(int, int index)
{
	switch (index) {
		case OME_GAMEOPTIONS: ShowGameOptions(); return;
		case OME_DIFFICULTIES: ShowGameDifficulty(); return;
		case OME_SETTINGS: ShowGameSettings(); return;
		case OME_NEWGRFSETTINGS: ShowNewGRFSettings(!_networking, true, true, _grfconfig); return;
		case OME_TRANSPARENCIES: ShowTransparencyToolbar(); break;
		default: {
			const size_t option = index - OME_FIRST_SWITCH;
			if (option < std::size(_display_bits)) {
				ToggleBit(_display_opt, _display_bits[option]);
			} else if (option < OPTION_SWITCHES) {
				ToggleBit(_transparency_opt, _transparency_bits[option - std::size(_display_bits)]);
			}
		}
	}
	MarkWholeScreenDirty();
}
