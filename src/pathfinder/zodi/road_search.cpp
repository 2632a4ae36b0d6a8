/**
 * The fast pathfinder on roads: a node is a street from one junction to the next, and nothing is remembered.
 */
#include "grid/landscape.h"
#include "map/bridge_map.h"
#include "pathfinder/destination.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/road_stop_cost.h"
#include "pathfinder/zodi/search.h"
#include "pathfinder/zodi/zodi.h"
#include "road/road_map.h"
#include "station/station_map.h"
#include "vehicle/road/roadveh.h"

namespace {

TrackdirBits GetRoadTrackdirs(const RoadVehicle *v, TileIndex tile)
{
	return ZodiTileDestination(tile, TRANSPORT_ROAD, v->compatible_road_types).trackdirs;
}

/* What a street costs. */

int64_t GetRoadTileCost(TileIndex tile, Trackdir td)
{
	const ZodiSettings &pf = _settings_game.pf.zodi;
	if (!IsDiagonalTrackdir(td)) return ZODI_CORNER_LENGTH + int64_t{pf.road_curve_penalty};
	if (IsLevelCrossingTile(tile)) return ZODI_TILE_LENGTH + int64_t{pf.road_crossing_penalty};
	if (!IsRoadStopTile(tile)) return ZODI_TILE_LENGTH;
	const RoadStopPenalties stops = {
		pf.road_stop_penalty, pf.road_stop_occupied_penalty, pf.road_stop_bay_occupied_penalty};
	return ZODI_TILE_LENGTH + GetRoadStopCost(tile, TrackdirToExitdir(td), stops);
}

unsigned GetHeightOfCentre(TileIndex tile)
{
	return GetSlopeZ(TileX(tile) * TILE_SIZE + TILE_SIZE / 2, TileY(tile) * TILE_SIZE + TILE_SIZE / 2);
}

/** The way from one tile to the next. */
int64_t GetRoadStepCost(const CFollowTrackRoad &step)
{
	constexpr unsigned CLIMB = 2; // smaller steps are no slope
	int64_t cost = step.tiles_skipped * ZODI_TILE_LENGTH;
	if (GetHeightOfCentre(step.new_tile) >= GetHeightOfCentre(step.old_tile) + CLIMB) {
		cost += _settings_game.pf.zodi.road_slope_penalty;
	}
	return cost + std::max(0, step.vehicle->max_speed - step.StepSpeedLimit());
}

/* Where a vehicle may want to go. */

/** What the order names: a tile, or any stop of a station that suits the vehicle. */
class CZodiDestinationTileRoad {
public:
	explicit CZodiDestinationTileRoad(const RoadVehicle *v)
		: tile(v->dest_tile, TRANSPORT_ROAD, v->compatible_road_types),
		  stop_type(v->IsBus() ? ROADSTOP_BUS : ROADSTOP_TRUCK),
		  is_articulated(v->Next() != nullptr && v->Next()->IsArticulatedPart())
	{
		if (!v->current_order.IsType(OT_GOTO_STATION)) return;
		this->station = v->current_order.dest;
		this->tile.tile = GetNearestStationTile(this->station, v->IsBus() ? STATION_BUS : STATION_TRUCK, v->tile);
	}

	bool Contains(TileIndex t, Trackdir td) const
	{
		if (this->station == INVALID_STATION) return this->tile.Contains(t, td);
		return IsRoadStopTile(t) && GetStationIndex(t) == this->station && GetRoadStopType(t) == this->stop_type &&
			   (IsDriveThroughStopTile(t) || !this->is_articulated);
	}
	int EstimateWay(TileIndex t, Trackdir td) const { return CZodiCostBase::EstimateWay(t, td, this->tile.tile); }
	/** A street ends inside a depot, since vehicles turn round there. */
	bool IsEnd(TileIndex t, Trackdir td) const
	{
		return IsRoadDepotTile(t) && TrackdirToExitdir(td) == ReverseDiagDir(GetRoadDepotDirection(t));
	}

private:
	ZodiTileDestination tile;
	StationID station = INVALID_STATION; ///< takes the place of the tile
	RoadStopType stop_type;
	bool is_articulated; ///< and too long for bays
};

struct CZodiDestinationAnyDepotRoad {
	explicit CZodiDestinationAnyDepotRoad(const RoadVehicle *) {}

	bool Contains(TileIndex tile, Trackdir) const { return IsRoadDepotTile(tile); }
	int EstimateWay(TileIndex, Trackdir) const { return 0; }
	bool IsEnd(TileIndex, Trackdir) const { return false; }
};

/* The search. */

template <class Key>
struct CZodiRoadNodeT : CZodiNodeT<CZodiRoadNodeT<Key>, Key> {
	TileIndex last_tile = INVALID_TILE; ///< where the street ends
	Trackdir last_td = INVALID_TRACKDIR;

	void Set(CZodiRoadNodeT *parent, TileIndex tile, Trackdir td, bool is_choice)
	{
		this->CZodiNodeT<CZodiRoadNodeT, Key>::Set(parent, tile, td, is_choice);
		this->last_tile = tile;
		this->last_td = td;
	}
};

template <class NodeList, class Destination>
class CZodiRoad : public CZodiBaseT<CZodiRoad<NodeList, Destination>, NodeList> {
	using Base = CZodiBaseT<CZodiRoad, NodeList>;
	friend Base;

public:
	using typename Base::Node;

