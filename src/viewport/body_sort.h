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

	bool compared = false; ///< while they are sorted: it stands right with all that follow it
};

/** Bodies that none of these rules tells apart stay in their order. */
void SortBodies(std::vector<Body *> &list);
