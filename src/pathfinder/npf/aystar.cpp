/** The rounds of a search. */
#include "pathfinder/npf/aystar.h"

// Runs the search in rounds: each takes the cheapest open node out of the queue, closes it and
// prices the places behind it. `nodes` owns the memory, `table` finds a node by its place, and
// `queue` orders the open ones. Starts go in before Main, which empties all three once the search
// is over but keeps them while it is busy.
uint32_t _aystar_stats_open_size = 0;
uint32_t _aystar_stats_closed_size = 0;

void AyStar::AddStartNode(const AyStarNode &node, int g)
{
	if (this->table.Find(node.key) != nullptr) return;
	PathNode &start = this->Open(node.key);
	static_cast<AyStarNode &>(start) = node;
	start.g = g;
	this->queue.Push(start, g); // a cheaper way may lead over a dear start
}

AyStarResult AyStar::Main(AyStarUser &user)
{
	AyStarResult result = AYSTAR_RESULT_BUSY;
	for (unsigned rounds = 1; result == AYSTAR_RESULT_BUSY; rounds++) {
		result = this->Loop(user);
		if (result == AYSTAR_RESULT_BUSY && rounds == this->loops_per_tick) return result;
	}
	_aystar_stats_open_size = this->queue.Size();
	_aystar_stats_closed_size = this->closed_count;
	this->Clear();
	return result == AYSTAR_RESULT_FOUND ? result : AYSTAR_RESULT_NO_PATH;
}

void AyStar::Clear()
{
	// Goes through the nodes to find the buckets in use, so it must come before they are dropped.
	this->table.Clear(this->nodes);
	this->nodes.Clear();
	this->queue.Clear();
	this->closed_count = 0;
}

AyStarResult AyStar::Loop(AyStarUser &user)
{
	PathNode *const node = this->queue.Pop();
	if (node == nullptr) return AYSTAR_RESULT_OPEN_EMPTY;
	// Tested when a node leaves the queue, not when it is first reached, since a cheaper way there
	// may turn up until then.
	if (user.EndNodeCheck(*node)) {
		user.FoundEndNode(*node);
		return AYSTAR_RESULT_FOUND;
	}
	node->is_closed = true;
	this->closed_count++;

	this->neighbours.clear();
	user.GetNeighbours(*node, &this->neighbours);
	for (const AyStarNode &neighbour : this->neighbours) this->CheckTile(user, neighbour, *node);

	const bool is_at_limit = this->max_search_nodes != 0 && this->closed_count >= this->max_search_nodes;
	return is_at_limit ? AYSTAR_RESULT_LIMIT : AYSTAR_RESULT_BUSY;
}

/** Opens a place, or leads the way there over another parent when that costs no more. */
void AyStar::CheckTile(AyStarUser &user, AyStarNode node, const PathNode &parent)
{
	PathNode *known = this->table.Find(node.key);
	if (known != nullptr && known->is_closed) return;
	const int64_t step = user.CalculateG(&node, parent);
	const int64_t g = parent.g + step;
	if (step < 0 || g > this->max_path_cost) return;
	const int h = user.CalculateH(node);
	// An equal cost passes: with 300 known, a new way for 300 takes over, and one for 301 is
	// dropped.
	if (known != nullptr && known->g < g) return;

	PathNode &open = known != nullptr ? *known : this->Open(node.key);
	static_cast<AyStarNode &>(open) = node;
	open.parent = &parent;
	open.g = static_cast<int>(g);
	// The heap cannot change a priority in place; a new node has slot 0 and is left alone here.
	this->queue.Delete(open);
	this->queue.Push(open, open.g + h);
}

PathNode &AyStar::Open(const TrackPlace &key)
{
	PathNode &node = this->nodes.Append();
	// Append hands out memory with chance contents, and Delete relies on slot 0.
	node = PathNode{};
	node.key = key;
	this->table.Insert(node);
	return node;
}
