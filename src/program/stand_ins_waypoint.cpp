/**
 * Stand-ins for waypoints.
 */
#include "program/stand_in.h"
#include "station/waypoint.h"

STAND_IN Waypoint::~Waypoint() {}
STAND_IN bool Waypoint::TileBelongsToRailStation(TileIndex) const { return false; }
STAND_IN uint32_t Waypoint::GetNewGRFVariable(const ResolverObject *, uint8_t, uint8_t, bool *available) const
{
	*available = false;
	return 0;
}
STAND_IN void Waypoint::UpdateVirtCoord() {}
STAND_IN void Waypoint::GetTileArea(TileArea *area, StationType) const { area->Clear(); }
