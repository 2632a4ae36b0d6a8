/**
 * What a savegame file holds behind its header, unpacked in memory.
 *
 * It grows by blocks, so that nothing is ever copied and a small machine needs no large piece of memory.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <vector>

class Payload {
public:
	static constexpr size_t BLOCK_SIZE = 0x20000;

	size_t Size() const { return this->size; }

	void Append(std::span<const uint8_t> bytes)
	{
		while (!bytes.empty()) {
			const size_t used = this->size % BLOCK_SIZE;
			if (used == 0) this->blocks.push_back(std::make_unique_for_overwrite<Block>());
			const size_t length = std::min(bytes.size(), BLOCK_SIZE - used);
			std::memcpy(this->blocks.back()->data() + used, bytes.data(), length);
			this->size += length;
			bytes = bytes.subspan(length);
		}
	}

	/** The byte must be there, like those that are read. */
	uint8_t operator[](size_t position) const { return (*this->blocks[position / BLOCK_SIZE])[position % BLOCK_SIZE]; }

	void Read(size_t position, std::span<uint8_t> bytes) const
	{
		while (!bytes.empty()) {
			const size_t used = position % BLOCK_SIZE;
			const size_t length = std::min(bytes.size(), BLOCK_SIZE - used);
			std::memcpy(bytes.data(), this->blocks[position / BLOCK_SIZE]->data() + used, length);
			position += length;
			bytes = bytes.subspan(length);
		}
	}

	void Replace(size_t position, std::span<const uint8_t> bytes)
	{
		for (uint8_t byte : bytes) {
			(*this->blocks[position / BLOCK_SIZE])[position % BLOCK_SIZE] = byte;
			position++;
		}
	}

	/** What is there from a position on, as far as it lies in one piece. */
	std::span<const uint8_t> GetPiece(size_t position) const
	{
		const size_t used = position % BLOCK_SIZE;
		const size_t length = std::min(BLOCK_SIZE - used, this->size - position);
		return std::span(*this->blocks[position / BLOCK_SIZE]).subspan(used, length);
	}

private:
	using Block = std::array<uint8_t, BLOCK_SIZE>;

	std::vector<std::unique_ptr<Block>> blocks;
	size_t size = 0;
};
