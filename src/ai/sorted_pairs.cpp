#include "ai/sorted_pairs.h"

#include <algorithm>

using Pair = SortedPairs::Pair;

/* For ScrAccount::Delay. */
static constexpr int FIND_DELAY = 4;
static constexpr int CHANGE_DELAY = 10;
static constexpr int APPEND_DELAY = 1;

/* How blocks compare with a pair. */
static constexpr auto FIRST_PAIR = [](const auto &block) { return block.front(); };
static constexpr auto LAST_PAIR = [](const auto &block) { return block.back(); };

/** Adds a pair that is greater than all others. */
void SortedPairs::Append(const Pair &pair)
{
	_scr_account->Delay(APPEND_DELAY);
	if (this->blocks.empty() || this->blocks.back().size() == BLOCK_SIZE) this->blocks.emplace_back();
	this->blocks.back().push_back(pair);
	this->size++;
}

void SortedPairs::Assign(scrvector<Pair> pairs)
{
	this->Clear();
	_scr_account->Delay(CHANGE_DELAY * static_cast<int64_t>(pairs.size()));
	std::ranges::sort(pairs, {}, [](const Pair &pair) {
		return int64_t{pair.first} << 32 | (static_cast<uint32_t>(pair.second) ^ 0x8000'0000);
	});
	for (const Pair &pair : pairs) this->Append(pair);
}

void SortedPairs::Insert(const Pair &pair)
{
	/* Most lists are filled in ascending order, which leaves no gaps. */
	if (this->blocks.empty() || this->blocks.back().back() < pair) return this->Append(pair);
	_scr_account->Delay(CHANGE_DELAY);
	auto block = std::ranges::lower_bound(this->blocks, pair, {}, LAST_PAIR);
	if (block->size() == BLOCK_SIZE) {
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
	_scr_account->Delay(CHANGE_DELAY);
	const auto block = std::ranges::lower_bound(this->blocks, pair, {}, LAST_PAIR);
	block->erase(std::ranges::lower_bound(*block, pair));
	if (block->empty()) this->blocks.erase(block);
	this->size--;
}

const Pair *SortedPairs::Find(int32_t first) const
{
	const Pair least{first, INT32_MIN};
	if (this->blocks.empty() || this->blocks.back().back() < least) return nullptr;
	_scr_account->Delay(FIND_DELAY);
	const auto block = std::ranges::lower_bound(this->blocks, least, {}, LAST_PAIR);
	const auto pair = std::ranges::lower_bound(*block, least);
	return pair->first == first ? &*pair : nullptr;
}

const Pair *SortedPairs::At(size_t place) const
{
	if (place >= this->size) return nullptr;
	/* The last ones are often asked for, and thousands of blocks may lie before them. */
	const size_t places_behind = this->size - place;
	if (places_behind <= this->blocks.back().size()) return &*(this->blocks.back().end() - places_behind);
	for (const Block &block : this->blocks) {
		if (place < block.size()) return &block[place];
		place -= block.size();
	}
	return nullptr;
}

const Pair *SortedPairs::After(const Pair &pair) const
{
	_scr_account->Delay(FIND_DELAY);
	const auto block = std::ranges::upper_bound(this->blocks, pair, {}, LAST_PAIR);
	return block == this->blocks.end() ? nullptr : &*std::ranges::upper_bound(*block, pair);
}

const Pair *SortedPairs::Before(const Pair &pair) const
{
	_scr_account->Delay(FIND_DELAY);
	const auto next = std::ranges::lower_bound(this->blocks, pair, {}, FIRST_PAIR);
	if (next == this->blocks.begin()) return nullptr;
	const Block &block = *(next - 1);
	return &*(std::ranges::lower_bound(block, pair) - 1);
}
