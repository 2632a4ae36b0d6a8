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

/** Without free edges the last column and row belong to the border, which nothing may change. */
TileIndex KeepOffBorder(TileIndex tile)
{
	if (HasFreeformEdges()) return tile;
	if (TileX(tile) == MapMaxX()) tile -= TileDiffXY(1, 0);
	if (TileY(tile) == MapMaxY()) tile -= TileDiffXY(0, 1);
	return tile;
}

void Level(const Drag &area, int8_t step, StringID caption)
{
	DoCommandP(KeepOffBorder(area.end), LandToLevel{area.start, step}, CMD_LEVEL_LAND | CMD_MSG(caption), CcTerraform);
}

} // namespace

void DemolishArea(const Drag &area)
{
	DoCommandP(KeepOffBorder(area.end), AreaToClear{area.start}, CMD_CLEAR_AREA | CMD_MSG(TXT_ERROR_CANT_CLEAR_AREA),
		CcPlaySound10);
}

void RaiseArea(const Drag &area) { Level(area, 1, TXT_ERROR_CANT_RAISE_LAND); }
void LowerArea(const Drag &area) { Level(area, -1, TXT_ERROR_CANT_LOWER_LAND); }
void LevelArea(const Drag &area) { Level(area, 0, TXT_ERROR_CANT_LEVEL_LAND); }

void CreateDesert(const Drag &area)
{
	_generating_world = true;
	for (const TileIndex tile : TileArea(area.start, KeepOffBorder(area.end))) {
		SetTropicZone(tile, _ctrl_pressed ? TROPICZONE_NORMAL : TROPICZONE_DESERT);
		DoCommandP(tile, {}, CMD_LANDSCAPE_CLEAR);
		MarkTileDirtyByTile(tile);
	}
	_generating_world = false;
}

static bool CanBecomeRocky(TileIndex tile)
{
	return IsTileType(tile, MP_CLEAR) || (IsTileType(tile, MP_TREES) && GetTreeGround(tile) != TREE_GROUND_SHORE);
}

void CreateRocks(const Drag &area)
{
	const TileIndex end = KeepOffBorder(area.end);
	bool success = false;
	for (const TileIndex tile : TileArea(area.start, end)) {
		if (!CanBecomeRocky(tile)) continue;
		MakeClear(tile, CLEAR_ROCKS, MAX_DENSITY);
		MarkTileDirtyByTile(tile);
		success = true;
	}
	if (success) SndPlayTileFx(SND_CONSTRUCTION_LAND, end);
}

void CcTerraform(const CommandCost &result, const CommandContainer &command)
{
	if (result.Succeeded()) {
		SndPlayTileFx(SND_CONSTRUCTION_LAND, command.tile);
	} else {
		SetRedErrorSquare(_terraform_err_tile);
	}
}
