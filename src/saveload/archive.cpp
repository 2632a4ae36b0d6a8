/**
 * How the fields of records become numbers, texts and references, and back.
 */
#include "saveload/archive.h"

#include <cstring>

#include "base/log.h"
#include "cargo/cargopacket.h"
#include "catalogue/texts/saveload.h"
#include "settings/game_settings.h"
#include "settings/setting_value.h"
#include "station/roadstop.h"
#include "town/town.h"
#include "vehicle/autoreplace.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"

// The error goes by value and leaves through every caller, so code behind a failed test needs no
// way back.
void SlError(StringID reason, std::string detail) { throw SaveLoadError{reason, std::move(detail)}; }
void SlErrorCorrupt(std::string detail) { SlError(TXT_SAVELOAD_REASON_BROKEN, std::move(detail)); }

// `WithMemoryType` hands over a zero only to fix the type; its bytes are then overwritten from
// memory. Copying them lets a field lie at any address. A U64 with its highest bit set comes out
// negative, with the same bits.
int64_t ReadValue(const void *address, MemoryType type)
{
	return WithMemoryType(type, [address](auto value) {
		std::memcpy(&value, address, sizeof(value));
		return static_cast<int64_t>(value);
	});
}

// A value that doesn't fit is narrowed to the type: 300 written as U8 becomes 44. As BOOL,
// whatever isn't zero becomes true.
void WriteValue(void *address, MemoryType type, int64_t value)
{
	WithMemoryType(type, [address, value](auto typed) {
		typed = static_cast<decltype(typed)>(value);
		std::memcpy(address, &typed, sizeof(typed));
	});
}

int MemoryTypeSize(MemoryType type)
{
	return WithMemoryType(type, [](auto value) { return static_cast<int>(sizeof(value)); });
}

/** What is left of a value in the file. */
static int64_t CutToFileType(int64_t value, FileType type)
{
	// The cast also decides the sign: 0xFFFF gives -1 as I16 and 65535 as U16. Types without a
	// case keep all 64 bits.
	switch (type) {
		case FileType::I8: return static_cast<int8_t>(value);
		case FileType::U8: return static_cast<uint8_t>(value);
		case FileType::I16: return static_cast<int16_t>(value);
		case FileType::U16:
		case FileType::STRING_ID: return static_cast<uint16_t>(value);
		case FileType::I32: return static_cast<int32_t>(value);
		case FileType::U32: return static_cast<uint32_t>(value);
		default: return value;
	}
}

template <class T>
static uint32_t NumberOf(const void *object)
{
	// One is added because index 0 is an object too, while the number 0 has to mean none.
	return static_cast<uint32_t>(static_cast<const T *>(object)->index) + 1;
}

// A bare pointer doesn't tell its type, so `kind` must be that of the object, or the index would
// be read from the wrong place. REF_NONE is allowed only with a null pointer.
uint32_t ReferenceToInt(const void *object, ReferenceKind kind)
{
	if (object == nullptr) return 0;
	switch (kind) {
		case REF_ORDER: return NumberOf<Order>(object);
		case REF_VEHICLE: return NumberOf<Vehicle>(object);
		case REF_TOWN: return NumberOf<Town>(object);
		case REF_ROADSTOP: return NumberOf<RoadStop>(object);
		case REF_ENGINE_RENEW: return NumberOf<EngineRenew>(object);
		case REF_CARGO_PACKET: return NumberOf<CargoPacket>(object);
		case REF_ORDERLIST: return NumberOf<OrderList>(object);
		case REF_NONE: break;
	}
	NOT_REACHED();
}

template <class T>
static void *Find(uint32_t number, const char *name)
{
	// `IntToReference` has dealt with 0 before, so the subtraction can't go below zero. The number
	// comes from the file, hence the test before `Get`; the object must have been made by then.
	if (!T::IsValidID(number - 1)) SlErrorCorrupt("Referencing invalid " + std::string(name));
	return T::Get(number - 1);
}

void *IntToReference(uint32_t number, ReferenceKind kind)
{
	if (number == 0) return nullptr;
	switch (kind) {
		case REF_ORDER: return Find<Order>(number, "Order");
		case REF_VEHICLE: return Find<Vehicle>(number, "Vehicle");
		case REF_TOWN: return Find<Town>(number, "Town");
		case REF_ROADSTOP: return Find<RoadStop>(number, "RoadStop");
		case REF_ENGINE_RENEW: return Find<EngineRenew>(number, "EngineRenew");
		case REF_CARGO_PACKET: return Find<CargoPacket>(number, "CargoPacket");
		case REF_ORDERLIST: return Find<OrderList>(number, "OrderList");
		case REF_NONE: break;
	}
	NOT_REACHED();
}

template <class T>
void SaveListener::List(const SaveLoad &row, const void *address)
{
	const std::list<T *> &objects = *static_cast<const std::list<T *> *>(address);
	// A variable of its own, since `Number` takes its value by reference.
	int64_t count = objects.size();
	// The length goes first, under no place of its own. Two packets with the indices 4 and 9 are
	// heard as 2, then as the references 5 and 10.
	this->Number(row.name, -1, FileType::U32, count);
	int number = 0;
	for (const T *object : objects) {
		this->Reference(row.name, number++, row.reference, ReferenceToInt(object, row.reference));
	}
}

