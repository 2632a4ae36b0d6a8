/**
 * What the commands for airports and docks take.
 */
#pragma once

#include "command/command_type.h"
#include "station/airport.h"
#include "station/station_build.h"

/** What CMD_BUILD_AIRPORT builds, with its north corner on the command's tile. */
struct AirportToBuild {
	uint8_t type = AIRPORT_COUNTRY; ///< NUM_AIRPORTS for one that can't be built
	StationToJoin join;

	static AirportToBuild Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_BUILD_DOCK builds from the coast into the water. */
struct DockToBuild {
	StationToJoin join;

	static DockToBuild Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};
