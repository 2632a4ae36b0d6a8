/**
 * The list of animated tiles in savegames.
 */
#include "map/animated_tile.h"

#include "saveload/chunk.h"

static void ANIT(Archive &archive) { SlNumbers(archive, "tile", FileType::U32, _animated_tile_list); }

static constexpr ChunkHandler HANDLERS[] = {{"ANIT", CH_RIFF, ANIT}};
const ChunkTable _animated_tile_chunk_handlers = HANDLERS;
