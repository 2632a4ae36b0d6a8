/*
 * Builds small worlds for tests straight in the map array, without commands or costs, and draws
 * them into pictures in memory. Each Make function starts from a new map, then sets heights, and
 * only then places what depends on the slopes, such as water, locks and bridges. Places and plants
 * are computed, so a world comes out the same each time. WholeMap describes a view of the entire
 * map, DrawView paints it in blocks through DrawPicture, and KeepPicture can save the result as a
 * file.
 */
#include "support/scenery.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/math_func.h"
#include "gfx/blitter/factory.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "grid/map.h"
#include "grid/slope_func.h"
#include "industry/industry_func.h"
#include "map/animated_tile.h"
#include "map/bridge.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/tree_map.h"
#include "map/tunnel_map.h"
#include "map/unmovable_map.h"
#include "map/water_map.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"

namespace {

// The fixed places below have to fit into this square.
constexpr unsigned SIZE = 64;

/** Hills as pyramids: neighbouring corners never differ by more than a level. */
unsigned HeightAt(int x, int y)
{
	struct Hill {
		int x, y, height, plateau;
	};
	constexpr Hill HILLS[] = {{14, 14, 6, 3}, {44, 16, 4, 8}, {20, 44, 3, 7}, {48, 48, 7, 2}, {32, 30, 2, 9}};

	int height = 0;
	for (const Hill &hill : HILLS) {
		// Twice the longer way and once the shorter, in thirds. For the first hill, (20, 17) is 6
		// and 3 away: 4 + 1 = 5, which is 2 beyond its plateau of 3, so the height is 6 - 2 = 4.
		const int distance = std::max(std::abs(x - hill.x), std::abs(y - hill.y)) * 2 / 3 +
							 std::min(std::abs(x - hill.x), std::abs(y - hill.y)) / 3;
		// Where hills meet, the higher one wins, and land far from all of them stays at 0.
		height = std::max(height, hill.height - std::max(distance - hill.plateau, 0));
	}
	return height;
}

/** The sea covers flat land at height 0, and reaches the foot of the slopes around it. */
void LetWaterIn(TileIndex tile)
{
	unsigned z;
	const Slope slope = GetTileSlope(tile, &z);
	// Here z is the tile's lowest corner: a tile that lies wholly above the sea stays dry.
	if (z != 0) return;
	if (slope == SLOPE_FLAT) {
		MakeSea(tile);
	} else {
		MakeShore(tile);
	}
}

/** What grows on a tile follows from its place, so that the world is always the same. */
void LetPlantsGrow(TileIndex tile)
{
	const unsigned x = TileX(tile), y = TileY(tile);
	// At (10, 9) the sum is 79190 + 942561 + 2790 = 1024541, so chance is 41 and rocks lie there.
	const unsigned chance = (x * 7919 + y * 104729 + x * y * 31) % 100;
	// Fields fill blocks of 8 x 8 tiles, such as x 16 to 23 with y 24 to 31, and their type
	// changes every 4 tiles.
	if (x / 8 % 2 == 0 && y / 8 % 3 == 0) {
		MakeField(tile, (x / 4 + y / 4) % NUM_FIELD_TYPES, INVALID_INDUSTRY, 0);
	} else if (chance < 30) {
		MakeTree(tile, static_cast<TreeType>(chance % 12), chance % 4 + 1, chance % 7, TREE_GROUND_GRASS, 3);
	} else if (chance < 40) {
		MakeClear(tile, CLEAR_ROUGH, 3);
	} else if (chance < 45) {
		MakeClear(tile, CLEAR_ROCKS, 3);
	} else {
		// From 45 to 59 the grass has a density of 0 to 3, above that it is full.
		MakeClear(tile, CLEAR_GRASS, chance < 60 ? chance % 4 : 3);
	}
}

/** Houses of companies on all kinds of slopes, which need foundations. */
void BuildHouses()
{
	for (unsigned size = 0; size < 5; size++) {
		const TileIndex north = TileXY(40 + 4 * size, 9);
		MakeCompanyHQ(north, static_cast<Owner>(size));
		// The headquarters cover four tiles, and the size is set on each of them.
		for (const TileIndexDiff part : {0, TileDiffXY(1, 0), TileDiffXY(0, 1), TileDiffXY(1, 1)}) {
			SetCompanyHQSize(north + part, size);
		}
	}
	for (unsigned i = 0; i < 12; i++) {
		MakeStatue(TileXY(4 + i, 23 + i % 3), static_cast<Owner>(i), 0);
		MakeUnmovable(TileXY(20 + i, 4 + i % 5 * 2), UNMOVABLE_OWNED_LAND, static_cast<Owner>(i));
	}
	// This is the centre of the first hill in HeightAt, on its plateau.
	MakeUnmovable(TileXY(14, 14), UNMOVABLE_TRANSMITTER, OWNER_NONE);
	MakeUnmovable(TileXY(30, 8), UNMOVABLE_LIGHTHOUSE, OWNER_NONE);
}

/** Canals with all their corners, a lock in each direction, and depots. */
void DigCanals()
{
	constexpr Owner OWNER = COMPANY_FIRST;
	const char *const PLAN[] = {
		"~~~~~~.~",
		"~..~.~~~",
		"~.~~~~.~",
		"~~~~.~~~",
		"~.~.~~~.",
	};
	for (unsigned y = 0; y < std::size(PLAN); y++) {
		for (unsigned x = 0; x < 8; x++) {
			if (PLAN[y][x] == '~') MakeCanal(TileXY(24 + x, 27 + y), OWNER, 0);
		}
	}
	for (const Axis axis : {AXIS_X, AXIS_Y}) {
		// The axis serves as a number: the depot along x starts at column 28, the one along y at
		// 31.
		const TileIndex north = TileXY(28 + 3 * axis, 33);
		MakeShipDepot(north, OWNER, 0, DEPOT_PART_NORTH, axis, WATER_CLASS_CANAL);
		MakeShipDepot(north + (axis == AXIS_X ? TileDiffXY(1, 0) : TileDiffXY(0, 1)), OWNER, 0, DEPOT_PART_SOUTH, axis,
			WATER_CLASS_CANAL);
	}
	unsigned found = 0;
	for (TileIndex tile = 0; tile < MapSize() && found < DIAGDIR_END; tile++) {
		const DiagDirection up = GetInclinedSlopeDirection(GetTileSlope(tile));
		// The count of locks is also the direction wanted next, so one pass over the map finds one
		// lock for each direction in turn. It ends early when all are built.
		if (up != static_cast<DiagDirection>(found) || !IsTileType(tile, MP_CLEAR)) continue;
		const TileIndex lower = TileAddByDiagDir(tile, ReverseDiagDir(up));
		const TileIndex upper = TileAddByDiagDir(tile, up);
		// A lock takes three tiles in a row, the slope in the middle and level ground at both
		// ends.
		if (GetTileSlope(lower) != SLOPE_FLAT || GetTileSlope(upper) != SLOPE_FLAT) continue;
		MakeLockTile(tile, OWNER, LOCK_PART_MIDDLE, up, WATER_CLASS_CANAL);
		MakeLockTile(lower, OWNER, LOCK_PART_LOWER, up, WATER_CLASS_CANAL);
		MakeLockTile(upper, OWNER, LOCK_PART_UPPER, up, WATER_CLASS_CANAL);
		found++;
	}
}

/** Entrances of tunnels for rails, electric rails, roads and trams, in each direction. */
void BuildTunnelEntrances()
{
	constexpr Owner OWNER = COMPANY_FIRST;
	constexpr unsigned KINDS = 4;
	unsigned found = 0;
	// The search runs from the far end of the map, while that for locks runs from the start. Only
	// clear tiles are taken, so what has been built before stays.
	for (TileIndex tile = MapSize() - 1; tile > 0 && found < KINDS * DIAGDIR_END; tile--) {
		const DiagDirection up = GetInclinedSlopeDirection(GetTileSlope(tile));
		if (up != static_cast<DiagDirection>(found / KINDS) || !IsTileType(tile, MP_CLEAR)) continue;
		// Four kinds in a row share a direction: a count of 5 means direction 1 and electric
		// rails.
		switch (found++ % KINDS) {
			case 0: MakeRailTunnel(tile, OWNER, up, RAILTYPE_RAIL); break;
			case 1: MakeRailTunnel(tile, OWNER, up, RAILTYPE_ELECTRIC); break;
			case 2: MakeRoadTunnel(tile, OWNER, up, ROADTYPES_ROAD); break;
			default: MakeRoadTunnel(tile, OWNER, up, ROADTYPES_ALL); break;
		}
	}
}

/** A tile by its place along an axis and across it. */
TileIndex Along(Axis axis, unsigned along, unsigned across)
{
	return axis == AXIS_X ? TileXY(along, across) : TileXY(across, along);
}

void BuildBridge(Axis axis, unsigned from, unsigned to, unsigned across, BridgeType type, TransportType transport,
	RailType rail_type, RoadTypes road_types)
{
	constexpr Owner OWNER = COMPANY_FIRST;
	const DiagDirection south = AxisToDiagDir(axis);
	// Each ramp faces the other one. The road types count only for roads, the rail type only for
	// other transport.
	for (const unsigned along : {from, to}) {
		const TileIndex ramp = Along(axis, along, across);
		const DiagDirection dir = along == from ? south : ReverseDiagDir(south);
		if (transport == TRANSPORT_ROAD) {
			MakeRoadBridgeRamp(ramp, OWNER, type, dir, road_types);
		} else {
			MakeBridgeRamp(ramp, OWNER, type, dir, transport, rail_type);
		}
	}
	// Only the tiles strictly between the ramps are marked, and what lies below the bridge stays.
	for (unsigned along = from + 1; along < to; along++) SetBridgeMiddle(Along(axis, along, across), axis);
}

} // namespace

