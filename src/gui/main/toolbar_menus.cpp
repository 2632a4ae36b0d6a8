/**
 * The table of all buttons, and those that only do something.
 */
#include "gui/main/toolbar_menus.h"

#include "base/bitmath_func.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/menu.h"
#include "catalogue/texts/toolbar.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "command/pause.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "gui/company/graph_gui.h"
#include "gui/company/subsidy_gui.h"
#include "gui/console/console_func.h"
#include "gui/construction/airport_gui.h"
#include "gui/construction/dock_gui.h"
#include "gui/construction/road_gui.h"
#include "gui/construction/terraform_gui.h"
#include "gui/construction/tree_gui.h"
#include "gui/main/about_gui.h"
#include "gui/main/land_info.h"
#include "gui/main/main_gui.h"
#include "gui/main/saveload_gui.h"
#include "gui/main/toolbar_gui.h"
#include "gui/main/toolbar_layout.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/map/industry_gui.h"
#include "gui/map/sign_tool.h"
#include "gui/map/signs_gui.h"
#include "gui/map/smallmap_gui.h"
#include "gui/map/town_gui.h"
#include "gui/map/transparency_gui.h"
#include "gui/map/viewport_gui.h"
#include "gui/news/news_func.h"
#include "gui/options/ai_gui.h"
#include "gui/options/music_gui.h"
#include "gui/options/newgrf_gui.h"
#include "gui/options/settings_gui.h"
#include "network/network_func.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "sound/sound_func.h"
#include "video/frame.h"
#include "viewport/transparency.h"
#include "window/window.h"

namespace {

// The button isn't lowered here: ToolbarWindow::ShowStates follows `_pause_mode` on each tick,
// whatever changed it.
void ToolbarPauseClick(Window *, int)
{
	if (FollowsServer()) return;
	// Asks for a pause only if the game isn't paused at all; with any pause in force the click
	// asks to lift PM_PAUSED_NORMAL.
	const PauseChange change{PM_PAUSED_NORMAL, _pause_mode == PM_UNPAUSED};
	if (DoCommandP(0, change, CMD_PAUSE).Succeeded()) SndPlayFx(SND_CLICK);
}

void ToolbarFastForwardClick(Window *, int)
{
	_fast_forward = !_fast_forward;
	SndPlayFx(SND_CLICK);
}

/** Only a step that the view has made is seen and heard. */
void ToolbarZoomClick(Window *w, int button)
{
	Window *main_window = FindWindowById(WCL_MAIN_WINDOW, 0);
	const ZoomStep how = button == WTB_ZOOM_IN ? ZOOM_IN : ZOOM_OUT;
	if (main_window == nullptr || !DoZoomInOutWindow(how, main_window)) return;
	w->HandleButtonClick(button);
	SndPlayFx(SND_CLICK);
}

void ToolbarSwitchClick(Window *w, int button)
{
	// Goes from TB_NORMAL straight to TB_LOWER, since the upper half is what TB_NORMAL shows;
	// after that it alternates. The mode must change before ReInit, because the layout reads it.
	_toolbar_mode = _toolbar_mode == TB_LOWER ? TB_UPPER : TB_LOWER;
	w->ReInit();
	w->SetWidgetLoweredState(button, _toolbar_mode == TB_LOWER);
	SndPlayFx(SND_CLICK);
}

/** An entry that switches a bit of what the map shows. */
template <auto &OPTIONS, auto BIT>
constexpr ToolbarMenuEntry MapSwitch(StringID text)
{
	// Captures nothing, since the options and the bit are template arguments; only so can it
	// become the plain function pointer that an entry holds.
	const auto toggle = [] {
		ToggleBit(OPTIONS, BIT);
		MarkWholeScreenDirty();
	};
	return {.text = text, .choose = toggle, .is_on = [] { return HasBit(OPTIONS, BIT); }};
}

/** Where not all buttons fit, the league has none. */
bool IsLeagueAmongGraphs() { return _toolbar_mode != TB_NORMAL; }

} // namespace

// Made from the same list as ToolbarWidgets, so a widget's number is also its row here. The panels
// of the editor come after the buttons in that enum and have no row.
constexpr ToolbarButton _toolbar_buttons[] = {
#define BUTTON(name, picture_of_it, tip_of_it, ...) {.picture = picture_of_it, .tip = tip_of_it, __VA_ARGS__},
#include "gui/main/toolbar_buttons.inc"
#undef BUTTON
};

void SelectSignTool()
{
	// The cursor tells whether the tool is already taken; a second call then puts it away.
	if (_cursor.sprite == SPR_CURSOR_SIGN) {
		ResetObjectToPlace();
		return;
	}
	SetObjectToPlace(SPR_CURSOR_SIGN, 0, HLS_AREA, WCL_MAIN_TOOLBAR, 0);
	// ToolbarWindow::OnPlaceObject calls this with the tile, as the tool was taken for the main
	// toolbar's window.
	_place_proc = PlaceProc_Sign;
}
