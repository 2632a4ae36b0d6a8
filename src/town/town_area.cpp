/**
 * Where towns are: the one nearest to a place, and how close to its centre the place lies.
 */
#include "grid/map.h"
#include "town/town.h"
#include "town/town_func.h"

Town *CalcClosestTownFromTile(TileIndex tile, unsigned threshold)
{
	Town *nearest = nullptr;
	for (Town *t : Town::Iterate()) {
		const unsigned distance = DistanceManhattan(tile, t->centre_tile);
		if (distance >= threshold) continue;
		nearest = t;
		threshold = distance;
	}
	return nearest;
}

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
