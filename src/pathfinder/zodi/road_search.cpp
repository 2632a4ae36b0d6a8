/**
 * The fast pathfinder on roads: a node is a street from one junction to the next, and nothing is remembered.
 */
#include "pathfinder/destination.h"
#include "pathfinder/follow_track.h"
#include "pathfinder/zodi/search.h"
#include "pathfinder/zodi/street.h"
#include "pathfinder/zodi/zodi.h"
#include "road/road_map.h"
#include "station/station_map.h"
#include "vehicle/road/roadveh.h"

namespace {

/* Where a vehicle may want to go. */

/** What the order names: a tile, or any stop of a station that suits the vehicle. */
class CZodiDestinationTileRoad {
public:
	explicit CZodiDestinationTileRoad(const RoadVehicle *v)
		: tile(v->dest_tile, TRANSPORT_ROAD, v->compatible_road_types),
		  stop_type(v->IsBus() ? ROADSTOP_BUS : ROADSTOP_TRUCK),
		  is_articulated(v->Next() != nullptr && v->Next()->IsArticulatedPart())
	{
		// Any other order leaves the station invalid, and then Contains compares with the tile
		// alone.
		if (!v->current_order.IsType(OT_GOTO_STATION)) return;
		this->station = v->current_order.dest;
		// Once the station is set, this tile only gives the estimate something to measure to.
		// Contains no longer looks at it and accepts any suitable stop of the station.
		this->tile.tile = GetNearestStationTile(this->station, v->IsBus() ? STATION_BUS : STATION_TRUCK, v->tile);
	}

	bool Contains(TileIndex t, Trackdir td) const
	{
		if (this->station == INVALID_STATION) return this->tile.Contains(t, td);
		// The tile is asked about first, since only a road stop has a station index and a stop
		// type to read.
		return IsRoadStopTile(t) && GetStationIndex(t) == this->station && GetRoadStopType(t) == this->stop_type &&
			   (IsDriveThroughStopTile(t) || !this->is_articulated);
	}
	int EstimateWay(TileIndex t, Trackdir td) const { return CZodiCostBase::EstimateWay(t, td, this->tile.tile); }
	/** A street ends inside a depot, since vehicles turn round there. */
	bool IsEnd(TileIndex t, Trackdir td) const
	{
		// Only the way in counts. At a depot with direction DIAGDIR_NE, a trackdir that exits to
		// the south-west ends the street, while one that exits to the north-east is a vehicle
		// driving out.
		return IsRoadDepotTile(t) && TrackdirToExitdir(td) == ReverseDiagDir(GetRoadDepotDirection(t));
	}

private:
	ZodiTileDestination tile;
	StationID station = INVALID_STATION; ///< takes the place of the tile
	RoadStopType stop_type;
	bool is_articulated; ///< and too long for bays
};

/* The search. */

template <class Key>
struct CZodiRoadNodeT : CZodiNodeT<CZodiRoadNodeT<Key>, Key> {
	TileIndex last_tile = INVALID_TILE; ///< where the street ends
	Trackdir last_td = INVALID_TRACKDIR;

	void Set(CZodiRoadNodeT *parent, TileIndex tile, Trackdir td, bool is_choice)
	{
		this->CZodiNodeT<CZodiRoadNodeT, Key>::Set(parent, tile, td, is_choice);
		// Until PfCalcCost has driven along it, a street ends where it begins. A start has no
		// parent to add costs to, so it stays like this and is followed from its own tile.
		this->last_tile = tile;
		this->last_td = td;
	}
};

template <class NodeList>
class CZodiRoad : public CZodiBaseT<CZodiRoad<NodeList>, NodeList> {
	using Base = CZodiBaseT<CZodiRoad, NodeList>;
	friend Base;

public:
	using typename Base::Node;

	explicit CZodiRoad(const RoadVehicle *v) : Base('r'), vehicle(v), destination(v) {}

private:
	void PfFollowNode(Node &node)
	{
		CFollowTrackRoad step(this->vehicle);
		if (step.Follow(node.last_tile, node.last_td)) this->AddMultipleNodes(node, step);
	}

	bool PfCalcCost(Node &node, const CFollowTrackRoad &)
	{
		// PfIsDestination looks at nothing but the end of a street, so a stop halfway along has to
		// cut it, or the search would pass by unnoticed.
		const auto ends = [this](TileIndex t, Trackdir td) {
			return this->destination.Contains(t, td) || this->destination.IsEnd(t, td);
		};
		const std::optional<StreetEnd> end = DriveAlong(this->vehicle, {node.key.tile, node.key.td}, ends);
		if (!end) return false;
		// The estimate and the test for arrival both read this end, so it is stored before the
		// cost is set.
		node.last_tile = end->place.tile;
		node.last_td = end->place.td;
		return this->SetCost(node, node.parent->cost + end->cost);
	}

	int PfCalcEstimate(const Node &node) const { return this->destination.EstimateWay(node.last_tile, node.last_td); }
	bool PfIsDestination(const Node &node) const { return this->destination.Contains(node.last_tile, node.last_td); }

	const RoadVehicle *vehicle;
	CZodiDestinationTileRoad destination;
};

using RoadNodesByTrackdir = CNodeList_HashTableT<CHashTableT<CZodiRoadNodeT<CZodiNodeKeyTrackDir>, 14>>;
using RoadNodesByExit = CNodeList_HashTableT<CHashTableT<CZodiRoadNodeT<CZodiNodeKeyExitDir>, 12>>;

using CZodiRoad1 = CZodiRoad<RoadNodesByTrackdir>;
using CZodiRoad2 = CZodiRoad<RoadNodesByExit>;

/** The trackdir to take on a tile, or INVALID_TRACKDIR when none leads anywhere. */
template <class Finder>
Trackdir stChooseRoadTrack(const RoadVehicle *v, TileIndex tile, DiagDirection enterdir)
{
	Finder finder(v);
	// All these trackdirs enter by the same edge and so leave by different ones. The starts thus
	// stay apart even where nodes are shared by exit.
	for (uint8_t td : SetBits(GetStreetTrackdirs(v, tile) & DiagdirReachesTrackdirs(enterdir))) {
		finder.AddOriginNode(tile, static_cast<Trackdir>(td));
	}
	// The result isn't needed: without a full way there may still be a best node, and its start is
	// then taken.
	finder.FindPath(v);
	const auto *const best = finder.GetBestNode();
	return best == nullptr ? INVALID_TRACKDIR : GetZodiStart(*best).key.td;
}

} // namespace

Trackdir ZodiRoadVehicleChooseTrack(
	const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs)
{
	if (tile == v->dest_tile && !v->current_order.IsType(OT_GOTO_STATION)) return DiagDirToDiagTrackdir(enterdir);

	const bool by_trackdir = _settings_game.pf.zodi.disable_node_optimization;
	// Three trackdirs that leave a tile by the same edge get three nodes in the first case, but
	// share one in the second.
	const auto choose = by_trackdir ? stChooseRoadTrack<CZodiRoad1> : stChooseRoadTrack<CZodiRoad2>;
	const Trackdir td = choose(v, tile, enterdir);
	// Without a best node, the vehicle still gets the first of the trackdirs offered by the
	// caller.
	return td == INVALID_TRACKDIR ? FindFirstTrackdir(trackdirs) : td;
}
