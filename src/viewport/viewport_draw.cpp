/**
 * Drawing the world, from back to front.
 *
 * Flat pictures of the ground lie under all others, so they are drawn while the tiles are walked. Meanwhile things with
 * a body are collected. They have a box in the world, and the boxes decide what stands before what. A body may carry
 * parts, which are drawn right after it.
 */
#include <algorithm>
#include <array>
#include <vector>

#include "base/log.h"
#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "gfx/blitter/factory.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "grid/land_shapes.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "settings/game_rules.h"
#include "viewport/body_sort.h"
#include "viewport/scene.h"
#include "viewport/texteff.h"
#include "viewport/tile_place.h"
#include "viewport/tilehighlight.h"
#include "viewport/view_draw.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

bool _draw_bounding_boxes;

namespace {

/** A picture and the place of its anchor point on the picture of the whole world. */
struct TileSpriteEntry {
	SpriteID image;
	PaletteID pal;
	const SubSprite *sub;
	int x;
	int y;
};

/** Where the pictures of a body lie in the list: its own, if it has one, and then its parts. */
struct ParentSpriteEntry {
	int begin;
	int end;
};

constexpr int NONE = -1;

enum class Combine {
	OFF,
	PENDING, ///< the next body starts a group
	ACTIVE,  ///< bodies become parts of the last one
};

/** Everything about the view that is being drawn; between two views the lists are empty. */
struct ViewportDrawState {
	DrawPixelInfo dpi; ///< the part of the world, in pixels of the world

	std::vector<Body> bodies;
	std::vector<ParentSpriteEntry> parents; ///< one for each body
	std::vector<TileSpriteEntry> pictures;
	int first_vehicle = 0; ///< all bodies before it belong to their tile

	int parent = NONE; ///< the body that gets the parts that come next; none when it lies outside
	Point corner = {}; ///< top left of its picture
	Combine combine = Combine::OFF;

	/* Of the tile that is being drawn. */
	FoundationPart foundation_part = FOUNDATION_PART_NONE;
	std::array<int, FOUNDATION_PART_END> foundation = {NONE, NONE}; ///< what the ground lies on
	std::array<Point, FOUNDATION_PART_END> foundation_offset; ///< where that ground lies in the picture of the world
};

ViewportDrawState _vd;
const TileInfo *_cur_ti;

/** Whether a part of the picture of the whole world is being drawn; the right and bottom edges don't belong to it. */
bool IsInView(const Rect &r)
{
	const DrawPixelInfo &dpi = _vd.dpi;
	const int rounding = GetRounding(dpi.zoom);
	return r.left < dpi.left + dpi.width && r.right + rounding > dpi.left && r.top < dpi.top + dpi.height &&
		   r.bottom + rounding > dpi.top;
}

Rect GetSpriteRect(SpriteID image, Point at)
{
	const Sprite *sprite = GetSprite(image & SPRITE_MASK, ST_NORMAL, _vd.dpi.zoom);
	const int left = at.x + sprite->x_offs;
	const int top = at.y + sprite->y_offs;
	return {left, top, left + sprite->width, top + sprite->height};
}

/** Glass shows what is behind it, darker. */
void MakeTransparent(SpriteID &image, PaletteID &pal)
{
	image |= SPRITE_MODIFIER_TRANSPARENT;
	pal = SPR_MAP_TRANSPARENT;
}

/** Adds a part to a body, mostly to the last one. */
void AddPart(int body, SpriteID image, PaletteID pal, int x, int y, const SubSprite *sub)
{
	ParentSpriteEntry &parent = _vd.parents[body];
	const int end = static_cast<int>(_vd.pictures.size());
	if (parent.end != end) { // others came since: all its pictures move behind theirs
		for (int i = parent.begin; i < parent.end; i++) _vd.pictures.push_back(TileSpriteEntry(_vd.pictures[i]));
		parent.begin = end;
	}
	_vd.pictures.push_back({image, pal, sub, x, y});
	parent.end = static_cast<int>(_vd.pictures.size());
}

/** A flat picture at a world point; it lies under everything that has a body. */
void AddTileSpriteToDraw(SpriteID image, PaletteID pal, int x, int y, int z, const SubSprite *sub = nullptr,
	int extra_offs_x = 0, int extra_offs_y = 0)
{
	const Point pt = RemapCoords(x, y, z);
	DrawSprite(image, pal, pt.x + extra_offs_x, pt.y + extra_offs_y, sub);
}

} // namespace

