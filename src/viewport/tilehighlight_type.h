/**
 * Placement tools: what is marked on the map, and how a drag snaps.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"
#include "base/geometry_type.h"
#include "grid/map.h"

enum WindowClass : uint16_t;

/** The kind of mark; lines and track pieces have their track in the low three bits. */
enum HighLightStyle : uint32_t {
	HLS_NONE = 0x00,
	HLS_LINE = 0x08,   ///< a line of track pieces
	HLS_AREA = 0x10,   ///< a rectangle of tiles
	HLS_POINT = 0x20,  ///< a corner of a tile
	HLS_SIZING = 0x30, ///< what a drag has selected
	HLS_DRAG = 0x40,   ///< something from a window hangs on the pointer
	HLS_RAIL = 0x80,   ///< one track piece
	HLS_KIND_MASK = 0xF8,
	HLS_DIRECTION_MASK = 0x07,
};
DECLARE_ENUM_AS_BIT_SET(HighLightStyle)

/** Where the end of a drag goes. */
enum ViewportPlaceMethod : uint32_t {
	PLACE_LONGER_AXIS,
	PLACE_KEEP_X,
	PLACE_KEEP_Y,
	PLACE_AREA,
	PLACE_AREA_CAPPED, ///< at most `size_limit` tiles in each direction
	PLACE_SCREEN_HORIZONTAL,
	PLACE_SCREEN_VERTICAL,
	PLACE_KEEP_X_CAPPED,
	PLACE_KEEP_Y_CAPPED,
	PLACE_BASE_MASK = 0x3F,
	PLACE_RAIL_PIECES = 0x40,   ///< snap to track pieces and lines of them
	PLACE_SIGNAL_PIECES = 0x80, ///< the same, but a single tile is selected whole
};
DECLARE_ENUM_AS_BIT_SET(ViewportPlaceMethod)

/** What the player has dragged over. */
struct Drag {
	TileIndex start;
	TileIndex end;
	HighLightStyle style; ///< how it was marked; lines and track pieces name their track
	Point release;        ///< where in its tile the pointer let go; `_tile_fract_coords` is where it began
};
/** What the tool does with it. */
using DragProc = void(const Drag &drag);

/** What the pointer's button does to the map. */
enum PlacementMouseMode : uint8_t {
	MOUSE_MODE_NONE,
	MOUSE_MODE_DRAG_DROP,
	MOUSE_MODE_SIZING,
	MOUSE_MODE_PRESIZE,
};

/** The tool and its marks. Positions and sizes are in world units, 16 to a tile. */
struct TileSelectionState {
	Point size;
	Point outer_size; ///< of the area around it; x = 0: none
	Point origin;     ///< north corner
	Point outer_offset;

	Point want_origin; ///< as the last look at the pointer found it
	Point want_size;
	Point want_outer_size;

	Point drag_end; ///< x = -1: off the map
	Point drag_start;
	Point drag_pointer; ///< only its place in the tile counts

	uint8_t changed = 0; ///< all bits set when the marks change; windows clear theirs
	uint8_t size_limit = 0;

	HighLightStyle style = HLS_NONE; ///< on the screen
	HighLightStyle want_style = HLS_NONE;
	HighLightStyle drag_style = HLS_NONE;
	HighLightStyle tool_style = HLS_NONE; ///< HLS_NONE: no tool
	bool show_red = false;

	WindowClass owner_class{}; ///< the window whose tool it is
	int owner_number = 0;
	ViewportPlaceMethod drag_method = PLACE_LONGER_AXIS;
	DragProc *drag_proc = nullptr;

	TileIndex error_tile = INVALID_TILE; ///< marked as the place of an error
};
