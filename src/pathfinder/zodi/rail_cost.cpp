/**
 * The price list of tracks.
 */
#include "pathfinder/zodi/rail_cost.h"

#include "grid/level_land.h"
#include "pathfinder/destination.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "vehicle/train/train.h"

namespace {

// Adds up the cost of a stretch of track in three sums: one for coming to it, one that a segment
// can remember, and one that depends on the train. RememberZodiSegment fills a segment once as
// seen from far away, from a brother if it can, or else by exploring its tiles. Recall then starts
// from the remembered sum and adds what signals and reservations near the train cost now, and Walk
// looks at each tile where that isn't enough. All of them move one place, `here`, along the track
// and count signals in the node, so the order of steps matters. GetZodiArrivalCost adds what it
// costs to stop at the end.
constexpr int MAX_SEGMENT_COST = 10'000; ///< longer stretches are cut

const ZodiSettings &Penalties() { return _settings_game.pf.zodi; }

bool HasSignalFacing(const TrackPlace &place)
{
	return IsPlainRailTile(place.tile) && HasSignalOnTrackdir(place.tile, place.td);
}
bool HasSignalBehind(const TrackPlace &place) { return HasSignalFacing({place.tile, ReverseTrackdir(place.td)}); }
SignalType GetSignalType(const TrackPlace &place) { return GetSignalType(place.tile, TrackdirToTrack(place.td)); }

/** Whether trains that come to a signal may pass it, even if not now. */
bool IsPassable(const TrackPlace &signal)
{
	// A signal that faces the train can turn green. One that shows only its back stops the train,
	// unless its type is SIGTYPE_PBS, which may be passed from behind.
	return HasSignalOnTrackdir(signal.tile, signal.td) || GetSignalType(signal) == SIGTYPE_PBS;
}

/** Whether paths may end before this place. */
bool IsPathEnd(const TrackPlace &place)
{
	if (HasSignalFacing(place) && IsPbsSignal(GetSignalType(place))) return true;
	// Nobody gets past the back of a one-way path signal, so a path may end before it as at the
	// end of a line.
	return HasSignalBehind(place) && GetSignalType(place) == SIGTYPE_PBS_ONEWAY;
}

/** Whether several tracks of a tile meet at an edge. */
inline bool IsSwitchAtEdge(TileIndex tile, DiagDirection edge)
{
	if (!IsPlainRailTile(tile)) return false;
	// Keeps the tracks that touch this edge and drops one of them. Something is left only if there
	// were two or more.
	return KillFirstBit(GetTrackBits(tile) & DiagdirReachesTracks(ReverseDiagDir(edge))) != TRACK_BIT_NONE;
}

/** The cost of a red signal, by its distance. A negative one is that of a green signal. */
int64_t GetLookAheadCost(int64_t signal)
{
	const ZodiSettings &pf = Penalties();
	if (signal >= static_cast<int>(pf.rail_look_ahead_max_signals)) return 0;
	// Signals count from 0, and the cost is quadratic: the one with number 2 costs p0 + 2 * p1 + 4
	// * p2.
	return pf.rail_look_ahead_signal_p0 +
		   signal * (pf.rail_look_ahead_signal_p1 + signal * pf.rail_look_ahead_signal_p2);
}

/** Of the first tile of a stretch, and of the curve behind it. */
inline int GetFirstCost(const TrackPlace &first, Trackdir second)
{
	// Must stay in step with what PassTile and the first move charge, because ExploreSegment
	// subtracts this sum to get `cost_behind`, and others add their own first tile to that.
	const int climb = CZodiCostBase::stSlopeCost(first.tile, first.td) ? Penalties().rail_slope_penalty : 0;
	return CZodiCostBase::GetTrackLength(first.td) + climb + ZodiSegmentWalk::GetCurveCost(first.td, second);
}

/** Brothers differ only in their first tile, unless they are cut for their length. False when there is none. */
bool LearnFromBrother(CZodiRailSegment &segment)
{
	if (_settings_game.pf.forbid_90_deg) return false; // they may have other ways on
	const CZodiRailSegment *const brother = segment.FindBrother();
	// The speed limit is the lowest of all tiles, so it may come from the brother's own first
	// tile. Signals on the first tile belong to single tracks and may differ too.
	if (brother == nullptr || brother->speed_limit != INT_MAX || HasSignals(segment.key.tile)) return false;
	// If the brother costs 900, of which 150 are for its first tile, `cost_behind` is 750; a first
	// tile of 100 then makes 850.
	const int cost = GetFirstCost(segment.key, brother->second) + brother->cost_behind;
	// Beyond the limit, the two might have been cut at different tiles, so neither cost may exceed
	// it.
	if (std::max(cost, brother->cost) > MAX_SEGMENT_COST) return false;

	// Copies only the part that is a ZodiRailCourse. The cost is set after it, so that the copy
	// can't replace it.
	static_cast<ZodiRailCourse &>(segment) = *brother;
	segment.cost = cost;
	return true;
}

/** A level line between two junctions costs as much from its other end, also with a signal that lets trains pass. */
void RememberWayBack(const CZodiRailSegment &segment)
{
	const DiagDirection out = segment.key.GetExit();
	// With the first tile at 1 and the last at 5, the junction is at 6. The way back then begins
	// on 6 and ends on 2, and both ways share the tiles 2 to 5, which `cost_behind` pays for.
	const TileIndex junction = TileAddByDiagDir(segment.last.tile, out);
	// The way back begins on the junction, so signals or other rails there would change its
	// course. It must also end as this one does, before a tile where several tracks meet.
	const bool is_same_there = IsPlainRailTile(junction) && !HasSignals(junction) &&
							   GetRailType(junction) == GetRailType(segment.last.tile) &&
							   IsSwitchAtEdge(segment.key.tile, out);
	if (!is_same_there || _settings_game.pf.forbid_90_deg) return;

	const DiagDirection back = ReverseDiagDir(out);
	const Trackdir straight = DiagDirToDiagTrackdir(back);
	const bool has_signal = segment.signals > 0;
	const TrackPlace signal{segment.signal.tile, straight};
	// IsLevelLine lets the tile of a single signal climb. A climb one way is none the other way,
	// so the cost would differ.
	if (has_signal && (!HasLevelCorners(signal.tile) || !IsPassable(signal))) return;

	// Any track of the junction that touches this edge will do, since the others can learn from it
	// as brothers.
	const Track track = FindFirstTrack(GetTrackBits(junction) & DiagdirReachesTracks(out));
	CZodiRailSegment &way_back = stGetGlobalCache().Get({junction, TrackExitdirToTrackdir(track, back)});
	// A cost of 0 or more means that the way back is known already. With a brother, it can learn
	// from that one when it is needed.
	if (way_back.cost >= 0 || way_back.FindBrother() != nullptr) return;
	const int cost = GetFirstCost(way_back.key, straight) + segment.cost_behind;
	if (cost > MAX_SEGMENT_COST) return;

	static_cast<ZodiRailCourse &>(way_back) = segment;
	way_back.cost = cost;
	way_back.second = straight;
	// The copied course still has the last place and the end of the way there, so both are
	// replaced.
	way_back.last = {TileAddByDiagDir(segment.key.tile, out), straight};
	way_back.end = &stGetGlobalCache().AddEnd(way_back.last);
	if (has_signal) {
		// The same signal, seen from the other side. It is the last signal of the way back only if
		// one faces that way.
		way_back.signal = signal;
		way_back.last_signal = HasSignalOnTrackdir(signal.tile, signal.td) ? signal : TrackPlace{};
	} else {
		// Without a signal, the walk has found all tiles between the junctions unreserved, so this
		// holds for both ends in this search. RunStraight doesn't ask for the reservation of a
		// signal's tile, so nothing is noted in the other case.
		segment.end->free_in = way_back.end->free_in = stGetGlobalCache().GetSearch();
	}
}

/** Looks along a stretch as somebody does for whom all signals on it are far away. */
[[gnu::noinline]] void ExploreSegment(
	ZodiRailRules rules, CZodiRailNode &from, const ZodiRailRules::Step &step, CZodiRailSegment &segment)
{
	// `rules` is a copy, so the caller keeps its limit. What is remembered must not depend on how
	// far one search wants to go, and RunStraight works only without a limit.
	rules.max_cost = 0;
	CZodiRailNode node;
	node.Begin(from, segment);
	// Has to come after Begin, which copies the count of the parent. As many signals as the train
	// can see are now passed, so look-ahead, reservations and slow rails cost nothing.
	node.signals_passed = static_cast<uint16_t>(rules.look_ahead);
	ZodiSegmentWalk walk(rules, node);
	walk.Explore(step);
	// With a single tile there is no second place, and so no curve to subtract.
	if (segment.tiles > 1) segment.cost_behind = segment.cost - GetFirstCost(segment.key, segment.second);
	const CZodiRailSegment *const brother = segment.FindBrother();
	// Segments that end at the same place share one end, so a note that the track is free serves
	// both.
	const bool same_end = brother != nullptr && brother->last == segment.last;
	segment.end = same_end ? brother->end : &stGetGlobalCache().AddEnd(segment.last);
	// Comes last, because it reads `cost_behind` and writes to the end that was set above.
	if (walk.IsLevelLine()) RememberWayBack(segment);
}

/** The last signal that faces a train on its way to the end of a node. */
TrackPlace GetLastSignal(const CZodiRailNode &end)
{
	// Goes back from parent to parent until a stretch with a facing signal is found. Every node on
	// the way needs a segment.
	for (const CZodiRailNode *node = &end; node != nullptr; node = node->parent) {
		if (node->segment->last_signal.tile != INVALID_TILE) return node->segment->last_signal;
	}
	return {};
}

/** Whether trains can stop at only one tile of a waypoint. */
bool IsSingleTileWaypoint(StationID waypoint)
{
	const Waypoint *const wp = Waypoint::GetIfValid(waypoint);
	return wp != nullptr && (wp->facilities & FACILITY_TRAIN) != 0 && wp->train_area.w == 1 && wp->train_area.h == 1;
}

} // namespace

