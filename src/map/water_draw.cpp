/**
 * The look of water: banks of canals and rivers where they meet land, coasts, locks and ship depots.
 */
#include "catalogue/sprites.h"
#include "command/acting.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "industry/industry_map.h"
#include "map/bridge.h"
#include "map/land_patches.h"
#include "map/tile_draw.h"
#include "map/water.h"
#include "newgrf/infrastructure.h"
#include "rail/rail_map.h"
#include "station/station_map.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"

/** Of an add-on, or else the built-in one. */
static SpriteID GetWaterSprite(CanalFeature feature, TileIndex tile, SpriteID built_in)
{
	const SpriteID custom = GetCanalSprite(feature, tile);
	return custom != 0 ? custom : built_in;
}

/** The place in runs of pictures for slopes and locks, by the direction in which the water rises. */
static constexpr uint8_t SLOPE_SPRITE[DIAGDIR_END] = {1, 0, 2, 3};

/* Banks. */

/** Whether a slope with one raised corner has its foot on the side that it is seen from. */
static bool IsCoastWatered(Slope tileh, Direction from)
{
	switch (tileh) {
		case SLOPE_W: return from == DIR_NE || from == DIR_E || from == DIR_SE;
		case SLOPE_S: return from == DIR_N || from == DIR_NE || from == DIR_NW;
		case SLOPE_E: return from == DIR_SW || from == DIR_W || from == DIR_NW;
		case SLOPE_N: return from == DIR_SE || from == DIR_S || from == DIR_SW;
		default: return false;
	}
}

/** Whether water goes on in a tile, seen from a direction. Then there is no bank. */
static bool IsWateredTile(TileIndex tile, Direction from)
{
	if (tile == INVALID_TILE) return false; // the map ends there

	const auto is_water_below = [tile] { return IsTileOnWater(tile); };
	const TileIndex asking = TileAddByDir(tile, from);
	switch (GetTileType(tile)) {
		case MP_WATER:
			switch (GetWaterTileType(tile)) {
				case WATER_TILE_CLEAR:
				case WATER_TILE_DEPOT: return true;
				case WATER_TILE_LOCK: return DiagDirToAxis(GetLockDirection(tile)) == DiagDirToAxis(DirToDiagDir(from));
				case WATER_TILE_COAST: return IsCoastWatered(GetTileSlope(tile), from);
			}
			return false;
		case MP_RAILWAY:
			return GetRailGroundType(tile) == RAIL_GROUND_WATER && IsCoastWatered(GetTileSlope(tile), from);
		case MP_STATION:
			switch (GetStationType(tile)) {
				case STATION_OILRIG: return IsOilRigTile(asking) || IsTileType(asking, MP_INDUSTRY) || is_water_below();
				case STATION_DOCK: return GetTileSlope(tile) == SLOPE_FLAT;
				case STATION_BUOY: return true;
				default: return false;
			}
		case MP_INDUSTRY: {
			const bool same = IsTileType(asking, MP_INDUSTRY) && GetIndustryIndex(asking) == GetIndustryIndex(tile);
			return IsOilRigTile(asking) || same || is_water_below();
		}
		case MP_TUNNELBRIDGE:
			return GetTunnelBridgeTransportType(tile) == TRANSPORT_WATER &&
				   ReverseDiagDir(GetTunnelBridgeDirection(tile)) == DirToDiagDir(from);
		default: return false;
	}
}

/** Banks at the edges without water, and in the corners between them; `base` is the first of twelve pictures. */
static void DrawWaterEdges(SpriteID base, TileIndex tile)
{
	constexpr int OUTER_CORNERS = 4;
	constexpr int INNER_CORNERS = 8;
	/* Each edge, and the corner between it and the next one, seen from there. */
	static constexpr struct {
		TileIndexDiffC edge;
		Direction edge_from;
		TileIndexDiffC corner;
		Direction corner_from;
	} SIDES[] = {
		{{-1, 0}, DIR_SW, {-1, 1}, DIR_W},
		{{0, 1}, DIR_NW, {1, 1}, DIR_N},
		{{1, 0}, DIR_NE, {1, -1}, DIR_E},
		{{0, -1}, DIR_SE, {-1, -1}, DIR_S},
	};

	const auto is_watered = [tile](TileIndexDiffC step, Direction from) {
		return IsWateredTile(TileAddWrap(tile, step), from);
	};
	bool watered[4];
	for (int i = 0; i < 4; i++) watered[i] = is_watered(SIDES[i].edge, SIDES[i].edge_from);

	for (int i = 0; i < 4; i++) {
		if (!watered[i]) DrawGroundSprite(base + i, 0);
	}
	for (int i = 0; i < 4; i++) {
		if (watered[i] != watered[(i + 1) % 4]) continue;
		if (!watered[i]) {
			DrawGroundSprite(base + OUTER_CORNERS + i, 0);
		} else if (!is_watered(SIDES[i].corner, SIDES[i].corner_from)) {
			DrawGroundSprite(base + INNER_CORNERS + i, 0);
		}
	}
}

/* Water as ground. */

static void DrawRiverGround(const TileInfo *ti)
{
	constexpr int NUM_EDGE_SPRITES = 12;
	SpriteID edges = GetCanalSprite(CF_RIVER_EDGE, ti->tile);
	SpriteID image = SPR_WATER;
	const DiagDirection up = GetInclinedSlopeDirection(ti->tileh);
	if (up != INVALID_DIAGDIR) {
		const SpriteID custom = GetCanalSprite(CF_RIVER_SLOPE, ti->tile);
		image = (custom != 0 ? custom : SPR_WATER_SLOPE) + SLOPE_SPRITE[up];
		/* Whoever draws slopes draws banks for them, too. */
		if (custom != 0 && edges != 0) edges += NUM_EDGE_SPRITES * (1 + SLOPE_SPRITE[up]);
	}
	DrawGroundSprite(image, 0);
	if (edges == 0 && up == INVALID_DIAGDIR) edges = SPR_RIVER_BANK; // rapids have none
	if (edges != 0) DrawWaterEdges(edges, ti->tile);
}

