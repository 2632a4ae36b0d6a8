/** The window that turns new depots on land: a picture for each side on which they can open. */
#include "gui/construction/depot_picker.h"

#include "catalogue/sounds.h"
#include "gui/construction/construction_toolbar.h"
#include "sound/sound_func.h"
#include "window/draw.h"

using namespace widgets;

namespace {

// Shows a picture for each side and writes the player's pick straight into the caller's variable,
// through the reference in DepotPicker. Widget numbers below DIAGDIR_END are the directions
// themselves, so a cast turns one into the other, and the caption takes the first number after
// them.
constexpr int W_CAPTION = DIAGDIR_END;
constexpr int ROOF = 10; ///< those of trams have high ones
constexpr MinSize DEPOT{66, 50 + ROOF};

/** The number of a picture is the direction. */
constexpr Widgets _nested_build_depot_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{Index{W_CAPTION}}},
	Panel{
		Spacer{MinSize{0, 3}},
		RowLTR{
			Spacer{MinSize{3, 0}, Fill{1, 0}},
			Column{
				Spacing{0, 2, 0},
				Panel{DIAGDIR_NW, COLOUR_GREY, DEPOT, Fill{0, 0}},
				Panel{DIAGDIR_SW, COLOUR_GREY, DEPOT, Fill{0, 0}},
			},
			Spacer{MinSize{2, 0}},
			Column{
				Spacing{0, 2, 0},
				Panel{DIAGDIR_NE, COLOUR_GREY, DEPOT, Fill{0, 0}},
				Panel{DIAGDIR_SE, COLOUR_GREY, DEPOT, Fill{0, 0}},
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

struct DepotPickerWindow : PickerWindowBase {
	DepotPickerWindow(Window *toolbar, const DepotPicker &picker) : PickerWindowBase(toolbar), picker(picker)
	{
		// The tree is made first and finished later, so that the caller's caption and tips are in
		// place before the window is initialised.
		this->CreateNestedTree(_build_depot_desc);
		this->GetWidget<NWidgetCore>(W_CAPTION)->data = picker.caption;
		for (DiagDirection exit = DIAGDIR_NE; exit < DIAGDIR_END; ++exit) {
			this->GetWidget<NWidgetCore>(exit)->tooltip = picker.tip;
		}
		this->FinishInitNested(_build_depot_desc, picker.transport);
		this->SetWidgetLoweredState(picker.exit, true);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		// The picture starts ROOF pixels below the top: of a panel 60 high, 50 are for the depot
		// and 10 for what rises above it.
		if (widget < DIAGDIR_END) this->picker.draw(r.left - 1, r.top + ROOF, static_cast<DiagDirection>(widget));
		if (widget == this->picker.exit) DrawChoiceFrame(r);
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget < 0 || widget >= DIAGDIR_END) return;
		// The old picture must rise before `exit` changes, since `exit` is the only record of
		// which one is pressed.
		this->SetWidgetLoweredState(this->picker.exit, false);
		this->picker.exit = static_cast<DiagDirection>(widget);
		this->SetWidgetLoweredState(this->picker.exit, true);
		SndPlayFx(SND_CLICK);
		this->SetDirty();
	}

	// A copy of the struct, but its `exit` still refers to the caller's variable, which must
	// outlive the window.
	DepotPicker picker;
};

} // namespace

void ShowDepotPicker(ConstructionToolbar *toolbar, const DepotPicker &picker)
{
	OpenWindow<DepotPickerWindow>(toolbar, picker);
}
