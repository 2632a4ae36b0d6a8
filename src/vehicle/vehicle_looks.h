/**
 * What vehicles of several types look like alike.
 */
#pragma once

#include "gfx/sprite_type.h"
#include "grid/direction_type.h"
#include "vehicle/vehicle.h"

/** An add-on's picture of a vehicle, which may stand there turned round; 0 when the game draws it. */
SpriteID GetAddOnPicture(const Vehicle *v, Direction direction);
/** Which of the game's pictures show a vehicle that no add-on draws. */
uint8_t GetBuiltInPictures(const Vehicle *v);

/** Draws a model in a window, as near to `preferred_x` as it fits between two sides. Tells where it stands. */
int DrawIconBetween(SpriteID icon, int left, int right, int preferred_x, int y, PaletteID pal);

/** One side of the box that a vehicle fills in the view, from its middle on. */
struct BoxSide {
	int8_t offset;
	uint8_t extent;
};
/** Turns the box with its vehicle. On the way along the corner of a tile, it is only as long as it is wide. */
void TurnBox(Vehicle *v, Direction direction, BoxSide width, BoxSide length);
