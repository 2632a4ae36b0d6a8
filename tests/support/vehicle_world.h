/** Two companies whose vehicles can be put on the map. */
#pragma once

#include "catalogue/sprites.h"
#include "grid/map.h"
#include "support/company_world.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_move.h"

class VehicleWorld : public CompanyAndRival {
protected:
	/** In the middle of a tile. */
	static void PlaceAt(Vehicle *v, TileIndex tile)
	{
		v->tile = tile;
		v->x_pos = TileX(tile) * TILE_SIZE + TILE_SIZE / 2;
		v->y_pos = TileY(tile) * TILE_SIZE + TILE_SIZE / 2;
		v->image = SPR_QUERY;
		VehicleMove(v, false);
	}
};
