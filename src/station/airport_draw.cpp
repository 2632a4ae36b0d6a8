/** The looks of airport tiles. */
#include "station/airport_draw.h"

#include <algorithm>
#include <iterator>

#include "catalogue/sprites.h"
#include "viewport/sprite_layout.h"

namespace {

#include "catalogue/airport_tiles.inc"

} // namespace

// Finds the sprites for an airport tile; an unknown number gets look 0, and a frame beyond the end
// of a look gets its last one.
const DrawTileSprites *GetAirportTileLayout(uint8_t gfx, uint8_t frame)
{
	constexpr size_t COUNT = std::size(_airport_first_frames) - 1;
	const uint8_t *first = &_airport_first_frames[gfx < COUNT ? gfx : 0];
	return &_airport_frames[std::min(first[0] + frame, first[1] - 1)];
}
