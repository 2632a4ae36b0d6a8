/**
 * The landscaping window of the scenario editor.
 */
#include <algorithm>

#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/editor.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/gfx_func.h"
#include "grid/tilearea_type.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/terraform_gui.h"
#include "gui/worldgen/genworld_gui.h"
#include "map/terraform.h"
#include "settings/game_rules.h"
#include "sound/sound_func.h"
#include "window/error.h"
#include "window/query.h"
#include "worldgen/editor.h"

using namespace widgets;

namespace {

// Shapes the land of a scenario with tools from a table, beside buttons that are no tools. OnClick
// deals with size, new scenario and reset itself and leaves the rest to ConstructionToolbar. The
// arrows change `_terraform_size`, which OnPaint passes to the tile cursor, DrawArea pictures and
// CommonRaiseLowerBigLand applies. Land is moved by commands, while desert, rocks, lighthouses and
// transmitters are set directly. The widgets from W_DEMOLISH to W_TRANSMITTER must keep the order
// of the rows in `_buttons`.
enum EditorTerraformWidgets {
	W_AREA_SIZE, ///< a picture of it
	W_DEMOLISH,
	W_LOWER,
	W_RAISE,
	W_LEVEL,
	W_ROCKS,
	W_LIGHTHOUSE_DESERT,
	W_TRANSMITTER,
	W_LARGER,
	W_SMALLER,
	W_NEW_SCENARIO,
	W_RESET,
};

constexpr unsigned LARGEST_AREA = 8;
// ChangeSize keeps it from 1 to LARGEST_AREA. It lives outside the window, so the size is still
// there when the window is opened again.
unsigned _terraform_size = 1; ///< how many tiles along each side are raised or lowered at once

constexpr MinSize BUTTON{22, 22};

constexpr Widgets _nested_scen_edit_land_gen_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_EDITOR_LAND_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{
		Row{
			Padding{2, 2, 7, 2},
			Spacer{Fill{1, 0}},
			ImageButton{W_DEMOLISH, COLOUR_GREY, SPR_ICON_DEMOLISH, TXT_COMMON_TIP_DEMOLISH, BUTTON},
			ImageButton{W_LOWER, COLOUR_GREY, SPR_ICON_LOWER_LAND, TXT_EDITOR_LAND_TIP_LOWER, BUTTON},
			ImageButton{W_RAISE, COLOUR_GREY, SPR_ICON_RAISE_LAND, TXT_EDITOR_LAND_TIP_RAISE, BUTTON},
			ImageButton{W_LEVEL, COLOUR_GREY, SPR_ICON_LEVEL_LAND, TXT_LAND_TOOLBAR_TIP_LEVEL, BUTTON},
			ImageButton{W_ROCKS, COLOUR_GREY, SPR_ICON_ROCKS, TXT_EDITOR_LAND_TIP_ROCKS, BUTTON},
			ImageButton{
				W_LIGHTHOUSE_DESERT, COLOUR_GREY, SPR_ICON_LIGHTHOUSE_DESERT, TXT_EDITOR_LAND_TIP_LIGHTHOUSE, BUTTON},
			ImageButton{
				W_TRANSMITTER, COLOUR_GREY, SPR_ICON_TRANSMITTER, TXT_EDITOR_LAND_TIP_TRANSMITTER, MinSize{23, 22}},
			Spacer{Fill{1, 0}},
		},
		Row{
			Spacer{Fill{1, 0}},
			Empty{W_AREA_SIZE, MinSize{59, 31}},
			Spacer{Fill{1, 0}},
			Column{
				Spacer{Fill{0, 1}},
				ImageButton{W_LARGER, COLOUR_GREY, SPR_ARROW_DOWN_UP + 1, TXT_EDITOR_LAND_TIP_LARGER, MinSize{12, 12}},
				Spacer{MinSize{0, 1}},
				ImageButton{W_SMALLER, COLOUR_GREY, SPR_ARROW_DOWN_UP, TXT_EDITOR_LAND_TIP_SMALLER, MinSize{12, 12}},
				Spacer{Fill{0, 1}},
			},
			Spacer{MinSize{2, 0}},
		},
		Spacer{MinSize{0, 6}},
		TextButton{W_NEW_SCENARIO, COLOUR_GREY, TXT_EDITOR_LAND_BUTTON_NEW, TXT_EDITOR_LAND_TIP_NEW, MinSize{160, 12},
			Fill{1, 0}, Padding{0, 2, 0, 2}},
		TextButton{W_RESET, COLOUR_GREY, TXT_EDITOR_LAND_BUTTON_RESET, TXT_EDITOR_LAND_TIP_RESET, MinSize{160, 12},
			Fill{1, 0}, Padding{1, 2, 2, 2}},
	},
};

