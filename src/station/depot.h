/**
 * Depots: one record for each depot tile on rails, roads and water, so that orders can name it.
 */
#pragma once

#include "base/pool.h"
#include "grid/tile_type.h"
#include "station/station_type.h"
#include "town/town_type.h"

struct Depot;
using DepotPool = Pool<Depot, DepotID, 64, 64000>;
extern DepotPool _depot_pool;

struct Depot : DepotPool::PoolItem<&_depot_pool> {
	TileIndex tile = INVALID_TILE;
	TownID town = INVALID_TOWN; ///< the nearest one; the depot's name tells it

	explicit Depot(TileIndex tile = INVALID_TILE, TownID town = INVALID_TOWN) : tile(tile), town(town) {}
	/** Orders to the depot go with it. */
	~Depot();

	static Depot *GetByTile(TileIndex tile);
};

void InitializeDepots();
