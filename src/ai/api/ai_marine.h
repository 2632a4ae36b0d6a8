#pragma once

#include <cstdint>

#include "ai/api/ai_error.h"
#include "base/money.h"
#include "station/station_type.h"

/** What ships need: canals and locks, depots, docks and buoys. */
class AIMarine : public AIObject {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_MARINE_BASE = AIError::ERR_CAT_MARINE << AIError::ERR_CAT_BIT_SIZE,
		ERR_MARINE_MUST_BE_BUILT_ON_WATER, ///< there is no open water
	};

	enum BuildType : int32_t {
		BT_DOCK,
		BT_DEPOT,
		BT_BUOY,
	};

	/** Whether half a ship depot stands on a tile. */
	static bool IsWaterDepotTile(TileIndex tile);
	/** Whether a tile belongs to a dock, on land or in the water. */
	static bool IsDockTile(TileIndex tile);
	/** Whether a buoy lies on a tile. */
	static bool IsBuoyTile(TileIndex tile);
	/** Whether a tile belongs to a lock. */
	static bool IsLockTile(TileIndex tile);
	/** Whether a tile is a canal, with nothing in it. */
	static bool IsCanalTile(TileIndex tile);
	/** Whether ships can go both ways between two tiles, which must lie side by side. */
	static bool AreWaterTilesConnected(TileIndex tile_from, TileIndex tile_to);
	/**
	 * Builds a ship depot on two tiles of open water: this one, and the next one with a larger x, or with a larger y.
	 * `front` tells which of them, and only has to lie in the same row of tiles.
	 */
	static bool BuildWaterDepot(TileIndex tile, TileIndex front);
	/**
	 * Builds a dock from a tile on a straight slope at the coast into the water. It becomes part of a station, or of
	 * `AIStation.STATION_NEW` or `AIStation.STATION_JOIN_ADJACENT`.
	 */
	static bool BuildDock(TileIndex tile, StationID station_id);
	/** Lays out a buoy on open water. All companies can use it. */
	static bool BuildBuoy(TileIndex tile);
	/** Builds a lock in the middle of a straight slope, with water on both sides or room for it. */
	static bool BuildLock(TileIndex tile);
	/** Digs a canal on a flat tile. */
	static bool BuildCanal(TileIndex tile);
	/** Takes a ship depot away. */
	static bool RemoveWaterDepot(TileIndex tile);
	/** Takes a dock away. */
	static bool RemoveDock(TileIndex tile);
	/** Takes a buoy away, unless ships still have orders to it. */
	static bool RemoveBuoy(TileIndex tile);
	/** Takes a lock away. */
	static bool RemoveLock(TileIndex tile);
	/** Fills up a tile of a canal. */
	static bool RemoveCanal(TileIndex tile);
	/** What a dock, ship depot or buoy costs now: one of the `BT_` constants. -1 for anything else. */
	static Money GetBuildCost(int32_t build_type);
};
