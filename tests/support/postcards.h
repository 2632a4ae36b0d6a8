/**
 * A railway coast where a company runs all that moves, laid out for pictures of a town, a harbour, a junction and an
 * airport.
 */
#pragma once

#include <vector>

#include "support/scenery.h"

struct Postcard {
	const char *name;
	Picture picture; ///< of the liveliest moment
	int vehicles;    ///< that it shows
};

/** Makes the world, plays, and looks out for good moments. */
std::vector<Postcard> TakePostcards();
