/**
 * The toolbars for roads and trams, and that for roads in the scenario editor. Depots and stops have sources of their
 * own.
 *
 * A line of road may begin and end in the middle of a tile: the halves count on which the player pressed and released
 * the button.
 */
#include "gui/construction/road_gui.h"

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/road.h"
#include "catalogue/texts/tram.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/road_tools.h"
#include "gui/construction/terraform_gui.h"
#include "gui/construction/tunnel_tool.h"
#include "map/bridge.h"
#include "road/road_cmd.h"
#include "vehicle/vehicle_cmd.h"

using namespace widgets;

// One window class and one table of buttons serve all three toolbars, which differ in their
// layouts. A button's entry in `_buttons` names the handler for a click or drag on the map; the
// handlers read `_cur_roadtype` and the state of the remove and one-way buttons, then send a
// command. Texts, cursors and commands all depend on `_cur_roadtype`, so each function that opens
// a toolbar sets it first.
RoadType _cur_roadtype = ROADTYPE_ROAD;

namespace {

// The order counts. These numbers are indices into `_buttons`, the first three also into the
// `cursors` of a road type, and `button <= W_AUTOROAD` is the test for a tool that lays road.
enum RoadToolbarWidgets {
	W_X,
	W_Y,
	W_AUTOROAD,
	W_DEMOLISH,
	W_DEPOT,
	W_BUS_STOP,
	W_LORRY_STOP,
	W_ONE_WAY, ///< trams have none
	W_BRIDGE,
	W_TUNNEL,
	W_REMOVE,
};

constexpr int16_t WIDE = 43;
constexpr auto GAP = Panel{MinSize{4, 22}, Fill{1, 1}};

constexpr Widgets _nested_build_road_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_ROAD_TOOLBAR_CAPTION}, StickyBox{}},
	Row{
		ToolButton(W_X, SPR_ICON_ROAD_X, TXT_ROAD_TOOLBAR_TIP_ROAD),
		ToolButton(W_Y, SPR_ICON_ROAD_Y, TXT_ROAD_TOOLBAR_TIP_ROAD),
		ToolButton(W_AUTOROAD, SPR_ICON_AUTOROAD, TXT_ROAD_TOOLBAR_TIP_AUTOROAD),
		ToolButton(W_DEMOLISH, SPR_ICON_DEMOLISH, TXT_COMMON_TIP_DEMOLISH),
		ToolButton(W_DEPOT, SPR_ICON_ROAD_DEPOT, TXT_ROAD_TOOLBAR_TIP_DEPOT),
		ToolButton(W_BUS_STOP, SPR_ICON_BUS_STOP, TXT_ROAD_TOOLBAR_TIP_BUS_STOP),
		ToolButton(W_LORRY_STOP, SPR_ICON_LORRY_STOP, TXT_ROAD_TOOLBAR_TIP_LORRY_STOP),
		GAP,
		ToolButton(W_ONE_WAY, SPR_ICON_ONE_WAY, TXT_ROAD_TOOLBAR_TIP_ONE_WAY),
		ToolButton(W_BRIDGE, SPR_ICON_BRIDGE, TXT_ROAD_TOOLBAR_TIP_BRIDGE, WIDE),
		ToolButton(W_TUNNEL, SPR_ICON_ROAD_TUNNEL, TXT_ROAD_TOOLBAR_TIP_TUNNEL),
		ToolButton(W_REMOVE, SPR_ICON_REMOVE, TXT_ROAD_TOOLBAR_TIP_REMOVE),
	},
};