ZodiRailRules::ZodiRailRules(const Train *v)
	: train(v),
	  rail_types(v->compat_rail_types),
	  forbid_90deg(_settings_game.pf.forbid_90_deg),
	  look_ahead(static_cast<int>(Penalties().rail_look_ahead_max_signals)),
	  speed(v->GetDisplayMaxSpeed())
{
}

bool ZodiRailRules::Follow(Step &step, const TrackPlace &from) const
{
	if (!step.Follow(from.tile, from.td)) return false;
	// This may remove the last trackdir, so track that does go on can still be a dead end for the
	// train.
	if (this->forbid_90deg) step.new_trackdirs &= ~TrackdirCrossesTrackdirs(from.td);
	return step.new_trackdirs != TRACKDIR_BIT_NONE;
}

// The node must have been begun behind a parent that has a segment: the walk starts on the first
// tile, with the parent's end as the previous place.
ZodiSegmentWalk::ZodiSegmentWalk(const ZodiRailRules &rules, CZodiRailNode &node)
	: rules(rules), node(node), segment(*node.segment), previous(node.parent->segment->last), here(segment.key)
{
}

void ZodiSegmentWalk::Walk(const ZodiRailRules::Step &step)
{
	this->entry_cost = GetTransitionCost(this->previous, this->here);
	this->Explore(step);
}

