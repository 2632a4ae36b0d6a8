#pragma once

#include <cstdint>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "ai/sorted_pairs.h"

/**
 * Numbers, each with a value: vehicles, towns, tiles. All lists of scripts have these methods.
 *
 * `foreach (item, value in list)` walks through a list in its order, at first from the greatest value down. With one
 * name alone, `foreach (value in list)`, it gives the values. What was removed meanwhile doesn't come any more. A list
 * has one place where a walk is: an inner loop needs a list of its own.
 */
class AIAbstractList : public AIObject {
public:
	static const ApiClass script_class;

	enum SorterType : int32_t {
		SORT_BY_VALUE, ///< by value, and where that is equal by number
		SORT_BY_ITEM,  ///< by number
	};
	static constexpr bool SORT_ASCENDING = true;   ///< the least first
	static constexpr bool SORT_DESCENDING = false; ///< the greatest first

	/** An empty list. */
	AIAbstractList() = default;

	/** Removes all items. */
	void Clear();
	/** Whether an item is in the list. */
	bool HasItem(int32_t item);
	/**
	 * Begins a walk, and gives back the first item; 0 when there is none:
	 * `for (local i = list.Begin(); list.HasNext(); i = list.Next())`.
	 */
	int32_t Begin();
	/** The next item. Only `HasNext` tells whether there was one. */
	int32_t Next();
	/** Whether the list has no items. */
	bool IsEmpty();
	/** Whether `Begin` or `Next` has just given back an item. */
	bool HasNext();
	/** How many items there are. */
	int32_t Count();
	/** The value of an item; 0 when it isn't in the list. */
	int32_t GetValue(int32_t item);
	/** Changes the value of an item. False when it isn't in the list. */
	bool SetValue(int32_t item, int32_t value);
	/** Chooses the order: by value or by item, `SORT_ASCENDING` or not. Another order ends a walk. */
	void Sort(int32_t sorter, bool ascending);
	/** Adds the items of another list with their values. */
	void AddList(AIAbstractList &list);
	/** Removes the items with greater values. */
	void RemoveAboveValue(int32_t value);
	/** Removes the items with lesser values. */
	void RemoveBelowValue(int32_t value);
	/** Removes the items with values between these two, which don't belong to it. */
	void RemoveBetweenValue(int32_t start, int32_t end);
	/** Removes the items with this value. */
	void RemoveValue(int32_t value);
	/** Removes so many items from the beginning of the list's order. */
	void RemoveTop(int32_t count);
	/** Removes so many items from the end of the list's order. */
	void RemoveBottom(int32_t count);
	/** Removes the items that another list has. */
	void RemoveList(AIAbstractList &list);
	/** Keeps only the items with greater values. */
	void KeepAboveValue(int32_t value);
	/** Keeps only the items with lesser values. */
	void KeepBelowValue(int32_t value);
	/** Keeps only the items with values between these two, which don't belong to it. */
	void KeepBetweenValue(int32_t start, int32_t end);
	/** Keeps only the items with this value. */
	void KeepValue(int32_t value);
	/** Keeps only so many items from the beginning of the list's order. */
	void KeepTop(int32_t count);
	/** Keeps only so many items from the end of the list's order. */
	void KeepBottom(int32_t count);
	/** Keeps only the items that another list has, too. */
	void KeepList(AIAbstractList &list);
	/** `list[item]` is the value of an item, which must be in the list. */
	int32_t _get(ScrVM *v);
	/** `foreach` goes through the items in the list's order. */
	int32_t _nexti(ScrVM *v);
	/**
	 * Sets all values: `list.Valuate(AITown.GetDistanceManhattanToTile, tile)` calls the function with each item and
	 * the other arguments. It must give back an integer or a bool, and can neither command anything nor change the
	 * list.
	 */
	int32_t Valuate(ScrVM *v);

	/* Gives an item the value 0, unless it is there already. */
	void AddItem(int32_t item);
	void RemoveItem(int32_t item);
	/* Before so many are added: a script error when the script would hold too much memory. */
	static void CheckRoomFor(size_t items);

private:
	using Pair = SortedPairs::Pair;

	Pair Turned(const Pair &pair) const;
	const SortedPairs &GetOrder();
	bool IsWalking() const { return !this->finished && !this->items.IsEmpty(); }
	void Step();
	void StepPast(int32_t item);
	void EndWalk();
	template <class Condition>
	void RemoveIf(const Condition &condition);
	template <class Condition>
	bool WaitsAt(const Condition &condition) const;
	template <class Condition>
	void StepPastAll(const Condition &condition);
	template <class Condition>
	void DropAll(const Condition &condition);
	void Cut(int64_t place, bool remove_before);

	SortedPairs items;    ///< each with its value
	SortedPairs by_value; ///< values, each with an item: all of them, or none before somebody needs this order
	SorterType sorter = SORT_BY_VALUE;
	bool ascending = SORT_DESCENDING;

	/* The walk. What comes next is always in the list, until the walk is at the end. */
	bool begun = false;
	bool finished = true;
	bool at_end = false; ///< nothing comes after the item given back last
	Pair next{};         ///< an item with its value

	uint32_t change_count = 0; ///< tells whether a valuator has changed the list
};

/** A list that the script fills itself. */
class AIList : public AIAbstractList {
public:
	static const ApiClass script_class;

	/** An empty list. */
	AIList() = default;

	/** Adds an item with a value; changes the value when the item is there. */
	void AddItem(int32_t item, int32_t value);
	/** Changes the value of an item that is in the list. */
	void ChangeItem(int32_t item, int32_t value);
	/** Removes an item. */
	void RemoveItem(int32_t item);
	/** `list[item] = value` adds an item or changes its value, which must be an integer. */
	int32_t _set(ScrVM *v);
};
