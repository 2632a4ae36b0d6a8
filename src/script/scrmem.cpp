#include "script/scrmem.h"

#include <cstdint>
#include <cstdlib>

#include "base/log.h"

namespace {

ScrAccount _unowned; // blocks that belong to no engine, such as the engines themselves
ptrdiff_t _total = 0;

/**
 * New memory is found, filled, and given back one day. The system takes large blocks back at once, and clears the next
 * ones page by page.
 */
void BookDelay(size_t bytes)
{
	constexpr int64_t BLOCK = 12;
	constexpr size_t LARGE = 1 << 20;
	constexpr size_t BYTES_IN_AN_INSTRUCTION = 256;
	constexpr size_t LARGE_BYTES_IN_AN_INSTRUCTION = 4;
	_scr_account->Delay(BLOCK + static_cast<int64_t>(
									bytes / (bytes < LARGE ? BYTES_IN_AN_INSTRUCTION : LARGE_BYTES_IN_AN_INSTRUCTION)));
}

void Book(ptrdiff_t bytes)
{
	_total += bytes;
	ScrAccount &account = *_scr_account;
	account.memory_used += bytes;
	if (account.memory_used > account.memory_limit) account.alarm = true;

	/* The system clears memory that it gives for the first time, page by page. */
	constexpr int FRESH_BYTES_IN_AN_INSTRUCTION = 8;
	if (account.memory_used > account.most_memory_used) {
		account.Delay((account.memory_used - account.most_memory_used) / FRESH_BYTES_IN_AN_INSTRUCTION);
		account.most_memory_used = account.memory_used;
	}
}

/**
 * Scripts make and drop small objects all the time: some of the blocks that were given back lie ready here, by size.
 * A block of this kind is as long as its size rounded up.
 */
class SmallBlocks {
public:
	static constexpr size_t Round(size_t size) { return IsSmall(size) ? (size + STEP - 1) / STEP * STEP : size; }

	/** Null when none lies ready. */
	void *Take(size_t size)
	{
		if (!IsSmall(size)) return nullptr;
		Pile &pile = this->piles[(size - 1) / STEP];
		if (pile.top == nullptr) return nullptr;
		pile.count--;
		return std::exchange(pile.top, pile.top->next);
	}

	/** False when enough of them lie ready. */
	bool Keep(void *block, size_t size)
	{
		if (!IsSmall(size) || block == nullptr) return false;
		Pile &pile = this->piles[(size - 1) / STEP];
		if (pile.count == MAX_COUNT) return false;
		pile.count++;
		pile.top = new (block) Block{pile.top};
		return true;
	}

private:
	static constexpr size_t STEP = 16;
	static constexpr size_t LARGEST = 256;
#ifdef __SANITIZE_ADDRESS__
	static constexpr uint32_t MAX_COUNT = 0; // it sees who uses a block that was given back
#else
	static constexpr uint32_t MAX_COUNT = 64;
#endif

	static constexpr bool IsSmall(size_t size) { return size - 1 < LARGEST; } // nothing isn't small

	struct Block {
		Block *next;
	};
	struct Pile {
		Block *top = nullptr;
		uint32_t count = 0;
	};
	Pile piles[LARGEST / STEP];
};
SmallBlocks _small_blocks;

void *Checked(void *block, size_t size)
{
	if (block == nullptr && size != 0) error("Out of memory. Cannot allocate %zu bytes for a script", size);
	return block;
}

} // namespace

ScrAccount *_scr_account = &_unowned;

void *scr_vm_malloc(size_t size)
{
	Book(static_cast<ptrdiff_t>(size));
	BookDelay(size);
	if (void *block = _small_blocks.Take(size)) return block;
	return Checked(std::malloc(SmallBlocks::Round(size)), size);
}

void *scr_vm_realloc(void *block, size_t old_size, size_t size)
{
	Book(static_cast<ptrdiff_t>(size) - static_cast<ptrdiff_t>(old_size));
	return Checked(std::realloc(block, SmallBlocks::Round(size)), size);
}

void scr_vm_free(void *block, size_t size)
{
	Book(-static_cast<ptrdiff_t>(size));
	if (!_small_blocks.Keep(block, size)) std::free(block);
}

size_t ScrMemoryInUse() { return static_cast<size_t>(_total); }
