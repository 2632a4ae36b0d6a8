/** Bridges and tunnels of all kinds, without the ways that lead to them. */
#include "map/bridge.h"
#include "support/busy/business.h"

// Draws a kind of way at random, looks for a start tile where a test run of the command succeeds,
// and then gives the same command for real.
static bool BuildBridge(Randomizer &dice)
{
	static constexpr BridgeToBuild WAYS[] = {{.transport = TRANSPORT_RAIL},
		{.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ROAD}, {.transport = TRANSPORT_WATER}};
	BridgeToBuild bridge = WAYS[dice.Next(std::size(WAYS))];
	bridge.type = dice.Next(MAX_BRIDGES);
	const TileIndex step = dice.Next(2) == 0 ? TileXY(1, 0) : TileXY(0, 1);
	// One step along x or y times 1 to 10: a draw of 3 puts the other end four tiles from the
	// start.
	const TileIndex way = step * (1 + dice.Next(10));
	// Sets the end anew for each start. It must run again for the tile that is found, as the end
	// belongs to the start.
	const auto from = [&](TileIndex start) {
		bridge.end = start + way;
		return bridge;
	};
	const TileIndex start = FindTile(dice, [&](TileIndex t) { return MayDo(CMD_BUILD_BRIDGE, t, from(t)); });
	return Do(CMD_BUILD_BRIDGE, start, from(start)).Succeeded();
}

static bool DigTunnel(Randomizer &dice)
{
	static constexpr TunnelToBuild WAYS[] = {
		{.transport = TRANSPORT_RAIL}, {.transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ROAD}};
	const TunnelToBuild way = WAYS[dice.Next(std::size(WAYS))];
	const TileIndex start = FindTile(dice, [=](TileIndex t) { return MayDo(CMD_BUILD_TUNNEL, t, way); });
	return Do(CMD_BUILD_TUNNEL, start, way).Succeeded();
}

static const Business _bridges("bridges", 5, BuildBridge);
static const Business _tunnels("tunnels", 3, DigTunnel);
