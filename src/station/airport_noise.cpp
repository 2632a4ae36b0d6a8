/**
 * The noise of airports: the nearest town hears each one, less of it the further away it is.
 */
#include <algorithm>
#include <climits>

#include "settings/game_settings.h"
#include "station/airport.h"
#include "station/station.h"
#include "station/station_func.h"
#include "town/town.h"

namespace {

/** From a town's centre to the nearest tile of an airport. */
unsigned GetDistance(const AirportSpec *as, TileIndex town_tile, TileIndex airport_tile)
{
	// The distance along one axis, 0 within the airport. With first 10 and size 4 the last place
	// is 13, so 7 gives 3, 12 gives 0 and 15 gives 2. Each difference is taken larger minus
	// smaller, so the unsigned values can't wrap.
	const auto gap = [](unsigned place, unsigned first, unsigned size) {
		if (place < first) return first - place;
		const unsigned last = first + size - 1;
		return place > last ? place - last : 0;
	};
	return gap(TileX(town_tile), TileX(airport_tile), as->size_x) +
		   gap(TileY(town_tile), TileY(airport_tile), as->size_y);
}

} // namespace

uint8_t GetAirportNoiseLevelForTown(const AirportSpec *as, TileIndex town_tile, TileIndex airport_tile)
{
	if (as->noise_level < 2) return as->noise_level; // always heard

	// A level is lost every 8, 12 or 16 tiles for a tolerance of 0, 1 or 2.
	const unsigned tiles_per_level = 8 + 4 * _settings_game.difficulty.town_council_tolerance;
	const unsigned lost = GetDistance(as, town_tile, airport_tile) / tiles_per_level;
	// At tolerance 1, level 5 heard from 30 tiles away loses 30 / 12 = 2 and leaves 3. From 60
	// tiles on it stays at 1.
	return lost >= as->noise_level ? 1 : as->noise_level - lost;
}

Town *AirportGetNearestTown(const AirportSpec *as, TileIndex airport_tile)
{
	Town *nearest = nullptr;
	unsigned shortest = UINT_MAX;
	for (Town *t : Town::Iterate()) {
		const unsigned distance = GetDistance(as, t->centre_tile, airport_tile);
		// Of towns equally far away, the first in the pool keeps the airport.
		if (distance >= shortest) continue;
		shortest = distance;
		nearest = t;
	}
	return nearest;
}

void CountAirportNoise(const Station *st, int airports)
{
	const AirportSpec *as = AirportSpec::Get(st->airport_type);
	Town *nearest = AirportGetNearestTown(as, st->airport_tile);
	if (nearest == nullptr) return;
	nearest->noise_reached += airports * GetAirportNoiseLevelForTown(as, nearest->centre_tile, st->airport_tile);
}

void UpdateAirportsNoise()
{
	// CountAirportNoise only adds to what is there, so all sums must start from 0.
	for (Town *t : Town::Iterate()) t->noise_reached = 0;
	for (const Station *st : Station::Iterate()) {
		if (st->airport_tile != INVALID_TILE) CountAirportNoise(st, 1);
	}
}

unsigned GetNumAirportsAllowed(const Town *town)
{
	constexpr unsigned MAX_AIRPORTS_OF_TOWN = 2;
	unsigned count = 0;
	for (const Station *st : Station::Iterate()) {
		const bool has_airport = (st->facilities & FACILITY_AIRPORT) != 0 && st->airport_type != AIRPORT_OILRIG;
		if (has_airport && st->town == town) count++;
	}
	// Three airports count as two here; otherwise the unsigned difference would wrap to a huge
	// number.
	return MAX_AIRPORTS_OF_TOWN - std::min(count, MAX_AIRPORTS_OF_TOWN);
}

uint16_t Town::MaxTownNoise() const
{
	// Without this, a town without people would still stand the basic 3.
	if (this->population == 0) return 0;
	const unsigned tolerance = _settings_game.difficulty.town_council_tolerance;
	// With 800 people to a level, a town of 2400 stands 3 + 3 = 6.
	return this->population / _settings_game.economy.town_noise_population[tolerance] + 3;
}
