/**
 * Lists in windows sort only when that is due, and stay calm.
 */
#include "window/sortlist.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <utility>

namespace {

/** A value to sort by, and a name that tells equal ones apart. */
using Item = std::pair<int, char>;
using List = GUIList<Item, int>;

int comparisons;
int ByValue(const Item &a, const Item &b)
{
	comparisons++;
	return a.first - b.first;
}
int ByName(const Item &a, const Item &b) { return a.second - b.second; }
bool IsAbove(const Item &item, int limit) { return item.first > limit; }

constexpr SortCriterion<Item> CRITERIA[] = {{1, ByValue}, {2, ByName}};
constexpr List::FilterFunction *FILTERS[] = {IsAbove};

List MakeList()
{
	List list;
	static ListSorting memory;
	list.SetSorterTable(CRITERIA, memory = {});
	list.SetFilterTable(FILTERS);
	list.assign({{3, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}});
	list.MarkRebuilt();
	return list;
}

std::string Names(const List &list)
{
	std::string names;
	for (const Item &item : list) names += item.second;
	return names;
}

} // namespace

TEST(SortList, SortsWhenValuesOrCriterionChange)
{
	List list = MakeList();
	EXPECT_TRUE(list.Sort());
	EXPECT_EQ(Names(list), "bdca");
	EXPECT_FALSE(list.Sort());

	/* The other direction costs no comparison. */
	comparisons = 0;
	list.FlipSortOrder();
	EXPECT_EQ(Names(list), "acdb");
	EXPECT_EQ(comparisons, 0);

	/* Equal items stay where they are when another one moves. */
	list[0].first = 1;
	list.RequestResort();
	EXPECT_TRUE(list.Sort());
	EXPECT_EQ(Names(list), "cadb");

	list.ChangeSortType(1);
	EXPECT_TRUE(list.Sort());
	EXPECT_EQ(Names(list), "dcba");
}

/** After ten days, thousands of vehicles may have earned more than all that were above them. */
TEST(SortList, IsQuickWhenManyHaveMoved)
{
	constexpr int ITEMS = 5000;
	List list = MakeList();
	list.assign(ITEMS, {});
	for (int i = 0; i < ITEMS; i++) list[i] = {i * 7919 % ITEMS, 'a'};

	comparisons = 0;
	list.Sort();
	const int from_scratch = comparisons;
	for (Item &item : list) item.first = ITEMS - item.first;
	list.RequestResort();
	comparisons = 0;
	list.Sort();
	EXPECT_TRUE(std::ranges::is_sorted(list));
	EXPECT_LT(comparisons, 2 * from_scratch);
}

TEST(SortList, LooksAtItsValuesFromTimeToTime)
{
	List list = MakeList();
	EXPECT_TRUE(list.TickResortTimer());
	list.Sort();
	for (int i = 1; i < GUILIST_RESORT_TICKS; i++) ASSERT_FALSE(list.TickResortTimer());
	EXPECT_TRUE(list.TickResortTimer());
	EXPECT_TRUE(list.Sort());
}

TEST(SortList, FiltersOnlyWhenThatIsOn)
{
	List list = MakeList();
	EXPECT_FALSE(list.FilterItems(1));
	list.SetFilterOn(true);
	EXPECT_TRUE(list.FilterItems(1));
	EXPECT_EQ(Names(list), "ac");
	EXPECT_FALSE(list.FilterItems(1));
}
