/**
 * The toolbar of the game.
 */
#include "gui/main/toolbar_gui.h"

#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "gui/company/graph_gui.h"
#include "gui/company/subsidy_gui.h"
#include "gui/construction/airport_gui.h"
#include "gui/construction/dock_gui.h"
#include "gui/construction/rail_gui.h"
#include "gui/construction/road_gui.h"
#include "gui/construction/terraform_gui.h"
#include "gui/construction/tree_gui.h"
#include "gui/main/editor_toolbar_gui.h"
#include "gui/main/main_gui.h"
#include "gui/main/toolbar_layout.h"
#include "gui/main/toolbar_menus.h"
#include "gui/main/toolbar_widgets.h"
#include "gui/map/industry_gui.h"
#include "gui/map/smallmap_gui.h"
#include "gui/map/station_gui.h"
#include "gui/map/town_gui.h"
#include "gui/options/cheat_gui.h"
#include "gui/options/music_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "network/network_func.h"
#include "settings/game_mode.h"
#include "vehicle/vehicle_cmd.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

using namespace widgets;

namespace {

struct ToolbarButton {
	SpriteID sprite;
	ToolbarButtonProc *click;
	bool after_gap = false; ///< another group of buttons begins
};

/** By number. */
constexpr ToolbarButton _toolbar_buttons[TOOLBAR_WIDGETS] = {
	{SPR_ICON_PAUSE, ToolbarPauseClick},
	{SPR_ICON_FAST_FORWARD, ToolbarFastForwardClick},
	{SPR_ICON_SETTINGS, ToolbarOptionsClick},
	{SPR_ICON_SAVE, ToolbarSaveClick},

	{SPR_ICON_MAP, ToolbarMapClick, true},
	{SPR_ICON_TOWNS, ToolbarTownClick},
	{SPR_ICON_SUBSIDIES, ToolbarSubsidiesClick},
	{SPR_ICON_STATIONS, ToolbarStationsClick},

	{SPR_ICON_FINANCES, ToolbarFinancesClick, true},
	{SPR_ICON_COMPANIES, ToolbarCompaniesClick},
	{SPR_ICON_GRAPHS, ToolbarGraphsClick},
	{SPR_ICON_LEAGUE, ToolbarLeagueClick},
	{SPR_ICON_INDUSTRIES, ToolbarIndustryClick},

	{SPR_ICON_TRAINS, ToolbarTrainClick, true},
	{SPR_ICON_ROAD_VEHICLES, ToolbarRoadClick},
	{SPR_ICON_SHIPS, ToolbarShipClick},
	{SPR_ICON_AIRCRAFT, ToolbarAirClick},

	{SPR_ICON_ZOOM_IN, ToolbarZoomInClick, true},
	{SPR_ICON_ZOOM_OUT, ToolbarZoomOutClick},

	{SPR_ICON_BUILD_RAIL, ToolbarBuildRailClick, true},
	{SPR_ICON_BUILD_ROAD, ToolbarBuildRoadClick},
	{SPR_ICON_BUILD_WATER, ToolbarBuildWaterClick},
	{SPR_ICON_BUILD_AIRPORT, ToolbarBuildAirClick},
	{SPR_ICON_LANDSCAPING, ToolbarForestClick},

	{SPR_ICON_MUSIC, ToolbarMusicClick, true},
	{SPR_ICON_MESSAGES, ToolbarNewspaperClick},
	{SPR_QUERY, ToolbarHelpClick},
	{SPR_ICON_SWITCH_TOOLBAR, ToolbarSwitchClick},
};

std::unique_ptr<NWidgetBase> MakeMainToolbar(int *biggest_index)
{
	auto row = std::make_unique<NWidgetMainToolbarContainer>();
	for (int i = 0; i < TOOLBAR_WIDGETS; i++) {
		const ToolbarButton &button = _toolbar_buttons[i];
		if (button.after_gap) row->Add(std::make_unique<NWidgetSpacer>(0, 0));
		row->Add(std::make_unique<NWidgetLeaf>(i == WTB_SAVE ? WGT_IMAGE_TWIN_BTN : WGT_IMAGE_BTN, COLOUR_GREY, i,
			button.sprite, TXT_TOOLBAR_TIP_PAUSE + i));
	}
	*biggest_index = std::max(*biggest_index, TOOLBAR_WIDGETS - 1);
	return row;
}

constexpr Widgets _nested_toolbar_normal_widgets{Subtree{MakeMainToolbar}};

constexpr WindowDesc _toolb_normal_desc{
	.default_pos = WPOS_MANUAL,
	.default_width = 640,
	.default_height = 22,
	.cls = WCL_MAIN_TOOLBAR,
	.flags = WDFL_NO_FOCUS,
	.nwid_parts = _nested_toolbar_normal_widgets,
};

void BuildRail(int button)
{
	if (CanBuildVehicleInfrastructure(VEH_TRAIN)) ShowBuildRailToolbar(_last_built_railtype, button);
}

/** Those that the toolbar of the scenario editor doesn't know. */
constexpr ToolbarKey _keys[] = {
	{F(4), [](Window *) { ShowSmallMap(); }},
	{F(5), [](Window *) { ShowTownDirectory(); }},
	{F(6), [](Window *) { ShowSubsidiesList(); }},
	{F(7), [](Window *) { ShowCompanyStations(_local_company); }},
	{F(8), [](Window *) { ShowCompanyFinances(_local_company); }},
	{F(9), [](Window *) { ShowCompany(_local_company); }},
	{F(10), [](Window *) { ShowOperatingProfitGraph(); }},
	{F(11), [](Window *) { ShowCompanyLeagueTable(); }},
	{F(12), [](Window *) { ShowBuildIndustryWindow(); }},

	{WKC_SHIFT | F(1), [](Window *) { ShowVehicleListWindow(_local_company, VEH_TRAIN); }},
	{WKC_SHIFT | F(2), [](Window *) { ShowVehicleListWindow(_local_company, VEH_ROAD); }},
	{WKC_SHIFT | F(3), [](Window *) { ShowVehicleListWindow(_local_company, VEH_SHIP); }},
	{WKC_SHIFT | F(4), [](Window *) { ShowVehicleListWindow(_local_company, VEH_AIRCRAFT); }},
	{WKC_SHIFT | F(7), [](Window *) { BuildRail(-1); }},
	{WKC_SHIFT | F(8), [](Window *) { ShowBuildRoadToolbar(_last_built_roadtype); }},
	{WKC_SHIFT | F(9), [](Window *) { ShowBuildDocksToolbar(); }},
	{WKC_SHIFT | F(10),
		[](Window *) {
			if (CanBuildVehicleInfrastructure(VEH_AIRCRAFT)) ShowBuildAirToolbar();
		}},
	{WKC_SHIFT | F(11), [](Window *) { ShowBuildTreesToolbar(); }},
	{WKC_SHIFT | F(12), [](Window *) { ShowMusicWindow(); }},

	{'A', [](Window *) { BuildRail(RAIL_BUTTON_AUTORAIL); }},
	{'L', [](Window *) { ShowTerraformToolbar(); }},
	{WKC_CTRL | WKC_ALT | 'C',
		[](Window *) {
			if (!_networking) ShowCheatWindow();
		}},
};

struct MainToolbarWindow : Window {
	MainToolbarWindow()
	{
		this->InitNested(_toolb_normal_desc);
		this->flags &= ~WFL_WHITE_BORDER_MASK;
		this->SetWidgetDisabledState(WTB_PAUSE, _networking && !_network_server);
		this->SetWidgetDisabledState(WTB_FAST_FORWARD, _networking);
		this->SetWidgetLoweredState(WTB_SWITCH, _toolbar_mode == TB_LOWER);
	}

