/**
 * What the tools that build parts of stations share.
 */
#pragma once

#include <cstdint>

#include "base/geometry_type.h"
#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "grid/tilearea_type.h"

struct CommandContainer;
struct Window;

/* Runs a building command, perhaps after the player has chosen the neighbour that the new part joins. */

void ShowSelectStationIfNeeded(const CommandContainer &cmd, const TileArea &area);
void ShowSelectWaypointIfNeeded(const CommandContainer &cmd, const TileArea &area);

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
