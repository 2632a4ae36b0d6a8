/**
 * The fast pathfinder on rails: a node is a stretch of track without a choice.
 */
#include <span>

#include "grid/track_func.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/zodi/rail_destination.h"
#include "pathfinder/zodi/rail_reserve.h"
#include "pathfinder/zodi/zodi.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"

namespace {

using RailNodeList = CNodeList_HashTableT<CRememberedNodesT<CZodiRailNode>>;

template <class Destination>
class CZodiRail : public CZodiBaseT<CZodiRail<Destination>, RailNodeList> {
	using Base = CZodiBaseT<CZodiRail, RailNodeList>;
	friend Base;

public:
	explicit CZodiRail(const ZodiRailRules &rules)
		: Base('t'), rules(rules), sight(rules.max_cost == 0 ? rules.look_ahead : INT_MAX), destination(rules)
	{
		LogZodiTimeOfDay();
		GetLocalStretches().Clear();
	}

	bool IsStoppedByFirstRed() const { return this->stopped_by_first_red; }

private:
	/** A stretch for this search only: one that a train begins in, or that is other than usual now. */
	struct LocalStretch {
		CZodiRailSegment segment;
		ZodiRailEnd end;
	};
	static SmallArray<LocalStretch> &GetLocalStretches()
	{
		static SmallArray<LocalStretch> stretches;
		return stretches;
	}

	void PfFollowNode(CZodiRailNode &node)
	{
		if (!this->IsFollowed(node)) this->FollowAllWays(node); // more than half of all nodes end here
	}

	void FollowAllWays(CZodiRailNode &node)
	{
		ZodiRailEnd &end = *node.segment->end;
		if (!end.knows_ways) {
			if (this->rules.wants_safe_tile || IsWithinPlatform(node.segment->last)) return this->FollowTrack(node);
			this->FindWays(node);
		}
		if (!HasBit(this->rules.rail_types, end.ways_type)) return;
		this->statistics.nodes += end.ways_count;
		const bool is_near = node.signals_passed < this->sight;
		for (const ZodiRailWay &way : std::span(end.ways.data(), end.ways_count)) {
			CZodiRailNode &next = this->nodes.CreateNewNode();
			next.Begin(node, *way.next);
			next.choice_seen |= end.ways_count > 1;
			if (way.whole_cost < 0 || (is_near && !this->IsAsRemembered(*way.next))) {
				this->EvaluateNearNode(next, way);
			} else if (next.cost = node.cost + way.whole_cost; next.cost < ZODI_HIGHEST_COST) {
				this->AddOpenNode(next); // it leads on, so it is no destination
			}
		}
		if (end.may_arrive || node.cost >= end.followed_cost) return; // at a destination the signals behind count, too
		end.followed_cost = node.cost;
		end.followed_past = node;
	}

	/** Whether a stretch costs the train what is remembered of it, however near it is. */
	bool IsAsRemembered(const CZodiRailSegment &segment) const
	{
		return segment.signals == 0 && segment.is_straight && segment.speed_limit >= this->rules.speed &&
			   this->rules.max_cost == 0 && segment.IsFree(this->number);
	}

	/** Only trains that start there have less than a whole platform before them. */
	static bool IsWithinPlatform(const TrackPlace &place)
	{
		return IsRailStationTile(place.tile) &&
			   IsSamePlatform(TileAddByDiagDir(place.tile, TrackdirToExitdir(place.td)), place.tile);
	}

	/** Apart, so that the loop over all others stays small. */
	[[gnu::noinline]] void EvaluateNearNode(CZodiRailNode &node, const ZodiRailWay &way)
	{
		this->EvaluateNewNode(node, way);
	}

	/** Remembers nothing: a safe place is near or nowhere. */
	void FollowTrack(CZodiRailNode &node)
	{
		ZodiRailRules::Step step = this->rules.MakeStep();
		if (!this->rules.Follow(step, node.segment->last)) return;
		if (this->rules.wants_safe_tile && !step.DropReservedTrackdirs()) return;
		this->AddMultipleNodes(node, step);
	}

	/** Finds the ways on from the end of a node, and what the stretches cost to which they lead. */
	void FindWays(CZodiRailNode &node) const
	{
		const TrackPlace &last = node.segment->last;
		ZodiRailEnd &end = *node.segment->end;
		end.knows_ways = true;
		ZodiRailRules any_train = this->rules;
		any_train.rail_types = ALL_RAIL_TYPES;
		ZodiRailRules::Step step = any_train.MakeStep();
		if (!any_train.Follow(step, last)) return;

		CSegmentCostCache &cache = stGetGlobalCache();
		end.ways_type = GetFirstRails(step);
		const int limit = step.StepSpeedLimit();
		const int switch_cost = ZodiSegmentWalk::GetSwitchCost(last, step.new_tile);
		for (uint8_t bit : SetBits(step.new_trackdirs)) {
			const TrackPlace place{step.new_tile, static_cast<Trackdir>(bit)};
			CZodiRailSegment &next = cache.Get(place);
			if (next.cost < 0) RememberZodiSegment(any_train, node, step, next);
			next.speed_limit = std::min(next.speed_limit, limit); // others may have told of it who came another way
			end.may_arrive |= (next.end_reasons & SER_POSSIBLE_TARGET) != SER_NONE;
			const int cost = switch_cost + ZodiSegmentWalk::GetCurveCost(last.td, place.td);
			const int whole_cost = next.leads_on ? std::min(cost + next.cost, ZODI_HIGHEST_COST) : -1;
			end.ways[end.ways_count++] = {.next = &next, .cost = cost, .whole_cost = whole_cost};
		}
	}

