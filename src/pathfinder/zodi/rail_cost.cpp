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

constexpr int MAX_SEGMENT_COST = 10'000; ///< longer stretches are cut

const ZodiSettings &Penalties() { return _settings_game.pf.zodi; }

bool HasSignalFacing(const TrackPlace &place)
{
	return IsPlainRailTile(place.tile) && HasSignalOnTrackdir(place.tile, place.td);
}
bool HasSignalBehind(const TrackPlace &place) { return HasSignalFacing({place.tile, ReverseTrackdir(place.td)}); }
SignalType GetSignalType(const TrackPlace &place) { return GetSignalType(place.tile, TrackdirToTrack(place.td)); }

/** Whether paths may end before this place. */
bool IsPathEnd(const TrackPlace &place)
{
	if (HasSignalFacing(place) && IsPbsSignal(GetSignalType(place))) return true;
	return HasSignalBehind(place) && GetSignalType(place) == SIGTYPE_PBS_ONEWAY;
}

/** Whether several tracks of a tile meet at an edge. */
bool IsSwitchAtEdge(TileIndex tile, DiagDirection edge)
{
	if (!IsPlainRailTile(tile)) return false;
	return KillFirstBit(GetTrackBits(tile) & DiagdirReachesTracks(ReverseDiagDir(edge))) != TRACK_BIT_NONE;
}

/** The cost of a red signal, by its distance. A negative one is that of a green signal. */
int64_t GetLookAheadCost(int64_t signal)
{
	const ZodiSettings &pf = Penalties();
	if (signal >= static_cast<int>(pf.rail_look_ahead_max_signals)) return 0;
	return pf.rail_look_ahead_signal_p0 +
		   signal * (pf.rail_look_ahead_signal_p1 + signal * pf.rail_look_ahead_signal_p2);
}

/** Whether no train has reserved anything on a straight stretch. */
bool IsFree(const CZodiRailSegment &segment)
{
	const TileIndexDiff ahead = TileOffsByDiagDir(TrackdirToExitdir(segment.key.td));
	for (TileIndex tile = segment.key.tile;; tile += ahead) {
		if (GetRailReservationTrackBits(tile) != TRACK_BIT_NONE) return false;
		if (tile == segment.last.tile) return true;
	}
}

/** Of the first tile of a stretch, and of the curve behind it. */
int GetFirstCost(const TrackPlace &first, const TrackPlace &second)
{
	const int climb = CZodiCostBase::stSlopeCost(first.tile, first.td) ? Penalties().rail_slope_penalty : 0;
	return CZodiCostBase::GetTrackLength(first.td) + climb + ZodiSegmentWalk::GetTransitionCost(first, second);
}

/** Another stretch that leaves a tile by the same edge, and goes on from there; null when none is known. */
const CZodiRailSegment *FindBrother(const TrackPlace &place)
{
	if (!IsPlainRailTile(place.tile) || HasSignals(place.tile)) return nullptr;
	const DiagDirection exit = TrackdirToExitdir(place.td);
	TrackBits tracks = GetTrackBits(place.tile) & DiagdirReachesTracks(ReverseDiagDir(exit));
	while (tracks != TRACK_BIT_NONE) {
		const Trackdir td = TrackExitdirToTrackdir(RemoveFirstTrack(&tracks), exit);
		const CZodiRailSegment *const brother = stGetGlobalCache().Find({place.tile, td});
		const bool is_useful = brother != nullptr && brother->cost >= 0 && brother->last.tile != place.tile;
		/* Who comes into a circle from elsewhere doesn't end where one does who began in it. */
		if (is_useful && (brother->end_reasons & SER_INFINITE_LOOP) == SER_NONE) return brother;
	}
	return nullptr;
}

