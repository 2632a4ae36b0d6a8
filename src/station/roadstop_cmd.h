/**
 * What the commands for road stops take.
 */
#pragma once

#include "command/command_type.h"
#include "grid/direction_type.h"
#include "road/road_type.h"
#include "station/station_build.h"

/** What CMD_BUILD_ROAD_STOP builds on its tile. */
struct RoadStopToBuild {
	RoadStopType type = ROADSTOP_BUS;
	bool drive_through = false;
	/** The entrance of a bay; of a drive-through stop NE for a road along x, SE for one along y. */
	DiagDirection direction = DIAGDIR_NE;
	RoadTypes road_types = ROADTYPES_ROAD; ///< one of them
	StationToJoin join;

	static RoadStopToBuild Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_REMOVE_ROAD_STOP expects on its tile. */
struct RoadStopToRemove {
	RoadStopType type = ROADSTOP_BUS;

	static RoadStopToRemove Unpack(uint32_t p2) { return {(p2 & 1) != 0 ? ROADSTOP_TRUCK : ROADSTOP_BUS}; }
	CommandParameters Pack() const { return {0, this->type}; }
};
