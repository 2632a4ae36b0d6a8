/**
 * Signal blocks.
 *
 * A block is a stretch of track between signals, depots and ends of the line. Whoever changes track queues the sides of
 * tiles that it touched; then each queued side is flooded outwards, and the signals that guard the way into the block
 * show what it holds. An exit signal that changes queues the block before it in turn, so that every signal agrees with
 * its block when the queue is empty.
 *
 * What was queued last is worked first, and the block worked first is the one that callers hear of.
 */
#include "rail/signal.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "map/tunnelbridge_map.h"
#include "newgrf/station_spec.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

namespace {

/** A tile with one of its edges; INVALID_DIAGDIR for the inside of a depot, or of a tunnel's or bridge's head. */
struct TileSide {
	TileIndex tile;
	DiagDirection side;

	bool operator==(const TileSide &) const = default;
};

struct QueuedSide {
	TileSide place;
	Owner owner; ///< whose signals are asked for

	bool operator==(const QueuedSide &) const = default;
};

struct Signal {
	TileIndex tile;
	Trackdir trackdir; ///< of the trains that obey it
};

/** A small set that gives back first what it got last. It keeps its memory, so that floods allocate nothing. */
template <class Element>
class TileDirSet {
public:
	bool IsEmpty() const { return this->elements.empty(); }
	size_t Size() const { return this->elements.size(); }
	void Add(const Element &element) { this->elements.push_back(element); }
	void Clear() { this->elements.clear(); }
	auto begin() const { return this->elements.begin(); }
	auto end() const { return this->elements.end(); }

	Element Pop()
	{
		const Element last = this->elements.back();
		this->elements.pop_back();
		return last;
	}

	/** The last element fills the gap; false when there was nothing to remove. */
	bool Remove(const Element &element)
	{
		const auto found = std::find(this->elements.begin(), this->elements.end(), element);
		if (found == this->elements.end()) return false;
		*found = this->elements.back();
		this->elements.pop_back();
		return true;
	}

private:
	std::vector<Element> elements;
};

/** The same for the rim of a flood, which may be long: any element is found at once. */
class FloodRim {
public:
	bool IsEmpty() const { return this->entries.empty(); }
	void Add(const TileSide &place)
	{
		this->entries.push_back({place, NONE});
		this->Link(this->entries.size() - 1);
	}

	TileSide Pop()
	{
		const TileSide last = this->entries.back().place;
		this->Unlink(this->entries.size() - 1);
		this->entries.pop_back();
		return last;
	}

	bool Remove(const TileSide &place)
	{
		uint32_t found = this->GetBucket(place);
		while (found != NONE && this->entries[found].place != place) found = this->entries[found].next;
		if (found == NONE) return false;
		const TileSide last = this->Pop();
		if (found == this->entries.size()) return true;
		this->Unlink(found);
		this->entries[found].place = last;
		this->Link(found);
		return true;
	}

private:
	static constexpr uint32_t NONE = UINT32_MAX;

	struct Entry {
		TileSide place;
		uint32_t next; ///< with the same hash
	};

	uint32_t &GetBucket(const TileSide &place)
	{
		return this->buckets[(place.tile * DIAGDIR_END + place.side) % this->buckets.size()];
	}
	void Link(size_t number)
	{
		Entry &entry = this->entries[number];
		uint32_t &first = this->GetBucket(entry.place);
		entry.next = first;
		first = static_cast<uint32_t>(number);
	}
	void Unlink(size_t number)
	{
		uint32_t *link = &this->GetBucket(this->entries[number].place);
		while (*link != number) link = &this->entries[*link].next;
		*link = this->entries[number].next;
	}

	std::vector<Entry> entries;
	std::vector<uint32_t> buckets = std::vector<uint32_t>(1024, NONE); ///< the first entry with each hash
};

TileDirSet<QueuedSide> _globset; ///< sides whose blocks must be looked at
FloodRim _tbdset;                ///< where the flood is about to enter a tile
TileDirSet<Signal> _tbuset;      ///< signals that guard the flooded block

constexpr size_t FULL_QUEUE = 64; ///< sides; then they are worked before the command is over

/** The tracks that touch an edge. */
constexpr TrackBits _enterdir_to_trackbits[DIAGDIR_END] = {
	TRACK_BIT_3WAY_NE, TRACK_BIT_3WAY_SE, TRACK_BIT_3WAY_SW, TRACK_BIT_3WAY_NW};

bool TrainOnTileEnum(Vehicle *v) { return v->type == VEH_TRAIN && Train::From(v)->track_bits != TRACK_BIT_DEPOT; }

/** Whether rails lead over an edge of a tile; beyond the border of the map there are none. */
bool HasRailsAt(const TileSide &place)
{
	if (place.tile >= MapSize()) return false;
	const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(place.tile, TRANSPORT_RAIL, 0));
	return (tracks & _enterdir_to_trackbits[place.side]) != TRACK_BIT_NONE;
}

