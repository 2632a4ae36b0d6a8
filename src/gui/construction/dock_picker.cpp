/** The tool that builds docks, and the window that tells what they would deal with. */
#include "catalogue/texts/dock.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/setting.h"
#include "catalogue/texts/station.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/station_picker.h"
#include "gui/construction/water_tools.h"
#include "station/port_cmd.h"
#include "station/station_func.h"

using namespace widgets;

namespace {

// Builds docks, which reach from a coast tile to the water before it, and opens a window that
// shows what they would deal with. GetWaterEndOfDock finds the second tile from the slope of the
// first; the toolbar marks the place with it, and PlaceDocks_Dock hands the same area to the
// choice of station. Nothing set in the window enters the command.
enum DockPickerWidgets { W_PANEL, W_COVERAGE_OFF, W_COVERAGE_ON };

constexpr Widgets _nested_build_dock_station_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_DOCK_PICKER_CAPTION}},
	Panel{
		W_PANEL,
		Spacer{MinSize{0, 3}},
		Label{TXT_STATION_COVERAGE_HEADING, MinSize{148, 14}, Fill{1, 0}},
		Row{
			Spacing{14, 0, 14},
			TextButton{W_COVERAGE_OFF, COLOUR_GREY, TXT_SETTING_OFF, TXT_STATION_COVERAGE_TIP_OFF, MinSize{40, 12},
				Fill{1, 0}},
			TextButton{
				W_COVERAGE_ON, COLOUR_GREY, TXT_SETTING_ON, TXT_STATION_COVERAGE_TIP_ON, MinSize{40, 12}, Fill{1, 0}},
		},
		Spacer{MinSize{0, 20}, Resize{0, 1}},
	},
};

constexpr WindowDesc _build_dock_station_desc{
	.cls = WCL_BUILD_STATION,
	.parent_cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_dock_station_widgets,
};

struct BuildDocksStationWindow : StationPickerWindow {
	explicit BuildDocksStationWindow(Window *toolbar) : StationPickerWindow(toolbar)
	{
		this->InitNested(_build_dock_station_desc, TRANSPORT_WATER);
		this->InitCoverageButtons(W_COVERAGE_OFF);
	}

	void OnPaint() override
	{
		// One radius serves both the mark on the map and the text in the window, so the two tell
		// of the same area.
		const auto radius = static_cast<int>(GetCatchmentRadius(FACILITY_DOCK));
		MarkStation(1, 1, radius);
		this->DrawWidgets();
		this->DrawCoverage(W_PANEL, this->GetBottomOf(W_COVERAGE_ON) + LINE_GAP, SCT_ALL, radius);
	}

	void OnClick(Point, int widget, int) override { this->ClickCoverage(widget); }
};

} // namespace

TileIndex GetWaterEndOfDock(TileIndex coast)
{
	// The water lies opposite the side that rises: a coast that rises to the north-west has it in
	// the south-east. Flat tiles and those with a single raised corner have no such side.
	const DiagDirection up = GetInclinedSlopeDirection(GetTileSlope(coast));
	if (up == INVALID_DIAGDIR) return coast;
	const TileIndex water = TileAddWrap(coast, _tileoffs_by_diagdir[ReverseDiagDir(up)]);
	// Beyond the edge of the map there is no tile; the coast then stands for both ends, and
	// callers get an area of one tile.
	return water == INVALID_TILE ? coast : water;
}

void PlaceDocks_Dock(TileIndex tile)
{
	// Ctrl is read at the click and kept in the command, so letting go of it while choosing a
	// station changes nothing.
	const DockToBuild dock{.join = {.adjacent = _ctrl_pressed}};
	ShowSelectStationIfNeeded(
		ForAnyStation(tile, dock, CMD_BUILD_DOCK | CMD_MSG(TXT_ERROR_CANT_BUILD_DOCK), CcBuildDocks),
		TileArea(tile, GetWaterEndOfDock(tile)));
}

void ShowDockPicker(ConstructionToolbar *toolbar) { OpenWindow<BuildDocksStationWindow>(toolbar); }
