/**
 * The room that pictures of vehicles take in rows and cells.
 */
#pragma once

#include "vehicle/vehicle_type.h"

struct PictureRoom {
	int width; ///< 0 for trains, which are as long as they are
	int height;
	int ground; ///< where wheels or water are, from the top
};

/** Enough for every engine of a type. */
const PictureRoom &GetPictureRoom(VehicleType type);
