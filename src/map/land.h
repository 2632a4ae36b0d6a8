/**
 * The land lives: every tile gets its turn, and what stood on it can be cleared.
 */
#pragma once

#include "command/command_record.h"
#include "grid/map.h"
#include "grid/slope_type.h"
#include "grid/tile_type.h"

struct TileInfo;

/** What CMD_CLEAR_AREA clears: the rectangle from its tile to another one. */
struct AreaToClear {
	TileIndex end = INVALID_TILE;

	void Describe(CommandFields &fields) { fields.P1(0, 32, this->end, MapSize()); }
};

/** Where the tile loop goes on; x and y are below 16. */
extern TileIndex _cur_tileloop_tile;

/** Gives one tile of every 16 x 16 block its turn; after 256 ticks each had one. */
void RunTileLoop();
/** The work of each tick of towns, trees, stations, industries and companies. */
void CallLandscapeTick();

/** An empty map: flat grass within its border. */
void InitializeLandscape();
void InitializeClearLand();
/** World generation: rough land and rocks. */
void GenerateClearTile();

/** Height at a world position on a tile without foundation. */
unsigned GetBareSlopeZ(TileIndex tile, unsigned x, unsigned y);
/** Turns a tile into bare land of nobody. */
void DoClearSquare(TileIndex tile);
/** Puts up and takes down the fences between a field and what is none. */
void TileLoopClearHelper(TileIndex tile);

/** Draws the walls and ground that level a tile; *ti rises to what is on top. */
void DrawFoundation(TileInfo *ti, Foundation f);
/** Grass of a density (0 to 3) as the ground of something else. */
void DrawClearLandTile(const TileInfo *ti, unsigned density);
/** Snow, or desert where there is none. */
void DrawSnowDesertTile(const TileInfo *ti, unsigned density);
void DrawHillyLandTile(const TileInfo *ti);
void DrawClearLandFence(const TileInfo *ti);
