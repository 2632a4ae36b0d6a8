/**
 * The buttons and keys of the toolbars, and the menus whose entries only open something.
 */
#include "gui/main/toolbar_menus.h"

#include <algorithm>

#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "command/pause.h"
#include "gfx/cursor.h"
#include "gfx/screenshot.h"
#include "gui/company/graph_gui.h"
#include "gui/company/subsidy_gui.h"
#include "gui/console/console_func.h"
#include "gui/main/about_gui.h"
#include "gui/main/land_info.h"
#include "gui/main/main_gui.h"
#include "gui/main/saveload_gui.h"
#include "gui/main/toolbar_gui.h"
#include "gui/main/toolbar_layout.h"
#include "gui/main/toolbar_menu_parts.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/map/industry_gui.h"
#include "gui/map/sign_tool.h"
#include "gui/map/signs_gui.h"
#include "gui/map/smallmap_gui.h"
#include "gui/map/town_gui.h"
#include "gui/map/viewport_gui.h"
#include "gui/news/news_func.h"
#include "gui/options/ai_gui.h"
#include "gui/options/music_gui.h"
#include "gui/options/settings_gui.h"
#include "network/network_func.h"
#include "settings/game_mode.h"
#include "settings/settings_type.h"
#include "sound/sound_func.h"
#include "video/frame.h"
#include "window/window.h"

namespace {

/* Saving and leaving. */

void MenuClickSaveLoad(int index)
{
	static constexpr MenuEntry *game[] = {
		[] { ShowSaveLoadDialog(DIALOG_SAVE_GAME); },
		[] { ShowSaveLoadDialog(DIALOG_LOAD_GAME); },
		AskExitToGameMenu,
		HandleExitGameRequest,
	};
	static constexpr MenuEntry *editor[] = {
		[] { ShowSaveLoadDialog(DIALOG_SAVE_SCENARIO); },
		[] { ShowSaveLoadDialog(DIALOG_LOAD_SCENARIO); },
		[] { ShowSaveLoadDialog(DIALOG_LOAD_HEIGHTMAP); },
		AskExitToGameMenu,
		nullptr,
		HandleExitGameRequest,
	};
	if (_game_mode == GM_EDITOR) {
		RunEntry(editor, index);
	} else {
		RunEntry(game, index);
	}
}

/* The map, and what is on it. */

void MenuClickMap(int index)
{
	static constexpr MenuEntry *entries[] = {
		ShowSmallMap,
		[] { ShowExtraViewPortWindow(); },
		ShowSignList,
		[] {
			if (_game_mode == GM_EDITOR) ShowTownDirectory();
		},
	};
	RunEntry(entries, index);
}

void MenuClickTown(int index)
{
	static constexpr MenuEntry *entries[] = {
		ShowTownDirectory,
		[] {
			if (_settings_game.economy.found_town != 0) ShowFoundTownWindow();
		},
	};
	RunEntry(entries, index);
}

void MenuClickSubsidies(int) { ShowSubsidiesList(); }

void MenuClickIndustry(int index)
{
	static constexpr MenuEntry *entries[] = {ShowIndustryDirectory, ShowBuildIndustryWindow};
	RunEntry(entries, index);
}

/* Graphs. */

constexpr int GRAPHS = 6; ///< entries of the graphs menu; the league's follow where that has no button

void MenuClickGraphs(int index)
{
	static constexpr MenuEntry *entries[] = {
		ShowOperatingProfitGraph,
		ShowIncomeGraph,
		ShowDeliveredCargoGraph,
		ShowPerformanceHistoryGraph,
		ShowCompanyValueGraph,
		ShowCargoPaymentRates,
		ShowCompanyLeagueTable,
		ShowPerformanceRatingDetail,
	};
	RunEntry(entries, index);
}

void MenuClickLeague(int index) { MenuClickGraphs(GRAPHS + index); }

/* The rest. */

void MenuClickShowMusicWindow(int) { ShowMusicWindow(); }

void MenuClickNewspaper(int index)
{
	static constexpr MenuEntry *entries[] = {ShowLastNewsMessage, ShowMessageOptions, ShowMessageHistory};
	RunEntry(entries, index);
}

void MenuClickHelp(int index)
{
	static constexpr MenuEntry *entries[] = {
		PlaceLandBlockInfo,
		nullptr,
		IConsoleSwitch,
		[] { ShowAIDebugWindow(); },
		[] { MakeScreenshot(SCREENSHOT_SCREEN); },
		[] { MakeScreenshot(SCREENSHOT_WORLD); },
		ShowAboutWindow,
	};
	RunEntry(entries, index);
}

/** Only a step that the view has made is seen and heard. */
void ToolbarZoomClick(Window *w, ZoomStep how, int button)
{
	Window *main_window = FindWindowById(WCL_MAIN_WINDOW, 0);
	if (main_window == nullptr || !DoZoomInOutWindow(how, main_window)) return;
	w->HandleButtonClick(button);
	SndPlayFx(SND_CLICK);
}

constexpr ToolbarKey _keys[] = {
	{F(1), ToolbarPauseClick},
	{WKC_PAUSE, ToolbarPauseClick},
	{F(2), [](Window *) { ShowGameOptions(); }},
	{F(3), [](Window *) { MenuClickSaveLoad(0); }},
	{'M', [](Window *) { ShowSmallMap(); }},
	{'V', [](Window *) { ShowExtraViewPortWindow(); }},

	{WKC_SHIFT | F(5), ToolbarZoomInClick},
	{WKC_NUM_PLUS, ToolbarZoomInClick},
	{WKC_EQUALS, ToolbarZoomInClick},
	{WKC_SHIFT | WKC_EQUALS, ToolbarZoomInClick},
	{WKC_SHIFT | F(6), ToolbarZoomOutClick},
	{WKC_NUM_MINUS, ToolbarZoomOutClick},
	{WKC_MINUS, ToolbarZoomOutClick},
	{WKC_SHIFT | WKC_MINUS, ToolbarZoomOutClick},

	{WKC_CTRL | 'S', [](Window *) { MakeScreenshot(SCREENSHOT_SCREEN); }},
	{WKC_CTRL | 'G', [](Window *) { MakeScreenshot(SCREENSHOT_WORLD); }},
};

} // namespace

