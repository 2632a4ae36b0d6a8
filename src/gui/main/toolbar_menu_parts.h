/**
 * What the sources of the toolbars' menus share.
 */
#pragma once

#include <span>

#include "gui/main/toolbar_menus.h"
#include "window/dropdown.h"

inline constexpr int MENU_WIDTH = 140;
/** Opens a menu below its button. */
void PopupMenu(Window *w, int widget, DropDownList list, int selected = 0, int width = MENU_WIDTH);

/** What an entry of a simple menu does; null for blank lines. */
using MenuEntry = void();
void RunEntry(std::span<MenuEntry *const> entries, int index);

/* Run when an entry was chosen; those of companies get its number. */

MenuClickedProc MenuClickSettings;

MenuClickedProc MenuClickStations;
MenuClickedProc MenuClickFinances;
MenuClickedProc MenuClickCompany;
MenuClickedProc MenuClickTrains;
MenuClickedProc MenuClickRoadVehicles;
MenuClickedProc MenuClickShips;
MenuClickedProc MenuClickAircraft;

MenuClickedProc MenuClickBuildRail;
MenuClickedProc MenuClickBuildRoad;
MenuClickedProc MenuClickBuildWater;
MenuClickedProc MenuClickBuildAir;
MenuClickedProc MenuClickForest;
