/** The menus of the toolbars, each with what its entries do. */
#include "gui/main/toolbar_menus.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "gui/company/graph_gui.h"
#include "gui/company/subsidy_gui.h"
#include "gui/console/console_func.h"
#include "gui/construction/airport_gui.h"
#include "gui/construction/dock_gui.h"
#include "gui/construction/rail_gui.h"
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
#include "gui/map/station_gui.h"
#include "gui/map/town_gui.h"
#include "gui/map/transparency_gui.h"
#include "gui/map/viewport_gui.h"
#include "gui/network/network_gui.h"
#include "gui/news/news_func.h"
#include "gui/options/ai_gui.h"
#include "gui/options/music_gui.h"
#include "gui/options/newgrf_gui.h"
#include "gui/options/settings_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "network/network_func.h"
#include "rail/rail.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"
#include "settings/settings_type.h"
#include "sound/sound_func.h"
#include "text/language.h"
#include "vehicle/vehicle.h"
#include "video/frame.h"
#include "viewport/transparency.h"
#include "window/dropdown.h"
#include "window/window.h"

RailType _last_built_railtype = RAILTYPE_RAIL;
RoadType _last_built_roadtype = ROADTYPE_ROAD;

namespace {

constexpr int MENU_WIDTH = 140;
constexpr int COMPANY_MENU_WIDTH = 240;

void PopupMenu(Window *w, int widget, DropDownList list, int selected = 0, int width = MENU_WIDTH)
{
	ShowDropDownList(w, std::move(list), selected, widget, width, true, true);
	SndPlayFx(SND_CLICK);
}

/** What an entry of a simple menu does; null for blank lines. */
using MenuEntry = void();

void RunEntry(std::span<MenuEntry *const> entries, int index)
{
	if (index >= 0 && index < static_cast<int>(entries.size()) && entries[index] != nullptr) entries[index]();
}

/* Settings. */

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

void MenuClickSettings(int index)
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

/* Companies. */

/** A company, in grey when the menu has nothing to show of it. */
struct DropDownListCompanyItem : DropDownListItem {
	DropDownListCompanyItem(CompanyID company, bool shaded)
		: DropDownListItem(company), icon_width(GetSpriteSize(SPR_COMPANY_ICON).width), shaded(shaded)
	{
	}

	int icon_width;
	bool shaded;

	bool Selectable() const override { return true; }

	int Width() const override
	{
		this->SetParameters();
		return GetStringBoundingBox(TXT_COMPANY_NAME_AND_NUMBER).width + this->icon_width + 3;
	}

