/**
 * What a way costs a train: length, curves, slopes, signals, stations, other trains.
 *
 * Signals and reservations count only near the train; farther on they will have changed when it comes there.
 */
#pragma once

#include "pathfinder/follow_track.h"
#include "pathfinder/zodi/rail_segment.h"
#include "pathfinder/zodi/search.h"
#include "station/station_type.h"

/** Begins behind its parent; a start has no stretch of its own. */
struct CZodiRailNode : ZodiRailPast {
	CZodiRailSegment *key = nullptr;     ///< what is remembered of its place
	CZodiRailSegment *segment = nullptr; ///< the same, or a stretch as it is for this train alone
	CZodiRailNode *parent = nullptr;
	int cost = 0;     ///< from the start to the end of this node
	int estimate = 0; ///< cost of the whole way through here
	uint32_t heap_slot = 0;
	bool is_closed = false;

	void Set(CZodiRailNode *parent, TileIndex tile, Trackdir td, bool is_choice)
	{
		this->key = &stGetGlobalCache().Get({tile, td});
		if (parent != nullptr) {
			this->Begin(*parent, *this->key);
			this->choice_seen |= is_choice;
		}
		this->segment = nullptr;
	}
	/** Goes on from the end of another node. */
	void Begin(CZodiRailNode &parent, CZodiRailSegment &segment)
	{
		this->key = &segment;
		this->segment = &segment;
		this->parent = &parent;
		this->ZodiRailPast::operator=(parent);
		this->is_closed = false;
	}
};

constexpr RailTypes ALL_RAIL_TYPES = ~RailTypes{0};

/** What a search of a train goes by. */
struct ZodiRailRules {
	const Train *train;
	RailTypes rail_types; ///< that it may use
	bool forbid_90deg;
	bool first_red_ends = false;  ///< a red two-way signal ends a way, if it is the first one and the settings say so
	bool wants_safe_tile = false; ///< any place to wait will do
	int max_cost = 0;             ///< 0 for no limit
	int look_ahead;               ///< how many signals it sees
	int speed;                    ///< of the train at most

	explicit ZodiRailRules(const Train *v);

	using Step = CFollowTrackFreeRail;
	Step MakeStep() const { return Step(this->train, this->rail_types); }
	bool Follow(Step &step, const TrackPlace &from) const;
};

/** The rails that a train needs to take a step. Farther on, a platform may have others. */
RailType GetFirstRails(const ZodiRailRules::Step &step);

/** Finds the cost of one node. */
class ZodiSegmentWalk : CZodiCostBase {
public:
	ZodiSegmentWalk(const ZodiRailRules &rules, CZodiRailNode &node);

	/** Looks at each tile, and remembers what it finds in the node's segment. `step` has led to the node. */
	void Walk(const ZodiRailRules::Step &step);
	/** The same, without what it costs to come to the node. */
	void Explore(ZodiRailRules::Step step);
	/**
	 * Goes by what is remembered, and adds what a signal shows now. False when something on the way may cost more, or
	 * end it earlier: then each tile has to be looked at. `cost` is that of the way to the node.
	 */
	bool Recall(int cost);

	/* From one tile to the next. */

	static int GetCurveCost(Trackdir from, Trackdir to)
	{
		if (to == NextTrackdir(from)) return 0;
		const ZodiSettings &pf = _settings_game.pf.zodi;
		return HasBit(TrackdirCrossesTrackdirs(from), to) ? pf.rail_curve90_penalty : pf.rail_curve45_penalty;
	}
	/** Of switches that follow each other. */
	static int GetSwitchCost(const TrackPlace &from, TileIndex to);
	/** Both. */
	static int GetTransitionCost(const TrackPlace &from, const TrackPlace &to);

	/** Whether only straight track without slopes leads to the next junction; the tile of a single signal may climb. */
	bool IsLevelLine() const;

	int64_t GetCost() const { return this->entry_cost + this->segment_cost + this->extra_cost; }
	SegmentEndReason GetEndReasons() const { return this->end_reasons; }
	/** Whether a way ended at a red signal that may become green. */
	bool IsStoppedByFirstRed() const { return this->stopped_by_first_red; }

private:
	bool IsNear() const { return this->node.signals_passed < this->rules.look_ahead; }
	bool RecallNearby();
	void AskTracks();
	bool StepStraight();
	int StepOn();
	void RunStraight();
	bool IsLevelLineAhead(const TrackPlace &next) const;
	bool IsFarAndPassable(const TrackPlace &signal) const;
	void RunOn();
	void CountSignal();
	void MoveTo(const TrackPlace &next);
	void PassTile(const ZodiRailRules::Step &step);
	bool GoOn(ZodiRailRules::Step &step);
	void FindEnd(const ZodiRailRules::Step &step);
	bool MayWaitBefore(const ZodiRailRules::Step &next, bool leads_on) const;

	int GetTileCost(int tiles_skipped) const;
	int64_t GetSignalCost();
	int64_t PassFacingSignal(SignalType type, bool two_way);
	int64_t GetReservationCost(int tiles_skipped) const;
	int64_t GetSpeedCost(int limit, int tiles_skipped) const;
	int64_t GetWaypointCost() const;

	const ZodiRailRules &rules;
	CZodiRailNode &node;
	CZodiRailSegment &segment;
	TrackPlace previous;
	TrackPlace here;
	int64_t entry_cost = 0;   ///< depends on where the train comes from
	int64_t segment_cost = 0; ///< can be remembered
	int64_t extra_cost = 0;   ///< depends on the train
	int ordinary_tiles = 0;   ///< behind the first: straight on, level, without signals, and free
	SegmentEndReason end_reasons = SER_NONE;
	bool stopped_by_first_red = false;
};

/** Finds what a stretch costs those who are far away, which is what its segment remembers. `step` leads to it. */
void RememberZodiSegment(
	const ZodiRailRules &rules, CZodiRailNode &from, const ZodiRailRules::Step &step, CZodiRailSegment &segment);

/** What is to be added when the train ends its way at the end of a node. */
int64_t GetZodiArrivalCost(const ZodiRailRules &rules, const CZodiRailNode &node);
