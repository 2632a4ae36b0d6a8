/**
 * The rail toolbar: tracks, bridges, tunnels and changes of the rail type. Depots, waypoints, stations and signals have
 * sources of their own.
 */
#include "gui/construction/rail_gui.h"

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/rail.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/rail_tools.h"
#include "gui/construction/terraform_gui.h"
#include "gui/construction/tunnel_tool.h"
#include "map/bridge.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "text/strings_func.h"

using namespace widgets;

// Turns the buttons of the rail toolbar into commands on the map. The button table gives each tool
// its key, highlight and action; those that place something run a placing procedure, which reads
// _cur_railtype at the moment of use. The window keeps a rail type of its own for caption and
// button pictures, while cursors follow _cur_railtype, so the two must be changed together.
// ShowBuildRailToolbar sets both when it opens a window; whoever calls ModifyRailType sets the
// global one himself.
RailType _cur_railtype = RAILTYPE_RAIL;

namespace {

// From W_NORTH_SOUTH on, the order is that of _rail_build_button_data, because a button's number
// is its widget minus W_NORTH_SOUTH. RAIL_BUTTON_AUTORAIL in the header counts the same way:
// W_AUTORAIL is 5, less 1 gives 4. A new tool needs its place in both lists.
enum RailToolbarWidgets {
	W_CAPTION,
	W_NORTH_SOUTH,
	W_X,
	W_EAST_WEST,
	W_Y,
	W_AUTORAIL,
	W_DEMOLISH,
	W_DEPOT,
	W_WAYPOINT,
	W_STATION,
	W_SIGNALS,
	W_BRIDGE,
	W_TUNNEL,
	W_REMOVE,
	W_CONVERT,
};

constexpr int16_t WIDE = 42;

constexpr Widgets _nested_build_rail_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_COMMON_ANY_TEXT_CAPTION}, StickyBox{}},
	Row{
		ToolButton(W_NORTH_SOUTH, SPR_ICON_RAIL_TRACK, TXT_RAIL_TOOLBAR_TIP_TRACK),
		ToolButton(W_X, SPR_ICON_RAIL_TRACK, TXT_RAIL_TOOLBAR_TIP_TRACK),
		ToolButton(W_EAST_WEST, SPR_ICON_RAIL_TRACK, TXT_RAIL_TOOLBAR_TIP_TRACK),
		ToolButton(W_Y, SPR_ICON_RAIL_TRACK, TXT_RAIL_TOOLBAR_TIP_TRACK),
		ToolButton(W_AUTORAIL, SPR_ICON_RAIL_AUTO, TXT_RAIL_TOOLBAR_TIP_AUTORAIL),
		Panel{MinSize{4, 22}},
		ToolButton(W_DEMOLISH, SPR_ICON_DEMOLISH, TXT_COMMON_TIP_DEMOLISH),
		ToolButton(W_DEPOT, SPR_ICON_RAIL_DEPOT, TXT_RAIL_TOOLBAR_TIP_DEPOT),
		ToolButton(W_WAYPOINT, SPR_ICON_WAYPOINT, TXT_RAIL_TOOLBAR_TIP_WAYPOINT),
		ToolButton(W_STATION, SPR_ICON_RAIL_STATION, TXT_RAIL_TOOLBAR_TIP_STATION, WIDE),
		ToolButton(W_SIGNALS, SPR_ICON_SIGNALS, TXT_RAIL_TOOLBAR_TIP_SIGNALS),
		ToolButton(W_BRIDGE, SPR_ICON_BRIDGE, TXT_RAIL_TOOLBAR_TIP_BRIDGE, WIDE),
		ToolButton(W_TUNNEL, SPR_ICON_RAIL_TUNNEL, TXT_RAIL_TOOLBAR_TIP_TUNNEL, 20),
		ToolButton(W_REMOVE, SPR_ICON_REMOVE, TXT_RAIL_TOOLBAR_TIP_REMOVE),
		ToolButton(W_CONVERT, SPR_ICON_RAIL_CONVERT, TXT_RAIL_TOOLBAR_TIP_CONVERT),
	},
};

constexpr WindowDesc _build_rail_desc{
	.default_pos = WPOS_ALIGN_TOOLBAR,
	.cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_rail_widgets,
};

/* The tools. */

