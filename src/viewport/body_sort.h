/**
 * What stands before what: bodies with boxes in the world, sorted from back to front.
 */
#pragma once

#include <vector>

/** All sides belong to the box. */
struct Body {
	int xmin, xmax;
	int ymin, ymax;
	int zmin, zmax;

	/* While they are sorted. */
	Body *next_in_cell = nullptr;
	Body *passing = nullptr;      ///< the first in a chain of those that it lets pass, unless others did before
	Body *next_passing = nullptr; ///< in such a chain
	int place = 0;                ///< in the list of those that are not placed yet; lower ones come first
	bool tiled = false;           ///< it keeps to its tile, and is listed in the order of tiles
	bool compared = false;        ///< all that are behind it stand before it
	bool placed = false;
};

/** Bodies that none of these rules tells apart stay in their order. */
void SortBodies(std::vector<Body *> &list);