/* Adding pictures. */

/** Both ways to draw on the ground have their own copy: a view from afar draws thousands of flat tiles. */
static inline void AddGroundSprite(SpriteID image, PaletteID pal, int32_t x, int32_t y, int z, const SubSprite *sub,
	int extra_offs_x, int extra_offs_y)
{
	if (_vd.foundation_part == FOUNDATION_PART_NONE) _vd.foundation_part = FOUNDATION_PART_NORMAL;

	const int foundation = _vd.foundation[_vd.foundation_part];
	if (foundation == NONE) {
		const int tile_x = static_cast<int>(_cur_ti->x), tile_y = static_cast<int>(_cur_ti->y);
		AddTileSpriteToDraw(
			image, pal, tile_x + x, tile_y + y, static_cast<int>(_cur_ti->z) + z, sub, extra_offs_x, extra_offs_y);
		return;
	}
	const Point offset = _vd.foundation_offset[_vd.foundation_part];
	const Point pt = RemapCoords(x, y, z);
	AddPart(foundation, image, pal, offset.x + pt.x + extra_offs_x, offset.y + pt.y + extra_offs_y, sub);
}

void DrawGroundSpriteAt(SpriteID image, PaletteID pal, int32_t x, int32_t y, int z, const SubSprite *sub,
	int extra_offs_x, int extra_offs_y)
{
	AddGroundSprite(image, pal, x, y, z, sub, extra_offs_x, extra_offs_y);
}

void DrawGroundSprite(SpriteID image, PaletteID pal, const SubSprite *sub, int extra_offs_x, int extra_offs_y)
{
	AddGroundSprite(image, pal, 0, 0, 0, sub, extra_offs_x, extra_offs_y);
}

void OffsetGroundSprite(int x, int y)
{
	switch (_vd.foundation_part) {
		case FOUNDATION_PART_NONE: _vd.foundation_part = FOUNDATION_PART_NORMAL; break;
		case FOUNDATION_PART_NORMAL: _vd.foundation_part = FOUNDATION_PART_HALFTILE; break;
		default: NOT_REACHED();
	}
	_vd.foundation[_vd.foundation_part] = _vd.parent;
	_vd.foundation_offset[_vd.foundation_part] = {_vd.corner.x + x, _vd.corner.y + y};
}

void DrawSelectionSprite(SpriteID image, PaletteID pal, const TileInfo *ti, int z_offset, FoundationPart part)
{
	if (_vd.foundation[part] == NONE) {
		AddTileSpriteToDraw(image, pal, static_cast<int>(ti->x), static_cast<int>(ti->y), ti->z + z_offset);
	} else {
		const Point offset = _vd.foundation_offset[part];
		AddPart(_vd.foundation[part], image, pal, offset.x, offset.y - z_offset, nullptr);
	}
}

