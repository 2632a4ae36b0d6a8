/*
 * Offers two checks to tests that have changed the map by many commands. The first notes what the
 * stations know about their place, wipes it, lets the code that runs after loading work it out
 * again from the map, and compares the two. The second clears the station tiles as their owners,
 * then lets time pass until the empty stations are gone. Both report through test expectations and
 * change the running game, so the second belongs at the end of a test.
 */
#include "station/station_recount.h"

#include <gtest/gtest.h>

#include <map>
#include <tuple>
#include <vector>

#include "base/date_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "saveload/after_load.h"
#include "station/roadstop.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"

namespace {

// What must be the same before and after the recount. The rail area isn't kept here, as it is
// compared with the map directly.
struct Memory {
	StationRect rect;
	std::vector<TileIndex> areas;
	std::vector<Industry *> industries;

	// This compares the industries as pointers and in order, so the recount has to list them in
	// the same order as the game did.
	bool operator==(const Memory &) const = default;
};

Memory GetMemory(const BaseStation *base)
{
	Memory memory = {.rect = base->rect};
	const Station *st = Station::From(base);
	// A waypoint isn't a Station, so for it only the rectangle is remembered.
	if (st == nullptr) return memory;
	for (const TileArea &area : {st->bus_area, st->truck_area}) {
		memory.areas.insert(memory.areas.end(), {area.tile, area.w, area.h});
	}
	memory.industries = st->industries_near;
	return memory;
}

/** The smallest area around all rail tiles of a station. */
TileArea FindRailArea(const BaseStation *st)
{
	TileArea area;
	// An empty rectangle has no corners to loop over. The area returned then has no valid tile,
	// which the caller takes to mean that there are no rails.
	if (st->rect.IsEmpty()) return area;
	const StationRect &rect = st->rect;
	for (TileIndex tile : TileArea(TileXY(rect.left, rect.top), TileXY(rect.right, rect.bottom))) {
		if (st->TileBelongsToRailStation(tile)) area.Add(tile);
	}
	return area;
}

} // namespace

void ExpectStationsToKnowWhereTheyAre()
{
	std::map<StationID, Memory> before;
	for (BaseStation *base : BaseStation::Iterate()) {
		before[base->index] = GetMemory(base);
		// Emptied for all stations before anything is worked out again; otherwise an outdated
		// value would simply be found again and pass.
		base->rect.MakeEmpty();
		if (Station *st = Station::From(base)) {
			st->bus_area.Clear();
			st->truck_area.Clear();
		}
	}
	// Tiles come first, because they give back the rectangles and stop areas that the later steps
	// start from.
	AfterLoadStationTiles();
	AfterLoadStations();
	Station::RecomputeIndustriesNearForAll();
	for (const BaseStation *st : BaseStation::Iterate()) {
		ASSERT_EQ(GetMemory(st), before[st->index]) << "station " << st->index;
		const TileArea rails = FindRailArea(st);
		ASSERT_EQ(
			std::tie(st->train_area.tile, st->train_area.w, st->train_area.h), std::tie(rails.tile, rails.w, rails.h));
		ASSERT_EQ(rails.tile != INVALID_TILE, (st->facilities & FACILITY_TRAIN) != 0);
		ASSERT_EQ(st->rect.IsEmpty(), !st->IsInUse()) << "station " << st->index;
		// A station in use must have its label within or close to its rectangle. One that is no
		// longer in use has an empty rectangle, which contains no label.
		const bool is_label_inside = st->rect.PtInExtendedRect(TileX(st->sign_tile), TileY(st->sign_tile));
		ASSERT_EQ(is_label_inside, st->IsInUse()) << "station " << st->index;
	}
}

/** Removes a drive-through stop, and expects that the road is left to its owners. */
static void RemoveFromRoad(TileIndex tile)
{
	// Types, pieces and owners are read before the command, since the stop's tile is a plain road
	// afterwards.
	const RoadTypes types = GetRoadTypes(tile);
	const RoadBits pieces = AxisToRoadBits(DiagDirToAxis(GetRoadStopDir(tile)));
	Owner owners[ROADTYPE_END];
	for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) owners[rt] = GetRoadOwner(tile, rt);

	const RoadStopToRemove stop = {GetRoadStopType(tile)};
	EXPECT_TRUE(DoCommand(tile, stop, DCF_EXECUTE, CMD_REMOVE_ROAD_STOP).Succeeded()) << tile;
	// This stops here on failure, as the questions below make sense only for a road tile.
	ASSERT_TRUE(IsNormalRoadTile(tile)) << tile;
	EXPECT_EQ(GetRoadTypes(tile), types) << tile;
	for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) {
		EXPECT_EQ(GetRoadBits(tile, rt), HasRoadType(types, rt) ? pieces : ROAD_NONE) << tile;
		EXPECT_EQ(GetRoadOwner(tile, rt), owners[rt]) << tile;
	}
}

void RemoveAllStations()
{
	// Eight turns of 250 ticks, the longest that an unused station can last whatever its index.
	constexpr int UNTIL_FORGOTTEN = 2'000;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		// Oil rigs stay, and the last loop below allows for their stations.
		if (!IsTileType(tile, MP_STATION) || IsOilRigTile(tile)) continue;
		const Owner owner = GetTileOwner(tile);
		// The owner of the tile acts, for this one tile only. Where the owner is no company, the
		// first company acts instead.
		const ActAs company(Company::IsValidID(owner) ? owner : COMPANY_FIRST);
		if (IsDriveThroughStopTile(tile)) {
			RemoveFromRoad(tile);
		} else {
			EXPECT_TRUE(DoCommand(tile, {}, DCF_EXECUTE, CMD_LANDSCAPE_CLEAR).Succeeded()) << tile;
		}
	}
	const ActAs nobody(OWNER_NONE);
	for (int tick = 0; tick < UNTIL_FORGOTTEN; tick++) {
		_tick_counter++;
		OnTick_Station();
	}
	// What is left must belong to an oil rig, so a station that outlived its tiles shows up here.
	for (const BaseStation *st : BaseStation::Iterate()) EXPECT_TRUE(IsOilRigTile(st->sign_tile)) << st->index;
	EXPECT_EQ(RoadStop::GetNumItems(), 0u);
}