// PassTile counts tiles and signals upward in the segment, so that has to be a fresh one. `step`
// is a copy that GoOn replaces with each move.
void ZodiSegmentWalk::Explore(ZodiRailRules::Step step)
{
	// The first tile may be a curve; the line counts as straight if all others run on in the
	// direction in which the first one is left.
	const Trackdir straight = DiagDirToDiagTrackdir(TrackdirToExitdir(this->here.td));
	this->segment.is_straight = IsPlainRailTile(this->here.tile);
	this->segment.tiles_skipped = static_cast<uint16_t>(step.tiles_skipped);
	this->PassTile(step);
	while (this->GoOn(step)) {
		this->segment.is_straight &= this->here.td == straight && IsPlainRailTile(this->here.tile);
		this->segment_cost += GetTransitionCost(this->previous, this->here);
		this->PassTile(step);
	}
	this->segment.last = this->here;
	this->segment.cost = static_cast<int>(std::min<int64_t>(this->segment_cost, ZODI_HIGHEST_COST));
	// Whether a path is too long depends on the way before this stretch, so that reason is not
	// remembered.
	this->segment.end_reasons = this->end_reasons & ~SER_PATH_TOO_LONG;
	this->segment.leads_on =
		(this->end_reasons & (SER_ABORT | SER_POSSIBLE_TARGET)) == SER_NONE && !IsRailDepotTile(this->here.tile);
}

// The segment must have been filled before. When this returns false, the sums and the node's count
// of signals may have changed already, so looking at each tile needs a new walk and a node that is
// begun again.
bool ZodiSegmentWalk::Recall(int cost)
{
	this->entry_cost = cost;
	this->segment_cost = this->segment.cost;
	this->end_reasons = this->segment.end_reasons;
	if (this->IsNear() && !this->RecallNearby()) return false;
	// RecallNearby may have left `here` at a signal. The waypoint cost below asks about the last
	// tile, so the place is set first.
	this->here = this->segment.last;
	if ((this->end_reasons & SER_WAYPOINT) != SER_NONE) this->extra_cost += this->GetWaypointCost();
	// Beyond the limit the stretch has to end at the tile where the cost passes it, which only a
	// walk can find. As in PassTile, `extra_cost` is left out.
	return this->rules.max_cost == 0 ||
		   this->node.parent->cost + this->entry_cost + this->segment_cost <= this->rules.max_cost;
}

