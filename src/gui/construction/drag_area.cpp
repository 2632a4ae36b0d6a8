/**
 * Areas that the player drags over the map: what all construction toolbars do with them.
 */
#include "catalogue/sounds.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "gui/construction/terraform_gui.h"
#include "map/land.h"
#include "map/terraform.h"
#include "settings/game_rules.h"
#include "sound/sound_func.h"
#include "viewport/tilehighlight.h"
#include "worldgen/editor.h"

namespace {

/** Without free edges the last column and row belong to the border, which nothing may change. */
TileIndex KeepOffBorder(TileIndex tile)
{
	if (HasFreeformEdges()) return tile;
	// Each axis is cut by itself. If MapMaxX() and MapMaxY() are 255, an end at (255, 40) becomes
	// (254, 40), and one at (255, 255) becomes (254, 254).
	if (TileX(tile) == MapMaxX()) tile -= TileDiffXY(1, 0);
	if (TileY(tile) == MapMaxY()) tile -= TileDiffXY(0, 1);
	return tile;
}

// The three land tools differ only in `step` and caption: 1 raises, -1 lowers and 0 levels.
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

// Ctrl, read when the drag is over, takes desert away instead. The map is changed directly, not by
// a command.
void CreateDesert(const Drag &area) { MakeDesert(TileArea(area.start, KeepOffBorder(area.end)), !_ctrl_pressed); }

void CreateRocks(const Drag &area)
{
	const TileIndex end = KeepOffBorder(area.end);
	// Uses the end that was kept off the border for the sound too, and is silent when MakeRocks
	// returns false.
	if (MakeRocks(TileArea(area.start, end))) SndPlayTileFx(SND_CONSTRUCTION_LAND, end);
}

void CcTerraform(const CommandCost &result, const CommandContainer &command)
{
	if (result.Succeeded()) {
		SndPlayTileFx(SND_CONSTRUCTION_LAND, command.tile);
	} else {
		// The red square goes to the tile that stood in the way, which need not be the one that
		// the command was given.
		SetRedErrorSquare(_terraform_err_tile);
	}
}
