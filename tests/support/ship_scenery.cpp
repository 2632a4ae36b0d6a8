/** Ships of all looks at sea, in all directions, and in their depots. */
#include "map/water_map.h"
#include "support/scenery.h"
#include "vehicle/ship/ship.h"

static void PutShip(TileIndex tile, uint8_t looks, Direction direction)
{
	Ship *ship = Ship::Create();
	ship->owner = COMPANY_FIRST;
	ship->status = VS_RECOLOURED;
	ship->sprite_set = looks;
	ship->direction = direction;
	ship->tile = tile;
	ship->x_pos = TileX(tile) * TILE_SIZE + TILE_SIZE / 2;
	ship->y_pos = TileY(tile) * TILE_SIZE + TILE_SIZE / 2;
	ship->UpdateViewport(true, true);
}

void MakeSeaWithShips()
{
	constexpr uint8_t KINDS = 4;
	constexpr unsigned DISTANCE = 5;
	MakeFlatLand(0);
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (TileX(tile) < MapMaxX() && TileY(tile) < MapMaxY()) MakeSea(tile);
	}
	for (uint8_t looks = 0; looks < KINDS; looks++) {
		for (Direction dir = DIR_N; dir < DIR_END; ++dir) {
			PutShip(TileXY(6 + dir * DISTANCE, 10 + looks * DISTANCE), looks, dir);
		}
	}
	/* On their way out of a depot they are partly under its roof. */
	for (Axis axis : {AXIS_X, AXIS_Y}) {
		const TileIndex north = TileXY(12 + axis * 12, 40);
		const DiagDirection south = XYNSToDiagDir(axis, true);
		MakeShipDepot(north, COMPANY_FIRST, 0, DEPOT_PART_NORTH, axis, WATER_CLASS_SEA);
		MakeShipDepot(TileAddByDiagDir(north, south), COMPANY_FIRST, 0, DEPOT_PART_SOUTH, axis, WATER_CLASS_SEA);
		PutShip(north, 2, DiagDirToDir(ReverseDiagDir(south)));
	}
}
