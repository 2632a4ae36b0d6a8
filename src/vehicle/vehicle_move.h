/**
 * One step of a vehicle: where it leads, what the tile there says, and the picture that follows.
 */
#pragma once

#include <cstdint>

#include "grid/map.h"
#include "grid/track_type.h"
#include "vehicle/vehicle.h"

/** One step ahead. */
struct GetNewVehiclePosResult {
	int x;
	int y;
	TileIndex old_tile;
	TileIndex new_tile;
};
inline GetNewVehiclePosResult GetNewVehiclePos(const Vehicle *v)
{
	static constexpr int8_t _delta_coord[DIR_END][2] = {
		{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}};
	const int x = v->x_pos + _delta_coord[v->direction][0];
	const int y = v->y_pos + _delta_coord[v->direction][1];
	return {.x = x, .y = y, .old_tile = v->tile, .new_tile = TileVirtXY(x, y)};
}

/** Where on a tile a track begins, and the direction in which it leads. */
struct TrackStart {
	uint8_t x;
	uint8_t y;
	Direction direction;
};
/** For trains and ships, by the way moved on entering, and the track; empty where it doesn't begin at that edge. */
extern const TrackStart _initial_tile_subcoord[DIAGDIR_END][TRACK_END];

/** An eighth of a turn on the shorter way from one direction to another. */
constexpr Direction TurnTowards(Direction from, Direction to)
{
	const DirDiff way = DirDifference(from, to);
	if (way == DIRDIFF_SAME) return from;
	return ChangeDir(from, way <= DIRDIFF_REVERSE ? DIRDIFF_45RIGHT : DIRDIFF_45LEFT);
}
/** The direction to turn to on the way to a world position, at most an eighth of a turn away. */
Direction GetDirectionTowards(const Vehicle *v, int x, int y);
/** Where a part of a burning wreck is flung: an eighth of a turn to either side, or nowhere. */
Direction ShakeWreck(Direction direction, uint32_t random);
/** Asks the tile; returns VehicleEnterTileStatus. */
uint32_t VehicleEnterTile(Vehicle *v, TileIndex tile, int x, int y);
/** The height of the ground below a world position; beyond the map, that of its edge. */
int GetGroundBelow(int x, int y);
/** Tells all who look for vehicles where it is now; with `update_viewport` its picture is drawn there. */
void VehicleMove(Vehicle *v, bool update_viewport);
/** The same for one that is still on its tile, as in most steps: only its picture moves. */
void VehicleMoveOnTile(Vehicle *v);
void MarkSingleVehicleDirty(const Vehicle *v);
/** The place of its picture on that of the whole world, also where no view shows it. */
Rect GetPictureBoxNow(const Vehicle *v);
