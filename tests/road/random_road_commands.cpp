/** Commands of roads, for the dice. */
#include "command/command_func.h"
#include "grid/tile_map.h"
#include "map/random_commands.h"
#include "road/road_cmd.h"

namespace {

RoadType AnyRoadType() { return Dice(3) == 0 ? ROADTYPE_TRAM : ROADTYPE_ROAD; }

/** A line that may begin and end in the middle of a tile. */
RoadLine AnyLineFrom(TileIndex t)
{
	// The length runs from -6 to 6: a negative one draws the line backwards, and 0 stays on one
	// tile. The two bits of halves choose the ends independently, so 2 sets only ends_in_far_half.
	const Axis axis = static_cast<Axis>(Dice(2));
	const TileIndexDiff step = TileOffsByDiagDir(AxisToDiagDir(axis));
	const int length = static_cast<int>(Dice(13)) - 6;
	const unsigned halves = Dice(4);
	return {.end = t + length * step,
		.axis = axis,
		.type = AnyRoadType(),
		.starts_in_far_half = (halves & 1) != 0,
		.ends_in_far_half = (halves & 2) != 0,
		.one_way = Dice(4) == 0,
		.whole = Dice(4) == 0};
}

} // namespace

const std::vector<RandomCommand> ROAD_COMMANDS = {
	{CMD_BUILD_ROAD,
		[](TileIndex t) {
			// The sum is 1 to 15, so a request has at least one piece.
			RoadToBuild road = {.pieces = static_cast<RoadBits>(1 + Dice(15)), .type = AnyRoadType()};
			if (Dice(4) == 0) road.turned_ways = static_cast<OneWayState>(Dice(4));
			return Parameters{t, road};
		}},
	{CMD_BUILD_LONG_ROAD,
		[](TileIndex t) {
			return Parameters{t, AnyLineFrom(t)};
		}},
	{CMD_REMOVE_LONG_ROAD,
		[](TileIndex t) {
			// Drawn from tile 0, the end is the offset of the line, and the cast makes it negative
			// again for backward lines. The same line can then be tried from other tiles without
			// new dice, until a test run succeeds.
			const RoadLine line = AnyLineFrom(0);
			const TileIndexDiff to_end = static_cast<TileIndexDiff>(line.end);
			const auto from = [&](TileIndex start) {
				RoadLine moved = line;
				moved.end = start + to_end;
				return moved;
			};
			t = NextTile(t, [&](TileIndex i) {
				return IsTileType(i, MP_ROAD) && DoCommand(i, from(i), DCF_NONE, CMD_REMOVE_LONG_ROAD).Succeeded();
			});
			return Parameters{t, from(t)};
		}},
	{CMD_BUILD_ROAD_DEPOT,
		[](TileIndex t) {
			const DiagDirection exit = static_cast<DiagDirection>(Dice(DIAGDIR_END));
			return Parameters{t, RoadDepotToBuild{.exit = exit, .type = AnyRoadType()}};
		}},
};
