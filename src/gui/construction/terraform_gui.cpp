/**
 * The landscaping toolbar.
 */
#include "gui/construction/terraform_gui.h"

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/tree_gui.h"
#include "gui/map/sign_tool.h"
#include "text/language.h"

using namespace widgets;

namespace {

// Provides the landscaping toolbar, alone or docked beside another window. `_buttons` ties each
// button to a key, a cursor and what it does, and the base class `ConstructionToolbar` is given
// that table. Most tools drag an area and hand it to a function such as `LowerArea`; others act on
// one tile or open a window. It opens only for a valid local company.
enum TerraformToolbarWidgets {
	// These numbers are also the places in `_buttons`, so both must change together: W_DEMOLISH is
	// 3, as is the entry with the key 'D'.
	W_LOWER_LAND,
	W_RAISE_LAND,
	W_LEVEL_LAND,
	W_DEMOLISH,
	W_BUY_LAND,
	W_PLANT_TREES,
	W_PLACE_SIGN,
};

constexpr Widgets _nested_terraform_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_LAND_TOOLBAR_CAPTION}, StickyBox{}},
	Row{
		ToolButton(W_LOWER_LAND, SPR_ICON_LOWER_LAND, TXT_LAND_TOOLBAR_TIP_LOWER),
		ToolButton(W_RAISE_LAND, SPR_ICON_RAISE_LAND, TXT_LAND_TOOLBAR_TIP_RAISE),
		ToolButton(W_LEVEL_LAND, SPR_ICON_LEVEL_LAND, TXT_LAND_TOOLBAR_TIP_LEVEL),
		Panel{MinSize{4, 22}},
		ToolButton(W_DEMOLISH, SPR_ICON_DEMOLISH, TXT_COMMON_TIP_DEMOLISH),
		ToolButton(W_BUY_LAND, SPR_ICON_BUY_LAND, TXT_LAND_TOOLBAR_TIP_BUY),
		ToolButton(W_PLANT_TREES, SPR_ICON_TREES, TXT_LAND_TOOLBAR_TIP_TREES),
		ToolButton(W_PLACE_SIGN, SPR_ICON_SIGN, TXT_LAND_TOOLBAR_TIP_SIGN),
	},
};

constexpr WindowDesc _terraform_desc{
	.default_pos = WPOS_MANUAL,
	.cls = WCL_SCEN_LAND_GEN,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_terraform_widgets,
};

void PlaceProc_BuyLand(TileIndex tile)
{
	// Land is bought for the clicked tile alone, so the command gets no further data.
	DoCommandP(tile, {}, CMD_PURCHASE_LAND_AREA | CMD_MSG(TXT_ERROR_CANT_BUY_LAND), CcPlaySound1E);
}

/** By the number of the button. */
constexpr ConstructionButton _buttons[] = {
	{'Q', ANIMCURSOR_LOWERLAND, HLS_POINT, DragFor<PLACE_AREA, LowerArea>},
	{'W', ANIMCURSOR_RAISELAND, HLS_POINT, DragFor<PLACE_AREA, RaiseArea>},
	{'E', SPR_CURSOR_LEVEL_LAND, HLS_POINT, DragFor<PLACE_AREA, LevelArea>},
	{'D', ANIMCURSOR_DEMOLISH, HLS_AREA, DragFor<PLACE_AREA, DemolishArea>},
	{'U', SPR_CURSOR_BUY_LAND, HLS_AREA, PlaceProc_BuyLand},
	{.keycode = 'I', .action = [](ConstructionToolbar *) { ShowBuildTreesToolbar(); }},
	{'O', SPR_CURSOR_SIGN, HLS_AREA, PlaceProc_Sign},
};

struct TerraformToolbarWindow : ConstructionToolbar {
	TerraformToolbarWindow(const WindowDesc &desc, int number) : ConstructionToolbar(_buttons)
	{
		this->InitNested(desc, number);
	}

	/** There is room for another construction toolbar above it. */
	Point OnInitialPosition(const WindowDesc &, int sm_width, int sm_height, int) override
	{
		Point pt = GetToolbarAlignedWindowPosition(sm_width);
		// One toolbar height further down; `DockBeside` takes this step back when the place above
		// is wanted after all.
		pt.y += sm_height;
		return pt;
	}

	/** Bridges and stations that wait for a choice aren't this toolbar's. */
	void OnPlaceObjectAbort() override { this->RaiseButtons(); }
};

/** The toolbar right below the main one, and the other window beside it. */
void DockBeside(Window *toolbar, Window *link)
{
	// Undoes the extra height from `OnInitialPosition`. It must come before `link` is placed,
	// which copies this top.
	toolbar->top -= toolbar->height;
	toolbar->SetDirty();

	// Marked dirty before and after the move, so that both the place it leaves and the one it
	// takes are redrawn.
	link->SetDirty();
	// The window goes to the left of the toolbar, or to the right for languages read from right to
	// left. With the toolbar at 400 and 150 wide, a window 200 wide lands at 200, or at 550.
	link->left = toolbar->left + (IsRightToLeft() ? toolbar->width : -link->width);
	link->top = toolbar->top;
	link->SetDirty();
}

} // namespace

Window *ShowTerraformToolbar(Window *link)
{
	if (!Company::IsValidID(_local_company)) return nullptr;
	if (link == nullptr) return AllocateWindowDescFront<TerraformToolbarWindow>(_terraform_desc, 0);

	// A toolbar that is already open may have been moved, so it is closed and a new one starts
	// from the known position that `DockBeside` relies on.
	DeleteWindowById(WCL_SCEN_LAND_GEN, 0);
	Window *toolbar = OpenWindow<TerraformToolbarWindow>(_terraform_desc, 0);
	DockBeside(toolbar, link);
	return toolbar;
}

void ShowTerraformToolbarWithTool(char32_t key, uint16_t keycode)
{
	Window *w = FindWindowById(WCL_SCEN_LAND_GEN, 0);
	// The key works without the toolbar being open: it is opened first and then handles the key.
	// It stays null without a valid company, and the key is dropped.
	if (w == nullptr) w = ShowTerraformToolbar();
	if (w != nullptr) w->OnKeyPress(key, keycode);
}