void AddSortableSpriteToDraw(SpriteID image, PaletteID pal, int x, int y, int w, int h, int dz, int z, bool transparent,
	int bb_offset_x, int bb_offset_y, int bb_offset_z, const SubSprite *sub)
{
	if (transparent) MakeTransparent(image, pal);
	const Point pt = RemapCoords(x, y, z);

	if (_vd.combine == Combine::ACTIVE) {
		AddPart(_vd.parent, image, pal, pt.x, pt.y, sub);
		return;
	}

	_vd.parent = NONE;
	const auto box = [&] {
		return Rect{RemapCoords(x + w, y + bb_offset_y, 0).x, RemapCoords(x + bb_offset_x, y + bb_offset_y, z + dz).y,
			RemapCoords(x + bb_offset_x, y + h, 0).x + 1, RemapCoords(x + w, y + h, z + bb_offset_z).y + 1};
	};
	const Rect picture = image == SPR_EMPTY_BOX ? box() : GetSpriteRect(image, pt);
	Rect visible = picture;
	if (_draw_bounding_boxes && image != SPR_EMPTY_BOX) {
		const Rect b = box();
		visible = {std::min(visible.left, b.left), std::min(visible.top, b.top), std::max(visible.right, b.right),
			std::max(visible.bottom, b.bottom)};
	}
	if (!IsInView(visible)) return;

	_vd.parent = static_cast<int>(_vd.bodies.size());
	_vd.corner = {picture.left, picture.top};
	_vd.bodies.push_back({x + bb_offset_x, std::max(x + bb_offset_x, x + w - 1), y + bb_offset_y,
		std::max(y + bb_offset_y, y + h - 1), z + bb_offset_z, std::max(z + bb_offset_z, z + dz - 1)});
	const int begin = static_cast<int>(_vd.pictures.size());
	if (image != SPR_EMPTY_BOX) _vd.pictures.push_back({image, pal, sub, pt.x, pt.y});
	_vd.parents.push_back({begin, static_cast<int>(_vd.pictures.size())});
	if (_vd.combine == Combine::PENDING) _vd.combine = Combine::ACTIVE;
}

void AddChildSpriteScreen(SpriteID image, PaletteID pal, int x, int y, bool transparent, const SubSprite *sub)
{
	if (_vd.parent == NONE) return;
	if (transparent) MakeTransparent(image, pal);
	AddPart(_vd.parent, image, pal, _vd.corner.x + x, _vd.corner.y + y, sub);
}

void StartSpriteCombine() { _vd.combine = Combine::PENDING; }

void EndSpriteCombine() { _vd.combine = Combine::OFF; }

/* The land. */

/** Whether the game's own buildings at a world point lie below the view. */
static bool IsBelowView(int x, int y, int z)
{
	return RemapCoords(x, y, z + 2 * TILE_HEIGHT).y - HIGHEST_BUILDING >= _vd.dpi.top + _vd.dpi.height;
}

/** Add-ons bring pictures for some types, as high as they like; and bridges are high. */
static bool MayBeTower(TileIndex tile)
{
	const TileType type = GetTileType(tile);
	return type == MP_HOUSE || type == MP_STATION || type == MP_INDUSTRY || type == MP_UNMOVABLE ||
		   (MayHaveBridgeAbove(type) && GB(_m[tile].m6, 6, 2) != 0);
}

/** What is drawn on the ground from now on lies on this tile. */
static void StartTile(const TileInfo &ti)
{
	_vd.foundation_part = FOUNDATION_PART_NONE;
	_vd.foundation = {NONE, NONE};
	_cur_ti = &ti;
}

/** Some tiles of a row of the screen, from left to right. */
static void DrawLandTiles(int x, int y, int columns)
{
	const bool is_anything_marked = IsAnythingMarked();
	const bool is_row_below = IsBelowView(x, y, 0); // what stands on hills may still be seen
	const TileIndexDiff next = TileDiffXY(-1, 1);
	TileInfo ti{static_cast<unsigned>(x), static_cast<unsigned>(y), SLOPE_FLAT, TileVirtXY(x, y), 0};
	for (; columns > 0; columns--, ti.x -= TILE_SIZE, ti.y += TILE_SIZE, ti.tile += next) {
		ti.tileh = GetLandSlope(ti.tile, ti.z);
		if (is_row_below && IsBelowView(ti.x, ti.y, ti.z) && !MayBeTower(ti.tile)) continue;
		StartTile(ti);
		_tile_type_procs[GetTileType(ti.tile)]->draw_tile(&ti);
		if (is_anything_marked) DrawTileHighlight(&ti);
	}
}

