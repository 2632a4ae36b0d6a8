/**
 * What the buttons of both toolbars do, and the menus below them.
 */
#pragma once

#include <initializer_list>

#include "base/strings_type.h"
#include "gfx/sprite_type.h"
#include "window/dropdown.h"

struct Window;

/** Runs when a button was clicked. */
using ToolbarButtonProc = void(Window *w, int button);
/** Runs when an entry was chosen in the menu of a button. */
using MenuClickedProc = void(int button, int index);

struct ToolbarMenuEntry {
	StringID text = 0;              ///< 0 for a line between others
	void (*choose)() = nullptr;     ///< null for a blank line
	bool (*is_offered)() = nullptr; ///< null for always
	bool (*is_on)() = nullptr;      ///< of a switch, which has a tick while it is on

	bool IsOffered() const { return this->is_offered == nullptr || this->is_offered(); }
};

/** A row of `toolbar_buttons.inc`. */
struct ToolbarButton {
	SpriteID picture;
	StringID tip;
	bool after_gap = false; ///< another group of buttons begins
	std::initializer_list<ToolbarMenuEntry> menu = {};
	void (*open)() = nullptr;
	ToolbarButtonProc *click = nullptr;
	MenuClickedProc *choose = nullptr; ///< for a menu that `click` has opened
};
/** By ToolbarWidgets. */
extern const ToolbarButton _toolbar_buttons[];

inline constexpr int MENU_WIDTH = 140;
/** Opens a menu below its button. */
void PopupMenu(Window *w, int button, DropDownList list, int selected = 0, int width = MENU_WIDTH);

/* Menus that ask the game what they offer. */
ToolbarButtonProc ToolbarCompaniesClick;
MenuClickedProc MenuClickStations;
MenuClickedProc MenuClickFinances;
MenuClickedProc MenuClickCompany;
ToolbarButtonProc ToolbarVehicleClick;
MenuClickedProc MenuClickVehicles;

ToolbarButtonProc ToolbarBuildRailClick;
MenuClickedProc MenuClickBuildRail;
ToolbarButtonProc ToolbarBuildRoadClick;
MenuClickedProc MenuClickBuildRoad;

/** The year in which a scenario begins. */
ToolbarButtonProc ToolbarScenDateClick;
