/**
 * The roads of towns: what a town may use, and where it may lay more.
 *
 * Tiles beyond the map are INVALID_TILE; nothing is there, and nothing can be built.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/map.h"
#include "road/road_type.h"
#include "town/town_type.h"

struct Town;

/** Tiles from one street to the next; 1 for layouts without a grid. */
constexpr int GetTownGridSide(TownLayout layout) { return layout == TL_2X2_GRID ? 3 : layout == TL_3X3_GRID ? 4 : 1; }

/** The next tile, or INVALID_TILE beyond the map. */
inline TileIndex NeighbourTile(TileIndex tile, DiagDirection dir)
{
	return tile == INVALID_TILE ? INVALID_TILE : TileAddWrap(tile, _tileoffs_by_diagdir[dir]);
}
/** A direction drawn from the game's random numbers. */
DiagDirection RandomDiagDir();

/** The road pieces that a town can follow and build on. */
RoadBits GetTownRoadBits(TileIndex tile);
/** Whether a road may go on in this direction: not beside another one, and only on land that suits it. */
bool IsRoadAllowedHere(Town *t, TileIndex tile, DiagDirection dir);
/** The pieces that a town with streets in a grid has on a tile, when it gets there in this direction. */
RoadBits GetTownRoadGridElement(const Town *t, TileIndex tile, DiagDirection dir);
/** Makes a tile flat, if that isn't dear. */
void LevelTownLand(TileIndex tile);