/** What is seen below the last tiles of the land. */
static void DrawCliff(int x, int y)
{
	const int levels = std::max<int>(TileHeight(TileVirtXY(x, y)), 1);
	for (int level = 0; level < levels; level++) AddTileSpriteToDraw(SPR_VOID, 0, x, y, level * TILE_HEIGHT);
}

/** The map has another column and row beyond the land, on which something may be marked. */
static void DrawMarksBeyondLand(int x, int y, const Rect &land)
{
	if (x < 0 || x > land.right || y < 0 || y > land.bottom || (x != land.right && y != land.bottom)) return;
	TileInfo ti{static_cast<unsigned>(x), static_cast<unsigned>(y), SLOPE_FLAT, TileVirtXY(x, y), 0};
	ti.tileh = GetTileSlope(ti.tile, &ti.z);
	StartTile(ti);
	DrawTileHighlight(&ti);
}

static void DrawTilesBeyondLand(int x, int y, int columns, const Rect &land)
{
	const bool is_anything_marked = IsAnythingMarked();
	for (; columns > 0; columns--, x -= TILE_SIZE, y += TILE_SIZE) {
		AddTileSpriteToDraw(SPR_VOID, 0, x, y, 0);
		if (is_anything_marked) DrawMarksBeyondLand(x, y, land);
	}
}

/** Visits the tiles that can reach into the view, row by row of the screen. */
static void DrawLandscape()
{
	constexpr int HIGHEST_TILE = 241; ///< pixels between a tile on the ground and the top of what may stand there
	const DrawPixelInfo &dpi = _vd.dpi;
	const int top = dpi.top - GetRounding(dpi.zoom);
	const int left = dpi.left - OVERHANG - GetRounding(dpi.zoom);
	const int right = dpi.left + dpi.width + OVERHANG;

	int x = ((top >> 1) - (left >> 2)) & TILE_MASK;
	int y = ((top >> 1) + (left >> 2) - TILE_SIZE) & TILE_MASK;
	const int rows = ((dpi.top + dpi.height - (x + y - HIGHEST_TILE) + 31) >> 5) * 2;
	const int columns = (right - 2 * (y - x) + 95) >> 6;

	const int first = HasFreeformEdges() ? static_cast<int>(TILE_SIZE) : 0;
	const Rect land = {first, first, static_cast<int>(MapMaxX() * TILE_SIZE), static_cast<int>(MapMaxY() * TILE_SIZE)};
	const int last_x = land.right - TILE_SIZE, last_y = land.bottom - TILE_SIZE;

	for (int row = 0; row < rows; row++) {
		/* Land lies between two columns. */
		const int begin = Clamp(std::max(x - last_x, first - y) / TILE_SIZE, 0, columns);
		const int end = Clamp(std::min(x - first, last_y - y) / TILE_SIZE + 1, begin, columns);
		const Point west = {x - begin * TILE_SIZE, y + begin * TILE_SIZE};
		const Point east = {x - end * TILE_SIZE, y + end * TILE_SIZE};

		DrawTilesBeyondLand(x, y, begin, land);
		if (begin < end) {
			if (west.x == last_x) DrawCliff(west.x, west.y);
			if (east.y == land.bottom) DrawCliff(east.x + TILE_SIZE, east.y - TILE_SIZE);
			DrawLandTiles(west.x, west.y, end - begin);
		}
		DrawTilesBeyondLand(east.x, east.y, columns - end, land);
		(row % 2 == 0 ? y : x) += TILE_SIZE;
	}
}

/* What stands on it. */

static void DrawPictures(int begin, int end)
{
	for (int i = begin; i < end; i++) {
		const TileSpriteEntry &p = _vd.pictures[i];
		DrawSprite(p.image, p.pal, p.x, p.y, p.sub);
	}
}

