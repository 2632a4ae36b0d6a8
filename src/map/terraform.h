/**
 * Land that rises and sinks.
 */
#pragma once

#include "command/command_type.h"
#include "grid/slope_type.h"
#include "grid/tile_type.h"

/** What CMD_TERRAFORM_LAND does with its tile, a level at a time. */
struct CornersToMove {
	Slope corners = SLOPE_FLAT; ///< those that are raised in such a slope
	bool raise = true;

	static CornersToMove Unpack(uint32_t p1, uint32_t p2) { return {static_cast<Slope>(p1), p2 != 0}; }
	CommandParameters Pack() const { return {this->corners, this->raise}; }
};

/** What CMD_LEVEL_LAND does with the rectangle from its tile to another one. */
struct LandToLevel {
	TileIndex reference = INVALID_TILE; ///< the other end, whose height counts
	int8_t step = 0;                    ///< how far above it all land shall lie

	static LandToLevel Unpack(uint32_t p1, uint32_t p2) { return {p1, static_cast<int8_t>(p2)}; }
	CommandParameters Pack() const { return {this->reference, static_cast<uint32_t>(this->step)}; }
};

/** Where the last terraforming failed, or INVALID_TILE. */
extern TileIndex _terraform_err_tile;
