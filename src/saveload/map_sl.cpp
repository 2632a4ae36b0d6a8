/**
 * The map in savegames: a chunk for each byte of the tiles.
 */
#include "grid/map.h"
#include "saveload/chunk.h"

using enum FileType;

static constexpr auto _map_dimensions = FieldsOf<Globals>(GLOBAL(_map_size_x, U32, 6), GLOBAL(_map_size_y, U32, 6));

static void Save_MAPS() { SlGlobList(_map_dimensions); }

template <auto Byte, FileType type = U8>
static void SaveTiles()
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) SlNumber("tile", tile, type, _m[tile].*Byte);
}

static void Save_MAP7()
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) SlNumber("tile", tile, U8, _me[tile].m7);
}

static constexpr ChunkHandler HANDLERS[] = {
	{"MAPS", CH_RIFF, Save_MAPS},
	{"MAPT", CH_RIFF, SaveTiles<&Tile::type_height>},
	{"MAPO", CH_RIFF, SaveTiles<&Tile::m1>},
	{"MAP2", CH_RIFF, SaveTiles<&Tile::m2, U16>},
	{"M3LO", CH_RIFF, SaveTiles<&Tile::m3>},
	{"M3HI", CH_RIFF, SaveTiles<&Tile::m4>},
	{"MAP5", CH_RIFF, SaveTiles<&Tile::m5>},
	{"MAPE", CH_RIFF, SaveTiles<&Tile::m6>},
	{"MAP7", CH_RIFF, Save_MAP7},
};
const ChunkTable _map_chunk_handlers = HANDLERS;