// Splits a row into the single calls that a listener knows: a text, a reference, a list of
// references, or one number for each element.
void SaveListener::Field(const SaveLoad &row, void *address)
{
	switch (row.file) {
		case FileType::TEXT: this->Text(row.name, *static_cast<std::string *>(address)); return;
		case FileType::REFERENCE:
		case FileType::OLD_REFERENCE: {
			const void *object;
			// The field points to a type that only `row.reference` tells, so the pointer's bytes
			// are copied instead of reading it as a pointer of another type.
			std::memcpy(&object, address, sizeof(object));
			this->Reference(row.name, -1, row.reference, ReferenceToInt(object, row.reference));
			return;
		}
		case FileType::REFERENCES:
			// Only lists of vehicles and of cargo packets are told apart; a list of a third kind
			// would need a case here, or it would be read as packets.
			if (row.reference == REF_VEHICLE) return this->List<Vehicle>(row, address);
			return this->List<CargoPacket>(row, address);
		default: break;
	}

	// The step is the size in memory, not in the file: a U16 saved as U8 still takes two bytes for
	// each element.
	const int step = MemoryTypeSize(row.memory);
	for (int i = 0; i < row.count; i++) {
		// Listeners get what the file can hold, not what memory has: 300 in a U8 field is heard as
		// 44.
		int64_t value =
			CutToFileType(ReadValue(static_cast<const uint8_t *>(address) + i * step, row.memory), row.file);
		this->Number(row.name, row.count == 1 ? -1 : i, row.file, value);
	}
}

/** Reads past a value that this machine has for itself. */
static void SkipForeign(Archive &archive, FileType type, unsigned count)
{
	// While saving, such a value is just left out. While loading, its bytes are in the file and
	// must be passed, or the next field would start too early.
	if (!archive.IsLoading()) return;
	std::string text;
	// The row doesn't tell how long a text is, so it is read and thrown away. Numbers are passed
	// by size: three of U16 are six bytes.
	type == FileType::TEXT ? archive.Text("", text) : archive.Gap(FileTypeSize(type) * count);
}

void SlObject(Archive &archive, void *object, SaveLoadTable table, const char *part, int number)
{
	if (part != nullptr) archive.Part(part, number);
	const int version = archive.Version().major;
	for (const SaveLoad &row : table) {
		// This comes before the test for local rows, because a field that this version doesn't
		// have has no bytes to pass.
		if (!row.IsInVersion(version)) continue;
		if (row.is_local && archive.OnlyShared()) {
			SkipForeign(archive, row.file, row.count);
			continue;
		}
		switch (row.file) {
			// The included table describes the same object, so its addresses start from there too,
			// and its rows are tested for version and locality again.
			case FileType::INCLUDED: SlObject(archive, object, row.included); break;
			case FileType::GAP: archive.Gap(row.count); break;
			case FileType::MARK:
				// Loading takes nothing here, so the byte must have been read elsewhere before the
				// next field is.
				if (!archive.IsLoading()) {
					int64_t kind = row.count;
					archive.Number(row.name, -1, FileType::U8, kind);
				}
				break;
			default: archive.Field(row, row.address(object)); break;
		}
	}
}

// Booleans take a signed byte and a single character is kept as a text. NONE becomes a gap, which
// `SlSetting` passes by the row's length.
static FileType FileTypeOf(VarType type)
{
	switch (type) {
		case VarType::BOOL:
		case VarType::I8: return FileType::I8;
		case VarType::U8: return FileType::U8;
		case VarType::I16: return FileType::I16;
		case VarType::U16: return FileType::U16;
		case VarType::I32: return FileType::I32;
		case VarType::U32: return FileType::U32;
		case VarType::TEXT:
		case VarType::OPTIONAL_TEXT:
		case VarType::CHARACTER: return FileType::TEXT;
		case VarType::NONE: break;
	}
	return FileType::GAP;
}

void SlSetting(Archive &archive, const SettingDesc &row)
{
	if (!row.IsInVersion(archive.Version().major) || !row.IsSaved()) return;

	const FileType type = FileTypeOf(row.type);
	if (!row.IsSynced() && archive.OnlyShared()) return SkipForeign(archive, type, 1);
	if (type == FileType::GAP) return archive.Gap(row.length);

	void *address = row.address(&_settings_game);
	if (row.kind == SK_INT_LIST) { // old savegames have one, of 16 bits each
		// The row is made on the spot, so that `Field` handles all elements; `row.length` is their
		// count.
		archive.Field({.name = row.key, .file = type, .memory = MemoryType::U16, .count = row.length}, address);
	} else if (type == FileType::TEXT) {
		// A copy, as the archive may replace it. A text that isn't set is saved as an empty one.
		std::string text(ReadSettingText(address, row).value_or(""));
		archive.Text(row.key, text);
		if (!archive.IsLoading()) return;
		/* Games hold a text that isn't set as an empty one. */
		const bool unset = row.type == VarType::OPTIONAL_TEXT && text.empty();
		// Only OPTIONAL_TEXT turns empty into unset; a plain text stays empty.
		WriteSettingText(address, row, unset ? std::nullopt : std::optional<std::string_view>(text));
	} else {
		int64_t value = ReadSetting(address, row);
		archive.Number(row.key, -1, type, value);
		// Only loading writes back, so saving leaves the settings alone. The cast keeps the lowest
		// 32 bits: 4294967295 from a U32 becomes -1.
		if (archive.IsLoading()) Write_ValidateSetting(address, row, static_cast<int32_t>(value));
	}
}
