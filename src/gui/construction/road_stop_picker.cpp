/**
 * The tools that build stops for buses and lorries, and the window that chooses how they lie.
 *
 * Road vehicles turn round in a bay or drive through; trams can only drive through.
 */
#include "catalogue/texts/setting.h"
#include "catalogue/texts/station.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/road_tools.h"
#include "gui/construction/station_picker.h"
#include "road/road_map.h"
#include "station/roadstop_cmd.h"
#include "station/station_func.h"
#include "window/draw.h"

using namespace widgets;

// One window and one click handler serve both kinds of stops. The window keeps its choice in this
// number, which outlives it; a click on the map turns the number, or the one that suits an
// existing road, into a direction and a drive-through flag. The command then goes through
// ShowSelectStationIfNeeded, which may first ask which station the stop joins, and ends in
// CcRoadDepot, which links the stop to the road outside. Removal needs no direction and is sent at
// once.
int _road_station_picker_orientation = DIAGDIR_NW;

namespace {

/** The first six are numbered as `_road_station_picker_orientation`. */
enum RoadStopPickerWidgets {
	W_BAY_NE,
	W_BAY_SE,
	W_BAY_SW,
	W_BAY_NW,
	W_THROUGH_X,
	W_THROUGH_Y,
	W_ORIENTATION_END,
	W_CAPTION = W_ORIENTATION_END,
	W_PANEL,
	W_COVERAGE_OFF,
	W_COVERAGE_ON,
};

constexpr MinSize STOP{66, 50};
constexpr Fill FIXED{0, 0};

constexpr Widgets _nested_rv_station_picker_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{W_CAPTION}},
	Panel{
		W_PANEL,
		Spacer{MinSize{0, 3}},
		Row{
			Spacer{Fill{1, 0}},
			Panel{W_BAY_NW, COLOUR_GREY, STOP, FIXED},
			Spacer{MinSize{2, 0}},
			Panel{W_BAY_NE, COLOUR_GREY, STOP, FIXED},
			Spacer{MinSize{2, 0}},
			Panel{W_THROUGH_X, COLOUR_GREY, STOP, FIXED},
			Spacer{Fill{1, 0}},
		},
		Spacer{MinSize{0, 2}},
		Row{
			Spacer{Fill{1, 0}},
			Panel{W_BAY_SW, COLOUR_GREY, STOP, FIXED},
			Spacer{MinSize{2, 0}},
			Panel{W_BAY_SE, COLOUR_GREY, STOP, FIXED},
			Spacer{MinSize{2, 0}},
			Panel{W_THROUGH_Y, COLOUR_GREY, STOP, FIXED},
			Spacer{Fill{1, 0}},
		},
		Spacer{MinSize{0, 1}},
		Row{Spacer{MinSize{2, 0}}, Label{TXT_STATION_COVERAGE_HEADING, MinSize{140, 14}}, Spacer{Fill{1, 0}}},
		Row{
			Spacer{MinSize{2, 0}, Fill{1, 0}},
			TextButton{W_COVERAGE_OFF, COLOUR_GREY, TXT_SETTING_OFF, TXT_STATION_COVERAGE_TIP_OFF, MinSize{60, 12}},
			TextButton{W_COVERAGE_ON, COLOUR_GREY, TXT_SETTING_ON, TXT_STATION_COVERAGE_TIP_ON, MinSize{60, 12}},
			Spacer{MinSize{2, 0}, Fill{1, 0}},
		},
		Spacer{MinSize{0, 10}, Resize{0, 1}},
	},
};

// Only the window class depends on the type of stop; the layout is shared, and the constructor
// fills in the caption and tips.
constexpr WindowDesc GetDesc(RoadStopType type)
{
	return {
		.cls = type == ROADSTOP_BUS ? WCL_BUS_STATION : WCL_TRUCK_STATION,
		.parent_cls = WCL_BUILD_TOOLBAR,
		.flags = WDFL_CONSTRUCTION,
		.nwid_parts = _nested_rv_station_picker_widgets,
	};
}

struct BuildRoadStationWindow : StationPickerWindow {
	BuildRoadStationWindow(Window *toolbar, RoadStopType type) : StationPickerWindow(toolbar), type(type)
	{
		const RoadTypeGuiInfo &info = GetRoadTypeGuiInfo();
		const bool is_tram = _cur_roadtype == ROADTYPE_TRAM;
		// A bay chosen for roads can't be kept for trams: 3, the bay to the north-west, becomes 4,
		// driving through along x. Roads and trams share the variable, so the new choice remains
		// when the player returns to roads.
		if (is_tram && _road_station_picker_orientation < W_THROUGH_X) _road_station_picker_orientation = W_THROUGH_X;

		const WindowDesc desc = GetDesc(type);
		// The widgets exist only from here on, and FinishInitNested works out their sizes, so
		// captions, tips and states are filled in between the two calls.
		this->CreateNestedTree(desc);
		this->GetWidget<NWidgetCore>(W_CAPTION)->data = info.stop_caption[type];
		for (int i = W_BAY_NE; i < W_ORIENTATION_END; i++) {
			this->GetWidget<NWidgetCore>(i)->tooltip = info.stop_tip[type];
			this->SetWidgetDisabledState(i, is_tram && i < W_THROUGH_X);
		}
		this->FinishInitNested(desc, TRANSPORT_ROAD);
		this->InitCoverageButtons(W_COVERAGE_OFF);
	}