/** Most bodies stand in the order in which they were found, and so do their pictures: they are drawn in long runs. */
static void DrawBodies(const std::vector<int> &sorted)
{
	int begin = 0, end = 0;
	for (const int body : sorted) {
		const ParentSpriteEntry &next = _vd.parents[body];
		if (next.begin != end) {
			DrawPictures(begin, end);
			begin = next.begin;
		}
		end = next.end;
	}
	DrawPictures(begin, end);
}

static void DrawBoundingBoxes(const std::vector<int> &sorted)
{
	for (const int body : sorted) {
		const Body &box = _vd.bodies[body];
		const Point corner = RemapCoords(box.xmax + 1, box.ymax + 1, box.zmax + 1);
		const Point along_x = RemapCoords(box.xmin, box.ymax + 1, box.zmax + 1);
		const Point along_y = RemapCoords(box.xmax + 1, box.ymin, box.zmax + 1);
		const Point down = RemapCoords(box.xmax + 1, box.ymax + 1, box.zmin);
		DrawBox(corner.x, corner.y, along_x.x - corner.x, along_x.y - corner.y, along_y.x - corner.x,
			along_y.y - corner.y, down.x - corner.x, down.y - corner.y);
	}
}

/* The whole. */

/** The part of the current target that shows a rectangle of the world. */
static DrawPixelInfo GetPart(const ViewPort *vp, const Rect &world)
{
	const DrawPixelInfo &screen = *_cur_dpi;
	const int mask = -(1 << vp->zoom);
	DrawPixelInfo part;
	part.zoom = vp->zoom;
	part.left = world.left & mask;
	part.top = world.top & mask;
	part.width = (world.right - world.left) & mask;
	part.height = (world.bottom - world.top) & mask;
	part.pitch = screen.pitch;
	part.on_screen = {vp->left - UnscaleByZoom(vp->virtual_left & mask, vp->zoom),
		vp->top - UnscaleByZoom(vp->virtual_top & mask, vp->zoom)};
	const int x = UnscaleByZoom(part.left, vp->zoom) + part.on_screen.x - screen.left;
	const int y = UnscaleByZoom(part.top, vp->zoom) + part.on_screen.y - screen.top;
	part.dst = BlitterFactoryBase::CurrentBlitter()->MoveTo(screen.dst, x, y);
	return part;
}

/** Draws the ground, and finds what stands on it; `use_bodies` gets that from back to front. */
template <typename UseBodies>
static void WalkLand(const ViewPort *vp, const Rect &world, UseBodies use_bodies)
{
	_vd.dpi = GetPart(vp, world);
	const DrawInto part(_vd.dpi);
	_vd.parent = NONE;
	_vd.combine = Combine::OFF;

	DrawLandscape();
	_vd.first_vehicle = static_cast<int>(_vd.bodies.size());
	ViewportAddVehicles(*vp, &_vd.dpi);

	use_bodies(SortBodies(_vd.bodies));

	_vd.bodies.clear();
	_vd.parents.clear();
	_vd.pictures.clear();
}

/** Draws the land and what stands on it. */
static void DrawLand(const ViewPort *vp, const Rect &world)
{
	WalkLand(vp, world, [](const std::vector<int> &sorted) {
		DrawBodies(sorted);
		if (_draw_bounding_boxes) DrawBoundingBoxes(sorted);
	});
}

/** Draws all that is written over the land. */
static void DrawNames(const ViewPort *vp, const Rect &world)
{
	DrawPixelInfo part = GetPart(vp, world);
	ViewportAddTownNames(&part);
	ViewportAddStationNames(&part);
	ViewportAddSigns(&part);
	DrawTextEffects(&part);
	DrawLabels(&part);
}

