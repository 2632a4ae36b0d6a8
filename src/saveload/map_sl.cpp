/**
 * The map in savegames: a chunk for each byte of the tiles.
 */
#include "grid/map.h"
#include "saveload/chunk.h"

using enum FileType;

static uint32_t _map_dim_x;
static uint32_t _map_dim_y;

static constexpr auto _map_dimensions = FieldsOf<Globals>(GLOBAL(_map_dim_x, U32, 6), GLOBAL(_map_dim_y, U32, 6));

static void MAPS(Archive &archive)
{
	_map_dim_x = MapSizeX();
	_map_dim_y = MapSizeY();
	SlGlobList(archive, _map_dimensions);
	if (!archive.IsLoading()) return;
	if (!IsValidMapSide(_map_dim_x) || !IsValidMapSide(_map_dim_y)) SlErrorCorrupt("Invalid map size");
	AllocateMap(_map_dim_x, _map_dim_y);
}

/** The byte or word that `get` finds for each tile; even the smallest map is a number of whole pieces. */
template <auto get>
static void SaveLoadTiles(Archive &archive)
{
	constexpr unsigned PIECE = 4096;
	constexpr size_t WIDTH = sizeof(get(0));
	std::array<uint8_t, PIECE * WIDTH> bytes;
	for (TileIndex first = 0; first < MapSize(); first += PIECE) {
		if (!archive.IsLoading()) {
			for (unsigned i = 0; i < PIECE; i++) {
				if constexpr (WIDTH == 2) bytes[2 * i] = static_cast<uint8_t>(get(first + i) >> 8);
				bytes[WIDTH * i + WIDTH - 1] = static_cast<uint8_t>(get(first + i));
			}
		}
		archive.Bytes(bytes);
		if (archive.IsLoading()) {
			for (unsigned i = 0; i < PIECE; i++) {
				if constexpr (WIDTH == 1) get(first + i) = bytes[i];
				if constexpr (WIDTH == 2) get(first + i) = static_cast<uint16_t>(bytes[2 * i] << 8 | bytes[2 * i + 1]);
			}
		}
	}
}

template <auto Byte>
static constexpr auto SaveLoadByte = SaveLoadTiles < [](TileIndex tile) -> auto &
{
	return _m[tile].*Byte;
}
> ;

static constexpr ChunkHandler HANDLERS[] = {{"MAPS", CH_RIFF, MAPS},
	{"MAPT", CH_RIFF, SaveLoadByte<&Tile::type_height>}, {"MAPO", CH_RIFF, SaveLoadByte<&Tile::m1>},
	{"MAP2", CH_RIFF, SaveLoadByte<&Tile::m2>}, {"M3LO", CH_RIFF, SaveLoadByte<&Tile::m3>},
	{"M3HI", CH_RIFF, SaveLoadByte<&Tile::m4>}, {"MAP5", CH_RIFF, SaveLoadByte<&Tile::m5>},
	{"MAPE", CH_RIFF, SaveLoadByte<&Tile::m6>},
	{"MAP7", CH_RIFF, SaveLoadTiles < [](TileIndex tile) -> auto &{return _me[tile].m7;
}
>
}
,
}
;
const ChunkTable _map_chunk_handlers = HANDLERS;
