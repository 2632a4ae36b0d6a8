/**
 * The tool that builds rail stations, and the window that chooses their direction, size and look.
 *
 * The size is either chosen by buttons, or dragged on the map. Invariant: what the buttons show is always a size that
 * the chosen look allows, unless it allows none.
 */
#include <algorithm>
#include <utility>
#include <vector>

#include "base/bitmath_func.h"
#include "catalogue/sounds.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/rail.h"
#include "catalogue/texts/setting.h"
#include "catalogue/texts/station.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/rail_tools.h"
#include "gui/construction/station_picker.h"
#include "rail/rail_map.h"
#include "road/road_type.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "station/station_cmd.h"
#include "station/station_func.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/dropdown.h"

using namespace widgets;

// Holds the player's choice of a rail station, shows it in a window and turns clicks or drags on
// the map into commands. Axis and look live in _railstation, size and drag mode in the client
// settings, so the choice outlasts the window and the placing code needs no window to read it. A
// click in the window changes these values, fits the size to the look and then calls AfterChoice;
// painting derives the state of the buttons from them. On the map, PlaceRail_Station removes,
// drags or builds at once, and CcStation handles the result.
RailStationChoice _railstation;

namespace {

// Used both for the coverage written in the window and for the area marked on the map, so that the
// two agree.
constexpr int CATCHMENT = 4;
constexpr int MOST_BY_BUTTON = 7; ///< tracks, or tiles of a platform
constexpr int ROWS_OF_LOOKS = 5;

// Choose and ShowChoice reckon with these numbers: W_TRACKS is 3, so the track buttons are 3 to 9,
// the lengths 10 to 16, and W_DRAG is 17. The two runs must stay unbroken and in this order.
enum RailStationPickerWidgets {
	W_PANEL,
	W_AXIS_X,
	W_AXIS_Y,
	W_TRACKS, ///< seven buttons, from 1 on
	W_LENGTH = W_TRACKS + MOST_BY_BUTTON,
	W_DRAG = W_LENGTH + MOST_BY_BUTTON,
	W_COVERAGE_OFF,
	W_COVERAGE_ON,
	W_CLASS,
	W_LOOKS,
	W_SCROLLBAR,
	W_LOOK_PLANES, ///< hidden when there is nothing to choose
};

// NUMBER counts from 1: the third track button is widget 3 + 3 - 1 = 5 and has the text two after
// TXT_RAIL_STATION_PICKER_BUTTON_1, so those texts must follow one another.
template <int FIRST, int NUMBER, StringID TIP>
constexpr auto NUMBER_BUTTON = TextButton{Index{FIRST + NUMBER - 1}, COLOUR_GREY,
	static_cast<StringID>(TXT_RAIL_STATION_PICKER_BUTTON_1 + NUMBER - 1), TIP, MinSize{16, 12}};

// The buttons are written out, so their count has to be kept equal to MOST_BY_BUTTON.
template <int FIRST, StringID TIP>
constexpr auto NUMBER_BUTTONS = Row{
	Spacer{Fill{1, 0}},
	NUMBER_BUTTON<FIRST, 1, TIP>,
	NUMBER_BUTTON<FIRST, 2, TIP>,
	NUMBER_BUTTON<FIRST, 3, TIP>,
	NUMBER_BUTTON<FIRST, 4, TIP>,
	NUMBER_BUTTON<FIRST, 5, TIP>,
	NUMBER_BUTTON<FIRST, 6, TIP>,
	NUMBER_BUTTON<FIRST, 7, TIP>,
	Spacer{Fill{1, 0}},
};

constexpr MinSize HEADING{144, 11};

constexpr Widgets _nested_station_builder_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_RAIL_STATION_PICKER_CAPTION}},
	Panel{
		W_PANEL,
		Planes{
			W_LOOK_PLANES,
			Column{
				Dropdown{W_CLASS, COLOUR_GREY, TXT_COMMON_ANY_TEXT_BLACK, TXT_RAIL_STATION_PICKER_TIP_CLASS,
					MinSize{134, 12}, Fill{1, 0}, Padding{3, 7, 3, 7}},
				Row{
					Spacing{7, 0, 7},
					Matrix{W_LOOKS, COLOUR_GREY, Tip{TXT_RAIL_STATION_PICKER_TIP_TYPE}, Rows{ROWS_OF_LOOKS},
						MinSize{122, 0}, Resize{0, 0}},
					VScrollbar{W_SCROLLBAR, COLOUR_GREY},
				},
				Spacer{MinSize{0, 1}},
			},
		},
		Label{TXT_RAIL_STATION_PICKER_DIRECTION, HEADING, Fill{1, 0}, Padding{1, 2, 0, 2}},
		Row{
			Spacer{MinSize{7, 0}, Fill{1, 0}},
			Panel{W_AXIS_X, COLOUR_GREY, MinSize{66, 48}, Fill{0, 0}, Tip{TXT_RAIL_STATION_PICKER_TIP_DIRECTION}},
			Spacer{MinSize{2, 0}},
			Panel{W_AXIS_Y, COLOUR_GREY, MinSize{66, 48}, Fill{0, 0}, Tip{TXT_RAIL_STATION_PICKER_TIP_DIRECTION}},
			Spacer{MinSize{7, 0}, Fill{1, 0}},
		},
		Label{TXT_RAIL_STATION_PICKER_TRACKS, HEADING, Fill{1, 0}, Padding{2, 2, 0, 2}},
		NUMBER_BUTTONS<W_TRACKS, TXT_RAIL_STATION_PICKER_TIP_TRACKS>,
		Label{TXT_RAIL_STATION_PICKER_LENGTH, HEADING, Fill{1, 0}, Padding{2, 2, 0, 2}},
		NUMBER_BUTTONS<W_LENGTH, TXT_RAIL_STATION_PICKER_TIP_LENGTH>,
		Spacer{MinSize{0, 2}},
		Row{
			Spacer{MinSize{2, 0}, Fill{1, 0}},
			TextButton{W_DRAG, COLOUR_GREY, TXT_RAIL_STATION_PICKER_BUTTON_DRAG, TXT_RAIL_STATION_PICKER_TIP_DRAG,
				MinSize{75, 12}},
			Spacer{MinSize{2, 0}, Fill{1, 0}},
		},
		Label{TXT_STATION_COVERAGE_HEADING, HEADING, Fill{1, 0}, Padding{3, 2, 0, 2}},
		Row{
			Spacer{MinSize{2, 0}, Fill{1, 0}},
			TextButton{W_COVERAGE_OFF, COLOUR_GREY, TXT_SETTING_OFF, TXT_STATION_COVERAGE_TIP_OFF, MinSize{60, 12}},
			TextButton{W_COVERAGE_ON, COLOUR_GREY, TXT_SETTING_ON, TXT_STATION_COVERAGE_TIP_ON, MinSize{60, 12}},
			Spacer{MinSize{2, 0}, Fill{1, 0}},
		},
		Spacer{MinSize{0, 20}, Resize{0, 1}},
	},
};

