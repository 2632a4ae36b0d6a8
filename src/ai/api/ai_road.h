#pragma once

#include <cstdint>
#include <vector>

#include "ai/api/ai_error.h"
#include "base/money.h"
#include "cargo/cargo_type.h"
#include "grid/tile_type.h"
#include "road/road_type.h"
#include "station/station_type.h"

/**
 * Roads and tram tracks, with their depots and stops. What is built is of the current road type, which a script has to
 * choose first; without one, building fails with `ERR_PRECONDITION_FAILED`. A road on a tile consists of up to four
 * pieces, each from the middle to an edge.
 */
class AIRoad : public AIObject {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_ROAD_BASE = AIError::ERR_CAT_ROAD << AIError::ERR_CAT_BIT_SIZE,
		ERR_ROAD_WORKS_IN_PROGRESS,                   ///< the town has dug it up; it will be open again
		ERR_ROAD_DRIVE_THROUGH_WRONG_DIRECTION,       ///< the road leads across the stop
		ERR_ROAD_CANNOT_BUILD_ON_TOWN_ROAD,           ///< the town wants no stops on its roads
		ERR_ROAD_ONE_WAY_ROADS_CANNOT_HAVE_JUNCTIONS, ///< no road can branch off a one-way road
	};

	enum RoadType : int32_t {
		ROADTYPE_ROAD = ::ROADTYPE_ROAD,
		ROADTYPE_TRAM = ::ROADTYPE_TRAM,
		ROADTYPE_INVALID = -1,
	};

	/** What stops at a road stop. */
	enum RoadVehicleType : int32_t {
		ROADVEHTYPE_BUS,   ///< vehicles for passengers
		ROADVEHTYPE_TRUCK, ///< all others
	};

	/** What `GetBuildCost` knows the price of. */
	enum BuildType : int32_t {
		BT_ROAD, ///< a piece; a whole tile has two
		BT_DEPOT,
		BT_BUS_STOP,
		BT_TRUCK_STOP,
	};

	/** Which stops the vehicles for a cargo need. */
	static RoadVehicleType GetRoadVehicleTypeForCargo(CargoID cargo_type);
	/** Whether a tile is a road of any type, perhaps with rails across, or a drive-through stop of the current type. */
	static bool IsRoadTile(TileIndex tile);
	/** Whether a depot of the current road type stands on a tile. */
	static bool IsRoadDepotTile(TileIndex tile);
	/** Whether a tile is a stop of the current road type. */
	static bool IsRoadStationTile(TileIndex tile);
	/** Whether it is one that vehicles pass through. */
	static bool IsDriveThroughRoadStationTile(TileIndex tile);

	/** Whether the company can build a road type. */
	static bool IsRoadTypeAvailable(int32_t road_type);
	/** The road type that is built; 255 until the script has chosen one. */
	static int32_t GetCurrentRoadType();
	/** Chooses the road type that is built from now on. One that isn't available changes nothing. */
	static void SetCurrentRoadType(int32_t road_type);
	/** Whether there is anything of a road type on a tile, also a depot, a tunnel or a bridge. */
	static bool HasRoadType(TileIndex tile, int32_t road_type);

	/**
	 * Whether a road of the current type leads from a tile to its neighbour, and may be used that way. It may end
	 * there, in a depot or stop.
	 */
	static bool AreRoadTilesConnected(TileIndex tile_from, TileIndex tile_to);
	/**
	 * Whether a road can be built on a slope from one neighbour to another. The neighbours are given by how much their
	 * number differs from the tile's; `existing` has those to which a road leads already. The answer is 1 for yes, 2 if
	 * the piece towards `start` also brings the other one along, 0 for no, and -1 when something isn't valid.
	 */
	static int32_t CanBuildConnectedRoadParts(
		int32_t slope, const std::vector<int32_t> &existing, int32_t start, int32_t end);
	/** The same for a tile as it is, and two of its neighbours. */
	static int32_t CanBuildConnectedRoadPartsHere(TileIndex tile, TileIndex start, TileIndex end);
	/** How many neighbours of a tile are roads or drive-through stops of the current type that could lead to it. */
	static int32_t GetNeighbourRoadCount(TileIndex tile);

	/** The tile in front of a depot's exit; -1 when there is no depot of the current road type. */
	static TileIndex GetRoadDepotFrontTile(TileIndex depot);
	/** The tile in front of a stop; -1 when there is no stop of the current road type. */
	static TileIndex GetRoadStationFrontTile(TileIndex station);
	/** The tile behind a drive-through stop; -1 when there is none of the current road type. */
	static TileIndex GetDriveThroughBackTile(TileIndex station);

	/**
	 * Builds a straight road from the middle of a tile to the middle of another one. Either all of it is built, or
	 * nothing; what is there already doesn't matter, but all of it gives `ERR_ALREADY_BUILT`.
	 */
	static bool BuildRoad(TileIndex start, TileIndex end);
	/**
	 * The same for a road on which one can only go from start to end. On a road that is there, and goes on behind both
	 * of them, it closes the way back, or opens it if it was closed already.
	 */
	static bool BuildOneWayRoad(TileIndex start, TileIndex end);
	/** The same as `BuildRoad`, but both tiles get a road from edge to edge. */
	static bool BuildRoadFull(TileIndex start, TileIndex end);
	/** The same as `BuildOneWayRoad`, but both tiles get a road from edge to edge. */
	static bool BuildOneWayRoadFull(TileIndex start, TileIndex end);
	/** Builds a depot with its exit towards another tile in line with it. The road to it has to be built, too. */
	static bool BuildRoadDepot(TileIndex tile, TileIndex front);
	/**
	 * Builds a stop with one entrance, towards another tile of the same row of tiles: one of the `ROADVEHTYPE_`
	 * constants. It becomes part of a station, or of `AIStation.STATION_NEW` or `AIStation.STATION_JOIN_ADJACENT`.
	 */
	static bool BuildRoadStation(TileIndex tile, TileIndex front, int32_t road_veh_type, StationID station_id);
	/** The same for a stop that vehicles pass through, perhaps on a road that is there. */
	static bool BuildDriveThroughRoadStation(
		TileIndex tile, TileIndex front, int32_t road_veh_type, StationID station_id);
	/** Removes what `BuildRoad` builds, as far as it is there. With one tile alone it is the road along x. */
	static bool RemoveRoad(TileIndex start, TileIndex end);
	/** Removes what `BuildRoadFull` builds, as far as it is there. */
	static bool RemoveRoadFull(TileIndex start, TileIndex end);
	/** Removes a depot of any road type. */
	static bool RemoveRoadDepot(TileIndex tile);
	/** Removes a stop of any road type. */
	static bool RemoveRoadStation(TileIndex tile);

	/** What something of a road type costs now: one of the `BT_` constants. -1 for anything else. */
	static Money GetBuildCost(int32_t roadtype, int32_t build_type);
};
