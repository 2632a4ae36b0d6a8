/** The paints of the toy box: few, bright and flat. */
#pragma once

#include "solid.h"

namespace art::world {

inline const Paint TOY_RED(R::FIRE, 4.6, 4), TOY_YELLOW(R::GOLD, 6.9, 3), TOY_BLUE(R::BLUE, 5.2),
	TOY_GREEN(R::LIME, 3, 3.5), TOY_PINK(R::ROSE, 7.4), TOY_WHITE(R::WHITE, 8.6, 4), TOY_WOOD(R::SAND, 6.2, 4.5),
	TOY_BROWN(R::WOOD, 5, 4), TOY_GLASS(R::SEA, 6.4, 3), TOY_HOLE(R::GREY, 2, 2);

} // namespace art::world
