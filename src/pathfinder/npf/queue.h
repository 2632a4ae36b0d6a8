/**
 * A binary heap: what has the lowest priority comes out first. Among equals, newer items rise above older ones.
 *
 * Invariant: each item in it knows its slot, so that taking one out of the middle needs no search. An item has a
 * `queue_slot`, which is 0 outside of the queue.
 */
#pragma once

#include <cstddef>
#include <vector>

template <class Item>
class BinaryHeapT {
public:
	static constexpr size_t CAPACITY = 102'400;

	size_t Size() const { return this->slots.size() - 1; }
	/** Items that are still in it may be gone already. */
	void Clear() { this->slots.resize(1); }

	/** A full heap takes nothing more. */
	void Push(Item &item, int priority)
	{
		if (this->Size() == CAPACITY) return;
		this->slots.emplace_back();
		size_t slot = this->Size();
		for (; slot > 1 && priority <= this->slots[slot / 2].priority; slot /= 2) this->Move(slot / 2, slot);
		this->Put({&item, priority}, slot);
	}

	/** Null when it is empty. */
	Item *Pop()
	{
		if (this->Size() == 0) return nullptr;
		Item *const first = this->slots[1].item;
		this->Delete(*first);
		return first;
	}

	/** Does nothing for an item that isn't in it. */
	void Delete(Item &item)
	{
		const size_t gap = item.queue_slot;
		if (gap == 0) return;
		item.queue_slot = 0;
		const HeapItem last = this->slots.back();
		this->slots.pop_back();
		if (gap < this->slots.size()) this->Fill(gap, last);
	}

private:
	struct HeapItem {
		Item *item = nullptr;
		int priority = 0;
	};

	void Put(const HeapItem &heap_item, size_t slot)
	{
		this->slots[slot] = heap_item;
		heap_item.item->queue_slot = slot;
	}
	void Move(size_t from, size_t to) { this->Put(this->slots[from], to); }

	/** The item rises past dearer ones, or sinks past cheaper and equal ones. */
	void Fill(size_t gap, const HeapItem &filler)
	{
		size_t slot = gap;
		for (; slot > 1 && filler.priority < this->slots[slot / 2].priority; slot /= 2) this->Move(slot / 2, slot);
		while (slot >= gap) {
			const size_t child = this->GetChildAbove(slot, filler.priority);
			if (child == slot) break;
			this->Move(child, slot);
			slot = child;
		}
		this->Put(filler, slot);
	}

	/** The child that belongs above an item of this priority; the slot itself when there is none. */
	size_t GetChildAbove(size_t slot, int priority) const
	{
		size_t best = slot;
		for (size_t child = 2 * slot; child <= 2 * slot + 1 && child < this->slots.size(); child++) {
			if (priority < this->slots[child].priority) continue;
			best = child;
			priority = this->slots[child].priority;
		}
		return best;
	}

	std::vector<HeapItem> slots{1}; ///< from 1 on, so that the children of n are 2n and 2n + 1
};
