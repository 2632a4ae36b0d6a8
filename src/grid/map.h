/**
 * The tile arrays and the geometry of the map.
 *
 * Invariant: both sides are powers of two, and the last column and row are void. Their tiles only carry the corner
 * heights of their neighbours.
 */
#pragma once

#include <cstdint>
#include <functional>

#include "grid/direction_type.h"
#include "grid/slope_type.h"
#include "grid/tile_type.h"

constexpr unsigned MIN_MAP_SIZE = 64;
constexpr unsigned MAX_MAP_SIZE = 2048;

extern Tile *_m;
extern TileExtended *_me;

extern uint32_t _map_size_x;
extern uint32_t _map_size_y;
extern uint32_t _map_log_x;
extern uint32_t _map_log_y;
extern uint32_t _map_size;
extern uint32_t _map_tile_mask;

/** A distance between tiles by number; adding it never checks the map's border. */
using TileIndexDiff = int32_t;

/** A step on the grid. */
struct TileIndexDiffC {
	int16_t x;
	int16_t y;
};

extern const TileIndexDiffC _tileoffs_by_diagdir[DIAGDIR_END];
extern const TileIndexDiffC _tileoffs_by_dir[DIR_END];

bool IsValidMapSide(unsigned size);
/** Replaces the map by a new one, all bytes 0. */
void AllocateMap(unsigned size_x, unsigned size_y);

inline unsigned MapSizeX() { return _map_size_x; }
inline unsigned MapSizeY() { return _map_size_y; }
inline unsigned MapLogX() { return _map_log_x; }
inline unsigned MapLogY() { return _map_log_y; }
inline unsigned MapSize() { return _map_size; }
/** The largest x and y; tiles there are void. */
inline unsigned MapMaxX() { return _map_size_x - 1; }
inline unsigned MapMaxY() { return _map_size_y - 1; }

inline TileIndex TileXY(unsigned x, unsigned y) { return (y << _map_log_x) + x; }
inline unsigned TileX(TileIndex tile) { return tile & (_map_size_x - 1); }
inline unsigned TileY(TileIndex tile) { return tile >> _map_log_x; }
/** An amount that is meant for 256 x 256 tiles, for this map; rounded up. */
inline unsigned ScaleByMapSize(unsigned n) { return ((n << (_map_log_x + _map_log_y - 12)) + 15) >> 4; }
/** The same for a length of border: `n` is meant for 256 + 256 tiles. */
inline unsigned ScaleByMapSize1D(unsigned n) { return (n * (_map_size_x + _map_size_y) + 511) / 512; }
/** The tile under a world position. */
inline TileIndex TileVirtXY(unsigned x, unsigned y) { return TileXY(x / TILE_SIZE, y / TILE_SIZE); }
inline TileIndexDiff TileDiffXY(int x, int y) { return y * static_cast<int>(_map_size_x) + x; }
inline TileIndexDiff ToTileIndexDiff(TileIndexDiffC step) { return TileDiffXY(step.x, step.y); }
inline TileIndexDiff TileOffsByDiagDir(DiagDirection d) { return ToTileIndexDiff(_tileoffs_by_diagdir[d]); }
inline TileIndexDiff TileOffsByDir(Direction d) { return ToTileIndexDiff(_tileoffs_by_dir[d]); }
/** The neighbour behind an edge. Beyond the border of the map it is a void tile. */
inline TileIndex TileAddByDiagDir(TileIndex tile, DiagDirection d)
{
	return (tile + TileOffsByDiagDir(d)) & _map_tile_mask;
}
inline TileIndex TileAddByDir(TileIndex tile, Direction d) { return tile + TileOffsByDir(d); }
/** A tile dx, dy away, or INVALID_TILE beyond the tiles that can be built on. */
TileIndex TileAddWrap(TileIndex tile, int dx, int dy);
inline TileIndex TileAddWrap(TileIndex tile, TileIndexDiffC step) { return TileAddWrap(tile, step.x, step.y); }
/** The edge of `from` behind which its neighbour `to` lies; INVALID_DIAGDIR when they are no neighbours. */
DiagDirection DiagdirBetweenTiles(TileIndex from, TileIndex to);
/** A tile drawn from the game's random numbers. */
TileIndex RandomTile();
/** A tile out of the random bits of r. */
inline TileIndex RandomTileSeed(uint32_t r) { return r & _map_tile_mask; }

unsigned DistanceManhattan(TileIndex t0, TileIndex t1);
unsigned DistanceSquare(TileIndex t0, TileIndex t1);
unsigned DistanceMax(TileIndex t0, TileIndex t1);
unsigned DistanceMaxPlusManhattan(TileIndex t0, TileIndex t1);
/** Tiles to the nearest edge of the map. */
unsigned DistanceFromEdge(TileIndex tile);
/** Distance to the nearest tile that is water (or, with `water` false, is not). */
unsigned GetClosestWaterDistance(TileIndex tile, bool water);

using TestTileOnSearchProc = std::function<bool(TileIndex)>;

/** Looks at a square centred on the tile, ring by ring; on success `*tile` is the first one that `proc` accepts. */
bool CircularTileSearch(TileIndex *tile, unsigned size, const TestTileOnSearchProc &proc);
/** The same around a w x h rectangle that begins at the tile, up to a distance of `radius`. */
bool CircularTileSearch(TileIndex *tile, unsigned radius, unsigned w, unsigned h, const TestTileOnSearchProc &proc);

/** Slope of a tile; *h, when given, receives the height of its lowest corner in world units. */
Slope GetTileSlope(TileIndex tile, unsigned *h = nullptr);
/** Height of a tile's lowest corner in world units. */
unsigned GetTileZ(TileIndex tile);
/** Height of a tile's highest corner in world units. */
unsigned GetTileMaxZ(TileIndex tile);
