/**
 * The toolbar of the game.
 */
#include "gui/main/toolbar_gui.h"

#include "command/acting.h"
#include "command/clicked.h"
#include "command/outside.h"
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
#include "gui/main/saveload_gui.h"
#include "gui/main/toolbar_layout.h"
#include "gui/main/toolbar_menus.h"
#include "gui/main/toolbar_window.h"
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

using namespace widgets;

namespace {

// Sets up the toolbar of a game that is played: its row of buttons, its keys and the rules by
// which buttons are disabled. The row is made from the shared `_toolbar_buttons`, where a button's
// position is also its widget number. MainToolbarWindow hands the keys to ToolbarWindow and works
// out most of the disabled states anew at each painting. AllocateToolbar is the way in, and opens
// the editor's toolbar instead when the editor is active.
std::unique_ptr<NWidgetBase> MakeMainToolbar(int *biggest_index)
{
	auto row = std::make_unique<NWidgetMainToolbarContainer>();
	for (int i = 0; i <= WTB_SWITCH; i++) {
		// The spacer isn't numbered, so gaps don't shift the numbers of the buttons.
		if (_toolbar_buttons[i].after_gap) row->Add(std::make_unique<NWidgetSpacer>(0, 0));
		const WidgetType type = i == WTB_SAVE ? WGT_IMAGE_TWIN_BTN : WGT_IMAGE_BTN;
		row->Add(std::make_unique<NWidgetLeaf>(type, COLOUR_GREY, i, 0, 0));
	}
	*biggest_index = std::max<int>(*biggest_index, WTB_SWITCH);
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

// Shared by two keys: one passes -1, for no button, the other the button for autorail. The check
// is the same that enables WTB_RAIL, since a key also works while that button is disabled.
void BuildRail(int button)
{
	if (CanBuildVehicleInfrastructure(VEH_TRAIN)) ShowBuildRailToolbar(_last_built_railtype, button);
}

// Functions that need arguments are wrapped in lambdas, so the local company and the type built
// last are read when the key is pressed and not when the table is made.
constexpr ToolbarKey _keys[] = {
	{F(3), [] { ShowSaveLoadDialog(DIALOG_SAVE_GAME); }},
	{F(4), ShowSmallMap},
	{F(5), ShowTownDirectory},
	{F(6), ShowSubsidiesList},
	{F(7), [] { ShowCompanyStations(_local_company); }},
	{F(8), [] { ShowCompanyFinances(_local_company); }},
	{F(9), [] { ShowCompany(_local_company); }},
	{F(10), ShowOperatingProfitGraph},
	{F(11), ShowCompanyLeagueTable},
	{F(12), ShowBuildIndustryWindow},

	{WKC_SHIFT | F(1), [] { ShowVehicleListWindow(_local_company, VEH_TRAIN); }},
	{WKC_SHIFT | F(2), [] { ShowVehicleListWindow(_local_company, VEH_ROAD); }},
	{WKC_SHIFT | F(3), [] { ShowVehicleListWindow(_local_company, VEH_SHIP); }},
	{WKC_SHIFT | F(4), [] { ShowVehicleListWindow(_local_company, VEH_AIRCRAFT); }},
	{WKC_SHIFT | F(7), [] { BuildRail(-1); }},
	{WKC_SHIFT | F(8), [] { ShowBuildRoadToolbar(_last_built_roadtype); }},
	{WKC_SHIFT | F(9), ShowBuildDocksToolbar},
	{WKC_SHIFT | F(10),
		[] {
			if (CanBuildVehicleInfrastructure(VEH_AIRCRAFT)) ShowBuildAirToolbar();
		}},
	{WKC_SHIFT | F(11), ShowBuildTreesToolbar},
	{WKC_SHIFT | F(12), ShowMusicWindow},

	{'A', [] { BuildRail(RAIL_BUTTON_AUTORAIL); }},
	{'L', [] { ShowTerraformToolbar(); }},
	{WKC_CTRL | WKC_ALT | 'C',
		[] {
			if (!_networking) ShowCheatWindow();
		}},
};

struct MainToolbarWindow : ToolbarWindow {
	MainToolbarWindow() : ToolbarWindow(_keys, ShowTerraformToolbarWithTool)
	{
		this->Init(_toolb_normal_desc);
		// These two depend on the kind of game and are set once; the states in OnPaint can change
		// while the game runs.
		this->SetWidgetDisabledState(WTB_PAUSE, FollowsServer());
		this->SetWidgetDisabledState(WTB_FAST_FORWARD, _networking);
	}

	void OnPaint() override
	{
		const bool spectator = _local_company == COMPANY_SPECTATOR;
		this->SetWidgetsDisabledState(spectator, WTB_ROAD, WTB_WATER, WTB_LANDSCAPING);
		this->SetWidgetDisabledState(WTB_RAIL, !CanBuildVehicleInfrastructure(VEH_TRAIN));
		this->SetWidgetDisabledState(WTB_AIR, !CanBuildVehicleInfrastructure(VEH_AIRCRAFT));

		// These buttons open menus with one row for each company, which would be empty without
		// any. A spectator can still use them.
		this->SetWidgetsDisabledState(Company::GetNumItems() == 0, WTB_STATIONS, WTB_FINANCES, WTB_TRAINS,
			WTB_ROAD_VEHICLES, WTB_SHIPS, WTB_AIRCRAFT);
		this->DrawWidgets();
	}
};

} // namespace

void AllocateToolbar()
{
	// Trams may have been built last in the game before, and this one may not have them.
	_last_built_roadtype = ROADTYPE_ROAD;
	Window *w = _game_mode == GM_EDITOR ? OpenScenarioToolbar() : OpenWindow<MainToolbarWindow>();
	PositionMainToolbar(w);
	DoZoomInOutWindow(ZOOM_KEEP, w);
}
