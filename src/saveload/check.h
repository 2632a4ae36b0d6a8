/**
 * Checks of loaded games.
 *
 * A savegame may come from anybody; every join of a network game loads one. So whatever names a row of a table, an
 * object or a tile is looked at before the game follows it, and chains must have an end. Each subject has a source of
 * its own, and `CheckLoadedGame` calls them in an order in which each may rely on those before it.
 *
 * Invariant: checks change nothing and refuse nothing that a running game makes; tests run them on running games.
 */
#pragma once

#include <vector>

#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "saveload/archive.h"

struct Order;
struct Vehicle;

/** All of them; what is wrong is thrown as a `SaveLoadError`. */
void CheckLoadedGame();

/* The subjects. */
void CheckLoadedGlobals();
void CheckLoadedCompanies();
void CheckLoadedEngines();
void CheckLoadedPlaces(); ///< towns, industries, depots, subsidies and signs
void CheckLoadedMap();
void CheckLoadedStations(); ///< and road stops; relies on the map
void CheckLoadedVehicles();
void CheckLoadedCargo();
void CheckLoadedOrders();

/* Tiles, by subject; the tile is of that type. */
void CheckRailTile(TileIndex tile);
void CheckRoadTile(TileIndex tile);
void CheckStationTile(TileIndex tile);
void CheckTunnelBridgeTile(TileIndex tile);
/** The next end that may belong to this one of a tunnel or bridge; INVALID_TILE at the map's border. */
TileIndex FindOtherHead(TileIndex head);
/** Whether each mark of a bridge lies between two ramps. */
void CheckBridgeMarks();

/* Orders, by the vehicle that has them. */
/** Whether a list may hold such an order, and where it leads exists. */
bool IsSoundInList(const Vehicle *v, const Order &order);
bool IsSoundCurrentOrder(const Vehicle *v);

/* What they are made of. */

/** The file is damaged unless this holds. */
inline void Require(bool holds, const char *fault)
{
	if (!holds) SlErrorCorrupt(fault);
}

/** A company that exists, or an owner that is none. */
bool IsSoundOwner(Owner owner);
/** Whether a depot's record and its tile name each other. */
bool IsSoundDepot(TileIndex tile);

/** Objects that lead to each other must form chains: no ring, and none that two lead to. */
template <class T, class Next>
void RequireChains(Next next, const char *fault)
{
	std::vector<bool> is_followed(T::GetPoolSize());
	for (const T *item : T::Iterate()) {
		const T *after = next(item);
		if (after == nullptr) continue;
		Require(!is_followed[after->index], fault);
		is_followed[after->index] = true;
	}
	size_t reached = 0;
	for (const T *first : T::Iterate()) {
		if (is_followed[first->index]) continue;
		for (const T *item = first; item != nullptr; item = next(item)) reached++;
	}
	Require(reached == T::GetNumItems(), fault); // what is left goes round
}
