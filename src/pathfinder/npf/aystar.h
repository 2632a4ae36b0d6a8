/**
 * A search for the cheapest way (A*): it always goes on from the place where the whole way seems cheapest.
 *
 * It knows nothing of vehicles: an AyStarUser tells where ways lead on, what they cost and where they shall end.
 * Invariant: each place has one node, which is open until the search goes on from there, and closed from then on; the
 * way to a closed node never changes.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "pathfinder/node_table.h"
#include "pathfinder/npf/queue.h"

enum AyStarResult : uint8_t {
	AYSTAR_RESULT_FOUND,
	AYSTAR_RESULT_OPEN_EMPTY, ///< of one round: there is nowhere left to go
	AYSTAR_RESULT_BUSY,
	AYSTAR_RESULT_NO_PATH,
	AYSTAR_RESULT_LIMIT, ///< of one round: too many places were searched
};

/** A place that a way leads to. The search hands on what follows the key, and does not look at it. */
struct AyStarNode {
	TrackPlace key;
	Trackdir first_td = INVALID_TRACKDIR; ///< with which the way begins
	uint16_t flags = 0;
};

/** The cheapest way to a place so far. */
struct PathNode : AyStarNode {
	const PathNode *parent = nullptr; ///< none for a start
	int g = 0;                        ///< cost from the start
	bool is_closed = false;
	size_t queue_slot = 0;
	PathNode *hash_next = nullptr;
};

class AyStarUser {
public:
	virtual ~AyStarUser() = default;

	/** The cost of a step. It may also note something in the node; a negative one makes the place unreachable. */
	virtual int64_t CalculateG(AyStarNode *node, const PathNode &parent) = 0;
	/** At least what the rest of the way costs. */
	virtual int CalculateH(const AyStarNode &node) = 0;
	/** Adds the places behind a node. */
	virtual void GetNeighbours(const PathNode &node, std::vector<AyStarNode> *neighbours) = 0;
	virtual bool EndNodeCheck(const PathNode &node) = 0;
	/** The way ends here; afterwards its nodes are gone. */
	virtual void FoundEndNode(const PathNode &node) = 0;
};

/** Sizes of both lists when the last search was done. */
extern uint32_t _aystar_stats_open_size;
extern uint32_t _aystar_stats_closed_size;

/** Keeps its memory for the next search. */
class AyStar {
public:
	unsigned loops_per_tick = 0;    ///< rounds in one call; 0 for the whole search
	unsigned max_search_nodes = 0;  ///< closed nodes that end the search; 0 for any number
	int max_path_cost = 0x40000000; ///< dearer ways lead nowhere; the rest of an int is for the estimate

	/** Of two starts at one place the first one counts. */
	void AddStartNode(const AyStarNode &node, int g);
	/** Found, not found, or busy; then it must be called again. */
	AyStarResult Main(AyStarUser &user);
	/** Gives the search up. */
	void Clear();

private:
	AyStarResult Loop(AyStarUser &user);
	void CheckTile(AyStarUser &user, AyStarNode node, const PathNode &parent);
	PathNode &Open(const TrackPlace &key);

	SmallArray<PathNode> nodes;
	CHashTableT<PathNode, 12> table; ///< of all nodes
	BinaryHeapT<PathNode> queue;     ///< of the open nodes, by the estimated cost of the whole way
	std::vector<AyStarNode> neighbours;
	unsigned closed_count = 0;
};
