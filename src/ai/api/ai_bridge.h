#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ai/api/ai_error.h"
#include "base/money.h"
#include "grid/tile_type.h"

/** Bridges and their types. Lengths are in tiles, with both ramps. */
class AIBridge : public AIObject {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_BRIDGE_BASE = AIError::ERR_CAT_BRIDGE << AIError::ERR_CAT_BIT_SIZE,
		ERR_BRIDGE_TYPE_UNAVAILABLE,         ///< bridges of this type can't be built, or only in later years
		ERR_BRIDGE_CANNOT_END_IN_WATER,      ///< a ramp would stand in the water
		ERR_BRIDGE_HEADS_NOT_ON_SAME_HEIGHT, ///< one ramp would be higher than the other
	};

	/** Whether bridges of a type can be built now. `AIBridgeList` lists those. */
	static bool IsValidBridge(uint32_t bridge_id);
	/** Whether a ramp of a bridge stands on a tile. */
	static bool IsBridgeTile(TileIndex tile);
	/** The type of the bridge whose ramp stands on a tile; -1 when there is none. */
	static int32_t GetBridgeID(TileIndex tile);
	/** The name of a type; null when it isn't valid. */
	static std::optional<std::string> GetName(uint32_t bridge_id);
	/** The speed limit on a bridge of a type, in km/h or nearly so; -1 when it isn't valid. */
	static int32_t GetMaxSpeed(uint32_t bridge_id);
	/** What a bridge of a type and length costs now, without road or rails; -1 when the type isn't valid. */
	static Money GetPrice(uint32_t bridge_id, int32_t length);
	/** How long a bridge of a type can be; -1 when it isn't valid. */
	static int32_t GetMaxLength(uint32_t bridge_id);
	/** How long a bridge of a type has to be; -1 when it isn't valid. */
	static int32_t GetMinLength(uint32_t bridge_id);
	/**
	 * Builds a bridge from one tile to another, for `AIVehicle.VT_RAIL`, `VT_ROAD` or `VT_WATER`. Rails and roads are
	 * of the current type that the script has chosen. All bridges for water look alike; their type only decides what
	 * they cost. A road bridge is joined to the tiles behind its ramps by a piece of road: first at its end, then at
	 * its start, unless the first one is refused. It counts as built though a piece was refused, which the last error
	 * tells.
	 */
	static bool BuildBridge(int32_t vehicle_type, uint32_t bridge_id, TileIndex start, TileIndex end);
	/** Removes a bridge by one of its ramps. */
	static bool RemoveBridge(TileIndex tile);
	/** The other ramp of a bridge; -1 when no ramp stands on the tile. */
	static TileIndex GetOtherBridgeEnd(TileIndex tile);
};

/** Tunnels. */
class AITunnel : public AIObject {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_TUNNEL_BASE = AIError::ERR_CAT_TUNNEL << AIError::ERR_CAT_BIT_SIZE,
		ERR_TUNNEL_CANNOT_BUILD_ON_WATER,     ///< an entrance would be in the water
		ERR_TUNNEL_START_SITE_UNSUITABLE,     ///< a tunnel begins on a slope where one whole edge is higher
		ERR_TUNNEL_ANOTHER_TUNNEL_IN_THE_WAY, ///< two tunnels would meet
		ERR_TUNNEL_END_SITE_UNSUITABLE,       ///< the land at the other end can't be shaped as it has to be
	};

	/** Whether an entrance of a tunnel is on a tile. */
	static bool IsTunnelTile(TileIndex tile);
	/**
	 * The other entrance of a tunnel, or where a new tunnel from this tile would come out. -1 when it wouldn't, or the
	 * tile has not the slope for one.
	 */
	static TileIndex GetOtherTunnelEnd(TileIndex tile);
	/**
	 * Digs a tunnel into the slope on a tile, for `AIVehicle.VT_RAIL` or `VT_ROAD`. It comes out where the land has the
	 * same height again, which is levelled if need be. A road tunnel is joined to the tiles before its entrances, as a
	 * bridge is.
	 */
	static bool BuildTunnel(int32_t vehicle_type, TileIndex start);
	/** Removes a tunnel by one of its entrances. */
	static bool RemoveTunnel(TileIndex tile);
};