// The one-way button is left out, but the buttons after it keep their numbers, so the same
// `_buttons` fits this layout.
constexpr Widgets _nested_build_tramway_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_TRAM_TOOLBAR_CAPTION}, StickyBox{}},
	Row{
		ToolButton(W_X, SPR_ICON_TRAM_X, TXT_TRAM_TOOLBAR_TIP_TRACK),
		ToolButton(W_Y, SPR_ICON_TRAM_Y, TXT_TRAM_TOOLBAR_TIP_TRACK),
		ToolButton(W_AUTOROAD, SPR_ICON_AUTOTRAM, TXT_TRAM_TOOLBAR_TIP_AUTOTRAM),
		ToolButton(W_DEMOLISH, SPR_ICON_DEMOLISH, TXT_COMMON_TIP_DEMOLISH),
		ToolButton(W_DEPOT, SPR_ICON_ROAD_DEPOT, TXT_TRAM_TOOLBAR_TIP_DEPOT),
		ToolButton(W_BUS_STOP, SPR_ICON_BUS_STOP, TXT_TRAM_TOOLBAR_TIP_PASSENGER_STOP),
		ToolButton(W_LORRY_STOP, SPR_ICON_LORRY_STOP, TXT_TRAM_TOOLBAR_TIP_FREIGHT_STOP),
		GAP,
		ToolButton(W_BRIDGE, SPR_ICON_BRIDGE, TXT_TRAM_TOOLBAR_TIP_BRIDGE, WIDE),
		ToolButton(W_TUNNEL, SPR_ICON_ROAD_TUNNEL, TXT_TRAM_TOOLBAR_TIP_TUNNEL),
		ToolButton(W_REMOVE, SPR_ICON_REMOVE, TXT_TRAM_TOOLBAR_TIP_REMOVE),
	},
};

constexpr Widgets _nested_build_road_scen_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_ROAD_TOOLBAR_CAPTION}, StickyBox{}},
	Row{
		ToolButton(W_X, SPR_ICON_ROAD_X, TXT_ROAD_TOOLBAR_TIP_ROAD),
		ToolButton(W_Y, SPR_ICON_ROAD_Y, TXT_ROAD_TOOLBAR_TIP_ROAD),
		ToolButton(W_AUTOROAD, SPR_ICON_AUTOROAD, TXT_ROAD_TOOLBAR_TIP_AUTOROAD),
		ToolButton(W_DEMOLISH, SPR_ICON_DEMOLISH, TXT_COMMON_TIP_DEMOLISH),
		GAP,
		ToolButton(W_ONE_WAY, SPR_ICON_ONE_WAY, TXT_ROAD_TOOLBAR_TIP_ONE_WAY),
		ToolButton(W_BRIDGE, SPR_ICON_BRIDGE, TXT_ROAD_TOOLBAR_TIP_BRIDGE, WIDE),
		ToolButton(W_TUNNEL, SPR_ICON_ROAD_TUNNEL, TXT_ROAD_TOOLBAR_TIP_TUNNEL),
		ToolButton(W_REMOVE, SPR_ICON_REMOVE, TXT_ROAD_TOOLBAR_TIP_REMOVE),
	},
};

constexpr WindowDesc _build_road_desc{
	.default_pos = WPOS_ALIGN_TOOLBAR,
	.cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_road_widgets,
};

constexpr WindowDesc _build_tramway_desc{
	.default_pos = WPOS_ALIGN_TOOLBAR,
	.cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_tramway_widgets,
};

// The class is another than that of the toolbars in a game, so ShowBuildRoadToolbar, which closes
// windows by class, doesn't close this one.
constexpr WindowDesc _build_road_scen_desc{
	.cls = WCL_SCEN_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_road_scen_widgets,
};

