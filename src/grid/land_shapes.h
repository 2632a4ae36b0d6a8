/**
 * Slopes of tiles from the heights of their corners.
 *
 * A table answers without a branch: over thousands of tiles no processor foretells which way the next one slopes.
 */
#pragma once

#include <algorithm>
#include <array>

#include "grid/tile_map.h"

/** The shape of a tile whose corners lie as high as `slope_type.h` allows. */
struct LandShape {
	Slope slope;
	uint8_t drop; ///< levels from the north corner down to the lowest one
};

class LandShapes {
public:
	constexpr LandShapes()
	{
		constexpr int NORTH = 2;
		for (int west = NORTH - 1; west <= NORTH + 1; west++) {
			for (int east = NORTH - 1; east <= NORTH + 1; east++) {
				for (int south = std::max(west, east) - 1; south <= std::min(west, east) + 1; south++) {
					this->shapes[PlaceOf(NORTH, west, east, south)] = Find(NORTH, west, east, south);
				}
			}
		}
	}

	constexpr LandShape Get(unsigned north, unsigned west, unsigned east, unsigned south) const
	{
		return this->shapes[PlaceOf(north, west, east, south)];
	}

private:
	/**
	 * By how much higher the other corners are than the north one. Damaged savegames have cliffs, and are asked for
	 * slopes before these are found: they get that of some other land.
	 */
	static constexpr unsigned PlaceOf(unsigned north, unsigned west, unsigned east, unsigned south)
	{
		return (16 * (south - north + 2) + 4 * (west - north + 1) + (east - north + 1)) % 128;
	}

	static constexpr LandShape Find(int north, int west, int east, int south)
	{
		const int lowest = std::min({north, west, east, south});
		int slope = SLOPE_FLAT;
		const auto raise = [&](int height, Slope corner) {
			if (height > lowest) slope += corner + SLOPE_STEEP * (height - lowest - 1);
		};
		raise(north, SLOPE_N);
		raise(west, SLOPE_W);
		raise(east, SLOPE_E);
		raise(south, SLOPE_S);
		return {static_cast<Slope>(slope), static_cast<uint8_t>(north - lowest)};
	}

	std::array<LandShape, 128> shapes{};
};

inline constexpr LandShapes LAND_SHAPES;

/** The slope of a tile that lies on the land, and the height of its lowest corner in world units. */
inline Slope GetLandSlope(TileIndex tile, unsigned &z)
{
	const unsigned north = TileHeight(tile);
	const TileIndex east = tile + MapSizeX();
	const LandShape shape = LAND_SHAPES.Get(north, TileHeight(tile + 1), TileHeight(east), TileHeight(east + 1));
	z = (north - shape.drop) * TILE_HEIGHT;
	return shape.slope;
}
