/**
 * Waypoints on rails in old savegames, in which they were no stations: they wait here until stations are converted.
 */
#pragma once

#include <deque>
#include <string>

#include "base/date_type.h"
#include "base/strings_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "station/station_type.h"
#include "town/town_type.h"

struct Town;

struct OldWaypoint {
	unsigned index = 0; ///< orders and tiles name it
	TileIndex tile = 0;
	TownID town_index = INVALID_TOWN; ///< in versions that knew no links
	Town *town = nullptr;
	uint16_t town_number = 0;
	StringID name_id = 0;
	std::string name;
	uint8_t deleted = 0; ///< it has lost its tile, and is only remembered for a while
	Date build_date = 0;
	uint8_t localidx = 0;
	uint32_t grfid = 0;
	Owner owner = OWNER_NONE;
	StationID new_index = INVALID_STATION;
};

/** They stay where they are, since links lead to their fields. Whoever loads another game empties the list first. */
extern std::deque<OldWaypoint> _old_waypoints;