bool ZodiSegmentWalk::RecallNearby()
{
	const bool has_signal = this->segment.signals != 0;
	// The segment knows its lowest limit, but not on how many tiles it applies, so the cost of
	// driving slowly is unknown.
	if (this->segment.speed_limit < this->rules.speed) return false;
	const bool may_be_first = has_signal && this->node.signals_passed == 0 && this->rules.first_red_ends;
	// The first signal may be a red one that ends the way in the middle of the stretch.
	if (may_be_first && Penalties().rail_firstred_twoway_eol) return false;
	// The same condition as in GetReservationCost: with a look-ahead of 10, reservations count
	// until 5 signals are passed. A signal on the stretch may be a path signal and make them count
	// from there on, whatever the last type was.
	const bool minds_paths =
		this->node.signals_passed < this->rules.look_ahead / 2 && (has_signal || IsPbsSignal(this->node.last_type));
	// Only straight stretches can be asked this way, because LooksFree adds the same tile offset
	// again and again.
	const bool is_free =
		!minds_paths || (this->segment.is_straight && this->segment.IsFree(stGetGlobalCache().GetSearch()));
	if (!is_free || this->segment.signals > 1) {
		this->AskTracks();
	} else if (has_signal) {
		// With one signal and no reservations to pay for, its tile is the only one that can add a
		// cost, so the walk jumps there.
		this->here = this->segment.signal;
		this->segment_cost += this->GetSignalCost();
	}
	// A new walk would cut the stretch once it costs more than the limit. If 9,900 are remembered
	// and a red signal adds 200, the stretch would end earlier, so it has to be walked.
	return this->segment_cost == this->segment.cost || this->segment_cost <= MAX_SEGMENT_COST;
}

/** Asks all tiles what their signals show, and for whom they are reserved. */
void ZodiSegmentWalk::AskTracks()
{
	int tiles_skipped = this->segment.tiles_skipped;
	for (int left = this->segment.tiles; left > 0; left--) {
		const TileIndex tile = this->here.tile;
		const bool is_plain = IsPlainRailTile(tile);
		// The signal goes before the reservation, as in PassTile, because it sets the type and the
		// count that GetReservationCost reads.
		if (is_plain && HasSignals(tile)) this->segment_cost += this->GetSignalCost();
		const bool is_free = is_plain && GetRailReservationTrackBits(tile) == TRACK_BIT_NONE;
		if (!is_free) this->segment_cost += this->GetReservationCost(tiles_skipped);
		// No step is taken from the last tile, since nothing is known about what follows it.
		if (left > 1) tiles_skipped = is_plain && this->StepStraight() ? 0 : this->StepOn();
	}
}

/** From a tile of plain track to the next one, if that has nothing but a track straight ahead. */
bool ZodiSegmentWalk::StepStraight()
{
	const DiagDirection ahead = TrackdirToExitdir(this->here.td);
	const TileIndex next = TileAddByDiagDir(this->here.tile, ahead);
	// With no other track on the tile there is nothing to choose, so no Step has to be made.
	if (!IsPlainRailTile(next) || GetTrackBits(next) != DiagDirToDiagTrackBits(ahead)) return false;
	this->here = {next, DiagDirToDiagTrackdir(ahead)};
	return true;
}

/** To the next tile, where it is known that there is one; returns how many are skipped. */
int ZodiSegmentWalk::StepOn()
{
	ZodiRailRules::Step step = this->rules.MakeStep();
	// The result can be ignored, because the stretch is known to have another tile. It would have
	// ended before a choice, so the first trackdir is the only one.
	this->rules.Follow(step, this->here);
	this->here = {step.new_tile, FindFirstTrackdir(step.new_trackdirs)};
	return step.tiles_skipped;
}

void ZodiSegmentWalk::PassTile(const ZodiRailRules::Step &step)
{
	this->segment.tiles++;
	// Counts signals on this track that face either way, also those that cost nothing now, so that
	// Recall knows where to ask again.
	if (IsPlainRailTile(this->here.tile) && HasSignalOnTrack(this->here.tile, TrackdirToTrack(this->here.td))) {
		this->CountSignal();
	}
	const int limit = step.StepSpeedLimit();
	this->segment.speed_limit = std::min(this->segment.speed_limit, limit);

	this->segment_cost += this->GetTileCost(step.tiles_skipped);
	// Changes the count of signals and the type of the last one. The costs of reservations and
	// speed read these, so they come after it.
	this->segment_cost += this->GetSignalCost();
	this->segment_cost += this->GetReservationCost(step.tiles_skipped);
	this->FindEnd(step);
	// Kept out of `segment_cost`, because trains of other speeds share that sum.
	this->extra_cost += this->GetSpeedCost(limit, step.tiles_skipped);

	const int64_t way = this->node.parent->cost + this->entry_cost + this->segment_cost;
	if (this->rules.max_cost > 0 && this->rules.max_cost < way) this->end_reasons |= SER_PATH_TOO_LONG;
	if (this->end_reasons == SER_NONE && IsPlainRailTile(this->here.tile)) this->RunStraight();
}

