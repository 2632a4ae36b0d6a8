/** Giving out, taking back and moving together the blocks of pictures. */
#include "gfx/sprite_arena.h"

#include <algorithm>
#include <cstring>

// Hands out blocks by walking from length word to length word and taking the first free one that
// is large enough. Free() only marks a block; free neighbours are joined later, when the search in
// Allocate() comes by. Compact() closes the gaps, which changes addresses that were given out.
// Reset() must come before all of these.
void SpriteArena::Reset(size_t bytes)
{
	if (this->memory == nullptr) {
		this->words = bytes / sizeof(uint32_t);
		this->memory = std::make_unique_for_overwrite<uint32_t[]>(this->words);
	}
	this->memory[0] = static_cast<uint32_t>(this->Size() - sizeof(uint32_t)) | FREE;
	*this->End() = 0;
	this->first_free = this->memory.get();
	this->in_use = 0;
}

void *SpriteArena::Allocate(size_t size)
{
	// Room for the length word, rounded up to a multiple of 4: 5 bytes need 12.
	const size_t needed = (size + sizeof(uint32_t) + 3) & ~size_t{3};
	for (uint32_t *block = this->first_free; *block != 0; block = Next(block)) {
		if ((*block & FREE) == 0) {
			if (block == this->first_free) this->first_free = Next(block);
			continue;
		}
		while ((*Next(block) & FREE) != 0) *block += LengthOf(Next(block)); // free neighbours become one

		const uint32_t length = LengthOf(block);
		if (length < needed) continue;
		*block = static_cast<uint32_t>(needed);
		// Next() already uses the shortened length, so this writes the head of what is left over.
		if (length > needed) *Next(block) = static_cast<uint32_t>(length - needed) | FREE;
		this->in_use += needed;
		return block + 1;
	}
	return nullptr;
}

void SpriteArena::Free(void *data)
{
	uint32_t *block = static_cast<uint32_t *>(data) - 1;
	this->in_use -= *block;
	*block |= FREE;
	this->first_free = std::min(this->first_free, block);
}

void SpriteArena::Compact(std::span<void **> used)
{
	uint32_t *to = this->memory.get();
	for (void **data : used) {
		const uint32_t *block = static_cast<uint32_t *>(*data) - 1;
		// Old and new place overlap when a block moves by less than its length.
		std::memmove(to, block, LengthOf(block));
		*data = to + 1;
		to = Next(to);
	}
	this->first_free = to;
	if (to != this->End()) *to = static_cast<uint32_t>((this->End() - to) * sizeof(uint32_t)) | FREE;
}
