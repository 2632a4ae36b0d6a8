/** The pool of stations and waypoints. */
#include "station/base_station.h"

#include "station/station_func.h"

StationPool _station_pool("Station");

BaseStation *BaseStation::GetByTile(TileIndex tile) { return BaseStation::GetIfValid(_m[tile].m2); }

void InitializeStations() { _station_pool.CleanPool(); }