/** Most track lies straight ahead on level land, where nothing ends the stretch or has a cost of its own. */
void ZodiSegmentWalk::RunStraight()
{
	// The loop below checks neither speed nor the cost limit of the search, so it runs only where
	// both can be left out.
	if (GetRailTypeInfo(GetRailType(this->here.tile))->speed_limit != 0 || this->rules.max_cost > 0) return;
	const DiagDirection ahead = TrackdirToExitdir(this->here.td);
	TrackPlace next{TileAddByDiagDir(this->here.tile, ahead), DiagDirToDiagTrackdir(ahead)};
	while (this->segment_cost <= MAX_SEGMENT_COST && this->IsLevelLineAhead(next)) {
		const bool has_signal = HasSignals(next.tile);
		const bool is_free =
			has_signal ? this->IsFarAndPassable(next) : GetRailReservationTrackBits(next.tile) == TRACK_BIT_NONE;
		// Nothing is charged for this tile yet. GoOn and PassTile take it from here and ask for
		// all its costs.
		if (!is_free) return;
		this->segment_cost += GetCurveCost(this->here.td, next.td) + ZODI_TILE_LENGTH;
		// Has to come before the tile is counted, because MoveTo knows the second tile by a count
		// of 1.
		this->MoveTo(next);
		this->segment.tiles++;
		if (has_signal) {
			this->CountSignal();
			if (HasSignalOnTrackdir(next.tile, next.td)) this->segment.last_signal = next;
		} else {
			this->ordinary_tiles++;
			// Only from a tile without a signal, because RunOn compares the next tiles with this
			// one.
			this->RunOn();
		}
		// Worked out from `here`, since RunOn may have gone many tiles ahead.
		next.tile = TileAddByDiagDir(this->here.tile, ahead);
	}
}

/** Whether the next tile is level, and has nothing but a track straight on, which is of the same kind as here. */
bool ZodiSegmentWalk::IsLevelLineAhead(const TrackPlace &next) const
{
	const TileIndex tile = this->here.tile;
	// GoOn isn't asked about these tiles, so everything that could end the stretch is ruled out
	// here. Coming back to the first tile is left to GoOn, which knows a loop.
	return IsPlainRailTile(next.tile) && GetTrackBits(next.tile) == TrackToTrackBits(TrackdirToTrack(next.td)) &&
		   GetRailType(next.tile) == GetRailType(tile) && IsTileOwner(next.tile, GetTileOwner(tile)) &&
		   HasLevelCorners(next.tile) && next.tile != this->segment.key.tile;
}

/** Whether a signal costs nothing, whatever it shows. */
bool ZodiSegmentWalk::IsFarAndPassable(const TrackPlace &signal) const
{
	// A search for a place to wait may end at a signal, so it must not run past one.
	return !this->IsNear() && !this->rules.wants_safe_tile && IsPassable(signal);
}

/** From level track without a signal, as long as the next tile is just like it. */
void ZodiSegmentWalk::RunOn()
{
	if (this->segment_cost > MAX_SEGMENT_COST) return;
	const TileIndex first = this->here.tile;
	const TileIndex begin = this->segment.key.tile;
	const DiagDirection ahead = TrackdirToExitdir(this->here.td);
	const unsigned height = TileHeight(first);
	const int most = static_cast<int>((MAX_SEGMENT_COST - this->segment_cost) / ZODI_TILE_LENGTH);
	TileIndex next = TileAddByDiagDir(first, ahead);
	int tiles = 0;
	// One tile more than `most` is allowed, so that the cost ends just above the limit, as it does
	// tile by tile. If a tile costs 100 and the sum is 9,750, `most` is 2, and three tiles lead to
	// 10,050.
	while (tiles <= most && IsSameTrack(next, first) && IsEdgeAtHeight(next, ahead, height) && next != begin) {
		next = TileAddByDiagDir(next, ahead);
		tiles++;
	}
	if (tiles == 0) return;
	const TileIndexDiff step = TileOffsByDiagDir(ahead);
	this->here.tile = first + step * tiles;
	// The tile before the new place, as if each step had been taken; the next transition cost
	// looks at it for switches.
	this->previous = {this->here.tile - step, this->here.td};
	this->segment_cost += tiles * ZODI_TILE_LENGTH;
	this->segment.tiles += tiles;
	this->ordinary_tiles += tiles;
}

