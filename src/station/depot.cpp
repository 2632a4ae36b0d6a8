/** The depots' pool. */
#include "station/depot.h"

#include "grid/tile_map.h"
#include "vehicle/order.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"
#include "window/window_type.h"

// A depot that goes takes along the orders to it, its window and the list of vehicles sharing it.
DepotPool _depot_pool("Depot");

/** The type of the vehicles that a depot's tile is for. */
static VehicleType GetDepotVehicleType(TileIndex tile)
{
	switch (GetTileType(tile)) {
		case MP_RAILWAY: return VEH_TRAIN;
		case MP_ROAD: return VEH_ROAD;
		case MP_WATER: return VEH_SHIP;
		default: return VEH_INVALID;
	}
}

Depot::~Depot()
{
	// When the whole pool is emptied, there is no single depot to tidy up after.
	if (CleaningPool()) return;

	RemoveOrderFromAllVehicles(OT_GOTO_DEPOT, this->index);
	DeleteWindowById(WCL_VEHICLE_DEPOT, this->tile);
	const VehicleType type = GetDepotVehicleType(this->tile);
	// Type and owner are read from the map, so the list can be closed only while the tile still
	// has a depot's tile type.
	if (type == VEH_INVALID) return;
	const uint32_t list = MakeVehicleListNumber(VLK_DEPOT, type, GetTileOwner(this->tile), this->index);
	DeleteWindowById(GetWindowClassForVehicleType(type), list);
}

Depot *Depot::GetByTile(TileIndex tile) { return Depot::Get(_m[tile].m2); }

void InitializeDepots() { _depot_pool.CleanPool(); }