void PlaceTrack(const Drag &drag)
{
	// The low bits of the style hold the track, the flags above them the kind of drag.
	const Track track = static_cast<Track>(drag.style & HLS_DIRECTION_MASK);
	const uint32_t caption =
		_remove_button_clicked ? CMD_MSG(TXT_ERROR_CANT_REMOVE_TRACK) : CMD_MSG(TXT_ERROR_CANT_BUILD_TRACK);
	// With HLS_RAIL the command is for one piece on the tile where the drag ended; otherwise it is
	// for a whole line from start to end. Both forms heed the remove button and share the error
	// text chosen above.
	if ((drag.style & HLS_RAIL) != 0) {
		DoCommandP(drag.end, TrackPiece{track, _cur_railtype},
			(_remove_button_clicked ? CMD_REMOVE_SINGLE_RAIL : CMD_BUILD_SINGLE_RAIL) | caption, CcPlaySound1E);
	} else {
		DoCommandP(drag.start, TrackLine{.end = drag.end, .track = track, .rail_type = _cur_railtype},
			(_remove_button_clicked ? CMD_REMOVE_RAILROAD_TRACK : CMD_BUILD_RAILROAD_TRACK) | caption);
	}
}

void PlaceRailBridge(const Drag &drag) { BuildDraggedBridge(drag, TRANSPORT_RAIL, _cur_railtype); }

void ConvertRail(const Drag &drag)
{
	// The command's tile is one corner of the area and the drag's start the opposite one.
	DoCommandP(drag.end, RailConversion{drag.start, _cur_railtype},
		CMD_CONVERT_RAIL | CMD_MSG(TXT_ERROR_CANT_CONVERT_RAIL), CcPlaySound10);
}

void PlaceRail_Tunnel(TileIndex tile)
{
	DoCommandP(tile, TunnelToBuild{.rail_type = _cur_railtype}, CMD_BUILD_TUNNEL | CMD_MSG(TXT_ERROR_CANT_BUILD_TUNNEL),
		CcBuildRailTunnel);
}

/** A tool that lays track in one direction. */
template <ViewportPlaceMethod METHOD>
constexpr PlaceProc *DragTrack = DragFor<PLACE_RAIL_PIECES | METHOD, PlaceTrack>;

// Puts the track's number beside the flag, in the form in which PlaceTrack takes a track out of a
// style.
constexpr HighLightStyle LineAlong(Track track) { return HLS_LINE | static_cast<HighLightStyle>(track); }

/** By the number of the button. Those without a cursor take it from their rail type. */
constexpr ConstructionButton _rail_build_button_data[] = {
	{'1', 0, LineAlong(TRACK_LEFT), DragTrack<PLACE_SCREEN_VERTICAL>, nullptr, REMOVAL_BY_CTRL},
	{'2', 0, LineAlong(TRACK_X), DragTrack<PLACE_KEEP_Y>, nullptr, REMOVAL_BY_CTRL},
	{'3', 0, LineAlong(TRACK_LOWER), DragTrack<PLACE_SCREEN_HORIZONTAL>, nullptr, REMOVAL_BY_CTRL},
	{'4', 0, LineAlong(TRACK_Y), DragTrack<PLACE_KEEP_X>, nullptr, REMOVAL_BY_CTRL},
	{'5', 0, HLS_RAIL, DragFor<PLACE_RAIL_PIECES, PlaceTrack>, nullptr, REMOVAL_BY_CTRL},
	{'6', ANIMCURSOR_DEMOLISH, HLS_AREA, DragFor<PLACE_AREA, DemolishArea>},
	{'7', 0, HLS_AREA, PlaceRail_Depot, ShowRailDepotPicker},
	{'8', SPR_CURSOR_WAYPOINT, HLS_AREA, PlaceRail_Waypoint, ShowWaypointPicker, REMOVAL_BY_CTRL_CLICK},
	{'9', SPR_CURSOR_RAIL_STATION, HLS_AREA, PlaceRail_Station, ShowRailStationPicker, REMOVAL_BY_CTRL_CLICK},
	{'S', ANIMCURSOR_BUILDSIGNALS, HLS_AREA, PlaceRail_AutoSignals, ShowSignalPicker, REMOVAL_BY_BUTTON},
	{'B', SPR_CURSOR_BRIDGE, HLS_AREA, DragFor<PLACE_LONGER_AXIS, PlaceRailBridge>},
	{'T', 0, HLS_SIZING, PlaceRail_Tunnel},
	{.keycode = 'R', .action = ConstructionToolbar::ClickRemove},
	{'C', 0, HLS_AREA, DragFor<PLACE_AREA, ConvertRail>},
};

/** The tools whose pictures belong to the rail type, in the order in which it has them. */
constexpr int _rail_type_widgets[] = {W_NORTH_SOUTH, W_X, W_EAST_WEST, W_Y, W_AUTORAIL, W_DEPOT, W_TUNNEL, W_CONVERT};