void ZodiSegmentWalk::CountSignal()
{
	this->segment.signals++;
	// Keeps the latest signal. RecallNearby jumps to it only when it is the only one.
	this->segment.signal = this->here;
}

/** What ends the stretch on this tile. */
void ZodiSegmentWalk::FindEnd(const ZodiRailRules::Step &step)
{
	// A step that stays on its tile is a train that turns round in a depot.
	if (this->here.tile == this->previous.tile) {
		this->segment_cost += Penalties().rail_depot_reverse_penalty;
		this->end_reasons |= SER_DEPOT;
	} else if (IsRailWaypointTile(this->here.tile)) {
		this->extra_cost += this->GetWaypointCost();
		this->end_reasons |= SER_WAYPOINT;
	} else if (step.is_station) {
		// Charged for each tile of the platform: 3 skipped tiles make it 4 times the penalty.
		// GetZodiArrivalCost takes it back when the train stops here.
		this->segment_cost += int64_t{Penalties().rail_station_penalty} * (step.tiles_skipped + 1);
		this->end_reasons |= SER_STATION;
	} else if (this->rules.wants_safe_tile && HasSignalFacing(this->here) && !IsPbsSignal(GetSignalType(this->here))) {
		this->end_reasons |= SER_SAFE_TILE;
	}
}

/**
 * To the next tile, unless the stretch ends here. Trains that use other rails share what is remembered, so it ends for
 * all of them alike.
 */
bool ZodiSegmentWalk::GoOn(ZodiRailRules::Step &step)
{
	// Asks for all rails, whatever the train can use, so that the remembered end is the same for
	// every train.
	ZodiRailRules::Step next(this->rules.train, ALL_RAIL_TYPES);
	const bool leads_on = this->rules.Follow(next, this->here);
	const TrackPlace ahead{next.new_tile, FindFirstTrackdir(next.new_trackdirs)};
	if (this->rules.wants_safe_tile && this->MayWaitBefore(next, leads_on)) this->end_reasons |= SER_SAFE_TILE;
	if (!leads_on) {
		this->end_reasons |= SER_DEAD_END;
	} else if (!HasExactlyOneBit<uint16_t>(next.new_trackdirs)) {
		this->end_reasons |= SER_CHOICE_FOLLOWS;
	} else if (GetFirstRails(next) != GetRailType(this->here.tile)) {
		this->end_reasons |= SER_RAIL_TYPE;
	} else if (ahead == this->segment.key) {
		// Compares the trackdir too, so crossing the first tile on another track is no loop.
		this->end_reasons |= SER_INFINITE_LOOP;
	} else if (this->segment_cost > MAX_SEGMENT_COST && IsTileType(ahead.tile, MP_RAILWAY)) {
		// Cut only before a railway tile, so a stretch above the limit goes on until one follows.
		this->end_reasons |= SER_SEGMENT_TOO_LONG;
	}
	// Also holds what PassTile found on this tile, so the reasons of both are kept together.
	if (this->end_reasons != SER_NONE) return false;

	this->MoveTo(ahead);
	step = next;
	return true;
}

/** Whether the line ends here for the train, or the next tile has a signal where paths may end. */
bool ZodiSegmentWalk::MayWaitBefore(const ZodiRailRules::Step &next, bool leads_on) const
{
	// The train can't get past this signal, so the tile behind it is no place to wait.
	if (HasOnewaySignalBlockingTrackdir(this->here.tile, this->here.td)) return false;
	if (!leads_on || !HasBit(this->rules.rail_types, GetFirstRails(next))) return true;
	// Before a junction it isn't settled which track comes next, so no single signal can be asked.
	return HasExactlyOneBit<uint16_t>(next.new_trackdirs) &&
		   IsPathEnd({next.new_tile, FindFirstTrackdir(next.new_trackdirs)});
}

void ZodiSegmentWalk::MoveTo(const TrackPlace &next)
{
	if (this->segment.tiles == 1) this->segment.second = next.td;
	this->previous = this->here;
	this->here = next;
}

bool ZodiSegmentWalk::IsLevelLine() const
{
	const int signals = this->segment.signals;
	// Tiles that PassTile handled are not ordinary, and only one with a signal is made up for.
	// With 5 tiles and one signal, 3 ordinary ones are needed: 3 + 1 == 5 - 1.
	return this->end_reasons == SER_CHOICE_FOLLOWS && this->segment.is_straight && signals <= 1 &&
		   this->ordinary_tiles > 0 && this->ordinary_tiles + signals == this->segment.tiles - 1;
}