// Indexed by RoadType: an entry in the wrong place would give roads the texts of trams. The pairs
// inside an entry are indexed by RoadStopType, buses first.
constexpr RoadTypeGuiInfo _road_type_infos[ROADTYPE_END] = {
	{
		.cant_build = TXT_ERROR_CANT_BUILD_ROAD,
		.cant_remove = TXT_ERROR_CANT_REMOVE_ROAD,
		.cant_build_depot = TXT_ERROR_CANT_BUILD_ROAD_DEPOT,
		.cant_build_stop = {TXT_ERROR_CANT_BUILD_BUS_STOP, TXT_ERROR_CANT_BUILD_LORRY_STOP},
		.cant_remove_stop = {TXT_ERROR_CANT_REMOVE_BUS_STOP, TXT_ERROR_CANT_REMOVE_LORRY_STOP},
		.stop_caption = {TXT_ROAD_BUS_STOP_CAPTION, TXT_ROAD_LORRY_STOP_CAPTION},
		.stop_tip = {TXT_ROAD_BUS_STOP_TIP_DIRECTION, TXT_ROAD_LORRY_STOP_TIP_DIRECTION},
		.depot_caption = TXT_ROAD_DEPOT_PICKER_CAPTION,
		.depot_tip = TXT_ROAD_DEPOT_PICKER_TIP,
		.cursors = {SPR_CURSOR_ROAD_X, SPR_CURSOR_ROAD_Y, SPR_CURSOR_AUTOROAD},
	},
	{
		.cant_build = TXT_ERROR_CANT_BUILD_TRAMWAY,
		.cant_remove = TXT_ERROR_CANT_REMOVE_TRAMWAY,
		.cant_build_depot = TXT_ERROR_CANT_BUILD_TRAM_DEPOT,
		.cant_build_stop = {TXT_ERROR_CANT_BUILD_PASSENGER_TRAM_STOP, TXT_ERROR_CANT_BUILD_FREIGHT_TRAM_STOP},
		.cant_remove_stop = {TXT_ERROR_CANT_REMOVE_PASSENGER_TRAM_STOP, TXT_ERROR_CANT_REMOVE_FREIGHT_TRAM_STOP},
		.stop_caption = {TXT_TRAM_PASSENGER_STOP_CAPTION, TXT_TRAM_FREIGHT_STOP_CAPTION},
		.stop_tip = {TXT_TRAM_PASSENGER_STOP_TIP_DIRECTION, TXT_TRAM_FREIGHT_STOP_TIP_DIRECTION},
		.depot_caption = TXT_TRAM_DEPOT_PICKER_CAPTION,
		.depot_tip = TXT_TRAM_DEPOT_PICKER_TIP,
		.cursors = {SPR_CURSOR_TRAM_X, SPR_CURSOR_TRAM_Y, SPR_CURSOR_AUTOTRAM},
	},
};

/* The tools. */

constexpr bool IsFarHalf(int fraction) { return (fraction & TILE_SIZE / 2) != 0; }

// Sends the whole line as one command. Only the coordinate along the axis decides on the halves.
// With a TILE_SIZE of 16, IsFarHalf tests the bit of 8: a road along x that is pressed at x = 11
// and released at x = 5 starts in the far half of its first tile and ends in the near half of its
// last.
void PlaceRoad(const Drag &drag, Axis axis)
{
	const Point &from = _tile_fract_coords;
	const Point &to = drag.release;
	// Nothing but the lowered button records the choice of one-way roads, so it is read from the
	// toolbar whenever a line is finished.
	const RoadLine line{
		.end = drag.end,
		.axis = axis,
		.type = _cur_roadtype,
		.starts_in_far_half = IsFarHalf(axis == AXIS_X ? from.x : from.y),
		.ends_in_far_half = IsFarHalf(axis == AXIS_X ? to.x : to.y),
		.one_way = GetCallbackWnd()->IsWidgetLowered(W_ONE_WAY),
	};
	const RoadTypeGuiInfo &info = GetRoadTypeGuiInfo();
	// Building and removing take the same RoadLine; only the command and the text of its error
	// differ.
	DoCommandP(drag.start, line,
		_remove_button_clicked ? CMD_REMOVE_LONG_ROAD | CMD_MSG(info.cant_remove)
							   : CMD_BUILD_LONG_ROAD | CMD_MSG(info.cant_build),
		CcPlaySound1D);
}

/** On a single tile the road leads from the edge to which the pointer is nearest. */
Axis GetAxisBelowPointer()
{
	// The two diagonals cut the tile into four triangles. With a TILE_SIZE of 16, the point (2, 8)
	// has x < y and a sum of 10, so it lies at the edge of low x and gives AXIS_X; (8, 2) meets
	// neither condition and gives AXIS_Y. So does a point right on a diagonal, such as (5, 5),
	// because the comparisons are strict.
	const auto [x, y] = _tile_fract_coords;
	return (x < y && x + y < TILE_SIZE) || (x > y && x + y > TILE_SIZE) ? AXIS_X : AXIS_Y;
}

