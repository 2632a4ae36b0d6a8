/**
 * Stand-ins for the fast pathfinder on water: ships ask their own.
 */
#include "pathfinder/ship/opf_ship.h"
#include "pathfinder/zodi/zodi.h"
#include "program/stand_in.h"

STAND_IN Track ZodiShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits tracks)
{
	return OPFShipChooseTrack(v, tile, enterdir, tracks);
}
