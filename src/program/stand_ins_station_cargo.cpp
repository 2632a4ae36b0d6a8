/**
 * Stand-ins for the cargo of stations: none is taken, and nobody rates them.
 */
#include "program/stand_in.h"
#include "station/station_func.h"

STAND_IN void OnTick_Station() {}
STAND_IN void StationMonthlyLoop() {}
STAND_IN const StationList *StationFinder::GetStations() { return &this->stations; }
STAND_IN void FindStationsAroundTiles(const TileArea &, StationList *) {}
STAND_IN unsigned MoveGoodsToStation(CargoID, unsigned, SourceType, SourceID, const StationList *) { return 0; }
STAND_IN void ModifyStationRatingAround(TileIndex, Owner, int, unsigned) {}