TileSide GetOtherSide(const TileSide &place)
{
	return {TileAddByDiagDir(place.tile, place.side), ReverseDiagDir(place.side)};
}

/**
 * What a command has found out of blocks that it changes piece by piece, and that may be as large as the map.
 *
 * A block is quiet when it holds no train, no exit signal leads out of it, and trains need no paths there. Then all
 * signals before it are green. They stay so when it is divided, and when it joins others that are quiet. So a change
 * needs no flood where all that meets is quiet.
 *
 * Floods mark the edges that they come over. The marks stay true because no train moves meanwhile, and because every
 * track that changes is queued. Only platforms, tunnels and bridges have one tile queued for all, and always need the
 * flood.
 */
class QuietBlocks {
public:
	bool IsOpen() const { return !this->edges.empty(); }

	/** Notes that the present flood comes over an edge. */
	void Pass(const TileSide &edge)
	{
		if (this->IsOpen() && edge.side != INVALID_DIAGDIR) this->passed.push_back(GetNumber(edge));
	}

	/** The flood is over. Marks are worth their memory only in commands that need many floods. */
	void Remember(Owner owner, bool is_quiet)
	{
		constexpr int MANY = 8;
		if (this->owner != owner) this->Forget();
		this->owner = owner;
		for (const size_t edge : this->passed) this->edges[edge] = is_quiet;
		this->passed.clear();
		if (++this->blocks == MANY) this->edges.resize(size_t{MapSize()} * 2);
	}

	/** Trains move, or others build. */
	void Forget()
	{
		if (this->blocks == 0) return;
		*this = {};
	}

	/** Whether the blocks on both sides of a queued edge are still quiet after the change that it was queued for. */
	bool Contain(const QueuedSide &changed)
	{
		const auto &[tile, side] = changed.place;
		if (!this->IsOpen() || changed.owner != this->owner) return false;
		if (IsRailDepotTile(tile) || IsTileType(tile, MP_TUNNELBRIDGE) || IsTileType(tile, MP_STATION)) return false;
		if (side == INVALID_DIAGDIR) return true; // the depot or head is gone
		if (!HasRailsAt(changed.place)) return this->IsQuiet(changed.place);

		if (!IsTileOwner(tile, this->owner) || !HasQuietSignals(tile)) return false;
		if (HasVehicleOnPos(tile, TrainOnTileEnum)) return false;
		for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) {
			if (HasRailsAt({tile, d}) && !this->IsQuiet({tile, d})) return false;
		}
		for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) {
			if (HasRailsAt({tile, d})) this->edges[GetNumber({tile, d})] = true; // for the next piece of a line
		}
		return true;
	}

private:
	/** Each edge belongs to two tiles. */
	static size_t GetNumber(const TileSide &edge)
	{
		const bool is_northern = edge.side == DIAGDIR_NE || edge.side == DIAGDIR_NW;
		const TileIndex tile = is_northern ? edge.tile : GetOtherSide(edge).tile;
		return size_t{tile} * 2 + DiagDirToAxis(edge.side);
	}

	/** Whether nothing but quiet tracks lies beyond an edge. */
	bool IsQuiet(const TileSide &edge) const { return this->edges[GetNumber(edge)] || !HasRailsAt(GetOtherSide(edge)); }

	static bool HasQuietSignals(TileIndex tile)
	{
		if (!IsPlainRailTile(tile) || !HasSignals(tile)) return true;
		for (uint8_t bit : SetBits(GetTrackBits(tile))) {
			const Track track = static_cast<Track>(bit);
			const SignalType type = GetSignalType(tile, track);
			if (HasSignalOnTrack(tile, track) && type != SIGTYPE_NORMAL && type != SIGTYPE_ENTRY) return false;
		}
		return (GetPresentSignals(tile) & ~GetSignalStates(tile)) == 0;
	}

	std::vector<bool> edges;    ///< true for those of quiet blocks; empty at first
	std::vector<size_t> passed; ///< by the present flood
	Owner owner = INVALID_OWNER;
	int blocks = 0; ///< looked at so far
};

