/** One step of a vehicle. */
#include "vehicle/vehicle_move.h"

#include "grid/landscape.h"
#include "grid/map.h"
#include "grid/tile_map.h"
#include "vehicle/vehicle.h"

// Answers the questions that a vehicle has at each step: where a track begins on the next tile,
// how high the ground is, which way to turn and what the tile says to its coming. The functions
// keep no state; they work from their arguments, the map and fixed tables.
const TrackStart _initial_tile_subcoord[DIAGDIR_END][TRACK_END] = {
	/* X             Y                 upper            lower            left             right */
	{{15, 8, DIR_NE}, {}, {}, {15, 8, DIR_E}, {15, 7, DIR_N}, {}},
	{{}, {8, 0, DIR_SE}, {7, 0, DIR_E}, {}, {8, 0, DIR_S}, {}},
	{{0, 8, DIR_SW}, {}, {0, 7, DIR_W}, {}, {}, {0, 8, DIR_S}},
	{{}, {8, 15, DIR_NW}, {}, {8, 15, DIR_W}, {}, {7, 15, DIR_N}},
};

int GetGroundBelow(int x, int y)
{
	// Positions off the map are pulled back to its edge before the slope is read.
	const int side_x = MapMaxX() * TILE_SIZE;
	const int side_y = MapMaxY() * TILE_SIZE;
	return GetSlopeZ(Clamp(x, 0, side_x), Clamp(y, 0, side_y));
}

Direction GetDirectionTowards(const Vehicle *v, int x, int y)
{
	/* Rows: y below, at, above that of the vehicle; columns: the same for x. */
	static constexpr Direction _new_direction_table[3][3] = {
		{DIR_N, DIR_NW, DIR_W},
		{DIR_NE, DIR_SE, DIR_SW},
		{DIR_E, DIR_SE, DIR_S},
	};
	const auto compare = [](int to, int from) { return to < from ? 0 : to == from ? 1 : 2; };
	// A target with smaller x and equal y picks row 1, column 0, which is DIR_NE. TurnTowards then
	// goes just one eighth that way.
	return TurnTowards(v->direction, _new_direction_table[compare(y, v->y_pos)][compare(x, v->x_pos)]);
}

Direction ShakeWreck(Direction direction, uint32_t random)
{
	// DIRDIFF_SAME stands twice, so two of four remainders leave the direction alone; a random
	// value of 7 leaves 3 and turns right.
	static constexpr DirDiff TURNS[] = {DIRDIFF_45LEFT, DIRDIFF_SAME, DIRDIFF_SAME, DIRDIFF_45RIGHT};
	return ChangeDir(direction, TURNS[random % std::size(TURNS)]);
}

uint32_t VehicleEnterTile(Vehicle *v, TileIndex tile, int x, int y)
{
	const auto enter = _tile_type_procs[GetTileType(tile)]->vehicle_enter_tile;
	// Tile types without a handler let the vehicle go on.
	return enter == nullptr ? VETS_CONTINUE : enter(v, tile, x, y);
}
