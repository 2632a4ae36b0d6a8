/**
 * What the commands for rail stations and waypoints take.
 */
#pragma once

#include "base/bitmath_func.h"
#include "command/command_record.h"
#include "grid/direction_type.h"
#include "grid/map.h"
#include "grid/tilearea_type.h"
#include "newgrf/station_spec.h"
#include "rail/rail_type.h"
#include "station/station_build.h"

/** The place of a look in `_station_classes`. */
struct StationLook {
	StationClassID sclass = STAT_CLASS_DFLT;
	uint16_t index = 0;

	void Describe(CommandFields &fields)
	{
		/* Large classes need more bits than there are side by side. */
		uint8_t low = GB(this->index, 0, 8);
		uint8_t high = GB(this->index, 8, 7);
		fields.P2(0, 8, this->sclass, STAT_CLASS_MAX);
		fields.P2(8, 8, low);
		fields.P1(25, 7, high);
		this->index = high << 8 | low;
	}

	/** Null for the built-in one, and for one that isn't there. */
	const StationSpec *GetSpec() const { return GetCustomStationSpec(this->sclass, this->index); }
};

/** What CMD_BUILD_RAIL_STATION builds from its tile on: platforms side by side. */
struct RailStationToBuild {
	RailType rail_type = RAILTYPE_RAIL;
	Axis axis = AXIS_X;
	uint8_t platforms = 1;
	uint8_t length = 1;
	StationLook look;
	StationToJoin join;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 4, this->rail_type);
		fields.P1(4, 1, this->axis);
		fields.P1(8, 8, this->platforms);
		fields.P1(16, 8, this->length);
		fields.P1(24, 1, this->join.adjacent);
		this->look.Describe(fields);
		fields.P2(16, 16, this->join.station);
	}

	TileArea GetArea(TileIndex tile) const
	{
		return this->axis == AXIS_X ? TileArea(tile, this->length, this->platforms)
									: TileArea(tile, this->platforms, this->length);
	}
};

/** What CMD_BUILD_RAIL_WAYPOINT puts on the tracks from its tile on: a row across them. */
struct WaypointToBuild {
	Axis axis = AXIS_X; ///< of the tracks
	uint8_t width = 1;
	uint8_t height = 1;
	StationLook look = {STAT_CLASS_WAYP, 0};
	StationToJoin join;

	void Describe(CommandFields &fields)
	{
		fields.P1(4, 1, this->axis);
		fields.P1(8, 8, this->width);
		fields.P1(16, 8, this->height);
		fields.P1(24, 1, this->join.adjacent);
		this->look.Describe(fields);
		fields.P2(16, 16, this->join.station);
	}
};

/** The rectangle from which CMD_REMOVE_FROM_RAIL_STATION or CMD_REMOVE_FROM_RAIL_WAYPOINT takes all tiles it can. */
struct PlatformsToRemove {
	TileIndex end = 0; ///< the corner opposite to the command's tile; 0 for only that tile
	bool keep_rail = false;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->end, MapSize());
		fields.P2(0, 1, this->keep_rail);
	}
	TileArea GetArea(TileIndex tile) const { return TileArea(tile, this->end == 0 ? tile : this->end); }
};