QuietBlocks _quiet_blocks;

/** Lets the flood begin on both sides of a queued edge; false when no rails are left there. */
bool BeginFlood(const TileSide &place)
{
	if (IsRailDepotTile(place.tile)) {
		_tbdset.Add({place.tile, INVALID_DIAGDIR});
		return true;
	}
	if (IsTileType(place.tile, MP_TUNNELBRIDGE)) {
		_tbdset.Add({place.tile, INVALID_DIAGDIR});
		_tbdset.Add({GetOtherTunnelBridgeEnd(place.tile), INVALID_DIAGDIR});
		return true;
	}
	if (place.side == INVALID_DIAGDIR) return false; // the depot or head is gone

	const TileSide beyond = GetOtherSide(place);
	if (HasRailsAt(place)) {
		_tbdset.Add(place);
	} else if (!HasRailsAt(beyond)) {
		return false;
	}
	_tbdset.Add(beyond);
	_quiet_blocks.Pass(place);
	return true;
}

/** One block: flooding finds what it holds, and then its signals can be set. */
class Block {
public:
	explicit Block(const QueuedSide &begin) : begin(begin.place), owner(begin.owner) {}

	void Flood()
	{
		while (!_tbdset.IsEmpty()) this->Enter(_tbdset.Pop());
	}

	SignalSegmentState GetState() const
	{
		if (this->has_path_signal) return SIGSEG_PBS;
		return this->has_train || (this->exits > 0 && this->green_exits == 0) ? SIGSEG_FULL : SIGSEG_FREE;
	}

	bool IsQuiet() const { return !this->has_train && !this->has_path_signal && this->exits == 0; }

	void SetSignals() const
	{
		while (!_tbuset.IsEmpty()) this->SetSignal(_tbuset.Pop());
	}

private:
	void Enter(const TileSide &place)
	{
		const TileIndex tile = place.tile;
		if (tile >= MapSize() || !IsTileOwner(tile, this->owner)) return;
		switch (GetTileType(tile)) {
			case MP_RAILWAY: IsRailDepot(tile) ? this->EnterDepot(place) : this->EnterTracks(place); break;
			case MP_ROAD:
				if (IsLevelCrossing(tile)) this->PassStraight(place, GetCrossingRailAxis(tile));
				break;
			case MP_STATION:
				if (!HasStationRail(tile) || IsStationTileBlocked(tile)) break;
				this->PassStraight(place, GetRailStationAxis(tile));
				break;
			case MP_TUNNELBRIDGE:
				if (GetTunnelBridgeTransportType(tile) == TRANSPORT_RAIL) this->EnterHead(place);
				break;
			default: break;
		}
	}

	/** Floods on into another tile. That edge needs no other visit, neither from there nor from the queue. */
	void GoOn(const TileSide &from, const TileSide &to)
	{
		if (!_globset.IsEmpty()) {
			_globset.Remove({to, this->owner});
			_globset.Remove({from, this->owner});
		}
		if (!_tbdset.Remove(from)) _tbdset.Add(to);
		_quiet_blocks.Pass(from);
	}

	void LeaveThrough(const TileSide &edge) { this->GoOn(edge, GetOtherSide(edge)); }

	/** Where a tile is left again that has nothing but one track, or a platform; INVALID_DIAGDIR for other tiles. */
	DiagDirection GetOnlyExit(const TileSide &place) const
	{
		const TileIndex tile = place.tile;
		if (tile >= MapSize() || !IsTileOwner(tile, this->owner)) return INVALID_DIAGDIR;
		const DiagDirection ahead = ReverseDiagDir(place.side);
		if (HasStationTileRail(tile)) {
			const bool is_open = GetRailStationAxis(tile) == DiagDirToAxis(ahead) && !IsStationTileBlocked(tile);
			return is_open ? ahead : INVALID_DIAGDIR;
		}
		if (!IsPlainRailTile(tile) || HasSignals(tile)) return INVALID_DIAGDIR;
		const TrackBits track = GetTrackBits(tile);
		if (track == DiagDirToDiagTrackBits(ahead)) return ahead;
		if (KillFirstBit(track) != TRACK_BIT_NONE || (track & _enterdir_to_trackbits[place.side]) == TRACK_BIT_NONE) {
			return INVALID_DIAGDIR;
		}
		return TrackdirToExitdir(TrackEnterdirToTrackdir(FindFirstTrack(track), ahead));
	}

