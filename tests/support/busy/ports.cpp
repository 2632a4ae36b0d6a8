/** Airports and docks. */
#include "station/port_cmd.h"
#include "support/busy/business.h"

static bool BuildAirport(Randomizer &dice)
{
	// An airport has nothing but its type to choose, so one that isn't available ends the attempt
	// before the map is searched.
	const AirportToBuild airport = {.type = static_cast<uint8_t>(dice.Next(NUM_AIRPORTS))};
	if (!AirportSpec::Get(airport.type)->IsAvailable()) return false;
	// The search tries the very command and parameters that are then carried out, so both must
	// change together.
	const TileIndex tile = FindTile(dice, [&](TileIndex t) { return MayDo(CMD_BUILD_AIRPORT, t, airport); });
	return Do(CMD_BUILD_AIRPORT, tile, airport).Succeeded();
}

static bool BuildDock(Randomizer &dice)
{
	const DockToBuild dock{};
	const TileIndex tile = FindTile(dice, [&](TileIndex t) { return MayDo(CMD_BUILD_DOCK, t, dock); });
	return Do(CMD_BUILD_DOCK, tile, dock).Succeeded();
}

static const Business _airports("airports", 1, BuildAirport);
static const Business _docks("docks", 2, BuildDock);
