#pragma once

#include <cstdint>

#include "ai/api/ai_error.h"
#include "base/money.h"
#include "cargo/cargo_type.h"
#include "grid/slope_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "town/town_type.h"

/** What is on a tile, and how the land lies; and works on the land itself. Heights are levels from 0 to 15. */
class AITile : public AIObject {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_TILE_BASE = AIError::ERR_CAT_TILE << AIError::ERR_CAT_BIT_SIZE,
		ERR_TILE_TOO_HIGH,           ///< land can't be higher
		ERR_TILE_TOO_LOW,            ///< land can't be lower
		ERR_AREA_ALREADY_FLAT,       ///< there is nothing to level
		ERR_EXCAVATION_WOULD_DAMAGE, ///< there is a tunnel below
	};

	/** The corners of a tile as one sees them. */
	enum Corner : int32_t {
		CORNER_W, ///< the left one
		CORNER_S, ///< the lower one
		CORNER_E, ///< the right one
		CORNER_N, ///< the upper one
		CORNER_INVALID = ::CORNER_INVALID,
	};

	/** The corners that are raised; those of single corners can be added up. */
	enum Slope : int32_t {
		SLOPE_FLAT = ::SLOPE_FLAT,         ///< no corner is higher than the others
		SLOPE_W = ::SLOPE_W,               ///< the left corner is a level higher
		SLOPE_S = ::SLOPE_S,               ///< the lower corner is
		SLOPE_E = ::SLOPE_E,               ///< the right corner is
		SLOPE_N = ::SLOPE_N,               ///< the upper corner is
		SLOPE_STEEP = ::SLOPE_STEEP,       ///< added when one corner is two levels higher than the opposite one
		SLOPE_NW = ::SLOPE_NW,             ///< the whole north-western edge is higher
		SLOPE_SW = ::SLOPE_SW,             ///< the whole south-western edge is
		SLOPE_SE = ::SLOPE_SE,             ///< the whole south-eastern edge is
		SLOPE_NE = ::SLOPE_NE,             ///< the whole north-eastern edge is
		SLOPE_EW = ::SLOPE_EW,             ///< two opposite corners are
		SLOPE_NS = ::SLOPE_NS,             ///< two opposite corners are
		SLOPE_ELEVATED = ::SLOPE_ELEVATED, ///< all corners: what `RaiseTile` and `LowerTile` take to move a whole tile
		SLOPE_NWS = ::SLOPE_NWS,           ///< all corners but the right one are higher
		SLOPE_WSE = ::SLOPE_WSE,           ///< all but the upper one are
		SLOPE_SEN = ::SLOPE_SEN,           ///< all but the left one are
		SLOPE_ENW = ::SLOPE_ENW,           ///< all but the lower one are
		SLOPE_STEEP_W = ::SLOPE_STEEP_W,   ///< steep, with the left corner on top
		SLOPE_STEEP_S = ::SLOPE_STEEP_S,   ///< steep, with the lower corner on top
		SLOPE_STEEP_E = ::SLOPE_STEEP_E,   ///< steep, with the right corner on top
		SLOPE_STEEP_N = ::SLOPE_STEEP_N,   ///< steep, with the upper corner on top
		SLOPE_INVALID = 0xFFFF,            ///< no slope
	};

	enum TransportType : int32_t {
		TRANSPORT_RAIL = ::TRANSPORT_RAIL,
		TRANSPORT_ROAD = ::TRANSPORT_ROAD, ///< roads and tram tracks
		TRANSPORT_WATER = ::TRANSPORT_WATER,
		TRANSPORT_AIR = ::TRANSPORT_AIR,
		TRANSPORT_INVALID = -1,
	};

	/** What `GetBuildCost` knows the price of. */
	enum BuildType : int32_t {
		BT_FOUNDATION,  ///< walls that level a sloped tile for a building
		BT_TERRAFORM,   ///< to move a corner by a level
		BT_BUILD_TREES, ///< on a tile
		BT_CLEAR_GRASS,
		BT_CLEAR_ROUGH,
		BT_CLEAR_ROCKY,
		BT_CLEAR_FIELDS,
		BT_CLEAR_HOUSE, ///< more than any house costs; most cost about half of it
	};

	/** Whether one can build on a tile without removing anything but grass, trees or the dead end of a road. */
	static bool IsBuildable(TileIndex tile);
	/** The same for a rectangle that begins at a tile and reaches so far along x and y. */
	static bool IsBuildableRectangle(TileIndex tile, int32_t width, int32_t height);
	/** Whether a tile is water but no coast: the sea, a river or a canal, perhaps with a lock or ship depot in it. */
	static bool IsWaterTile(TileIndex tile);
	/** Whether a tile lies at the coast, so that its foot is wet. */
	static bool IsCoastTile(TileIndex tile);
	/** Whether any station is there, a waypoint or a buoy. */
	static bool IsStationTile(TileIndex tile);
	/** Whether one corner of a slope is two levels higher than the opposite one. */
	static bool IsSteepSlope(int32_t slope);
	/** Whether a slope is one of rails that lie on half a tile. */
	static bool IsHalftileSlope(int32_t slope);
	/** Whether trees stand on a tile. */
	static bool HasTreeOnTile(TileIndex tile);
	/** Whether a tile is a field of a farm. */
	static bool IsFarmTile(TileIndex tile);
	/** Whether rocks lie on a tile, perhaps under snow. */
	static bool IsRockTile(TileIndex tile);
	/** Whether a tile is rough land, perhaps under snow. */
	static bool IsRoughTile(TileIndex tile);
	/** Whether snow lies on open land. */
	static bool IsSnowTile(TileIndex tile);
	/** Whether a tile is open desert. */
	static bool IsDesertTile(TileIndex tile);
	/** The slope of the land, whatever stands on it; `SLOPE_INVALID` when the tile isn't valid. */
	static Slope GetSlope(TileIndex tile);
	/** The slope that has raised what is low here, and low what is raised; `SLOPE_INVALID` for a steep one. */
	static Slope GetComplementSlope(int32_t slope);
	/** The height of the lowest corner; -1 when the tile isn't valid. */
	static int32_t GetMinHeight(TileIndex tile);
	/** The height of the highest corner; -1 when the tile isn't valid. */
	static int32_t GetMaxHeight(TileIndex tile);
	/** The height of a corner; -1 when there is no such tile or corner. */
	static int32_t GetCornerHeight(TileIndex tile, int32_t corner);
	/** The company that owns a tile; -1 when none does. */
	static int32_t GetOwner(TileIndex tile);
	/** Whether vehicles of a kind can be on a tile: one of the `TRANSPORT_` constants. */
	static bool HasTransportType(TileIndex tile, int32_t transport_type);
	/**
	 * How much the land accepts of a cargo around something that begins at a tile and has this size. `radius` is how
	 * far it reaches, as `AIStation.GetCoverageRadius` tells. From 8 on a station there accepts the cargo. -1 when
	 * something isn't valid.
	 */
	static int32_t GetCargoAcceptance(
		TileIndex tile, CargoID cargo_type, int32_t width, int32_t height, int32_t radius);
	/** The same for what is produced: how many houses and industries there produce the cargo, not how much. */
	static int32_t GetCargoProduction(
		TileIndex tile, CargoID cargo_type, int32_t width, int32_t height, int32_t radius);
	/** The same as `AIMap.DistanceManhattan`. */
	static int32_t GetDistanceManhattanToTile(TileIndex tile_from, TileIndex tile_to);
	/** The same as `AIMap.DistanceSquare`. */
	static int32_t GetDistanceSquareToTile(TileIndex tile_from, TileIndex tile_to);

	/**
	 * Raises corners of a tile by a level: `SLOPE_ELEVATED` for all of them, or the sum of some like `SLOPE_N`. Land
	 * around them that would be too steep follows. Refused when something stands there that has to keep its ground.
	 */
	static bool RaiseTile(TileIndex tile, int32_t slope);
	/** The same, but it lowers them. */
	static bool LowerTile(TileIndex tile, int32_t slope);
	/**
	 * Gives all corners between two tiles the height of the start's upper corner. What can't be moved stays as it is,
	 * and so does the rest when the money is gone.
	 */
	static bool LevelTiles(TileIndex start_tile, TileIndex end_tile);
	/**
	 * Removes what is on a tile, with its other tiles. Refused for what belongs to another company, for industries, and
	 * where a town doesn't like the company enough.
	 */
	static bool DemolishTile(TileIndex tile);
	/**
	 * Plants a tree, or one more, of a type that grows there. The town nearby likes it. Refused with
	 * `ERR_ALREADY_BUILT` when no more trees can stand there.
	 */
	static bool PlantTree(TileIndex tile);
	/** The same on a rectangle that begins at a tile, with sides from 1 to 20. */
	static bool PlantTreeRectangle(TileIndex tile, int32_t width, int32_t height);

	/** The same as `AITown.IsWithinTownInfluence`. */
	static bool IsWithinTownInfluence(TileIndex tile, TownID town_id);
	/** The town to which a house or road belongs, else the nearest one; 65535 when there is none. */
	static TownID GetClosestTown(TileIndex tile);
	/** What something costs now: one of the `BT_` constants. -1 for anything else. */
	static Money GetBuildCost(int32_t build_type);
};