constexpr WindowDesc _station_builder_desc{
	.cls = WCL_BUILD_STATION,
	.parent_cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_station_builder_widgets,
};

/* Looks. */

bool AreThereLooks() { return GetNumStationClasses() > 2 || GetNumCustomStations(STAT_CLASS_DFLT) != 1; }

/** Every class that a station can have. */
std::vector<StationClassID> GetClasses()
{
	std::vector<StationClassID> classes;
	for (unsigned i = 0; i < GetNumStationClasses(); i++) {
		// Waypoints have a class among the others, but a station cannot use it. The list keeps the
		// class's own number, which is not its place in the list once one was left out.
		if (i != STAT_CLASS_WAYP) classes.push_back(static_cast<StationClassID>(i));
	}
	return classes;
}

StringID GetLookName(const StationLook &look)
{
	const StationSpec *spec = look.GetSpec();
	return spec != nullptr && spec->name != 0 ? spec->name : +TXT_RAIL_STATION_PICKER_DEFAULT_TYPE;
}

/** An add-on may be gone since the choice was made. */
void ForgetLostLook()
{
	StationLook &look = _railstation.look;
	// The class is checked against the number of classes before it is used to ask how many looks
	// it has.
	const bool exists = AreThereLooks() && look.sclass != STAT_CLASS_WAYP && look.sclass < GetNumStationClasses() &&
						look.index < GetNumCustomStations(look.sclass);
	if (!exists) look = {};
}

/** Moves a number that a look refuses to the lowest that it allows; bit n refuses n + 1. */
void Allow(uint8_t &number, uint8_t refused)
{
	// The number must be at least 1, as bit number - 1 is read. With bits 0 and 1 refused, a 2 is
	// not allowed; 1 and 2 are passed over and it becomes 3. If all seven are refused, the number
	// stays as it was.
	if (!HasBit(refused, number - 1)) return;
	for (uint8_t allowed = 1; allowed <= MOST_BY_BUTTON; allowed++) {
		if (HasBit(refused, allowed - 1)) continue;
		number = allowed;
		return;
	}
}