void ViewportDoDraw(const ViewPort *vp, int left, int top, int right, int bottom)
{
	const Rect world = {left, top, right, bottom};
	DrawLand(vp, world);
	DrawNames(vp, world);
}

/** From the screen to the world. */
static Rect GetWorldRect(const ViewPort *vp, const Rect &screen)
{
	return {ScaleByZoom(screen.left - vp->left, vp->zoom) + vp->virtual_left,
		ScaleByZoom(screen.top - vp->top, vp->zoom) + vp->virtual_top,
		ScaleByZoom(screen.right - vp->left, vp->zoom) + vp->virtual_left,
		ScaleByZoom(screen.bottom - vp->top, vp->zoom) + vp->virtual_top};
}

/** Draws the land of a rectangle of the screen, in pieces: on a large screen there would be too many bodies at once. */
static void ViewportDrawChk(const ViewPort *vp, const Rect &screen)
{
	constexpr int LARGEST_PIECE = 20000000; ///< in pixels of the world; all that the handheld shows from farthest away

	const int width = screen.right - screen.left;
	const int height = screen.bottom - screen.top;
	if (static_cast<int64_t>(ScaleByZoom(width, vp->zoom)) * ScaleByZoom(height, vp->zoom) <= LARGEST_PIECE) {
		DrawLand(vp, GetWorldRect(vp, screen));
		return;
	}
	Rect first = screen, second = screen;
	if (width < height) {
		first.bottom = second.top = (screen.top + screen.bottom) >> 1;
	} else {
		first.right = second.left = (screen.left + screen.right) >> 1;
	}
	ViewportDrawChk(vp, first);
	ViewportDrawChk(vp, second);
}

/** Whether a vehicle is in the air: what it hides is far from the tile below it. */
static bool IsFlying(int body, TileIndex below)
{
	if (body < _vd.first_vehicle) return false;
	return !IsValidTile(below) || _vd.bodies[body].zmin >= static_cast<int>(GetTileMaxZ(below) + TILE_HEIGHT);
}

TileIndex GetTileOfBodyAt(const ViewPort *vp, int x, int y)
{
	/* A picture of one pixel. What covers it looks the same whatever was there before. */
	alignas(uint32_t) uint8_t pixel[sizeof(uint32_t)] = {};
	const auto draw_over = [&pixel](int body, uint8_t before) {
		std::ranges::fill(pixel, before);
		DrawPictures(_vd.parents[body].begin, _vd.parents[body].end);
		return pixel[0];
	};
	DrawPixelInfo target{pixel, x, y, 1, 1, 1, ZOOM_NORMAL};
	const DrawInto point(target);
	_screen_disable_anim = true;

	TileIndex tile = INVALID_TILE;
	WalkLand(vp, GetWorldRect(vp, {x, y, x + 1, y + 1}), [&](const std::vector<int> &sorted) {
		for (const int body : sorted) {
			const Body &box = _vd.bodies[body];
			const TileIndex below = TileVirtXY((box.xmin + box.xmax) / 2, (box.ymin + box.ymax) / 2);
			if (IsFlying(body, below) || draw_over(body, 0) != draw_over(body, UINT8_MAX)) continue;
			tile = below;
		}
	});

	_screen_disable_anim = false;
	return tile;
}

void DrawWindowViewport(const Window *w)
{
	const ViewPort *vp = w->viewport.get();
	DrawPixelInfo *const dpi = _cur_dpi;
	dpi->left += w->left;
	dpi->top += w->top;

	const Rect visible = {std::max(dpi->left, vp->left), std::max(dpi->top, vp->top),
		std::min(dpi->left + dpi->width, vp->left + vp->width), std::min(dpi->top + dpi->height, vp->top + vp->height)};
	if (visible.left < visible.right && visible.top < visible.bottom) {
		ViewportDrawChk(vp, visible);
		DrawNames(vp, GetWorldRect(vp, visible));
	}

	dpi->left -= w->left;
	dpi->top -= w->top;
}
