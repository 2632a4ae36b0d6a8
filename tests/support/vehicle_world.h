/** Two companies whose vehicles can move: that asks for the size of their pictures, which are all the same here. */
#pragma once

#include "grid/map.h"
#include "support/company_world.h"
#include "support/test_pictures.h"
#include "support/test_screen.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_move.h"

class VehicleWorld : public CompanyAndRival {
protected:
	void SetUp() override
	{
		CompanyAndRival::SetUp();
		LoadOnePicture(this->folder);
	}

	/** In the middle of a tile. */
	static void PlaceAt(Vehicle *v, TileIndex tile)
	{
		v->tile = tile;
		v->x_pos = TileX(tile) * TILE_SIZE + TILE_SIZE / 2;
		v->y_pos = TileY(tile) * TILE_SIZE + TILE_SIZE / 2;
		v->image = SPR_QUERY;
		VehicleMove(v, false);
	}

	TempDirectory folder;
	TestScreen screen{"8bpp-simple", 320, 240};
};
