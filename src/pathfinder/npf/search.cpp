/** The search of the general pathfinder, and where it may lead. */
#include "pathfinder/npf/search.h"

#include <limits>

#include "base/log.h"
#include "command/outside.h"
#include "grid/map.h"
#include "map/water_map.h"
#include "pathfinder/destination.h"
#include "pathfinder/npf/cost.h"
#include "pathfinder/npf/reserve.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "viewport/viewport_func.h"

namespace {

/** One for all searches, since none begins before the last one is done. */
AyStar &GetAyStar()
{
	static AyStar aystar;
	return aystar;
}

/** The length of a way that runs along both axes and diagonally. */
int GetTrackDistance(TileIndex t0, TileIndex t1)
{
	// For 5 tiles along one axis and 3 along the other, the sum is 8 and the larger is 5, so 3
	// steps are diagonal and 8 - 6 = 2 are straight. The diagonal ones cost 3 * 1,414,200 / 10,000
	// = 424; dividing last loses less than one unit.
	const unsigned both_axes = DistanceManhattan(t0, t1);
	const unsigned diagonal = both_axes - DistanceMax(t0, t1);
	constexpr unsigned DIAGONAL_STEP = 1'414'200; // in ten thousandths
	return (both_axes - 2 * diagonal) * NPF_TILE_LENGTH + diagonal * DIAGONAL_STEP / 10'000;
}

/**
 * Whoever reads of the search in the log also sees where it has been: grass disappears there. That changes the map, so
 * nobody else may play on it.
 */
void MarkSearchedTile(TileIndex tile)
{
	if (_debug_npf_level < 1 || _networking) return;
	const bool is_grown_rail = IsPlainRailTile(tile) && GetRailGroundType(tile) != RAIL_GROUND_WATER;
	const bool is_grown_road = IsTileType(tile, MP_ROAD) && !IsRoadDepot(tile) && !HasRoadWorks(tile);
	if (is_grown_rail) SetRailGroundType(tile, RAIL_GROUND_BARREN);
	if (is_grown_road) SetRoadside(tile, ROADSIDE_BARREN);
	if (is_grown_rail || is_grown_road) MarkTileDirtyByTile(tile);
}

} // namespace

/* Destinations. */

NPFStationOrTile::NPFStationOrTile(const Train *v) : transport(TRANSPORT_RAIL), tile(v->dest_tile)
{
	// Any other order keeps `dest_tile` and leaves `station` at INVALID_STATION, by which Contains
	// and EstimateWay know that the tile itself is meant.
	if (v->current_order.IsType(OT_GOTO_STATION)) this->AimAtStation(v, STATION_RAIL);
	if (v->current_order.IsType(OT_GOTO_WAYPOINT)) this->AimAtStation(v, STATION_WAYPOINT);
}

// A vehicle with an articulated part behind its front doesn't fit in bays: Contains then accepts
// only drive-through stops of the station.
NPFStationOrTile::NPFStationOrTile(const RoadVehicle *v)
	: transport(TRANSPORT_ROAD),
	  tile(v->dest_tile),
	  fits_in_bays(v->Next() == nullptr || !v->Next()->IsArticulatedPart())
{
	if (v->current_order.IsType(OT_GOTO_STATION)) this->AimAtStation(v, v->IsBus() ? STATION_BUS : STATION_TRUCK);
}

// Ships aim at `dest_tile` even when the order names a station, so `station` stays
// INVALID_STATION.
NPFStationOrTile::NPFStationOrTile(const Ship *v) : transport(TRANSPORT_WATER), tile(v->dest_tile) {}

void NPFStationOrTile::AimAtStation(const Vehicle *v, StationType type)
{
	// Once a station is set, `tile` only serves the failure message: Contains compares the
	// station, and EstimateWay looks up the nearest tile anew.
	this->station = v->current_order.dest;
	this->station_type = type;
	this->tile = GetNearestStationTile(this->station, type, v->tile);
}

bool NPFStationOrTile::Contains(const TrackPlace &place) const
{
	if (this->station == INVALID_STATION) return place.tile == this->tile;
	if (!IsTileType(place.tile, MP_STATION) || GetStationIndex(place.tile) != this->station) return false;
	if (this->transport == TRANSPORT_RAIL) return true;
	return GetStationType(place.tile) == this->station_type &&
		   (this->fits_in_bays || IsDriveThroughStopTile(place.tile));
}

int NPFStationOrTile::EstimateWay(TileIndex from) const
{
	// The nearest tile is looked up from `from`, not from the start, or the estimate would be too
	// high where another part of the station is closer.
	const bool to_station = this->station != INVALID_STATION;
	const TileIndex to = to_station ? GetNearestStationTile(this->station, this->station_type, from) : this->tile;
	const bool is_road = this->transport == TRANSPORT_ROAD;
	const int way = is_road ? NPF_TILE_LENGTH * DistanceManhattan(from, to) : GetTrackDistance(from, to);
	DEBUG(npf, 4, "Calculating H for: (%d, %d). Result: %d", TileX(from), TileY(from), way);
	return way;
}

