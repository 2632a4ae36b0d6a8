/** Commands of road stops, airports and docks, for the dice. */
#include "command/acting.h"
#include "command/command_func.h"
#include "map/random_commands.h"
#include "road/road_map.h"
#include "station/port_cmd.h"
#include "station/roadstop_cmd.h"
#include "station/station_map.h"

namespace {

// Three of four wishes keep the default station and the rest ask for a new one. No index of an
// existing station is drawn here.
StationToJoin AnyNeighbour()
{
	StationToJoin join = {.adjacent = Dice(4) == 0};
	if (Dice(4) == 0) join.station = NEW_STATION;
	return join;
}

/** The next tile that suits, and where the acting company can do it. */
template <typename Suits>
Parameters FindPlace(TileIndex t, auto cmd, const auto &what, Suits suits)
{
	// The two restrictions are read from the command's own flags, so the trial runs under them too
	// and a new command needs no special case here.
	DoCommandFlag flags = DCF_NONE;
	if (GetCommandFlags(cmd) & CMDF_NO_STRUCTURES) flags |= DCF_NO_STRUCTURES;
	if (GetCommandFlags(cmd) & CMDF_NO_WATER) flags |= DCF_NO_WATER;
	// The cheap test comes first, so the command is tried only on tiles that suit.
	const auto works = [&](TileIndex i) { return suits(i) && DoCommand(i, what, flags, cmd).Succeeded(); };
	return Parameters{NextTile(t, works), what};
}

bool IsAny(TileIndex) { return true; }

} // namespace

const std::vector<RandomCommand> STOP_COMMANDS = {
	{CMD_BUILD_ROAD_STOP,
		[](TileIndex t) {
			RoadStopToBuild stop = {.type = static_cast<RoadStopType>(Dice(ROADSTOP_END)), .join = AnyNeighbour()};
			stop.drive_through = Dice(3) != 0;
			// A drive-through stop takes only the first two directions, one for each axis. A bay
			// can open to all four sides.
			stop.direction = static_cast<DiagDirection>(Dice(stop.drive_through ? 2 : 4));
			if (stop.drive_through && Dice(2) == 0) stop.road_types = ROADTYPES_TRAM;
			// Two of three drive-through stops are sought on existing road, the others anywhere.
			// For a bay the dice aren't thrown at all.
			const bool over_road = stop.drive_through && Dice(3) != 0;
			return FindPlace(t, CMD_BUILD_ROAD_STOP, stop, over_road ? IsNormalRoadTile : IsAny);
		}},
	{CMD_REMOVE_ROAD_STOP,
		[](TileIndex t) {
			const RoadStopToRemove stop = {static_cast<RoadStopType>(Dice(ROADSTOP_END))};
			return FindPlace(t, CMD_REMOVE_ROAD_STOP, stop, IsRoadStopTile);
		}},
	{CMD_BUILD_AIRPORT,
		[](TileIndex t) {
			constexpr AirportType SMALL[] = {AIRPORT_COUNTRY, AIRPORT_HELIPORT, AIRPORT_HELIDEPOT, AIRPORT_HELISTATION};
			const AirportToBuild airport = {SMALL[Dice(std::size(SMALL))], AnyNeighbour()};
			return FindPlace(t, CMD_BUILD_AIRPORT, airport, IsAny);
		},
		5},
	{CMD_BUILD_DOCK,
		[](TileIndex t) { return FindPlace(t, CMD_BUILD_DOCK, DockToBuild{AnyNeighbour()}, IsCoastTile); }},
	{CMD_LANDSCAPE_CLEAR,
		[](TileIndex t) {
			// The kind is drawn once before the search, so the whole search keeps to it: airports
			// in one of eight cases, docks otherwise.
			const auto suits = Dice(8) == 0 ? IsAirportTile : IsDockTile; // airports stay for some flights
			// Unlike FindPlace this tries no command, so the clearing can still be refused on the
			// tile that is found.
			const auto is_own_port = [=](TileIndex i) { return suits(i) && IsTileOwner(i, _current_company); };
			return Parameters{NextTile(t, is_own_port)};
		}},
};
