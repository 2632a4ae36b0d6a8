/**
 * Where towns are: whose land a tile is, and how close to the centre it lies.
 */
#include <algorithm>
#include <vector>

#include "grid/map.h"
#include "road/road_map.h"
#include "settings/game_mode.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"

namespace {

struct TownPlace {
	unsigned x;
	unsigned y;
	Town *town;
};
/** By rising x, so that only towns near a tile are looked at; empty until somebody asks again. */
std::vector<TownPlace> _town_places;

/** Looks for the nearest town; of those as near, for the one with the lowest number. */
class NearestTown {
public:
	NearestTown(TileIndex tile, unsigned limit) : x(TileX(tile)), y(TileY(tile)), limit(limit) {}

	/** False when all that lie further in this direction are too far away, too. */
	bool Consider(const TownPlace &place)
	{
		const unsigned across = Delta(place.x, this->x);
		if (across > this->limit) return false;
		const unsigned distance = across + Delta(place.y, this->y);
		const bool is_first = distance == this->limit && this->town != nullptr && place.town->index < this->town->index;
		if (distance < this->limit || is_first) {
			this->town = place.town;
			this->limit = distance;
		}
		return true;
	}

	Town *town = nullptr;

private:
	unsigned x;
	unsigned y;
	unsigned limit;
};

} // namespace

void ForgetTownPlaces() { _town_places.clear(); }

Town *CalcClosestTownFromTile(TileIndex tile, unsigned threshold)
{
	if (_town_places.empty()) {
		for (Town *t : Town::Iterate()) _town_places.push_back({TileX(t->centre_tile), TileY(t->centre_tile), t});
		std::ranges::sort(_town_places, {}, &TownPlace::x);
	}
	NearestTown nearest(tile, threshold);
	const auto middle = std::ranges::lower_bound(_town_places, TileX(tile), {}, &TownPlace::x);
	for (auto place = middle; place != _town_places.end() && nearest.Consider(*place); ++place) {}
	for (auto place = middle; place != _town_places.begin() && nearest.Consider(*std::prev(place)); --place) {}
	return nearest.town;
}

TownID FindNearestTown(TileIndex tile)
{
	const Town *t = CalcClosestTownFromTile(tile);
	return t == nullptr ? INVALID_TOWN : t->index;
}

/** Roads that no town owns know the nearest one, but for the time when a town is founded. */
static Town *ClosestTownFromRoad(TileIndex tile, unsigned threshold)
{
	const TownID town = GetTownIndex(tile);
	if (town == INVALID_TOWN) return _generating_world ? CalcClosestTownFromTile(tile, threshold) : nullptr;
	Town *t = Town::Get(town);
	return HasTownOwnedRoad(tile) || DistanceManhattan(tile, t->centre_tile) < threshold ? t : nullptr;
}

Town *ClosestTownFromTile(TileIndex tile, unsigned threshold)
{
	if (IsTileType(tile, MP_HOUSE)) return Town::GetByTile(tile);
	if (IsTileType(tile, MP_ROAD) && !IsRoadDepot(tile)) return ClosestTownFromRoad(tile, threshold);
	return CalcClosestTownFromTile(tile, threshold);
}

/* Zones. */

unsigned GetTownRadiusGroup(const Town *t, TileIndex tile)
{
	constexpr unsigned CENTRE = NUM_HOUSE_ZONES - 1;
	constexpr unsigned FUNDED_CENTRE_SQ = 25; // where somebody pays for buildings
	const unsigned distance_sq = DistanceSquare(tile, t->centre_tile);
	if (t->funding_months != 0 && distance_sq <= FUNDED_CENTRE_SQ) return CENTRE;

	for (unsigned zone = CENTRE; zone > 0; zone--) {
		if (distance_sq < t->zone_radius_sq[zone]) return zone;
	}
	return 0;
}

using ZoneRadii = std::array<uint32_t, NUM_HOUSE_ZONES>;

/** From the edge to the centre, for each four houses; 0 for zones that a town doesn't have. */
static constexpr ZoneRadii _town_squared_town_zone_radius_data[] = {
	{4, 0, 0, 0, 0},
	{16, 0, 0, 0, 0},
	{25, 0, 0, 0, 0},
	{36, 0, 0, 0, 0},
	{49, 0, 4, 0, 0},
	{64, 0, 4, 0, 0},
	{64, 0, 9, 0, 1},
	{64, 0, 9, 0, 4},
	{64, 0, 16, 0, 4},
	{81, 0, 16, 0, 4},
	{81, 0, 16, 0, 4},
	{81, 0, 25, 0, 9},
	{81, 36, 25, 0, 9},
	{81, 36, 25, 16, 9},
	{81, 49, 0, 25, 9},
	{81, 64, 0, 25, 9},
	{81, 64, 0, 36, 9},
	{81, 64, 0, 36, 16},
	{100, 81, 0, 49, 16},
	{100, 81, 0, 49, 25},
	{121, 81, 0, 49, 25},
	{121, 81, 0, 49, 25},
	{121, 81, 0, 49, 36},
};

static ZoneRadii GetZoneRadii(uint32_t houses)
{
	const uint32_t row = houses / 4;
	if (row < std::size(_town_squared_town_zone_radius_data)) return _town_squared_town_zone_radius_data[row];
	const uint32_t k = houses / 8;
	return {15 * k - 40, 9 * k - 15, 0, 5 * k - 5, 3 * k + 5};
}

void UpdateTownRadius(Town *t)
{
	if (!GrowthBurst::IsGoingOn(t)) t->zone_radius_sq = GetZoneRadii(t->house_count);
}
