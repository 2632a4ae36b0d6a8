/** Commands of the land, for the dice. */
#include "command/command_func.h"
#include "map/bridge.h"
#include "map/random_commands.h"
#include "map/terraform.h"
#include "map/tree.h"
#include "map/unmovable_map.h"
#include "map/water.h"
#include "settings/game_settings.h"

namespace {

// Half of the time no particular tree, otherwise one of those that grow in the climate: the first
// of them plus 0 to count - 1.
TreeType AnyTree()
{
	const unsigned climate = _settings_game.game_creation.landscape;
	if (Dice(2) == 0) return TREE_INVALID;
	return static_cast<TreeType>(_tree_base_by_landscape[climate] + Dice(_tree_count_by_landscape[climate]));
}

} // namespace

// Commands that seldom fit a random tile look for one with NextTile. They try each tile through
// DoCommand without DCF_EXECUTE, so the search builds nothing. If no tile suits, the command is
// given for the first one and may be refused.
const std::vector<RandomCommand> LAND_COMMANDS = {
	{CMD_LANDSCAPE_CLEAR, [](TileIndex t) { return Parameters{t}; }},
	{CMD_CLEAR_AREA,
		[](TileIndex t) {
			return Parameters{t, Nearby(t, 3)};
		}},
	{CMD_TERRAFORM_LAND,
		[](TileIndex t) {
			// 1 to 15, so at least one corner moves. Within braces the draws are made from left to
			// right, unlike those in the arguments of a call.
			return Parameters{t, CornersToMove{static_cast<Slope>(1 + Dice(15)), Dice(2) != 0}};
		}},
	{CMD_LEVEL_LAND,
		[](TileIndex t) {
			// Draws of 0, 1 and 2 become -1, 0 and 1. The unsigned 0 - 1 wraps, and the cast makes
			// it -1 again.
			return Parameters{t, LandToLevel{Nearby(t, 4), static_cast<int8_t>(Dice(3) - 1)}};
		}},
	{CMD_PLANT_TREE,
		[](TileIndex t) {
			return Parameters{t, TreesToPlant{Nearby(t, 2), AnyTree()}};
		}},
	{CMD_PURCHASE_LAND_AREA, [](TileIndex t) { return Parameters{t}; }},
	{CMD_SELL_LAND_AREA,
		[](TileIndex t) {
			return Parameters{NextTile(t, [](TileIndex i) { return IsUnmovableTile(i, UNMOVABLE_OWNED_LAND); })};
		}},
	{CMD_BUILD_COMPANY_HQ,
		[](TileIndex t) {
			return Parameters{NextTile(
				t, [](TileIndex i) { return DoCommand(i, {}, DCF_NO_STRUCTURES, CMD_BUILD_COMPANY_HQ).Succeeded(); })};
		}},
	{CMD_BUILD_CANAL,
		[](TileIndex t) {
			return Parameters{t, WaterwayToDig{Dice(2) == 0 ? t + Dice(4) : t}};
		}},
	{CMD_BUILD_LOCK,
		[](TileIndex t) {
			return Parameters{NextTile(
				t, [](TileIndex i) { return DoCommand(i, {}, DCF_NO_STRUCTURES, CMD_BUILD_LOCK).Succeeded(); })};
		}},
	{CMD_BUILD_SHIP_DEPOT,
		[](TileIndex t) {
			return Parameters{NextTile(t, IsWaterTile), Dice(2)};
		}},
	{CMD_BUILD_BRIDGE,
		[](TileIndex t) {
			static constexpr BridgeToBuild WAYS[] = {{.transport = TRANSPORT_RAIL},
				{.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ROAD},
				{.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_TRAM}, {.transport = TRANSPORT_WATER}};
			const DiagDirection dir = Dice(2) == 0 ? DIAGDIR_SW : DIAGDIR_SE;
			const TileIndexDiff to_end = TileOffsByDiagDir(dir) * (1 + Dice(8));
			BridgeToBuild bridge = WAYS[Dice(4)];
			bridge.type = Dice(MAX_BRIDGES);
			// The end moves along with each start that is tried, so that direction and length stay
			// as drawn.
			const auto from = [&](TileIndex start) {
				bridge.end = start + to_end;
				return bridge;
			};
			const TileIndex start = NextTile(
				t, [&](TileIndex i) { return DoCommand(i, from(i), DCF_NO_STRUCTURES, CMD_BUILD_BRIDGE).Succeeded(); });
			// The end is set again, because the search leaves it at the last tile tried, which
			// isn't `start` when none suited.
			return Parameters(start, from(start));
		}},
	{CMD_BUILD_TUNNEL,
		[](TileIndex t) {
			static constexpr TunnelToBuild WAYS[] = {
				{.transport = TRANSPORT_RAIL}, {.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ROAD}};
			// Drawn once before the search, so that the tile found suits the very tunnel that is
			// then given.
			const TunnelToBuild way = WAYS[Dice(2)];
			return Parameters{
				NextTile(t,
					[way](TileIndex i) { return DoCommand(i, way, DCF_NO_STRUCTURES, CMD_BUILD_TUNNEL).Succeeded(); }),
				way};
		}},
};