constexpr WindowDesc _scen_edit_land_gen_desc{
	.cls = WCL_SCEN_LAND_GEN,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_scen_edit_land_gen_widgets,
};

/* The tools. */

/** Moves the lowest corners of the area up, or the highest down; what can't move stays. */
void MoveArea(const TileArea &area, bool up)
{
	const auto height = [](TileIndex tile) { return TileHeight(tile); };
	// The extreme must be known for the whole area before anything moves. Raising heights 2, 2, 3
	// and 5 finds 2 and lifts only the first two, which gives 3, 3, 3 and 5; the next click lifts
	// three corners to 4. Repeated clicks thus flatten the area before it moves as a whole.
	unsigned extreme = height(area.tile);
	for (const TileIndex tile : area) extreme = up ? std::min(extreme, height(tile)) : std::max(extreme, height(tile));
	for (const TileIndex tile : area) {
		// Sent without caption or callback, because the caller has already played one sound for
		// the whole area.
		if (height(tile) == extreme) DoCommandP(tile, CornersToMove{SLOPE_N, up}, CMD_TERRAFORM_LAND);
	}
}

void CommonRaiseLowerBigLand(TileIndex tile, bool up)
{
	// A single tile gets a caption and CcTerraform, so a failure is explained and marked on the
	// map; larger areas do without both.
	if (_terraform_size == 1) {
		const StringID caption = up ? TXT_ERROR_CANT_RAISE_LAND : TXT_ERROR_CANT_LOWER_LAND;
		DoCommandP(tile, CornersToMove{SLOPE_N, up}, CMD_TERRAFORM_LAND | CMD_MSG(caption), CcTerraform);
		return;
	}
	// Played before anything is moved, and so also heard when no corner can move.
	SndPlayTileFx(SND_CONSTRUCTION_LAND, tile);
	// The clicked tile is the corner with the lowest coordinates: size 4 at column 10 reaches
	// column 13. At the far edges the area is cut off at the last column and row.
	const TileIndex last = TileXY(
		std::min(TileX(tile) + _terraform_size - 1, MapMaxX()), std::min(TileY(tile) + _terraform_size - 1, MapMaxY()));
	MoveArea(TileArea(tile, last), up);
}

void PlaceProc_RaiseBigLand(TileIndex tile) { CommonRaiseLowerBigLand(tile, true); }
void PlaceProc_LowerBigLand(TileIndex tile) { CommonRaiseLowerBigLand(tile, false); }

void PlaceObjectOfNobody(TileIndex tile, UnmovableType type)
{
	// No command is sent: the outcome is known at once, so sound and error message are dealt with
	// here and not in a callback.
	const CommandCost placed = PlaceUnmovable(tile, type);
	if (placed.Succeeded()) {
		SndPlayTileFx(SND_CONSTRUCTION_LAND, tile);
	} else {
		ShowErrorMessage(placed.GetErrorMessage(), INVALID_STRING_ID, TileX(tile) * TILE_SIZE, TileY(tile) * TILE_SIZE);
	}
}

void PlaceProc_Transmitter(TileIndex tile) { PlaceObjectOfNobody(tile, UNMOVABLE_TRANSMITTER); }
void PlaceProc_LightHouse(TileIndex tile) { PlaceObjectOfNobody(tile, UNMOVABLE_LIGHTHOUSE); }

bool HasDeserts() { return GetClimate() == CLIMATE_TROPIC; }

void PlaceProc_DesertLightHouse(TileIndex tile)
{
	// One button holds two tools. In the tropics the click begins a drag that ends in
	// CreateDesert; elsewhere it places a lighthouse at once. The window's constructor chooses the
	// tip by the same test.
	if (HasDeserts()) {
		VpStartPlaceSizing(tile, PLACE_AREA, CreateDesert);
	} else {
		PlaceProc_LightHouse(tile);
	}
}

/** By the number of the button, from W_DEMOLISH on. */
constexpr ConstructionButton _buttons[] = {
	{'D', ANIMCURSOR_DEMOLISH, HLS_AREA, DragFor<PLACE_AREA, DemolishArea>},
	{'Q', ANIMCURSOR_LOWERLAND, HLS_POINT, PlaceProc_LowerBigLand},
	{'W', ANIMCURSOR_RAISELAND, HLS_POINT, PlaceProc_RaiseBigLand},
	{'E', SPR_CURSOR_LEVEL_LAND, HLS_POINT, DragFor<PLACE_AREA, LevelArea>},
	{'R', SPR_CURSOR_ROCKS, HLS_AREA, DragFor<PLACE_AREA, CreateRocks>},
	{'T', SPR_CURSOR_LIGHTHOUSE_DESERT, HLS_AREA, PlaceProc_DesertLightHouse},
	{'Y', SPR_CURSOR_TRANSMITTER, HLS_AREA, PlaceProc_Transmitter},
};

