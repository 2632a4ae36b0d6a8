#pragma once

#include <cstdint>

#include "ai/api/ai_list.h"
#include "grid/tile_type.h"
#include "industry/industry_type.h"
#include "station/station_type.h"

/** Tiles. Only those on the map, inside its border, can be in it. */
class AITileList : public AIAbstractList {
public:
	static const ApiClass script_class;

	/** An empty list. */
	AITileList() = default;

	/** Adds all tiles of the rectangle between two corners, both of which must be on the map. */
	void AddRectangle(TileIndex tile_from, TileIndex tile_to);
	/** Adds a tile. */
	void AddTile(TileIndex tile);
	/** Removes all tiles of the rectangle between two corners, both of which must be on the map. */
	void RemoveRectangle(TileIndex tile_from, TileIndex tile_to);
	/** Removes a tile. */
	void RemoveTile(TileIndex tile);
};

/** The tiles of a station that belong to some of its parts: the `STATION_` constants of `AIStation`, added up. */
void AITileList_StationType(AITileList &list, StationID station, int32_t station_types);
/** The tiles around an industry from where a station with this radius would bring it a cargo that it accepts. */
void AITileList_IndustryAccepting(AITileList &list, IndustryID industry, int32_t radius);
/** The tiles around an industry from where a station with this radius would be served by it. */
void AITileList_IndustryProducing(AITileList &list, IndustryID industry, int32_t radius);