	/**
	 * Goes along a line as far as one tile only leads to the next. No flood meets itself between two such tiles, but
	 * where it began; and as long as no side is queued, none is to be taken from the queue on the way.
	 */
	void FollowLine(TileSide edge)
	{
		const bool is_queue_empty = _globset.IsEmpty();
		const bool is_remembered = _quiet_blocks.IsOpen();
		while (is_queue_empty && edge.tile != this->begin.tile) {
			const TileSide next = GetOtherSide(edge);
			const DiagDirection exit = this->GetOnlyExit(next);
			if (exit == INVALID_DIAGDIR) break;
			if (is_remembered) _quiet_blocks.Pass(edge);
			this->LookForTrains(next.tile);
			edge = {next.tile, exit};
		}
		this->LeaveThrough(edge);
	}

	void LookForTrains(TileIndex tile)
	{
		if (!this->has_train) this->has_train = HasVehicleOnPos(tile, TrainOnTileEnum);
	}

	void EnterDepot(const TileSide &place)
	{
		const DiagDirection exit = GetRailDepotDirection(place.tile);
		if (place.side != INVALID_DIAGDIR && place.side != exit) return;
		this->LookForTrains(place.tile);
		if (place.side == INVALID_DIAGDIR) this->LeaveThrough({place.tile, exit});
	}

	void EnterTracks(const TileSide &place)
	{
		const TileIndex tile = place.tile;
		const TrackBits entered = GetTrackBits(tile) & _enterdir_to_trackbits[place.side];
		if (entered == TRACK_BIT_NONE) return;

		TrackBits joined = GetTrackBits(tile);
		if (joined == TRACK_BIT_HORZ || joined == TRACK_BIT_VERT) {
			joined = entered; // the parallel track belongs to another block
			if (!this->has_train) this->has_train = EnsureNoTrainOnTrackBits(tile, joined).Failed();
		} else {
			this->LookForTrains(tile);
		}

		const Track track = FindFirstTrack(entered);
		const Trackdir out = TrackEnterdirToTrackdir(track, ReverseDiagDir(place.side));
		if (HasSignalOnTrack(tile, track)) return this->MeetSignals(tile, out);
		if (joined == TrackToTrackBits(track)) return this->FollowLine({tile, TrackdirToExitdir(out)});
		for (DiagDirection side = DIAGDIR_NE; side < DIAGDIR_END; ++side) {
			const bool leads_there = (joined & _enterdir_to_trackbits[side]) != TRACK_BIT_NONE;
			if (leads_there && side != place.side) this->LeaveThrough({tile, side});
		}
	}

	/** The block ends at the signals of a track, which trains leave along `out`. */
	void MeetSignals(TileIndex tile, Trackdir out)
	{
		const SignalType type = GetSignalType(tile, TrackdirToTrack(out));
		const bool guards_block = HasSignalOnTrackdir(tile, ReverseTrackdir(out));
		const bool guards_exit = HasSignalOnTrackdir(tile, out);
		if (IsPbsSignal(type)) {
			if (guards_block || type == SIGTYPE_PBS) this->has_path_signal = true;
			return;
		}
		if (guards_block) _tbuset.Add({tile, ReverseTrackdir(out)});
		if (guards_exit && (type == SIGTYPE_EXIT || type == SIGTYPE_COMBO)) {
			this->exits++;
			if (GetSignalStateByTrackdir(tile, out) == SIGNAL_STATE_GREEN) this->green_exits++;
		}
	}

	/** Crossings and platforms. */
	void PassStraight(const TileSide &place, Axis axis)
	{
		if (DiagDirToAxis(place.side) != axis) return;
		this->LookForTrains(place.tile);
		this->FollowLine({place.tile, ReverseDiagDir(place.side)});
	}

	void EnterHead(const TileSide &place)
	{
		const DiagDirection open_side = ReverseDiagDir(GetTunnelBridgeDirection(place.tile));
		if (place.side != INVALID_DIAGDIR && place.side != open_side) return;
		this->LookForTrains(place.tile);
		if (place.side == INVALID_DIAGDIR) {
			this->LeaveThrough({place.tile, open_side});
		} else {
			this->GoOn({place.tile, INVALID_DIAGDIR}, {GetOtherTunnelBridgeEnd(place.tile), INVALID_DIAGDIR});
		}
	}

