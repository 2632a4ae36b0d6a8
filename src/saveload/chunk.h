/**
 * Chunks: a savegame is a row of them, one for each kind of object.
 *
 * Each source of this room has the tables of fields and the procedures of its chunks, and `_chunk_handlers` puts them
 * in the order of the file. Invariant: a chunk's procedure tells the same to whoever listens, in an order that follows
 * from the state alone. So one description serves the savegame, the state hash and the readable dump.
 */
#pragma once

#include <span>
#include <string_view>

#include "base/bitmath_func.h"
#include "saveload/fields.h"

/** Four letters; the first one is the highest byte. */
struct ChunkID {
	uint32_t value;

	consteval ChunkID(const char (&letters)[5]) : value(LettersToNumber(letters)) {}
	bool operator==(const ChunkID &) const = default;
	std::string ToText() const;
};

enum ChunkType : uint8_t {
	CH_RIFF,         ///< a single body
	CH_ARRAY,        ///< objects by rising number
	CH_SPARSE_ARRAY, ///< objects with their numbers
};

struct ChunkHandler {
	ChunkID id;
	ChunkType type;
	void (*save)() = nullptr; ///< null for a chunk that only old savegames have
};
using ChunkTable = std::span<const ChunkHandler>;

/** In the order of the file. */
extern const std::array<const ChunkTable *, 25> _chunk_handlers;

extern const ChunkTable _gamelog_chunk_handlers;
extern const ChunkTable _map_chunk_handlers;
extern const ChunkTable _misc_chunk_handlers;
extern const ChunkTable _name_chunk_handlers;
extern const ChunkTable _cheat_chunk_handlers;
extern const ChunkTable _setting_chunk_handlers;
extern const ChunkTable _vehicle_chunk_handlers;
extern const ChunkTable _waypoint_chunk_handlers;
extern const ChunkTable _depot_chunk_handlers;
extern const ChunkTable _order_chunk_handlers;
extern const ChunkTable _industry_chunk_handlers;
extern const ChunkTable _economy_chunk_handlers;
extern const ChunkTable _subsidy_chunk_handlers;
extern const ChunkTable _engine_chunk_handlers;
extern const ChunkTable _town_chunk_handlers;
extern const ChunkTable _sign_chunk_handlers;
extern const ChunkTable _station_chunk_handlers;
extern const ChunkTable _company_chunk_handlers;
extern const ChunkTable _ai_chunk_handlers;
extern const ChunkTable _animated_tile_chunk_handlers;
extern const ChunkTable _newgrf_chunk_handlers;
extern const ChunkTable _group_chunk_handlers;
extern const ChunkTable _cargopacket_chunk_handlers;
extern const ChunkTable _autoreplace_chunk_handlers;
extern const ChunkTable _labelmaps_chunk_handlers;

/** Listens to what the procedures save. */
class SaveListener {
public:
	virtual ~SaveListener() = default;
	/** Whether it leaves out what each machine has for itself. */
	virtual bool OnlyShared() const { return false; }

	virtual void Chunk(const ChunkHandler &chunk) = 0;
	/** The next object of an array begins. */
	virtual void Element(unsigned index) = 0;
	/** The fields of a smaller record follow; `number` tells several of one name apart, or is -1, as below. */
	virtual void Part(const char *name, int number) = 0;
	/** A field of the record; unless a listener wants to see where it lies, it becomes the calls below. */
	virtual void Field(const SaveLoad &row, void *address);

	/** A value, cut to what the type holds. */
	virtual void Number(const char *name, int number, FileType type, int64_t value) = 0;
	virtual void Text(const char *name, std::string_view text) = 0;
	/** An object's number plus one, or 0. */
	virtual void Reference(const char *name, int number, ReferenceKind kind, uint32_t value) = 0;
	virtual void Gap(unsigned bytes) = 0;

private:
	template <class T>
	void List(const SaveLoad &row, const void *address);
};

/** Runs the procedure of a chunk that is still saved. */
void SaveChunk(const ChunkHandler &chunk, SaveListener &listener);

/* What the procedures call. */

/** The next object of an array chunk is that of this number. */
void SlSetArrayIndex(unsigned index);
/** All fields of a record; a part of the element's main record has a name. */
void SlObject(void *object, SaveLoadTable table, const char *part = nullptr, int number = -1);
/** All objects of a pool, with the same fields. */
template <class T>
void SavePool(SaveLoadTable table)
{
	for (T *object : T::Iterate()) {
		SlSetArrayIndex(object->index);
		SlObject(object, table);
	}
}
/** All records of a list, by their places. */
void SaveRows(auto &records, SaveLoadTable table)
{
	unsigned index = 0;
	for (auto &record : records) {
		SlSetArrayIndex(index++);
		SlObject(&record, table);
	}
}
/** Global variables. */
void SlGlobList(SaveLoadTable table);
/** A single number. */
void SlNumber(const char *name, int number, FileType type, int64_t value);
/** A setting of the running game. */
void SlSetting(const SettingDesc &row);

/* Numbers in memory, whatever their type. */
int64_t ReadValue(const void *address, MemoryType type);
void WriteValue(void *address, MemoryType type, int64_t value);
int MemoryTypeSize(MemoryType type);

/** How a pointer to an object is saved: its number plus one, 0 for none. */
uint32_t ReferenceToInt(const void *object, ReferenceKind kind);
