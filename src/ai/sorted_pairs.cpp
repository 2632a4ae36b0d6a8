/*
 * Keeps pairs sorted in blocks of at most 512, so that an insertion or removal shifts the pairs of
 * one block and at most the row of blocks besides. A search by number bisects the blocks by their
 * last or first pairs, then the block it has picked. Pairs that come in order go to the end
 * through Append(); AssignExchanged() sorts short lists by comparison and leaves long ones to
 * Distribute(). Find() remembers its last block but tests it before each use, so changes need not
 * reset it.
 */
#include "ai/sorted_pairs.h"

#include <algorithm>
#include <numeric>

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
	if (this->blocks.empty() || this->blocks.back().size() == BLOCK_SIZE) {
		this->blocks.emplace_back();
		// The first block grows as it fills, so a short list stays small; later ones get room for
		// all 512 pairs at once.
		if (this->blocks.size() > 1) this->blocks.back().reserve(BLOCK_SIZE);
	}
	this->blocks.back().push_back(pair);
	this->size++;
}

bool SortedPairs::AssignExchanged(const SortedPairs &other)
{
	constexpr size_t MANY = 10'000;
	// Emptied before `other` is read, so the two must be different objects.
	this->Clear();
	_scr_account->Delay(CHANGE_DELAY * static_cast<int64_t>(other.size));
	if (other.size >= MANY) return this->Distribute(other);

	scrvector<Pair> pairs;
	pairs.reserve(other.size);
	other.ForEach([&](const Pair &pair) { pairs.push_back({pair.second, pair.first}); });
	// One signed 64-bit key orders both numbers: the second one fills the lower half with its sign
	// bit flipped. So -1 becomes 0x7FFFFFFF and 0 becomes 0x80000000, and -1 still comes first.
	std::ranges::sort(pairs, {}, [](const Pair &pair) {
		return int64_t{pair.first} << 32 | (static_cast<uint32_t>(pair.second) ^ 0x8000'0000);
	});
	for (const Pair &pair : pairs) this->Append(pair);
	return true;
}

/**
 * The same for many pairs: each goes at once to where the upper half of its new first number belongs, and before that,
 * where they differ by more, to where the lower half does. Pairs that are alike keep their order, in which the other
 * numbers ascend. So a list of all land is sorted in a fraction of a tick.
 */
bool SortedPairs::Distribute(const SortedPairs &other)
{
	constexpr int HALF = 16;
	int32_t least = INT32_MAX, greatest = INT32_MIN;
	other.ForEach([&](const Pair &pair) {
		least = std::min(least, pair.second);
		greatest = std::max(greatest, pair.second);
	});
	// Unsigned, so that even the span from INT32_MIN to INT32_MAX fits. Above a least number of
	// -5, 70000 becomes 70005: upper half 1, lower half 4469.
	const auto above_least = [least](int32_t number) {
		return static_cast<uint32_t>(number) - static_cast<uint32_t>(least);
	};
	const auto lower_half = [&](const Pair &pair) { return above_least(pair.first) & ((1 << HALF) - 1); };
	const auto upper_half = [&](const Pair &pair) { return above_least(pair.first) >> HALF; };
	const auto distribute = [](const auto &visit_all, const auto &half, const auto &put) {
		// Counts are stored one entry further on, so the sums tell where the first pair of each
		// half goes. Halves 2, 0, 2 give the sums 0, 1, 1, 3, and their pairs go to places 1, 0
		// and 2.
		scrvector<uint32_t> places((1 << HALF) + 1);
		visit_all([&](const Pair &pair) { places[half(pair) + 1]++; });
		std::partial_sum(places.begin(), places.end(), places.begin());
		visit_all([&](const Pair &pair) { put(places[half(pair)]++, pair); });
	};

	const bool is_wide = above_least(greatest) >> HALF != 0;
	// The pairs of `other`, the new blocks and `half_sorted` exist at the same time. Nothing has
	// been added yet, so the list stays empty on failure.
	if (is_wide && 3 * other.size * sizeof(Pair) > static_cast<size_t>(_scr_account->memory_limit)) return false;

	_scr_account->Delay(APPEND_DELAY * static_cast<int64_t>(other.size));
	this->size = other.size;
	// Every block but the last must be full, as `put` finds the block by division: 10,000 pairs
	// make 19 blocks of 512 and one of 272.
	for (size_t left = this->size; left > 0; left -= this->blocks.back().size()) {
		this->blocks.emplace_back(std::min(left, BLOCK_SIZE));
	}
	const auto put = [this](size_t place, const Pair &pair) {
		this->blocks[place / BLOCK_SIZE][place % BLOCK_SIZE] = pair;
	};
	const auto visit_other = [&other](const auto &visit) {
		other.ForEach([&](const Pair &pair) { visit(Pair{pair.second, pair.first}); });
	};
	if (!is_wide) {
		distribute(visit_other, lower_half, put);
		return true;
	}
	scrvector<Pair> half_sorted(this->size);
	distribute(visit_other, lower_half, [&](size_t place, const Pair &pair) { half_sorted[place] = pair; });
	distribute([&](const auto &visit) { std::ranges::for_each(half_sorted, visit); }, upper_half, put);
	return true;
}

void SortedPairs::Insert(const Pair &pair)
{
	/* Most lists are filled in ascending order, which leaves no gaps. */
	if (this->blocks.empty() || this->blocks.back().back() < pair) return this->Append(pair);
	_scr_account->Delay(CHANGE_DELAY);
	auto block = std::ranges::lower_bound(this->blocks, pair, {}, LAST_PAIR);
	// A full block is split into halves of 256. Inserting the lower one invalidates `block`, which
	// then points to it; a pair above its last one belongs to the upper half.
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
	// Searches read the first and last pair of any block, so none may stay empty.
	if (block->empty()) this->blocks.erase(block);
	this->size--;
}

const Pair *SortedPairs::Find(int32_t first) const
{
	const Pair least{first, INT32_MIN};
	if (this->blocks.empty() || this->blocks.back().back() < least) return nullptr;
	_scr_account->Delay(FIND_DELAY);
	// The first pair must be strictly less: otherwise the block before may end with the same first
	// number, and its pair is the one to return.
	const auto holds = [&](size_t n) {
		return n < this->blocks.size() && this->blocks[n].front() < least && least <= this->blocks[n].back();
	};
	if (!holds(this->last_found)) {
		const auto block = std::ranges::lower_bound(this->blocks, least, {}, LAST_PAIR);
		this->last_found = block - this->blocks.begin();
	}
	const auto pair = std::ranges::lower_bound(this->blocks[this->last_found], least);
	return pair->first == first ? &*pair : nullptr;
}

const Pair *SortedPairs::At(size_t place) const
{
	if (place >= this->size) return nullptr;
	/* The last ones are often asked for, and thousands of blocks may lie before them. */
	const size_t places_behind = this->size - place;
	if (places_behind <= this->blocks.back().size()) return &*(this->blocks.back().end() - places_behind);
	// Blocks differ in size after insertions and removals, so the place can't be divided.
	for (const Block &block : this->blocks) {
		if (place < block.size()) return &block[place];
		place -= block.size();
	}
	return nullptr;
}

const Pair *SortedPairs::After(const Pair &pair) const
{
	_scr_account->Delay(FIND_DELAY);
	// The pair itself need not be in the list.
	const auto block = std::ranges::upper_bound(this->blocks, pair, {}, LAST_PAIR);
	return block == this->blocks.end() ? nullptr : &*std::ranges::upper_bound(*block, pair);
}

const Pair *SortedPairs::Before(const Pair &pair) const
{
	_scr_account->Delay(FIND_DELAY);
	const auto next = std::ranges::lower_bound(this->blocks, pair, {}, FIRST_PAIR);
	if (next == this->blocks.begin()) return nullptr;
	const Block &block = *(next - 1);
	// This block begins with a lesser pair, so there is one to step back to, even when the search
	// ends behind the last.
	return &*(std::ranges::lower_bound(block, pair) - 1);
}