int ZodiSegmentWalk::GetSwitchCost(const TrackPlace &from, TileIndex to)
{
	const DiagDirection exit = TrackdirToExitdir(from.td);
	// Both tiles need several tracks at the edge they share; a switch on one side alone costs
	// nothing.
	const bool double_slip = IsSwitchAtEdge(from.tile, exit) && IsSwitchAtEdge(to, ReverseDiagDir(exit));
	return double_slip ? Penalties().rail_doubleslip_penalty : 0;
}

int ZodiSegmentWalk::GetTransitionCost(const TrackPlace &from, const TrackPlace &to)
{
	return GetCurveCost(from.td, to.td) + GetSwitchCost(from, to.tile);
}

int ZodiSegmentWalk::GetTileCost(int tiles_skipped) const
{
	int cost = GetTrackLength(this->here.td) + tiles_skipped * ZODI_TILE_LENGTH;
	if (IsLevelCrossingTile(this->here.tile)) cost += Penalties().rail_crossing_penalty;
	if (stSlopeCost(this->here.tile, this->here.td)) cost += Penalties().rail_slope_penalty;
	return cost;
}

int64_t ZodiSegmentWalk::GetSignalCost()
{
	if (!IsPlainRailTile(this->here.tile) || !HasSignals(this->here.tile)) return 0;
	const uint8_t signals = GetPresentSignals(this->here.tile);
	const bool along = (signals & SignalAlongTrackdir(this->here.td)) != 0;
	const bool against = (signals & SignalAgainstTrackdir(this->here.td)) != 0;
	// The signals stand on the other track of the tile.
	if (!along && !against) return 0;
	const SignalType type = GetSignalType(this->here);
	if (!along && type != SIGTYPE_PBS) {
		this->end_reasons |= SER_DEAD_END;
		return 0;
	}
	int64_t cost = along ? this->PassFacingSignal(type, against) : 0;
	// PassFacingSignal has counted this signal already, so at the last one within sight the back
	// costs nothing more.
	if (against && this->IsNear() && IsPbsSignal(type)) cost += Penalties().rail_pbs_signal_back_penalty;
	return cost;
}

int64_t ZodiSegmentWalk::PassFacingSignal(SignalType type, bool two_way)
{
	const ZodiSettings &pf = Penalties();
	const bool is_red = GetSignalStateByTrackdir(this->here.tile, this->here.td) == SIGNAL_STATE_RED;
	const bool is_first = this->node.signals_passed == 0;
	// Read before the count goes up, so the first signal has number 0.
	const int64_t look_ahead = GetLookAheadCost(this->node.signals_passed);
	this->node.last_type = type;
	if (is_red && !IsPbsSignal(type) && is_first && two_way && this->node.choice_seen && this->rules.first_red_ends &&
		pf.rail_firstred_twoway_eol) {
		this->end_reasons |= SER_DEAD_END;
		this->stopped_by_first_red = true;
		return -1; // of places that are equally far, a train waits here
	}

	this->node.signals_passed++;
	this->segment.last_signal = this->here;
	// A look-ahead cost of -300 makes a green signal cost 300 and a red one nothing; a positive
	// one is paid only at red.
	if (!is_red) return std::max<int64_t>(0, -look_ahead);
	if (IsPbsSignal(type)) return 0; // always red until a path is reserved
	const bool is_exit = type == SIGTYPE_EXIT || type == SIGTYPE_COMBO;
	const int first_red = is_exit ? pf.rail_firstred_exit_penalty : pf.rail_firstred_penalty;
	// If the look-ahead cost is 500 and the first red one costs 1,000, the first signal costs
	// 1,500 and later ones only their look-ahead cost.
	return std::max<int64_t>(0, look_ahead) + (is_first ? first_red : 0);
}

/** Track and platforms that other trains have reserved, where paths are reserved at all. */
int64_t ZodiSegmentWalk::GetReservationCost(int tiles_skipped) const
{
	const ZodiSettings &pf = Penalties();
	if (this->node.signals_passed >= this->rules.look_ahead / 2 || !IsPbsSignal(this->node.last_type)) return 0;

	if (IsRailStationTile(this->here.tile)) {
		// `here` is the far end of the platform, so the skipped tiles lie behind it. One reserved
		// tile is enough to charge for the whole platform, once.
		const TileIndexDiff back = TileOffsByDiagDir(TrackdirToExitdir(ReverseTrackdir(this->here.td)));
		for (int i = 0; i <= tiles_skipped; i++) {
			if (!HasStationReservation(this->here.tile + back * i)) continue;
			return int64_t{pf.rail_pbs_station_penalty} * (tiles_skipped + 1);
		}
		return 0;
	}
	if (!TrackOverlapsTracks(GetReservedTrackbits(this->here.tile), TrackdirToTrack(this->here.td))) return 0;
	const int64_t penalty = pf.rail_pbs_cross_penalty;
	const bool is_corner = !IsDiagonalTrackdir(this->here.td);
	// A corner is shorter than a whole tile, so its penalty shrinks in proportion.
	return (is_corner ? penalty * ZODI_CORNER_LENGTH / ZODI_TILE_LENGTH : penalty) * (tiles_skipped + 1);
}

