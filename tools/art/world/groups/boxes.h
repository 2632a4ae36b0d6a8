/** Models that are turned to the four ways of the map, and pictures that hang on a box inside their tile. */
#pragma once

#include <algorithm>

#include "tiles.h"

namespace art::world {

/** A model that leads along +x (to the south-west), turned to another way; it stays inside the tile. */
Model Led(const Model &model, Heading way);

/** The corner of the box that the game sorts a picture by. */
struct Box3 {
	double x = 0, y = 0, z = 0;
};

/** The picture of a part of a tile, hung on the corner of its box. */
Picture Hung(const Model &model, const Box3 &box, const Look &look = {.sampling = 2, .ground_shadow = false});

} // namespace art::world
