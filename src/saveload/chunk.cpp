/**
 * The order of all chunks.
 */
#include "saveload/chunk.h"

// Holds the row of all chunk tables, and the two steps needed to handle one chunk: to spell its
// name and to run it. SaveChunk announces the chunk to the archive before its procedure handles
// the content.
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
	// Highest byte first, each cast keeping the lowest 8 bits: 0x504C5952 becomes "PLYR".
	for (int shift = 24; shift >= 0; shift -= 8) text += static_cast<char>(this->value >> shift);
	return text;
}

void SaveChunk(const ChunkHandler &chunk, Archive &archive)
{
	// This also keeps out chunks without a procedure, which couldn't be called below.
	if (!chunk.IsIn(archive.Version())) return;
	archive.Chunk(chunk);
	chunk.procedure(archive);
}
