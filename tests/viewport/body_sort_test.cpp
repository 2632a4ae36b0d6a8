/** What is farther away is drawn first, in whatever order it was added. */
#include "viewport/body_sort.h"

#include <gtest/gtest.h>

#include <string>

namespace {

Body Box(int x, int y, int z, int size_x = 16, int size_y = 16, int size_z = 8)
{
	return {x, x + size_x - 1, y, y + size_y - 1, z, z + size_z - 1};
}

/** The bodies' letters from back to front: A was added first. */
std::string Order(std::vector<Body> bodies)
{
	std::vector<Body *> list;
	for (Body &b : bodies) list.push_back(&b);
	SortBodies(list);
	std::string order;
	for (const Body *b : list) order += static_cast<char>('A' + (b - bodies.data()));
	return order;
}

} // namespace

TEST(Bodies, AreSortedFromBackToFront)
{
	EXPECT_EQ(Order({Box(0, 0, 0), Box(16, 0, 0)}), "AB");
	EXPECT_EQ(Order({Box(16, 0, 0), Box(0, 0, 0)}), "BA") << "x";
	EXPECT_EQ(Order({Box(0, 16, 0), Box(0, 0, 0)}), "BA") << "y";
	EXPECT_EQ(Order({Box(0, 0, 8), Box(0, 0, 0)}), "BA") << "z";
	EXPECT_EQ(Order({Box(32, 32, 0), Box(16, 16, 0), Box(0, 0, 0), Box(48, 48, 0)}), "CBAD");
}

TEST(Bodies, ThatOverlapGoByTheirMiddles)
{
	EXPECT_EQ(Order({Box(4, 0, 0), Box(0, 0, 0)}), "BA");
	EXPECT_EQ(Order({Box(0, 0, 0), Box(0, 0, 0)}), "AB") << "the same box";
	EXPECT_EQ(Order({Box(2, 0, 0), Box(0, 2, 0)}), "AB") << "equally near";
	EXPECT_EQ(Order({Box(16, 0, 0), Box(0, 0, 0), Box(0, 0, 0)}), "BCA") << "whatever stands before them";
}

TEST(Bodies, ALongOneStandsBetweenOthers)
{
	// a train on a bridge's deck: girder behind, train, girder in front, pillar below
	const Body back = Box(0, 0, 16, 16, 1), train = Box(4, 4, 16, 8, 8, 6), front = Box(0, 15, 16, 16, 1);
	const Body below = Box(0, 0, 0, 16, 16, 15);
	EXPECT_EQ(Order({back, front, below, train}), "CADB");
	EXPECT_EQ(Order({train, front, back, below}), "DCAB");
}
