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
};

/** Their places in the list, from back to front. Bodies that none of these rules tells apart stay in their order. */
std::vector<int> SortBodies(const std::vector<Body> &bodies);
