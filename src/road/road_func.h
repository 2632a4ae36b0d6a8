/**
 * What the rest of the game asks of roads.
 */
#pragma once

#include "command/command_type.h"
#include "grid/direction_type.h"
#include "grid/slope_type.h"
#include "road/road_type.h"

struct TileDesc;
struct TileInfo;

/** Whether somebody may build these types; towns build roads only. */
bool HasRoadTypesAvail(CompanyID company, RoadTypes types);
/** The same for the acting company, and one type. */
bool ValParamRoadType(RoadType rt);
/** Finds out which types a company can build, by its vehicles. */
RoadTypes GetCompanyRoadtypes(CompanyID company);

/** What road pieces need on a slope. */
Foundation GetRoadFoundation(Slope tileh, RoadBits bits);
/** The cost of a foundation for more pieces, which may grow to a straight road; `other` are those of the other type. */
CommandCost CheckRoadSlope(Slope tileh, RoadBits *pieces, RoadBits existing, RoadBits other);
/** The pieces that could join something beyond the tile's edges. */
RoadBits CleanUpRoadBits(TileIndex tile, RoadBits org_rb);
/** Whether the acting company may take pieces away; asks the town if it owns them. */
CommandCost CheckAllowRemoveRoad(TileIndex tile, RoadBits remove, Owner owner, RoadType rt, DoCommandFlag flags);

/** Takes pieces of one type away. With `crossing_check`, a level crossing keeps its road while trams cross, too. */
CommandCost RemoveRoad(TileIndex tile, DoCommandFlag flags, RoadBits pieces, RoadType rt, bool crossing_check);

/** Notes the nearest town on each road that no town owns; with `invalidate`, none. */
void UpdateNearestTownForRoadTiles(bool invalidate);

/** Roads and the heads of tunnels and bridges get covered by snow and desert, and free of snow again. */
void UpdateSnowOrDesert(TileIndex tile);

/** Tells who owns the road and the tram track of a station, tunnel or bridge, unless the whole tile is theirs. */
void DescribeRoadOwners(TileIndex tile, TileDesc *td);

/** Wires and poles of trams. */
void DrawTramCatenary(const TileInfo *ti, RoadBits tram);
/** A depot in a window. */
void DrawRoadDepotSprite(int x, int y, DiagDirection dir, RoadType rt);
