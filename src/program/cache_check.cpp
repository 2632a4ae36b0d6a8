/**
 * The hunt for players who no longer see the same game: a value that is remembered for speed and no longer true is the
 * usual reason.
 */
#include "program/cache_check.h"

#include <array>
#include <string>
#include <vector>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "cargo/cargopacket.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_map.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"

/** Whether a part's answers to add-ons are the same as before, as far as both were asked for. */
static bool HasSameAnswers(const Vehicle &part, uint8_t valid, const std::array<uint32_t, 4> &answers)
{
	for (const uint8_t i : SetBits(part.grf_cache_valid & valid)) {
		if (part.grf_cache[i] != answers[i]) return false;
	}
	return true;
}

/** Finds what each part of a vehicle remembers again, and reports the parts where that was wrong. */
template <class Cache, class T>
static void CheckVehicleCache(T *front, void (*update)(T *), const char *name)
{
	struct Memory {
		uint8_t grf_cache_valid;
		std::array<uint32_t, 4> grf_cache;
		Cache cache;
	};
	std::vector<Memory> before;
	for (const T *part = front; part != nullptr; part = part->Next()) {
		before.push_back({part->grf_cache_valid, part->grf_cache, *part});
	}
	update(front);

	unsigned index = 0;
	for (const T *part = front; part != nullptr; part = part->Next(), index++) {
		const Memory &memory = before[index];
		if (!HasSameAnswers(*part, memory.grf_cache_valid, memory.grf_cache)) {
			DEBUG(desync, 2, "vehicle cache mismatch: type %i, vehicle %i, company %i, unit number %i, wagon %i",
				front->type, front->index, front->owner, front->unit_number, index);
		}
		if (static_cast<const Cache &>(*part) == memory.cache) continue;
		const std::string wagon = front->type == VEH_AIRCRAFT ? "" : str_fmt(", wagon %i", index);
		DEBUG(desync, 2, "%s cache mismatch: vehicle %i, company %i, unit number %i%s", name, front->index,
			front->owner, front->unit_number, wagon.c_str());
	}
}

void CheckCaches()
{
	for (const RoadStop *stop : RoadStop::Iterate()) {
		if (IsStandardRoadStopTile(stop->tile)) continue;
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