	/**
	 * Whether another node has been followed that ends at the same place, costs no more, and from which all looked as
	 * it does from this one: then nothing better can come of it.
	 */
	bool IsFollowed(const CZodiRailNode &node) const
	{
		const ZodiRailEnd &end = *node.segment->end;
		if (node.cost < end.followed_cost) return false;
		return (this->IsFar(end.followed_past) && this->IsFar(node)) || end.followed_past == node;
	}

	/** Whether signals behind a node no longer matter. */
	bool IsFar(const ZodiRailPast &past) const { return past.signals_passed >= this->rules.look_ahead; }

	bool PfFetchSegment(CZodiRailNode &node)
	{
		if (node.segment != nullptr) return node.segment->cost >= 0;
		LocalStretch &local = GetLocalStretches().Append();
		local = {.segment = {.key = node.key->key}};
		local.segment.last = node.key->key;
		local.segment.end = &local.end;
		node.segment = &local.segment;
		return false;
	}

	bool PfCalcCost(CZodiRailNode &node, const ZodiRailWay &way)
	{
		return !this->IsBeaten(node, way) && this->RecallCost(node, way);
	}

	/**
	 * Whether the place has a node that this one can't better, since signals and other trains only make ways dearer.
	 * Where a red signal may end a way, the search has to tell of it.
	 */
	bool IsBeaten(const CZodiRailNode &node, const ZodiRailWay &way) const
	{
		const CZodiRailNode *const known = this->nodes.Find(way.next);
		if (known == nullptr || way.whole_cost < 0 || known->segment->end != way.next->end) return false;
		if (_settings_game.pf.zodi.rail_firstred_twoway_eol) return false;
		return known->is_closed || known->cost <= node.parent->cost + way.whole_cost;
	}

	/** By what is remembered, if that is enough. */
	bool RecallCost(CZodiRailNode &node, const ZodiRailWay &way)
	{
		const ZodiRailPast past = node;
		ZodiSegmentWalk walk(this->rules, node);
		if (walk.Recall(way.cost)) return this->SetCostOfWalk(node, walk);

		static_cast<ZodiRailPast &>(node) = past;
		node.segment = nullptr;
		this->PfFetchSegment(node);
		this->statistics.cost_calculations++;
		ZodiRailRules::Step step = this->rules.MakeStep();
		this->rules.Follow(step, node.parent->segment->last);
		return this->PfCalcCost(node, step);
	}

	bool PfCalcCost(CZodiRailNode &node, const ZodiRailRules::Step &step)
	{
		ZodiSegmentWalk walk(this->rules, node);
		walk.Walk(step);
		this->SetEndOfLocal(*node.segment, *node.key);
		this->stopped_by_first_red |= walk.IsStoppedByFirstRed();
		return this->SetCostOfWalk(node, walk);
	}

	/** It mostly ends where it usually does, and then more is known there. Safe places are looked for without that. */
	void SetEndOfLocal(CZodiRailSegment &local, const CZodiRailSegment &usual) const
	{
		if (usual.end != nullptr && usual.last == local.last && !this->rules.wants_safe_tile) {
			local.end = usual.end;
		} else {
			local.end->point = ZodiPoint::AtEnd(local.last.tile, local.last.td);
		}
	}

	bool SetCostOfWalk(CZodiRailNode &node, const ZodiSegmentWalk &walk) const
	{
		const SegmentEndReason reasons = walk.GetEndReasons();
		const bool is_target = (reasons & SER_POSSIBLE_TARGET) != SER_NONE && this->PfIsDestination(node);
		if (!is_target && (reasons & SER_ABORT) != SER_NONE) return false;
		const int64_t arrival = is_target ? GetZodiArrivalCost(this->rules, node) : 0;
		return this->SetCost(node, node.parent->cost + walk.GetCost() + arrival);
	}

	int PfCalcEstimate(const CZodiRailNode &node) const
	{
		ZodiRailEnd &end = *node.segment->end;
		if (end.search != this->number) {
			end.search = this->number;
			end.rest = this->destination.EstimateWay(end.point);
			end.followed_cost = INT_MAX;
		}
		return end.rest;
	}
	bool PfIsDestination(const CZodiRailNode &node) const { return this->destination.IsAtEnd(*node.segment); }

	const uint32_t number = stGetGlobalCache().BeginSearch();
	ZodiRailRules rules;
	int sight; ///< behind so many signals nothing but the way itself has a cost
	Destination destination;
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
	if (best != nullptr) path.track = TrackdirToTrack(GetZodiFirstStep(*best).key->key.td);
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