	void Draw(int left, int right, int top, int, bool sel, Colours) const override
	{
		constexpr int ICON_HEIGHT = 10;
		const CompanyID company = static_cast<CompanyID>(this->value);
		if (!Company::IsValidID(company)) return;

		const bool rtl = IsRightToLeft();
		DrawCompanyIcon(company, rtl ? right - this->icon_width - 2 : left + 2,
			top + 1 + (GetCharacterHeight(FS_NORMAL) - ICON_HEIGHT) / 2);

		const int beside_icon = this->icon_width + 5;
		this->SetParameters();
		DrawString(left + (rtl ? 2 : beside_icon), right - (rtl ? beside_icon : 2), top, TXT_COMPANY_NAME_AND_NUMBER,
			this->shaded ? TC_GREY
			: sel        ? TC_WHITE
						 : TC_BLACK);
	}

private:
	void SetParameters() const
	{
		SetDParam(0, this->value);
		SetDParam(1, this->value);
	}
};

/* Entries above the companies, in network games. */
constexpr int CTMN_CLIENT_LIST = -1;
constexpr int CTMN_NEW_COMPANY = -2;
constexpr int CTMN_SPECTATE = -3;
constexpr int NO_COMPANY_SELECTED = -1;

/** A menu of all companies; those in `grey` have nothing to show. */
void PopupMainCompanyToolbMenu(Window *w, int widget, CompanyMask grey = 0)
{
	DropDownList list;
	const auto add = [&list](StringID string, int value, bool disabled) {
		list.push_back(std::make_unique<DropDownListStringItem>(string, value, disabled));
	};

	const bool spectator = _local_company == COMPANY_SPECTATOR;
	if (widget == WTB_COMPANIES && _networking) {
		add(TXT_MENU_COMPANY_PLAYERS, CTMN_CLIENT_LIST, false);
		if (spectator) {
			add(TXT_MENU_COMPANY_NEW, CTMN_NEW_COMPANY, NetworkMaxCompaniesReached());
		} else {
			add(TXT_MENU_COMPANY_SPECTATE, CTMN_SPECTATE, NetworkMaxSpectatorsReached());
		}
	}
	for (const Company *c : Company::Iterate()) {
		list.push_back(std::make_unique<DropDownListCompanyItem>(c->index, HasBit(grey, c->index)));
	}
	PopupMenu(w, widget, std::move(list), spectator ? NO_COMPANY_SELECTED : _local_company, COMPANY_MENU_WIDTH);
}

void FoundCompanyOfOwn()
{
	if (_network_server) {
		DoCommandP(0, CompanyControl{CCM_FOUND_FOR_CLIENT, _network_own_client_id}.Pack(), CMD_COMPANY_CTRL);
	} else {
		NetworkSend_Command(
			0, CompanyControl{CCM_FOUND_FOR_CLIENT}.Pack(), CMD_COMPANY_CTRL, nullptr, nullptr, _local_company);
	}
}

void BecomeSpectator()
{
	if (_network_server) {
		NetworkServerDoMove(CLIENT_ID_SERVER, COMPANY_SPECTATOR);
		MarkWholeScreenDirty();
	} else {
		NetworkClientRequestMove(COMPANY_SPECTATOR, "");
	}
}

void MenuClickCompany(int index)
{
	switch (index) {
		case CTMN_CLIENT_LIST: ShowClientList(); break;
		case CTMN_NEW_COMPANY: FoundCompanyOfOwn(); break;
		case CTMN_SPECTATE: BecomeSpectator(); break;
		default: ShowCompany(static_cast<CompanyID>(index)); break;
	}
}

void MenuClickStations(int index) { ShowCompanyStations(static_cast<CompanyID>(index)); }
void MenuClickFinances(int index) { ShowCompanyFinances(static_cast<CompanyID>(index)); }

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

/* Vehicles. */

void ToolbarVehicleClick(Window *w, VehicleType type)
{
	CompanyMask without = static_cast<CompanyMask>(~0u);
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->type == type && v->IsPrimaryVehicle()) ClrBit(without, v->owner);
	}
	PopupMainCompanyToolbMenu(w, WTB_TRAINS + type, without);
}

template <VehicleType TYPE>
void MenuClickVehicles(int index)
{
	ShowVehicleListWindow(static_cast<CompanyID>(index), TYPE);
}

/* Construction. */

void MenuClickBuildRail(int index)
{
	_last_built_railtype = static_cast<RailType>(index);
	ShowBuildRailToolbar(_last_built_railtype);
}

void MenuClickBuildRoad(int index)
{
	_last_built_roadtype = static_cast<RoadType>(index);
	ShowBuildRoadToolbar(_last_built_roadtype);
}

void MenuClickBuildWater(int) { ShowBuildDocksToolbar(); }
void MenuClickBuildAir(int) { ShowBuildAirToolbar(); }

void MenuClickForest(int index)
{
	static constexpr MenuEntry *entries[] = {[] { ShowTerraformToolbar(); }, ShowBuildTreesToolbar, SelectSignTool};
	RunEntry(entries, index);
}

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

void ToolbarOptionsClick(Window *w)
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
	PopupMenu(w, WTB_SETTINGS, std::move(list));
}

void ToolbarSaveClick(Window *w) { PopupMainToolbMenu(w, WTB_SAVE, TXT_MENU_GAME_SAVE, 4); }
void ToolbarMapClick(Window *w) { PopupMainToolbMenu(w, WTB_MAP, TXT_MENU_MAP_SMALLMAP, 3); }

void ToolbarTownClick(Window *w)
{
	PopupMainToolbMenu(w, WTB_TOWNS, TXT_MENU_TOWN_DIRECTORY, _settings_game.economy.found_town == 0 ? 1 : 2);
}

void ToolbarSubsidiesClick(Window *w) { PopupMainToolbMenu(w, WTB_SUBSIDIES, TXT_MENU_SUBSIDIES, 1); }