void PlaceRoadX(const Drag &drag) { PlaceRoad(drag, AXIS_X); }
void PlaceRoadY(const Drag &drag) { PlaceRoad(drag, AXIS_Y); }
void PlaceAutoRoad(const Drag &drag)
{
	// Tiles with the same X form a line along y. That is also true of a single tile, which has no
	// direction of its own, so there the pointer decides instead.
	const Axis of_line = TileX(drag.start) == TileX(drag.end) ? AXIS_Y : AXIS_X;
	PlaceRoad(drag, drag.start == drag.end ? GetAxisBelowPointer() : of_line);
}

void PlaceRoadBridge(const Drag &drag) { BuildDraggedBridge(drag, TRANSPORT_ROAD, RoadTypeToRoadTypes(_cur_roadtype)); }

// Used both for the command and for the preview in OnPlacePresize, so that what is marked is what
// a click would build.
TunnelToBuild GetTunnel() { return {.transport = TRANSPORT_ROAD, .road_types = RoadTypeToRoadTypes(_cur_roadtype)}; }

void PlaceRoad_Tunnel(TileIndex tile)
{
	DoCommandP(tile, GetTunnel(), CMD_BUILD_TUNNEL | CMD_MSG(TXT_ERROR_CANT_BUILD_TUNNEL), CcBuildRoadTunnel);
}

void BuildRoadClick_OneWay(ConstructionToolbar *toolbar)
{
	// This button only modifies the road tool in hand, so it flips its own state and takes up no
	// other tool.
	toolbar->SetWidgetLoweredState(W_ONE_WAY, !toolbar->IsWidgetLowered(W_ONE_WAY));
	SetSelectionRed(false);
}

/** By the number of the button. Those without a cursor take it from their road type. */
constexpr ConstructionButton _buttons[] = {
	{'1', 0, HLS_AREA, DragFor<PLACE_KEEP_Y, PlaceRoadX>, nullptr, REMOVAL_BY_CTRL},
	{'2', 0, HLS_AREA, DragFor<PLACE_KEEP_X, PlaceRoadY>, nullptr, REMOVAL_BY_CTRL},
	{'3', 0, HLS_AREA, DragFor<PLACE_LONGER_AXIS, PlaceAutoRoad>, nullptr, REMOVAL_BY_CTRL},
	{'4', ANIMCURSOR_DEMOLISH, HLS_AREA, DragFor<PLACE_AREA, DemolishArea>},
	{'5', SPR_CURSOR_ROAD_DEPOT, HLS_AREA, PlaceRoad_Depot, ShowRoadDepotPicker},
	{'6', SPR_CURSOR_BUS_STOP, HLS_AREA, PlaceRoad_BusStation, ShowBusStopPicker, REMOVAL_BY_BUTTON},
	{'7', SPR_CURSOR_LORRY_STOP, HLS_AREA, PlaceRoad_TruckStation, ShowLorryStopPicker, REMOVAL_BY_BUTTON},
	{.keycode = '8', .action = BuildRoadClick_OneWay},
	{'B', SPR_CURSOR_BRIDGE, HLS_AREA, DragFor<PLACE_LONGER_AXIS, PlaceRoadBridge>},
	{'T', SPR_CURSOR_ROAD_TUNNEL, HLS_SIZING, PlaceRoad_Tunnel},
	{.keycode = 'R', .action = ConstructionToolbar::ClickRemove},
};

// The class knows its road type only through `_cur_roadtype`; the layout comes from the WindowDesc
// that it is given.
struct BuildRoadToolbarWindow : ConstructionToolbar {
	BuildRoadToolbarWindow(const WindowDesc &desc, int number) : ConstructionToolbar(_buttons, W_X, W_REMOVE)
	{
		this->InitNested(desc, number);
		this->BeginWithoutTool();
	}

