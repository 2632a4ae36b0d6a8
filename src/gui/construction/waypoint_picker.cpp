/**
 * The tool that puts waypoints on tracks, and the window that chooses how they look.
 */
#include <algorithm>

#include "catalogue/sounds.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/waypoint.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/rail_tools.h"
#include "gui/construction/select_station.h"
#include "sound/sound_func.h"
#include "station/station_cmd.h"
#include "station/waypoint.h"

using namespace widgets;

// Puts waypoints on tracks in a look taken from the station class STAT_CLASS_WAYP. The picker
// shows five looks at a time and stores the chosen index here, where `BuildWaypoints` finds it,
// also when no window is open. As the index may point past the end once the list shrinks,
// `ForgetLostType` runs before the window or the tool relies on it. Building and removing both
// begin in `PlaceRail_Waypoint` and act when the drag ends.
uint16_t _cur_waypoint_type = 0;

namespace {

constexpr int NUM_CELLS = 5;
constexpr int W_SCROLLBAR = NUM_CELLS; ///< behind the cells

template <int NUMBER>
constexpr auto CELL = Panel{Index{NUMBER}, MinSize{66, 60}, Tip{TXT_WAYPOINT_PICKER_TIP_TYPE}};

constexpr Widgets _nested_build_waypoint_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_WAYPOINT_PICKER_CAPTION}},
	Panel{
		Spacer{MinSize{0, 3}},
		Row{Spacing{3, 2, 3}, CELL<0>, CELL<1>, CELL<2>, CELL<3>, CELL<4>},
		Spacer{MinSize{0, 3}},
		HScrollbar{Index{W_SCROLLBAR}},
	},
};

constexpr WindowDesc _build_waypoint_desc{
	.cls = WCL_BUILD_DEPOT,
	.parent_cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_waypoint_widgets,
};

/** An add-on may be gone since the choice was made. */
void ForgetLostType()
{
	// Index 0 is the fallback, the same as at the start.
	if (_cur_waypoint_type >= GetNumCustomStations(STAT_CLASS_WAYP)) _cur_waypoint_type = 0;
}

struct BuildRailWaypointWindow : PickerWindowBase {
	explicit BuildRailWaypointWindow(Window *toolbar) : PickerWindowBase(toolbar)
	{
		this->InitNested(_build_waypoint_desc, TRANSPORT_RAIL);
		// The capacity comes before the scrolling, which needs it to know whether the chosen look
		// is already in view.
		this->hscroll.SetCapacity(NUM_CELLS);
		this->hscroll.ScrollTowards(_cur_waypoint_type);
	}

	/** Also when the add-ons of a running game were changed. */
	void OnInit() override
	{
		ForgetLostType();
		this->hscroll.SetCount(GetNumCustomStations(STAT_CLASS_WAYP));
	}

	void OnPaint() override
	{
		for (int cell = 0; cell < NUM_CELLS; cell++) {
			// Cells show a moving part of the list: at position 3, look 5 is in cell 2. When the
			// chosen look is scrolled out of view, no cell is lowered.
			this->SetWidgetLoweredState(cell, this->hscroll.position + cell == _cur_waypoint_type);
		}
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		const int type = this->hscroll.position + widget;
		// The scrollbar has a number too and must not be taken for a sixth look. Cells beyond the
		// end of a short list stay empty.
		if (widget >= NUM_CELLS || type >= this->hscroll.count) return;
		DrawWaypointSprite(r.left + 32, r.bottom + 1 - 32, type, _cur_railtype);
		if (!IsAvailable(type)) GfxFillRect(r.left + 1, r.top + 1, r.right - 1, r.bottom - 1, 0, FILL_CHECKER);
	}

	void OnClick(Point, int widget, int) override
	{
		const int type = this->hscroll.position + widget;
		// Looks drawn with the checker pattern are refused here, as are empty cells, so the stored
		// index always names an entry of the list.
		if (widget < 0 || widget >= NUM_CELLS || type >= this->hscroll.count || !IsAvailable(type)) return;
		_cur_waypoint_type = static_cast<uint16_t>(type);
		SndPlayFx(SND_CLICK);
		this->SetDirty();
	}

private:
	static bool IsAvailable(int type) { return IsStationLookAvailable(GetCustomStationSpec(STAT_CLASS_WAYP, type)); }
};

constexpr Command BUILD_WAYPOINT = CMD_BUILD_RAIL_WAYPOINT | CMD_MSG(TXT_ERROR_CANT_BUILD_WAYPOINT);

/** By the axis of the tracks, across which they lie. */
template <Axis AXIS>
void BuildWaypoints(const Drag &drag)
{
	const TileArea area(drag.start, drag.end);
	/* What is too long for a byte is too long for every station: it must be refused, not built shorter. */
	const auto limited = [](unsigned tiles) { return static_cast<uint8_t>(std::min<unsigned>(tiles, UINT8_MAX)); };
	// A drag of 300 tiles is sent as 255; a bare cast would make it 44, which might be built. Ctrl
	// asks for a waypoint beside existing ones instead of joining them.
	const WaypointToBuild row{.axis = AXIS,
		.width = limited(area.w),
		.height = limited(area.h),
		.look = {STAT_CLASS_WAYP, _cur_waypoint_type},
		.join = {.adjacent = _ctrl_pressed}};
	// The command is prepared but left to the selection window's function, which can ask which
	// waypoint to join first.
	ShowSelectWaypointIfNeeded(ForAnyStation(area.tile, row, BUILD_WAYPOINT, CcPlaySound1E), area);
}

void RemoveWaypoints(const Drag &drag)
{
	RemovePlatforms(drag, CMD_REMOVE_FROM_RAIL_WAYPOINT | CMD_MSG(TXT_ERROR_CANT_REMOVE_WAYPOINT));
}

} // namespace

void ShowWaypointPicker(ConstructionToolbar *toolbar)
{
	// Must come before the test, because the tool uses the index even when no window opens.
	ForgetLostType();
	// With a single look there is nothing to choose.
	if (GetNumCustomStations(STAT_CLASS_WAYP) > 1) OpenWindow<BuildRailWaypointWindow>(toolbar);
}

void PlaceRail_Waypoint(TileIndex tile)
{
	if (_remove_button_clicked) {
		// Removing takes any rectangle, as the direction of the tracks doesn't matter.
		VpStartPlaceSizing(tile, PLACE_AREA, RemoveWaypoints);
		return;
	}
	// The tracks on the first tile fix the direction of the drag: for AXIS_X the x stays the same
	// and the row grows along y, across the tracks.
	switch (GetAxisForNewWaypoint(tile)) {
		case AXIS_X: VpStartPlaceSizing(tile, PLACE_KEEP_X, BuildWaypoints<AXIS_X>); break;
		case AXIS_Y: VpStartPlaceSizing(tile, PLACE_KEEP_Y, BuildWaypoints<AXIS_Y>); break;
		default: DoCommandP(tile, {}, BUILD_WAYPOINT); break; // it tells why that can't be
	}
}