/** Brothers differ only in their first tile, unless they are cut for their length. False when there is none. */
bool LearnFromBrother(const ZodiRailRules &rules, const ZodiRailRules::Step &step, const CZodiRailSegment *brother,
	CZodiRailSegment &segment)
{
	if (rules.forbid_90deg) return false; // they may have other ways on
	if (brother == nullptr || brother->speed_limit != INT_MAX) return false;
	ZodiRailRules::Step next = rules.MakeStep();
	rules.Follow(next, segment.key);
	const TrackPlace second{next.new_tile, FindFirstTrackdir(next.new_trackdirs)};
	const int cost = brother->cost + GetFirstCost(segment.key, second) - GetFirstCost(brother->key, second);
	if (std::max(cost, brother->cost) > MAX_SEGMENT_COST) return false;

	CZodiRailSegment learned = *brother;
	learned.key = segment.key;
	learned.cost = cost;
	learned.speed_limit = step.StepSpeedLimit();
	learned.node = segment.node;
	learned.hash_next = segment.hash_next;
	segment = learned;
	return true;
}

/** The last signal that faces a train on its way to the end of a node. */
TrackPlace GetLastSignal(const CZodiRailNode &end)
{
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
	if (this->forbid_90deg) step.new_trackdirs &= ~TrackdirCrossesTrackdirs(from.td);
	return step.new_trackdirs != TRACKDIR_BIT_NONE;
}

ZodiSegmentWalk::ZodiSegmentWalk(const ZodiRailRules &rules, CZodiRailNode &node)
	: rules(rules), node(node), segment(*node.segment), previous(node.parent->segment->last), here(segment.key)
{
}

void ZodiSegmentWalk::Walk(ZodiRailRules::Step step)
{
	const Trackdir straight = DiagDirToDiagTrackdir(TrackdirToExitdir(this->here.td));
	this->segment.is_straight = IsPlainRailTile(this->here.tile);
	this->segment.tiles_skipped = static_cast<uint16_t>(step.tiles_skipped);
	this->entry_cost = GetTransitionCost(this->previous, this->here);
	this->PassTile(step);
	while (this->GoOn(step)) {
		this->segment.is_straight &= this->here.td == straight && IsPlainRailTile(this->here.tile);
		this->segment_cost += GetTransitionCost(this->previous, this->here);
		this->PassTile(step);
	}
	this->segment.last = this->here;
	this->segment.cost = static_cast<int>(std::min<int64_t>(this->segment_cost, ZODI_HIGHEST_COST));
	this->segment.end_reasons = this->end_reasons & ~SER_PATH_TOO_LONG;
	this->segment.leads_on =
		(this->end_reasons & (SER_ABORT | SER_POSSIBLE_TARGET)) == SER_NONE && !IsRailDepotTile(this->here.tile);
}

bool ZodiSegmentWalk::Recall(int cost)
{
	this->entry_cost = cost;
	this->segment_cost = this->segment.cost;
	this->end_reasons = this->segment.end_reasons;
	if (this->IsNear() && !this->RecallNearby()) return false;
	this->here = this->segment.last;
	if ((this->end_reasons & SER_WAYPOINT) != SER_NONE) this->extra_cost += this->GetWaypointCost();
	return this->rules.max_cost == 0 ||
		   this->node.parent->cost + this->entry_cost + this->segment_cost <= this->rules.max_cost;
}

bool ZodiSegmentWalk::RecallNearby()
{
	const bool has_signal = this->segment.signals != 0;
	if (this->segment.speed_limit < this->rules.speed) return false;
	const bool may_be_first = has_signal && this->node.signals_passed == 0 && this->rules.first_red_ends;
	if (may_be_first && Penalties().rail_firstred_twoway_eol) return false;
	const bool minds_paths =
		this->node.signals_passed < this->rules.look_ahead / 2 && (has_signal || IsPbsSignal(this->node.last_type));
	const bool is_free = !minds_paths || (this->segment.is_straight && IsFree(this->segment));
	if (!is_free || this->segment.signals > 1) {
		this->AskTracks();
	} else if (has_signal) {
		this->here = this->segment.signal;
		this->segment_cost += this->GetSignalCost();
	}
	return this->segment_cost == this->segment.cost || this->segment_cost <= MAX_SEGMENT_COST;
}

