/*
 * Reads a savegame in two passes over the payload. The first only walks from chunk to chunk and
 * notes where each begins and ends; the second runs the handlers in the program's own order, and
 * they call back into the archive for fields, texts and array elements. Reads advance `position`
 * through one check against `end`, which is narrowed to the element or chunk being read.
 * References are collected as addresses with numbers and become pointers only at the end, when the
 * objects they name exist.
 */
#include "saveload/load_archive.h"

#include <algorithm>
#include <cstring>
#include <list>

#include "base/log.h"
#include "base/string_func.h"
#include "saveload/container.h"
#include "saveload/old_names.h"
#include "vehicle/order.h"

/** Null for a chunk that no savegame of the version has. */
static const ChunkHandler *FindHandler(uint32_t id, const SavegameVersion &version)
{
	for (const ChunkTable *table : _chunk_handlers) {
		for (const ChunkHandler &chunk : *table) {
			// An id may stand in the tables several times with different ranges of versions, as
			// `MAP2` does, so the id alone doesn't decide.
			if (chunk.id.value == id && chunk.IsIn(version)) return &chunk;
		}
	}
	return nullptr;
}

void LoadArchive::FindChunks()
{
	this->chunks.clear();
	this->position = 0;
	this->end = this->payload.Size();
	while (const uint32_t id = static_cast<uint32_t>(this->Get(FileType::U32))) {
		const ChunkHandler *handler = FindHandler(id, this->Version());
		if (handler == nullptr) SlErrorCorrupt("Unknown chunk type");
		const auto is_same = [handler](const FoundChunk &found) { return found.handler == handler; };
		// `LoadChunks` would find only the first of two, and the other would be dropped silently.
		if (std::ranges::any_of(this->chunks, is_same)) SlErrorCorrupt("Chunk comes twice");

		const unsigned head = static_cast<unsigned>(this->Get(FileType::U8));
		if (handler->type != (head & 0xF)) SlErrorCorrupt("Invalid chunk type");
		if (handler->type == CH_RIFF) {
			// The low four bits of the head are the type; the high four are the top of a 28-bit
			// length. High bits of 1, then 0x02 and 0x0304, give 0x01020304.
			size_t length = size_t{head >> 4} << 24;
			length |= static_cast<size_t>(this->Get(FileType::U8)) << 16;
			length |= static_cast<size_t>(this->Get(FileType::U16));
			this->chunks.push_back({handler, this->position, this->position + length});
			this->Skip(length);
		} else {
			const size_t begin = this->position;
			while (const size_t length = this->GetGamma()) this->Skip(length - 1);
			// The end lies behind the closing zero, which the handler has to read too.
			this->chunks.push_back({handler, begin, this->position});
		}
	}
}

void LoadArchive::LoadChunk(const FoundChunk &found)
{
	DEBUG(sl, 2, "Loading chunk %s", found.handler->id.ToText().c_str());
	this->chunk = &found;
	this->position = found.begin;
	// In an array nothing may be read before the first `IterateArray`, which also expects
	// `position` to equal `end`.
	this->end = found.handler->type == CH_RIFF ? found.end : found.begin;
	this->next_index = 0;
	found.handler->procedure(*this);
	// A handler that reads too little, or leaves an array before its closing zero, is caught here.
	if (this->position != found.end) SlErrorCorrupt("Invalid chunk size");
}

void LoadArchive::LoadChunks()
{
	for (const ChunkTable *table : _chunk_handlers) {
		for (const ChunkHandler &handler : *table) {
			const auto found = std::ranges::find(this->chunks, &handler, &FoundChunk::handler);
			// A chunk that the file lacks is passed over, and its handler doesn't run at all.
			if (found != this->chunks.end()) this->LoadChunk(*found);
		}
	}
	this->SetLinks();
}

std::optional<unsigned> LoadArchive::IterateArray()
{
	// The previous element must have been read to its last byte, or the next length would be taken
	// from the middle of it.
	if (this->position != this->end) SlErrorCorrupt("Invalid chunk size");
	while (true) {
		// Opens the limit to the whole chunk for reading the length; two lines below it closes
		// around the new element.
		this->end = this->chunk->end;
		const size_t length = this->GetGamma();
		if (length == 0) return std::nullopt;
		this->end = this->position + length - 1;
		if (this->chunk->handler->type == CH_SPARSE_ARRAY) {
			if (length > 1) return static_cast<unsigned>(this->GetGamma());
		} else {
			// Empty elements count as well: lengths 3, 1, 2 and 0 give the numbers 0 and 2, then
			// the end. A sparse array instead carries the number inside the element.
			this->next_index++;
			if (length > 1) return this->next_index - 1;
		}
	}
}

void LoadArchive::TakeMemory(size_t bytes)
{
	// `memory` never exceeds the maximum, so the subtraction can't wrap, while a sum with a huge
	// `bytes` could.
	if (bytes > MAX_SAVEGAME_MEMORY - this->memory) SlErrorCorrupt("Too many objects");
	this->memory += bytes;
}

void LoadArchive::Skip(size_t bytes)
{
	if (bytes > this->BytesLeft()) {
		SlErrorCorrupt(this->end == this->payload.Size() ? "Unexpected end of chunk" : "Invalid chunk size");
	}
	this->position += bytes;
}