void ResetLandscapeConfirmationCallback(Window *, bool confirmed)
{
	// The callback also hears of a refusal, so the answer must be checked before companies are
	// removed.
	if (!confirmed) return;
	RemoveAllCompanies();
	MarkWholeScreenDirty();
}

/** A dot for each tile of the area, which grows in turns at its lower and upper end. */
void DrawArea(const Rect &r, int size)
{
	const int x = (r.left + r.right + 1) / 2;
	// Whole-number division moves the top up only at every second size: sizes 1 to 3 begin 2
	// pixels above the middle, 4 and 5 begin 4 higher, and 8 begins 12 higher. `size` must be
	// signed, or size 1 would wrap round in `size - 2`.
	const int top = (r.top + r.bottom + 1) / 2 - 2 - (size - 2) / 2 * 4;
	for (int row = 0; row < size; row++) {
		for (int column = 0; column < size; column++) {
			// A step along a row goes 4 right and 2 down, a step to the next row 4 left and 2
			// down, so the square appears as a diamond, like tiles on the map.
			DrawSprite(SPR_AREA_DOT, 0, x + (column - row) * 4, top + (column + row) * 2);
		}
	}
}

struct ScenarioEditorLandscapeGenerationWindow : ConstructionToolbar {
	ScenarioEditorLandscapeGenerationWindow(const WindowDesc &desc, int number)
		: ConstructionToolbar(_buttons, W_DEMOLISH)
	{
		this->CreateNestedTree(desc);
		// Comes between making and finishing the tree, so the window starts with the tip that
		// suits the climate.
		if (HasDeserts()) this->GetWidget<NWidgetCore>(W_LIGHTHOUSE_DESERT)->tooltip = TXT_EDITOR_LAND_TIP_DESERT;
		this->FinishInitNested(desc, number);
	}

	void OnPaint() override
	{
		// Set at each paint because the size may change while the tool is in hand: ChangeSize
		// leaves the cursor alone, and the SetDirty after it leads here.
		if (this->IsWidgetLowered(W_LOWER) || this->IsWidgetLowered(W_RAISE)) {
			SetTileSelectSize(_terraform_size, _terraform_size);
		}
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_AREA_SIZE) DrawArea(r, _terraform_size);
	}

	void OnClick(Point pt, int widget, int click_count) override
	{
		switch (widget) {
			case W_LARGER:
			case W_SMALLER:
				this->HandleButtonClick(widget);
				ChangeSize(widget == W_LARGER ? 1 : -1);
				this->SetDirty();
				break;
			case W_NEW_SCENARIO:
				this->HandleButtonClick(widget);
				ShowCreateScenario();
				break;
			case W_RESET:
				ShowQuery(TXT_EDITOR_LAND_RESET_CAPTION, TXT_EDITOR_LAND_RESET_QUESTION, nullptr,
					ResetLandscapeConfirmationCallback);
				break;
			default: this->ConstructionToolbar::OnClick(pt, widget, click_count); break;
		}
	}

	void OnTimeout() override
	{
		// Raises the buttons that OnClick pressed through HandleButtonClick. Those of tools must
		// not be listed, since a lowered one shows which tool is in hand.
		this->SetWidgetsLoweredState(false, W_LARGER, W_SMALLER, W_NEW_SCENARIO);
		this->SetDirty();
	}

private:
	static void ChangeSize(int by)
	{
		const unsigned size = _terraform_size + by;
		// From 1 a step down gives 0, and from 8 a step up gives 9; both are turned down without a
		// sound, and the size stays.
		if (size < 1 || size > LARGEST_AREA) return;
		_terraform_size = size;
		SndPlayFx(SND_CLICK);
	}
};

} // namespace

void ShowEditorTerraformToolbar()
{
	AllocateWindowDescFront<ScenarioEditorLandscapeGenerationWindow>(_scen_edit_land_gen_desc, 0);
}

void ShowEditorTerraformToolbarWithTool(char32_t key, uint16_t keycode)
{
	if (FindWindowById(WCL_SCEN_LAND_GEN, 0) == nullptr) ShowEditorTerraformToolbar();
	// Looks again, as the window may have been opened just now. The key then goes the same way as
	// one pressed in the window, so a key that no row has takes no tool.
	if (Window *w = FindWindowById(WCL_SCEN_LAND_GEN, 0)) w->OnKeyPress(key, keycode);
}
