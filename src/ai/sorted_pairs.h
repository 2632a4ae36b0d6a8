/**
 * Pairs of numbers in ascending order, of which the lists of scripts are made.
 *
 * A list can hold all land of a map, so a pair takes eight bytes of the script's memory and little more. Invariant: the
 * pairs lie side by side in blocks, the blocks follow each other in order, and none is empty.
 */
#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <utility>

#include "script/scrmem.h"

class SortedPairs {
public:
	struct Pair {
		int32_t first;
		int32_t second;

		auto operator<=>(const Pair &) const = default;
	};

	size_t GetSize() const { return this->size; }
	bool IsEmpty() const { return this->size == 0; }
	void Clear() { *this = {}; }
	/**
	 * Takes the pairs of another, each with its numbers exchanged, in place of what was there. False, and empty, when
	 * sorting them needs more memory than a script may hold.
	 */
	bool AssignExchanged(const SortedPairs &other);

	/** The pair must not be there yet. */
	void Insert(const Pair &pair);
	/** The pair must be there. */
	void Erase(const Pair &pair);
	/** Gives a pair another second number. Only where no two have the same first one. */
	void Change(int32_t first, int32_t second) { const_cast<Pair *>(this->Find(first))->second = second; }
	template <class Condition>
	void EraseIf(const Condition &condition)
	{
		scrvector<Block> old = std::exchange(this->blocks, {});
		this->size = 0;
		for (Block &block : old) {
			for (const Pair &pair : block) {
				if (!condition(pair)) this->Append(pair);
			}
			block = {}; // its memory may be needed
		}
	}
	/**
	 * Gives all pairs to `visit`, which may change the second number, until that returns false. Only where no two have
	 * the same first one.
	 */
	template <class Visit>
	bool ChangeEach(const Visit &visit)
	{
		for (Block &block : this->blocks) {
			for (Pair &pair : block) {
				if (!visit(pair.first, pair.second)) return false;
			}
		}
		return true;
	}
	/** Visits all pairs; Change() is allowed meanwhile. */
	template <class Visit>
	void ForEach(const Visit &visit) const
	{
		for (const Block &block : this->blocks) {
			for (const Pair &pair : block) visit(pair);
		}
	}

	/* The pointers below are null when there is no such pair, and hold until pairs come or go. */

	/** The first pair with this first number. */
	const Pair *Find(int32_t first) const;
	/** The pair at a place. */
	const Pair *At(size_t place) const;
	/** The next one that is greater. */
	const Pair *After(const Pair &pair) const;
	/** The last one that is less. */
	const Pair *Before(const Pair &pair) const;

private:
	static constexpr size_t BLOCK_SIZE = 512;
	using Block = scrvector<Pair>;

	void Append(const Pair &pair);
	bool Distribute(const SortedPairs &other);

	scrvector<Block> blocks;
	size_t size = 0;
	mutable size_t last_found = 0; ///< a block: whoever looks for many numbers mostly does so in their order
};
