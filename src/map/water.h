/**
 * What the rest of the game asks of water: to flood, to come back, and to be drawn under things.
 */
#pragma once

#include "command/command_record.h"
#include "grid/map.h"
#include "grid/slope_type.h"
#include "map/water_map.h"

struct TileInfo;

enum FloodingBehaviour : uint8_t {
	FLOOD_NONE,
	FLOOD_ACTIVE,  ///< floods its neighbours
	FLOOD_PASSIVE, ///< keeps a shore wet, but floods nothing
	FLOOD_DRYUP,   ///< turns back into land when no water is beside it
};

/** What a command digs. */
enum WaterToDig : uint32_t {
	DIG_CANAL, ///< in straight lines; all that companies can dig
	DIG_SEA,   ///< above height 0 it is a canal
	DIG_RIVER,
	DIG_END,
};

/** What CMD_BUILD_CANAL takes: the rectangle from its tile to another one becomes water. */
struct WaterwayToDig {
	TileIndex start = INVALID_TILE;
	WaterToDig what = DIG_CANAL;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->start, MapSize());
		fields.P2(0, 32, this->what, DIG_END);
	}
};

/** What CMD_BUILD_SHIP_DEPOT builds: its other half lies on the next tile along the axis. */
struct ShipDepotToBuild {
	Axis axis = AXIS_X;

	void Describe(CommandFields &fields) { fields.P1(0, 1, this->axis); }
};

FloodingBehaviour GetFloodingBehaviour(TileIndex tile);
/** The turn of any tile that lies in water. */
void TileLoop_Water(TileIndex tile);
/** Floods a tile that is no water yet. */
void DoFloodTile(TileIndex target);

/** What was built on water is gone: the tile becomes water of its class again. */
void MakeWaterKeepingClass(TileIndex tile, Owner owner);
/** Draws the water around a tile again, whose banks depend on it. */
void MarkCanalsAndRiversAroundDirty(TileIndex tile);
/** World generation: low land becomes sea and coast. */
void ConvertGroundTilesIntoWaterTiles();

/** Water of the tile's class as the ground of something else. */
void DrawWaterClassGround(const TileInfo *ti);
void DrawShoreTile(Slope tileh);
/** A half of a depot in a window: 0 and 1 along x, 2 and 3 along y. */
void DrawShipDepotSprite(int x, int y, int image);
