/**
 * Hills that the land generator stamps onto the map: not pictures, but one height for every tile.
 *
 * Invariant: neighbours differ by one level at most and the rim is level 0, so stamped land needs no mending.
 */
#include <algorithm>
#include <cmath>

#include "base/random_func.h"
#include "catalogue.h"
#include "catalogue/sprites.h"

namespace {

/** Shapes of one kind: how many, how long their sides may be, and how high they rise. */
struct Kind {
	int count;
	int least_side, greatest_side;
	int least_height, greatest_height;
	int peaks;
};

/** In the order in which the generator counts them: rougher land draws from more kinds. */
constexpr Kind KINDS[] = {
	{10, 6, 14, 1, 2, 2},
	{12, 10, 22, 2, 4, 3},
	{11, 16, 32, 4, 8, 4},
	{4, 32, 40, 12, 15, 5},
};

/** The height of a cone of one level a tile around each of several peaks, worn down at the rim. */
art::Picture DrawShape(const Kind &kind, Randomizer &random)
{
	const auto between = [&](int least, int greatest) {
		return least + static_cast<int>(random.Next(greatest - least + 1));
	};
	const int width = between(kind.least_side, kind.greatest_side);
	const int height = between(kind.least_side, kind.greatest_side);
	art::Picture shape(width, height);
	for (int peak = 0; peak < kind.peaks; peak++) {
		const int top = peak == 0 ? between(std::max(kind.least_height, kind.greatest_height - 1), kind.greatest_height)
								  : between(kind.least_height, kind.greatest_height);
		const int flat = between(0, 2); // radius of the level top
		const int column = between(width / 4, width * 3 / 4), row = between(height / 4, height * 3 / 4);
		for (int r = 0; r < height; r++) {
			for (int c = 0; c < width; c++) {
				const int dx = std::abs(c - column), dy = std::abs(r - row);
				const int away = std::max(dx, dy) + std::min(dx, dy) / 3; // rounder than a square, steps stay small
				const int rim = std::min({c, r, width - 1 - c, height - 1 - r});
				const int level = std::clamp(top - std::max(0, away - flat), 0, rim);
				shape.Set(c, r, static_cast<uint8_t>(std::max<int>(level, shape.At(c, r))));
			}
		}
	}
	return shape;
}

const art::Group land_shapes("land_shapes", [](art::Sheet &sheet) {
	Randomizer random;
	random.SetSeed(1);
	int number = SPR_LAND_SHAPES;
	for (const Kind &kind : KINDS) {
		for (int k = 0; k < kind.count; k++) sheet.Put(art::SetFile::LOGOS, number++, DrawShape(kind, random));
	}
});

} // namespace