int64_t LoadArchive::Get(FileType type, bool is_lowest_first)
{
	const size_t size = FileTypeSize(type);
	const size_t from = this->position;
	this->Skip(size);
	uint64_t value = 0;
	// The highest byte comes first: 0x12 0x34 gives 0x1234, or 0x3412 with `is_lowest_first`.
	for (size_t i = 0; i < size; i++) value = value << 8 | this->payload[from + (is_lowest_first ? size - 1 - i : i)];
	switch (type) {
		// Narrowing first brings back the sign: 0xFFFF is -1 as `I16`, but 65535 as `U16`.
		case FileType::I8: return static_cast<int8_t>(value);
		case FileType::I16: return static_cast<int16_t>(value);
		case FileType::I32: return static_cast<int32_t>(value);
		default: return static_cast<int64_t>(value);
	}
}

size_t LoadArchive::GetGamma()
{
	size_t value = static_cast<size_t>(this->Get(FileType::U8));
	if (value >= 0xF0) SlErrorCorrupt("Unsupported gamma");
	// The leading one bits tell how many bytes follow, and the mask removes them with the zero
	// behind them. 0x81 0x05 has one more byte, keeps 0x01 of the first and gives 0x0105, which is
	// 261.
	const int more = (value >= 0x80) + (value >= 0xC0) + (value >= 0xE0);
	value &= 0xFF >> (more == 0 ? 0 : more + 1);
	for (int i = 0; i < more; i++) value = value << 8 | static_cast<size_t>(this->Get(FileType::U8));
	return value;
}

void LoadArchive::Bytes(std::span<uint8_t> bytes)
{
	const size_t from = this->position;
	this->Skip(bytes.size());
	this->payload.Read(from, bytes);
}

void LoadArchive::Gap(size_t bytes) { this->Skip(bytes); }
void LoadArchive::Number(const char *, int, FileType type, int64_t &value) { value = this->Get(type); }

void LoadArchive::Text(const char *, std::string &text)
{
	const size_t length = this->GetGamma();
	// Checked before the text is resized, so that a wrong length can't ask for more memory than
	// the file has bytes.
	if (length > this->BytesLeft()) SlErrorCorrupt("Invalid chunk size");
	this->TakeMemory(length);
	text.resize(length);
	this->Bytes({reinterpret_cast<uint8_t *>(text.data()), length});
	text = str_validate(text);
}

/** The number of an object plus one, or 0. */
uint32_t LoadArchive::GetReference(FileType type)
{
	const uint32_t value =
		static_cast<uint32_t>(this->Get(this->Version().IsOlderThan(69) ? FileType::U16 : FileType::U32));
	if (type != FileType::OLD_REFERENCE || !this->Version().IsOlderThan(4, 4)) return value;
	constexpr uint32_t NOTHING = 0xFFFF;
	// Old numbers count from 0, so 5 becomes 6 and 0 is free to mean nothing.
	return value == NOTHING ? 0 : value + 1;
}

void LoadArchive::Field(const SaveLoad &row, void *address)
{
	const auto add_link = [&](bool is_list) {
		this->TakeMemory(sizeof(Link));
		// The address is written to in `SetLinks`, so the object must not move until then. All
		// links of a list share the address of the list.
		this->links.push_back({address, this->GetReference(row.file), row.reference, is_list});
	};
	switch (row.file) {
		case FileType::TEXT: return this->Text(row.name, *static_cast<std::string *>(address));
		case FileType::REFERENCE:
		case FileType::OLD_REFERENCE: return add_link(false);
		case FileType::REFERENCES:
			for (uint32_t count = this->GetReference(row.file); count > 0; count--) add_link(true);
			return;
		default: break;
	}
	/* The first version wrote arrays as they lay in its memory. */
	const bool is_lowest_first = row.count > 1 && this->Version().major == 0;
	const auto get = [&] {
		const int64_t value = this->Get(row.file, is_lowest_first);
		return row.file == FileType::STRING_ID ? RemapOldStringID(static_cast<StringID>(value)) : value;
	};
	if (row.memory == MemoryType::NONE) { // the name that a number stood for
		*static_cast<std::string *>(address) = CopyFromOldName(static_cast<StringID>(get()), this->Version());
		return;
	}
	const int step = MemoryTypeSize(row.memory);
	for (int i = 0; i < row.count; i++) {
		WriteValue(static_cast<uint8_t *>(address) + i * step, row.memory, get());
	}
}

template <class T>
static void AddToList(void *list, void *object)
{
	static_cast<std::list<T *> *>(list)->push_back(static_cast<T *>(object));
}

void LoadArchive::SetLinks()
{
	DEBUG(sl, 1, "Fixing pointers");
	for (const Link &link : this->links) {
		/* Lists of orders were once no objects: whoever had none named an empty place. */
		if (link.kind == REF_ORDER && this->Version().IsOlderThan(5, 2) && !Order::IsValidID(link.value - 1)) continue;
		void *object = IntToReference(link.value, link.kind);
		if (!link.is_list) {
			std::memcpy(link.address, &object, sizeof(object));
		} else if (object == nullptr) {
			SlErrorCorrupt("Referencing nothing in a list");
		} else {
			// Any kind other than vehicles is treated as a list of cargo packets, so a list of
			// another kind needs its own case here.
			link.kind == REF_VEHICLE ? AddToList<Vehicle>(link.address, object)
									 : AddToList<CargoPacket>(link.address, object);
		}
	}
	this->links.clear();
	DEBUG(sl, 1, "All pointers fixed");
}
