/** Where ships go: to docks and buoys, and to depots. */
#include <algorithm>
#include <utility>
#include <vector>

#include "map/water_map.h"
#include "pathfinder/pathfinder.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_map.h"
#include "vehicle/ship/ship.h"

/** From the tile that a station knows as its dock to the water where ships stop. */
static TileIndexDiffC GetDockOffset(TileIndex tile)
{
	static constexpr TileIndexDiffC buoy_offset = {0, 0};
	static constexpr TileIndexDiffC oilrig_offset = {2, 0};
	// Steps in x and y, by the way the dock faces. The first entry takes a dock at 10, 10 to the
	// water at 8, 10.
	static constexpr TileIndexDiffC dock_offset[DIAGDIR_END] = {{-2, 0}, {0, 2}, {2, 0}, {0, -2}};
	if (IsBuoyTile(tile)) return buoy_offset;
	if (IsOilRigTile(tile)) return oilrig_offset;
	return dock_offset[GetDockDirection(tile)];
}

TileIndex Ship::GetOrderStationLocation(StationID station)
{
	// Forgets the last visit when the new order leads to the same station again.
	if (station == this->last_station) this->last_station = INVALID_STATION;
	const TileIndex dock = Station::Get(station)->dock_tile;
	if (dock != INVALID_TILE) return dock + ToTileIndexDiff(GetDockOffset(dock));
	// A station without a dock can't be served, so its order is skipped; 0 stands for no
	// destination, and FulfilOrder then does nothing at the tile.
	this->IncrementOrderIndex();
	return 0;
}

const Depot *FindClosestShipDepot(const Ship *v, unsigned max_distance)
{
	std::vector<std::pair<unsigned, const Depot *>> depots;
	for (const Depot *depot : Depot::Iterate()) {
		if (!IsShipDepotTile(depot->tile) || !IsTileOwner(depot->tile, v->owner)) continue;
		const unsigned distance = DistanceManhattan(depot->tile, v->tile);
		if (max_distance == 0 || distance <= max_distance) depots.emplace_back(distance, depot);
	}
	// Sorting first means that the costly search for a way runs from the nearest depot outwards
	// and stops at the first success. With a limit of 20 and depots at 12, 5 and 30, those at 5
	// and 12 are tried, in that order. Equal distances keep the order of the depot list.
	std::ranges::stable_sort(depots, {}, [](const auto &depot) { return depot.first; });
	const auto nearest = std::ranges::find_if(depots, [v](const auto &d) { return CanShipReach(v, d.second->tile); });
	return nearest == depots.end() ? nullptr : nearest->second;
}

// Either pointer may be null if the caller doesn't need that answer. Nothing is written when no
// depot is found, and the flag for reversing is left as it was.
bool Ship::FindClosestDepot(TileIndex *location, DestinationID *destination, bool *)
{
	const Depot *depot = FindClosestShipDepot(this, 0);
	if (depot == nullptr) return false;
	if (location != nullptr) *location = depot->tile;
	if (destination != nullptr) *destination = depot->index;
	return true;
}
