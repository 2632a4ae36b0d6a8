/**
 * What the commands that build and remove roads take.
 */
#pragma once

#include "command/command_type.h"
#include "grid/direction_type.h"
#include "road/road_type.h"

/** What CMD_BUILD_ROAD lays on its tile. */
struct RoadToBuild {
	RoadBits pieces = ROAD_NONE;
	RoadType type = ROADTYPE_ROAD;
	OneWayState turned_ways = ONEWAY_NONE; ///< ways to close that are open, and to open that are closed
	uint32_t town = 0;                     ///< whose road it becomes; only for towns

	static RoadToBuild Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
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

	static RoadLine Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_BUILD_ROAD_DEPOT builds. */
struct RoadDepotToBuild {
	DiagDirection exit = DIAGDIR_NE;
	RoadType type = ROADTYPE_ROAD;

	static RoadDepotToBuild Unpack(uint32_t p1);
	CommandParameters Pack() const;
};
