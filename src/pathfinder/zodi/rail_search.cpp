/**
 * The fast pathfinder on rails: a node is a stretch of track without a choice.
 */
#include "grid/track_func.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/zodi/rail_destination.h"
#include "pathfinder/zodi/rail_reserve.h"
#include "pathfinder/zodi/zodi.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "vehicle/train/train.h"

namespace {

using RailNodeList = CNodeList_HashTableT<CZodiRailNode, 16>;

template <class Destination>
class CZodiRail : public CZodiBaseT<CZodiRail<Destination>, RailNodeList> {
	using Base = CZodiBaseT<CZodiRail, RailNodeList>;
	friend Base;

public:
	explicit CZodiRail(const ZodiRailRules &rules)
		: Base('t'), rules(rules), destination(rules), may_share(rules.max_cost == 0 && !this->destination.IsOwnCost())
	{
		LogZodiTimeOfDay();
		stGetGlobalCache().Update();
		GetLocalSegments().Clear();
	}

	bool IsStoppedByFirstRed() const { return this->stopped_by_first_red; }

private:
	/** Costs that any search for this kind of destination may use. */
	static CSegmentCostCache &stGetGlobalCache()
	{
		static CSegmentCostCache C;
		return C;
	}
	/** Costs for this search only. */
	static SmallArray<CZodiRailSegment> &GetLocalSegments()
	{
		static SmallArray<CZodiRailSegment> segments;
		return segments;
	}

	void PfFollowNode(CZodiRailNode &node)
	{
		ZodiRailRules::Step step = this->rules.MakeStep();
		if (!this->rules.Follow(step, node.segment->last)) return;
		if (this->rules.wants_safe_tile && !step.DropReservedTrackdirs()) return;
		this->AddMultipleNodes(node, step);
	}

	bool PfFetchSegment(CZodiRailNode &node)
	{
		const CZodiRailSegmentKey key(node.key);
		bool found = false;
		if (this->may_share && node.parent != nullptr && node.parent->signals_passed >= GetZodiLookAhead()) {
			node.segment = &stGetGlobalCache().Get(key, &found);
		} else {
			node.segment = &GetLocalSegments().Append();
			*node.segment = {.key = key};
		}
		if (node.segment->cost < 0) node.segment->last = {node.key.tile, node.key.td};
		return found;
	}

	bool PfCalcCost(CZodiRailNode &node, const ZodiRailRules::Step &step)
	{
		ZodiSegmentWalk walk(this->rules, node);
		walk.Walk(step);
		this->stopped_by_first_red |= walk.IsStoppedByFirstRed();

		const SegmentEndReason reasons = walk.GetEndReasons();
		const bool is_target = (reasons & SER_POSSIBLE_TARGET) != SER_NONE && this->PfIsDestination(node);
		if (!is_target && (reasons & SER_ABORT) != SER_NONE) return false;
		return this->SetCost(node, node.parent->cost + walk.GetCost() + (is_target ? walk.GetArrivalCost() : 0));
	}

	void PfCalcEstimate(CZodiRailNode &node)
	{
		node.estimate = node.cost + this->destination.EstimateWay(node.segment->last);
	}
	bool PfIsDestination(const CZodiRailNode &node) const { return this->destination.Contains(node.segment->last); }

	ZodiRailRules rules;
	Destination destination;
	bool may_share; ///< with other searches
	bool stopped_by_first_red = false;
};

/** One end of a train, as if it led. */
struct TrainEnd {
	const Vehicle *part;
	TrackPlace place;

	/** How far it is from the end of its tunnel or bridge; 0 outside. */
	int GetWayOut() const
	{
		if (Train::From(this->part)->track_bits != TRACK_BIT_WORMHOLE) return 0;
		const bool leads_in = TrackdirToExitdir(this->place.td) == GetTunnelBridgeDirection(this->place.tile);
		const TileIndex end = leads_in ? GetOtherTunnelBridgeEnd(this->place.tile) : this->place.tile;
		return ZODI_TILE_LENGTH * DistanceManhattan(TileVirtXY(this->part->x_pos, this->part->y_pos), end);
	}
};

TrainEnd GetFront(const Train *v) { return {v, {v->tile, v->GetVehicleTrackdir()}}; }
TrainEnd GetRear(const Train *v)
{
	const Vehicle *last = v;
	while (last->Next() != nullptr) last = last->Next();
	const Trackdir td = last->GetVehicleTrackdir();
	return {last, {last->tile, td == INVALID_TRACKDIR ? td : ReverseTrackdir(td)}};
}

} // namespace

TrainPath ZodiTrainChooseTrack(const Train *v, TileIndex, DiagDirection, TrackBits tracks, bool reserve)
{
	ZodiRailRules rules(v);
	rules.first_red_ends = true;
	CZodiRail<CZodiDestinationTileOrStationRail> finder(rules);
	const PBSTileInfo origin = FollowTrainReservation(v);
	finder.AddOriginNode(origin.tile, origin.trackdir);
	const bool success = finder.FindPath(v);

	TrainPath path{.track = FindFirstTrack(tracks), .found = success || finder.IsStoppedByFirstRed()};
	const CZodiRailNode *const best = finder.GetBestNode();
	if (best != nullptr) path.track = TrackdirToTrack(GetZodiFirstStep(*best).key.td);
	if (success && reserve) path.target = ReserveZodiPath(rules, *best);
	return path;
}

bool ZodiTrainCheckReverse(const Train *v)
{
	const TrainEnd front = GetFront(v);
	const TrainEnd rear = GetRear(v);
	const int penalty = rear.GetWayOut() - front.GetWayOut();
	const int reverse_cost = penalty == 0 ? 1 : penalty; // tells the two starts apart

	CZodiRail<CZodiDestinationTileOrStationRail> finder{ZodiRailRules(v)};
	finder.AddOriginNode(front.place.tile, front.place.td);
	finder.AddOriginNode(rear.place.tile, rear.place.td, reverse_cost);
	return finder.FindPath(v) && GetZodiStart(*finder.GetBestNode()).cost != 0;
}

NearestDepotResult ZodiTrainFindNearestDepot(const Train *v, uint32_t max_cost)
{
	constexpr int REVERSE_COST = 100'000;
	ZodiRailRules rules(v);
	rules.first_red_ends = true;
	rules.max_cost = static_cast<int>(std::min<uint32_t>(max_cost, ZODI_HIGHEST_COST));
	CZodiRail<CZodiDestinationAnyDepotRail> finder(rules);
	const PBSTileInfo origin = FollowTrainReservation(v);
	const TrackPlace rear = GetRear(v).place;
	finder.AddOriginNode(origin.tile, origin.trackdir);
	finder.AddOriginNode(rear.tile, rear.td, REVERSE_COST);
	if (!finder.FindPath(v)) return {};

	const CZodiRailNode &best = *finder.GetBestNode();
	return {
		.tile = best.segment->last.tile,
		.best_length = max_cost / 2, // always within the limit that the caller compares it with
		.reverse = GetZodiStart(best).cost != 0,
	};
}

bool ZodiTrainFindNearestSafeTile(const Train *v, TileIndex tile, Trackdir td, bool override_railtype)
{
	ZodiRailRules rules(v);
	rules.first_red_ends = true;
	rules.wants_safe_tile = true;
	if (override_railtype) rules.rail_types |= GetRailTypeInfo(v->rail_type)->compatible_types;
	CZodiRail<CZodiDestinationAnySafeTileRail> finder(rules);
	finder.AddOriginNode(tile, td);
	return finder.FindPath(v) && ReserveZodiPath(rules, *finder.GetBestNode()).safe;
}
