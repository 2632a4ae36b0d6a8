/**
 * What the buttons of both toolbars do, and the menus below them.
 */
#pragma once

#include <cstdint>
#include <span>

#include "base/strings_type.h"
#include "window/keys.h"

struct Window;

/** Runs when a button was clicked. */
using ToolbarButtonProc = void(Window *w);
/** Runs when an entry of its menu was chosen. */
using MenuClickedProc = void(int index);

/** A key that does the same as a button or an entry. */
struct ToolbarKey {
	uint16_t keycode;
	ToolbarButtonProc *press;
};
/** A function key by the number on it. */
constexpr uint16_t F(int number) { return static_cast<uint16_t>(WKC_F1 + number - 1); }
/** The keys that both toolbars know. */
extern const std::span<const ToolbarKey> _shared_toolbar_keys;
/** False when the key isn't there. */
bool PressToolbarKey(Window *w, std::span<const ToolbarKey> keys, uint16_t keycode);

/** A menu of texts that follow each other; the entries are counted from 0. */
void PopupMainToolbMenu(Window *w, int widget, StringID base, int count);

/** Toolbars show whether the game stands still or hurries. */
void UpdateTimeButtons(Window *w);

ToolbarButtonProc ToolbarPauseClick;
ToolbarButtonProc ToolbarFastForwardClick;
ToolbarButtonProc ToolbarOptionsClick;
ToolbarButtonProc ToolbarSaveClick;
ToolbarButtonProc ToolbarMapClick;
ToolbarButtonProc ToolbarTownClick;
ToolbarButtonProc ToolbarSubsidiesClick;
ToolbarButtonProc ToolbarStationsClick;
ToolbarButtonProc ToolbarFinancesClick;
ToolbarButtonProc ToolbarCompaniesClick;
ToolbarButtonProc ToolbarGraphsClick;
ToolbarButtonProc ToolbarLeagueClick;
ToolbarButtonProc ToolbarIndustryClick;
ToolbarButtonProc ToolbarTrainClick;
ToolbarButtonProc ToolbarRoadClick;
ToolbarButtonProc ToolbarShipClick;
ToolbarButtonProc ToolbarAirClick;
ToolbarButtonProc ToolbarZoomInClick;
ToolbarButtonProc ToolbarZoomOutClick;
ToolbarButtonProc ToolbarBuildRailClick;
ToolbarButtonProc ToolbarBuildRoadClick;
ToolbarButtonProc ToolbarBuildWaterClick;
ToolbarButtonProc ToolbarBuildAirClick;
ToolbarButtonProc ToolbarForestClick;
ToolbarButtonProc ToolbarMusicClick;
ToolbarButtonProc ToolbarNewspaperClick;
ToolbarButtonProc ToolbarHelpClick;
ToolbarButtonProc ToolbarSwitchClick;

/** By the number of the button in the game's toolbar; null where there is no menu. */
extern MenuClickedProc *const _menu_clicked_procs[];
