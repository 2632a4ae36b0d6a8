/**
 * Cargo packets in savegames; vehicles and stations refer to theirs.
 */
#include "cargo/cargopacket.h"

#include "saveload/chunk.h"
#include "saveload/description.h"

using enum FileType;

// The rows stand in the order of the file. A game of version 122 has neither the skipped byte,
// which ends with 120, nor `source_type` and `source_id`, which begin with 125.
static SaveLoadTable GetCargoPacketDesc()
{
	/* clang-format off */
	static constexpr auto _cargopacket_desc = FieldsOf<CargoPacket>(
		FIELD(source_station, U16),
		FIELD(source_tile, U32),
		FIELD(loaded_at_tile, U32),
		FIELD(count, U16),
		FIELD(days_in_transit, U8),
		FIELD(feeder_share, I64),
		FIELD(source_type, U8, 125),
		FIELD(source_id, U16, 125),
		SKIPPED(1, 0, 120));
	/* clang-format on */
	return _cargopacket_desc;
}

// Each packet is made at the index that the file gives, so references to it stay right.
static void CAPA(Archive &archive) { SlPool<CargoPacket>(archive, GetCargoPacketDesc()); }

static constexpr ChunkHandler HANDLERS[] = {{"CAPA", CH_ARRAY, CAPA, From(68)}};
const ChunkTable _cargopacket_chunk_handlers = HANDLERS;
