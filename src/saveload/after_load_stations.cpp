/** Stations after loading: how far they spread, and what add-ons, docks and road stops add to them. */
#include "industry/industry_gfx.h"
#include "industry/industrytype.h"
#include "newgrf/station_spec.h"
#include "saveload/after_load.h"
#include "station/airport.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"

/** An oil rig's station goes when there is no rig left. */
static void CheckOilRig(Station *st, TileIndex tile)
{
	// The helipad is looked for one tile further along y. At the map's edge there may be no such
	// tile, so INVALID_TILE is ruled out before the map is read.
	const TileIndex rig = TileAddWrap(tile, 0, 1);
	if (rig != INVALID_TILE && IsTileType(rig, MP_INDUSTRY) && GetCleanIndustryGfx(rig) == GFX_RIG_HELIPAD) {
		st->airport_type = AIRPORT_OILRIG;
	} else {
		DeleteOilRig(tile);
	}
}

void AfterLoadStationTiles()
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (!IsTileType(tile, MP_STATION)) continue;
		BaseStation *base = BaseStation::GetByTile(tile);
		base->rect.BeforeAddTile(tile, StationRect::ADD_FORCE);
		Station *st = Station::From(base);
		// Only a full station can be an oil rig's; for other kinds, such as waypoints, `st` is
		// null and just the rect grows.
		if (st != nullptr && IsOilRigTile(tile)) CheckOilRig(st, tile);
	}
}

void AfterLoadStations()
{
	for (BaseStation *base : BaseStation::Iterate()) {
		for (StationSpecList &entry : base->spec_list) {
			// Pointers to specs don't outlast a change of add-ons, so each is looked up again by
			// the add-on's id and its own number there. Entries with id 0 are left as they are.
			if (entry.grfid != 0) entry.spec = GetCustomStationSpecByGrf(entry.grfid, entry.localidx);
		}
		if (Station *st = Station::From(base)) {
			for (const RoadStop *stop = st->bus_stops; stop != nullptr; stop = stop->next) st->bus_area.Add(stop->tile);
			for (const RoadStop *stop = st->truck_stops; stop != nullptr; stop = stop->next) {
				st->truck_area.Add(stop->tile);
			}
		}
		StationUpdateAnimTriggers(base);
	}
}

void AfterLoadRoadStops()
{
	for (RoadStop *stop : RoadStop::Iterate()) {
		// The saved flag is dropped before MakeDriveThrough works on the stop, so that it doesn't
		// start from an old value.
		stop->status &= ~ROADSTOP_BASE;
		if (IsDriveThroughStopTile(stop->tile)) stop->MakeDriveThrough();
	}
}
