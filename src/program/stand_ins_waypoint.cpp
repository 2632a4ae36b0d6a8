/**
 * Stand-ins for waypoints.
 */
#include "program/stand_in.h"
#include "station/waypoint.h"

// Writes through available unchecked, so it must not be null.
STAND_IN uint32_t Waypoint::GetNewGRFVariable(const ResolverObject *, uint8_t, uint8_t, bool *available) const
{
	*available = false;
	return 0;
}
