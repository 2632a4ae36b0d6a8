/**
 * The list of animated tiles in savegames.
 */
#include "map/animated_tile.h"

#include "saveload/chunk.h"

static void Save_ANIT()
{
	int place = 0;
	for (TileIndex tile : _animated_tile_list) SlNumber("tile", place++, FileType::U32, tile);
}

static constexpr ChunkHandler HANDLERS[] = {{"ANIT", CH_RIFF, Save_ANIT}};
const ChunkTable _animated_tile_chunk_handlers = HANDLERS;