	void OnPaint() override
	{
		const bool spectator = _local_company == COMPANY_SPECTATOR;
		this->SetWidgetsDisabledState(spectator, WTB_ROAD, WTB_WATER, WTB_LANDSCAPING);
		this->SetWidgetDisabledState(WTB_RAIL, !CanBuildVehicleInfrastructure(VEH_TRAIN));
		this->SetWidgetDisabledState(WTB_AIR, !CanBuildVehicleInfrastructure(VEH_AIRCRAFT));

		this->SetWidgetsDisabledState(Company::GetNumItems() == 0, WTB_STATIONS, WTB_FINANCES, WTB_TRAINS,
			WTB_ROAD_VEHICLES, WTB_SHIPS, WTB_AIRCRAFT);
		this->DrawWidgets();
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		switch (keycode) {
			case 'D':
			case 'E':
			case 'Q':
			case 'W': ShowTerraformToolbarWithTool(key, keycode); return ES_HANDLED;
			default: break;
		}
		const bool handled =
			PressToolbarKey(this, _shared_toolbar_keys, keycode) || PressToolbarKey(this, _keys, keycode);
		return handled ? ES_HANDLED : ES_NOT_HANDLED;
	}

	void OnClick(Point, int widget, int) override
	{
		if (_game_mode != GM_MENU && widget >= 0 && !this->IsWidgetDisabled(widget))
			_toolbar_buttons[widget].click(this);
	}

	void OnDropdownSelect(int widget, int index) override { _menu_clicked_procs[widget](index); }

	void OnPlaceObject(Point, TileIndex tile) override { _place_proc(tile); }

	void OnTick() override { UpdateTimeButtons(this); }

	/** The buttons of menus and views rise. */
	void OnTimeout() override
	{
		for (int i = WTB_SETTINGS; i < WTB_SWITCH; i++) {
			if (!this->IsWidgetLowered(i)) continue;
			this->SetWidgetLoweredState(i, false);
			this->SetWidgetDirty(i);
		}
	}

	void OnInvalidateData(int) override
	{
		const Window *main_window = FindWindowById(WCL_MAIN_WINDOW, 0);
		if (main_window == nullptr || main_window->viewport == nullptr) return;
		HandleZoomMessage(this, main_window->viewport.get(), WTB_ZOOM_IN, WTB_ZOOM_OUT);
	}
};

} // namespace

void AllocateToolbar()
{
	_last_built_roadtype = ROADTYPE_ROAD;
	Window *w = _game_mode == GM_EDITOR ? OpenScenarioToolbar() : OpenWindow<MainToolbarWindow>();
	PositionMainToolbar(w);
	DoZoomInOutWindow(ZOOM_KEEP, w);
}
