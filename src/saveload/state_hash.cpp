/**
 * The state hash and the readable dump, both listeners to what is saved.
 */
#include "saveload/state_hash.h"

#include <algorithm>
#include <cstring>
#include <iomanip>
#include <ostream>

#include "grid/map.h"
#include "grid/tile_map.h"
#include "map/clear_map.h"
#include "map/water_map.h"
#include "saveload/chunk.h"
#include "town/town.h"

namespace {

/** They tell of the player's view, the past and the scripts' own data. */
constexpr ChunkID NO_STATE[] = {"VIEW", "GLOG", "AIPL"};

void TellState(Archive &listener, const ChunkTable &table)
{
	for (const ChunkHandler &chunk : table) {
		if (std::ranges::find(NO_STATE, chunk.id) == std::end(NO_STATE)) SaveChunk(chunk, listener);
	}
}

/** What the author of a scenario decides, besides the land and the names of its towns, whose people travel already. */
constexpr const ChunkTable *OF_SCENARIOS[] = {&_setting_chunk_handlers, &_newgrf_chunk_handlers,
	&_industry_chunk_handlers, &_station_chunk_handlers, &_sign_chunk_handlers};

/** Whether plants come and go there. */
bool IsWild(TileIndex tile)
{
	if (IsTileType(tile, MP_CLEAR)) return !IsClearGround(tile, CLEAR_ROCKS);
	return IsTileType(tile, MP_TREES) || IsCoastTile(tile);
}

/** Every step can be undone, so a single value that changes always changes the result. */
class Hash final : public SaveListener {
public:
	uint64_t value = 0;

	Hash() : SaveListener(true) {}

	void Chunk(const ChunkHandler &chunk) override { this->Add(chunk.id.value); }
	void SetArrayIndex(unsigned index) override { this->Add(index); }
	void Part(const char *, int number) override { this->Add(number); }
	/** Numbers are most of the rest, so they come straight from the record. */
	void Field(const SaveLoad &row, void *address) override
	{
		if (row.memory == MemoryType::NONE) return SaveListener::Field(row, address);
		WithMemoryType(row.memory, [&](auto value) {
			for (int i = 0; i < row.count; i++) {
				std::memcpy(&value, static_cast<const uint8_t *>(address) + i * sizeof(value), sizeof(value));
				this->Add(static_cast<int64_t>(value));
			}
		});
	}
	void Number(const char *, int, FileType, int64_t &value) override { this->Add(value); }
	void Text(const char *, std::string &text) override
	{
		this->Add(text.size());
		for (char c : text) this->Add(static_cast<uint8_t>(c));
	}
	void Reference(const char *, int, ReferenceKind, uint32_t value) override { this->Add(value); }

	/** Tiles are most of a game, so they aren't told byte by byte. */
	void Map()
	{
		this->Add(MapSizeX());
		this->Add(MapSizeY());
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			const Tile &t = _m[tile];
			this->Add(uint64_t{t.type_height} | uint64_t{t.m1} << 8 | uint64_t{t.m2} << 16 | uint64_t{t.m3} << 32 |
					  uint64_t{t.m4} << 40 | uint64_t{t.m5} << 48 | uint64_t{t.m6} << 56);
			this->Add(_me[tile].m7);
		}
	}

	/** Its shape, and what was put on it. */
	void Land()
	{
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			const Tile &t = _m[tile];
			const bool is_moving = IsTileType(tile, MP_HOUSE) || IsTileType(tile, MP_INDUSTRY);
			const unsigned what = IsWild(tile) ? 0 : GetTileType(tile) + 1 + (is_moving ? 0 : t.m5 << 8);
			this->Add(TileHeight(tile) | GetTropicZone(tile) << 4 | what << 8);
		}
	}

private:
	void Add(uint64_t word)
	{
		this->value = (this->value ^ word) * 0x9E3779B97F4A7C15;
		this->value ^= this->value >> 32;
	}
};

/** Each line names its field in full. */
class Dump final : public SaveListener {
public:
	explicit Dump(std::ostream &out) : SaveListener(true), out(out) {}

	void Chunk(const ChunkHandler &chunk) override
	{
		this->element = this->chunk = chunk.id.ToText();
		this->part.clear();
	}
	void SetArrayIndex(unsigned index) override
	{
		this->element = this->chunk + " " + std::to_string(index);
		this->part.clear();
	}
	void Part(const char *name, int number) override { this->part = WithNumber(name, number) + "."; }
	void Number(const char *name, int number, FileType, int64_t &value) override
	{
		this->Line(name, number) << value << '\n';
	}
	void Text(const char *name, std::string &text) override { this->Line(name, -1) << std::quoted(text) << '\n'; }
	void Reference(const char *name, int number, ReferenceKind kind, uint32_t value) override
	{
		static constexpr const char *KINDS[] = {
			"order", "vehicle", "town", "road stop", "renewal", "cargo packet", "order list"};
		std::ostream &line = this->Line(name, number);
		if (value == 0) {
			line << "none\n";
		} else {
			line << KINDS[kind] << ' ' << value - 1 << '\n';
		}
	}

private:
	static std::string WithNumber(const char *name, int number)
	{
		return number < 0 ? name : std::string(name) + "[" + std::to_string(number) + "]";
	}
	std::ostream &Line(const char *name, int number)
	{
		return this->out << this->element << ' ' << this->part << WithNumber(name, number) << ": ";
	}

	std::ostream &out;
	std::string chunk;
	std::string element;
	std::string part;
};

/** All bytes of a tile in one line. */
void DumpMap(std::ostream &out)
{
	out << "map: " << MapSizeX() << " x " << MapSizeY() << '\n' << std::hex;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const Tile &t = _m[tile];
		out << "tile " << std::dec << TileX(tile) << ',' << TileY(tile) << std::hex << ": type " << (t.type_height >> 4)
			<< " height " << (t.type_height & 0xF) << " m1 " << +t.m1 << " m2 " << t.m2 << " m3 " << +t.m3 << " m4 "
			<< +t.m4 << " m5 " << +t.m5 << " m6 " << +t.m6 << " m7 " << +_me[tile].m7 << '\n';
	}
	out << std::dec;
}

} // namespace

uint64_t StateHash()
{
	Hash hash;
	for (const ChunkTable *table : _chunk_handlers) {
		if (table == &_map_chunk_handlers) {
			hash.Map();
		} else {
			TellState(hash, *table);
		}
	}
	return hash.value;
}

uint64_t ScenarioHash()
{
	Hash hash;
	hash.Land();
	for (const ChunkTable *table : OF_SCENARIOS) TellState(hash, *table);
	for (Town *t : Town::Iterate()) hash.Text("name", t->custom_name);
	return hash.value;
}

void DumpState(std::ostream &out)
{
	Dump dump(out);
	for (const ChunkTable *table : _chunk_handlers) {
		if (table == &_map_chunk_handlers) {
			DumpMap(out);
		} else {
			TellState(dump, *table);
		}
	}
}
