/**
 * Icons of everything that runs in a direction: tracks, roads and canals on a patch of meadow.
 */
#pragma once

#include <cstdint>

#include "picture.h"

namespace art {

constexpr int STRIP_SIZE = 17;

enum class Way : uint8_t { RAIL, ELRAIL, MONORAIL, MAGLEV, ROAD, TRAM, CANAL, BED };

/** x runs down to the left, y down to the right, slant is the toolbar's view. */
enum class Heading : uint8_t { NORTH_SOUTH, EAST_WEST, X, Y, SLANT };

/** A strip through the middle, or `lower` pixels below it. */
Picture DrawStrip(Way way, Heading heading, int lower = 0);

/** Narrow strips in all directions: the tool finds the direction itself. */
Picture DrawStar(Way way);

/** `top` laid onto a copy of `picture`. */
Picture Over(Picture picture, const Picture &top, int column = 0, int row = 0);

} // namespace art