	SignalState GetWantedState(const Signal &signal) const
	{
		if (this->has_train) return SIGNAL_STATE_RED;
		const SignalType type = GetSignalType(signal.tile, TrackdirToTrack(signal.trackdir));
		if (type != SIGTYPE_ENTRY && type != SIGTYPE_COMBO) return SIGNAL_STATE_GREEN;

		int other_exits = this->exits;
		int other_green_exits = this->green_exits;
		const Trackdir back = ReverseTrackdir(signal.trackdir);
		if (type == SIGTYPE_COMBO && HasSignalOnTrackdir(signal.tile, back)) { // its own back is no way out
			other_exits--;
			if (GetSignalStateByTrackdir(signal.tile, back) == SIGNAL_STATE_GREEN) other_green_exits--;
		}
		return other_exits == 0 || other_green_exits > 0 ? SIGNAL_STATE_GREEN : SIGNAL_STATE_RED;
	}

	void SetSignal(const Signal &signal) const
	{
		const SignalState wanted = this->GetWantedState(signal);
		if (wanted == GetSignalStateByTrackdir(signal.tile, signal.trackdir)) return;

		const SignalType type = GetSignalType(signal.tile, TrackdirToTrack(signal.trackdir));
		if (type == SIGTYPE_EXIT || type == SIGTYPE_COMBO) { // entries of the block before it look at this one
			_globset.Add({{signal.tile, TrackdirToExitdir(ReverseTrackdir(signal.trackdir))}, this->owner});
		}
		SetSignalStateByTrackdir(signal.tile, signal.trackdir, wanted);
		MarkTileDirtyByTile(signal.tile);
	}

	TileSide begin; ///< of the flood
	Owner owner;
	bool has_train = false;
	bool has_path_signal = false;
	int exits = 0; ///< exit signals that trains meet on their way out
	int green_exits = 0;
};

/** Works the whole queue; returns the state of the first block. Commands remember them. */
SignalSegmentState UpdateQueuedBlocks(bool by_command = false)
{
	std::optional<SignalSegmentState> first;
	while (!_globset.IsEmpty()) {
		const QueuedSide side = _globset.Pop();
		if (!BeginFlood(side.place)) continue;
		Block block(side);
		block.Flood();
		if (!first) first = block.GetState();
		block.SetSignals();
		if (by_command) _quiet_blocks.Remember(side.owner, block.IsQuiet());
	}
	return first.value_or(SIGSEG_FREE);
}

/** The same during a command, where most of the blocks may be known. */
SignalSegmentState UpdateChangedBlocks()
{
	const bool are_quiet =
		std::ranges::all_of(_globset, [](const QueuedSide &side) { return _quiet_blocks.Contain(side); });
	if (!are_quiet) return UpdateQueuedBlocks(true);
	_globset.Clear();
	return SIGSEG_FREE;
}

/** Queues both ends of a track; the second one will be worked first. */
void QueueTrack(TileIndex tile, Track track, Owner owner)
{
	const Trackdir trackdir = TrackToTrackdir(track);
	_globset.Add({{tile, TrackdirToExitdir(trackdir)}, owner});
	_globset.Add({{tile, TrackdirToExitdir(ReverseTrackdir(trackdir))}, owner});
}

} // namespace

void AddTrackToSignalBuffer(TileIndex tile, Track track, Owner owner)
{
	QueueTrack(tile, track, owner);
	if (_globset.Size() >= FULL_QUEUE) UpdateChangedBlocks();
}

void AddSideToSignalBuffer(TileIndex tile, DiagDirection side, Owner owner)
{
	_globset.Add({{tile, side}, owner});
	if (_globset.Size() >= FULL_QUEUE) UpdateChangedBlocks();
}

void UpdateSignalsInBuffer()
{
	UpdateChangedBlocks();
	_quiet_blocks.Forget();
}

bool IsBlockWithPaths(TileIndex tile, DiagDirection side, Owner owner)
{
	_globset.Add({{tile, side}, owner});
	return UpdateChangedBlocks() == SIGSEG_PBS;
}

SignalSegmentState UpdateSignalsOnSegment(TileIndex tile, DiagDirection side, Owner owner)
{
	_quiet_blocks.Forget();
	_globset.Add({{tile, side}, owner});
	return UpdateQueuedBlocks();
}

SignalSegmentState SetSignalsOnBothDir(TileIndex tile, Track track, Owner owner)
{
	_quiet_blocks.Forget();
	QueueTrack(tile, track, owner);
	return UpdateQueuedBlocks();
}
