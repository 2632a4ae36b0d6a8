/** The tool that builds ship depots, and the window that turns them. */
#include "catalogue/sounds.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/ship.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/water_tools.h"
#include "map/water.h"
#include "sound/sound_func.h"
#include "window/draw.h"
#include "worldgen/reset.h"

using namespace widgets;

// Lets the player choose which way a ship depot lies and then builds it. `_ship_depot_direction`
// links the two halves: the window writes it in `Choose`, and `PlaceDocks_Depot` sends it along
// with the command. It outlives the window, so a reopened picker starts from the last choice until
// `InitializeDockGui` puts it back to AXIS_X.
Axis _ship_depot_direction = AXIS_X;

namespace {

constexpr MinSize DEPOT{98, 70};

/** The number of a widget is the axis. */
constexpr Widgets _nested_build_docks_depot_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_SHIP_DEPOT_PICKER_CAPTION}},
	Panel{
		Spacer{MinSize{0, 3}},
		RowLTR{
			Spacer{MinSize{3, 0}, Fill{1, 0}},
			Panel{AXIS_X, COLOUR_GREY, DEPOT, Fill{0, 0}, Tip{TXT_SHIP_DEPOT_PICKER_TIP}},
			Spacer{MinSize{2, 0}},
			Panel{AXIS_Y, COLOUR_GREY, DEPOT, Fill{0, 0}, Tip{TXT_SHIP_DEPOT_PICKER_TIP}},
			Spacer{MinSize{3, 0}, Fill{1, 0}},
		},
		Spacer{MinSize{0, 3}},
	},
};

constexpr WindowDesc _build_docks_depot_desc{
	.cls = WCL_BUILD_DEPOT,
	.parent_cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_docks_depot_widgets,
};

struct BuildDocksDepotWindow : PickerWindowBase {
	explicit BuildDocksDepotWindow(Window *toolbar) : PickerWindowBase(toolbar)
	{
		this->InitNested(_build_docks_depot_desc, TRANSPORT_WATER);
		this->Choose(_ship_depot_direction);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == AXIS_X) {
			// A depot is drawn as two halves, parts 0 and 1 for AXIS_X and 2 and 3 for AXIS_Y. The
			// upper half comes first, so that the lower one, 16 pixels further down, may overlap
			// it.
			DrawShipDepotSprite(r.left + 64, r.top + 20, 0);
			DrawShipDepotSprite(r.left + 32, r.top + 36, 1);
		} else if (widget == AXIS_Y) {
			DrawShipDepotSprite(r.left + 32, r.top + 20, 2);
			DrawShipDepotSprite(r.left + 64, r.top + 36, 3);
		}
		if (widget == _ship_depot_direction) DrawChoiceFrame(r);
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget < 0) return;
		this->Choose(static_cast<Axis>(widget));
		SndPlayFx(SND_CLICK);
	}

private:
	void Choose(Axis axis)
	{
		// The old button must be raised before the variable changes, as the variable is what tells
		// which one it was.
		this->SetWidgetLoweredState(_ship_depot_direction, false);
		_ship_depot_direction = axis;
		this->SetWidgetLoweredState(axis, true);
		// The marked area follows the axis: 2 by 1 tiles along X, 1 by 2 along Y.
		SetTileSelectSize(axis == AXIS_X ? 2 : 1, axis == AXIS_X ? 1 : 2);
		this->SetDirty();
	}
};

} // namespace

void InitializeDockGui() { _ship_depot_direction = AXIS_X; }

void PlaceDocks_Depot(TileIndex tile)
{
	DoCommandP(tile, ShipDepotToBuild{_ship_depot_direction},
		CMD_BUILD_SHIP_DEPOT | CMD_MSG(TXT_ERROR_CANT_BUILD_SHIP_DEPOT), CcBuildDocks);
}

void ShowShipDepotPicker(ConstructionToolbar *toolbar) { OpenWindow<BuildDocksDepotWindow>(toolbar); }
