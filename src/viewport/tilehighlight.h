/**
 * Placement tools: a window takes the pointer, and gets the tiles that the player clicks or drags over.
 */
#pragma once

#include "gfx/sprite_type.h"
#include "viewport/tilehighlight_type.h"

struct TileInfo;
struct Window;
enum EventState : uint8_t;

extern TileSelectionState _thd;
extern PlacementMouseMode _special_mouse_mode;
extern Point _tile_fract_coords; ///< where in its tile the last click was

/** What the tool does to a clicked tile. */
using PlaceProc = void(TileIndex tile);
extern PlaceProc *_place_proc;

/** In place of a picture, this and a number choose a moving cursor. */
constexpr SpriteID ANIMCURSOR_FLAG = 1u << 31;
constexpr SpriteID ANIMCURSOR_DEMOLISH = ANIMCURSOR_FLAG | 0;
constexpr SpriteID ANIMCURSOR_LOWERLAND = ANIMCURSOR_FLAG | 1;
constexpr SpriteID ANIMCURSOR_RAISELAND = ANIMCURSOR_FLAG | 2;
constexpr SpriteID ANIMCURSOR_PICKSTATION = ANIMCURSOR_FLAG | 3;
constexpr SpriteID ANIMCURSOR_BUILDSIGNALS = ANIMCURSOR_FLAG | 4;

/** Gives a window the pointer; whoever had it hears of that. */
void SetObjectToPlace(SpriteID icon, PaletteID pal, HighLightStyle style, WindowClass window_class, int window_number);
void SetObjectToPlaceWnd(SpriteID icon, PaletteID pal, HighLightStyle style, Window *w);
void ResetObjectToPlace();

void SetTileSelectSize(int w, int h);
/** Marks an area around the selection, too. */
void SetTileSelectBigSize(int ox, int oy, int sx, int sy);
void VpSetPlaceSizingLimit(int limit);
void SetSelectionRed(bool red);
/** Marks the place of an error; INVALID_TILE takes the mark away. */
void SetRedErrorSquare(TileIndex tile);

/* Drags. */

/** Marks tiles from a clicked one to the pointer. `proc` gets them when the button is released on the map. */
void VpStartPlaceSizing(TileIndex tile, ViewportPlaceMethod method, DragProc *proc);
/** A tool that does no more than that. */
template <ViewportPlaceMethod METHOD, DragProc PROC>
void DragFor(TileIndex tile)
{
	VpStartPlaceSizing(tile, METHOD, PROC);
}
/** The pointer has moved; x = -1 when it left the map. */
void VpSelectTilesWithMethod(int x, int y, ViewportPlaceMethod method);
void VpSetPresizeRange(TileIndex from, TileIndex to);

/* Called for every event of the pointer. */

void UpdateTileSelection();
void PlaceObject();
EventState VpHandlePlaceSizingDrag();

inline bool IsAnythingMarked() { return _thd.style != HLS_NONE || _thd.error_tile != INVALID_TILE; }
/** Draws the marks on a tile of the view. */
void DrawTileHighlight(const TileInfo *ti);