/** Asks all tiles what their signals show, and for whom they are reserved. */
void ZodiSegmentWalk::AskTracks()
{
	int tiles_skipped = this->segment.tiles_skipped;
	for (int left = this->segment.tiles; left > 0; left--) {
		const TileIndex tile = this->here.tile;
		const bool is_plain = IsPlainRailTile(tile);
		if (is_plain && HasSignals(tile)) this->segment_cost += this->GetSignalCost();
		const bool is_free = is_plain && GetRailReservationTrackBits(tile) == TRACK_BIT_NONE;
		if (!is_free) this->segment_cost += this->GetReservationCost(tiles_skipped);
		if (left > 1) tiles_skipped = is_plain && this->StepStraight() ? 0 : this->StepOn();
	}
}

/** From a tile of plain track to the next one, if that has nothing but a track straight ahead. */
bool ZodiSegmentWalk::StepStraight()
{
	const DiagDirection ahead = TrackdirToExitdir(this->here.td);
	const TileIndex next = TileAddByDiagDir(this->here.tile, ahead);
	if (!IsPlainRailTile(next) || GetTrackBits(next) != DiagDirToDiagTrackBits(ahead)) return false;
	this->here = {next, DiagDirToDiagTrackdir(ahead)};
	return true;
}

/** To the next tile, where it is known that there is one; returns how many are skipped. */
int ZodiSegmentWalk::StepOn()
{
	ZodiRailRules::Step step = this->rules.MakeStep();
	this->rules.Follow(step, this->here);
	this->here = {step.new_tile, FindFirstTrackdir(step.new_trackdirs)};
	return step.tiles_skipped;
}

void ZodiSegmentWalk::PassTile(const ZodiRailRules::Step &step)
{
	this->segment.tiles++;
	if (IsPlainRailTile(this->here.tile) && HasSignalOnTrack(this->here.tile, TrackdirToTrack(this->here.td))) {
		this->segment.signals++;
		this->segment.signal = this->here;
	}
	const int limit = step.StepSpeedLimit();
	this->segment.speed_limit = std::min(this->segment.speed_limit, limit);

	this->segment_cost += this->GetTileCost(step.tiles_skipped);
	this->segment_cost += this->GetSignalCost();
	this->segment_cost += this->GetReservationCost(step.tiles_skipped);
	this->FindEnd(step);
	this->extra_cost += this->GetSpeedCost(limit, step.tiles_skipped);

	const int64_t way = this->node.parent->cost + this->entry_cost + this->segment_cost;
	if (this->rules.max_cost > 0 && this->rules.max_cost < way) this->end_reasons |= SER_PATH_TOO_LONG;
	if (this->end_reasons == SER_NONE && IsPlainRailTile(this->here.tile)) this->RunStraight();
}

/** Most tiles lie straight ahead on even land, with one track and no signal: nothing ends the stretch there. */
void ZodiSegmentWalk::RunStraight()
{
	const TileIndex begin = this->here.tile;
	const RailType rails = GetRailType(begin);
	const int limit = GetRailTypeInfo(rails)->speed_limit;
	if (limit != 0 || this->rules.max_cost > 0) return;

	const DiagDirection ahead = TrackdirToExitdir(this->here.td);
	const TrackBits track = TrackToTrackBits(DiagDirToDiagTrack(ahead));
	while (this->segment_cost <= MAX_SEGMENT_COST) {
		const TrackPlace next{TileAddByDiagDir(this->here.tile, ahead), DiagDirToDiagTrackdir(ahead)};
		const bool is_ordinary = IsPlainRailTile(next.tile) && !HasSignals(next.tile) &&
								 GetTrackBits(next.tile) == track && GetRailType(next.tile) == rails &&
								 GetTileOwner(next.tile) == GetTileOwner(begin) &&
								 GetRailReservationTrackBits(next.tile) == TRACK_BIT_NONE && HasLevelCorners(next.tile);
		if (!is_ordinary || next.tile == this->segment.key.tile) return;
		if (this->here.td != next.td) this->segment_cost += GetTransitionCost(this->here, next);
		this->segment_cost += ZODI_TILE_LENGTH;
		this->segment.tiles++;
		this->previous = this->here;
		this->here = next;
	}
}

