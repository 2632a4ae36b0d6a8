/**
 * Stand-ins for the ships' own pathfinder: they take the first way.
 */
#include "grid/track_func.h"
#include "pathfinder/ship/opf_ship.h"
#include "program/stand_in.h"

STAND_IN Track OPFShipChooseTrack(const Ship *, TileIndex, DiagDirection, TrackBits tracks)
{
	return FindFirstTrack(tracks);
}
