/**
 * The order of all chunks, and how fields become what a listener hears.
 */
#include "saveload/chunk.h"

#include <cstring>

#include "base/log.h"
#include "cargo/cargopacket.h"
#include "settings/setting_value.h"
#include "settings/settings_type.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "town/town.h"
#include "vehicle/autoreplace.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"

const std::array<const ChunkTable *, 25> _chunk_handlers = {
	&_gamelog_chunk_handlers,
	&_map_chunk_handlers,
	&_misc_chunk_handlers,
	&_name_chunk_handlers,
	&_cheat_chunk_handlers,
	&_setting_chunk_handlers,
	&_vehicle_chunk_handlers,
	&_waypoint_chunk_handlers,
	&_depot_chunk_handlers,
	&_order_chunk_handlers,
	&_industry_chunk_handlers,
	&_economy_chunk_handlers,
	&_subsidy_chunk_handlers,
	&_engine_chunk_handlers,
	&_town_chunk_handlers,
	&_sign_chunk_handlers,
	&_station_chunk_handlers,
	&_company_chunk_handlers,
	&_ai_chunk_handlers,
	&_animated_tile_chunk_handlers,
	&_newgrf_chunk_handlers,
	&_group_chunk_handlers,
	&_cargopacket_chunk_handlers,
	&_autoreplace_chunk_handlers,
	&_labelmaps_chunk_handlers,
};

std::string ChunkID::ToText() const
{
	std::string text;
	for (int shift = 24; shift >= 0; shift -= 8) text += static_cast<char>(this->value >> shift);
	return text;
}

/** Whoever listens to the procedure that runs now. */
static SaveListener *_listener;

void SaveChunk(const ChunkHandler &chunk, SaveListener &listener)
{
	if (chunk.save == nullptr) return;
	_listener = &listener;
	listener.Chunk(chunk);
	chunk.save();
	_listener = nullptr;
}

void SlSetArrayIndex(unsigned index) { _listener->Element(index); }
void SlNumber(const char *name, int number, FileType type, int64_t value)
{
	_listener->Number(name, number, type, value);
}
void SlGlobList(SaveLoadTable table) { SlObject(nullptr, table); }

/** Calls a function with some value of the type. */
template <class F>
static auto WithMemoryType(MemoryType type, F call)
{
	switch (type) {
		case MemoryType::BOOL: return call(bool{});
		case MemoryType::I8: return call(int8_t{});
		case MemoryType::U8: return call(uint8_t{});
		case MemoryType::I16: return call(int16_t{});
		case MemoryType::U16: return call(uint16_t{});
		case MemoryType::I32: return call(int32_t{});
		case MemoryType::U32: return call(uint32_t{});
		case MemoryType::I64: return call(int64_t{});
		case MemoryType::U64: return call(uint64_t{});
		case MemoryType::NONE: break;
	}
	NOT_REACHED();
}

int64_t ReadValue(const void *address, MemoryType type)
{
	return WithMemoryType(type, [address](auto value) {
		std::memcpy(&value, address, sizeof(value));
		return static_cast<int64_t>(value);
	});
}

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
	return static_cast<uint32_t>(static_cast<const T *>(object)->index) + 1;
}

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
void SaveListener::List(const SaveLoad &row, const void *address)
{
	const std::list<T *> &objects = *static_cast<const std::list<T *> *>(address);
	this->Number(row.name, -1, FileType::U32, objects.size());
	int number = 0;
	for (const T *object : objects) {
		this->Reference(row.name, number++, row.reference, ReferenceToInt(object, row.reference));
	}
}

void SaveListener::Field(const SaveLoad &row, void *address)
{
	switch (row.file) {
		case FileType::TEXT: this->Text(row.name, *static_cast<const std::string *>(address)); return;
		case FileType::REFERENCE:
		case FileType::OLD_REFERENCE: {
			const void *object;
			std::memcpy(&object, address, sizeof(object));
			this->Reference(row.name, -1, row.reference, ReferenceToInt(object, row.reference));
			return;
		}
		case FileType::REFERENCES:
			if (row.reference == REF_VEHICLE) return this->List<Vehicle>(row, address);
			return this->List<CargoPacket>(row, address);
		default: break;
	}

	const int step = MemoryTypeSize(row.memory);
	for (int i = 0; i < row.count; i++) {
		const int64_t value = ReadValue(static_cast<const uint8_t *>(address) + i * step, row.memory);
		this->Number(row.name, row.count == 1 ? -1 : i, row.file, CutToFileType(value, row.file));
	}
}

void SlObject(void *object, SaveLoadTable table, const char *part, int number)
{
	if (part != nullptr) _listener->Part(part, number);
	for (const SaveLoad &row : table) {
		if (!row.IsInVersion(SAVEGAME_VERSION) || (row.is_local && _listener->OnlyShared())) continue;
		switch (row.file) {
			case FileType::INCLUDED: SlObject(object, row.included); break;
			case FileType::GAP: _listener->Gap(row.count); break;
			case FileType::MARK: _listener->Number(row.name, -1, FileType::U8, row.count); break;
			default: _listener->Field(row, row.address(object)); break;
		}
	}
}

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

void SlSetting(const SettingDesc &row)
{
	if (!row.IsCurrent() || !row.IsSaved() || (!row.IsSynced() && _listener->OnlyShared())) return;

	const FileType type = FileTypeOf(row.type);
	if (type == FileType::GAP) return _listener->Gap(row.length);
	const void *address = row.address(&_settings_game);
	if (type == FileType::TEXT) return _listener->Text(row.key, ReadSettingText(address, row).value_or(""));
	_listener->Number(row.key, -1, type, ReadSetting(address, row));
}
