/** The window that plants trees: of one kind, or of all that grow in the climate. */
#include "gui/construction/tree_gui.h"

#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/tree.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "gui/worldgen/replace_scenario.h"
#include "map/tree.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "sound/sound_func.h"
#include "viewport/tilehighlight.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Plants trees over a dragged area, or in the scenario editor all over the map at random. Buttons
// 0 to 11 stand for places in the climate's own range of tree types, which `GetTypeOf` turns into
// a type. A click stores that type in the window and picks up the tree cursor; `OnPlaceObject`
// then starts the drag, and `Plant` sends the command when it ends. TREE_INVALID has two uses: a
// button without a tree, and a mixture of kinds as the stored type.
constexpr int KINDS = 12;
constexpr int MOST_TILES = 20; ///< along each side of an area

/** The widgets before these are the kinds. */
enum BuildTreesWidgets { W_RANDOM_KIND = KINDS, W_RANDOM_TREES };

template <int NUMBER>
constexpr auto KIND = Panel{Index{NUMBER}, COLOUR_GREY, MinSize{38, 46}, Fill{0, 0}, Tip{TXT_TREE_WINDOW_TIP_TYPE}};

// Starting from 0, 4 and 8, three of these rows number the buttons 0 to 11, which is where KINDS
// comes from.
template <int FIRST>
constexpr auto KINDS_IN_ROW = Row{Spacer{Fill{1, 0}}, KIND<FIRST>, Spacer{MinSize{1, 0}}, KIND<FIRST + 1>,
	Spacer{MinSize{1, 0}}, KIND<FIRST + 2>, Spacer{MinSize{1, 0}}, KIND<FIRST + 3>, Spacer{Fill{1, 0}}};

constexpr Widgets _nested_build_trees_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_TREE_WINDOW_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{
		Column{
			Padding{2},
			Spacing{0, 1, 0},
			KINDS_IN_ROW<0>,
			KINDS_IN_ROW<4>,
			KINDS_IN_ROW<8>,
			TextButton{W_RANDOM_KIND, COLOUR_GREY, TXT_TREE_WINDOW_BUTTON_RANDOM_TYPE, TXT_TREE_WINDOW_TIP_RANDOM_TYPE,
				MinSize{155, 12}, Fill{1, 0}},
			TextButton{W_RANDOM_TREES, COLOUR_GREY, TXT_TREE_WINDOW_BUTTON_RANDOM_TREES,
				TXT_TREE_WINDOW_TIP_RANDOM_TREES, MinSize{155, 12}, Fill{1, 0}},
		},
	},
};

constexpr WindowDesc _build_trees_desc{
	.cls = WCL_BUILD_TREES,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_trees_widgets,
};

// The palette stays 0 for trees drawn in their own colours; some toyland trees need a company
// colour.
struct TreePicture {
	SpriteID sprite;
	PaletteID palette = 0;
};

/** By tree type, in the age in which a kind is known best. */
constexpr TreePicture _tree_pictures[TREE_END] = {
	/* temperate */
	{SPR_TREE_CHESTNUT + 3},
	{SPR_TREE_ASH + 3},
	{SPR_TREE_BIRCH + 3},
	{SPR_TREE_OAK + 3},
	{SPR_TREE_LIME + 3},
	{SPR_TREE_FIR + 3},
	{SPR_TREE_MAPLE + 3},
	{SPR_TREE_BEECH + 3},
	{SPR_TREE_POPLAR + 3},
	{SPR_TREE_WILLOW + 3},
	{SPR_TREE_PINE + 3},
	{SPR_TREE_HAWTHORN + 3},
	/* sub-arctic */
	{SPR_TREE_SPRUCE + 2},
	{SPR_TREE_SILVER_FIR + 2},
	{SPR_TREE_MOUNTAIN_ASH + 2},
	{SPR_TREE_ARCTIC_BIRCH + 2},
	{SPR_TREE_DWARF_PINE + 2},
	{SPR_TREE_LARCH + 2},
	{SPR_TREE_STONE_PINE + 2},
	{SPR_TREE_ALDER + 2},
	/* sub-tropical */
	{SPR_TREE_JUNGLE_FIG + 3},
	{SPR_TREE_JUNGLE_GIANT + 2},
	{SPR_TREE_JUNGLE_PALM + 3},
	{SPR_TREE_JUNGLE_KAPOK + 1},
	{SPR_TREE_JUNGLE_TEAK + 1},
	{SPR_TREE_JUNGLE_MAHOGANY + 2},
	{SPR_TREE_JUNGLE_BALSA + 2},
	{SPR_TREE_CACTUS + 3},
	{SPR_TREE_DATE_PALM + 3},
	{SPR_TREE_OLIVE + 3},
	{SPR_TREE_THORN + 3},
	{SPR_TREE_EUCALYPTUS + 3},
	/* toyland */
	{SPR_TREE_TOY_LOLLIPOP + 3},
	{SPR_TREE_TOY_STARS + 3, SPR_MAP_COMPANY + COLOUR_GREEN},
	{SPR_TREE_TOY_BALLOON + 3, SPR_MAP_COMPANY + COLOUR_RED},
	{SPR_TREE_TOY_UMBRELLA + 3},
	{SPR_TREE_TOY_CONE + 3},
	{SPR_TREE_TOY_FLOWER + 3, SPR_MAP_COMPANY + COLOUR_RED},
	{SPR_TREE_TOY_WINDMILL + 3, SPR_MAP_COMPANY + COLOUR_PALE_GREEN},
	{SPR_TREE_TOY_SPIRAL + 3, SPR_MAP_COMPANY + COLOUR_YELLOW},
	{SPR_TREE_TOY_HEART + 3, SPR_MAP_COMPANY + COLOUR_RED},
};

