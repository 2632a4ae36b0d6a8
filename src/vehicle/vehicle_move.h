/**
 * One step of a vehicle: where it leads, what the tile there says, and the picture that follows.
 */
#pragma once

#include <cstdint>

#include "grid/direction_type.h"
#include "grid/tile_type.h"

struct Vehicle;

/** One step ahead. */
struct GetNewVehiclePosResult {
	int x;
	int y;
	TileIndex old_tile;
	TileIndex new_tile;
};
GetNewVehiclePosResult GetNewVehiclePos(const Vehicle *v);
/** The direction to turn to on the way to a world position, at most an eighth of a turn away. */
Direction GetDirectionTowards(const Vehicle *v, int x, int y);
/** Asks the tile; returns VehicleEnterTileStatus. */
uint32_t VehicleEnterTile(Vehicle *v, TileIndex tile, int x, int y);
/** Puts the picture where the vehicle is now; with `update_viewport` it is drawn. */
void VehicleMove(Vehicle *v, bool update_viewport);
void MarkSingleVehicleDirty(const Vehicle *v);
