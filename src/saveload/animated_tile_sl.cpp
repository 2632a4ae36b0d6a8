/**
 * The list of animated tiles in savegames.
 */
#include "map/animated_tile.h"

#include <algorithm>

#include "saveload/chunk.h"

/** The list once had a fixed length, and an empty place ended it. */
static void ANIT(Archive &archive)
{
	const SavegameVersion &version = archive.Version();
	std::vector<TileIndex> &tiles = _animated_tile_list;
	SlNumbers(archive, "tile", version.IsOlderThan(6) ? FileType::U16 : FileType::U32, tiles);
	if (archive.IsLoading() && version.IsOlderThan(80)) tiles.erase(std::ranges::find(tiles, 0U), tiles.end());
}

static constexpr ChunkHandler HANDLERS[] = {{"ANIT", CH_RIFF, ANIT}};
const ChunkTable _animated_tile_chunk_handlers = HANDLERS;
