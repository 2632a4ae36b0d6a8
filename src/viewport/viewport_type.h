/**
 * Views of the world: the rectangle on the screen, and the part of the world that it shows.
 *
 * World point (x, y, z) lies at (2 (y - x), x + y - z) on the picture of the whole world; a tile edge has 16 units, a
 * height level 8.
 */
#pragma once

#include <cstdint>

#include "gfx/gfx_type.h"

struct ViewPort {
	int left = 0; ///< on the screen
	int top = 0;
	int width = 0;
	int height = 0;

	int virtual_left = 0; ///< on the picture of the whole world
	int virtual_top = 0;
	int virtual_width = 0;
	int virtual_height = 0;

	ZoomLevel zoom = ZOOM_NORMAL;
};

/** The view in a window. It goes to where it shall be, at once or smoothly. */
struct WindowViewPort : ViewPort {
	static constexpr uint16_t NO_VEHICLE = 0xFFFF;

	uint16_t follow_vehicle = NO_VEHICLE;
	int scroll_x = 0;
	int scroll_y = 0;
	int dest_scroll_x = 0;
	int dest_scroll_y = 0;

	/** Shows another part of the world at once. */
	void JumpTo(int x, int y)
	{
		this->scroll_x = this->dest_scroll_x = x;
		this->scroll_y = this->dest_scroll_y = y;
	}
};

/** Where a point of the world lies on the picture of the whole world. */
constexpr Point RemapCoords(int x, int y, int z) { return {2 * (y - x), x + y - z}; }