/** Rails and bridges that are too slow for the train. */
int64_t ZodiSegmentWalk::GetSpeedCost(int limit, int tiles_skipped) const
{
	const int speed = this->rules.speed;
	if (!this->IsNear() || limit >= speed) return 0;
	// Multiplies before it divides, to keep the fraction. For a train of speed 120 at a limit of
	// 80, that is 4 * 40 / 120, or one and a third tile lengths.
	return int64_t{ZODI_TILE_LENGTH} * (4 + tiles_skipped) * (speed - limit) / speed;
}

/** A waypoint of several tracks is no use where the train can't wait behind it. */
int64_t ZodiSegmentWalk::GetWaypointCost() const
{
	const Train *const v = this->rules.train;
	const StationID waypoint = GetStationIndex(this->here.tile);
	const bool is_ordered = v->current_order.IsType(OT_GOTO_WAYPOINT) && v->current_order.dest == waypoint;
	// Other trains just pass through, and a waypoint of a single tile leaves no better track to
	// choose.
	if (!is_ordered || IsSingleTileWaypoint(waypoint)) return 0;

	return CanTrainWaitBehind(v, this->here.tile, this->here.td) ? 0 : Penalties().rail_lastred_exit_penalty;
}

RailType GetFirstRails(const ZodiRailRules::Step &step)
{
	// In a station the step may have gone to the far end of the platform, so the tile next to the
	// old one is asked.
	return GetRailType(step.is_station ? TileAddByDiagDir(step.old_tile, step.exit_direction) : step.new_tile);
}

bool CZodiRailSegment::LooksFree(uint32_t search) const
{
	const TileIndexDiff ahead = TileOffsByDiagDir(this->key.GetExit());
	// Needs a straight line from the first tile to the last, or the loop would miss its end. The
	// first tile is not asked, since brothers that share the end have others.
	for (TileIndex tile = this->key.tile; tile != this->last.tile;) {
		tile += ahead;
		if (GetRailReservationTrackBits(tile) != TRACK_BIT_NONE) return false;
	}
	this->end->free_in = search;
	return true;
}

void RememberZodiSegment(
	const ZodiRailRules &rules, CZodiRailNode &from, const ZodiRailRules::Step &step, CZodiRailSegment &segment)
{
	if (!LearnFromBrother(segment)) ExploreSegment(rules, from, step, segment);
}

int64_t GetZodiArrivalCost(const ZodiRailRules &rules, const CZodiRailNode &node)
{
	const ZodiSettings &pf = Penalties();
	int64_t cost = 0;
	// A signal from an earlier node counts too, if there was none on the last stretches.
	const TrackPlace signal = GetLastSignal(node);
	if (signal.tile != INVALID_TILE && GetSignalStateByTrackdir(signal.tile, signal.td) == SIGNAL_STATE_RED) {
		cost += GetSignalType(signal) == SIGTYPE_EXIT ? pf.rail_lastred_exit_penalty : pf.rail_lastred_penalty;
	}
	if ((node.segment->end_reasons & SER_STATION) == SER_NONE) return cost;

	const TrackPlace &end = node.segment->last;
	const DiagDirection back = ReverseDiagDir(TrackdirToExitdir(end.td));
	const int platform = BaseStation::GetByTile(end.tile)->GetPlatformLength(end.tile, back);
	// Rounded up to whole tiles: with a TILE_SIZE of 16, a length of 40 gives 55 / 16 = 3.
	const int length = (rules.train->consist_length + TILE_SIZE - 1) / TILE_SIZE;
	cost -= int64_t{pf.rail_station_penalty} * platform; // it was none to pass through
	// A train of 3 tiles at a platform of 5 pays the longer-platform penalty and twice that per
	// tile. One that fits exactly pays neither.
	if (length < platform) {
		cost +=
			pf.rail_longer_platform_penalty + int64_t{pf.rail_longer_platform_per_tile_penalty} * (platform - length);
	} else if (length > platform) {
		cost +=
			pf.rail_shorter_platform_penalty + int64_t{pf.rail_shorter_platform_per_tile_penalty} * (length - platform);
	}
	return cost;
}