	/** Ways that cost more than `max_cost` are not looked for. */
	explicit CZodiRoad(const RoadVehicle *v, uint32_t max_cost = UINT32_MAX)
		: Base('r'), vehicle(v), max_cost(max_cost), destination(v)
	{
	}

private:
	void PfFollowNode(Node &node)
	{
		CFollowTrackRoad step(this->vehicle);
		if (step.Follow(node.last_tile, node.last_td)) this->AddMultipleNodes(node, step);
	}

	/** Drives along the street; false when it leads back to where it begins. */
	bool PfCalcCost(Node &node, const CFollowTrackRoad &)
	{
		TileIndex tile = node.key.tile;
		Trackdir td = node.key.td;
		int64_t cost = node.parent->cost + GetRoadTileCost(tile, td);
		CFollowTrackRoad step(this->vehicle);
		while (!this->destination.Contains(tile, td) && !this->destination.IsEnd(tile, td) && step.Follow(tile, td) &&
			   HasExactlyOneBit<uint16_t>(step.new_trackdirs)) {
			tile = step.new_tile;
			td = FindFirstTrackdir(step.new_trackdirs);
			if (tile == node.key.tile && td == node.key.td) return false;
			cost += GetRoadStepCost(step) + GetRoadTileCost(tile, td);
		}
		node.last_tile = tile;
		node.last_td = td;
		return this->SetCost(node, cost);
	}

	int PfCalcEstimate(const Node &node) const { return this->destination.EstimateWay(node.last_tile, node.last_td); }
	bool PfIsDestination(const Node &node) const { return this->destination.Contains(node.last_tile, node.last_td); }
	/** What is open costs no less. Dear ways are opened all the same: equal ones are sorted by how many there are. */
	bool PfIsTooFar(const Node &node) const { return static_cast<uint32_t>(node.estimate) > this->max_cost; }

	const RoadVehicle *vehicle;
	uint32_t max_cost;
	Destination destination;
};

using RoadNodesByTrackdir = CNodeList_HashTableT<CHashTableT<CZodiRoadNodeT<CZodiNodeKeyTrackDir>, 14>>;
using RoadNodesByExit = CNodeList_HashTableT<CHashTableT<CZodiRoadNodeT<CZodiNodeKeyExitDir>, 12>>;

using CZodiRoad1 = CZodiRoad<RoadNodesByTrackdir, CZodiDestinationTileRoad>;
using CZodiRoad2 = CZodiRoad<RoadNodesByExit, CZodiDestinationTileRoad>;
using CZodiRoadAnyDepot1 = CZodiRoad<RoadNodesByTrackdir, CZodiDestinationAnyDepotRoad>;
using CZodiRoadAnyDepot2 = CZodiRoad<RoadNodesByExit, CZodiDestinationAnyDepotRoad>;

/** The trackdir to take on a tile, or INVALID_TRACKDIR when none leads anywhere. */
template <class Finder>
Trackdir stChooseRoadTrack(const RoadVehicle *v, TileIndex tile, DiagDirection enterdir)
{
	Finder finder(v);
	for (uint8_t td : SetBits(GetRoadTrackdirs(v, tile) & DiagdirReachesTrackdirs(enterdir))) {
		finder.AddOriginNode(tile, static_cast<Trackdir>(td));
	}
	finder.FindPath(v);
	const auto *const best = finder.GetBestNode();
	return best == nullptr ? INVALID_TRACKDIR : GetZodiStart(*best).key.td;
}

template <class Finder>
NearestDepotResult stFindNearestDepot(const RoadVehicle *v, uint32_t max_cost)
{
	const uint32_t limit = max_cost == 0 ? UINT32_MAX : max_cost;
	Finder finder(v, limit);
	finder.AddOriginNode(v->tile, v->GetVehicleTrackdir());
	if (!finder.FindPath(v)) return {};
	const auto &best = *finder.GetBestNode();
	if (static_cast<uint32_t>(best.cost) > limit) return {};
	/* The length is always within the limit that the caller compares it with. */
	return {.tile = best.last_tile, .best_length = max_cost / 2};
}

} // namespace

Trackdir ZodiRoadVehicleChooseTrack(
	const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs)
{
	if (tile == v->dest_tile && !v->current_order.IsType(OT_GOTO_STATION)) return DiagDirToDiagTrackdir(enterdir);

	const bool by_trackdir = _settings_game.pf.zodi.disable_node_optimization;
	const auto choose = by_trackdir ? stChooseRoadTrack<CZodiRoad1> : stChooseRoadTrack<CZodiRoad2>;
	const Trackdir td = choose(v, tile, enterdir);
	return td == INVALID_TRACKDIR ? FindFirstTrackdir(trackdirs) : td;
}

NearestDepotResult ZodiRoadVehicleFindNearestDepot(const RoadVehicle *v, uint32_t max_cost)
{
	const Trackdir td = v->GetVehicleTrackdir();
	if (td == INVALID_TRACKDIR || !HasBit(GetRoadTrackdirs(v, v->tile), td)) return {};

	const bool by_trackdir = _settings_game.pf.zodi.disable_node_optimization;
	const auto find = by_trackdir ? stFindNearestDepot<CZodiRoadAnyDepot1> : stFindNearestDepot<CZodiRoadAnyDepot2>;
	return find(v, max_cost);
}
