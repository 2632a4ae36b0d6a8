/**
 * What the tools that build parts of stations share.
 */
#pragma once

#include <cstdint>
#include <functional>

#include "base/geometry_type.h"
#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "command/command_record.h"
#include "command/command_type.h"
#include "grid/tilearea_type.h"
#include "station/station_type.h"

struct Window;

/** Makes the command that builds a part, for the station that it joins; INVALID_STATION is whichever is near. */
using CommandToBuild = std::function<CommandContainer(StationID station)>;

template <RecordType Record>
CommandToBuild ForAnyStation(TileIndex tile, Record what, Command<Record> cmd, CommandCallback *callback = nullptr)
{
	return [=](StationID station) mutable {
		what.join.station = station;
		return MakeCommand(tile, what, cmd, callback);
	};
}

/* Runs such a command, perhaps after the player has chosen the neighbour that the new part joins. */

void ShowSelectStationIfNeeded(const CommandToBuild &build, const TileArea &area);
void ShowSelectWaypointIfNeeded(const CommandToBuild &build, const TileArea &area);

/** Which cargos a kind of station deals with. */
enum StationCoverageType : uint8_t {
	SCT_PASSENGERS_ONLY,
	SCT_NON_PASSENGERS_ONLY,
	SCT_ALL,
};

/** Tells what a station under the pointer would accept, or with `supplies` receive; returns the line below. */
int DrawStationCoverageAreaText(int left, int right, int top, StationCoverageType type, int radius, bool supplies);
/** Once per tick: draws a tool's window again when the pointer is elsewhere. */
void CheckRedrawStationCoverage(const Window *w);
