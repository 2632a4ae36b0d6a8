#include "ai/sorted_pairs.h"

#include <algorithm>

using Pair = SortedPairs::Pair;

/* How blocks compare with a pair. */
static constexpr auto FIRST_PAIR = [](const auto &block) { return block.front(); };
static constexpr auto LAST_PAIR = [](const auto &block) { return block.back(); };

void SortedPairs::Insert(const Pair &pair)
{
	auto block = std::ranges::lower_bound(this->blocks, pair, {}, LAST_PAIR);
	if (block == this->blocks.end()) {
		/* Most lists are filled in ascending order, which leaves no gaps. */
		if (this->blocks.empty() || this->blocks.back().size() == BLOCK_SIZE) this->blocks.emplace_back();
		block = this->blocks.end() - 1;
	} else if (block->size() == BLOCK_SIZE) {
		const auto middle = block->begin() + BLOCK_SIZE / 2;
		Block lower(block->begin(), middle);
		block->erase(block->begin(), middle);
		block = this->blocks.insert(block, std::move(lower));
		if (block->back() < pair) ++block;
	}
	block->insert(std::ranges::lower_bound(*block, pair), pair);
	this->size++;
}

void SortedPairs::Erase(const Pair &pair)
{
	const auto block = std::ranges::lower_bound(this->blocks, pair, {}, LAST_PAIR);
	block->erase(std::ranges::lower_bound(*block, pair));
	if (block->empty()) this->blocks.erase(block);
	this->size--;
}

const Pair *SortedPairs::Find(int32_t first) const
{
	const Pair least{first, INT32_MIN};
	const auto block = std::ranges::lower_bound(this->blocks, least, {}, LAST_PAIR);
	if (block == this->blocks.end()) return nullptr;
	const auto pair = std::ranges::lower_bound(*block, least);
	return pair->first == first ? &*pair : nullptr;
}

const Pair *SortedPairs::At(size_t place) const
{
	for (const Block &block : this->blocks) {
		if (place < block.size()) return &block[place];
		place -= block.size();
	}
	return nullptr;
}

const Pair *SortedPairs::After(const Pair &pair) const
{
	const auto block = std::ranges::upper_bound(this->blocks, pair, {}, LAST_PAIR);
	return block == this->blocks.end() ? nullptr : &*std::ranges::upper_bound(*block, pair);
}

const Pair *SortedPairs::Before(const Pair &pair) const
{
	const auto next = std::ranges::lower_bound(this->blocks, pair, {}, FIRST_PAIR);
	if (next == this->blocks.begin()) return nullptr;
	const Block &block = *(next - 1);
	return &*(std::ranges::lower_bound(block, pair) - 1);
}
