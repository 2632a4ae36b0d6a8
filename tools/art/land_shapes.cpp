/**
 * Hills that the land generator stamps onto the map: not pictures, but one height for every tile.
 *
 * Invariant: neighbours differ by one level at most and the rim is level 0, so stamped land needs no mending.
 */
#include <algorithm>

#include "base/random_func.h"
#include "catalogue.h"
#include "catalogue/sprites.h"

namespace {

/** Shapes of one kind: how many, how long their sides are, how high they rise, and how steeply. */
struct Kind {
	int count;
	int least_side, greatest_side;
	int least_height, greatest_height;
	int steepness;            ///< levels in eight tiles
	bool has_pasture = false; ///< halfway up there is level ground, wide enough for forests
};

/** In the order in which the generator counts them: rougher land draws from more kinds. */
constexpr Kind KINDS[] = {
	{10, 6, 36, 1, 2, 3},
	{12, 12, 38, 2, 4, 4},
	{11, 20, 40, 4, 8, 6},
	{2, 38, 40, 12, 15, 7},
	{2, 38, 40, 12, 15, 7, true},
};

int SquareRoot(int square)
{
	int root = 0;
	while ((root + 1) * (root + 1) <= square) root++;
	return root;
}

/** A round hill within a shape. */
struct Swell {
	int column, row;
	int width, height; ///< half of its axes
	int top;
	int steepness;
	bool has_pasture;

	/** The land begins with a beach of level 1 and rises towards the middle. */
	int LevelAt(int c, int r) const
	{
		constexpr int PARTS = 16;         // of a tile
		constexpr int PASTURE_LEVEL = 10; // above the snow, where trees are felled
		constexpr int PASTURE_WIDTH = 5;
		const int radius = std::min(this->width, this->height) * PARTS;
		const int dx = (c - this->column) * radius / this->width;
		const int dy = (r - this->row) * radius / this->height;
		const int inside = radius - SquareRoot(dx * dx + dy * dy);
		if (inside <= 0) return 0;
		int level = 1 + inside * this->steepness / (8 * PARTS);
		if (this->has_pasture) level = std::max(std::min(level, PASTURE_LEVEL), level - PASTURE_WIDTH);
		return std::min(this->top, level);
	}
};

/** Several swells that overlap around the middle. The first one is the highest and fills most of the shape. */
art::Picture DrawShape(const Kind &kind, int number, Randomizer &random)
{
	const auto between = [&random](int least, int greatest) {
		return least + static_cast<int>(random.Next(std::max(greatest - least, 0) + 1));
	};
	const int side = kind.least_side + (kind.greatest_side - kind.least_side) * number / (kind.count - 1);
	const int width = between(std::max(side * 3 / 4, kind.least_side), side);
	const int height = between(std::max(side * 3 / 4, kind.least_side), side);
	art::Picture shape(width, height);

	constexpr int SWELLS = 5;
	for (int i = 0; i < SWELLS; i++) {
		Swell swell;
		swell.width = std::max(i == 0 ? width * 4 / 9 : between(width / 6, width / 3), 2);
		swell.height = std::max(i == 0 ? height * 4 / 9 : between(height / 6, height / 3), 2);
		swell.column = between(swell.width, width - 1 - swell.width);
		swell.row = between(swell.height, height - 1 - swell.height);
		swell.top = i == 0 ? between((kind.least_height + kind.greatest_height + 1) / 2, kind.greatest_height)
						   : between(1, kind.greatest_height);
		swell.steepness = i == 0 ? kind.steepness : between(kind.steepness / 2, kind.steepness);
		swell.has_pasture = kind.has_pasture;
		for (int r = 0; r < height; r++) {
			for (int c = 0; c < width; c++) {
				shape.Set(c, r, static_cast<uint8_t>(std::max<int>(swell.LevelAt(c, r), shape.At(c, r))));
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
		for (int k = 0; k < kind.count; k++) sheet.Put(art::SetFile::LOGOS, number++, DrawShape(kind, k, random));
	}
});

} // namespace
