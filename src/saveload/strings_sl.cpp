/**
 * Old savegames held all names in one chunk, by the numbers of their texts.
 */
#include "saveload/chunk.h"

static constexpr ChunkHandler HANDLERS[] = {{"NAME", CH_ARRAY}};
const ChunkTable _name_chunk_handlers = HANDLERS;
