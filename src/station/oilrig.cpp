/**
 * The stations of oil rigs: nobody owns them, and ships and helicopters of all companies call there.
 */
#include "base/date_func.h"
#include "base/log.h"
#include "map/animated_tile.h"
#include "map/water.h"
#include "station/airport.h"
#include "station/station.h"
#include "station/station_build.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "viewport/viewport_func.h"

// A rig's single tile serves as both airport and dock of an ownerless station, made and removed
// along with the rig. If the pool is full, the rig simply stays without a station.
void BuildOilRig(TileIndex tile)
{
	if (!Station::CanAllocateItem()) {
		DEBUG(misc, 0, "Can't allocate station for oilrig at 0x%X, reverting to oilrig only", tile);
		return;
	}

	Station *st = FoundStation(tile, STATIONNAMING_OILRIG);
	DeleteAnimatedTile(tile);
	MakeOilRig(tile, st->index, GetWaterClass(tile));
	st->owner = OWNER_NONE;
	st->facilities = FACILITY_AIRPORT | FACILITY_DOCK;
	st->airport_type = AIRPORT_OILRIG;
	st->airport_tile = tile;
	st->dock_tile = tile;
	st->build_date = _date;
	st->rect.BeforeAddTile(tile, StationRect::ADD_FORCE);

	st->UpdateVirtCoord();
	UpdateStationAcceptance(st, false);
	// Comes after the rectangle has its tile, because an empty rectangle would give an empty list.
	st->RecomputeIndustriesNear();
}

void DeleteOilRig(TileIndex tile)
{
	// Looked up first, since the tile no longer leads to the station once it is water.
	Station *st = Station::GetByTile(tile);
	MakeWaterKeepingClass(tile, OWNER_NONE);
	MarkTileDirtyByTile(tile);

	st->dock_tile = INVALID_TILE;
	st->airport_tile = INVALID_TILE;
	st->facilities &= ~(FACILITY_AIRPORT | FACILITY_DOCK);
	st->airport_blocks = 0;
	st->rect.AfterRemoveTile(st, tile);
	// Other parts may have joined the station; then it lives on without the rig.
	if (st->IsInUse()) {
		AfterStationPartRemoved(st, SVW_PLANES);
	} else {
		st->Destroy();
	}
}
