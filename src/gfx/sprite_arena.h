/**
 * The memory of loaded pictures: one piece of fixed size, so that pictures never take more than the player allows.
 *
 * It is a row of blocks, each behind a word with its length in bytes, a multiple of 4. The two low bits of that word
 * are set in a free block; a word of 0 ends the row.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

class SpriteArena {
public:
	/** Takes the memory the first time; later only forgets what is in it. */
	void Reset(size_t bytes);

	/** Null when no free block is large enough. */
	void *Allocate(size_t size);
	void Free(void *data);

	/** Moves everything to the front, so that the free memory is one block; the pointers, in rising order, follow. */
	void Compact(std::span<void **> used);

	size_t Size() const { return this->words * sizeof(uint32_t); }
	size_t InUse() const { return this->in_use; }

private:
	static constexpr uint32_t FREE = 3;

	uint32_t *End() { return &this->memory[this->words - 1]; }
	static uint32_t LengthOf(const uint32_t *block) { return *block & ~FREE; }
	static uint32_t *Next(uint32_t *block) { return block + LengthOf(block) / sizeof(uint32_t); }

	std::unique_ptr<uint32_t[]> memory;
	size_t words = 0;               ///< its length
	uint32_t *first_free = nullptr; ///< no free block lies before this one
	size_t in_use = 0;              ///< bytes of blocks that hold something
};