void ToolbarStationsClick(Window *w) { PopupMainCompanyToolbMenu(w, WTB_STATIONS); }
void ToolbarFinancesClick(Window *w) { PopupMainCompanyToolbMenu(w, WTB_FINANCES); }
void ToolbarCompaniesClick(Window *w) { PopupMainCompanyToolbMenu(w, WTB_COMPANIES); }

void ToolbarGraphsClick(Window *w)
{
	PopupMainToolbMenu(w, WTB_GRAPHS, TXT_MENU_GRAPH_PROFIT, _toolbar_mode == TB_NORMAL ? GRAPHS : GRAPHS + 2);
}

void ToolbarLeagueClick(Window *w) { PopupMainToolbMenu(w, WTB_LEAGUE, TXT_MENU_LEAGUE_TABLE, 2); }

void ToolbarIndustryClick(Window *w)
{
	PopupMainToolbMenu(w, WTB_INDUSTRIES, TXT_MENU_INDUSTRY_DIRECTORY, _local_company == COMPANY_SPECTATOR ? 1 : 2);
}

void ToolbarTrainClick(Window *w) { ToolbarVehicleClick(w, VEH_TRAIN); }
void ToolbarRoadClick(Window *w) { ToolbarVehicleClick(w, VEH_ROAD); }
void ToolbarShipClick(Window *w) { ToolbarVehicleClick(w, VEH_SHIP); }
void ToolbarAirClick(Window *w) { ToolbarVehicleClick(w, VEH_AIRCRAFT); }

void ToolbarZoomInClick(Window *w)
{
	ToolbarZoomClick(w, ZOOM_IN, _game_mode == GM_EDITOR ? +WSC_ZOOM_IN : +WTB_ZOOM_IN);
}
void ToolbarZoomOutClick(Window *w)
{
	ToolbarZoomClick(w, ZOOM_OUT, _game_mode == GM_EDITOR ? +WSC_ZOOM_OUT : +WTB_ZOOM_OUT);
}

void ToolbarBuildRailClick(Window *w)
{
	const Company *c = Company::GetIfValid(_local_company);
	if (c == nullptr) return;

	DropDownList list;
	for (RailType rt = RAILTYPE_RAIL; rt < RAILTYPE_END; ++rt) {
		const RailtypeInfo *info = GetRailTypeInfo(rt);
		if (info->label == 0) continue;

		const bool unavailable = !HasBit(c->rail_types, rt);
		const StringID name = info->texts[RTT_MENU];
		if (info->speed_limit == 0) {
			list.push_back(std::make_unique<DropDownListStringItem>(name, rt, unavailable));
			continue;
		}
		auto item = std::make_unique<DropDownListParamStringItem>(TXT_RAIL_TYPE_WITH_SPEED, rt, unavailable);
		item->SetParam(0, name);
		item->SetParam(1, info->speed_limit);
		list.push_back(std::move(item));
	}
	PopupMenu(w, WTB_RAIL, std::move(list), _last_built_railtype);
}

void ToolbarBuildRoadClick(Window *w)
{
	const Company *c = Company::GetIfValid(_local_company);
	if (c == nullptr) return;

	DropDownList list;
	list.push_back(std::make_unique<DropDownListStringItem>(TXT_MENU_BUILD_ROAD, ROADTYPE_ROAD));
	list.push_back(std::make_unique<DropDownListStringItem>(
		TXT_MENU_BUILD_TRAM, ROADTYPE_TRAM, !HasBit(c->road_types, ROADTYPE_TRAM)));
	PopupMenu(w, WTB_ROAD, std::move(list), _last_built_roadtype);
}

void ToolbarBuildWaterClick(Window *w) { PopupMainToolbMenu(w, WTB_WATER, TXT_MENU_BUILD_WATERWAYS, 1); }
void ToolbarBuildAirClick(Window *w) { PopupMainToolbMenu(w, WTB_AIR, TXT_MENU_BUILD_AIRPORT, 1); }
void ToolbarForestClick(Window *w) { PopupMainToolbMenu(w, WTB_LANDSCAPING, TXT_MENU_LAND_TOOLBAR, 3); }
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
	MenuClickVehicles<VEH_TRAIN>,
	MenuClickVehicles<VEH_ROAD>,
	MenuClickVehicles<VEH_SHIP>,
	MenuClickVehicles<VEH_AIRCRAFT>,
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
