/**
 * The toolbars that build on water: that of a game, and that of the scenario editor, which digs rivers and the sea.
 * Docks and ship depots have sources of their own.
 */
#include "gui/construction/dock_gui.h"

#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/water.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/terraform_gui.h"
#include "gui/construction/water_tools.h"
#include "map/bridge.h"
#include "map/water.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "sound/sound_func.h"
#include "station/station_map.h"
#include "vehicle/vehicle_cmd.h"

using namespace widgets;

namespace {

// Builds on water with tools from one table, which the game's toolbar and the editor's share. A
// click on the map reaches a proc that either sends a command at once, as for locks and buoys, or
// starts a drag that ends in Dig or BuildAqueduct. Results of locks and buoys come back to
// CcBuildDocks, which plays a sound, works out the tool from the tile and puts it away; those of
// digging go to CcBuildCanal. These numbers are also the rows of `_buttons`, so both must keep the
// same order.
enum DocksToolbarWidgets {
	W_CANAL,
	W_LOCK,
	W_DEMOLISH,
	W_DEPOT,
	W_DOCK,
	W_BUOY,
	W_RIVER, ///< only in the editor, which lacks the three before
	W_AQUEDUCT,
};

constexpr auto GAP = Panel{MinSize{5, 22}, Fill{1, 1}};

constexpr Widgets _nested_build_docks_toolbar_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_WATER_TOOLBAR_CAPTION}, StickyBox{}},
	RowLTR{
		ToolButton(W_CANAL, SPR_ICON_CANAL, TXT_WATER_TOOLBAR_TIP_CANAL),
		ToolButton(W_LOCK, SPR_ICON_LOCK, TXT_WATER_TOOLBAR_TIP_LOCK),
		GAP,
		ToolButton(W_DEMOLISH, SPR_ICON_DEMOLISH, TXT_COMMON_TIP_DEMOLISH),
		ToolButton(W_DEPOT, SPR_ICON_SHIP_DEPOT, TXT_WATER_TOOLBAR_TIP_DEPOT),
		ToolButton(W_DOCK, SPR_ICON_DOCK, TXT_WATER_TOOLBAR_TIP_DOCK),
		ToolButton(W_BUOY, SPR_ICON_BUOY, TXT_WATER_TOOLBAR_TIP_BUOY),
		ToolButton(W_AQUEDUCT, SPR_ICON_AQUEDUCT, TXT_WATER_TOOLBAR_TIP_AQUEDUCT, 23),
	},
};

constexpr Widgets _nested_build_docks_scen_toolbar_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_WATER_TOOLBAR_EDITOR_CAPTION}, StickyBox{}},
	Row{
		ToolButton(W_CANAL, SPR_ICON_CANAL, TXT_WATER_TOOLBAR_TIP_CANAL_EDITOR),
		ToolButton(W_LOCK, SPR_ICON_LOCK, TXT_WATER_TOOLBAR_TIP_LOCK),
		GAP,
		ToolButton(W_DEMOLISH, SPR_ICON_DEMOLISH, TXT_COMMON_TIP_DEMOLISH),
		ToolButton(W_RIVER, SPR_ICON_RIVER, TXT_WATER_TOOLBAR_TIP_RIVER),
		ToolButton(W_AQUEDUCT, SPR_ICON_AQUEDUCT, TXT_WATER_TOOLBAR_TIP_AQUEDUCT),
	},
};

constexpr WindowDesc _build_docks_toolbar_desc{
	.default_pos = WPOS_ALIGN_TOOLBAR,
	.cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_docks_toolbar_widgets,
};

constexpr WindowDesc _build_docks_scen_toolbar_desc{
	.cls = WCL_SCEN_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_docks_scen_toolbar_widgets,
};

/* The tools. */

void Dig(const Drag &drag, WaterToDig what, StringID caption)
{
	// The command is given the tile where the drag ended and carries the start as data, so
	// CcBuildCanal also plays its sound at the end of the drag.
	DoCommandP(drag.end, WaterwayToDig{drag.start, what}, CMD_BUILD_CANAL | CMD_MSG(caption), CcBuildCanal);
}

void DigRiver(const Drag &drag) { Dig(drag, DIG_RIVER, TXT_ERROR_CANT_BUILD_RIVER); }
void DigCanal(const Drag &drag)
{
	// Ctrl counts only in the editor; a company that holds it still digs a canal. It is read when
	// the drag is over, not when it began.
	Dig(drag, _game_mode == GM_EDITOR && _ctrl_pressed ? DIG_SEA : DIG_CANAL, TXT_ERROR_CANT_BUILD_CANAL);
}

void BuildAqueduct(const Drag &drag)
{
	// The tool goes before the outcome is known, so an aqueduct that can't be built puts it away
	// too.
	if (!_settings_client.gui.persistent_buildingtools) ResetObjectToPlace();
	DoCommandP(drag.end, BridgeToBuild{.end = drag.start, .transport = TRANSPORT_WATER},
		CMD_BUILD_BRIDGE | CMD_MSG(TXT_ERROR_CANT_BUILD_AQUEDUCT), CcBuildBridge);
}

