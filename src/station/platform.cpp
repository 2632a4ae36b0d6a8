/**
 * Platforms: rows of rail tiles of one station that trains can pass in one go.
 */
#include "newgrf/station_spec.h"
#include "rail/rail.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"

bool IsSamePlatform(TileIndex tile, TileIndex start)
{
	return tile < MapSize() && IsRailStationTile(tile) && IsCompatibleRail(GetRailType(tile), GetRailType(start)) &&
		   GetRailStationAxis(tile) == GetRailStationAxis(start) && GetStationIndex(tile) == GetStationIndex(start) &&
		   !IsStationTileBlocked(tile);
}

unsigned Station::GetPlatformLength(TileIndex tile, DiagDirection dir) const
{
	const TileIndexDiff step = TileOffsByDiagDir(dir);
	unsigned length = 1;
	while (IsSamePlatform(tile + step * length, tile)) length++;
	return length;
}

unsigned Station::GetPlatformLength(TileIndex tile) const
{
	const DiagDirection forward = AxisToDiagDir(GetRailStationAxis(tile));
	return this->GetPlatformLength(tile, forward) + this->GetPlatformLength(tile, ReverseDiagDir(forward)) - 1;
}
