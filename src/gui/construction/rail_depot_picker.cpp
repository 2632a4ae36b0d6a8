/**
 * The tool that builds train depots, and the window that turns them.
 */
#include "catalogue/sounds.h"
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/rail_tools.h"
#include "rail/rail_cmd.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "settings/settings_type.h"
#include "sound/sound_func.h"

using namespace widgets;

DiagDirection _build_depot_direction = DIAGDIR_NW;

namespace {

constexpr MinSize DEPOT{66, 50};

/** The number of a widget is the direction. */
constexpr Widgets _nested_build_depot_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_RAIL_DEPOT_PICKER_CAPTION}},
	Panel{
		Spacer{MinSize{0, 3}},
		RowLTR{
			Spacer{MinSize{3, 0}, Fill{1, 0}},
			Column{
				Spacing{0, 2, 0},
				Panel{DIAGDIR_NW, COLOUR_GREY, DEPOT, Fill{0, 0}, Tip{TXT_RAIL_DEPOT_PICKER_TIP}},
				Panel{DIAGDIR_SW, COLOUR_GREY, DEPOT, Fill{0, 0}, Tip{TXT_RAIL_DEPOT_PICKER_TIP}},
			},
			Spacer{MinSize{2, 0}},
			Column{
				Spacing{0, 2, 0},
				Panel{DIAGDIR_NE, COLOUR_GREY, DEPOT, Fill{0, 0}, Tip{TXT_RAIL_DEPOT_PICKER_TIP}},
				Panel{DIAGDIR_SE, COLOUR_GREY, DEPOT, Fill{0, 0}, Tip{TXT_RAIL_DEPOT_PICKER_TIP}},
			},
			Spacer{MinSize{3, 0}, Fill{1, 0}},
		},
		Spacer{MinSize{0, 3}},
	},
};

constexpr WindowDesc _build_depot_desc{
	.cls = WCL_BUILD_DEPOT,
	.parent_cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_depot_widgets,
};

struct BuildRailDepotWindow : PickerWindowBase {
	explicit BuildRailDepotWindow(Window *toolbar) : PickerWindowBase(toolbar)
	{
		this->InitNested(_build_depot_desc, TRANSPORT_RAIL);
		this->SetWidgetLoweredState(_build_depot_direction, true);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		DrawTrainDepotSprite(r.left - 1, r.top, static_cast<DiagDirection>(widget), _cur_railtype);
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget < 0) return;
		this->SetWidgetLoweredState(_build_depot_direction, false);
		_build_depot_direction = static_cast<DiagDirection>(widget);
		this->SetWidgetLoweredState(_build_depot_direction, true);
		SndPlayFx(SND_CLICK);
		this->SetDirty();
	}
};

/** A piece that leads from the track in front of a depot to its door, if one of some pieces is there. */
struct DepotAccess {
	TrackBits where;
	Track piece;
};

/** By the depot's direction. */
constexpr DepotAccess _place_depot_extra[DIAGDIR_END][3] = {
	{{TRACK_BIT_Y | TRACK_BIT_UPPER, TRACK_LEFT}, {TRACK_BIT_UPPER | TRACK_BIT_RIGHT, TRACK_X},
		{TRACK_BIT_Y | TRACK_BIT_RIGHT, TRACK_LOWER}},
	{{TRACK_BIT_X | TRACK_BIT_RIGHT, TRACK_UPPER}, {TRACK_BIT_LOWER | TRACK_BIT_RIGHT, TRACK_Y},
		{TRACK_BIT_X | TRACK_BIT_LOWER, TRACK_LEFT}},
	{{TRACK_BIT_Y | TRACK_BIT_LEFT, TRACK_UPPER}, {TRACK_BIT_LOWER | TRACK_BIT_LEFT, TRACK_X},
		{TRACK_BIT_Y | TRACK_BIT_LOWER, TRACK_RIGHT}},
	{{TRACK_BIT_X | TRACK_BIT_UPPER, TRACK_RIGHT}, {TRACK_BIT_UPPER | TRACK_BIT_LEFT, TRACK_Y},
		{TRACK_BIT_X | TRACK_BIT_LEFT, TRACK_LOWER}},
};

} // namespace

void PlaceRail_Depot(TileIndex tile)
{
	DoCommandP(tile, TrainDepotToBuild{_cur_railtype, _build_depot_direction}.Pack(),
		CMD_BUILD_TRAIN_DEPOT | CMD_MSG(TXT_ERROR_CANT_BUILD_TRAIN_DEPOT), CcRailDepot);
}

void ShowDepotPicker(ConstructionToolbar *toolbar) { OpenWindow<BuildRailDepotWindow>(toolbar); }

/** Joins the depot to the track before it, with rails of its own type: the player may have chosen others by now. */
void CcRailDepot(const CommandCost &result, TileIndex tile, uint32_t p1, uint32_t p2)
{
	if (result.Failed()) return;
	SndPlayTileFx(SND_CONSTRUCTION_RAIL, tile);
	PutAwayAfterUse(PlaceRail_Depot);

	const TrainDepotToBuild depot = TrainDepotToBuild::Unpack(p1, p2);
	const TileIndex front = TileAddWrap(tile, _tileoffs_by_diagdir[depot.exit]);
	if (front == INVALID_TILE || !IsPlainRailTile(front)) return;
	for (const DepotAccess &access : _place_depot_extra[depot.exit]) {
		if ((GetTrackBits(front) & access.where) == 0) continue;
		DoCommandP(front, TrackPiece{access.piece, depot.rail_type}.Pack(), CMD_BUILD_SINGLE_RAIL);
	}
}
