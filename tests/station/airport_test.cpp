/*
 * Checks the tables behind the airports without building one. The first test walks the moves of
 * aircraft as a graph from the entry points, the second marks the tiles of each type on a grid,
 * and the third moves the date to see when a type is available. The expected counts are written
 * out here, so they must change together with the tables.
 */
#include "station/airport.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

#include "base/date_func.h"
#include "settings/game_settings.h"
#include "station/airport_draw.h"
#include "viewport/sprite_layout.h"

namespace {

/** Follows every row from the places where aircraft join, and finds no dead end and no place that nobody reaches. */
TEST(Airports, HaveWaysBetweenAllTheirPlaces)
{
	constexpr struct {
		uint8_t type;
		unsigned places, rows, terminals, helipads;
	} airports[] = {
		{AIRPORT_COUNTRY, 22, 37, 2, 0},
		{AIRPORT_CITY, 30, 56, 3, 0},
		{AIRPORT_HELIPORT, 9, 14, 0, 1},
		{AIRPORT_METROPOLITAN, 28, 50, 3, 0},
		{AIRPORT_INTERNATIONAL, 51, 123, 6, 2},
		{AIRPORT_COMMUTER, 37, 94, 3, 2},
		{AIRPORT_HELIDEPOT, 18, 33, 0, 1},
		{AIRPORT_INTERCONTINENTAL, 77, 222, 8, 2},
		{AIRPORT_HELISTATION, 33, 72, 0, 3},
		{AIRPORT_OILRIG, 9, 14, 0, 1},
		{AIRPORT_DUMMY, 4, 4, 0, 0},
	};
	for (const auto &expected : airports) {
		SCOPED_TRACE(expected.type);
		const AirportFTAClass *airport = GetAirport(expected.type);
		ASSERT_EQ(airport->GetNumPositions(), expected.places);
		EXPECT_EQ(std::accumulate(airport->terminals.begin(), airport->terminals.end(), 0u), expected.terminals);
		EXPECT_EQ(std::accumulate(airport->helipads.begin(), airport->helipads.end(), 0u), expected.helipads);

		unsigned rows = 0;
		std::vector<uint8_t> reached(airport->entry_points.begin(), airport->entry_points.end());
		std::vector<bool> seen(airport->GetNumPositions());
		while (!reached.empty()) {
			const uint8_t place = reached.back();
			reached.pop_back();
			ASSERT_LT(place, airport->GetNumPositions());
			// Many rows can lead to a place, but its own rows are counted once. A place that is
			// never reached leaves its rows out, and the sum at the end is too small.
			if (seen[place]) continue;
			seen[place] = true;
			for (const AirportFTA &row : airport->layout[place]) {
				rows++;
				EXPECT_EQ(row.position, place);
				// The next_position of a group row is not followed as a way to another place.
				if (row.heading != HEADING_GROUP) reached.push_back(row.next_position);
			}
		}
		EXPECT_EQ(rows, expected.rows);
	}
}

TEST(Airports, CoverTheirGroundWithTilesThatCanBeDrawn)
{
	for (uint8_t type = 0; type < NUM_AIRPORTS; type++) {
		SCOPED_TRACE(type);
		const AirportSpec *spec = AirportSpec::Get(type);
		std::vector<bool> covered(spec->size_x * spec->size_y);
		for (const AirportTileTable &tile : spec->table) {
			ASSERT_LT(tile.offset.x, spec->size_x);
			ASSERT_LT(tile.offset.y, spec->size_y);
			covered[tile.offset.y * spec->size_x + tile.offset.x] = true;
			EXPECT_NE(GetAirportTileLayout(tile.gfx, 0)->ground.sprite, 0u);
		}
		// As many tiles as squares, with every square covered, also means that no two tiles share
		// a square.
		EXPECT_EQ(spec->table.size(), covered.size());
		EXPECT_EQ(std::count(covered.begin(), covered.end(), true), std::ssize(covered));
	}
	const auto flag = [](uint8_t frame) { return GetAirportTileLayout(39, frame)->seq[1].image.sprite; };
	EXPECT_EQ(flag(0) + 3, flag(3));
}

TEST(Airports, CanBeBuiltInTheirYears)
{
	const AirportSpec *country = AirportSpec::Get(AIRPORT_COUNTRY);
	const auto available_in = [country](Year year) {
		SetDate(ConvertYMDToDate(year, 0, 1));
		return country->IsAvailable();
	};
	EXPECT_TRUE(available_in(1959));
	EXPECT_FALSE(available_in(1960));
	// This lifts only the end of the years: in 1960 the intercontinental airport still can't be
	// built.
	_settings_game.station.never_expire_airports = true;
	EXPECT_TRUE(available_in(1960));
	EXPECT_FALSE(AirportSpec::Get(AIRPORT_INTERCONTINENTAL)->IsAvailable());
}

} // namespace