/** The tree type of a button; TREE_INVALID when the climate has fewer. */
TreeType GetTypeOf(int widget)
{
	const uint8_t climate = GetClimate();
	// Button numbers count from the climate's first type. With a base of 12 and a count of 8,
	// button 7 is type 19 and button 8 has none. The test also turns away the two text buttons,
	// whose numbers lie behind the kinds.
	if (widget < 0 || widget >= _tree_count_by_landscape[climate]) return TREE_INVALID;
	return static_cast<TreeType>(_tree_base_by_landscape[climate] + widget);
}

struct BuildTreesWindow : Window {
	BuildTreesWindow(const WindowDesc &desc, int number)
	{
		this->InitNested(desc, number);
		// A tool that is still in hand from another window is put away first.
		ResetObjectToPlace();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		const TreeType type = GetTypeOf(widget);
		if (type == TREE_INVALID) return;
		DrawPixelInfo inside; // shadows end at the button's edge
		// The area leaves one pixel free on every side: a button 38 by 46 gives 36 by 44. Nothing
		// is drawn when no part of it needs drawing.
		if (FillDrawPixelInfo(&inside, r.left + 1, r.top + 1, r.right - r.left - 1, r.bottom - r.top - 1)) {
			// Drawing goes into `inside` while this object lives, with coordinates that count from
			// its corner. It ends with the block, so the frame below is drawn in window
			// coordinates again.
			const DrawInto button(inside);
			const TreePicture &picture = _tree_pictures[type];
			// In a button of 38 by 46 the tree is placed at (17, 37), near the middle and close to
			// the bottom.
			DrawSprite(picture.sprite, picture.palette, (r.right - r.left) / 2 - 1, r.bottom - r.top - 8);
		}
		if (this->IsWidgetLowered(widget)) DrawChoiceFrame(r);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		// Outside the editor the button shrinks to nothing, which keeps random planting away from
		// normal games.
		if (widget == W_RANDOM_TREES && _game_mode != GM_EDITOR) *size = {0, 0};
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_RANDOM_TREES) {
			// The button is pressed for a moment and raised again by `OnTimeout`.
			this->HandleButtonClick(W_RANDOM_TREES);
			SndPlayFx(SND_CLICK);
			PlaceTreesRandomly();
			MarkScenarioChanged();
			// New trees can be anywhere, so no smaller area would do.
			MarkWholeScreenDirty();
			return;
		}
		const TreeType chosen = GetTypeOf(widget);
		// An invalid type is refused unless the button for mixtures was clicked, where it is the
		// very value to store.
		if (chosen == TREE_INVALID && widget != W_RANDOM_KIND) return;
		// The type is stored only when the tool was taken up. No place function is passed, since
		// this window handles the click in `OnPlaceObject`.
		if (HandlePlacePushButton(this, widget, SPR_CURSOR_TREES, HLS_AREA, nullptr)) this->type = chosen;
	}

	void OnTimeout() override
	{
		this->SetWidgetLoweredState(W_RANDOM_TREES, false);
		this->SetWidgetDirty(W_RANDOM_TREES);
	}

	void OnPlaceObject(Point, TileIndex tile) override
	{
		VpStartPlaceSizing(tile, PLACE_AREA_CAPPED, Plant);
		// The limit applies to the drag in progress, so it is set after the drag has started.
		VpSetPlaceSizingLimit(MOST_TILES);
	}

	void OnPlaceObjectAbort() override { this->RaiseButtons(); }

private:
	static void Plant(const Drag &area)
	{
		// A drag calls a plain function without an object, so the window that owns the tool has to
		// be looked up to learn the type.
		const TreeType type = static_cast<BuildTreesWindow *>(GetCallbackWnd())->type;
		// The command runs on the last tile of the drag and carries the first one as data.
		DoCommandP(area.end, TreesToPlant{area.start, type}, CMD_PLANT_TREE | CMD_MSG(TXT_ERROR_CANT_PLANT_TREES));
		MarkScenarioChanged();
	}

	TreeType type = TREE_INVALID; ///< to be planted; TREE_INVALID for a mixture
};

} // namespace

void ShowBuildTreesToolbar()
{
	// The editor has no need of a company, while in a game someone must pay for the trees.
	if (_game_mode != GM_EDITOR && !Company::IsValidID(_local_company)) return;
	AllocateWindowDescFront<BuildTreesWindow>(_build_trees_desc, 0);
}
