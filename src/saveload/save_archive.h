/**
 * Writes chunks into memory, in the form of savegames.
 *
 * A chunk is its name, a byte for its type, and either its length and its body, or objects, each behind its length.
 */
#pragma once

#include "saveload/byte_buffer.h"
#include "saveload/chunk.h"
#include "saveload/payload.h"

class SaveArchive final : public SaveListener {
public:
	/** Other versions have their own fields; what else was different then is not known here. */
	explicit SaveArchive(Payload &payload, const SavegameVersion &version = {})
		: SaveListener(false, version), payload(payload)
	{
	}

	void Save(const ChunkTable &table);
	/** Nothing follows. */
	void End();

	void Field(const SaveLoad &row, void *address) override;
	void Number(const char *name, int number, FileType type, int64_t &value) override;
	void Text(const char *name, std::string &text) override;
	void Reference(const char *name, int number, ReferenceKind kind, uint32_t value) override;
	void Gap(size_t bytes) override;
	void Bytes(std::span<uint8_t> bytes) override;
	void Chunk(const ChunkHandler &chunk) override;
	void SetArrayIndex(unsigned index) override;
	/** Behind what the chunk's procedure has told. */
	void EndChunk();

private:
	void Put(uint64_t value, int bytes);
	void EndElement();
	/** Hands the element on. */
	void Flush();
	void FlushWhenFull();

	Payload &payload;
	ChunkType type = CH_RIFF;
	size_t body = 0;    ///< where the chunk's body begins
	int index = -1;     ///< of the object that is told now
	int next_index = 0; ///< of the next object in the file
	ByteBuffer element; ///< that object; of a chunk without objects, what isn't in the payload yet
	ByteBuffer head;    ///< the lengths before it
};