struct BuildRailStationWindow : StationPickerWindow {
	explicit BuildRailStationWindow(Window *toolbar) : StationPickerWindow(toolbar)
	{
		this->InitNested(_station_builder_desc, TRANSPORT_RAIL);
		this->InitCoverageButtons(W_COVERAGE_OFF);
		// Puts the chosen look in the middle of the five rows: look 10 gives position 8, so rows 8
		// to 12 are in view.
		this->vscroll.SetPosition(_railstation.look.index - ROWS_OF_LOOKS / 2);
	}

	/** Also when the add-ons of a running game were changed. */
	void OnInit() override
	{
		// Comes first, because the count of rows below is asked of the look's class, which must
		// still exist.
		ForgetLostLook();
		// With nothing but the usual classes and a single default look, the list folds away to no
		// height.
		this->GetWidget<NWidgetStacked>(W_LOOK_PLANES)->SetDisplayedPlane(AreThereLooks() ? 0 : PLANE_ZERO_HEIGHT);
		this->vscroll.SetCount(GetNumCustomStations(_railstation.look.sclass));
	}

	void OnPaint() override
	{
		// The states of the buttons are set anew from the settings at each painting, so code that
		// changes a choice need not touch the buttons; it only has to have the window painted
		// again.
		this->ShowChoice();
		this->MarkSize();
		this->DrawWidgets();
		this->DrawCoverage(W_PANEL, this->GetBottomOf(W_COVERAGE_ON) + LINE_GAP, SCT_ALL, CATCHMENT);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_AXIS_X || widget == W_AXIS_Y) {
			const Axis axis = widget == W_AXIS_X ? AXIS_X : AXIS_Y;
			DrawPlatform(r, axis);
			if (axis == _railstation.axis) DrawChoiceFrame(r);
		}
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const StationLook look{_railstation.look.sclass, static_cast<uint16_t>(row)};
		if (!IsStationLookAvailable(look.GetSpec())) {
			// Drawn before the name, which thus stays readable on top. OnRowClick refuses the same
			// rows.
			GfxFillRect(r.left - 1, r.top + 1, r.right + 1, r.bottom - 1, 0, FILL_CHECKER);
		}
		r.top += 3;
		DrawString(r, GetLookName(look), MarkRow(r.left - 1, r.right + 1, r.top, row == _railstation.look.index));
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		if (widget == W_LOOKS) resize->height = GetCharacterHeight(FS_NORMAL) + 4;
		// Goes through all classes, not just the chosen one, so that the window has room for the
		// longest name whichever class is picked later.
		for (const StationClassID sclass : GetClasses()) {
			if (widget == W_CLASS) MakeRoomFor(size, {padding.width, 0}, GetStationClassName(sclass));
			// The test of the widget stands in the loop's condition, so for other widgets the loop
			// does not run at all.
			for (unsigned i = 0; widget == W_LOOKS && i < GetNumCustomStations(sclass); i++) {
				MakeRoomFor(size, padding, GetLookName({sclass, static_cast<uint16_t>(i)}));
			}
		}
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CLASS) SetDParam(0, GetStationClassName(_railstation.look.sclass));
	}

	void OnRowClick(int, int row, int, int) override
	{
		const StationLook look{_railstation.look.sclass, static_cast<uint16_t>(row)};
		if (!IsStationLookAvailable(look.GetSpec())) return;
		_railstation.look = look;
		// Must follow the change of look, as it reads the refused sizes from _railstation.
		FitSizeToLook();
		this->AfterChoice();
	}

	void OnClick(Point, int widget, int) override
	{
		if (this->ClickCoverage(widget)) return;
		if (widget == W_CLASS) {
			this->ShowClasses();
		} else if (Choose(widget)) {
			this->AfterChoice();
		}
	}

	void OnDropdownSelect(int, int index) override
	{
		StationLook &look = _railstation.look;
		// Picking the class that is already chosen keeps the look and the scroll position. Another
		// class begins with its first look, at the top of the list.
		if (index != look.sclass) {
			look = {static_cast<StationClassID>(index), 0};
			this->vscroll.SetCount(GetNumCustomStations(look.sclass));
			this->vscroll.SetPosition(0);
			FitSizeToLook();
		}
		this->AfterChoice();
	}

