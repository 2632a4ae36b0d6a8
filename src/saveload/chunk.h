/**
 * Chunks: a savegame is a row of them, one for each kind of object.
 *
 * Each source of this room has the tables of fields and the procedures of its chunks, and `_chunk_handlers` puts them
 * in the order of the file. One description serves the savegame in both directions, the state hash and the readable
 * dump.
 */
#pragma once

#include <span>

#include "base/bitmath_func.h"
#include "saveload/archive.h"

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

/** A chunk that was another one in old savegames has a row for each. */
struct ChunkHandler {
	ChunkID id;
	ChunkType type;
	void (*procedure)(Archive &archive) = nullptr; ///< null while nobody reads it
	VersionRange versions = ALWAYS;

	constexpr bool IsIn(const SavegameVersion &version) const
	{
		return this->procedure != nullptr && this->versions.Has(version);
	}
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

/** Runs the procedure of a chunk for who saves, unless only other versions have the chunk. */
void SaveChunk(const ChunkHandler &chunk, Archive &archive);