/** Nothing is left of what was there before. */
static void MakeNewMap()
{
	// Industries, towns and animated tiles are kept outside the map array, so a new map alone
	// would not remove them.
	InitializeIndustries();
	InitializeTowns();
	InitializeAnimatedTiles();
	AllocateMap(SIZE, SIZE);
	InitializeLandscape();
}

// This discards the whole world, so it has to come before anything is built.
void MakeFlatLand(unsigned height)
{
	MakeNewMap();
	for (TileIndex tile = 0; tile < MapSize(); tile++) SetTileHeight(tile, height);
}

TileIndex SlopeAt(unsigned number, unsigned row)
{
	// A slope needs the heights of 2 x 2 tiles, so with 3 between them no two slopes share a
	// corner. Slope 2 in row 1 is at (10, 9).
	constexpr unsigned DISTANCE = 3;
	return TileXY(4 + number * DISTANCE, 6 + row * DISTANCE);
}

void MakeFieldOfSlopes(unsigned rows, unsigned height)
{
	constexpr Slope STEEP[] = {SLOPE_STEEP_W, SLOPE_STEEP_S, SLOPE_STEEP_E, SLOPE_STEEP_N};
	constexpr unsigned NOT_STEEP = NUM_SLOPES - std::size(STEEP);
	MakeFlatLand(height);
	for (unsigned i = 0; i < NUM_SLOPES; i++) {
		// Number 0 is slope 1, as flat land is left out. The steep slopes don't follow on in their
		// values, so they come from the table.
		const Slope slope = i < NOT_STEEP ? static_cast<Slope>(i + 1) : STEEP[i - NOT_STEEP];
		for (unsigned row = 0; row < rows; row++) {
			const TileIndex tile = SlopeAt(i, row);
			// In the order of Corner: west, south, east, north. A tile's own height is that of its
			// north corner.
			const TileIndex corners[] = {
				tile + TileDiffXY(1, 0), tile + TileDiffXY(1, 1), tile + TileDiffXY(0, 1), tile};
			for (Corner corner = CORNER_W; corner < CORNER_END; ++corner) {
				SetTileHeight(corners[corner], height + GetSlopeZInCorner(slope, corner) / TILE_HEIGHT);
			}
		}
	}
	for (unsigned x = 1; x + 1 < SIZE; x++) { // no cliffs beside the highest corners
		for (unsigned y = 1; y + 1 < SIZE; y++) {
			unsigned highest = TileHeight(TileXY(x, y)) + 1;
			for (DiagDirection dir = DIAGDIR_NE; dir < DIAGDIR_END; ++dir) {
				// A tile is raised to one level below its highest neighbour and never lowered: 1
				// beside 3 becomes 2, 1 beside 2 stays 1. The map's border is left out because it
				// lacks neighbours.
				highest = std::max(highest, TileHeight(TileAddByDiagDir(TileXY(x, y), dir)));
			}
			SetTileHeight(TileXY(x, y), highest - 1);
		}
	}
}

