/**
 * Tiles of the predecessor's games. KZO's are nearly those of the first version of today's savegames, and KZQ's lack
 * the third and fourth byte, so that others told it all.
 */
#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "grid/map.h"
#include "grid/tile_map.h"
#include "saveload/old_file.h"
#include "saveload/old_game.h"

namespace {

constexpr uint8_t RIVER = 2;

void ConvertKZOTile(TileIndex index)
{
	/* Road stops to drive through. The patch pack had two looks of each direction. */
	constexpr uint8_t PATCH_BUS_STOP = 0x53;
	constexpr uint8_t PATCH_LORRY_STOP = 0x57;
	constexpr uint8_t PATCH_STOP_LAST = 0x5A;
	constexpr uint8_t LORRY_STOP = 168;
	constexpr uint8_t BUS_STOP = 170;
	Tile &tile = _m[index];
	switch (GetTileType(index)) {
		case MP_RAILWAY:
			if (tile.m5 >= 0x40) tile.m4 = GB(tile.m4, 1, 3); // kinds of signals
			SB(tile.m4, 4, 4, 0);
			break;
		case MP_STATION:
			tile.m4 = 0;
			if (tile.m5 < PATCH_BUS_STOP || tile.m5 > PATCH_STOP_LAST) break;
			// Numbers 0x53 to 0x56 are bus stops and 0x57 to 0x5A lorry stops. An even distance
			// from 0x53 gives one direction, an odd one the other: 0x54 and 0x56 both become 171,
			// 0x57 becomes 168.
			tile.m5 = (tile.m5 < PATCH_LORRY_STOP ? BUS_STOP : LORRY_STOP) + (tile.m5 - PATCH_BUS_STOP) % 2;
			break;
		case MP_WATER:
			if (GB(tile.m3, 0, 2) != 3) break;
			SetTileOwner(index, OWNER_WATER);
			tile.m2 = 0;
			tile.m3 = RIVER;
			tile.m4 = static_cast<uint8_t>(Random());
			tile.m5 = 0;
			break;
		default: break;
	}
}

[[noreturn]] void RefuseTile()
{
	DEBUG(oldloader, 0, "Conversion failed");
	RefuseOldGame("invalid tile");
}

void ConvertKZQRails(Tile &tile)
{
	const uint8_t old = tile.m5;
	switch (GB(old, 6, 2)) {
		case 0: return;
		case 1: // with signals
			// All is read from the copy, since m5 is rewritten last. With 0x69, bit 0 makes m4 0,
			// bits 3-4 put 1 into the upper bits of m2, and bit 5 makes m5 0x42.
			tile.m4 = HasBit(old, 0) ? 0 : 4;
			SB(tile.m2, 6, 2, GB(old, 3, 2));
			tile.m3 |= 0xC0;
			tile.m5 = 0x40 | (HasBit(old, 5) ? 2 : 1);
			return;
		case 3: tile.m2 = 0; return; // a depot
		default: RefuseTile();
	}
}

void ConvertKZQRoad(Tile &tile)
{
	switch (GB(tile.m5, 4, 4)) {
		case 0:
			if (tile.m2 == 4) tile.m2 = 5; // the roadside
			return;
		case 1: tile.m3 = tile.m1; return; // a crossing's road had the owner of its rails
		case 2: return;                    // a depot
		default: RefuseTile();
	}
}

void ConvertKZQHouse(Tile &tile)
{
	// The upper two bits must move to m3 before they are cut off. 0x85 leaves 0x80 there, and its
	// house 5 becomes 6.
	tile.m3 = tile.m2 & 0xC0;
	tile.m2 &= 0x3F;
	if (tile.m2 >= 5) tile.m2++;
}

void ConvertKZQStation(Tile &tile)
{
	constexpr uint8_t NEW_LOOK = 0x42;
	tile.m3 = GB(tile.m5, 3, 5) == 1; // platforms of the monorail
	// The monorail is told by 8 to 15, so m3 has to be set before this. The next test takes the
	// lowered number: 0x4A becomes 0x42, then 0x43.
	if (tile.m5 >= 8) tile.m5 -= 8;
	if (tile.m5 >= NEW_LOOK) tile.m5++;
}

void ConvertKZQIndustry(Tile &tile)
{
	tile.m3 = 0;
	// 0x24 and 0x25 change places, which works because only one branch is taken for a tile. From
	// 0x2C on numbers rise by three, so that 0x2C becomes 0x2F.
	if (tile.m5 == 0x24) {
		tile.m5 = 0x25;
	} else if (tile.m5 == 0x25 || (tile.m5 >= 0x27 && tile.m5 <= 0x2B)) {
		tile.m5--;
	} else if (tile.m5 >= 0x2C) {
		tile.m5 += 3;
	}
}

void ConvertKZQTunnelBridge(Tile &tile)
{
	enum : unsigned { ROAD = 1, MONORAIL = 3 };
	const uint8_t old = tile.m5;
	if (!HasBit(old, 7)) {
		const bool is_monorail = HasBit(old, 3);
		tile.m2 = 0;
		tile.m3 = is_monorail;
		tile.m5 &= is_monorail ? 3 : 7;
		return;
	}
	// Bits 1-4 are cleared from m5 once both ways are known. A middle part of 0xCE has monorail
	// above and road below: m5 ends as 0xC8, m3 as 0x10, and m2 gains 0xA0.
	const unsigned above = GB(old, 1, 2);
	const unsigned below = GB(old, 3, 2);
	tile.m5 &= 0xE1;
	if (above == ROAD) tile.m5 |= 0x02;
	if (above == MONORAIL) tile.m2 |= 0xA0; // it had bridges of its own
	if (!HasBit(old, 6)) {
		tile.m3 = above == MONORAIL;
		return;
	}
	tile.m3 = (HasBit(old, 2) ? 0x10 : 0) | (below == MONORAIL ? 1 : 0);
	if (below == ROAD) tile.m5 |= 0x08;
}

void ConvertKZQTile(TileIndex index)
{
	constexpr unsigned KZQ_MONORAIL = 11;
	Tile &tile = _m[index];
	// This type becomes a railway before the switch, so that its tracks, signals and depots are
	// converted as well. The 1 in m3 survives there, as signals only add bits to it.
	if (GB(tile.type_height, 4, 4) == KZQ_MONORAIL) {
		SetTileType(index, MP_RAILWAY);
		tile.m2 = tile.m3 = 1;
	}
	switch (GetTileType(index)) {
		case MP_CLEAR: return;
		case MP_RAILWAY: return ConvertKZQRails(tile);
		case MP_ROAD: return ConvertKZQRoad(tile);
		case MP_HOUSE: return ConvertKZQHouse(tile);
		case MP_TREES:
			tile.m3 = GB(tile.m5, 3, 3);
			SB(tile.m5, 3, 3, 0);
			return;
		case MP_STATION: return ConvertKZQStation(tile);
		case MP_WATER:
		case MP_UNMOVABLE: tile.m2 = tile.m3 = 0; return;
		case MP_VOID: tile.m2 = tile.m3 = tile.m5 = 0; return;
		case MP_INDUSTRY: return ConvertKZQIndustry(tile);
		case MP_TUNNELBRIDGE: return ConvertKZQTunnelBridge(tile);
		default: RefuseTile();
	}
}

} // namespace

void ConvertOldTiles(OldProgram program)
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) program == KZQ ? ConvertKZQTile(tile) : ConvertKZOTile(tile);
	// The loop has converted this tile too, so an invalid one in KZQ is still refused. Clearing
	// wipes its type and owner, which are therefore set afterwards.
	_m[0] = {};
	SetTileType(0, MP_WATER);
	SetTileOwner(0, OWNER_WATER);
}
