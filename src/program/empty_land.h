/**
 * What can't be built yet: its tiles are flat, silent land.
 */
#pragma once

#include "command/command_type.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/land.h"
#include "program/stand_in.h"

/* Callbacks for tiles of a kind without behaviour of its own: they are drawn as clear land, answer
   clearing and terraforming with CMD_ERROR, and report neither tracks nor a foundation. */
inline constexpr TileTypeProcs EMPTY_LAND = {
	.draw_tile = [](TileInfo *ti) { DrawClearLandTile(ti, 0); },
	.get_slope_z = [](TileIndex tile, unsigned x, unsigned y) -> unsigned {
		unsigned z;
		/* Gives the slope and also fills z, which has no value before this call. */
		const Slope tileh = GetTileSlope(tile, &z);
		/* The mask keeps the place within the tile, 0 to 15: x = 35 gives 3. */
		return z + GetPartialZ(x & 0xF, y & 0xF, tileh);
	},
	.clear_tile = [](TileIndex, DoCommandFlag) { return CMD_ERROR; },
	.add_accepted_cargo = nullptr,
	.get_tile_desc = [](TileIndex, TileDesc *) {},
	.get_tile_track_status = [](TileIndex, TransportType, unsigned, DiagDirection) -> TrackStatus { return 0; },
	.click_tile = nullptr,
	.animate_tile = nullptr,
	.tile_loop = [](TileIndex) {},
	.change_tile_owner = [](TileIndex, Owner, Owner) {},
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = nullptr,
	.get_foundation = [](TileIndex, Slope) { return FOUNDATION_NONE; },
	.terraform_tile = [](TileIndex, DoCommandFlag, unsigned, Slope) { return CMD_ERROR; },
};