void PopupMenu(Window *w, int widget, DropDownList list, int selected, int width)
{
	ShowDropDownList(w, std::move(list), selected, widget, width, true, true);
	SndPlayFx(SND_CLICK);
}

void RunEntry(std::span<MenuEntry *const> entries, int index)
{
	if (index >= 0 && index < static_cast<int>(entries.size()) && entries[index] != nullptr) entries[index]();
}

constinit const std::span<const ToolbarKey> _shared_toolbar_keys = _keys;

bool PressToolbarKey(Window *w, std::span<const ToolbarKey> keys, uint16_t keycode)
{
	const auto found =
		std::find_if(keys.begin(), keys.end(), [keycode](const ToolbarKey &key) { return key.keycode == keycode; });
	if (found == keys.end()) return false;
	found->press(w);
	return true;
}

void PopupMainToolbMenu(Window *w, int widget, StringID base, int count)
{
	DropDownList list;
	for (int i = 0; i < count; i++) list.push_back(std::make_unique<DropDownListStringItem>(base + i, i));
	PopupMenu(w, widget, std::move(list));
}

void UpdateTimeButtons(Window *w)
{
	const auto show = [w](int widget, bool on) {
		if (w->IsWidgetLowered(widget) == on) return;
		w->SetWidgetLoweredState(widget, on);
		w->SetWidgetDirty(widget);
	};
	show(WTB_PAUSE, _pause_mode != PM_UNPAUSED);
	show(WTB_FAST_FORWARD, _fast_forward);
}

void SelectSignTool()
{
	if (_cursor.sprite == SPR_CURSOR_SIGN) {
		ResetObjectToPlace();
		return;
	}
	SetObjectToPlace(SPR_CURSOR_SIGN, 0, HLS_AREA, WCL_MAIN_TOOLBAR, 0);
	_place_proc = PlaceProc_Sign;
}

/* Buttons. */

