/** What is farther away is drawn first, in whatever order it was added. */
#include "viewport/body_sort.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>
#include <set>
#include <string>

#include "base/random_func.h"

namespace {

Body Box(int x, int y, int z, int size_x = 16, int size_y = 16, int size_z = 8)
{
	return {x, x + size_x - 1, y, y + size_y - 1, z, z + size_z - 1};
}

/** The bodies' letters from back to front: A was added first. */
std::string Order(const std::vector<Body> &bodies)
{
	std::string order;
	for (int place : SortBodies(bodies)) order += static_cast<char>('A' + place);
	return order;
}

/** Whether b stands behind a, which comes before it in the list. */
bool IsBehind(const Body &b, const Body &a)
{
	if (a.xmax < b.xmin || a.ymax < b.ymin || a.zmax < b.zmin) return false;
	if (a.xmin > b.xmax || a.ymin > b.ymax || a.zmin > b.zmax) return true;
	const auto middle = [](const Body &c) { return c.xmin + c.xmax + c.ymin + c.ymax + c.zmin + c.zmax; };
	return middle(a) > middle(b);
}

/** Compares each body with all that come after it, however far away they are, and moves those behind it before it. */
std::vector<int> SortSlowly(const std::vector<Body> &bodies)
{
	std::vector<int> list(bodies.size());
	std::iota(list.begin(), list.end(), 0);
	std::set<int> compared;
	for (size_t i = 0; i < list.size();) {
		const int body = list[i];
		if (!compared.insert(body).second) {
			i++;
			continue;
		}
		size_t place = i;
		for (size_t j = i + 1; j < list.size(); j++) {
			if (compared.contains(list[j]) || !IsBehind(bodies[list[j]], bodies[body])) continue;
			std::rotate(list.begin() + place++, list.begin() + j, list.begin() + j + 1);
		}
	}
	return list;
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

/** A large screen from farthest away: what stands on tiles comes row by row, then vehicles, some of them in the air. */
TEST(Bodies, AreSortedAlikeInLargeViews)
{
	SetRandomSeed(1);
	const auto up_to = [](int limit) { return 1 + static_cast<int>(RandomRange(limit)); };
	std::vector<Body> bodies;
	for (int row = 0; row < 80; row++) {
		for (int column = 0; column < 40; column++) {
			const int x = ((row + 1) / 2 - column) * 16, y = (row / 2 + column) * 16;
			const int land = column < 30 ? 0 : 100; // a plateau, as high as aircraft fly elsewhere
			for (int i = up_to(4); i > 2; i--) { // hardly ever a bridge or a fence that reaches over to the next tile
				const int size = up_to(50) == 1 ? 24 : up_to(8);
				bodies.push_back(Box(x + up_to(8), y + up_to(8) - 1, land + up_to(60), size, up_to(8), up_to(50)));
			}
		}
	}
	for (int i = 0; i < 1000; i++) {
		const int across = up_to(1300) - 30, down = up_to(1300);
		const int z = up_to(i % 10 == 0 ? 250 : 60);
		bodies.push_back(Box((down - across) / 2, (down + across) / 2, z, up_to(24), up_to(24), up_to(50)));
	}
	EXPECT_TRUE(SortBodies(bodies) == SortSlowly(bodies));
}
