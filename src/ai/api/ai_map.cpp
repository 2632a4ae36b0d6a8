/*
 * Answers the questions of scripts about tiles and distances by passing them on to the map
 * functions of the game. Those don't report a bad tile in a way that a script could test, so
 * validity is checked here first and -1 stands for "no answer". The distances between two tiles
 * share `Measure` for this.
 */
#include "ai/api/ai_map.h"

#include "ai/script_convert.h"
#include "grid/tile_map.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIMap),
	CONSTANT(AIMap, TILE_INVALID),
	METHOD(AIMap, IsValidTile),
	METHOD(AIMap, GetMapSize),
	METHOD(AIMap, GetMapSizeX),
	METHOD(AIMap, GetMapSizeY),
	METHOD(AIMap, GetTileX),
	METHOD(AIMap, GetTileY),
	METHOD(AIMap, GetTileIndex),
	METHOD(AIMap, DistanceManhattan),
	METHOD(AIMap, DistanceMax),
	METHOD(AIMap, DistanceSquare),
	METHOD(AIMap, DistanceFromEdge),
};

/** What a function finds between two tiles that are both valid; else -1. */
int32_t Measure(unsigned (*distance)(TileIndex, TileIndex), TileIndex from, TileIndex to)
{
	// Both tiles are checked before `distance` runs. For tiles 7 apart in x and 2 in y, the three
	// functions passed in give 9, 7 and 53.
	return IsValidTile(from) && IsValidTile(to) ? static_cast<int32_t>(distance(from, to)) : -1;
}

} // namespace

const ApiClass AIMap::script_class("AIMap", MEMBERS);

// The leading `::` is needed: without it the name would find this method again, which would call
// itself forever.
bool AIMap::IsValidTile(TileIndex tile) { return ::IsValidTile(tile); }
uint32_t AIMap::GetMapSize() { return MapSize(); }
uint32_t AIMap::GetMapSizeX() { return MapSizeX(); }
uint32_t AIMap::GetMapSizeY() { return MapSizeY(); }
int32_t AIMap::GetTileX(TileIndex tile) { return IsValidTile(tile) ? static_cast<int32_t>(TileX(tile)) : -1; }
int32_t AIMap::GetTileY(TileIndex tile) { return IsValidTile(tile) ? static_cast<int32_t>(TileY(tile)) : -1; }
TileIndex AIMap::GetTileIndex(uint32_t x, uint32_t y) { return TileXY(x, y); }

int32_t AIMap::DistanceManhattan(TileIndex tile_from, TileIndex tile_to)
{
	return Measure(::DistanceManhattan, tile_from, tile_to);
}

int32_t AIMap::DistanceMax(TileIndex tile_from, TileIndex tile_to)
{
	return Measure(::DistanceMax, tile_from, tile_to);
}

int32_t AIMap::DistanceSquare(TileIndex tile_from, TileIndex tile_to)
{
	return Measure(::DistanceSquare, tile_from, tile_to);
}

int32_t AIMap::DistanceFromEdge(TileIndex tile)
{
	return IsValidTile(tile) ? static_cast<int32_t>(::DistanceFromEdge(tile)) : -1;
}
