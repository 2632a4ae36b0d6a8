/**
 * Land that rises and sinks.
 */
#pragma once

#include "command/command_record.h"
#include "grid/map.h"
#include "grid/slope_type.h"
#include "grid/tile_type.h"

/** What CMD_TERRAFORM_LAND does with its tile, a level at a time. */
struct CornersToMove {
	Slope corners = SLOPE_FLAT; ///< those that are raised in such a slope
	bool raise = true;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->corners);
		fields.P2(0, 32, this->raise);
	}
};

/** What CMD_LEVEL_LAND does with the rectangle from its tile to another one. */
struct LandToLevel {
	TileIndex reference = INVALID_TILE; ///< the other end, whose height counts
	int8_t step = 0;                    ///< how far above it all land shall lie

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->reference, MapSize());
		fields.P2(0, 32, this->step);
	}
};

/** Where the last terraforming failed, or INVALID_TILE. */
extern TileIndex _terraform_err_tile;
