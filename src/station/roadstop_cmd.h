/**
 * What the commands for road stops take.
 */
#pragma once

#include "command/command_record.h"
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

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->direction, DIAGDIR_END);
		fields.P2(0, 1, this->type);
		fields.P2(1, 1, this->drive_through);
		fields.P2(2, 2, this->road_types);
		fields.P2(5, 1, this->join.adjacent);
		fields.P2(16, 16, this->join.station);
	}
};

/** What CMD_REMOVE_ROAD_STOP expects on its tile. */
struct RoadStopToRemove {
	RoadStopType type = ROADSTOP_BUS;

	void Describe(CommandFields &fields) { fields.P2(0, 1, this->type); }
};
