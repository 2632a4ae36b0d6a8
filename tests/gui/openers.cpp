/** Whoever makes a window adds a row here, and the robot tries it. */
#include "gui/openers.h"

#include "catalogue/texts.h"
#include "gui/construction/terraform_gui.h"
#include "gui/main/about_gui.h"
#include "gui/main/land_info.h"
#include "gui/main/main_gui.h"
#include "gui/main/toolbar_gui.h"
#include "gui/main/toolbar_menus.h"
#include "gui/map/viewport_gui.h"
#include "settings/game_mode.h"
#include "viewport/tilehighlight.h"
#include "window/error.h"
#include "window/query.h"
#include "window/tooltip.h"
#include "window/window.h"

namespace {

void OpenEditorToolbar()
{
	HideVitalWindows();
	_game_mode = GM_EDITOR;
	AllocateToolbar();
}

constexpr Opener _openers[] = {
	{"ErrorMessage", [] { ShowErrorMessage(TXT_SCREENSHOT_FAILED, TXT_ERROR_SITE_UNSUITABLE, 0, 0, true); },
		WCL_ERRMSG},
	{"TextQuery",
		[] {
			ShowQueryString(
				TXT_COMMON_EMPTY, TXT_COMMON_FILTER_CAPTION, 20, 0, nullptr, CS_ALPHANUMERAL, QUERY_SHOW_DEFAULT);
		},
		WCL_QUERY_STRING},
	{"MainToolbar", [] {}, WCL_MAIN_TOOLBAR},
	{"MainToolbarLowerHalf", [] { ToolbarSwitchClick(FindWindowById(WCL_MAIN_TOOLBAR, 0)); }, WCL_MAIN_TOOLBAR},
	{"EditorToolbar", OpenEditorToolbar, WCL_MAIN_TOOLBAR},
	{"EditorToolbarLowerHalf",
		[] {
			OpenEditorToolbar();
			ToolbarSwitchClick(FindWindowById(WCL_MAIN_TOOLBAR, 0));
		},
		WCL_MAIN_TOOLBAR},
	{"StatusBar", [] {}, WCL_STATUS_BAR},
	{"ExtraView", [] { ShowExtraViewPortWindow(); }, WCL_EXTRA_VIEWPORT},
	{"IntroMenu", ShowSelectGameWindow, WCL_SELECT_GAME},
	{"About", ShowAboutWindow, WCL_OPTIONS_DIALOG},
	{"LandInfo",
		[] {
			PlaceLandBlockInfo();
			_place_proc(TileXY(32, 32));
			ResetObjectToPlace();
		},
		WCL_LAND_INFO},
	{"Landscaping", [] { ShowTerraformToolbar(); }, WCL_SCEN_LAND_GEN},
	{"Query", [] { ShowQuery(TXT_COMMON_QUERY_YES, TXT_COMMON_TIP_SORT_ORDER, nullptr, nullptr); }, WCL_CONFIRM_QUERY},
};

} // namespace

std::span<const Opener> GetOpeners() { return _openers; }
