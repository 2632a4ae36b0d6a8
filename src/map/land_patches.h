/**
 * Where level land is darker, and snow deeper: patches some tiles wide.
 *
 * They follow from a tile's place alone and repeat after 32 tiles, too far for an eye. Each choice of a tile's corners
 * that lie in a patch has its picture, so patches have round edges and run on from tile to tile.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"

class LandPatches {
public:
	constexpr LandPatches()
	{
		for (unsigned y = 0; y < PERIOD; y++) {
			for (unsigned x = 0; x < PERIOD; x++) {
				const unsigned corners =
					IsPatch(x + 1, y) | IsPatch(x + 1, y + 1) << 1 | IsPatch(x, y + 1) << 2 | IsPatch(x, y) << 3;
				const bool flowers = MAP[y][x] == ',' || MAP[y][x] == '*';
				this->corners[y][x] = static_cast<uint8_t>(corners);
				this->meadow[y][x] =
					static_cast<uint8_t>(flowers ? FLOWERS + (corners != 0) * 4 + (x + y) % 4 : corners);
			}
		}
	}

	/** The corners of a tile that lie in a patch, as the bits of slopes; by world coordinates. */
	constexpr unsigned CornersAt(unsigned x, unsigned y) const
	{
		return this->corners[y / TILE_SIZE % PERIOD][x / TILE_SIZE % PERIOD];
	}
	/** Whether all of a tile lies in a patch. */
	constexpr bool Holds(unsigned x, unsigned y) const { return this->CornersAt(x, y) == 15; }
	/** The same, or 16 to 23 for flowers: four pictures of them outside of patches, four inside. */
	constexpr unsigned MeadowAt(unsigned x, unsigned y) const
	{
		return this->meadow[y / TILE_SIZE % PERIOD][x / TILE_SIZE % PERIOD];
	}

private:
	static constexpr unsigned PERIOD = 32;
	static constexpr unsigned FLOWERS = 16;
	/** Corners in a patch # and outside; with flowers , * on the tile south of the corner, if all its corners agree. */
	static constexpr const char *MAP[PERIOD] = {
		"........,..#..#.##*###...,.#....",
		",.,.#...,..#..*########.........",
		",,..*##...#*########*##,..,...,,",
		"...##########*#########,.,......",
		"...###**##.####*#,...##........,",
		".,...*####.,..*##.....#......#..",
		".,...#####.,..###.....#......##.",
		".....######....###....##,...####",
		".##...######....###...#....###..",
		".###.*#####................*##,.",
		"..#..###.##,....#.,,...,...##...",
		"..,..###..#....*##...,.,........",
		"#...###,.###...#####,,..,.......",
		"#..###...###..######.......,...#",
		"####*#.......#*####....,......##",
		".#####.....,..#####....,....###.",
		"...###.............,......,....,",
		"...#..,...##.....##,....,.....,.",
		".#*#....#*##,,.####.,,...,......",
		".###..*#*###....#.....,......##.",
		".*##..#**###....,.,,........###.",
		"#*#....#####,.........###*##.##.",
		"####...##......,..*#.##*###.....",
		"###*#...#...,,,..###,.####..#*#.",
		".####.,..........###,..##..####,",
		".#*#*#........#####,......#*###.",
		"*##*###..,,..##*##,...,...###..#",
		"**#####.,.,..#####...#.,...#..##",
		"#######.....#*#*###..##,,.,..###",
		"#####,.,..##*######..#........##",
		"#.......,.#**###.....#......,...",
		",,,........####...#*#####..#.,..",
	};

	static constexpr unsigned IsPatch(unsigned x, unsigned y)
	{
		const char corner = MAP[y % PERIOD][x % PERIOD];
		return corner == '#' || corner == '*';
	}

	uint8_t corners[PERIOD][PERIOD]{};
	uint8_t meadow[PERIOD][PERIOD]{};
};

inline constexpr LandPatches LAND_PATCHES;