private:
	static void DrawPlatform(const Rect &r, Axis axis)
	{
		DrawPixelInfo inside;
		// Nothing to draw when the button lies outside the area being painted. The edges of a Rect
		// are inclusive, hence the + 1.
		if (!FillDrawPixelInfo(&inside, r.left, r.top, r.right - r.left + 1, r.bottom - r.top + 1)) return;
		// While this object lives, drawing goes into the button, so the 32 and 16 below count from
		// its top left corner.
		const DrawInto button(inside);
		const StationLook &look = _railstation.look;
		// When the look draws nothing of its own, the ordinary station picture for the axis is
		// used.
		if (!DrawStationTile(32, 16, _cur_railtype, axis, look.sclass, look.index)) {
			StationPickerDrawSprite(32, 16, STATION_RAIL, _cur_railtype, INVALID_ROADTYPE, 2 + axis);
		}
	}

	void ShowChoice()
	{
		const auto &gui = _settings_client.gui;
		const StationSpec *spec = _railstation.look.GetSpec();
		const int spread = _settings_game.station.station_spread;
		this->SetWidgetLoweredState(W_AXIS_X, _railstation.axis == AXIS_X);
		this->SetWidgetLoweredState(W_AXIS_Y, _railstation.axis == AXIS_Y);
		this->SetWidgetLoweredState(W_DRAG, gui.station_dragdrop);
		// Button i stands for the number i + 1, and bit i of a look's masks refuses that number.
		// With a station spread of 2, the button for 3 (i = 2) is disabled whatever the look. In
		// drag mode no number is shown as pressed.
		for (int i = 0; i < MOST_BY_BUTTON; i++) {
			this->SetWidgetLoweredState(W_TRACKS + i, !gui.station_dragdrop && gui.station_numtracks == i + 1);
			this->SetWidgetLoweredState(W_LENGTH + i, !gui.station_dragdrop && gui.station_platlength == i + 1);
			const bool too_large = i + 1 > spread;
			this->SetWidgetDisabledState(
				W_TRACKS + i, too_large || (spec != nullptr && HasBit(spec->refused_platform_counts, i)));
			this->SetWidgetDisabledState(
				W_LENGTH + i, too_large || (spec != nullptr && HasBit(spec->refused_lengths, i)));
		}
	}

	/** Below the pointer: the whole station, or the tile where a drag begins. */
	static void MarkSize()
	{
		const auto &gui = _settings_client.gui;
		if (gui.station_dragdrop || _remove_button_clicked) {
			MarkStation(1, 1, CATCHMENT);
		} else if (_railstation.axis == AXIS_X) {
			// Platforms run along the axis: 3 tracks of length 5 mark 5 by 3 tiles on AXIS_X and 3
			// by 5 on AXIS_Y. BuildPlatforms reads a dragged area by the same rule.
			MarkStation(gui.station_platlength, gui.station_numtracks, CATCHMENT);
		} else {
			MarkStation(gui.station_numtracks, gui.station_platlength, CATCHMENT);
		}
	}

	static void FitSizeToLook()
	{
		auto &gui = _settings_client.gui;
		const StationSpec *spec = _railstation.look.GetSpec();
		// A dragged station does not use these numbers, so they may stay unfit meanwhile.
		// Switching drag mode off goes through Choose, which comes here again.
		if (spec == nullptr || gui.station_dragdrop) return;
		Allow(gui.station_numtracks, spec->refused_platform_counts);
		Allow(gui.station_platlength, spec->refused_lengths);
	}

	/** False when nothing was chosen. */
	static bool Choose(int widget)
	{
		auto &gui = _settings_client.gui;
		if (widget == W_AXIS_X || widget == W_AXIS_Y) {
			_railstation.axis = widget == W_AXIS_X ? AXIS_X : AXIS_Y;
			return true;
		}
		if (widget >= W_TRACKS && widget < W_LENGTH) {
			// Widget 5 gives 5 - 3 + 1 = 3 tracks. Choosing a number also ends drag mode, as the
			// numbers count only outside it.
			gui.station_numtracks = static_cast<uint8_t>(widget - W_TRACKS + 1);
			gui.station_dragdrop = false;
		} else if (widget >= W_LENGTH && widget < W_DRAG) {
			gui.station_platlength = static_cast<uint8_t>(widget - W_LENGTH + 1);
			gui.station_dragdrop = false;
		} else if (widget == W_DRAG) {
			gui.station_dragdrop = !gui.station_dragdrop;
		} else {
			return false;
		}
		// Has to come after the drag mode was changed, because in that mode it does nothing.
		FitSizeToLook();
		return true;
	}

	void ShowClasses()
	{
		DropDownList list;
		for (const StationClassID sclass : GetClasses()) {
			// The item carries the class's number, which comes back as the index in
			// OnDropdownSelect.
			list.push_back(std::make_unique<DropDownListStringItem>(GetStationClassName(sclass), sclass));
		}
		ShowDropDownList(this, std::move(list), _railstation.look.sclass, W_CLASS);
	}
};

} // namespace