void MakeValleyWithBridges(Axis axis)
{
	constexpr unsigned MIDDLE = SIZE / 2;
	MakeNewMap();
	for (unsigned along = 0; along < SIZE; along++) {
		for (unsigned across = 0; across < SIZE; across++) { // up to the rim, without a cliff there
			const unsigned distance = along < MIDDLE ? MIDDLE - along : along - MIDDLE;
			const unsigned to_edge = std::min({along, across, SIZE - 1 - along, SIZE - 1 - across});
			// The floor is flat up to 3 tiles from the middle, then rises a level every 2 tiles:
			// distance 4 gives 1, 6 gives 2, and 10 or more gives 4. Towards the border, to_edge
			// brings the land down to 0.
			SetTileHeight(Along(axis, along, across), std::min<unsigned>(Clamp<int>(distance / 2, 1, 5) - 1, to_edge));
		}
	}
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsValidTile(tile)) LetWaterIn(tile);
	}

	unsigned across = 5;
	for (BridgeType type = 0; type < MAX_BRIDGES; type++, across += 3) {
		const bool road = type % 3 == 2;
		// Values 1 to 3, never 0, which would be a road without any type.
		const RoadTypes road_types = static_cast<RoadTypes>(1 + type / 3 % 3);
		const unsigned half = 7 + type % 3;
		// Lengths vary with the type. Type 5 is a road bridge with half = 9: it runs from 23 to
		// 40, at across = 20.
		BuildBridge(axis, MIDDLE - half, MIDDLE + half - type % 2, across, type, road ? TRANSPORT_ROAD : TRANSPORT_RAIL,
			static_cast<RailType>(type % (RAILTYPE_MAGLEV + 1)), road_types);
	}
	// The loop has left across at the next free place, which the aqueduct takes.
	BuildBridge(axis, MIDDLE - 8, MIDDLE + 8, across, 0, TRANSPORT_WATER, RAILTYPE_RAIL, ROADTYPES_NONE);
}

