/**
 * Areas that the player drags over the map: what all construction toolbars do with them.
 */
#include "catalogue/sounds.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "grid/tilearea_type.h"
#include "gui/construction/terraform_gui.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/terraform.h"
#include "map/tree_map.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "sound/sound_func.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"

namespace {

void GenerateDesertArea(TileIndex end, TileIndex start)
{
	if (_game_mode != GM_EDITOR) return;

	_generating_world = true;
	for (const TileIndex tile : TileArea(start, end)) {
		SetTropicZone(tile, _ctrl_pressed ? TROPICZONE_NORMAL : TROPICZONE_DESERT);
		DoCommandP(tile, {}, CMD_LANDSCAPE_CLEAR);
		MarkTileDirtyByTile(tile);
	}
	_generating_world = false;
}

bool CanBecomeRocky(TileIndex tile)
{
	return IsTileType(tile, MP_CLEAR) || (IsTileType(tile, MP_TREES) && GetTreeGround(tile) != TREE_GROUND_SHORE);
}

void GenerateRockyArea(TileIndex end, TileIndex start)
{
	if (_game_mode != GM_EDITOR) return;

	bool success = false;
	for (const TileIndex tile : TileArea(start, end)) {
		if (!CanBecomeRocky(tile)) continue;
		MakeClear(tile, CLEAR_ROCKS, MAX_DENSITY);
		MarkTileDirtyByTile(tile);
		success = true;
	}
	if (success) SndPlayTileFx(SND_CONSTRUCTION_LAND, end);
}

/** Without free edges the last column and row belong to the border, which nothing may change. */
TileIndex KeepOffBorder(TileIndex tile)
{
	if (HasFreeformEdges()) return tile;
	if (TileX(tile) == MapMaxX()) tile -= TileDiffXY(1, 0);
	if (TileY(tile) == MapMaxY()) tile -= TileDiffXY(0, 1);
	return tile;
}

void DragArea(TileIndex tile, ViewportDragDropSelectionProcess process)
{
	VpStartPlaceSizing(tile, PLACE_AREA, process);
}

} // namespace

bool GUIPlaceProcDragXY(ViewportDragDropSelectionProcess process, TileIndex start_tile, TileIndex end_tile)
{
	end_tile = KeepOffBorder(end_tile);
	const auto level = [=](int8_t step, StringID caption) {
		DoCommandP(end_tile, LandToLevel{start_tile, step}, CMD_LEVEL_LAND | CMD_MSG(caption), CcTerraform);
	};

	switch (process) {
		case DRAG_DEMOLISH_AREA:
			DoCommandP(
				end_tile, AreaToClear{start_tile}, CMD_CLEAR_AREA | CMD_MSG(TXT_ERROR_CANT_CLEAR_AREA), CcPlaySound10);
			break;
		case DRAG_RAISE_AND_LEVEL_AREA: level(1, TXT_ERROR_CANT_RAISE_LAND); break;
		case DRAG_LOWER_AND_LEVEL_AREA: level(-1, TXT_ERROR_CANT_LOWER_LAND); break;
		case DRAG_LEVEL_AREA: level(0, TXT_ERROR_CANT_LEVEL_LAND); break;
		case DRAG_CREATE_DESERT: GenerateDesertArea(end_tile, start_tile); break;
		case DRAG_CREATE_ROCKS: GenerateRockyArea(end_tile, start_tile); break;
		default: return false;
	}
	return true;
}

void CcTerraform(const CommandCost &result, const CommandContainer &command)
{
	if (result.Succeeded()) {
		SndPlayTileFx(SND_CONSTRUCTION_LAND, command.tile);
	} else {
		SetRedErrorSquare(_terraform_err_tile);
	}
}

void PlaceProc_DemolishArea(TileIndex tile) { DragArea(tile, DRAG_DEMOLISH_AREA); }
void PlaceProc_RaiseLand(TileIndex tile) { DragArea(tile, DRAG_RAISE_AND_LEVEL_AREA); }
void PlaceProc_LowerLand(TileIndex tile) { DragArea(tile, DRAG_LOWER_AND_LEVEL_AREA); }
void PlaceProc_LevelLand(TileIndex tile) { DragArea(tile, DRAG_LEVEL_AREA); }