/** Companies dig in lines; the editor whole lakes. */
void PlaceDocks_BuildCanal(TileIndex tile)
{
	VpStartPlaceSizing(tile, _game_mode == GM_EDITOR ? PLACE_AREA : PLACE_LONGER_AXIS, DigCanal);
}

void PlaceDocks_BuildLock(TileIndex tile)
{
	// The tool stays in hand until CcBuildDocks hears of success, so after a failure the player
	// can go on to try another tile.
	DoCommandP(tile, {}, CMD_BUILD_LOCK | CMD_MSG(TXT_ERROR_CANT_BUILD_LOCK), CcBuildDocks);
}

void PlaceDocks_Buoy(TileIndex tile)
{
	DoCommandP(tile, {}, CMD_BUILD_BUOY | CMD_MSG(TXT_ERROR_CANT_BUILD_BUOY), CcBuildDocks);
}

/** By the number of the button. */
constexpr ConstructionButton _buttons[] = {
	{'1', SPR_CURSOR_CANAL, HLS_AREA, PlaceDocks_BuildCanal},
	{'2', SPR_CURSOR_LOCK, HLS_AREA, PlaceDocks_BuildLock},
	{'3', ANIMCURSOR_DEMOLISH, HLS_AREA, DragFor<PLACE_AREA, DemolishArea>},
	{'4', SPR_CURSOR_SHIP_DEPOT, HLS_AREA, PlaceDocks_Depot, ShowShipDepotPicker},
	{'5', SPR_CURSOR_DOCK, HLS_SIZING, PlaceDocks_Dock, ShowDockPicker},
	{'6', SPR_CURSOR_BUOY, HLS_AREA, PlaceDocks_Buoy},
	{'7', SPR_CURSOR_RIVER, HLS_AREA, DragFor<PLACE_AREA, DigRiver>},
	{'8', SPR_CURSOR_AQUEDUCT, HLS_AREA, DragFor<PLACE_LONGER_AXIS, BuildAqueduct>},
};

// Both toolbars are this window, told apart by their desc alone. `first_widget` is 0 and there is
// no remove button, so widget, row and enum value are one and the same number.
struct BuildDocksToolbarWindow : ConstructionToolbar {
	BuildDocksToolbarWindow(const WindowDesc &desc, int number) : ConstructionToolbar(_buttons)
	{
		this->InitNested(desc, number);
		this->BeginWithoutTool();
	}

	/** New ships and settings tell whether depots and docks are of use. */
	void OnPaint() override
	{
		// This stops the keys as well, since PressButton takes no tool whose widget is disabled.
		this->SetWidgetsDisabledState(!CanBuildVehicleInfrastructure(VEH_SHIP), W_DEPOT, W_DOCK, W_BUOY);
		this->DrawWidgets();
	}

	/** Aqueducts also have the key of all other bridges. */
	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		// 'B' is exchanged for '8', the key in the aqueduct's row, before the table is searched;
		// other keys pass unchanged.
		return this->ConstructionToolbar::OnKeyPress(key, keycode == 'B' ? _buttons[W_AQUEDUCT].keycode : keycode);
	}

	// Marks the coast and the water tile before it, or the one tile alone where GetWaterEndOfDock
	// gives the coast back.
	void OnPlacePresize(Point, TileIndex tile) override { VpSetPresizeRange(tile, GetWaterEndOfDock(tile)); }
};

/** Which tool has built what stands on a tile. */
PlaceProc *GetToolOf(TileIndex tile)
{
	// Asked after the command has succeeded, when the tile already shows what was built. A station
	// tile is a buoy or else a dock; among the others only the depot is recognised, and whatever
	// is left counts as a lock. So it fits only tiles on which one of these four tools has just
	// built.
	if (IsTileType(tile, MP_STATION)) return IsBuoyTile(tile) ? PlaceDocks_Buoy : PlaceDocks_Dock;
	return GetWaterTileType(tile) == WATER_TILE_DEPOT ? PlaceDocks_Depot : PlaceDocks_BuildLock;
}

} // namespace

void CcBuildDocks(const CommandCost &result, const CommandContainer &command)
{
	if (result.Failed()) return;
	SndPlayTileFx(SND_WATER_WORKS, command.tile);
	PutAwayAfterUse(GetToolOf(command.tile));
}

// Puts no tool away, nor does Dig, so the player can dig one stretch after another whatever
// `persistent_buildingtools` says.
void CcBuildCanal(const CommandCost &result, const CommandContainer &command)
{
	if (result.Succeeded()) SndPlayTileFx(SND_WATER_WORKS, command.tile);
}

void ShowBuildDocksToolbar()
{
	// Without a company there is nobody to build for; toolbars that are already open then stay.
	if (!Company::IsValidID(_local_company)) return;
	// Toolbars of this class replace each other. The old ones must go first, or the new one would
	// be deleted with them.
	DeleteWindowByClass(WCL_BUILD_TOOLBAR);
	OpenWindow<BuildDocksToolbarWindow>(_build_docks_toolbar_desc, TRANSPORT_WATER);
}

void ShowBuildDocksScenToolbar()
{
	AllocateWindowDescFront<BuildDocksToolbarWindow>(_build_docks_scen_toolbar_desc, TRANSPORT_WATER);
}
