/**
 * Which windows show something else once a setting has changed.
 */
#include "gfx/gfx_func.h"
#include "settings/changed.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "vehicle/order_type.h"
#include "window/window.h"
#include "window/window_func.h"

// Redraws, refreshes or closes the windows that a setting touches. The functions that take a value
// have the form of a setting's `on_change`, and as they return true in every case, none of them
// refuses a change.
void RedrawSettingsWindows() { MarkWholeScreenDirty(); }

bool TownFoundingChanged(int32_t)
{
	// In the editor towns can be founded whatever the setting says, so there the window is only
	// refreshed.
	if (_game_mode != GM_EDITOR && _settings_game.economy.found_town == 0) {
		DeleteWindowByClass(WCL_FOUND_TOWN);
	} else {
		InvalidateWindowClassesData(WCL_FOUND_TOWN);
	}
	return true;
}

bool InvalidateTownViewWindow(int32_t value)
{
	InvalidateWindowClassesData(WCL_TOWN_VIEW, value);
	return true;
}

bool InvalidateStationBuildWindow(int32_t)
{
	SetWindowClassesDirty(WCL_BUILD_STATION);
	return true;
}

bool DeleteSelectStationWindow(int32_t)
{
	DeleteWindowByClass(WCL_SELECT_STATION);
	return true;
}

bool InvalidateBuildIndustryWindow(int32_t)
{
	InvalidateWindowClassesData(WCL_BUILD_INDUSTRY);
	return true;
}

bool InvalidateVehTimetableWindow(int32_t)
{
	InvalidateWindowClassesData(WCL_VEHICLE_TIMETABLE, VOC_CONTENTS);
	return true;
}

// CheckInterval returns this answer as its own, so false here would refuse the change of
// intervals.
bool InvalidateDetailsWindow(int32_t)
{
	SetWindowClassesDirty(WCL_VEHICLE_DETAILS);
	return true;
}

bool v_PositionMainToolbar(int32_t)
{
	if (_game_mode != GM_MENU) PositionMainToolbar(nullptr);
	return true;
}

bool CloseSignalGUI(int32_t enabled)
{
	// Only switching off closes the window; switching on leaves it alone.
	if (enabled == 0) DeleteWindowByClass(WCL_BUILD_SIGNAL);
	return true;
}

bool DragSignalsDensityChanged(int32_t)
{
	InvalidateWindowClassesData(WCL_BUILD_SIGNAL);
	return true;
}
