/**
 * Stand-ins for stations: nobody builds any.
 */
#include "program/stand_in.h"
#include "station/base_station.h"
#include "station/station.h"
#include "station/station_func.h"

STAND_IN void BaseStation::PostDestructor(size_t) {}
STAND_IN void UpdateAllStationVirtCoords() {}
STAND_IN bool HasStationInUse(StationID, CompanyID) { return false; }
STAND_IN Station::~Station() {}
STAND_IN bool Station::TileBelongsToRailStation(TileIndex) const { return false; }
STAND_IN uint32_t Station::GetNewGRFVariable(const ResolverObject *, uint8_t, uint8_t, bool *available) const
{
	*available = false;
	return 0;
}
STAND_IN void Station::UpdateVirtCoord() {}
STAND_IN void Station::GetTileArea(TileArea *area, StationType) const { area->Clear(); }
STAND_IN const AirportFTAClass *Station::Airport() const { return nullptr; }
STAND_IN void Station::MarkTilesDirty(bool) const {}
STAND_IN Rect Station::GetCatchmentRect() const { return this->rect; }
STAND_IN void Station::RecomputeIndustriesNearForAll() {}
STAND_IN CommandCost StationRect::BeforeAddTile(TileIndex, StationRectMode) { return {}; }
STAND_IN RoadStop *Station::GetPrimaryRoadStop(const RoadVehicle *) const { return nullptr; }
