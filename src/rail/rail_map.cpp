/**
 * Rails wherever they lie.
 */
#include "rail/rail_map.h"

#include "map/tunnelbridge_map.h"
#include "road/road_map.h"
#include "station/station_map.h"

// Guards GetTileRailType, which takes tiles of any type: the rail type bits of m3 are read only
// where this finds rails, and elsewhere the answer is INVALID_RAILTYPE.
static bool CarriesRails(TileIndex tile)
{
	switch (GetTileType(tile)) {
		case MP_RAILWAY: return true;
		case MP_ROAD: return IsLevelCrossing(tile);
		case MP_STATION: return HasStationRail(tile);
		case MP_TUNNELBRIDGE: return GetTunnelBridgeTransportType(tile) == TRANSPORT_RAIL;
		default: return false;
	}
}

RailType GetTileRailType(TileIndex tile) { return CarriesRails(tile) ? GetRailType(tile) : INVALID_RAILTYPE; }
