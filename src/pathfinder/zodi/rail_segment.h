/**
 * Stretches of track that leave a train no choice, and what is remembered of them.
 *
 * Invariant: what is remembered is the same for whoever comes to a stretch, and never older than the last change of the
 * tracks. So it knows where signals stand, but not what they show; and that nothing is reserved, for one search only.
 */
#pragma once

#include <array>
#include <climits>

#include "base/enum_type.h"
#include "base/math_func.h"
#include "grid/map.h"
#include "pathfinder/pathfinder.h"
#include "pathfinder/zodi/search.h"
#include "rail/rail_map.h"
#include "rail/signal_type.h"

/** Why a stretch ends. */
enum SegmentEndReason : uint16_t {
	SER_NONE = 0x000,
	SER_DEAD_END = 0x001,
	SER_RAIL_TYPE = 0x002, ///< changes
	SER_INFINITE_LOOP = 0x004,
	SER_SEGMENT_TOO_LONG = 0x008, ///< a long line is cut in parts
	SER_CHOICE_FOLLOWS = 0x010,
	SER_DEPOT = 0x020,
	SER_WAYPOINT = 0x040,
	SER_STATION = 0x080,
	SER_SAFE_TILE = 0x100,
	SER_PATH_TOO_LONG = 0x200, ///< beyond the limit of the search

	SER_POSSIBLE_TARGET = SER_DEPOT | SER_WAYPOINT | SER_STATION | SER_SAFE_TILE,
	SER_ABORT = SER_DEAD_END | SER_INFINITE_LOOP | SER_PATH_TOO_LONG, ///< no use in going on
};
DECLARE_ENUM_AS_BIT_SET(SegmentEndReason)

struct CZodiRailNode;
struct CZodiRailSegment;

/** What matters farther on of the way from the start to the end of a node. */
struct ZodiRailPast {
	uint16_t signals_passed = 0;
	SignalType last_type = SIGTYPE_PBS; ///< so that reserved track counts before the first signal
	bool choice_seen = false;           ///< there were other ways

	bool operator==(const ZodiRailPast &) const = default;
};

/** A way on from the end of a stretch. */
struct ZodiRailWay {
	CZodiRailSegment *next = nullptr; ///< where it leads
	int cost = 0;                     ///< of the curve and the switches on the way there
	int whole_cost = 0; ///< to the end of the next one, for trains far away; below 0 when more is to be asked there
};

/** The end of a stretch, and what a search knows of it. Stretches that differ only in their first tile share it. */
struct ZodiRailEnd {
	ZodiPoint point;
	bool knows_ways = false; ///< they are found when a train first goes on
	bool may_arrive = false; ///< one of them leads to a station, waypoint or depot
	uint8_t ways_count = 0;
	RailType ways_type = RAILTYPE_RAIL; ///< rails that they all begin with
	std::array<ZodiRailWay, 3> ways;

	uint32_t free_in = 0;        ///< the last search that found nothing reserved behind the first tile
	uint32_t search = 0;         ///< the last one that came here
	int rest = 0;                ///< the least that it has still to go
	int followed_cost = INT_MAX; ///< of the cheapest node from which it went on here
	ZodiRailPast followed_past;  ///< of the same node
};

/** Where a stretch begins. Those that leave a tile by the same edge have the same hash. */
struct ZodiRailStart : TrackPlace {
	DiagDirection GetExit() const { return TrackdirToExitdir(this->td); }
	bool IsSameExit(const ZodiRailStart &other) const
	{
		return this->tile == other.tile && this->GetExit() == other.GetExit();
	}
	uint32_t CalcHash() const { return this->tile << 4 | this->GetExit(); }
};

/** What stretches have in common that differ only in their first tile. */
struct ZodiRailCourse {
	TrackPlace last;
	Trackdir second = INVALID_TRACKDIR; ///< on the tile behind the first one
	int cost_behind = 0;                ///< of all but the first tile and the curve behind it
	ZodiRailEnd *end = nullptr;
	SegmentEndReason end_reasons = SER_NONE;
	bool leads_on = false;      ///< nothing but other ways is at its end
	bool is_straight = false;   ///< plain track in one line, but for a curve at its beginning
	uint16_t tiles = 0;         ///< a tunnel, a bridge or a platform counts as one
	uint16_t tiles_skipped = 0; ///< on the way to its first tile, which belong to it, too
	uint16_t signals = 0;       ///< tiles with signals, whichever way they face
	TrackPlace signal;          ///< the last of them
	TrackPlace last_signal;     ///< that faces the train
};

struct CZodiRailSegment : ZodiRailCourse {
	ZodiRailStart key;
	int cost = -1;                 ///< when all signals are far and nothing is reserved; below 0 until it is known
	int speed_limit = INT_MAX;     ///< the lowest on the way
	CZodiRailNode *node = nullptr; ///< that begins here in the present search
	CZodiRailSegment *hash_next = nullptr;

	/** Whether nothing is reserved on a straight stretch. During a search, that stays as it is. */
	bool IsFree(uint32_t search) const
	{
		if (GetRailReservationTrackBits(this->key.tile) != TRACK_BIT_NONE) return false;
		return this->end->free_in == search || this->LooksFree(search);
	}

	/** An older one that leaves the same tile by the same edge, and goes on from there; null when none is known. */
	const CZodiRailSegment *FindBrother() const
	{
		const CZodiRailSegment *other = this->hash_next;
		while (other != nullptr && !(other->key.IsSameExit(this->key) && other->GoesOn())) other = other->hash_next;
		return other;
	}

private:
	/** The same for all tiles but the first. */
	bool LooksFree(uint32_t search) const;
	bool GoesOn() const
	{
		/* Who comes into a circle from elsewhere doesn't end where one does who began in it. */
		return this->cost >= 0 && this->last.tile != this->key.tile &&
			   (this->end_reasons & SER_INFINITE_LOOP) == SER_NONE;
	}
};

class CSegmentCostCache {
public:
	/** Forgets everything when tracks have changed, or when there is too much of it. Numbers the searches. */
	uint32_t BeginSearch()
	{
		const size_t most = Clamp<size_t>(MapSize() / 8, 1 << 12, 1 << 16);
		if (this->version != GetTrackLayoutVersion() || this->segments.Length() > most) this->Forget();
		return ++this->searches;
	}
	uint32_t GetSearch() const { return this->searches; }

	/** A segment that is not known yet begins empty. */
	CZodiRailSegment &Get(const TrackPlace &place)
	{
		const ZodiRailStart key{place};
		CZodiRailSegment *segment = this->table.Find(key);
		if (segment == nullptr) {
			segment = &this->segments.Append();
			*segment = {.key = key};
			this->table.Insert(*segment);
		}
		return *segment;
	}
	ZodiRailEnd &AddEnd(const TrackPlace &last)
	{
		ZodiRailEnd &end = this->ends.Append();
		end = {};
		end.point = ZodiPoint::AtEnd(last.tile, last.td);
		return end;
	}

private:
	void Forget()
	{
		this->version = GetTrackLayoutVersion();
		this->table.Clear(this->segments);
		this->segments.Clear();
		this->ends.Clear();
	}

	SmallArray<CZodiRailSegment> segments;
	SmallArray<ZodiRailEnd> ends;
	CHashTableT<CZodiRailSegment, 14> table;
	uint32_t version = 0;
	uint32_t searches = 0;
};

/** What all searches remember. */
inline CSegmentCostCache &stGetGlobalCache()
{
	static CSegmentCostCache C;
	return C;
}
