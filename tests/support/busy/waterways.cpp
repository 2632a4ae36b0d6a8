/** Canals, locks, and depots for ships. */
#include "map/water.h"
#include "support/busy/business.h"

// Direction and length are drawn before the search, so that every tile is tested with the same
// canal that is then dug. It starts 2 to 7 tiles before its end.
static bool DigCanal(Randomizer &dice)
{
	const TileIndex step = dice.Next(2) == 0 ? TileXY(1, 0) : TileXY(0, 1);
	const unsigned length = 2 + dice.Next(6);
	const auto canal_to = [=](TileIndex end) { return WaterwayToDig{end - step * length}; };
	const TileIndex end = FindTile(dice, [=](TileIndex t) { return MayDo(CMD_BUILD_CANAL, t, canal_to(t)); });
	return Do(CMD_BUILD_CANAL, end, canal_to(end)).Succeeded();
}

static bool BuildLock(Randomizer &dice)
{
	const TileIndex tile = FindTile(dice, [](TileIndex t) { return MayDo(CMD_BUILD_LOCK, t); });
	return Do(CMD_BUILD_LOCK, tile).Succeeded();
}

static bool BuildShipDepot(Randomizer &dice)
{
	// Drawn once, outside the search, so that the depot built has the axis that was tested.
	const ShipDepotToBuild depot{static_cast<Axis>(dice.Next(2))};
	const TileIndex tile = FindTile(dice, [=](TileIndex t) { return MayDo(CMD_BUILD_SHIP_DEPOT, t, depot); });
	return Do(CMD_BUILD_SHIP_DEPOT, tile, depot).Succeeded();
}

// Every company digs five canals at the start, if it finds room.
static const Business _canals("canals", 5, DigCanal);
static const Business _locks("locks", 2, BuildLock);
static const Business _ship_depots("ship depots", 3, BuildShipDepot);
