/** Road stops: bays beside the land, and drive-through stops on the streets of towns. */
#include "road/road_map.h"
#include "station/roadstop_cmd.h"
#include "support/busy/business.h"

static bool BuildRoadStop(Randomizer &dice)
{
	RoadStopToBuild stop = {.type = static_cast<RoadStopType>(dice.Next(2))};
	// The direction is drawn once, before the search, so a tile has to suit it and not the other
	// way round.
	stop.direction = static_cast<DiagDirection>(dice.Next(DIAGDIR_END));
	const TileIndex tile = FindTile(dice, [&](TileIndex t) { return MayDo(CMD_BUILD_ROAD_STOP, t, stop); });
	return Do(CMD_BUILD_ROAD_STOP, tile, stop).Succeeded();
}

static bool BuildDriveThroughStop(Randomizer &dice)
{
	RoadStopToBuild stop = {.type = static_cast<RoadStopType>(dice.Next(2)), .drive_through = true};
	const TileIndex tile = FindTile(dice, [&](TileIndex t) {
		// This comes first because road bits are read from the tile next.
		if (!IsNormalRoadTile(t)) return false;
		// A drive-through stop has to lie along its street. The lambda writes to the shared
		// `stop`, so the direction of the accepted tile is still there when the stop is built.
		stop.direction = GetRoadBits(t, ROADTYPE_ROAD) == ROAD_X ? DIAGDIR_NE : DIAGDIR_SE;
		return MayDo(CMD_BUILD_ROAD_STOP, t, stop);
	});
	return Do(CMD_BUILD_ROAD_STOP, tile, stop).Succeeded();
}

static const Business _road_stops("road stops", 3, BuildRoadStop);
static const Business _drive_through_stops("drive-through stops", 4, BuildDriveThroughStop);
