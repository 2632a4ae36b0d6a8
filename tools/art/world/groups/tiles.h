/** What all groups of world pictures share: slopes in the game's order, and the files of the climates. */
#pragma once

#include "../../catalogue.h"
#include "../ground.h"
#include "../solid.h"
#include "catalogue/sprites.h"

namespace art::world {

constexpr int SLOPES = 19;

/** 0 to 14 by raised corners (W 1, S 2, E 4, N 8), then steep with the top at N, S, W, E. */
constexpr Corners CornersOfSlope(int slope)
{
	constexpr int L = LEVEL;
	constexpr Corners STEEP[] = {{L, 0, L, 2 * L}, {L, 2 * L, L, 0}, {2 * L, L, 0, L}, {0, L, 2 * L, L}};
	if (slope >= 15) return STEEP[slope - 15];
	return {slope & 1 ? L : 0, slope & 2 ? L : 0, slope & 4 ? L : 0, slope & 8 ? L : 0};
}

enum SlopeBits { WEST = 1, SOUTH = 2, EAST = 4, NORTH = 8 };

/** Ways that rise from a tile's middle to one of its edges. */
constexpr int RAMP_NE = NORTH | EAST, RAMP_SE = SOUTH | EAST, RAMP_SW = SOUTH | WEST, RAMP_NW = NORTH | WEST;
/** In the order of most runs of the catalogue. */
constexpr int RAMPS[] = {RAMP_NE, RAMP_SE, RAMP_SW, RAMP_NW};

/** The pixels of a slope, made once. */
const Patch &PatchOf(int slope);

/** A ground picture. */
inline Picture DrawTile(const Surface &surface, int slope = 0) { return PatchOf(slope).Paint(surface); }

constexpr Climate CLIMATES[] = {Climate::TEMPERATE, Climate::ARCTIC, Climate::TROPIC, Climate::TOYLAND};

/** The file that holds a climate's own ground; the temperate one lies in the base file. */
constexpr SetFile FileOf(Climate climate)
{
	constexpr SetFile FILES[] = {SetFile::BASE, SetFile::ARCTIC, SetFile::TROPIC, SetFile::TOYLAND};
	return FILES[static_cast<int>(climate)];
}

/** The surface without pictures on it, where a part of a tile is drawn alone. */
inline int Nothing(const Ground &) { return 0; }

} // namespace art::world
