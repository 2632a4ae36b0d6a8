/**
 * The tile arrays and the geometry of the map.
 */
#include "grid/map.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <memory>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "grid/land_shapes.h"
#include "grid/level_land.h"
#include "grid/tile_map.h"
#include "grid/tilearea_type.h"
#include "settings/game_settings.h"

// Keeps the map's tiles and dimensions, and answers questions of place, distance, height and area
// from them. AllocateMap must run first: it sets the dimensions, then makes the arrays that _tiles
// and _tiles_extended own, while _m and _me are bare pointers to the same memory. Coordinates are
// unsigned, so a step below 0 becomes a huge number and fails the upper bound tests; the searches
// and the slope code rely on this.
Tile *_m;
TileExtended *_me;

uint32_t _map_size_x;
uint32_t _map_size_y;
uint32_t _map_log_x;
uint32_t _map_log_y;
uint32_t _map_size;
uint32_t _map_tile_mask;

const TileIndexDiffC _tileoffs_by_diagdir[DIAGDIR_END] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}};

const TileIndexDiffC _tileoffs_by_dir[DIR_END] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}};

static std::unique_ptr<Tile[]> _tiles;
static std::unique_ptr<TileExtended[]> _tiles_extended;

/** Tiles whose bytes are all 0; a container would write them one by one. */
template <class T>
static std::unique_ptr<T[]> MakeTiles(size_t count)
{
	// The memory comes uninitialised, so the memset must cover all of it; this suits only types
	// for which zero bytes are a valid value.
	auto tiles = std::make_unique_for_overwrite<T[]>(count);
	std::memset(tiles.get(), 0, count * sizeof(T));
	return tiles;
}

// TileX masks with the size less 1 and TileY shifts, which works only for powers of two: 128
// passes, 100 does not.
bool IsValidMapSide(unsigned size) { return size >= MIN_MAP_SIZE && size <= MAX_MAP_SIZE && std::has_single_bit(size); }

void AllocateMap(unsigned size_x, unsigned size_y)
{
	if (!IsValidMapSide(size_x) || !IsValidMapSide(size_y)) error("Invalid map size");
	DEBUG(map, 1, "Allocating map of size %dx%d", size_x, size_y);

	_map_log_x = FindFirstBit(size_x);
	_map_log_y = FindFirstBit(size_y);
	_map_size_x = size_x;
	_map_size_y = size_y;
	_map_size = size_x * size_y;
	_map_tile_mask = _map_size - 1;

	/* A small machine has no room for the old map beside the new one. */
	_tiles.reset();
	_tiles_extended.reset();
	_tiles = MakeTiles<Tile>(_map_size);
	_tiles_extended = MakeTiles<TileExtended>(_map_size);
	// From the resets up to here _m and _me still hold the old addresses, so nothing in between
	// may read a tile.
	_m = _tiles.get();
	_me = _tiles_extended.get();
}

/** The smallest x and y that belong to the land. Asks the setting itself: a call at every step over the map is felt. */
static unsigned FirstLandCoordinate() { return _settings_game.construction.freeform_edges ? 1 : 0; }

TileIndex TileAddWrap(TileIndex tile, int dx, int dy)
{
	const unsigned x = TileX(tile) + dx;
	const unsigned y = TileY(tile) + dy;
	const unsigned first = FirstLandCoordinate();
	if (x < first || y < first || x >= MapMaxX() || y >= MapMaxY()) return INVALID_TILE;
	return TileXY(x, y);
}

DiagDirection DiagdirBetweenTiles(TileIndex from, TileIndex to)
{
	// Comparing coordinates rather than indices keeps row ends apart: on a map 256 wide, tiles 255
	// and 256 differ by one but give dx -255 and dy 1, so no direction.
	const int dx = static_cast<int>(TileX(to)) - static_cast<int>(TileX(from));
	const int dy = static_cast<int>(TileY(to)) - static_cast<int>(TileY(from));
	if (dx == 0 && dy == 1) return DIAGDIR_SE;
	if (dx == 0 && dy == -1) return DIAGDIR_NW;
	if (dy == 0 && dx == 1) return DIAGDIR_SW;
	if (dy == 0 && dx == -1) return DIAGDIR_NE;
	return INVALID_DIAGDIR;
}

TileIndex RandomTile() { return RandomTileSeed(Random()); }

unsigned DistanceManhattan(TileIndex t0, TileIndex t1)
{
	return Delta(TileX(t0), TileX(t1)) + Delta(TileY(t0), TileY(t1));
}

unsigned DistanceSquare(TileIndex t0, TileIndex t1)
{
	const unsigned dx = Delta(TileX(t0), TileX(t1));
	const unsigned dy = Delta(TileY(t0), TileY(t1));
	return dx * dx + dy * dy;
}