struct BuildRailToolbarWindow : ConstructionToolbar {
	explicit BuildRailToolbarWindow(RailType railtype)
		: ConstructionToolbar(_rail_build_button_data, W_NORTH_SOUTH, W_REMOVE)
	{
		// The order matters: SetupRailToolbar writes into widgets, so the tree has to exist first,
		// and the pictures are in place before the window is finished.
		this->CreateNestedTree(_build_rail_desc);
		this->SetupRailToolbar(railtype);
		this->FinishInitNested(_build_rail_desc, TRANSPORT_RAIL);
		this->BeginWithoutTool();
	}

	void SetupRailToolbar(RailType railtype)
	{
		this->railtype = railtype;
		// Here i counts places in _rail_type_widgets, not buttons: W_DEPOT is button 6, but its
		// picture is number 5, since W_DEMOLISH has none of the rail type's.
		for (size_t i = 0; i < std::size(_rail_type_widgets); i++) {
			this->GetWidget<NWidgetCore>(_rail_type_widgets[i])->data = GetRailTypeInfo(railtype)->button_sprites[i];
		}
	}

	void SetStringParameters(int widget) const override
	{
		if (widget != W_CAPTION) return;
		const RailtypeInfo *info = GetRailTypeInfo(this->railtype);
		const StringID name = info->texts[RTT_TOOLBAR_CAPTION];
		// Without a speed limit the caption is the bare name. With one, the first parameter is a
		// text that is filled from the two after it, name and speed.
		SetDParam(0, info->speed_limit == 0 ? name : TXT_RAIL_TYPE_WITH_SPEED);
		SetDParam(1, name);
		SetDParam(2, info->speed_limit);
	}

	void OnPlacePresize(Point, TileIndex tile) override { MarkTunnelFrom(tile, {.rail_type = _cur_railtype}); }

protected:
	SpriteID GetCursor(int button) const override
	{
		// Button 11 is widget 12, W_TUNNEL, found at place 6, so it gets cursor_sprites[6]. A
		// button that is not in the list, such as the bridge, falls through to the base class.
		for (size_t i = 0; i < std::size(_rail_type_widgets); i++) {
			if (_rail_type_widgets[i] == W_NORTH_SOUTH + button)
				return GetRailTypeInfo(_cur_railtype)->cursor_sprites[i];
		}
		return this->ConstructionToolbar::GetCursor(button);
	}

	/** The station's size below the pointer follows. */
	void OnRemovalToggled() override { SetWindowDirty(WCL_BUILD_STATION, TRANSPORT_RAIL); }

private:
	// What caption and button pictures show; the tools build with _cur_railtype instead.
	RailType railtype = RAILTYPE_RAIL;
};

BuildRailToolbarWindow *FindRailToolbar()
{
	// Null also when the window found is not a rail toolbar, so callers must test the result.
	return dynamic_cast<BuildRailToolbarWindow *>(FindWindowById(WCL_BUILD_TOOLBAR, TRANSPORT_RAIL));
}

} // namespace

void CcBuildRailTunnel(const CommandCost &result, const CommandContainer &command)
{
	AfterTunnel(result, command.tile, PlaceRail_Tunnel);
}

void ModifyRailType(RailType railtype)
{
	// Changes only what an open toolbar shows. Without one there is nothing to do, as the next to
	// open is given its type.
	BuildRailToolbarWindow *toolbar = FindRailToolbar();
	if (toolbar == nullptr) return;
	toolbar->SetupRailToolbar(railtype);
	// The caption and the pictures have changed, so the window is set up again.
	toolbar->ReInit();
}

void ShowBuildRailToolbar(RailType railtype, int button)
{
	// Without a company of one's own there is nobody to build for.
	if (!Company::IsValidID(_local_company) || !ValParamRailtype(railtype)) return;

	BuildRailToolbarWindow *toolbar = FindRailToolbar();
	// An open toolbar is kept only when a button is asked for; it then keeps its rail type too,
	// and railtype is not used. Without a button the toolbar is always opened anew with the type
	// given.
	if (toolbar == nullptr || button < 0) {
		DeleteWindowByClass(WCL_BUILD_TOOLBAR);
		// Set before the window opens, so that a tool pressed right after takes its cursor from
		// the new type.
		_cur_railtype = railtype;
		toolbar = OpenWindow<BuildRailToolbarWindow>(railtype);
	}
	if (button >= 0) toolbar->PressButton(button);
}