	/** New vehicles and settings tell whether depots and stops are of use. */
	void OnPaint() override
	{
		// The states have to be set before DrawWidgets, which shows the buttons as they are at
		// that moment.
		this->SetWidgetsDisabledState(!CanBuildVehicleInfrastructure(VEH_ROAD), W_DEPOT, W_BUS_STOP, W_LORRY_STOP);
		this->DrawWidgets();
	}

	void OnPlaceObjectAbort() override
	{
		this->ConstructionToolbar::OnPlaceObjectAbort();
		// Without a road tool in hand there is nothing for the one-way button to modify.
		// UpdateRemoveWidgetStatus enables it again when such a tool is chosen.
		this->SetWidgetDisabledState(W_ONE_WAY, true);
	}

	void OnPlacePresize(Point, TileIndex tile) override { MarkTunnelFrom(tile, GetTunnel()); }

protected:
	SpriteID GetCursor(int button) const override
	{
		// The road tools have 0 as their cursor in `_buttons`. W_AUTOROAD, for instance, is 2 and
		// so finds SPR_CURSOR_AUTOROAD for roads and SPR_CURSOR_AUTOTRAM for trams.
		return button <= W_AUTOROAD ? GetRoadTypeGuiInfo().cursors[button]
									: this->ConstructionToolbar::GetCursor(button);
	}

	/** Roads become one-way or are removed; the player chooses one of both. */
	void UpdateRemoveWidgetStatus(int button) override
	{
		if (button == W_ONE_WAY) {
			// A disabled one-way button had no effect, so it must not cancel a removal either.
			if (!this->IsWidgetDisabled(W_ONE_WAY)) this->SetWidgetLoweredState(W_REMOVE, false);
			return;
		}
		this->ConstructionToolbar::UpdateRemoveWidgetStatus(button);
		// A click may also have put the road tool away; then its button is no longer lowered and
		// this is false.
		const bool is_road = button <= W_AUTOROAD && this->IsWidgetLowered(button);
		// W_REMOVE lies above W_AUTOROAD, so it counts as no road here: choosing removal releases
		// the one-way button, just as changing to a bridge or a depot does.
		if (!is_road) this->SetWidgetLoweredState(W_ONE_WAY, false);
		// W_REMOVE is left out because the road tool stays in hand while it removes. Disabling the
		// one-way button then would keep the player from going straight back to one-way roads.
		if (button != W_REMOVE) this->SetWidgetDisabledState(W_ONE_WAY, !is_road);
	}
};

} // namespace

void CcBuildRoadTunnel(const CommandCost &result, const CommandContainer &command)
{
	AfterTunnel(result, command.tile, PlaceRoad_Tunnel);
}

// The entry is looked up at each call. A reference kept while `_cur_roadtype` changes still
// belongs to the former type.
const RoadTypeGuiInfo &GetRoadTypeGuiInfo() { return _road_type_infos[_cur_roadtype]; }

void ShowBuildRoadToolbar(RoadType roadtype)
{
	// Someone who plays no company, such as a spectator, has nothing to build for; toolbars that
	// are open stay as they are.
	if (!Company::IsValidID(_local_company)) return;
	// The old toolbar goes before the road type changes, because it looks up its cursors and
	// commands by that same variable.
	DeleteWindowByClass(WCL_BUILD_TOOLBAR);
	_cur_roadtype = roadtype;
	OpenWindow<BuildRoadToolbarWindow>(
		roadtype == ROADTYPE_ROAD ? _build_road_desc : _build_tramway_desc, TRANSPORT_ROAD);
}

void ShowBuildRoadScenToolbar()
{
	// Trams may be left over from a toolbar that was opened before, and this layout offers only
	// roads.
	_cur_roadtype = ROADTYPE_ROAD;
	AllocateWindowDescFront<BuildRoadToolbarWindow>(_build_road_scen_desc, 0);
}
