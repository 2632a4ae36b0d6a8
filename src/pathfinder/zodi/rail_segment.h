/**
 * Stretches of track that leave a train no choice, and what is remembered of them.
 *
 * Invariant: a cached stretch costs the same for whoever comes to it. So only those are cached that begin behind all
 * signals and reservations that a train looks at, and none is older than the last change of the tracks.
 */
#pragma once

#include "base/enum_type.h"
#include "pathfinder/pathfinder.h"
#include "pathfinder/zodi/node_list.h"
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

struct CZodiRailSegmentKey {
	uint32_t value = 0;

	CZodiRailSegmentKey() = default;
	explicit CZodiRailSegmentKey(const CZodiNodeKeyTrackDir &node) : value(node.CalcHash()) {}
	uint32_t CalcHash() const { return this->value; }
	bool operator==(const CZodiRailSegmentKey &) const = default;
};

struct CZodiRailSegment {
	CZodiRailSegmentKey key; ///< where it begins
	TrackPlace last;
	int cost = -1; ///< below 0 until it is known
	TrackPlace last_signal;
	SegmentEndReason end_reasons = SER_NONE;
	CZodiRailSegment *hash_next = nullptr;
};

class CSegmentCostCache {
public:
	/** Forgets everything when tracks have changed. */
	void Update()
	{
		if (this->version == GetTrackLayoutVersion()) return;
		this->version = GetTrackLayoutVersion();
		this->table.Clear(this->segments);
		this->segments.Clear();
	}

	/** A segment that is not known yet begins empty. */
	CZodiRailSegment &Get(CZodiRailSegmentKey key, bool *found)
	{
		CZodiRailSegment *segment = this->table.Find(key);
		*found = segment != nullptr;
		if (!*found) {
			segment = &this->segments.Append();
			*segment = {.key = key};
			this->table.Insert(*segment);
		}
		return *segment;
	}

private:
	SmallArray<CZodiRailSegment> segments;
	CHashTableT<CZodiRailSegment, 14> table;
	uint32_t version = 0;
};
