/** Tiles as old savegames held them. */
#pragma once

#include <vector>

#include "grid/map.h"
#include "saveload/savegame_version.h"

struct OldTile : Tile {
	uint8_t m7 = 0;

	TileType GetType() const { return static_cast<TileType>(this->type_height >> 4); }
	void SetType(TileType type) { this->type_height = static_cast<uint8_t>(type << 4 | (this->type_height & 0xF)); }
};

/** All tiles of the running game. */
std::vector<OldTile> MakeOldTiles(const SavegameVersion &version);
