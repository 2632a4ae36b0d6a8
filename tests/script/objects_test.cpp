/*
 * Checks the engine's values and objects from C++, without running a script: strings, tables,
 * arrays, classes, the garbage collector, the host's references and type masks. The tests hold
 * objects in ScrObjectPtr, so nulling a holder or leaving a block is what gives up a reference,
 * and the order of these steps decides what a check sees. Two tests set the engine's memory
 * account to its maximum to make growth fail, and put the old figure back afterwards. Release
 * hooks report through the instance's user pointer or by throwing.
 */
#include <limits>
#include <random>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include "script/scrarray.h"
#include "script/scrclass.h"
#include "script/scrclosure.h"
#include "script/script_engine.h"
#include "script/scrtable.h"

namespace {

class ScrObjects : public ScrEngine {
protected:
	ScrObjectPtr Table(int32_t size = 0) { return ScrTable::Create(state, size); }

	/** The keys of a table as an iteration shows them. */
	static std::vector<int32_t> Keys(const ScrTable *table)
	{
		std::vector<int32_t> keys;
		ScrObjectPtr key, value;
		// Next returns the position to continue from, or -1 at the end, so each result is the
		// argument of the following call.
		for (int32_t at = 0; (at = table->Next(false, ScrObjectPtr(at), key, value)) != -1;) {
			keys.push_back(key.Integer());
		}
		return keys;
	}
};

// The user pointer must lead to an int32_t that is still alive when the instance is released.
int32_t CountHook(void *pointer, int32_t) { return ++*static_cast<int32_t *>(pointer); }

int32_t ThrowingHook(void *, int32_t) { throw std::runtime_error("dropped out of order"); }

TEST(ScrValues, NumbersAreTheSameOnEveryMachine)
{
	EXPECT_EQ(ScrTruncate(-2.75f), -2);
	// Values out of range stop at the nearest limit and NaN becomes 0; a plain C++ cast is
	// undefined for all three.
	EXPECT_EQ(ScrTruncate(3e9f), INT32_MAX);
	EXPECT_EQ(ScrTruncate(-3e9f), INT32_MIN);
	EXPECT_EQ(ScrTruncate(std::numeric_limits<float>::quiet_NaN()), 0);

	ScrObjectPtr value = -1;
	EXPECT_TRUE(value.IsSame(_minusone_));
	EXPECT_EQ(value.word, 0xFFFFFFFFu);
	// Both stand for 1, so the type has to be part of the comparison.
	EXPECT_FALSE(_one_.IsSame(_true_));
	EXPECT_STREQ(IdType2Name(SCRT_USERPOINTER), "userdata");
	EXPECT_STREQ(IdType2Name(SCRT_FUNCPROTO), "function");
	EXPECT_EQ(IdType2Name(0x20000), nullptr);
	EXPECT_EQ(TranslateIndex(ScrObjectPtr(2.0f)), 0);
}

TEST_F(ScrObjects, LiveAsLongAsTheyAreReferredTo)
{
	ScrObjectPtr table = Table();
	ScrObjectPtr &same = table;
	// Assigning an object to itself must not drop its only reference before taking the new one.
	table = same;
	table = std::move(same);
	ASSERT_EQ(table.type, SCRT_TABLE);

	ScrObjectPtr weak = table.RefCounted()->GetWeakRef(SCRT_TABLE);
	EXPECT_TRUE(weak.IsSame(ScrObjectPtr(table.RefCounted()->GetWeakRef(SCRT_TABLE))));
	ScrObjectPtr holder = Table();
	holder.Table()->NewSlot(_one_, weak);
	ScrObjectPtr value;
	// A table gives out the target of a stored weak reference, not the reference object.
	EXPECT_TRUE(holder.Table()->Get(_one_, value) && value.IsSame(table));
	// `value` also holds the table by now and would keep the target alive.
	value.Null();
	table.Null();
	EXPECT_TRUE(weak.WeakRef()->target.IsNull());
	// The key outlives the target: the lookup still succeeds, but yields null.
	EXPECT_TRUE(holder.Table()->Get(_one_, value) && value.IsNull());
}

TEST_F(ScrObjects, EqualStringsAreOneObject)
{
	const ScrObjectPtr ab = Text("ab");
	// Only the first two characters of "abc" count, which makes this the same string object as
	// "ab".
	EXPECT_TRUE(ab.IsSame(ScrObjectPtr(ScrString::Create(state, "abc", 2))));
	const ScrObjectPtr with_nul = Text({"ab\0c", 4});
	EXPECT_EQ(with_nul.String()->length, 4);
	EXPECT_FALSE(with_nul.IsSame(ab));

	/* Only the beginning of a long text counts for its hash. */
	const ScrObjectPtr a = Text(std::string(23, 'x') + std::string(47, 'a'));
	const ScrObjectPtr b = Text(std::string(23, 'x') + std::string(47, 'b'));
	// The two texts differ only behind their 23rd character, so equal hashes alone must not make
	// them one string.
	EXPECT_EQ(a.String()->Hash(), b.String()->Hash());
	EXPECT_FALSE(a.IsSame(b));
	EXPECT_EQ(StringTable::Hash(""), 0u);

	ScrObjectPtr key, value;
	const ScrObjectPtr latin = Text("\xE9");
	EXPECT_EQ(latin.String()->Next(_null_, key, value), 1);
	// Characters come out as signed bytes: 0xE9 is 233, and 233 - 256 is -23.
	EXPECT_EQ(value.Integer(), -23);
	EXPECT_EQ(latin.String()->Next(_one_, key, value), -1);
}

TEST_F(ScrObjects, TablesGrowAndShrinkByRule)
{
	// Sizes are rounded up to a power of two, with 4 as the smallest.
	const int32_t sizes[][2] = {{0, 4}, {4, 4}, {5, 8}, {9, 16}};
	for (const auto &[wanted, nodes] : sizes) EXPECT_EQ(Table(wanted).Table()->node_count, nodes);

	const ScrObjectPtr held = Table();
	ScrTable *table = held.Table();
	for (int32_t i = 0; i < 7; i++) table->NewSlot(i, i);
	EXPECT_EQ(table->node_count, 8);
	table->Remove(ScrObjectPtr(3));
	// Removing can also enlarge a table: the 6 entries left fill three quarters of 8 nodes, so it
	// doubles.
	EXPECT_EQ(table->node_count, 16);
	EXPECT_EQ(Keys(table), (std::vector<int32_t>{0, 1, 2, 4, 5, 6}));

	for (int32_t i = 0; i < 40; i++) table->NewSlot(i, i);
	EXPECT_EQ(table->node_count, 64);
	// The loop ends with the removal of key 16, which leaves 16 entries, a quarter of 64 nodes.
	// Only then does the table halve.
	for (int32_t i = 39; i >= 16; i--) {
		EXPECT_EQ(table->node_count, 64);
		table->Remove(ScrObjectPtr(i));
	}
	EXPECT_EQ(table->node_count, 32);
	table->Clear();
	EXPECT_EQ(table->node_count, 16);
	EXPECT_EQ(table->CountUsed(), 0);

	// The three keys are all equal to 1 in C++ but differ in type, so each gets an entry of its
	// own.
	table->NewSlot(1, 10);
	table->NewSlot(1.0f, 11);
	table->NewSlot(true, 12);
	EXPECT_EQ(table->CountUsed(), 3);
	ScrObjectPtr value;
	EXPECT_TRUE(table->Get(ScrObjectPtr(1.0f), value) && value.Integer() == 11);
	EXPECT_FALSE(table->Get(_null_, value));
}

TEST_F(ScrObjects, CollidingKeysKeepTheirOrder)
{
	/* 0, 8 and 16 share a place; 7 and 6 find theirs taken by the latter two and drive them out. */
	const ScrObjectPtr held = Table(8);
	// Free places are taken from the top: 8 goes to place 7 and 16 to place 6. Key 7 then moves 8
	// on to place 5, and key 6 moves 16 to place 4, which gives the order 0, 16, 8, 6, 7.
	for (const int32_t key : {0, 8, 16, 7, 6}) held.Table()->NewSlot(key, key);
	EXPECT_EQ(Keys(held.Table()), (std::vector<int32_t>{0, 16, 8, 6, 7}));
	const ScrObjectPtr clone = held.Table()->Clone();
	EXPECT_EQ(clone.Table()->CountUsed(), 5);
	for (const int32_t key : {0, 8, 16, 7, 6}) EXPECT_NE(clone.Table()->Find(ScrObjectPtr(key)), nullptr);
}

TEST_F(ScrObjects, AFullEngineRefusesToGrowAndLosesNothing)
{
	const ScrObjectPtr held = Table();
	ScrTable *table = held.Table();
	for (int32_t i = 0; i < 6; i++) table->NewSlot(i * 8, i);

	// With the account at its maximum, a request for more memory is refused. The real figure is
	// kept to be restored below.
	const ptrdiff_t used = std::exchange(state->_account.memory_used, SCR_MAX_MEMORY);
	int32_t added = 0;
	while (table->NewSlot(added * 3 + 1, added)) added++;
	// Repeated refusals must not damage the table, so the checks that follow look for each key
	// that was accepted.
	for (int32_t i = 0; i < 5; i++) EXPECT_FALSE(table->NewSlot(1000 + i, i));
	EXPECT_EQ(table->CountUsed(), 6 + added);
	for (int32_t i = 0; i < 6; i++) EXPECT_NE(table->Find(ScrObjectPtr(i * 8)), nullptr);
	for (int32_t i = 0; i < added; i++) EXPECT_NE(table->Find(ScrObjectPtr(i * 3 + 1)), nullptr);
	// Cloning has to keep all the entries even while the engine refuses to grow.
	const ScrObjectPtr clone = table->Clone();
	EXPECT_EQ(clone.Table()->CountUsed(), table->CountUsed());
	const ScrObjectPtr array = ScrArray::Create(state);
	EXPECT_FALSE(array.Array()->Append(_one_));
	EXPECT_FALSE(array.Array()->Resize(1));

	state->_account.memory_used = used;
	EXPECT_TRUE(table->NewSlot(1000, 1));
	EXPECT_EQ(table->CountUsed(), 7 + added);
}

TEST_F(ScrObjects, KeysComeAndGoInATableThatCantGrow)
{
	const ScrObjectPtr held = Table(16);
	ScrTable *table = held.Table();
	const ptrdiff_t used = std::exchange(state->_account.memory_used, SCR_MAX_MEMORY);
	std::set<int32_t> keys;
	// The fixed seed and the plain remainder give the same keys on each platform, as the standard
	// defines the sequence of mt19937.
	std::mt19937 random(1);
	for (int32_t i = 0; i < 2000; i++) {
		const int32_t key = static_cast<int32_t>(random() % 60);
		// The set mirrors the table: a key that is there gets removed, another is added, and a
		// refused one is not recorded.
		if (keys.erase(key) != 0) {
			table->Remove(ScrObjectPtr(key));
		} else if (table->NewSlot(key, i)) {
			keys.insert(key);
		}
		ASSERT_EQ(table->CountUsed(), static_cast<int32_t>(keys.size()));
		for (const int32_t there : keys) ASSERT_NE(table->Find(ScrObjectPtr(there)), nullptr) << there << ", " << i;
	}
	state->_account.memory_used = used;
}

TEST_F(ScrObjects, DelegatesNeverFormACircle)
{
	const ScrObjectPtr a = Table(), b = Table();
	// A circle would let a lookup run from delegate to delegate without end, so both the direct
	// and the indirect one are refused.
	EXPECT_FALSE(a.Table()->SetDelegate(a.Table()));
	EXPECT_TRUE(a.Table()->SetDelegate(b.Table()));
	EXPECT_FALSE(b.Table()->SetDelegate(a.Table()));
	EXPECT_TRUE(a.Table()->SetDelegate(nullptr));
}

TEST_F(ScrObjects, ArraysTakeTheirOwnElements)
{
	const ScrObjectPtr held = ScrArray::Create(state, 2);
	ScrArray *array = held.Array();
	array->values[0] = 7;
	// The source grows while it is being read, so its old size has to decide how much is copied.
	EXPECT_TRUE(array->Extend(*array));
	EXPECT_EQ(array->Size(), 4);
	// The argument refers to an element of the array itself, which may move when the array grows.
	EXPECT_TRUE(array->Append(array->values[0]));
	EXPECT_TRUE(array->Insert(1, array->values[4]));
	// The values are now 7, 7, null, 7, null, 7: the inserted 7 is at index 1 and the appended one
	// moved from 4 to 5.
	EXPECT_EQ(array->values[1].Integer(), 7);
	EXPECT_EQ(array->values[5].Integer(), 7);
	array->Remove(0);
	EXPECT_EQ(array->Size(), 5);
	EXPECT_FALSE(array->Resize(SCR_MAX_ELEMENTS + 1));
}

TEST_F(ScrObjects, AChainMayBeLongerThanTheStack)
{
	for (const bool circle : {false, true}) {
		ScrObjectPtr chain, first;
		for (int32_t i = 0; i < 300'000; i++) {
			const ScrObjectPtr link = ScrArray::Create(state);
			link.Array()->Append(chain);
			if (i == 0) first = link;
			chain = link;
		}
		// Closes the chain, so that counting references alone can no longer free it.
		if (circle) first.Array()->Append(chain);
		first.Null();

		state->_registry.Table()->NewSlot(_one_, chain);
		// Everything is reachable from the registry here, so marking has to get through 300,000
		// levels without freeing anything.
		EXPECT_EQ(state->CollectGarbage(nullptr), 0);
		state->_registry.Table()->Remove(_one_);
		chain.Null();
		// An open chain is gone as soon as its last holder is nulled and leaves the collector
		// nothing; the circle is still there to be found.
		EXPECT_EQ(state->CollectGarbage(nullptr) > 0, circle);
		EXPECT_LT(state->_account.memory_used, 100'000);
	}
}

TEST_F(ScrObjects, TheCollectorFreesCirclesAndNothingElse)
{
	{
		const ScrObjectPtr self = Table();
		self.Table()->NewSlot(_one_, self);
	}
	EXPECT_EQ(state->CollectGarbage(nullptr), 1);
	{
		const ScrObjectPtr a = Table(), b = Table();
		a.Table()->NewSlot(_one_, b);
		b.Table()->NewSlot(_one_, a);
	}
	// Two tables are freed, yet the result is 1, so it must not be read as the number of freed
	// objects.
	EXPECT_EQ(state->CollectGarbage(nullptr), 1);

	ScrObjectPtr held = Table();
	held.Table()->NewSlot(_one_, held);
	// A ScrObjectPtr in C++ does not protect an object from the collector, while an entry in this
	// table does.
	state->_ref_table.AddRef(held);
	EXPECT_EQ(state->CollectGarbage(nullptr), 0);
	EXPECT_EQ(held.Table()->CountUsed(), 1);
	EXPECT_TRUE(state->_ref_table.Release(held));

	/* Emptied, though somebody outside still holds it; it stays in the chain and goes with its last reference. */
	EXPECT_EQ(state->CollectGarbage(nullptr), 1);
	EXPECT_EQ(state->CollectGarbage(nullptr), 1);
	held.Null();
	EXPECT_EQ(state->CollectGarbage(nullptr), 0);
}

TEST_F(ScrObjects, TheHostsReferencesAreCounted)
{
	std::vector<ScrObjectPtr> tables;
	for (int32_t i = 0; i < 5; i++) {
		tables.push_back(Table());
		state->_ref_table.AddRef(tables.back());
		state->_ref_table.AddRef(tables.back());
	}
	EXPECT_EQ(state->_ref_table._ref_nodes.size(), 8u);
	// Each table was added twice, so the first release only lowers its count. True is returned
	// when the last reference goes, and false again for an object no longer known.
	for (const ScrObjectPtr &table : tables) EXPECT_FALSE(state->_ref_table.Release(table));
	for (const ScrObjectPtr &table : tables) EXPECT_TRUE(state->_ref_table.Release(table));
	EXPECT_FALSE(state->_ref_table.Release(tables[0]));
	EXPECT_EQ(state->_ref_table._ref_used_count, 0u);
}

TEST_F(ScrObjects, MetamethodsAndTheScratchPad)
{
	const std::pair<const char *, int32_t> names[] = {
		{"_add", 0}, {"_tostring", 15}, {"_inherited", 17}, {"constructor", -1}, {"_ADD", -1}};
	// Names have to match in case, and what is not a metamethod gives -1, the constructor
	// included.
	for (const auto &[name, number] : names) EXPECT_EQ(state->GetMetaMethodIdxByName(Text(name)), number) << name;
	EXPECT_EQ(state->GetMetaMethodIdxByName(_one_), -1);

	EXPECT_EQ(state->GetScratchPad(0), nullptr);
	char *pad = state->GetScratchPad(100);
	// The pad is kept between calls: the one made for 100 also serves 150 and does not shrink for
	// 5.
	EXPECT_EQ(state->GetScratchPad(150), pad);
	EXPECT_EQ(state->GetScratchPad(5), pad);
}

TEST_F(ScrObjects, InstancesShareMethodsAndOwnFields)
{
	const ScrObjectPtr base = ScrClass::Create(state);
	const ScrObjectPtr field = Text("field"), shared = Text("shared"), own = Text("own"), get = Text("_get");
	const ScrObjectPtr function = ScrNativeClosure::Create(state, nullptr);
	EXPECT_TRUE(base.Class()->NewSlot(state, field, 1, false));
	EXPECT_TRUE(base.Class()->NewSlot(state, shared, 2, true));
	// A function under a metamethod's name is kept apart from the members, so Get does not find it
	// below, but GetMetaMethod does.
	EXPECT_TRUE(base.Class()->NewSlot(state, get, function, false));
	EXPECT_TRUE(base.Class()->SetAttributes(field, _true_));

	const ScrObjectPtr derived = ScrClass::Create(state, base.Class());
	EXPECT_TRUE(derived.Class()->NewSlot(state, own, 3, false));
	derived.Class()->user_data_size = 12;
	ScrObjectPtr value;
	EXPECT_FALSE(base.Class()->Get(own, value));
	EXPECT_FALSE(derived.Class()->Get(get, value));
	EXPECT_TRUE(derived.Class()->GetAttributes(field, value) && value.Bool());

	ScrObjectPtr instance = derived.Class()->CreateInstance();
	// By now the class has been derived from and an instance exists, and it accepts no new
	// members.
	EXPECT_FALSE(base.Class()->NewSlot(state, own, 1, false));
	EXPECT_NE(instance.Instance()->user_pointer, nullptr);
	EXPECT_TRUE(instance.Instance()->InstanceOf(base.Class()));
	EXPECT_TRUE(instance.Instance()->GetMetaMethod(nullptr, SCR_MT_GET, value) && value.IsSame(function));
	EXPECT_TRUE(instance.Instance()->Set(field, ScrObjectPtr(5)));
	// The last argument of NewSlot made this member shared, so an instance can't give it a value
	// of its own.
	EXPECT_FALSE(instance.Instance()->Set(shared, ScrObjectPtr(5)));
	const ScrObjectPtr clone = instance.Instance()->Clone();
	EXPECT_TRUE(clone.Instance()->Get(field, value) && value.Integer() == 5);
	EXPECT_TRUE(derived.Class()->Get(field, value) && value.Integer() == 1);

	int32_t released = 0;
	// The clone was made before the hook was set, so only this instance reports its release.
	instance.Instance()->user_pointer = &released;
	instance.Instance()->release_hook = CountHook;
	instance.Null();
	EXPECT_EQ(released, 1);
}

TEST_F(ScrObjects, WhatAReleaseHookThrowsIsKeptForLater)
{
	const ScrObjectPtr made_of = ScrClass::Create(state);
	int32_t released = 0;
	ScrObjectPtr array = ScrArray::Create(state);
	for (int32_t i = 0; i < 3; i++) {
		const ScrObjectPtr instance = made_of.Class()->CreateInstance();
		instance.Instance()->user_pointer = &released;
		instance.Instance()->release_hook = i == 1 ? ThrowingHook : CountHook;
		array.Array()->Append(instance);
	}
	array.Null();
	// The exception of the second instance does not leave the release of the array, and the hooks
	// of the other two still run.
	EXPECT_EQ(released, 2);
	// The alarm shows that an exception is waiting. ThrowKept hands it out once and then has
	// nothing left.
	EXPECT_TRUE(state->_account.alarm);
	EXPECT_THROW(state->ThrowKept(), std::runtime_error);
	EXPECT_NO_THROW(state->ThrowKept());
}

TEST(ScrTypeMask, OneMaskForEachArgument)
{
	struct Case {
		const char *text;
		bool valid;
		std::vector<int32_t> masks;
	};
	// Blanks separate arguments and `|` joins types within one: n is 6 and b is 8, so "n| b" gives
	// 0xE. On an error the masks finished before it stay, as for "an|", where only the first is
	// kept.
	const Case cases[] = {
		{"", true, {}},
		{" s n  n", true, {0x10, 6, 6}},
		{"c x|y|t", true, {0x300, 0xC020}},
		{".n", true, {-1, 6}},
		{"n| b", true, {0xE}},
		{"an|", false, {0x40}},
		{"|n", false, {}},
		{"N", false, {}},
	};
	for (const Case &c : cases) {
		scrvector<int32_t> masks;
		EXPECT_EQ(CompileTypemask(masks, c.text), c.valid) << c.text;
		EXPECT_EQ(std::vector<int32_t>(masks.begin(), masks.end()), c.masks) << c.text;
	}
}

} // namespace
