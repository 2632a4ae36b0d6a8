/**
 * What the commands for airports and docks take.
 */
#pragma once

#include "command/command_record.h"
#include "station/airport.h"
#include "station/station_build.h"

/** What CMD_BUILD_AIRPORT builds, with its north corner on the command's tile. */
struct AirportToBuild {
	uint8_t type = AIRPORT_COUNTRY;
	StationToJoin join;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->type, NUM_AIRPORTS);
		fields.P2(0, 1, this->join.adjacent);
		fields.P2(16, 16, this->join.station);
	}
};

/** What CMD_BUILD_DOCK builds from the coast into the water. */
struct DockToBuild {
	StationToJoin join;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 1, this->join.adjacent);
		fields.P2(16, 16, this->join.station);
	}
};
