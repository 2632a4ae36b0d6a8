#include "saveload/old_names.h"

#include "base/bitmath_func.h"
#include "base/string_func.h"
#include "saveload/chunk.h"

static constexpr size_t NAMES = 512;
static constexpr size_t NAME_LENGTH = 32;

std::vector<uint8_t> _old_name_array;

void InitializeOldNames() { _old_name_array.assign(NAMES * NAME_LENGTH, 0); }
void ResetOldNames() { _old_name_array = std::vector<uint8_t>(); }

StringID RemapOldStringID(StringID id)
{
	constexpr StringID OLD_STATION_NAMES = 0x300F;
	constexpr StringID STATION_NAMES = 0x6006;
	constexpr StringID COUNT = 33;
	if (id >= OLD_STATION_NAMES && id < OLD_STATION_NAMES + COUNT) return id - OLD_STATION_NAMES + STATION_NAMES;
	switch (id) {
		case 0x0006: return 0x6000; // no name
		case 0x7000: return 0x6001; // a company without one
		case 0x70E4:
		case 0x70E9: return 0x70EA; // a company that is named after a town
		case 0x8864: return 0x6002; // vehicles by their types
		case 0x902B: return 0x6003;
		case 0x9830: return 0x6004;
		case 0xA02F: return 0x6005;
		default: return id;
	}
}

/** Old names had a byte for each character, the same as today's number of it but for these. */
static WChar ToUnicode(uint8_t byte)
{
	switch (byte) {
		case 0xA4: return 0x20AC; // euro sign
		case 0xA6: return 0x0160; // S with caron
		case 0xA8: return 0x0161;
		case 0xB4: return 0x017D; // Z with caron
		case 0xB8: return 0x017E;
		case 0xBC: return 0x0152; // ligature OE
		case 0xBD: return 0x0153;
		case 0xBE: return 0x0178; // Y with diaeresis
		default: return byte;
	}
}

/** Whether a number stands for a name. */
static bool IsOldName(StringID id)
{
	constexpr unsigned CUSTOM_NAMES = 15;
	return GB(id, 11, 5) == CUSTOM_NAMES;
}

std::string CopyFromOldName(StringID id, const SavegameVersion &from)
{
	constexpr size_t KZQ_NAME_LENGTH = 24;
	if (!IsOldName(id) || _old_name_array.empty()) return {};

	const bool is_kzq = from.type == SGT_KZQ;
	const size_t length = is_kzq ? KZQ_NAME_LENGTH : NAME_LENGTH;
	const size_t place = length * GB(id, 0, is_kzq ? 8 : 9);
	const bool has_unicode = !from.IsOlderThan(37);
	std::string name;
	for (const uint8_t byte : std::span(_old_name_array).subspan(place, length)) {
		if (byte == 0) break;
		has_unicode ? name.push_back(static_cast<char>(byte)) : Utf8Append(name, ToUnicode(byte));
	}
	return str_validate(name);
}

bool TakeOldName(std::string &name, StringID &id, StringID generated, const SavegameVersion &from)
{
	if (!IsOldName(id)) return false;
	name = CopyFromOldName(id, from);
	id = generated;
	return true;
}

static void NAME(Archive &archive)
{
	InitializeOldNames();
	while (const std::optional<unsigned> number = archive.IterateArray()) {
		if (*number >= NAMES || archive.BytesLeft() > NAME_LENGTH) SlErrorCorrupt("Invalid name");
		archive.Bytes(std::span(_old_name_array).subspan(*number * NAME_LENGTH, archive.BytesLeft()));
	}
}

static constexpr ChunkHandler HANDLERS[] = {{"NAME", CH_ARRAY, NAME, OLD_GAMES}};
const ChunkTable _name_chunk_handlers = HANDLERS;
