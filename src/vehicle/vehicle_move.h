/**
 * One step of a vehicle: where it leads, what the tile there says, and the picture that follows.
 */
#pragma once

#include <cstdint>

#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"

struct Vehicle;

/** One step ahead. */
struct GetNewVehiclePosResult {
	int x;
	int y;
	TileIndex old_tile;
	TileIndex new_tile;
};
GetNewVehiclePosResult GetNewVehiclePos(const Vehicle *v);

/** Where on a tile a track begins, and the direction in which it leads. */
struct TrackStart {
	uint8_t x;
	uint8_t y;
	Direction direction;
};
/** For trains and ships, by the way moved on entering, and the track; empty where it doesn't begin at that edge. */
extern const TrackStart _initial_tile_subcoord[DIAGDIR_END][TRACK_END];

/** The direction to turn to on the way to a world position, at most an eighth of a turn away. */
Direction GetDirectionTowards(const Vehicle *v, int x, int y);
/** Asks the tile; returns VehicleEnterTileStatus. */
uint32_t VehicleEnterTile(Vehicle *v, TileIndex tile, int x, int y);
/** The height of the ground below a world position; beyond the map, that of its edge. */
int GetGroundBelow(int x, int y);
/** Puts the picture where the vehicle is now; with `update_viewport` it is drawn. */
void VehicleMove(Vehicle *v, bool update_viewport);
void MarkSingleVehicleDirty(const Vehicle *v);
