/**
 * Lists of scripts: their order, the walk through them, and what happens when they change meanwhile.
 */
#include <gtest/gtest.h>

#include "grid/map.h"
#include "script/scrmem.h"
#include "support/script_line.h"

namespace {

// Runs small script lines against the list classes and compares the text they answer with. Most
// tests hand a table of rows to Expect, which keeps one script for the whole table but builds the
// global `l` anew before each row, so a row never sees what an earlier one did to it. A row passes
// on the mistake if there was one, otherwise on the answer. The last two tests run a script of
// their own, for long lists and for the memory that lists take.
struct Case {
	const char *line;
	const char *expected; ///< the answer, or what the engine has against the line
};

/** Runs each line with a fresh `l`, and `Tell`, which walks through a list. */
void Expect(std::span<const Case> cases)
{
	ScriptLine script(COMPANY_FIRST);
	// Tell puts a space after every pair, so expected texts end with one. Fill takes the place in
	// the array as the value: Fill(AIList(), [4, 3]) holds 4:0 and 3:1.
	script.Run("function Tell(l) { local t = \"\"; foreach (i, v in l) t += i + \":\" + v + \" \"; return t; }"
			   "function Fill(list, items) { foreach (n, i in items) list.AddItem(i, n); return list; } return 0");
	for (const auto &[line, expected] : cases) {
		/* 3:5 1:5 2:7 */
		script.Run("l <- AIList(); l.AddItem(3, 5); l.AddItem(1, 5); l.AddItem(2, 7); return 0");
		const ScriptOutcome outcome = script.Run(line);
		EXPECT_EQ(outcome.mistake.empty() ? outcome.answer : outcome.mistake, expected) << line << outcome.printed;
	}
}

TEST(ScriptLists, AreWalkedInTheirOrder)
{
	// A new list goes down by value and, among equal values, down by item, so 3:5 comes before
	// 1:5. A walk keeps its next item ready: removing item 3 while at 2 moves it on to 1, but
	// after RemoveBottom(2) Next() still gives the removed 2. An item whose value changes can come
	// again, as 2 does in "2312". Sorting another way ends the walk, while sorting the same way
	// doesn't. A list has only one walk, so an inner foreach uses up the outer one: "2231".
	constexpr Case CASES[] = {
		{"Tell(l)", "2:7 3:5 1:5 "},
		{"l.Sort(AIList.SORT_BY_VALUE, AIList.SORT_ASCENDING); return Tell(l)", "1:5 3:5 2:7 "},
		{"l.Sort(AIList.SORT_BY_ITEM, true); return Tell(l)", "1:5 2:7 3:5 "},
		{"l.Sort(AIList.SORT_BY_ITEM, false); return Tell(l)", "3:5 2:7 1:5 "},
		{"l.Sort(7, true); l.Sort(-1, true); return Tell(l)", "2:7 3:5 1:5 "},
		{"local t = \"\"; for (local i = l.Begin(); l.HasNext(); i = l.Next()) t += i; return t", "231"},
		/* The last one comes twice. */
		{"l.Begin(); l.Next(); return l.Next() + \" \" + l.HasNext() + \" \" + l.Next() + \" \" + l.HasNext()",
			"1 true 1 false"},
		{"local e = AIList(); return e.Begin() + \" \" + e.HasNext() + \" \" + e.Count() + e.IsEmpty()",
			"0 false 0true"},
		{"l.Next() + \" \" + l.HasNext()", "0 false"},
		/* What changes during a walk. */
		{"local t = \"\"; foreach (i, v in l) { t += i; l.RemoveItem(i); } return t + l.Count()", "2310"},
		{"local t = \"\"; foreach (i, v in l) { t += i; l.RemoveItem(3); } return t", "21"},
		{"local t = \"\"; foreach (i, v in l) { t += i; l.KeepValue(7); } return t", "2"},
		{"local t = \"\"; foreach (i, v in l) { t += i; if (i == 2 && v == 7) l.SetValue(2, 1); } return t", "2312"},
		{"l.Sort(AIList.SORT_BY_ITEM, true); l.Begin(); l.RemoveBottom(2); return l.Next()", "2"},
		{"l.Begin(); l.RemoveItem(3); l.RemoveItem(1); l.RemoveValue(5); return l.HasNext()", "true"},
		{"local t = \"\"; foreach (i, v in l) { t += i; l.Sort(AIList.SORT_BY_ITEM, true); } return t", "2"},
		{"local t = \"\"; foreach (i, v in l) { t += i; l.Sort(AIList.SORT_BY_VALUE, false); } return t", "231"},
		{"local t = \"\"; foreach (i, v in l) { t += i; foreach (j, w in l) t += j; } return t", "2231"},
		{"local t = \"\"; foreach (i, v in l) { t += i; l.Clear(); } return t", "2"},
	};
	Expect(CASES);
}

TEST(ScriptLists, KeepAndRemoveByValueAndPlace)
{
	// Bounds are exclusive: RemoveBetweenValue(5, 7) leaves both the fives and the seven. Top and
	// bottom follow the current order, not the values. Counts below zero act like zero and counts
	// beyond the size take the whole list. Even RemoveTop(0), which removes nothing, ends a walk.
	constexpr Case CASES[] = {
		{"l.KeepAboveValue(5); return Tell(l)", "2:7 "},
		{"l.KeepBelowValue(7); return Tell(l)", "3:5 1:5 "},
		{"l.KeepBetweenValue(5, 6); return Tell(l)", ""},
		{"l.KeepBetweenValue(4, 7); return Tell(l)", "3:5 1:5 "},
		{"l.KeepValue(7); return Tell(l)", "2:7 "},
		{"l.RemoveAboveValue(5); return Tell(l)", "3:5 1:5 "},
		{"l.RemoveBelowValue(7); return Tell(l)", "2:7 "},
		{"l.RemoveBetweenValue(5, 7); return l.Count()", "3"},
		{"l.RemoveBetweenValue(6, 8); return Tell(l)", "3:5 1:5 "},
		{"l.RemoveValue(5); return Tell(l)", "2:7 "},
		{"l.KeepTop(2); return Tell(l)", "2:7 3:5 "},
		{"l.KeepBottom(2); return Tell(l)", "3:5 1:5 "},
		{"l.RemoveTop(1); return Tell(l)", "3:5 1:5 "},
		{"l.RemoveBottom(1); return Tell(l)", "2:7 3:5 "},
		{"l.Sort(AIList.SORT_BY_ITEM, true); l.KeepTop(2); return Tell(l)", "1:5 2:7 "},
		{"l.Sort(AIList.SORT_BY_ITEM, true); l.RemoveBottom(2); return Tell(l)", "1:5 "},
		{"l.KeepTop(3); l.KeepBottom(2147483647); l.RemoveTop(-3); l.RemoveBottom(0); return l.Count()", "3"},
		{"l.KeepTop(-2147483648); return l.Count()", "0"},
		{"l.RemoveBottom(8); return l.Count()", "0"},
		{"l.Begin(); l.RemoveTop(0); return l.Next()", "0"},
	};
	Expect(CASES);
}

TEST(ScriptLists, AreMixedAlsoWithThemselves)
{
	// AddList overwrites values, so 3:5 becomes 3:1, whereas KeepList and RemoveList look at items
	// only and 3 keeps its 5. ChangeItem doesn't add a missing item, but assigning to an index
	// does. With `l` as its own argument, the list that is read is also the one that changes.
	constexpr Case CASES[] = {
		{"l.AddList(Fill(AIList(), [4, 3])); return Tell(l)", "2:7 1:5 3:1 4:0 "},
		{"l.KeepList(Fill(AIList(), [4, 3])); return Tell(l)", "3:5 "},
		{"l.RemoveList(Fill(AIList(), [4, 3])); return Tell(l)", "2:7 1:5 "},
		{"l.AddList(l); l.KeepList(l); return Tell(l)", "2:7 3:5 1:5 "},
		{"l.RemoveList(l); return l.Count()", "0"},
		{"l.AddList(AISign())", "parameter 1 is an object of the wrong class"},
		{"l.AddItem(3, 9); l.ChangeItem(1, 2); l.ChangeItem(6, 1); l.RemoveItem(6); return Tell(l)", "3:9 2:7 1:2 "},
		{"l[4] = 7; l[4] = 8; return l[4]", "8"},
		{"l[4] = null", "the index '4' does not exist"},
		{"l[4]", "the index '4' does not exist"},
		{"l.GetValue(4) + \" \" + l.SetValue(4, 1) + \" \" + l.HasItem(4)", "0 false false"},
	};
	Expect(CASES);
}

TEST(ScriptLists, GetTheirValuesFromValuators)
{
	// Further arguments follow the item: 3 * 10 + 4 gives 34. Valuators are called in ascending
	// order of items, whatever the sorting, so a failure at item 2 leaves the new value at 1 and
	// the old ones at 2 and 3. Changing the list meanwhile is refused even if it would have no
	// effect, like removing the absent 8, but walking it is allowed.
	constexpr Case CASES[] = {
		{"l.Valuate(function(i, a, b) { return i * a + b; }, 10, 4); return Tell(l)", "3:34 2:24 1:14 "},
		{"l.Valuate(function(i) { return i == 2; }); return Tell(l)", "2:1 3:0 1:0 "},
		{"l.Valuate(AISign.IsValidSign); return Tell(l)", "3:0 2:0 1:0 "},
		{"t <- \"\"; l.Valuate(function(i) { t += i; return 0; }); return t", "123"},
		{"l.Valuate()", "You need to give a least a Valuator as parameter to AIAbstractList::Valuate"},
		{"l.Valuate(5)", "parameter 1 has an invalid type (expected function)"},
		{"l.Valuate(function(i) { return 1.5; })", "return value of valuator is not valid (not integer/bool)"},
		{"try { l.Valuate(function(i) { return i == 2 ? null : 9; }) } catch (e) {} return Tell(l)", "1:9 2:7 3:5 "},
		{"l.Valuate(function(i) { l.RemoveItem(8); return 1; })",
			"modifying valuated list outside of valuator function"},
		{"l.Valuate(function(i) { l.Clear(); return 1; })", "modifying valuated list outside of valuator function"},
		{"l.Valuate(function(i) { l.Begin(); return l.Next(); }); return l.Count()", "3"},
		{"l.Valuate(function(i) { return missing; })", "the index 'missing' does not exist"},
		{"l.Valuate(AISign.BuildSign, \"forbidden\")",
			"You are not allowed to execute any DoCommand (even indirect) in your constructor, Save(), Load(), and any "
			"valuator."},
	};
	Expect(CASES);
}

TEST(ScriptLists, AreOrderedTheSameWayWhenTheyAreLong)
{
	// Counts the items that rightly follow the one before, with equal values in ascending order of
	// items. Only a list without any misplaced item reaches the full 18000.
	constexpr const char *COUNT_IN_ORDER =
		"l.Sort(AIList.SORT_BY_VALUE, AIList.SORT_ASCENDING); local n = 0, last = null, before = null;"
		"foreach (i, v in l) { if (n == 0 || v > last || (v == last && i > before)) n++; last = v; before = i; }"
		"return n";
	ScriptLine script(COMPANY_FIRST);
	// The values are all equal, then often repeated, then spread far beyond 32 bits.
	for (const char *value : {"5", "i * 7919 % 1000 - 500", "i * 1103515245"}) {
		script.Run(
			"l <- AIList(); for (local i = -9000; i < 9000; i++) l.AddItem(i, " + std::string(value) + "); return 0");
		EXPECT_EQ(script.Run(COUNT_IN_ORDER).answer, "18000") << value;
	}
}

/** A list of all land takes little more than eight bytes for each tile, and two of them are too many. */
TEST(ScriptLists, HoldAllLandOfTheLargestMap)
{
	if (sizeof(void *) == 4) GTEST_SKIP() << "a small machine has less for a script";
	AllocateMap(MAX_MAP_SIZE, MAX_MAP_SIZE);
	// Taken before the script exists, so the difference includes the engine's own memory.
	const size_t before = ScrMemoryInUse();
	ScriptLine script(COMPANY_FIRST);
	script.Run("function All() { local l = AITileList(); l.AddRectangle(0, 2048 * 2048 - 1); return l; } return 0");
	EXPECT_EQ(script.Run("l <- All(); l.RemoveTile(5); return l.Count()").answer, "4194303");
	// The 4194304 tiles at eight bytes take 32 MiB, which leaves 4 MiB for everything else.
	EXPECT_LT(ScrMemoryInUse() - before, 36u << 20);
	EXPECT_EQ(script.Run("All().Count()").mistake, SCR_ERROR_MEMORY);
	// The global `l` still holds the first list, so a second one fits only after KeepValue has
	// emptied it.
	EXPECT_EQ(script.Run("l.KeepValue(1); return All().Count()").answer, "4194304");
}

} // namespace
