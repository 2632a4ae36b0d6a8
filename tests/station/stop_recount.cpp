/*
 * Checks that road stops and towns get the same values again when these are worked out anew. The
 * stops are copied by tile, their links are wiped and rebuilt by the after-load function, and a
 * second copy must equal the first. Noise isn't wiped, just recounted and compared town by town.
 */
#include "station/stop_recount.h"

#include <gtest/gtest.h>

#include <map>

#include "saveload/after_load.h"
#include "station/roadstop.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "town/town.h"

namespace {

struct Memory {
	TileIndex base = INVALID_TILE; ///< of its line
	RoadStop::Entry east, west;

	bool operator==(const Memory &) const = default;
};

/** By tile, for all drive-through stops. */
std::map<TileIndex, Memory> GetMemory()
{
	std::map<const RoadStop::Entry *, TileIndex> bases;
	for (const RoadStop *stop : RoadStop::Iterate()) {
		if ((stop->status & ROADSTOP_BASE) == 0) continue;
		EXPECT_TRUE(bases.emplace(stop->east_entry.get(), stop->tile).second) << "two bases in a line " << stop->tile;
	}
	std::map<TileIndex, Memory> memory;
	for (const RoadStop *stop : RoadStop::Iterate()) {
		EXPECT_EQ(RoadStop::GetByTile(stop->tile, GetRoadStopType(stop->tile)), stop) << stop->tile;
		if (IsStandardRoadStopTile(stop->tile)) continue;
		// The entries are copied by value, since the recount may put others in their place.
		memory[stop->tile] = {bases[stop->east_entry.get()], *stop->east_entry, *stop->west_entry};
	}
	return memory;
}

} // namespace

void ExpectStopsAndNoiseToBeCounted()
{
	const std::map<TileIndex, Memory> stops = GetMemory();
	for (RoadStop *stop : RoadStop::Iterate()) {
		// All links go before the recount, so no stop can find an old entry at its neighbour.
		stop->east_entry = stop->west_entry = nullptr;
		stop->status &= ~ROADSTOP_BASE;
	}
	AfterLoadRoadStops();
	EXPECT_EQ(GetMemory(), stops);

	std::map<TownID, uint16_t> noise;
	for (const Town *t : Town::Iterate()) noise[t->index] = t->noise_reached;
	UpdateAirportsNoise();
	for (const Town *t : Town::Iterate()) EXPECT_EQ(t->noise_reached, noise[t->index]) << t->index;
}