void NPFStationOrTile::ReportFailure(TileIndex start) const
{
	DEBUG(npf, 1, "Could not find route to tile 0x%X from 0x%X.", this->tile, start);
}

// EstimateWay isn't overridden and stays 0, so the search spreads by cost alone. SetLimit relies
// on that.
bool NPFAnyDepot::Contains(const TrackPlace &place) const
{
	switch (this->transport) {
		case TRANSPORT_RAIL: return IsRailDepotTile(place.tile);
		case TRANSPORT_ROAD: return IsRoadDepotTile(place.tile);
		default: return IsShipDepotTile(place.tile);
	}
}

void NPFAnyDepot::ReportFailure(TileIndex start) const
{
	DEBUG(npf, 1, "Could not find route to a depot from tile 0x%X.", start);
}

bool NPFAnySafeTile::Contains(const TrackPlace &place) const
{
	const bool forbid_90deg = _settings_game.pf.forbid_90_deg;
	return IsSafeWaitingPosition(this->train, place.tile, place.td, true, forbid_90deg) &&
		   IsWaitingPositionFree(this->train, place.tile, place.td, forbid_90deg);
}

void NPFAnySafeTile::ReportFailure(TileIndex start) const
{
	DEBUG(npf, 1, "Could not find route to tile 0x%X from 0x%X.", this->train->dest_tile, start);
}

/* The search. */

NPFSearch::NPFSearch(const NPFTraveller &traveller, const NPFDestination &destination)
	: traveller(traveller), destination(destination), best_estimate(std::numeric_limits<int>::max())
{
	// The AyStar is shared, so creating a search throws away the starts and nodes of the one
	// before. Finish one with Route before making the next.
	GetAyStar().Clear();
	GetAyStar().max_search_nodes = _settings_game.pf.npf.npf_max_search_nodes;
}

// Rail needs this constructor: CalculateG and the reservation use `train`, which the other one
// leaves null.
NPFSearch::NPFSearch(const NPFTraveller &traveller, const NPFDestination &destination, const Train *v, bool reserve)
	: NPFSearch(traveller, destination)
{
	this->train = v;
	this->reserve = reserve;
}

void NPFSearch::AddStart(const TrackPlace &place, uint16_t flags, int cost)
{
	// Places that can't be used are dropped silently. The comparison with MapSize() comes first
	// because the tile type is read from the map.
	if (place.tile >= MapSize() || IsTileType(place.tile, MP_VOID) || place.td == INVALID_TRACKDIR) return;
	if (this->start == INVALID_TILE) this->start = place.tile;
	GetAyStar().AddStartNode({.key = place, .flags = flags}, cost);
}

NPFTargetResult NPFSearch::Route()
{
	// Main calls back into the methods below, which fill `result`. When no way is found, it still
	// holds the trackdir that CalculateH saw leading nearest.
	GetAyStar().Main(*this);
	if (!this->result.found) this->destination.ReportFailure(this->start);
	return this->result;
}

int64_t NPFSearch::CalculateG(AyStarNode *node, const PathNode &parent)
{
	int64_t cost = 0;
	switch (this->traveller.transport) {
		case TRANSPORT_RAIL:
			cost = NPFRailPathCost(this->train, node, parent, this->destination.Contains(node->key));
			break;
		case TRANSPORT_ROAD: cost = NPFRoadPathCost(*node); break;
		default: return NPFWaterPathCost(*node, parent);
	}
	const TileIndex tile = node->key.tile;
	MarkSearchedTile(tile);
	DEBUG(npf, 4, "Calculating G for: (%d, %d). Result: %d", TileX(tile), TileY(tile), static_cast<int>(cost));
	return cost;
}

int NPFSearch::CalculateH(const AyStarNode &node)
{
	// Remembers the first step towards the nearest place seen, in case no way is found. Of equal
	// estimates the first wins, so where all are 0 only the first call sets it.
	const int estimate = this->destination.EstimateWay(node.key.tile);
	if (estimate < this->best_estimate) {
		this->best_estimate = estimate;
		this->result.best_trackdir = node.first_td;
	}
	return estimate;
}

void NPFSearch::GetNeighbours(const PathNode &node, std::vector<AyStarNode> *neighbours)
{
	this->traveller.FollowTrack(node, neighbours);
}

bool NPFSearch::EndNodeCheck(const PathNode &node)
{
	// A node beyond the limit ends the search just as a destination does, since without estimates
	// the cheapest open node comes first. With a limit of 1200, a cost of 1200 is still accepted
	// and 1201 stops the search.
	return this->IsTooFar(node) || this->destination.Contains(node.key);
}

void NPFSearch::FoundEndNode(const PathNode &node)
{
	// EndNodeCheck also stops at nodes beyond the limit; leaving here keeps `found` false for
	// them.
	if (this->IsTooFar(node)) return;
	// Replaces the whole result, including the trackdir from CalculateH. The node is copied
	// because the next search clears the AyStar.
	this->result = {.found = true, .best_trackdir = node.first_td, .best_path_cost = node.g, .node = node};
	// A way that ends where it starts has no parent and nothing to reserve.
	if (this->reserve && node.parent != nullptr) this->result.reserved = ReserveNPFPath(this->train, node);
}
