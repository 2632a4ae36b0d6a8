/**
 * Stand-ins for airports and oil rigs.
 */
#include "program/stand_in.h"
#include "station/airport.h"
#include "station/station_build.h"
#include "station/station_func.h"

STAND_IN void UpdateAirportsNoise() {}
STAND_IN void InitializeAirports() {}
STAND_IN void UnInitializeAirports() {}
STAND_IN const AirportSpec *AirportSpec::Get(uint8_t)
{
	static const AirportSpec empty;
	return &empty;
}
STAND_IN const AirportTileSpec *AirportTileSpec::Get(uint8_t)
{
	static constexpr AirportTileSpec still = {0xFFFF, 0};
	return &still;
}
STAND_IN void BuildOilRig(TileIndex) {}
STAND_IN void DeleteOilRig(TileIndex) {}
STAND_IN CommandCost RemoveAirport(TileIndex, DoCommandFlag) { return CMD_ERROR; }
STAND_IN CommandCost RemoveDock(TileIndex, DoCommandFlag) { return CMD_ERROR; }
