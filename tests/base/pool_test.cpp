/*
 * Creates, destroys and restores objects in a small pool that grows by 4 and holds at most 10.
 * Both tests share it, so each empties it at the end.
 */
#include "base/pool.h"

#include <gtest/gtest.h>

namespace {

struct Thing;
using ThingPool = Pool<Thing, uint16_t, 4, 10>;
// Declared ahead of Thing, whose base class takes the pool's address as a template argument.
extern ThingPool _thing_pool;
struct Thing : ThingPool::PoolItem<&_thing_pool> {
	explicit Thing(int value = 0) : value(value) {}
	int value;
};
ThingPool _thing_pool("Thing");

TEST(Pool, GivesOutTheLowestFreeNumberFirst)
{
	for (int i = 0; i < 6; i++) EXPECT_EQ(Thing::Create(i)->index, i);
	EXPECT_EQ(_thing_pool.GetCapacity(), 8u);

	Thing::Get(3)->Destroy();
	Thing::Get(1)->Destroy();
	EXPECT_EQ(Thing::GetIfValid(3), nullptr);
	EXPECT_EQ(Thing::Create()->index, 1);
	EXPECT_EQ(Thing::Create()->index, 3);
	EXPECT_EQ(Thing::Create()->index, 6);

	// Numbers 0 to 6 are taken again, which leaves 3 of 10.
	EXPECT_TRUE(Thing::CanAllocateItem(3));
	EXPECT_FALSE(Thing::CanAllocateItem(4));
	_thing_pool.CleanPool();
	EXPECT_EQ(Thing::GetNumItems(), 0u);
	EXPECT_EQ(_thing_pool.GetCapacity(), 0u);
}

std::string ReasonAgainst(size_t index)
{
	try {
		Thing::CreateAt(index);
	} catch (const InvalidPoolIndex &reason) {
		return reason.what();
	}
	return "";
}

TEST(Pool, PutsASavedObjectBackAtItsNumber)
{
	Thing::CreateAt(7, 70);
	EXPECT_EQ(Thing::GetPoolSize(), 8u);
	EXPECT_EQ(Thing::Create()->index, 0);

	int seen = 0;
	for (Thing *thing : Thing::Iterate()) seen += 1 + thing->value;
	// Two objects, counted as 1 + 70 and 1 + 0.
	EXPECT_EQ(seen, 72);

	EXPECT_EQ(ReasonAgainst(7), "failed loading savegame: Thing index 7 already in use");
	EXPECT_EQ(ReasonAgainst(10), "failed loading savegame: Thing index 10 out of range (10)");
	// Neither refused number has left an object behind.
	EXPECT_EQ(Thing::GetNumItems(), 2u);
	_thing_pool.CleanPool();
}

} // namespace