void DrawWaterClassGround(const TileInfo *ti)
{
	switch (GetWaterClass(ti->tile)) {
		case WATER_CLASS_SEA: DrawGroundSprite(SPR_SEA_PATCHES + LAND_PATCHES.CornersAt(ti->x, ti->y), 0); break;
		case WATER_CLASS_CANAL:
			DrawGroundSprite(SPR_WATER, 0);
			DrawWaterEdges(GetWaterSprite(CF_DIKES, ti->tile, SPR_CANAL_BANK), ti->tile);
			break;
		case WATER_CLASS_RIVER: DrawRiverGround(ti); break;
		case WATER_CLASS_INVALID: break;
	}
}

void DrawShoreTile(Slope tileh)
{
	static constexpr uint8_t tileh_to_shoresprite[32] = {0, 1, 2, 3, 4, 16, 6, 7, 8, 9, 17, 11, 12, 13, 14, 0, //
		0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 5, 0, 10, 15, 0};
	DrawGroundSprite(SPR_SHORE + tileh_to_shoresprite[tileh], 0);
}

/* Locks and depots have a wall along each side of the water. */

static void AddWall(const TileInfo *ti, Axis axis, bool front, SpriteID image, PaletteID pal)
{
	constexpr int WALL_HEIGHT = 20;
	constexpr int FAR_SIDE = TILE_SIZE - 1;
	const bool along_x = axis == AXIS_X;
	const int dx = front && !along_x ? FAR_SIDE : 0;
	const int dy = front && along_x ? FAR_SIDE : 0;
	AddSortableSpriteToDraw(image, pal, ti->x + dx, ti->y + dy, along_x ? TILE_SIZE : 1, along_x ? 1 : TILE_SIZE,
		WALL_HEIGHT, ti->z, IsTransparencySet(TO_BUILDINGS));
}

static void DrawLock(const TileInfo *ti)
{
	constexpr int PART_SPRITES = 8;
	constexpr int FRONT_WALLS = 4;
	const LockPart part = GetLockPart(ti->tile);
	const DiagDirection up = GetLockDirection(ti->tile);

	SpriteID ground = SPR_WATER;
	if (part == LOCK_PART_MIDDLE) {
		ground = GetWaterSprite(CF_WATERSLOPE, ti->tile, SPR_WATER_SLOPE) + SLOPE_SPRITE[up];
	}
	DrawGroundSprite(ground, 0);
	if (IsInvisibilitySet(TO_BUILDINGS)) return;

	SpriteID walls = GetCanalSprite(CF_LOCKS, ti->tile);
	if (walls == 0) {
		const unsigned sea_level = part == LOCK_PART_UPPER ? TILE_HEIGHT : 0;
		walls = ti->z > sea_level ? SPR_LOCK_INLAND : SPR_LOCK;
	}
	walls += PART_SPRITES * part + SLOPE_SPRITE[up];
	AddWall(ti, DiagDirToAxis(up), false, walls, 0);
	AddWall(ti, DiagDirToAxis(up), true, walls + FRONT_WALLS, 0);
}

namespace {

/** The pictures of a half of a depot: the sides in company colours, and a back wall. */
struct DepotSprites {
	SpriteID front;
	SpriteID back; ///< 0: none
};

} // namespace

static constexpr DepotSprites GetDepotSprites(Axis axis, DepotPart part)
{
	if (part == DEPOT_PART_NORTH) return {SPR_SHIP_DEPOT + 2u + axis, 0};
	return {SPR_SHIP_DEPOT + axis, SPR_SHIP_DEPOT + 4u + axis};
}

static void DrawShipDepot(const TileInfo *ti)
{
	DrawWaterClassGround(ti);
	if (IsInvisibilitySet(TO_BUILDINGS)) return;

	const Axis axis = GetShipDepotAxis(ti->tile);
	const DepotSprites sprites = GetDepotSprites(axis, GetShipDepotPart(ti->tile));
	const PaletteID pal = GetCompanyPalette(GetTileOwner(ti->tile));
	if (sprites.back != 0) AddWall(ti, axis, false, sprites.back, pal);
	AddWall(ti, axis, true, sprites.front | SPRITE_MODIFIER_RECOLOUR, pal);
}

void DrawShipDepotSprite(int x, int y, int image)
{
	const Axis axis = static_cast<Axis>(image >> 1);
	const DepotSprites sprites = GetDepotSprites(axis, static_cast<DepotPart>(image & 1));
	const PaletteID pal = GetCompanyPalette(_local_company);
	const Point front = axis == AXIS_X ? RemapCoords(0, TILE_SIZE - 1, 0) : RemapCoords(TILE_SIZE - 1, 0, 0);

	DrawSprite(SPR_WATER, 0, x, y);
	if (sprites.back != 0) DrawSprite(sprites.back, pal, x, y);
	DrawSprite(sprites.front, pal, x + front.x, y + front.y);
}

void DrawTile_Water(TileInfo *ti)
{
	switch (GetWaterTileType(ti->tile)) {
		case WATER_TILE_CLEAR:
			DrawWaterClassGround(ti);
			DrawBridgeMiddle(ti);
			break;
		case WATER_TILE_COAST:
			DrawShoreTile(ti->tileh);
			DrawBridgeMiddle(ti);
			break;
		case WATER_TILE_LOCK: DrawLock(ti); break;
		case WATER_TILE_DEPOT: DrawShipDepot(ti); break;
	}
}