void ShowRailStationPicker(ConstructionToolbar *toolbar) { OpenWindow<BuildRailStationWindow>(toolbar); }

/** As the player has chosen; but a platform over a straight track can only lie along it. */
static Axis GetAxisOn(TileIndex tile)
{
	const TrackBits tracks = IsPlainRailTile(tile) ? GetTrackBits(tile) : TRACK_BIT_NONE;
	// Only a single straight track decides. A crossing of both, a curve or a tile without plain
	// rail leaves the player's choice.
	if (tracks != TRACK_BIT_X && tracks != TRACK_BIT_Y) return _railstation.axis;
	return tracks == TRACK_BIT_X ? AXIS_X : AXIS_Y;
}

static void BuildRailStation(TileIndex tile, Axis axis, uint8_t platforms, uint8_t length)
{
	const RailStationToBuild station{.rail_type = _cur_railtype,
		.axis = axis,
		.platforms = platforms,
		.length = length,
		.look = _railstation.look,
		.join = {.adjacent = _ctrl_pressed}};
	// Both ways of building end here. The station to join may have to be asked for first, which
	// needs the area that the new one would cover.
	ShowSelectStationIfNeeded(
		ForAnyStation(tile, station, CMD_BUILD_RAIL_STATION | CMD_MSG(TXT_ERROR_CANT_BUILD_RAIL_STATION), CcStation),
		station.GetArea(tile));
}

static void BuildPlatforms(const Drag &drag)
{
	const TileArea area(drag.start, drag.end);
	// The axis is judged on the tile where the drag began, while the station is placed from the
	// area's own corner, whichever way the player dragged. On AXIS_X an area 6 wide and 2 high
	// becomes 2 platforms of length 6.
	const Axis axis = GetAxisOn(drag.start);
	if (axis == AXIS_X) {
		BuildRailStation(area.tile, axis, area.h, area.w);
	} else {
		BuildRailStation(area.tile, axis, area.w, area.h);
	}
}

void RemovePlatforms(const Drag &drag, Command<PlatformsToRemove> command)
{
	// The two ends are opposite corners of the area. Rails are left lying unless Ctrl is held when
	// the drag ends.
	DoCommandP(drag.end, PlatformsToRemove{.end = drag.start, .keep_rail = !_ctrl_pressed}, command, CcPlaySound1E);
}

static void RemoveStationParts(const Drag &drag)
{
	RemovePlatforms(drag, CMD_REMOVE_FROM_RAIL_STATION | CMD_MSG(TXT_ERROR_CANT_REMOVE_STATION_PART));
}

void PlaceRail_Station(TileIndex tile)
{
	const auto &gui = _settings_client.gui;
	// Removal goes before drag mode, so with the remove button pressed no station is built,
	// whatever the settings say. It is not held to the station spread, which limits only building.
	if (_remove_button_clicked) {
		VpStartPlaceSizing(tile, PLACE_AREA_CAPPED, RemoveStationParts);
		VpSetPlaceSizingLimit(-1);
	} else if (gui.station_dragdrop) {
		VpStartPlaceSizing(tile, PLACE_AREA_CAPPED, BuildPlatforms);
		VpSetPlaceSizingLimit(_settings_game.station.station_spread);
	} else {
		// The chosen axis is taken as it is; only a dragged station follows the track below it.
		BuildRailStation(tile, _railstation.axis, gui.station_numtracks, gui.station_platlength);
	}
}

/** Who builds looks of his own places several; then the tool stays. */
void CcStation(const CommandCost &result, const CommandContainer &command)
{
	if (result.Failed()) return;
	SndPlayTileFx(SND_CONSTRUCTION_RAIL, command.tile);
	// Looks at what was ordered, not at the present choice, which the player may have changed
	// before the result came.
	const auto station = ReadCommand(command, CMD_BUILD_RAIL_STATION);
	if (!station.has_value()) return;
	if (station->look.sclass == STAT_CLASS_DFLT && station->look.index == 0) PutAwayAfterUse(PlaceRail_Station);
}
