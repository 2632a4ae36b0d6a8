/** Commands of stations, waypoints and buoys, for the dice. */
#include "command/acting.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "map/random_commands.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "station/waypoint.h"

namespace {

// Three draws shape the wish, and a later one overrides an earlier one. An existing index replaces
// NEW_STATION when both come up, so 9 of 16 wishes keep the default station, 3 ask for a new one
// and 4 name an index.
StationToJoin AnyStationToJoin()
{
	StationToJoin join = {.adjacent = Dice(4) == 0};
	if (Dice(4) == 0) join.station = NEW_STATION;
	// The extra 1 lets the index reach the pool size itself: with a size of 5 the draw gives 0 to
	// 5. Indices that belong to no station are therefore among the wishes.
	if (Dice(4) == 0) join.station = Dice(static_cast<unsigned>(BaseStation::GetPoolSize()) + 1);
	return join;
}

/** The next tile where the acting company can do it, if anywhere. */
Parameters FindWhereItWorks(TileIndex t, auto cmd, const auto &what)
{
	const DoCommandFlag flags = cmd == CMD_BUILD_RAIL_STATION ? DCF_NO_STRUCTURES | DCF_NO_WATER : DCF_NONE;
	// Without DCF_EXECUTE the command is only tried, so the search changes nothing on the map. The
	// tile is returned with the very wish that was tried on it.
	return Parameters{NextTile(t, [&](TileIndex i) { return DoCommand(i, what, flags, cmd).Succeeded(); }), what};
}

/** The next tile of a kind, and a corner nearby. */
Parameters AnyPlatforms(TileIndex t, Command<PlatformsToRemove> cmd, StationType type)
{
	// dy runs from -2 to 2 and dx from -3 to 3, so the other corner can lie on any side of the
	// tile, or on the tile itself when both are 0.
	const int dy = static_cast<int>(Dice(5)) - 2;
	const int dx = static_cast<int>(Dice(7)) - 3;
	const TileIndexDiff to_end = TileDiffXY(dx, dy);
	PlatformsToRemove wish = {.keep_rail = Dice(2) == 0};
	const TileIndex tile = NextTile(t, [&](TileIndex i) {
		if (!IsStationTypeTile(i, type)) return false;
		// The end moves along with each candidate. The search stops at the first success, so the
		// wish returned below still holds the end that belongs to the tile found.
		wish.end = i + to_end;
		return DoCommand(i, wish, DCF_NONE, cmd).Succeeded();
	});
	return Parameters{tile, wish};
}

std::string AnyName()
{
	// The last name has 39 characters, more than the 30 that a station's name may have.
	static constexpr const char *NAMES[] = {
		"", "", "Parkway", "Low Cross", "Old Yard", "A name that is much too long to be told"};
	return NAMES[Dice(std::size(NAMES))];
}

/** Any station or waypoint that the acting company may rename, or none. */
template <class T>
uint32_t AnyOf()
{
	// The invalid index comes first, so the list is never empty and the draw below has something
	// to pick. It stays a candidate beside real ones: with three matches it comes up once in four.
	std::vector<uint32_t> all = {INVALID_STATION};
	for (const T *st : T::Iterate()) {
		if (st->owner == _current_company || st->owner == OWNER_NONE) all.push_back(st->index);
	}
	return all[Dice(static_cast<unsigned>(all.size()))];
}

} // namespace

const std::vector<RandomCommand> STATION_COMMANDS = {
	{CMD_BUILD_RAIL_STATION,
		[](TileIndex t) {
			const RailStationToBuild station = {.rail_type = static_cast<RailType>(Dice(2)),
				.axis = static_cast<Axis>(Dice(2)),
				.platforms = static_cast<uint8_t>(1 + Dice(2)),
				.length = static_cast<uint8_t>(1 + Dice(3)),
				.join = AnyStationToJoin()};
			return FindWhereItWorks(t, CMD_BUILD_RAIL_STATION, station);
		}},
	{CMD_REMOVE_FROM_RAIL_STATION,
		[](TileIndex t) { return AnyPlatforms(t, CMD_REMOVE_FROM_RAIL_STATION, STATION_RAIL); }},
	{CMD_BUILD_RAIL_WAYPOINT,
		[](TileIndex t) {
			// Only the size across the track is drawn, as 1 or 2: the height for AXIS_X, otherwise
			// the width. The other one keeps its default.
			WaypointToBuild waypoint = {.axis = static_cast<Axis>(Dice(2)), .join = AnyStationToJoin()};
			(waypoint.axis == AXIS_X ? waypoint.height : waypoint.width) = 1 + Dice(2);
			return FindWhereItWorks(t, CMD_BUILD_RAIL_WAYPOINT, waypoint);
		}},
	{CMD_REMOVE_FROM_RAIL_WAYPOINT,
		[](TileIndex t) { return AnyPlatforms(t, CMD_REMOVE_FROM_RAIL_WAYPOINT, STATION_WAYPOINT); }},
	{CMD_BUILD_BUOY, [](TileIndex t) { return FindWhereItWorks(t, CMD_BUILD_BUOY, NoFields{}); }},
	{CMD_RENAME_STATION,
		[](TileIndex) {
			// Braces fix the order of the draws, first the station and then the name, so the same
			// dice give the same command with every compiler.
			return Parameters{0, NewName{AnyOf<Station>(), AnyName()}};
		},
		10},
	{CMD_RENAME_WAYPOINT,
		[](TileIndex) {
			return Parameters{0, NewName{AnyOf<Waypoint>(), AnyName()}};
		}},
};
