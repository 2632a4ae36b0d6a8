/*
 * Writes chunks of the running game as an older version would have. Write hands this object to a
 * chunk's procedure, whose calls fill `field`: chunk and index stay from earlier calls, while name
 * and value come with each number. TurnValueBack makes the old value of it, `change` may alter
 * that, and a SaveArchive takes the result. NameNumber gathers names on the way, so the chunk of
 * names must be written after those that use them.
 */
#include "support/old/archive.h"

#include <algorithm>
#include <bit>

#include "company/company_base.h"

// `change` is kept as a reference and must outlive the archive.
OldArchive::OldArchive(const SavegameVersion &version, const ChangeField &change)
	: SaveListener(false, version), tiles(MakeOldTiles(version)), change(change)
{
	/* Service intervals were settings of the game. */
	for (const Company *c : Company::Iterate()) {
		_old_vds = c->settings.vehicle;
		break;
	}
}

std::string OldArchive::Write(const ChunkHandler &chunk)
{
	constexpr size_t ID_LENGTH = 4;
	Payload payload;
	SaveArchive to(payload);
	// Points to a local, so the methods that tell something work only while the chunk's procedure
	// runs.
	this->to = &to;
	this->Chunk(chunk);
	chunk.procedure(*this);
	to.EndChunk();
	// The id at the front is left out; the body begins with the type.
	std::string body(payload.Size() - ID_LENGTH, '\0');
	payload.Read(ID_LENGTH, {reinterpret_cast<uint8_t *>(body.data()), body.size()});
	return body;
}

void OldArchive::Chunk(const ChunkHandler &chunk)
{
	this->field = {.chunk = chunk.id.ToText()};
	this->to->Chunk(chunk);
}

void OldArchive::SetArrayIndex(unsigned index)
{
	this->field = {.chunk = this->field.chunk, .index = static_cast<int>(index)};
	this->to->SetArrayIndex(index);
}

void OldArchive::Part(const char *name, int number)
{
	this->field.part = name;
	this->field.part_number = number;
}

void OldArchive::Field(const SaveLoad &row, void *address)
{
	this->row_type = row.file;
	if (row.file == FileType::STRING_ID && row.memory == MemoryType::NONE) {
		int64_t name = this->NameNumber(*static_cast<std::string *>(address));
		this->Number(row.name, -1, row.file, name);
	} else if (row.memory == MemoryType::NONE) {
		SaveListener::Field(row, address);
	} else { // as they are: their old values may fit where these don't
		const int step = MemoryTypeSize(row.memory);
		for (int i = 0; i < row.count; i++) {
			// A copy, so the game keeps its value whatever becomes of this one.
			int64_t value = ReadValue(static_cast<const uint8_t *>(address) + i * step, row.memory);
			this->Number(row.name, row.count == 1 ? -1 : i, row.file, value);
		}
	}
	// Numbers that are told without a row must not be taken for part of this one.
	this->row_type = FileType::GAP;
}

void OldArchive::PutNumber(FileType type, int64_t value)
{
	/* The first version wrote arrays as they lay in its memory. */
	const int bits = 8 * FileTypeSize(type);
	if (this->Version().major == 0 && this->field.number >= 0 && this->field.chunk != "ANIT") {
		// As U16, 0x1234 becomes 0x3412: the swap moves its two bytes to the top, and the shift by
		// 48 brings them down again.
		value = static_cast<int64_t>(__builtin_bswap64(value) >> (64 - bits));
	}
	this->to->Number("", -1, type, value);
}

void OldArchive::Number(const char *name, int number, FileType type, int64_t &value)
{
	/* The length of a list is as long as its references. */
	if (this->row_type == FileType::REFERENCES && this->Version().IsOlderThan(69)) type = FileType::U16;
	this->field.name = name;
	this->field.number = number;
	this->field.value = value;
	TurnValueBack(this->field, *this);
	if (this->change) this->change(this->field);
	this->PutNumber(type, this->field.value);
}

void OldArchive::Reference(const char *name, int number, ReferenceKind, uint32_t value)
{
	constexpr uint32_t OLD_NOTHING = 0xFFFF;
	this->field.name = name;
	this->field.number = number;
	this->field.value = value;
	TurnValueBack(this->field, *this);
	if (this->row_type == FileType::OLD_REFERENCE && this->Version().IsOlderThan(4, 4)) {
		// Today 0 is nothing and 5 means index 4; then it was 4 itself, and nothing was 0xFFFF.
		this->field.value = this->field.value == 0 ? OLD_NOTHING : this->field.value - 1;
	}
	if (this->change) this->change(this->field);
	this->to->Number("", -1, this->Version().IsOlderThan(69) ? FileType::U16 : FileType::U32, this->field.value);
}

void OldArchive::Text(const char *name, std::string &text)
{
	this->field.name = name;
	this->field.text = text;
	if (this->change) this->change(this->field);
	this->to->Text("", this->field.text);
}

uint16_t OldArchive::NameNumber(const std::string &name)
{
	constexpr uint16_t FIRST_NAME = 0x7800;
	if (name.empty()) return 0;
	const auto known = std::ranges::find(this->names, name);
	// Counted before push_back makes `known` invalid. A new name gets the place that it is about
	// to take, so the second one is 0x7801.
	const auto number = known - this->names.begin();
	if (known == this->names.end()) this->names.push_back(name);
	return static_cast<uint16_t>(FIRST_NAME + number);
}