unsigned DistanceMax(TileIndex t0, TileIndex t1)
{
	return std::max(Delta(TileX(t0), TileX(t1)), Delta(TileY(t0), TileY(t1)));
}

unsigned DistanceMaxPlusManhattan(TileIndex t0, TileIndex t1)
{
	const unsigned dx = Delta(TileX(t0), TileX(t1));
	const unsigned dy = Delta(TileY(t0), TileY(t1));
	// The longer distance plus the sum of both: dx 3 and dy 1 give 3 + 4 = 7.
	return dx > dy ? 2 * dx + dy : 2 * dy + dx;
}

unsigned DistanceFromEdge(TileIndex tile)
{
	const unsigned x = TileX(tile);
	const unsigned y = TileY(tile);
	return std::min({x, y, MapMaxX() - x, MapMaxY() - y});
}

/** The rings around a w x h rectangle; the first one begins at its west corner, which may lie beyond the map. */
static bool SearchRings(
	TileIndex *tile, unsigned x, unsigned y, unsigned radius, unsigned w, unsigned h, const TestTileOnSearchProc &proc)
{
	const unsigned sides[DIAGDIR_END] = {w, h, w, h};
	for (unsigned ring = 0; ring < radius; ring++) {
		for (DiagDirection dir = DIAGDIR_NE; dir < DIAGDIR_END; ++dir) {
			// Each side tests the tile it starts on and leaves its last corner to the next side.
			// Around a single tile, ring 0 takes 2 steps a side, 8 tiles in all, and ends where it
			// began.
			for (unsigned step = sides[dir] + 2 * ring + 1; step > 0; step--) {
				if (x < MapSizeX() && y < MapSizeY() && proc(TileXY(x, y))) {
					*tile = TileXY(x, y);
					return true;
				}
				x += _tileoffs_by_diagdir[dir].x;
				y += _tileoffs_by_diagdir[dir].y;
			}
		}
		x++;
		y--;
	}

	*tile = INVALID_TILE;
	// On failure the start tile is gone from *tile, so a caller that still needs it keeps a copy.
	return false;
}

bool CircularTileSearch(TileIndex *tile, unsigned size, const TestTileOnSearchProc &proc)
{
	const unsigned x = TileX(*tile) + 1;
	const unsigned y = TileY(*tile);
	// An even square has no middle tile: size 2 covers the tile and its neighbours towards larger
	// x and y. Odd sizes test the tile itself first, so size 5 takes 1 + 8 + 16 tiles.
	if (size % 2 == 0) return SearchRings(tile, x, y, size / 2, 0, 0, proc);
	return proc(*tile) || SearchRings(tile, x, y - 1, size / 2, 1, 1, proc);
}

bool CircularTileSearch(TileIndex *tile, unsigned radius, unsigned w, unsigned h, const TestTileOnSearchProc &proc)
{
	return SearchRings(tile, TileX(*tile) + w, TileY(*tile) - 1, radius, w, h, proc);
}

unsigned GetClosestWaterDistance(TileIndex tile, bool water)
{
	constexpr unsigned MAX_WATER_DISTANCE = 127;
	constexpr unsigned MAX_LAND_DISTANCE = 512;
	static constexpr int8_t STEP_X[] = {-1, 1, 1, -1};
	static constexpr int8_t STEP_Y[] = {1, 1, -1, -1};

	if (IsTileType(tile, MP_WATER) == water) return 0;

	const unsigned limit = water ? MAX_WATER_DISTANCE : MAX_LAND_DISTANCE;
	const unsigned first = FirstLandCoordinate();
	unsigned x = TileX(tile);
	unsigned y = TileY(tile);
	// Each pass walks a diamond of 4 * distance tiles from its corner with the smallest y and
	// returns there, so the result counts steps along x and y.
	for (unsigned distance = 1; distance < limit; distance++) {
		y--;
		for (int side = 0; side < 4; side++) {
			for (unsigned step = 0; step < distance; step++) {
				// Void tiles are not water either, so without this test a search for land would
				// end at the border.
				const bool on_land = x >= first && y >= first && x < MapMaxX() && y < MapMaxY();
				if (on_land && IsTileType(TileXY(x, y), MP_WATER) == water) return distance;
				x += STEP_X[side];
				y += STEP_Y[side];
			}
		}
	}

	if (water) return MAX_WATER_DISTANCE;
	for (TileIndex t = 0; t < MapSize(); t++) {
		// Here 511 says that land exists but was not met on the walk, while 512 says there is
		// none.
		if (!IsTileType(t, MP_VOID) && !IsTileType(t, MP_WATER)) return MAX_LAND_DISTANCE - 1;
	}
	return MAX_LAND_DISTANCE;
}

