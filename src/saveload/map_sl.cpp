/**
 * The map in savegames: a chunk for each byte of the tiles.
 */
#include "grid/map.h"
#include "saveload/chunk.h"
#include "vehicle/vehicle_position.h"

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
	ResetVehiclePosHash(); // it grows with the map
}

/** A number of 2, 8 or 16 bits among many; of those that share a byte, the first has the lowest bits. */
template <unsigned BITS>
static unsigned GetPacked(const uint8_t *bytes, unsigned place)
{
	if constexpr (BITS == 16) return bytes[2 * place] << 8 | bytes[2 * place + 1];
	return GB(bytes[place * BITS / 8], place * BITS % 8, BITS);
}
template <unsigned BITS>
static void SetPacked(uint8_t *bytes, unsigned place, unsigned value)
{
	if constexpr (BITS == 16) {
		bytes[2 * place] = static_cast<uint8_t>(value >> 8);
		bytes[2 * place + 1] = static_cast<uint8_t>(value);
	} else {
		SB(bytes[place * BITS / 8], place * BITS % 8, BITS, value);
	}
}

/** A byte or word of all tile records; even the smallest map is a number of whole pieces. */
template <auto Member, unsigned BITS, class T>
static void SaveLoadTiles(Archive &archive, T *tiles)
{
	constexpr unsigned PIECE = 4096;
	constexpr size_t SIZE = PIECE * BITS / 8;
	std::array<uint8_t, SIZE> bytes = {};
	for (const T *end = tiles + MapSize(); tiles != end; tiles += PIECE) {
		if (!archive.IsLoading()) {
			for (unsigned i = 0; i < PIECE; i++) SetPacked<BITS>(bytes.data(), i, tiles[i].*Member);
		}
		archive.Bytes(bytes);
		if (archive.IsLoading()) {
			for (unsigned i = 0; i < PIECE; i++) tiles[i].*Member = GetPacked<BITS>(bytes.data(), i);
		}
	}
}

template <auto Member, unsigned BITS = 8>
static void TILES(Archive &archive)
{
	SaveLoadTiles<Member, BITS>(archive, _m);
}
static void MAP7(Archive &archive) { SaveLoadTiles<&TileExtended::m7, 8>(archive, _me); }

static constexpr ChunkHandler HANDLERS[] = {
	{"MAPS", CH_RIFF, MAPS},
	{"MAPT", CH_RIFF, TILES<&Tile::type_height>},
	{"MAPO", CH_RIFF, TILES<&Tile::m1>},
	{"MAP2", CH_RIFF, TILES<&Tile::m2, 8>, Before(5)},
	{"MAP2", CH_RIFF, TILES<&Tile::m2, 16>, From(5)},
	{"M3LO", CH_RIFF, TILES<&Tile::m3>},
	{"M3HI", CH_RIFF, TILES<&Tile::m4>},
	{"MAP5", CH_RIFF, TILES<&Tile::m5>},
	{"MAPE", CH_RIFF, TILES<&Tile::m6, 2>, Before(42)},
	{"MAPE", CH_RIFF, TILES<&Tile::m6>, From(42)},
	{"MAP7", CH_RIFF, MAP7},
};
const ChunkTable _map_chunk_handlers = HANDLERS;
