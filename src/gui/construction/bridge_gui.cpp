/**
 * The window that offers bridges.
 *
 * It opens when both ramps are chosen and something can be built between them; what it offers suits their distance.
 */
#include "gui/construction/bridge_gui.h"

#include <algorithm>
#include <span>

#include "catalogue/sounds.h"
#include "catalogue/texts/bridge.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "map/bridge.h"
#include "map/tunnelbridge_map.h"
#include "rail/rail.h"
#include "sound/sound_func.h"
#include "text/strings_func.h"
#include "viewport/viewport_func.h"
#include "window/error.h"
#include "window/sortlist.h"
#include "window/window.h"

using namespace widgets;

// Builds a bridge between two ramps, either at once or after the player has picked a type from a
// sorted list. ShowBuildBridgeWindow is the entry: with Ctrl it repeats the last type if that
// suits the length, otherwise it tests the ground and lets FindBridges collect types and prices
// for the window. Both ways end in BuildBridge, whose result reaches CcBuildBridge. The last
// types, the sorting and the number of rows are kept outside the window, so that the next one can
// start from them.
BridgeType _last_railbridge_type = 0;
BridgeType _last_roadbridge_type = 0;
ListSorting _last_bridge_sorting;

namespace {

enum BuildBridgeWidgets { W_CAPTION, W_SORT_ORDER, W_SORT_CRITERION, W_LIST, W_SCROLLBAR };

constexpr int LEAST_ROWS = 4;

constexpr Widgets _nested_build_bridge_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_BRIDGE_WINDOW_RAIL_CAPTION}},
	Row{
		Column{
			Row{
				SortDirection{W_SORT_ORDER, Fill{1, 0}},
				SortCriteria{W_SORT_CRITERION, Fill{1, 0}},
			},
			Matrix{W_LIST, Tip{TXT_BRIDGE_WINDOW_TIP_LIST}, Rows{LEAST_ROWS}, Resize{0, 1}},
		},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

constexpr WindowDesc _build_bridge_desc{
	.default_width = 200,
	.default_height = 114,
	.cls = WCL_BUILD_BRIDGE,
	.parent_cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_build_bridge_widgets,
};

struct BuildBridgeData {
	BridgeType type;
	Money cost;

	const BridgeSpec *GetSpec() const { return GetBridgeSpec(this->type); }
};

using BridgeList = GUIList<BuildBridgeData>;

int BridgeIndexSorter(const BuildBridgeData &a, const BuildBridgeData &b) { return a.type - b.type; }
int BridgePriceSorter(const BuildBridgeData &a, const BuildBridgeData &b)
{
	// Money can be wider than int, so a plain difference might be cut off. The two comparisons
	// give 1, 0 or -1 instead: for 300 and 200 it is 1 - 0 = 1.
	return (a.cost > b.cost) - (a.cost < b.cost);
}
int BridgeSpeedSorter(const BuildBridgeData &a, const BuildBridgeData &b)
{
	return a.GetSpec()->speed - b.GetSpec()->speed;
}

constexpr SortCriterion<BuildBridgeData> _criteria[] = {
	{TXT_COMMON_SORT_ENGINE_ORDER, BridgeIndexSorter},
	{TXT_COMMON_SORT_COST, BridgePriceSorter},
	{TXT_COMMON_SORT_MAX_SPEED, BridgeSpeedSorter},
};

int _last_rows = LEAST_ROWS; ///< that a player had room for

// Returns a reference so that Choose can also write through it. Everything that is not road shares
// the type for rails.
BridgeType &GetLastBridgeType(TransportType transport)
{
	return transport == TRANSPORT_ROAD ? _last_roadbridge_type : _last_railbridge_type;
}

void BuildBridge(TileIndex tile, const BridgeToBuild &bridge)
{
	DoCommandP(tile, bridge, CMD_BUILD_BRIDGE | CMD_MSG(TXT_ERROR_CANT_BUILD_BRIDGE), CcBuildBridge);
}

struct BuildBridgeWindow : Window {
	BuildBridgeWindow(TileIndex tile, const BridgeToBuild &bridge, BridgeList list)
		: tile(tile), bridge(bridge), list(std::move(list))
	{
		// In this body the bare name list means the parameter, which has already been moved from;
		// the member must be reached through this.
		this->sorted_list = &this->list;
		this->list.SetSorterTable(_criteria, _last_bridge_sorting);
		this->list.RequestResort();
		this->list.Sort();
		this->vscroll.SetCount(this->list.size());
		// No more rows are wanted than there are bridges to show.
		const int rows = std::min<int>(_last_rows, this->list.size());

		this->CreateNestedTree(_build_bridge_desc);
		// The tree is created and finished in two steps so that the caption can be exchanged in
		// between, before the window is laid out.
		if (bridge.transport == TRANSPORT_ROAD) {
			this->GetWidget<NWidgetCore>(W_CAPTION)->data = TXT_BRIDGE_WINDOW_ROAD_CAPTION;
		}
		this->FinishInitNested(_build_bridge_desc, bridge.transport);
		this->parent = FindWindowById(WCL_BUILD_TOOLBAR, bridge.transport);

		// With 8 remembered rows, 6 bridges and room for 4, rows is 6 and the window grows by 2
		// steps. A negative result leaves the window as it is.
		const int missing = rows - this->vscroll.capacity;
		if (missing > 0) ResizeWindow(this, 0, missing * static_cast<int>(this->resize.step_height));
		// This is written last, so that what OnResize noted while the window was being set up does
		// not count.
		_last_rows = rows;
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		if (widget != W_LIST) return;
		Dimension picture{};
		Dimension text{};
		for (const BuildBridgeData &entry : this->list) {
			picture = maxdim(picture, GetSpriteSize(entry.GetSpec()->sprite));
			// The parameters must be set before each measurement, because the size of the text
			// depends on them.
			SetEntryParameters(entry);
			text = maxdim(text, GetStringBoundingBox(TXT_BRIDGE_WINDOW_ENTRY));
		}
		this->picture_width = static_cast<int>(picture.width);
		// The step of resizing is the height of one row: a picture of 20 and a text of 30 give 33.
		resize->height = std::max(picture.height, text.height) + 3;
		size->width = text.width + picture.width + 6;
	}

	// Only growth is remembered here; making the window smaller does not lower the number.
	void OnResize() override { _last_rows = std::max<int>(_last_rows, this->vscroll.capacity); }

	void OnPaint() override
	{
		this->list.Sort();
		this->DrawWidgets();
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const BridgeSpec *spec = this->list[row].GetSpec();
		const int picture_height = static_cast<int>(GetSpriteSize(spec->sprite).height);
		// TakeStart cuts the picture's column off the row, so the text below uses what is left of
		// it. Subtracting the height from the bottom lines up pictures of different heights at
		// their lower edge.
		DrawSprite(spec->sprite, spec->pal, r.TakeStart(this->picture_width, 1).left, r.bottom - picture_height);
		SetEntryParameters(this->list[row]);
		DrawStringMultiLine(r.left, r.right, r.top + 2, r.bottom + 1, TXT_BRIDGE_WINDOW_ENTRY);
	}

	void OnRowClick(int, int row, int, int) override { this->Choose(row); }

	/** Digits choose from the top of the list, wherever it is scrolled to. */
	EventState OnKeyPress(char32_t, uint16_t keycode) override
	{
		// Key '1' gives row 0 and '9' gives row 8. Keys before '1' give a negative row, and the
		// limit of 9 keeps letters from choosing rows in a long list.
		const int row = keycode - '1';
		if (row < 0 || row >= 9 || row >= static_cast<int>(this->list.size())) return ES_NOT_HANDLED;
		this->Choose(row);
		return ES_HANDLED;
	}

private:
	static void SetEntryParameters(const BuildBridgeData &entry)
	{
		SetDParam(0, entry.GetSpec()->material);
		SetDParam(1, entry.GetSpec()->speed);
		SetDParam(2, entry.cost);
	}

	void Choose(int row)
	{
		// The row counts in the sorted list, so it is not the type itself and has to be looked up.
		this->bridge.type = this->list[row].type;
		// This is what a later click with Ctrl repeats, separately for road and rail.
		GetLastBridgeType(this->bridge.transport) = this->bridge.type;
		this->Close();
		BuildBridge(this->tile, this->bridge);
	}

	TileIndex tile; ///< of one ramp; the other one is the bridge's end
	BridgeToBuild bridge;
	BridgeList list;
	int picture_width = 0; ///< of the widest one
};

/** All types that suit the length; `ground_cost` is for the ground below the ramps. */
BridgeList FindBridges(BridgeToBuild bridge, unsigned length, Money ground_cost)
{
	BridgeList list;
	// The bridge is the function's own copy, and its type serves as the counter so that
	// GetBridgePrice sees each type in turn.
	for (bridge.type = 0; bridge.type < MAX_BRIDGES; bridge.type++) {
		if (CheckBridgeAvailability(bridge.type, length).Failed()) continue;
		// The length covers only the tiles between the ramps, so the ramps are added for the
		// price.
		list.push_back({bridge.type, ground_cost + GetBridgePrice(bridge, static_cast<int>(length) + BRIDGE_RAMPS)});
	}
	return list;
}

void ShowRefusal(TileIndex tile, const CommandCost &reason = CMD_ERROR)
{
	// The reason's parameters must be in place before the message that uses them is shown.
	reason.SetTextParameters();
	ShowErrorMessage(
		TXT_ERROR_CANT_BUILD_BRIDGE, reason.GetErrorMessage(), TileX(tile) * TILE_SIZE, TileY(tile) * TILE_SIZE);
}

} // namespace

