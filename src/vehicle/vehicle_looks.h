/**
 * What vehicles of several types look like alike. Those that move ask for it at every step.
 */
#pragma once

#include "gfx/sprite_type.h"
#include "grid/direction_type.h"
#include "newgrf/vehicles.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle.h"

/** An add-on's picture of a vehicle, which may stand there turned round; 0 when the game draws it. */
inline SpriteID GetAddOnPicture(const Vehicle *v, Direction direction)
{
	if (!v->IsDrawnByAddon()) return 0;
	const bool is_reversed = v->sprite_set == CUSTOM_VEHICLE_SPRITE_REVERSED;
	return GetCustomEngineSprite(v->engine, v, is_reversed ? ReverseDir(direction) : direction);
}
/** Which of the game's pictures show a vehicle that no add-on draws. */
inline uint8_t GetBuiltInPictures(const Vehicle *v)
{
	return v->IsDrawnByAddon() ? Engine::Get(v->engine)->sprite_index : v->sprite_set;
}

/** One side of the box that a vehicle fills in the view, from its middle on. */
struct BoxSide {
	int8_t offset;
	uint8_t extent;
};
/** Turns the box with its vehicle. On the way along the corner of a tile, it is only as long as it is wide. */
inline void TurnBox(Vehicle *v, Direction direction, BoxSide width, BoxSide length)
{
	constexpr uint8_t HEIGHT = 6;
	const BoxSide x = direction == DIR_NE || direction == DIR_SW ? length : width;
	const BoxSide y = direction == DIR_SE || direction == DIR_NW ? length : width;
	v->box_x_offset = x.offset;
	v->box_y_offset = y.offset;
	v->box_x_extent = x.extent;
	v->box_y_extent = y.extent;
	v->box_z_extent = HEIGHT;
}

/** Draws a model in a window, as near to `preferred_x` as it fits between two sides. Tells where it stands. */
int DrawIconBetween(SpriteID icon, int left, int right, int preferred_x, int y, PaletteID pal);
