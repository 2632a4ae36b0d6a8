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

/** A byte or word of all tile records; even the smallest map is a number of whole pieces. */
template <auto Member, class T>
static void SaveLoadTiles(Archive &archive, T *tiles)
{
	constexpr unsigned PIECE = 4096;
	constexpr size_t WIDTH = sizeof(tiles->*Member);
	std::array<uint8_t, PIECE * WIDTH> bytes;
	for (const T *end = tiles + MapSize(); tiles != end; tiles += PIECE) {
		if (!archive.IsLoading()) {
			for (unsigned i = 0; i < PIECE; i++) {
				const unsigned value = tiles[i].*Member;
				if constexpr (WIDTH == 2) bytes[2 * i] = static_cast<uint8_t>(value >> 8);
				bytes[WIDTH * i + WIDTH - 1] = static_cast<uint8_t>(value);
			}
		}
		archive.Bytes(bytes);
		if (archive.IsLoading()) {
			for (unsigned i = 0; i < PIECE; i++) {
				if constexpr (WIDTH == 1) tiles[i].*Member = bytes[i];
				if constexpr (WIDTH == 2)
					tiles[i].*Member = static_cast<uint16_t>(bytes[2 * i] << 8 | bytes[2 * i + 1]);
			}
		}
	}
}

template <auto Member>
static void TILES(Archive &archive)
{
	SaveLoadTiles<Member>(archive, _m);
}
static void MAP7(Archive &archive) { SaveLoadTiles<&TileExtended::m7>(archive, _me); }

static constexpr ChunkHandler HANDLERS[] = {
	{"MAPS", CH_RIFF, MAPS},
	{"MAPT", CH_RIFF, TILES<&Tile::type_height>},
	{"MAPO", CH_RIFF, TILES<&Tile::m1>},
	{"MAP2", CH_RIFF, TILES<&Tile::m2>},
	{"M3LO", CH_RIFF, TILES<&Tile::m3>},
	{"M3HI", CH_RIFF, TILES<&Tile::m4>},
	{"MAP5", CH_RIFF, TILES<&Tile::m5>},
	{"MAPE", CH_RIFF, TILES<&Tile::m6>},
	{"MAP7", CH_RIFF, MAP7},
};
const ChunkTable _map_chunk_handlers = HANDLERS;
