/*
 * Tests the queue and the search of the general pathfinder apart from any map. The queue is filled
 * with random priorities and emptied again. The search runs over an endless row of tiles whose
 * costs can be reckoned by hand, and must stop at its limits.
 */
#include "pathfinder/npf/aystar.h"

#include <gtest/gtest.h>

#include "base/random_func.h"

namespace {

struct TestItem {
	int priority = 0;
	size_t queue_slot = 0;
};

TEST(QueueOfASearch, GivesTheCheapestFirst)
{
	BinaryHeapT<TestItem> queue;
	// Deleting an item that was popped before must leave the other in place.
	TestItem equal[2];
	for (TestItem &item : equal) queue.Push(item, 5);
	EXPECT_EQ(queue.Pop(), &equal[1]) << "of equal ones, the newer is first";
	queue.Delete(equal[1]);
	EXPECT_EQ(queue.Size(), 1u) << "it was gone before";
	queue.Clear();

	Randomizer dice;
	dice.SetSeed(1);
	std::vector<TestItem> items(3000);
	// Each item keeps a copy of its priority, by which the order of popping is checked. The queue
	// hands out pointers to the items, so the vector must not grow meanwhile.
	for (TestItem &item : items) queue.Push(item, item.priority = dice.Next(300));
	// Every third of 3000 goes, from the middle of the queue too, and 2000 stay.
	for (size_t i = 0; i < items.size(); i += 3) queue.Delete(items[i]);
	EXPECT_EQ(queue.Size(), 2000u);
	int last = 0;
	while (const TestItem *item = queue.Pop()) {
		EXPECT_GE(item->priority, last);
		last = item->priority;
	}
}

/** Tiles 0, 1, 2 ... in a row; two tracks lead to each, and all cost the same. */
class RowOfTiles : public AyStarUser {
public:
	explicit RowOfTiles(TileIndex end) : end(end) {}

	int64_t CalculateG(AyStarNode *, const PathNode &) override { return 10; }
	int CalculateH(const AyStarNode &) override { return 0; }
	void GetNeighbours(const PathNode &node, std::vector<AyStarNode> *neighbours) override
	{
		for (Trackdir td : {TRACKDIR_X_NE, TRACKDIR_Y_SE})
			neighbours->push_back({{node.key.tile + 1, td}, node.key.td});
	}
	bool EndNodeCheck(const PathNode &node) override { return node.key.tile == this->end; }
	void FoundEndNode(const PathNode &node) override { this->cost = node.g; }

	TileIndex end;
	// Stays -1 when no end is found.
	int cost = -1;
};

TEST(SearchForAWay, EndsWhenItIsToldTo)
{
	AyStar search;
	const auto find = [&search](TileIndex end) {
		search.AddStartNode({{0, TRACKDIR_X_NE}}, 3);
		RowOfTiles row(end);
		return std::pair(search.Main(row), row.cost);
	};
	// The start costs 3 and five steps cost 10 each, which makes 53. A limit of 52 below is thus
	// just too low.
	EXPECT_EQ(find(5), std::pair(AYSTAR_RESULT_FOUND, 53));
	EXPECT_EQ(find(0), std::pair(AYSTAR_RESULT_FOUND, 3));
	EXPECT_EQ(_aystar_stats_closed_size, 0u);
	EXPECT_EQ(_aystar_stats_open_size, 0u) << "the end is no longer open";

	search.max_path_cost = 52;
	EXPECT_EQ(find(5), std::pair(AYSTAR_RESULT_NO_PATH, -1));
	// Far above the 53 needed, so that only the number of nodes can stop the search.
	search.max_path_cost = 1000;
	search.max_search_nodes = 4;
	EXPECT_EQ(find(5), std::pair(AYSTAR_RESULT_NO_PATH, -1));
	EXPECT_EQ(_aystar_stats_closed_size, 4u);

	search.max_search_nodes = 0;
	search.loops_per_tick = 1;
	search.AddStartNode({{0, TRACKDIR_X_NE}}, 0);
	RowOfTiles row(1);
	// One loop per call is too few to get to tile 1. The second call goes on from there without a
	// new start node.
	EXPECT_EQ(search.Main(row), AYSTAR_RESULT_BUSY);
	EXPECT_EQ(search.Main(row), AYSTAR_RESULT_FOUND);
}

/** A train whose way ahead comes back to its rear need not turn round. */
TEST(SearchForAWay, LeadsOverADearerStart)
{
	AyStar search;
	search.AddStartNode({{0, TRACKDIR_X_NE}}, 0);
	search.AddStartNode({{2, TRACKDIR_X_NE}}, 1000);
	search.AddStartNode({{2, TRACKDIR_Y_SE}}, 1000);
	RowOfTiles row(4);
	EXPECT_EQ(search.Main(row), AYSTAR_RESULT_FOUND);
	// Four steps from tile 0. The way passes tile 2 at a cost of 20, which must replace the 1000
	// it has as a start; from there it would be 1020.
	EXPECT_EQ(row.cost, 40);
}

} // namespace
