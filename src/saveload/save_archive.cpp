/*
 * Turns the chunks of a table into one run of bytes in the payload. Values gather in `element`
 * first, because an object's length stands before it and is known only when the next object or the
 * chunk's end closes it. A chunk without objects may go to the payload piece by piece, and its
 * length is filled in afterwards. `End` must come last, after all tables.
 */
#include "saveload/save_archive.h"

#include <cstring>

#include "base/log.h"

/** Where the bytes of a chunk without objects are handed on. */
static constexpr size_t ENOUGH = 4096;

static size_t GammaSize(size_t value) { return 1 + (value >= 0x80) + (value >= 0x4000) + (value >= 0x200000); }

/** Lengths are told by the first byte's highest bits. */
static void PutGamma(ByteBuffer &buffer, size_t value)
{
	// The marks leave 7, 14, 21 and 28 bits for the value: 300 takes two bytes and becomes 0x812C.
	constexpr uint32_t LENGTH_BITS[] = {0, 0x8000, 0xC00000, 0xE0000000};
	if (value >= 1 << 28) SlErrorCorrupt("Invalid chunk size");
	const size_t size = GammaSize(value);
	buffer.Put(value | LENGTH_BITS[size - 1], static_cast<int>(size));
}

void SaveArchive::Save(const ChunkTable &table)
{
	for (const ChunkHandler &chunk : table) {
		if (!chunk.IsIn(this->Version())) continue;
		DEBUG(sl, 2, "Saving chunk %s", chunk.id.ToText().c_str());
		SaveChunk(chunk, *this);
		this->EndChunk();
	}
}

void SaveArchive::End()
{
	// Four zero bytes stand where the next chunk's name would be.
	this->Put(0, 4);
	this->Flush();
}

void SaveArchive::Chunk(const ChunkHandler &chunk)
{
	this->type = chunk.type;
	this->index = -1;
	this->next_index = 0;
	this->Put(chunk.id.value, 4);
	if (chunk.type == CH_RIFF) {
		this->Put(0, 4); // the length comes at the end
	} else {
		this->Put(chunk.type, 1);
	}
	this->Flush();
	this->body = this->payload.Size();
}

void SaveArchive::EndChunk()
{
	if (this->type != CH_RIFF) {
		// The last object has no successor to close it. The zero behind it ends the chunk, which
		// is why lengths of objects are stored plus one.
		this->EndElement();
		PutGamma(this->element, 0);
	}
	this->Flush();
	if (this->type != CH_RIFF) return;

	const size_t length = this->payload.Size() - this->body;
	if (length >= 1 << 28) SlErrorCorrupt("Invalid chunk size");
	// The upper four of the 28 bits go to the top, and the low half of the first byte stays zero:
	// 0x1234567 becomes 0x10234567.
	const uint32_t head = (length & 0xFFFFFF) | (length >> 24) << 28;
	const std::array<uint8_t, 4> bytes = {static_cast<uint8_t>(head >> 24), static_cast<uint8_t>(head >> 16),
		static_cast<uint8_t>(head >> 8), static_cast<uint8_t>(head)};
	this->payload.Replace(this->body - bytes.size(), bytes);
}

void SaveArchive::SetArrayIndex(unsigned index)
{
	this->EndElement();
	this->index = static_cast<int>(index);
}

void SaveArchive::EndElement()
{
	if (this->index < 0) return;
	this->head.Clear();
	if (this->type == CH_ARRAY) {
		// Places are counted, not named, so indices must rise: after object 0, object 3 gets two
		// ones before it.
		for (; this->next_index < this->index; this->next_index++) PutGamma(this->head, 1); // an empty place
		this->next_index++;
		PutGamma(this->head, this->element.Size() + 1);
	} else {
		PutGamma(this->head, this->element.Size() + GammaSize(this->index) + 1);
		PutGamma(this->head, this->index);
	}
	this->payload.Append(this->head.Get());
	this->Flush();
	this->index = -1;
}

void SaveArchive::Flush()
{
	this->payload.Append(this->element.Get());
	this->element.Clear();
}

void SaveArchive::FlushWhenFull()
{
	// Objects wait whatever their size, since their length must go first.
	if (this->element.Size() >= ENOUGH && this->type == CH_RIFF) this->Flush();
}

void SaveArchive::Put(uint64_t value, int bytes)
{
	this->element.Put(value, bytes);
	this->FlushWhenFull();
}

void SaveArchive::Field(const SaveLoad &row, void *address)
{
	const int size = FileTypeSize(row.file);
	if (row.memory == MemoryType::NONE || size == 0) return SaveListener::Field(row, address);
	WithMemoryType(row.memory, [&](auto value) {
		for (int i = 0; i < row.count; i++) {
			std::memcpy(&value, static_cast<const uint8_t *>(address) + i * sizeof(value), sizeof(value));
			this->element.Put(static_cast<uint64_t>(value), size);
		}
	});
	this->FlushWhenFull();
}

void SaveArchive::Number(const char *, int, FileType type, int64_t &value) { this->Put(value, FileTypeSize(type)); }
void SaveArchive::Reference(const char *, int, ReferenceKind, uint32_t value) { this->Put(value, 4); }

void SaveArchive::Text(const char *, std::string &text)
{
	PutGamma(this->element, text.size());
	this->element.PutText(text);
}

void SaveArchive::Gap(size_t bytes) { this->element.PutZeros(bytes); }

/** Only chunks without objects have so many bytes. */
void SaveArchive::Bytes(std::span<uint8_t> bytes)
{
	// What was gathered earlier must come before these bytes, which bypass `element`.
	this->Flush();
	this->payload.Append(bytes);
}