/** What ends the stretch on this tile. */
void ZodiSegmentWalk::FindEnd(const ZodiRailRules::Step &step)
{
	if (this->here.tile == this->previous.tile) {
		this->segment_cost += Penalties().rail_depot_reverse_penalty;
		this->end_reasons |= SER_DEPOT;
	} else if (IsRailWaypointTile(this->here.tile)) {
		this->extra_cost += this->GetWaypointCost();
		this->end_reasons |= SER_WAYPOINT;
	} else if (step.is_station) {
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
		this->end_reasons |= SER_INFINITE_LOOP;
	} else if (this->segment_cost > MAX_SEGMENT_COST && IsTileType(ahead.tile, MP_RAILWAY)) {
		this->end_reasons |= SER_SEGMENT_TOO_LONG;
	}
	if (this->end_reasons != SER_NONE) return false;

	this->previous = this->here;
	this->here = ahead;
	step = next;
	return true;
}

/** Whether the line ends here for the train, or the next tile has a signal where paths may end. */
bool ZodiSegmentWalk::MayWaitBefore(const ZodiRailRules::Step &next, bool leads_on) const
{
	if (HasOnewaySignalBlockingTrackdir(this->here.tile, this->here.td)) return false;
	if (!leads_on || !HasBit(this->rules.rail_types, GetFirstRails(next))) return true;
	return HasExactlyOneBit<uint16_t>(next.new_trackdirs) &&
		   IsPathEnd({next.new_tile, FindFirstTrackdir(next.new_trackdirs)});
}

int ZodiSegmentWalk::GetTransitionCost(const TrackPlace &from, const TrackPlace &to)
{
	const ZodiSettings &pf = Penalties();
	int cost = 0;
	if (HasBit(TrackdirCrossesTrackdirs(from.td), to.td)) {
		cost = pf.rail_curve90_penalty;
	} else if (to.td != NextTrackdir(from.td)) {
		cost = pf.rail_curve45_penalty;
	}
	const DiagDirection exit = TrackdirToExitdir(from.td);
	const bool double_slip = IsSwitchAtEdge(from.tile, exit) && IsSwitchAtEdge(to.tile, ReverseDiagDir(exit));
	return double_slip ? cost + pf.rail_doubleslip_penalty : cost;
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
	if (!along && !against) return 0;
	const SignalType type = GetSignalType(this->here);
	if (!along && type != SIGTYPE_PBS) {
		this->end_reasons |= SER_DEAD_END;
		return 0;
	}
	int64_t cost = along ? this->PassFacingSignal(type, against) : 0;
	if (against && this->IsNear() && IsPbsSignal(type)) cost += Penalties().rail_pbs_signal_back_penalty;
	return cost;
}

int64_t ZodiSegmentWalk::PassFacingSignal(SignalType type, bool two_way)
{
	const ZodiSettings &pf = Penalties();
	const bool is_red = GetSignalStateByTrackdir(this->here.tile, this->here.td) == SIGNAL_STATE_RED;
	const bool is_first = this->node.signals_passed == 0;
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
	if (!is_red) return std::max<int64_t>(0, -look_ahead);
	if (IsPbsSignal(type)) return 0; // always red until a path is reserved
	const bool is_exit = type == SIGTYPE_EXIT || type == SIGTYPE_COMBO;
	const int first_red = is_exit ? pf.rail_firstred_exit_penalty : pf.rail_firstred_penalty;
	return std::max<int64_t>(0, look_ahead) + (is_first ? first_red : 0);
}

