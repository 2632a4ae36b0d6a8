/**
 * Lists that fill themselves, in a game that has one of everything: they agree with the game, and with each other.
 */
#include <algorithm>
#include <cstdlib>
#include <sstream>

#include <gtest/gtest.h>

#include "cargo/subsidy.h"
#include "grid/tile_map.h"
#include "industry/industry.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "support/complete_game.h"
#include "support/script_line.h"
#include "town/town.h"
#include "vehicle/vehicle.h"

namespace {

// Checks the lists that scripts get ready filled against a game that has been played for the
// purpose. The first test compares their sizes with what is counted directly in the game's pools.
// The second compares lists with each other, so that a vehicle that visits a station is also found
// among the vehicles of that station. The last works out the tiles around an industry by itself
// and expects the same ones from the script. The fixture loads the game before each test, and the
// scripts play as its first company.
class FilledLists : public testing::Test {
protected:
	void SetUp() override { PlayCompleteGame(); }
};

/** How many objects of a kind suit. */
template <class T, class Condition>
std::string Count(const Condition &suits)
{
	int count = 0;
	// The condition gives a bool, which adds 1 for an object that suits and 0 for another.
	for (const T *object : T::Iterate()) count += suits(object);
	return std::to_string(count);
}

TEST_F(FilledLists, ShowWhatTheCompanyMayKnow)
{
	// Only whole vehicles count, as wagons and other parts belong to the vehicle at their head and
	// aren't listed on their own.
	const auto own_vehicle = [](const Vehicle *v) { return v->owner == COMPANY_FIRST && v->IsPrimaryVehicle(); };
	const auto own_station = [](const Station *st) { return st->owner == COMPANY_FIRST; };
	const auto all = [](const auto *) { return true; };
	// Parameters that make no sense give empty lists, not mistakes. Several of them are added up
	// in one line: a count can't be negative, so a sum of 0 means that each list is empty.
	const std::pair<std::string, std::string> cases[] = {
		{"AITownList().Count()", Count<Town>(all)},
		{"AIIndustryList().Count()", Count<Industry>(all)},
		{"AISubsidyList().Count()", Count<Subsidy>(all)},
		{"AIVehicleList().Count()", Count<Vehicle>(own_vehicle)},
		{"AIStationList(31).Count()", Count<Station>(own_station)},
		{"AIStationList(0).Count()", "0"},
		{"AICargoList().Count()", "11"},
		{"AIBridgeList().Count()", "10"},
		{"AIBridgeList_Length(-1).Count() + AIBridgeList_Length(1).Count()", "0"},
		{"AIEngineList(4).Count() + AIVehicleList_DefaultGroup(-1).Count() + AIDepotList(4).Count()", "0"},
		{"AIVehicleList_Station(65535).Count() + AIVehicleList_SharedOrders(65535).Count()", "0"},
	};
	ScriptLine script(COMPANY_FIRST);
	for (const auto &[line, answer] : cases) EXPECT_EQ(script.Run(line).answer, answer) << line;
}

TEST_F(FilledLists, AgreeWithEachOther)
{
	/* Each gives back how many things it has compared, or a text that tells what is wrong. */
	constexpr const char *LINES[] = {
		"local n = 0; foreach (v, x in AIVehicleList()) foreach (s, y in AIStationList_Vehicle(v)) {"
		"	if (!AIVehicleList_Station(s).HasItem(v)) return \"vehicle \" + v; n++; } return n",
		"local n = 0; foreach (v, x in AIVehicleList()) foreach (s, y in AIWaypointList_Vehicle(v)) {"
		"	if (!AIVehicleList_Station(s).HasItem(v) || !AIWaypointList(17).HasItem(s)) return \"vehicle \" + v; n++; }"
		"return n",
		"local n = 0; foreach (v, x in AIVehicleList()) foreach (w, y in AIVehicleList_SharedOrders(v)) {"
		"	if (!AIVehicleList_SharedOrders(w).HasItem(v)) return \"vehicle \" + v; n++; } return n",
		"local rest = AIVehicleList(); foreach (g, x in AIGroupList()) rest.RemoveList(AIVehicleList_Group(g));"
		"for (local t = 0; t < 4; t++) rest.RemoveList(AIVehicleList_DefaultGroup(t));"
		"return rest.IsEmpty() ? AIGroupList().Count() : \"vehicles without a group\"",
		"local n = 0; for (local t = 0; t < 4; t++) foreach (d, x in AIDepotList(t))"
		"	n += AIVehicleList_Depot(d).Count(); return n",
		"local n = 0; foreach (i, x in AIIndustryList()) {"
		"	foreach (c, y in AICargoList_IndustryProducing(i))"
		"		if (!AIIndustryList_CargoProducing(c).HasItem(i)) return \"industry \" + i; else n++;"
		"	foreach (c, y in AICargoList_IndustryAccepting(i))"
		"		if (!AIIndustryList_CargoAccepting(c).HasItem(i)) return \"industry \" + i; else n++; } return n",
		"local n = 0; for (local t = 0; t < 4; t++) n += AIEngineList(t).Count(); return n",
		"AISignList().Count()",
		"AIRailTypeList().Count()",
		"AIIndustryTypeList().Count()",
		"AIBridgeList_Length(4).Count()",
	};
	ScriptLine script(COMPANY_FIRST);
	for (const char *line : LINES) {
		const ScriptOutcome outcome = script.Run(line);
		// A text such as "vehicle 12" is read as 0, because it doesn't start with a digit, so it
		// fails just as a count of 0 does. Lists that agree merely because there was nothing to
		// compare don't pass.
		EXPECT_GT(std::atoi(outcome.answer.c_str()), 0) << line << ": " << outcome.answer << outcome.mistake;
	}
}

/** The tiles that a line gives. */
std::vector<TileIndex> TilesOf(ScriptLine &script, const std::string &line)
{
	// Sorted by tile, upwards, since a list has its own order and the vectors are compared element
	// by element. The tiles then come in the order in which the area around an industry is walked
	// through.
	const std::string tiles = script
								  .Run("local t = \"\", l = " + line +
									   "; l.Sort(AIList.SORT_BY_ITEM, true); foreach (i, v in l) t += i + \" \";"
									   "return t")
								  .answer;
	std::vector<TileIndex> result;
	std::istringstream in(tiles);
	for (TileIndex tile; in >> tile;) result.push_back(tile);
	return result;
}

TEST_F(FilledLists, KnowWhereAnIndustryIsServed)
{
	ScriptLine script(COMPANY_FIRST);
	// The radius of 1000 reaches far beyond the map, which shows that tiles outside it are left
	// out.
	for (int radius : {1, 4, 10, 1000}) {
		// Starts three places before the end of the pool, so at most three industries are tried
		// for each radius.
		for (const Industry *i : Industry::Iterate(Industry::GetPoolSize() - 3)) {
			std::vector<TileIndex> around, accepting;
			for (TileIndex tile : GetAreaAround(i->location, radius)) {
				// The industry's own tiles don't count as being around it, but those of another
				// industry do.
				if (!IsValidTile(tile) || (IsTileType(tile, MP_INDUSTRY) && GetIndustryIndex(tile) == i->index))
					continue;
				around.push_back(tile);
				// Comes after the tile has been added to around, so the list for producing is
				// still checked in full at 1000, while adding up the acceptance of so large an
				// area for each tile is spared.
				if (radius > 10) continue;
				// What a station of a single tile would accept here with this radius.
				const CargoArray acceptance = GetAcceptanceAroundTiles(tile, 1, 1, radius);
				// One accepted cargo is enough. The test for INVALID_CARGO must come first, as an
				// unused place in the list can't serve as an index into acceptance.
				if (std::ranges::any_of(
						i->accepted_cargo, [&](CargoID c) { return c != INVALID_CARGO && acceptance[c] > 0; })) {
					accepting.push_back(tile);
				}
			}
			// An industry that produces nothing has no tiles to offer, however near they are. Both
			// places must be empty, since either may hold the only cargo.
			if (i->produced_cargo[0] == INVALID_CARGO && i->produced_cargo[1] == INVALID_CARGO) around.clear();
			const std::string arguments = "(" + std::to_string(i->index) + ", " + std::to_string(radius) + ")";
			EXPECT_EQ(TilesOf(script, "AITileList_IndustryProducing" + arguments), around) << arguments;
			// The same limit as in the loop: beyond it accepting was never filled, so there is
			// nothing to compare with.
			if (radius <= 10) {
				EXPECT_EQ(TilesOf(script, "AITileList_IndustryAccepting" + arguments), accepting) << arguments;
			}
		}
	}
}

} // namespace
