/**
 * A place where the robot builds with its pointer: flat land far from any house, of which it sees the middle, and a
 * company with money.
 */
#pragma once

#include <gtest/gtest.h>

#include <functional>

#include "grid/map.h"
#include "support/robot.h"

/** A place in a tile, 0 to 15 in each direction; the middle unless told otherwise. */
struct Spot {
	unsigned x;
	unsigned y;
	int fx = 8;
	int fy = 8;

	TileIndex Tile() const { return TileXY(this->x, this->y); }
	/** Where the robot sees it, and clicks. */
	Point OnScreen() const;
};

/** Plays there; the middle of the screen is tile 32, 32. */
void PlayOnBuildingSite(const std::function<void(Robot &)> &script);
/** The same in a game that runs already. */
void ClearBuildingSite();