/** Track and platforms that other trains have reserved, where paths are reserved at all. */
int64_t ZodiSegmentWalk::GetReservationCost(int tiles_skipped) const
{
	const ZodiSettings &pf = Penalties();
	if (this->node.signals_passed >= this->rules.look_ahead / 2 || !IsPbsSignal(this->node.last_type)) return 0;

	if (IsRailStationTile(this->here.tile)) {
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
	return (is_corner ? penalty * ZODI_CORNER_LENGTH / ZODI_TILE_LENGTH : penalty) * (tiles_skipped + 1);
}

/** Rails and bridges that are too slow for the train. */
int64_t ZodiSegmentWalk::GetSpeedCost(int limit, int tiles_skipped) const
{
	const int speed = this->rules.speed;
	if (!this->IsNear() || limit >= speed) return 0;
	return int64_t{ZODI_TILE_LENGTH} * (4 + tiles_skipped) * (speed - limit) / speed;
}

/** A waypoint of several tracks is no use where the train can't wait behind it. */
int64_t ZodiSegmentWalk::GetWaypointCost() const
{
	const Train *const v = this->rules.train;
	const StationID waypoint = GetStationIndex(this->here.tile);
	const bool is_ordered = v->current_order.IsType(OT_GOTO_WAYPOINT) && v->current_order.dest == waypoint;
	if (!is_ordered || IsSingleTileWaypoint(waypoint)) return 0;

	return CanTrainWaitBehind(v, this->here.tile, this->here.td) ? 0 : Penalties().rail_lastred_exit_penalty;
}

RailType GetFirstRails(const ZodiRailRules::Step &step)
{
	return GetRailType(step.is_station ? TileAddByDiagDir(step.old_tile, step.exit_direction) : step.new_tile);
}

void RememberZodiSegment(
	ZodiRailRules rules, CZodiRailNode &from, const ZodiRailRules::Step &step, CZodiRailSegment &segment)
{
	const CZodiRailSegment *const brother = FindBrother(segment.key);
	if (LearnFromBrother(rules, step, brother, segment)) return;
	rules.max_cost = 0;
	CZodiRailNode node;
	node.Begin(from, segment);
	node.signals_passed = static_cast<uint16_t>(rules.look_ahead);
	ZodiSegmentWalk(rules, node).Walk(step);
	const bool same_end = brother != nullptr && brother->last == segment.last;
	segment.end = same_end ? brother->end : &stGetGlobalCache().AddEnd(segment.last);
}

int64_t GetZodiArrivalCost(const ZodiRailRules &rules, const CZodiRailNode &node)
{
	const ZodiSettings &pf = Penalties();
	int64_t cost = 0;
	const TrackPlace signal = GetLastSignal(node);
	if (signal.tile != INVALID_TILE && GetSignalStateByTrackdir(signal.tile, signal.td) == SIGNAL_STATE_RED) {
		cost += GetSignalType(signal) == SIGTYPE_EXIT ? pf.rail_lastred_exit_penalty : pf.rail_lastred_penalty;
	}
	if ((node.segment->end_reasons & SER_STATION) == SER_NONE) return cost;

	const TrackPlace &end = node.segment->last;
	const DiagDirection back = ReverseDiagDir(TrackdirToExitdir(end.td));
	const int platform = BaseStation::GetByTile(end.tile)->GetPlatformLength(end.tile, back);
	const int length = (rules.train->consist_length + TILE_SIZE - 1) / TILE_SIZE;
	cost -= int64_t{pf.rail_station_penalty} * platform; // it was none to pass through
	if (length < platform) {
		cost +=
			pf.rail_longer_platform_penalty + int64_t{pf.rail_longer_platform_per_tile_penalty} * (platform - length);
	} else if (length > platform) {
		cost +=
			pf.rail_shorter_platform_penalty + int64_t{pf.rail_shorter_platform_per_tile_penalty} * (length - platform);
	}
	return cost;
}
