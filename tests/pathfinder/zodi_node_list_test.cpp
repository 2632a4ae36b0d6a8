/*
 * Drives the node list and its binary heap directly, without a search. Open() creates, fills and
 * inserts a node. The first test closes some nodes and drains the rest by cost, while the second
 * puts one node too many into the heap.
 */
#include "pathfinder/zodi/node_list.h"

#include <gtest/gtest.h>

#include "base/random_func.h"

namespace {

struct TestNode {
	CZodiNodeKeyTrackDir key;
	TestNode *hash_next = nullptr;
	int estimate = 0;
	uint32_t heap_slot = 0;
	bool is_closed = false;
};
using TestNodeList = CNodeList_HashTableT<CHashTableT<TestNode, 8>>;

TestNode &Open(TestNodeList &list, TileIndex tile, int estimate)
{
	TestNode &node = list.CreateNewNode();
	node = {.key = CZodiNodeKeyTrackDir(tile, TRACKDIR_X_NE), .estimate = estimate};
	list.InsertOpenNode(node);
	return node;
}

TEST(NodesOfASearch, ComeOutCheapestFirst)
{
	TestNodeList &list = TestNodeList::GetEmpty();
	const TestNode &first = Open(list, 1, 5);
	Open(list, 2, 5);
	EXPECT_EQ(list.GetBestOpenNode(), &first) << "of equal ones, the newer has to wait";

	Randomizer dice;
	dice.SetSeed(1);
	for (TileIndex tile = 3; tile <= 1000; tile++) Open(list, tile, dice.Next(300));
	// Closes 334 nodes (1, 4, and so on to 1000) wherever they stand in the heap, so 666 are left
	// to come out in order.
	for (TileIndex tile = 1; tile <= 1000; tile += 3)
		list.CloseNode(*list.Find(CZodiNodeKeyTrackDir(tile, TRACKDIR_X_NE)));
	int last = 0;
	int count = 0;
	for (TestNode *node; (node = list.GetBestOpenNode()) != nullptr; count++) {
		EXPECT_GE(node->estimate, last);
		last = node->estimate;
		list.CloseNode(*node);
	}
	EXPECT_EQ(count, 666);
	EXPECT_EQ(list.OpenCount(), 0);
	EXPECT_EQ(list.ClosedCount(), 1000);

	// GetEmpty() hands out the same list again, so the old reference shows it cleared.
	EXPECT_EQ(TestNodeList::GetEmpty().ClosedCount(), 0);
	EXPECT_EQ(list.Find(CZodiNodeKeyTrackDir(2, TRACKDIR_X_NE)), nullptr);
}

TEST(NodesOfASearch, AreOnlyKnownByPlaceWhenThereAreTooMany)
{
	constexpr int CAPACITY = 204'800;
	CBinaryHeapT<TestNode> heap;
	std::vector<TestNode> nodes(CAPACITY + 1);
	for (int i = 0; i <= CAPACITY; i++) {
		// Each node is cheaper than those before it, so the last, at 0, would come first had it
		// been let in.
		nodes[i].estimate = CAPACITY - i;
		heap.Insert(nodes[i]);
	}
	EXPECT_EQ(heap.First(), &nodes[CAPACITY - 1]) << "there was no room for the last one";
	// Removing a node that was never let in must not disturb the others.
	heap.Remove(nodes[CAPACITY]);
	EXPECT_EQ(heap.First(), &nodes[CAPACITY - 1]);
	heap.Remove(nodes[CAPACITY - 1]);
	EXPECT_EQ(heap.First(), &nodes[CAPACITY - 2]);
}

} // namespace