	void OnPaint() override
	{
		const auto radius = static_cast<int>(GetCatchmentRadius(FACILITY_BUS_STOP));
		MarkStation(1, 1, radius);
		for (int i = W_BAY_NE; i < W_ORIENTATION_END; i++) {
			// The buttons are set from the variable at each paint, so OnClick needn't raise the
			// one that was chosen before.
			this->SetWidgetLoweredState(i, i == _road_station_picker_orientation);
		}
		this->DrawWidgets();
		this->DrawCoverage(W_PANEL, this->GetBottomOf(W_COVERAGE_ON) + LINE_GAP,
			this->type == ROADSTOP_BUS ? SCT_PASSENGERS_ONLY : SCT_NON_PASSENGERS_ONLY, radius);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget >= W_ORIENTATION_END) return;
		// Bays are drawn with a road even in the window for trams, where they are disabled. The
		// number of the widget is also the number of the picture.
		StationPickerDrawSprite(r.left + 32, r.bottom - 32, this->type == ROADSTOP_BUS ? STATION_BUS : STATION_TRUCK,
			INVALID_RAILTYPE, widget < W_THROUGH_X ? ROADTYPE_ROAD : _cur_roadtype, widget);
		if (widget == _road_station_picker_orientation) DrawChoiceFrame(r);
	}

	void OnClick(Point, int widget, int) override
	{
		// Clicks beside the widgets come with a negative number, and the caption and panel are
		// numbered from W_ORIENTATION_END; neither may reach the variable.
		if (this->ClickCoverage(widget) || widget < 0 || widget >= W_ORIENTATION_END) return;
		_road_station_picker_orientation = widget;
		this->AfterChoice();
	}

	RoadStopType type;
};

/**
 * As the player has chosen; but in a street there is only room for stops along it. On a crossing there is none, and
 * their refusal tells why.
 */
int GetOrientationOn(TileIndex tile)
{
	if (!IsNormalRoadTile(tile)) return _road_station_picker_orientation;
	// Roads and tramways count together. Only pieces outside ROAD_Y matter, so a lone half along y
	// is enough for W_THROUGH_Y, while any piece along x leads to W_THROUGH_X.
	const bool is_along_y = (GetAllRoadBits(tile) & ~ROAD_Y) == ROAD_NONE;
	return is_along_y ? W_THROUGH_Y : W_THROUGH_X;
}

void PlaceRoadStop(TileIndex tile, RoadStopType type)
{
	const RoadTypeGuiInfo &info = GetRoadTypeGuiInfo();
	if (_remove_button_clicked) {
		DoCommandP(
			tile, RoadStopToRemove{type}, CMD_REMOVE_ROAD_STOP | CMD_MSG(info.cant_remove_stop[type]), CcPlaySound1D);
		return;
	}

	const int orientation = GetOrientationOn(tile);
	const bool drive_through = orientation >= W_THROUGH_X;
	// The direction is what remains after taking off the first number of its group. A bay of 3
	// stays 3, DIAGDIR_NW; 5, through along y, becomes 1, DIAGDIR_SE, and CcRoadDepot reaches the
	// other end by reversing it. This holds only while the widgets keep the order of
	// DiagDirection.
	const RoadStopToBuild stop{
		.type = type,
		.drive_through = drive_through,
		.direction = static_cast<DiagDirection>(orientation - (drive_through ? W_THROUGH_X : W_BAY_NE)),
		.road_types = RoadTypeToRoadTypes(_cur_roadtype),
		.join = {.adjacent = _ctrl_pressed},
	};
	// ForAnyStation copies the stop into the function that it returns, so the command can still be
	// made after this one has ended, when the player has picked a station.
	ShowSelectStationIfNeeded(
		ForAnyStation(tile, stop, CMD_BUILD_ROAD_STOP | CMD_MSG(info.cant_build_stop[type]), CcRoadDepot),
		{tile, 1, 1});
}

} // namespace

void PlaceRoad_BusStation(TileIndex tile) { PlaceRoadStop(tile, ROADSTOP_BUS); }
void PlaceRoad_TruckStation(TileIndex tile) { PlaceRoadStop(tile, ROADSTOP_TRUCK); }

void ShowBusStopPicker(ConstructionToolbar *toolbar) { OpenWindow<BuildRoadStationWindow>(toolbar, ROADSTOP_BUS); }
void ShowLorryStopPicker(ConstructionToolbar *toolbar) { OpenWindow<BuildRoadStationWindow>(toolbar, ROADSTOP_TRUCK); }
