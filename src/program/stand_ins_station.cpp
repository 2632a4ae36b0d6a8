/**
 * Stand-ins for stations: what their other rooms know.
 */
#include "program/stand_in.h"
#include "station/station.h"

STAND_IN uint32_t Station::GetNewGRFVariable(const ResolverObject *, uint8_t, uint8_t, bool *available) const
{
	*available = false;
	return 0;
}
