/** The depots' pool. */
#include "station/depot.h"

#include "grid/map.h"

DepotPool _depot_pool("Depot");

Depot *Depot::GetByTile(TileIndex tile) { return Depot::Get(_m[tile].m2); }

void InitializeDepots() { _depot_pool.CleanPool(); }
