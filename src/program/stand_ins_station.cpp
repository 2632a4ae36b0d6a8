/**
 * Stand-ins for stations: nobody builds any, and nobody hears of them.
 */
#include "program/stand_in.h"
#include "station/airport.h"
#include "station/base_station.h"
#include "station/depot.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_build.h"
#include "station/station_func.h"
#include "station/waypoint.h"

STAND_IN void BaseStation::PostDestructor(size_t) {}
STAND_IN Depot::~Depot() {}

STAND_IN void OnTick_Station() {}
STAND_IN void StationMonthlyLoop() {}
STAND_IN void UpdateAllStationVirtCoords() {}
STAND_IN void UpdateAirportsNoise() {}
STAND_IN void InitializeAirports() {}
STAND_IN void UnInitializeAirports() {}
STAND_IN const AirportSpec *AirportSpec::Get(uint8_t) { return nullptr; }

STAND_IN const StationList *StationFinder::GetStations() { return &this->stations; }
STAND_IN void FindStationsAroundTiles(const TileArea &, StationList *) {}
STAND_IN unsigned MoveGoodsToStation(CargoID, unsigned, SourceType, SourceID, const StationList *) { return 0; }
STAND_IN void ModifyStationRatingAround(TileIndex, Owner, int, unsigned) {}
STAND_IN bool HasStationInUse(StationID, CompanyID) { return false; }
STAND_IN bool IsHangar(TileIndex) { return false; }
STAND_IN void BuildOilRig(TileIndex) {}
STAND_IN void DeleteOilRig(TileIndex) {}
STAND_IN CommandCost ClearTile_Station(TileIndex, DoCommandFlag) { return CMD_ERROR; }

STAND_IN Station::~Station() {}
STAND_IN bool Station::TileBelongsToRailStation(TileIndex) const { return false; }
STAND_IN uint32_t Station::GetNewGRFVariable(const ResolverObject *, uint8_t, uint8_t, bool *available) const
{
	*available = false;
	return 0;
}
STAND_IN void Station::UpdateVirtCoord() {}
STAND_IN void Station::GetTileArea(TileArea *area, StationType) const { area->Clear(); }
STAND_IN unsigned Station::GetPlatformLength(TileIndex) const { return 0; }
STAND_IN unsigned Station::GetPlatformLength(TileIndex, DiagDirection) const { return 0; }
STAND_IN const AirportFTAClass *Station::Airport() const { return nullptr; }
STAND_IN void Station::MarkTilesDirty(bool) const {}
STAND_IN Rect Station::GetCatchmentRect() const { return this->rect; }

STAND_IN Waypoint::~Waypoint() {}
STAND_IN bool Waypoint::TileBelongsToRailStation(TileIndex) const { return false; }
STAND_IN uint32_t Waypoint::GetNewGRFVariable(const ResolverObject *, uint8_t, uint8_t, bool *available) const
{
	*available = false;
	return 0;
}
STAND_IN void Waypoint::UpdateVirtCoord() {}
STAND_IN void Waypoint::GetTileArea(TileArea *area, StationType) const { area->Clear(); }

STAND_IN void RoadStop::Entry::CheckIntegrity(const RoadStop *) const {}
STAND_IN void Station::RecomputeIndustriesNearForAll() {}
