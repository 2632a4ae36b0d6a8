/**
 * How the rail area of a station or waypoint grows and shrinks. With uniform stations it is exactly its platforms.
 */
#include <algorithm>

#include "catalogue/texts/error.h"
#include "settings/game_settings.h"
#include "station/base_station.h"
#include "station/station_build.h"
#include "station/station_map.h"

namespace {

// Two opposite corners are enough: a rectangle that holds both holds the rest of the other area,
// too.
void GrowAround(TileArea &area, const TileArea &other)
{
	area.Add(other.tile);
	area.Add(other.tile + TileDiffXY(other.w - 1, other.h - 1));
}

/** Puts two blocks together that touch with a whole side; false when they don't. */
bool JoinBlocks(TileArea &area, const TileArea &other)
{
	const TileIndexDiff rows_of_area = TileDiffXY(0, area.h);
	const TileIndexDiff rows_of_other = TileDiffXY(0, other.h);
	// Equal indices mean the same start along x as well. A 3 by 2 area at (10, 5) and a 3 by 1
	// block at (10, 7) match, since 5 + 2 = 7, and become 3 by 3 at (10, 5).
	if (area.w == other.w && (other.tile == area.tile + rows_of_area || other.tile + rows_of_other == area.tile)) {
		area.tile = std::min(area.tile, other.tile);
		area.h += other.h;
		return true;
	}
	if (area.h == other.h && (other.tile == area.tile + area.w || other.tile + other.w == area.tile)) {
		area.tile = std::min(area.tile, other.tile);
		area.w += other.w;
		return true;
	}
	return false;
}

// The axis is read from the north tile alone, after the loop has made sure that no tile of the
// area is foreign.
bool IsUniform(const BaseStation *st, Axis axis)
{
	for (TileIndex tile : st->train_area) {
		if (!st->TileBelongsToRailStation(tile)) return false;
	}
	return GetRailStationAxis(st->train_area.tile) == axis;
}

bool HasRail(const BaseStation *st, const TileArea &area)
{
	for (TileIndex tile : area) {
		if (st->TileBelongsToRailStation(tile)) return true;
	}
	return false;
}

} // namespace

// The area comes in as the block of new platforms and leaves as the whole rail area. It has
// already changed when the spread check refuses, so a caller that still needs the block must pass
// a copy.
CommandCost CanExpandRailStation(const BaseStation *st, TileArea &new_area, Axis axis)
{
	if (_settings_game.station.nonuniform_stations) {
		GrowAround(new_area, st->train_area);
	} else if (!IsUniform(st, axis) || !JoinBlocks(new_area, st->train_area)) {
		return CommandCost(TXT_ERROR_NONUNIFORM_STATION);
	}
	const unsigned spread = _settings_game.station.station_spread;
	const bool too_large = new_area.w > spread || new_area.h > spread;
	return too_large ? CommandCost(TXT_ERROR_STATION_TOO_SPREAD_OUT) : CommandCost();
}

// Trims empty columns from both sides, then empty rows. With four columns and rail in the third
// alone, the first loop drops two, the second drops one, and width 1 is left.
void MakeRailStationAreaSmaller(BaseStation *st)
{
	TileArea &area = st->train_area;
	// Without the test for width 0, the search would run on past an area that has no rail left.
	while (area.w != 0 && !HasRail(st, TileArea(area.tile, 1, area.h))) {
		area.tile++;
		area.w--;
	}
	while (area.w != 0 && !HasRail(st, TileArea(area.tile + area.w - 1, 1, area.h))) area.w--;
	if (area.w == 0) {
		area.Clear();
		return;
	}

	/* Some tile is left, so a row will hold it. */
	while (!HasRail(st, TileArea(area.tile, area.w, 1))) {
		area.tile += TileDiffXY(0, 1);
		area.h--;
	}
	while (!HasRail(st, TileArea(area.tile + TileDiffXY(0, area.h - 1), area.w, 1))) area.h--;
}
