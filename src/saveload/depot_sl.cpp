/**
 * Depots in savegames.
 */
#include "station/depot.h"

#include "saveload/chunk.h"

using enum FileType;

/* clang-format off */
static constexpr auto _depot_desc = FieldsOf<Depot>(
	FIELD(tile, U16, 0, 5),
	FIELD(tile, U32, 6),
	FIELD(town, U16));
/* clang-format on */

static void DEPT(Archive &archive) { SlPool<Depot>(archive, _depot_desc); }

// One function serves old and new savegames: the version ranges of the rows choose between 16 and
// 32 bits for tile.
static constexpr ChunkHandler HANDLERS[] = {{"DEPT", CH_ARRAY, DEPT}};
const ChunkTable _depot_chunk_handlers = HANDLERS;