namespace {

// Corner heights in levels, not world units; callers multiply by TILE_HEIGHT. Each is the height
// stored for the tile whose north corner lies there, so west comes from x + 1.
struct CornerHeights {
	unsigned north;
	unsigned west;
	unsigned east;
	unsigned south;

	/** The tile must not lie in the last column or row. */
	explicit CornerHeights(TileIndex tile)
		: north(TileHeight(tile)),
		  west(TileHeight(tile + TileDiffXY(1, 0))),
		  east(TileHeight(tile + TileDiffXY(0, 1))),
		  south(TileHeight(tile + TileDiffXY(1, 1)))
	{
	}

	unsigned Lowest() const { return std::min({this->north, this->west, this->east, this->south}); }
	unsigned Highest() const { return std::max({this->north, this->west, this->east, this->south}); }
};

bool IsInLastColumnOrRow(TileIndex tile) { return TileX(tile) == MapMaxX() || TileY(tile) == MapMaxY(); }

} // namespace

Slope GetTileSlope(TileIndex tile, unsigned *h)
{
	/* What lies before the first column or row becomes a very large number. */
	const unsigned first = FirstLandCoordinate();
	// Tiles off the land count as flat at their own height. With first at 1, x = 0 becomes
	// 4294967295 and is caught like the last column.
	if (HasLevelCorners(tile) || TileX(tile) - first >= MapMaxX() - first || TileY(tile) - first >= MapMaxY() - first) {
		if (h != nullptr) *h = TileHeight(tile) * TILE_HEIGHT;
		return SLOPE_FLAT;
	}

	unsigned lowest;
	const Slope slope = GetLandSlope(tile, lowest);
	if (h != nullptr) *h = lowest;
	return slope;
}

// Gives 0 in the last column and row, where GetTileSlope reports the tile's own height.
unsigned GetTileZ(TileIndex tile) { return IsInLastColumnOrRow(tile) ? 0 : CornerHeights(tile).Lowest() * TILE_HEIGHT; }

unsigned GetTileMaxZ(TileIndex tile)
{
	return IsInLastColumnOrRow(tile) ? 0 : CornerHeights(tile).Highest() * TILE_HEIGHT;
}

TileArea::TileArea(TileIndex start, TileIndex end)
{
	// The two tiles may be any opposite corners, and both belong to the area: (5, 3) and (2, 7)
	// give a start at (2, 3), 4 wide and 5 high.
	const unsigned left = std::min(TileX(start), TileX(end));
	const unsigned top = std::min(TileY(start), TileY(end));
	this->tile = TileXY(left, top);
	this->w = Delta(TileX(start), TileX(end)) + 1;
	this->h = Delta(TileY(start), TileY(end)) + 1;
}

void TileArea::Add(TileIndex to_add)
{
	if (this->tile == INVALID_TILE) {
		*this = TileArea(to_add, 1, 1);
		return;
	}
	const unsigned left = std::min(TileX(this->tile), TileX(to_add));
	const unsigned top = std::min(TileY(this->tile), TileY(to_add));
	const unsigned right = std::max(TileX(this->tile) + this->w - 1, TileX(to_add));
	const unsigned bottom = std::max(TileY(this->tile) + this->h - 1, TileY(to_add));
	*this = TileArea(TileXY(left, top), right - left + 1, bottom - top + 1);
}

bool TileArea::Intersects(const TileArea &other) const
{
	if (this->w == 0 || other.w == 0) return false;
	const unsigned left = TileX(this->tile);
	const unsigned top = TileY(this->tile);
	const unsigned other_left = TileX(other.tile);
	const unsigned other_top = TileY(other.tile);
	// Areas that only touch do not intersect: one with 4 tiles from x = 0 ends before one that
	// begins at x = 4.
	return left < other_left + other.w && other_left < left + this->w && top < other_top + other.h &&
		   other_top < top + this->h;
}

bool TileArea::Contains(TileIndex t) const
{
	return this->w != 0 && IsInsideBS(TileX(t), TileX(this->tile), this->w) &&
		   IsInsideBS(TileY(t), TileY(this->tile), this->h);
}

void TileArea::ClampToMap()
{
	// Only the far sides are cut, so the start must be on the map; the last column and row may
	// stay inside. On 256 columns, x = 250 with width 10 leaves 6.
	this->w = std::min<unsigned>(this->w, MapSizeX() - TileX(this->tile));
	this->h = std::min<unsigned>(this->h, MapSizeY() - TileY(this->tile));
}
