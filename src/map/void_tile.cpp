/**
 * The border of the map: nothing can be done with it.
 */
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "command/command_type.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "map/tile_draw.h"

// Answers for the tiles at the border by refusing or ignoring what the game asks of them. Clearing
// and terraforming fail with the same error whether or not they are executed, so a command that
// passes the failure on stops there. Tile loops and changes of owner do nothing, and there are
// neither tracks nor foundations. The height is the same all over a tile, whatever point is asked
// for.
static unsigned GetSlopeZ_Dummy(TileIndex tile, unsigned, unsigned) { return TileHeight(tile) * TILE_HEIGHT; }

static CommandCost ClearTile_Dummy(TileIndex, DoCommandFlag) { return CommandCost(TXT_ERROR_OFF_EDGE_OF_MAP); }

static void GetTileDesc_Dummy(TileIndex, TileDesc *td)
{
	td->text = TXT_COMMON_EMPTY;
	td->owners[0] = OWNER_NONE;
}

static TrackStatus GetTileTrackStatus_Dummy(TileIndex, TransportType, unsigned, DiagDirection) { return 0; }

static void TileLoop_Dummy(TileIndex) {}

static void ChangeTileOwner_Dummy(TileIndex, Owner, Owner) {}

static Foundation GetFoundation_Dummy(TileIndex, Slope) { return FOUNDATION_NONE; }

static CommandCost TerraformTile_Dummy(TileIndex, DoCommandFlag, unsigned, Slope)
{
	return CommandCost(TXT_ERROR_OFF_EDGE_OF_MAP);
}

// Needs extern to be visible to the code that looks procedures up by tile type.
extern const TileTypeProcs _tile_type_dummy_procs = {
	.draw_tile = DrawTile_Dummy,
	.get_slope_z = GetSlopeZ_Dummy,
	.clear_tile = ClearTile_Dummy,
	.add_accepted_cargo = nullptr,
	.get_tile_desc = GetTileDesc_Dummy,
	.get_tile_track_status = GetTileTrackStatus_Dummy,
	.click_tile = nullptr,
	.animate_tile = nullptr,
	.tile_loop = TileLoop_Dummy,
	.change_tile_owner = ChangeTileOwner_Dummy,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = nullptr,
	.get_foundation = GetFoundation_Dummy,
	.terraform_tile = TerraformTile_Dummy,
};
