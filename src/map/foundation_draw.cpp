/**
 * Foundations: walls and ground that lift a tile for what stands on it.
 *
 * Only two sides of a foundation can be seen. Coping stones show where it stands higher than its northern neighbours.
 */
#include "base/log.h"
#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/land.h"
#include "viewport/viewport_func.h"

namespace {

/** The pictures with the same coping. */
struct FoundationSprites {
	SpriteID leveled;  ///< plus the slope under it
	SpriteID inclined; ///< plus two for each highest corner, and one for ramps along y
	SpriteID half;     ///< plus the corner
};

/** By the northern edges at which the neighbour is as high: none, NW, NE, both. */
constexpr FoundationSprites FOUNDATIONS[] = {
	{SPR_FOUNDATION_BOTH - 1, SPR_FOUNDATION_INCLINED_BOTH, SPR_FOUNDATION_HALF},
	{SPR_FOUNDATION_NO_NW - 1, SPR_FOUNDATION_INCLINED_NO_NW, SPR_FOUNDATION_HALF + 4},
	{SPR_FOUNDATION_NO_NE - 1, SPR_FOUNDATION_INCLINED_NO_NE, SPR_FOUNDATION_HALF + 8},
	{SPR_FOUNDATION_PLAIN - 1, SPR_FOUNDATION_INCLINED_PLAIN, SPR_FOUNDATION_HALF + 12},
};

/* From a foundation's top left corner to the ground on it: ground lies as high as the walls, or one level above. */
constexpr Point ON_TOP = {31, 1};
constexpr Point AT_FOOT = {31, 9};

void PutGround(Point offset) { OffsetGroundSprite(offset.x, offset.y); }

void AddBlock(const TileInfo *ti, SpriteID image, int z)
{
	AddSortableSpriteToDraw(image, 0, ti->x, ti->y, TILE_SIZE, TILE_SIZE, TILE_HEIGHT - 1, z);
}

void AddRamp(const TileInfo *ti, const FoundationSprites &sprites, Corner highest, Foundation f)
{
	const bool along_x = f == FOUNDATION_INCLINED_X;
	AddSortableSpriteToDraw(sprites.inclined + 2 * highest + (along_x ? 0 : 1), 0, ti->x, ti->y,
		along_x ? TILE_SIZE : 1, along_x ? 1 : TILE_SIZE, TILE_HEIGHT, ti->z);
	PutGround(AT_FOOT);
}

void AddHalf(const TileInfo *ti, const FoundationSprites &sprites, Corner corner, int z)
{
	constexpr int HALF = TILE_SIZE / 2;
	const int dx = corner == CORNER_W || corner == CORNER_S ? HALF : 0;
	const int dy = corner == CORNER_S || corner == CORNER_E ? HALF : 0;
	AddSortableSpriteToDraw(sprites.half + corner, 0, ti->x + dx, ti->y + dy, HALF, HALF, TILE_HEIGHT - 1, z);
	PutGround(AT_FOOT);
}

void DrawSteepFoundation(TileInfo *ti, const FoundationSprites &sprites, Foundation f)
{
	/* Of these, the lower half is drawn on its own. */
	const bool upper_half_only = f == FOUNDATION_STEEP_BOTH || IsNonContinuousFoundation(f);
	if (!upper_half_only) AddBlock(ti, sprites.leveled + (ti->tileh & ~SLOPE_STEEP), ti->z);

	const Corner highest = GetHighestSlopeCorner(ti->tileh);
	ti->z += ApplyFoundationToSlope(f, &ti->tileh);
	if (IsInclinedFoundation(f)) {
		AddRamp(ti, sprites, highest, f);
	} else if (f == FOUNDATION_LEVELED) {
		AddBlock(ti, sprites.leveled + SlopeWithOneCornerRaised(highest), static_cast<int>(ti->z - TILE_HEIGHT));
		PutGround(ON_TOP);
	} else if (f == FOUNDATION_STEEP_LOWER) {
		PutGround(ON_TOP);
	} else {
		AddHalf(ti, sprites, highest, static_cast<int>(ti->z + TILE_HEIGHT));
	}
}

/** Track round a corner needs that corner as high as its neighbours. */
void DrawRailFoundation(const TileInfo *ti, const FoundationSprites &sprites, Corner corner)
{
	SpriteID image = sprites.inclined + 2 * corner;
	if (ti->tileh == SLOPE_NS || ti->tileh == SLOPE_EW) {
		image = sprites.leveled + ComplementSlope(SlopeWithOneCornerRaised(corner));
	} else if (ti->tileh == SLOPE_SW || ti->tileh == SLOPE_NE) {
		image++;
	}
	AddBlock(ti, image, ti->z);
	PutGround(AT_FOOT);
}

} // namespace

void DrawFoundation(TileInfo *ti, Foundation f)
{
	if (f == FOUNDATION_NONE) return;

	unsigned z;
	const Slope top = GetFoundationSlope(ti->tile, &z);
	const int coping = (HasFoundationNW(ti->tile, top, z) ? 0 : 1) + (HasFoundationNE(ti->tile, top, z) ? 0 : 2);
	const FoundationSprites &sprites = FOUNDATIONS[coping];

	if (IsSteepSlope(ti->tileh)) {
		DrawSteepFoundation(ti, sprites, f);
		return;
	}
	if (f == FOUNDATION_LEVELED) {
		AddBlock(ti, sprites.leveled + ti->tileh, ti->z);
		PutGround(ON_TOP);
	} else if (IsNonContinuousFoundation(f)) {
		AddHalf(ti, sprites, static_cast<Corner>(f - FOUNDATION_HALFTILE_W), ti->z);
	} else if (IsRailFoundation(f)) {
		DrawRailFoundation(ti, sprites, static_cast<Corner>(f - FOUNDATION_RAIL_W));
	} else if (IsInclinedFoundation(f)) {
		AddRamp(ti, sprites, GetHighestSlopeCorner(ti->tileh), f);
	} else {
		NOT_REACHED();
	}
	ti->z += ApplyFoundationToSlope(f, &ti->tileh);
}
