/**
 * Reads chunks from memory.
 *
 * The file may come from anybody. Invariants: nothing is read beyond the end of the element that is loaded; links are
 * kept apart and set when all chunks are read, so until then all objects can be destroyed in any order.
 */
#pragma once

#include <vector>

#include "saveload/chunk.h"
#include "saveload/payload.h"

class LoadArchive final : public Archive {
public:
	/** The payload must stay. */
	explicit LoadArchive(const Payload &payload, const SavegameVersion &version = {}, bool only_shared = false)
		: Archive(true, only_shared, version), payload(payload)
	{
	}

	/**
	 * Finds all chunks; refuses unknown ones and wrong lengths. The running game is not touched. What follows the
	 * end means nothing.
	 */
	void FindChunks();
	/** Loads what was found, in the order of `_chunk_handlers`, and sets the links. */
	void LoadChunks();

	void Part(const char *, int) override {}
	void Field(const SaveLoad &row, void *address) override;
	void Number(const char *name, int number, FileType type, int64_t &value) override;
	void Text(const char *name, std::string &text) override;
	void Gap(size_t bytes) override;
	void Bytes(std::span<uint8_t> bytes) override;
	void Chunk(const ChunkHandler &) override {}
	void SetArrayIndex(unsigned) override {}
	std::optional<unsigned> IterateArray() override;
	size_t BytesLeft() const override { return this->end - this->position; }
	void TakeMemory(size_t bytes) override;

private:
	struct FoundChunk {
		const ChunkHandler *handler;
		size_t begin;
		size_t end;
	};
	/** A place in an object where a link, or one more link of a list, belongs. */
	struct Link {
		void *address;
		uint32_t value;
		ReferenceKind kind;
		bool is_list;
	};

	void LoadChunk(const FoundChunk &found);
	int64_t Get(FileType type, bool is_lowest_first = false);
	uint32_t GetReference(FileType type);
	size_t GetGamma();
	void Skip(size_t bytes);
	void SetLinks();

	const Payload &payload;
	size_t position = 0;
	size_t end = 0; ///< of the element that is read, or of the chunk
	std::vector<FoundChunk> chunks;
	const FoundChunk *chunk = nullptr; ///< the one that is read
	unsigned next_index = 0;
	std::vector<Link> links;
	size_t memory = 0; ///< taken by records
};
