/**
 * What the commands that build and remove roads take.
 */
#pragma once

#include "command/command_record.h"
#include "grid/direction_type.h"
#include "grid/map.h"
#include "road/road_type.h"

/** What CMD_BUILD_ROAD lays on its tile. */
struct RoadToBuild {
	RoadBits pieces = ROAD_NONE;
	RoadType type = ROADTYPE_ROAD;
	OneWayState turned_ways = ONEWAY_NONE; ///< ways to close that are open, and to open that are closed
	uint32_t town = 0;                     ///< whose road it becomes; only for towns

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 4, this->pieces);
		fields.P1(4, 2, this->type, ROADTYPE_END);
		fields.P1(6, 2, this->turned_ways);
		fields.P2(0, 32, this->town);
	}
};

/**
 * What CMD_BUILD_LONG_ROAD and CMD_REMOVE_LONG_ROAD work on, from their tile on.
 *
 * The line ends in the middle of its first and last tile, where somebody pointed at one of the halves: the far half is
 * the one towards larger coordinates.
 */
struct RoadLine {
	TileIndex end = INVALID_TILE;
	Axis axis = AXIS_X;
	RoadType type = ROADTYPE_ROAD;
	bool starts_in_far_half = false;
	bool ends_in_far_half = false;
	bool one_way = false; ///< turns the ways of the line; only for building, as the next one
	bool whole = false;   ///< fails unless all of it can be built

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->end, MapSize());
		fields.P2(0, 1, this->starts_in_far_half);
		fields.P2(1, 1, this->ends_in_far_half);
		fields.P2(2, 1, this->axis);
		fields.P2(3, 2, this->type, ROADTYPE_END);
		fields.P2(5, 1, this->one_way);
		fields.P2(6, 1, this->whole);
	}
};

/** What CMD_BUILD_ROAD_DEPOT builds. */
struct RoadDepotToBuild {
	DiagDirection exit = DIAGDIR_NE;
	RoadType type = ROADTYPE_ROAD;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 2, this->exit);
		fields.P1(2, 2, this->type, ROADTYPE_END);
	}
};
