/**
 * Showing the world.
 *
 * While a view is drawn, tiles, vehicles and labels add pictures; then these are sorted from back to front and drawn.
 * The adding functions may only be called then.
 */
#pragma once

#include <string_view>

#include "base/strings_type.h"
#include "gfx/colours_type.h"
#include "grid/map.h"
#include "viewport/viewport_sign.h"
#include "viewport/viewport_type.h"

struct BaseStation;
struct TileInfo;
struct Vehicle;
struct Window;

extern bool _draw_bounding_boxes;

/* Adding pictures. */

/** A flat picture on the ground of the tile that is being drawn, or on its foundation. */
void DrawGroundSprite(
	SpriteID image, PaletteID pal, const SubSprite *sub = nullptr, int extra_offs_x = 0, int extra_offs_y = 0);
/** The same at a distance from the tile's north corner, in world units. */
void DrawGroundSpriteAt(SpriteID image, PaletteID pal, int32_t x, int32_t y, int z, const SubSprite *sub = nullptr,
	int extra_offs_x = 0, int extra_offs_y = 0);
/** The foundation was just added: what comes now on the ground lies on it, moved by this on the screen. */
void OffsetGroundSprite(int x, int y);

/**
 * A picture of something with a body. The box from (x, y, z) plus the offsets to (x + w, y + h, z + dz) decides what
 * stands before what.
 */
void AddSortableSpriteToDraw(SpriteID image, PaletteID pal, int x, int y, int w, int h, int dz, int z,
	bool transparent = false, int bb_offset_x = 0, int bb_offset_y = 0, int bb_offset_z = 0,
	const SubSprite *sub = nullptr);
/** A picture on the last body, at a distance from that picture's top left corner. */
void AddChildSpriteScreen(
	SpriteID image, PaletteID pal, int x, int y, bool transparent = false, const SubSprite *sub = nullptr);
/** What is added in between counts as one body, with the box of the first. */
void StartSpriteCombine();
void EndSpriteCombine();

/**
 * A label; from `small_from` on with the shorter text, and with a shadow when there is a text for it. Its plate can
 * become a mark without a name in the farthest view.
 */
void ViewportAddString(const DrawPixelInfo *dpi, ZoomLevel small_from, const ViewportSign *sign, StringID string_normal,
	StringID string_small, StringID string_small_shadow, uint64_t params_1, uint64_t params_2 = 0,
	Colours colour = INVALID_COLOUR, bool mark_from_afar = false);
/** The rows in which labels begin that reach into the target. */
struct LabelRows {
	int first;
	int last;

	bool Have(const ViewportSign &sign) const { return sign.top >= this->first && sign.top <= this->last; }
};
LabelRows GetLabelRows(const DrawPixelInfo *dpi);

/** Centred letters that stand on a map without a box: it may be as bright as they are. */
void DrawOutlinedString(int left, int right, int y, std::string_view text, TextColour colour = TC_BLACK);
constexpr int LETTER_OUTLINE = 2; ///< as far it reaches beyond the letters: a pixel of the small screen

/** Whether a point of the screen lies on a label. */
bool CheckClickOnViewportSign(const ViewPort *vp, int x, int y, const ViewportSign *sign, bool mark_from_afar = false);

/* Drawing. */

/** Draws a rectangle of the world into the current target. */
void ViewportDoDraw(const ViewPort *vp, int left, int top, int right, int bottom);
/** Draws what the current target shows of a window's view; the target is in the window's coordinates. */
void DrawWindowViewport(const Window *w);

/** A rectangle of the world's picture has changed. */
void MarkAllViewportsDirty(int left, int top, int right, int bottom);
/** A tile has changed, or what stands on it. */
void MarkTileDirtyByTile(TileIndex tile);

/* Views in windows. */

/** In place of a tile, this and a vehicle's number make the view follow the vehicle. */
constexpr uint32_t VIEWPORT_FOLLOW_VEHICLE = 1u << 31;

void InitializeWindowViewport(Window *w, int x, int y, int width, int height, uint32_t follow_flags, ZoomLevel zoom);
void DeleteWindowViewport(Window *w);
/** The view on which the player works, behind all windows; null while there is none. */
WindowViewPort *GetMainView();
ViewPort *IsPtInWindowViewport(const Window *w, int x, int y);
/** Once per frame. */
void UpdateViewportPosition(Window *w);
/** The same before all of the view is drawn anew: nothing has to move on the screen. */
void LookAtScrollPosition(WindowViewPort &vp);

/** Goes to a world point; z = -1 is the ground. False when the view was already there. */
bool ScrollWindowTo(int x, int y, int z, Window *w, bool instant = false);
bool ScrollMainWindowToTile(TileIndex tile, bool instant = false);
/** A view that follows a vehicle stays where that is now. */
void StopFollowing(Window *w);
/** Goes on by a distance on the screen. */
void ScrollView(WindowViewPort &view, Point pixels);

void HandleZoomMessage(Window *w, const ViewPort *vp, uint8_t widget_zoom_in, uint8_t widget_zoom_out);
/** The point to have in the middle after zooming, so that what is under the pointer stays there. */
Point GetTileZoomCenterWindow(bool in, Window *w);

/** The point of the ground under the pointer; x is -1 when it isn't over the map. */
Point GetTileBelowCursor();
/** The tile of the building, or whatever else stands there, that is seen below the pointer; INVALID_TILE for ground. */
TileIndex GetTileOfBodyBelowCursor();
bool HandleViewportClicked(const ViewPort *vp, int x, int y);
Vehicle *CheckMouseOverVehicle();
/** The station or waypoint whose name is below the pointer; null when there is none. */
const BaseStation *CheckMouseOverStationName();
