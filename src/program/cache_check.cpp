/**
 * The hunt for players who no longer see the same game: a value that is remembered for speed and no longer true is the
 * usual reason.
 */
#include "program/cache_check.h"

#include <vector>

#include "base/log.h"
#include "cargo/cargopacket.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_map.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"

/** Finds the cache of each part of a vehicle again, and reports the parts whose cache was wrong. */
template <class Cache, class T>
static void CheckVehicleCache(T *front, void (*update)(T *), const char *name)
{
	std::vector<Cache> before;
	for (const T *part = front; part != nullptr; part = part->Next()) before.push_back(*part);
	update(front);

	unsigned index = 0;
	for (const T *part = front; part != nullptr; part = part->Next(), index++) {
		if (static_cast<const Cache &>(*part) == before[index]) continue;
		DEBUG(desync, 2, "%s cache mismatch: vehicle %i, company %i, unit number %i, wagon %i", name, front->index,
			front->owner, front->unit_number, index);
	}
}

void CheckCaches()
{
	for (const RoadStop *stop : RoadStop::Iterate()) {
		if (IsBayStopTile(stop->tile)) continue;
		stop->GetEntry(DIAGDIR_NE)->CheckIntegrity(stop);
		stop->GetEntry(DIAGDIR_NW)->CheckIntegrity(stop);
	}

	for (Vehicle *v : Vehicle::Iterate()) {
		if (v != v->First() || v->IsCrashed() || !v->IsPrimaryVehicle()) continue;
		switch (v->type) {
			case VEH_TRAIN:
				CheckVehicleCache<TrainCache>(
					Train::From(v), +[](Train *t) { t->ConsistChanged(true); }, "train");
				break;
			case VEH_ROAD:
				CheckVehicleCache<RoadVehicleCache>(RoadVehicle::From(v), &RoadVehUpdateCache, "road vehicle");
				break;
			case VEH_AIRCRAFT:
				CheckVehicleCache<AircraftCache>(Aircraft::From(v), &UpdateAircraftCache, "aircraft");
				break;
			default: break;
		}
	}

	for (Vehicle *v : Vehicle::Iterate()) v->cargo.InvalidateCache();
	for (Station *st : Station::Iterate()) {
		for (GoodsEntry &goods : st->goods) goods.cargo.InvalidateCache();
	}
}