void ToolbarPauseClick(Window *)
{
	if (_networking && !_network_server) return;
	const PauseChange change{PM_PAUSED_NORMAL, _pause_mode == PM_UNPAUSED};
	if (DoCommandP(0, change.Pack(), CMD_PAUSE).Succeeded()) SndPlayFx(SND_CLICK);
}

void ToolbarFastForwardClick(Window *)
{
	_fast_forward = !_fast_forward;
	SndPlayFx(SND_CLICK);
}

void ToolbarSaveClick(Window *w) { PopupMainToolbMenu(w, WTB_SAVE, TXT_MENU_GAME_SAVE, 4); }
void ToolbarMapClick(Window *w) { PopupMainToolbMenu(w, WTB_MAP, TXT_MENU_MAP_SMALLMAP, 3); }

void ToolbarTownClick(Window *w)
{
	PopupMainToolbMenu(w, WTB_TOWNS, TXT_MENU_TOWN_DIRECTORY, _settings_game.economy.found_town == 0 ? 1 : 2);
}

void ToolbarSubsidiesClick(Window *w) { PopupMainToolbMenu(w, WTB_SUBSIDIES, TXT_MENU_SUBSIDIES, 1); }

void ToolbarGraphsClick(Window *w)
{
	PopupMainToolbMenu(w, WTB_GRAPHS, TXT_MENU_GRAPH_PROFIT, _toolbar_mode == TB_NORMAL ? GRAPHS : GRAPHS + 2);
}

void ToolbarLeagueClick(Window *w) { PopupMainToolbMenu(w, WTB_LEAGUE, TXT_MENU_LEAGUE_TABLE, 2); }

void ToolbarIndustryClick(Window *w)
{
	PopupMainToolbMenu(w, WTB_INDUSTRIES, TXT_MENU_INDUSTRY_DIRECTORY, _local_company == COMPANY_SPECTATOR ? 1 : 2);
}

void ToolbarZoomInClick(Window *w)
{
	ToolbarZoomClick(w, ZOOM_IN, _game_mode == GM_EDITOR ? +WSC_ZOOM_IN : +WTB_ZOOM_IN);
}
void ToolbarZoomOutClick(Window *w)
{
	ToolbarZoomClick(w, ZOOM_OUT, _game_mode == GM_EDITOR ? +WSC_ZOOM_OUT : +WTB_ZOOM_OUT);
}

void ToolbarMusicClick(Window *w) { PopupMainToolbMenu(w, WTB_MUSIC, TXT_MENU_MUSIC, 1); }
void ToolbarNewspaperClick(Window *w) { PopupMainToolbMenu(w, WTB_MESSAGES, TXT_MENU_NEWS_LAST, 3); }
void ToolbarHelpClick(Window *w) { PopupMainToolbMenu(w, WTB_HELP, TXT_MENU_HELP_LAND_INFO, 7); }

void ToolbarSwitchClick(Window *w)
{
	_toolbar_mode = _toolbar_mode == TB_LOWER ? TB_UPPER : TB_LOWER;
	w->ReInit();
	w->SetWidgetLoweredState(WTB_SWITCH, _toolbar_mode == TB_LOWER);
	SndPlayFx(SND_CLICK);
}

MenuClickedProc *const _menu_clicked_procs[TOOLBAR_WIDGETS] = {
	nullptr,
	nullptr,
	MenuClickSettings,
	MenuClickSaveLoad,
	MenuClickMap,
	MenuClickTown,
	MenuClickSubsidies,
	MenuClickStations,
	MenuClickFinances,
	MenuClickCompany,
	MenuClickGraphs,
	MenuClickLeague,
	MenuClickIndustry,
	MenuClickTrains,
	MenuClickRoadVehicles,
	MenuClickShips,
	MenuClickAircraft,
	nullptr,
	nullptr,
	MenuClickBuildRail,
	MenuClickBuildRoad,
	MenuClickBuildWater,
	MenuClickBuildAir,
	MenuClickForest,
	MenuClickShowMusicWindow,
	MenuClickNewspaper,
	MenuClickHelp,
	nullptr,
};