void ShowBuildBridgeWindow(TileIndex start, TileIndex end, TransportType transport, uint8_t type)
{
	// An older window belongs to other ramps, so it is closed even if no new one opens.
	DeleteWindowByClass(WCL_BUILD_BRIDGE);

	// The command runs on the tile of the second ramp, and the first one travels along as the
	// bridge's end.
	BridgeToBuild bridge{.end = start, .transport = transport};
	// The meaning of type depends on the transport: a set of road types for roads, otherwise a
	// single rail type.
	if (transport == TRANSPORT_ROAD) {
		bridge.road_types = static_cast<RoadTypes>(type);
	} else {
		bridge.rail_type = static_cast<RailType>(type);
	}

	const unsigned length = GetTunnelBridgeLength(start, end);
	const BridgeType last_type = GetLastBridgeType(transport);
	// If the last type does not suit this length, Ctrl is ignored and the list is offered as
	// usual.
	if (_ctrl_pressed && CheckBridgeAvailability(last_type, length).Succeeded()) {
		bridge.type = last_type;
		BuildBridge(end, bridge);
		return;
	}

	// This only tests and builds nothing. Without structures the cost is that of the ground alone,
	// which is the same for each type and is added in FindBridges. Leaving out the money check
	// lets the list open even when the player cannot pay yet.
	const CommandCost ground = DoCommand(end, bridge, DCF_NO_STRUCTURES | DCF_NO_MONEY_CHECK, CMD_BUILD_BRIDGE);
	if (ground.Failed()) {
		ShowRefusal(end, ground);
		return;
	}

	BridgeList list = FindBridges(bridge, length, ground.GetCost());
	// The ground may be fine and still no type suits the length; the refusal then carries no
	// particular reason.
	if (list.empty()) {
		ShowRefusal(end);
	} else {
		OpenWindow<BuildBridgeWindow>(end, bridge, std::move(list));
	}
}

void CcBuildBridge(const CommandCost &result, const CommandContainer &command)
{
	// Only a success is handled here; the message for a failure was already given to the command
	// in BuildBridge.
	if (result.Succeeded()) SndPlayTileFx(SND_CONSTRUCTION_BRIDGE, command.tile);
}