void MakeScenery()
{
	MakeNewMap();
	for (unsigned y = 1; y < MapMaxY(); y++) {
		for (unsigned x = 1; x < MapMaxX(); x++) SetTileHeight(TileXY(x, y), HeightAt(x, y));
	}
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (!IsValidTile(tile)) continue;
		// Water comes second because it replaces the plants on low tiles.
		LetPlantsGrow(tile);
		LetWaterIn(tile);
	}
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsValidTile(tile)) TileLoopClearHelper(tile);
	}
	// The buildings come last: the searches for locks and tunnels need the final slopes and pass
	// over tiles that are no longer clear.
	BuildHouses();
	DigCanals();
	BuildTunnelEntrances();
}

ViewPort WholeMap(ZoomLevel zoom)
{
	ViewPort vp;
	vp.left = 1; // as in the game, where the map's middle lies at an odd column and labels at even ones
	vp.zoom = zoom;
	// The map is a diamond twice as wide as high. With tiles of 32 pixels, 64 x 64 of them give
	// 126 * 32 = 4032 by 2016, before the zoom shrinks the picture.
	vp.virtual_width = static_cast<int>((MapSizeX() + MapSizeY() - 2) * TILE_PIXELS);
	vp.virtual_height = vp.virtual_width / 2;
	vp.virtual_left = -static_cast<int>(MapMaxX() * TILE_PIXELS);
	vp.width = UnscaleByZoom(vp.virtual_width, zoom);
	vp.height = UnscaleByZoom(vp.virtual_height, zoom);
	return vp;
}

Picture DrawPicture(int width, int height, FunctionRef<void()> draw)
{
	Picture picture{width, height, std::vector<uint32_t>(static_cast<size_t>(width) * height)};
	// Drawing goes through the global screen, so it is lent to the picture and put back
	// afterwards, along with whatever draw changed in it.
	const DrawPixelInfo screen = _screen;
	_screen_disable_anim = true;
	_screen = {picture.pixels.data(), 0, 0, width, height, width, ZOOM_NORMAL};
	const DrawInto whole(_screen);
	draw();
	_screen = screen;
	_screen_disable_anim = false;
	return picture;
}

Picture DrawView(const ViewPort &vp, int block_width, int block_height)
{
	const auto world_x = [&vp](int x) { return vp.virtual_left + ScaleByZoom(x, vp.zoom); };
	const auto world_y = [&vp](int y) { return vp.virtual_top + ScaleByZoom(y, vp.zoom); };
	return DrawPicture(vp.width, vp.height, [&] {
		// The view's left edge becomes column 0 of the picture.
		_cur_dpi->left = vp.left;
		for (int y = 0; y < vp.height; y += block_height) {
			for (int x = 0; x < vp.width; x += block_width) {
				// Blocks at the right and lower edges are cut to fit: a width of 100 in blocks of
				// 64 gives 0 to 64 and 64 to 100. Block sizes must be above 0, or the loops would
				// not advance.
				ViewportDoDraw(&vp, world_x(x), world_y(y), world_x(std::min(x + block_width, vp.width)),
					world_y(std::min(y + block_height, vp.height)));
			}
		}
	});
}

void KeepPicture(const Picture &picture, const std::string &name)
{
	const char *folder = std::getenv("QUARVEX_PICTURES");
	if (folder == nullptr) return;
	const auto rows = [&picture](void *buf, unsigned y, unsigned pitch, unsigned n) {
		for (unsigned row = 0; row < n; row++) {
			// The picture's rows follow each other without gaps, while those of the buffer are
			// pitch pixels apart.
			std::copy_n(&picture.pixels[static_cast<size_t>(y + row) * picture.width], picture.width,
				static_cast<uint32_t *>(buf) + row * pitch);
		}
	};
	MakePNGImage(std::string(folder) + '/' + name + ".png",
		{rows, static_cast<unsigned>(picture.width), static_cast<unsigned>(picture.height), 32, {}});
}
