#pragma once

#include <cstdint>

#include "ai/api/ai_error.h"
#include "base/money.h"
#include "cargo/cargo_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "industry/industry_type.h"
#include "rail/rail_type.h"
#include "rail/signal_type.h"
#include "station/station_type.h"

/**
 * Railways: tracks and signals, depots, stations and waypoints. What is built gets the current rail type, which a
 * script has to choose first; without one, building fails with `ERR_PRECONDITION_FAILED`.
 */
class AIRail : public AIObject {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_RAIL_BASE = AIError::ERR_CAT_RAIL << AIError::ERR_CAT_BIT_SIZE,
		ERR_CROSSING_ON_ONEWAY_ROAD,      ///< rails can't cross a one-way road
		ERR_UNSUITABLE_TRACK,             ///< the tracks on the tile don't allow it
		ERR_NONUNIFORM_STATIONS_DISABLED, ///< the station would have platforms of different lengths or directions
		ERR_RAILTYPE_DISALLOWS_CROSSING,  ///< rails of this type can't cross a road
	};

	static constexpr int32_t RAILTYPE_INVALID = INVALID_RAILTYPE; ///< no rail type

	/** The pieces of track on a tile; several are added up. */
	enum RailTrack : int32_t {
		RAILTRACK_NE_SW = TRACK_BIT_X,     ///< straight, along x
		RAILTRACK_NW_SE = TRACK_BIT_Y,     ///< straight, along y
		RAILTRACK_NW_NE = TRACK_BIT_UPPER, ///< around the upper corner
		RAILTRACK_SW_SE = TRACK_BIT_LOWER, ///< around the lower corner
		RAILTRACK_NW_SW = TRACK_BIT_LEFT,  ///< around the left corner
		RAILTRACK_NE_SE = TRACK_BIT_RIGHT, ///< around the right corner
		RAILTRACK_INVALID = INVALID_TRACK_BIT,
	};

	enum SignalType : int32_t {
		SIGNALTYPE_NORMAL = SIGTYPE_NORMAL,         ///< red while a train is in the block behind it
		SIGNALTYPE_ENTRY = SIGTYPE_ENTRY,           ///< red also while all exit signals of the block are
		SIGNALTYPE_EXIT = SIGTYPE_EXIT,             ///< what entry signals look at
		SIGNALTYPE_COMBO = SIGTYPE_COMBO,           ///< entry and exit signal
		SIGNALTYPE_PBS = SIGTYPE_PBS,               ///< lets several trains into a block whose ways don't meet
		SIGNALTYPE_PBS_ONEWAY = SIGTYPE_PBS_ONEWAY, ///< the same, and no train passes from behind
		SIGNALTYPE_TWOWAY = 8,                      ///< added when there are signals for both directions
		SIGNALTYPE_NORMAL_TWOWAY = SIGNALTYPE_TWOWAY | SIGNALTYPE_NORMAL,
		SIGNALTYPE_ENTRY_TWOWAY = SIGNALTYPE_TWOWAY | SIGNALTYPE_ENTRY,
		SIGNALTYPE_EXIT_TWOWAY = SIGNALTYPE_TWOWAY | SIGNALTYPE_EXIT,
		SIGNALTYPE_COMBO_TWOWAY = SIGNALTYPE_TWOWAY | SIGNALTYPE_COMBO,
		SIGNALTYPE_NONE = 255, ///< no signal
	};

	/** What `GetBuildCost` knows the price of. */
	enum BuildType : int32_t {
		BT_TRACK,
		BT_SIGNAL,
		BT_DEPOT,   ///< without its rails
		BT_STATION, ///< with one tile, without its rails
		BT_WAYPOINT,
	};

	/** Whether tracks lie on a tile: plain ones, of a station or waypoint, or at a level crossing. */
	static bool IsRailTile(TileIndex tile);
	/** Whether rails cross a road on a tile. */
	static bool IsLevelCrossingTile(TileIndex tile);
	/** Whether a train depot stands on a tile. */
	static bool IsRailDepotTile(TileIndex tile);
	/** Whether a tile belongs to a rail station. */
	static bool IsRailStationTile(TileIndex tile);
	/** Whether a tile is a waypoint on rails. */
	static bool IsRailWaypointTile(TileIndex tile);

	/** Whether the company can build a rail type. `AIRailTypeList` lists those. */
	static bool IsRailTypeAvailable(int32_t rail_type);
	/** The rail type that is built; `RAILTYPE_INVALID` until the script has chosen one. */
	static int32_t GetCurrentRailType();
	/** Chooses the rail type that is built from now on. One that isn't available changes nothing. */
	static void SetCurrentRailType(int32_t rail_type);
	/** Whether engines of a rail type can run on tracks of another; both must be available. */
	static bool TrainCanRunOnRail(int32_t engine_rail_type, int32_t track_rail_type);
	/** Whether they have power there, too. */
	static bool TrainHasPowerOnRail(int32_t engine_rail_type, int32_t track_rail_type);
	/** The rail type on a tile, also of depots, tunnels and bridges; `RAILTYPE_INVALID` where trains can't be. */
	static int32_t GetRailType(TileIndex tile);
	/** Changes the type of all the company's rails between two tiles. */
	static bool ConvertRailType(TileIndex start_tile, TileIndex end_tile, int32_t convert_to);

	/** The tile in front of a depot's exit; -1 when there is no depot. */
	static TileIndex GetRailDepotFrontTile(TileIndex depot);
	/** The track along a station's platforms, by one of its tiles; `RAILTRACK_INVALID` when there is no station. */
	static RailTrack GetRailStationDirection(TileIndex tile);
	/** Builds a depot with its exit towards another tile of the same row of tiles. */
	static bool BuildRailDepot(TileIndex tile, TileIndex front);
	/**
	 * Builds a station of 1 to 255 platforms, which are 1 to 255 tiles long, from its northern tile on. `direction` is
	 * `RAILTRACK_NE_SW` or `RAILTRACK_NW_SE`. It becomes part of a station, or of `AIStation.STATION_NEW` or
	 * `AIStation.STATION_JOIN_ADJACENT`.
	 */
	static bool BuildRailStation(
		TileIndex tile, int32_t direction, int32_t num_platforms, int32_t platform_length, StationID station_id);
	/**
	 * The same with the look that an add-on advises, if there is one. It judges by the cargo, by the types of the
	 * industries where it comes from and goes to, by the distance, and by whether this is the station where it is
	 * loaded.
	 */
	static bool BuildNewGRFRailStation(TileIndex tile, int32_t direction, int32_t num_platforms,
		int32_t platform_length, StationID station_id, CargoID cargo_id, IndustryType source_industry,
		IndustryType goal_industry, int32_t distance, bool source_station);
	/** Builds a waypoint on a straight track. */
	static bool BuildRailWaypoint(TileIndex tile);
	/** Removes all waypoints between two tiles; the rails may stay. */
	static bool RemoveRailWaypointTileRectangle(TileIndex tile, TileIndex tile2, bool keep_rail);
	/** Removes all tiles of stations between two tiles; the rails may stay. */
	static bool RemoveRailStationTileRectangle(TileIndex tile, TileIndex tile2, bool keep_rail);

	/** The tracks on a tile; `RAILTRACK_INVALID` where `IsRailTile` says no. */
	static int32_t GetRailTracks(TileIndex tile);
	/** Builds one piece of track: one of the `RAILTRACK_` constants. */
	static bool BuildRailTrack(TileIndex tile, int32_t rail_track);
	/** Removes one piece of track. */
	static bool RemoveRailTrack(TileIndex tile, int32_t rail_track);
	/** Whether a tile's track leads from one of its neighbours to another one. */
	static bool AreTilesConnected(TileIndex from, TileIndex tile, TileIndex to);
	/**
	 * Builds a straight or diagonal line of track. It begins on `tile`, coming from its neighbour `from`, and ends
	 * before `to`. Either all of it is built, or nothing; what is there already doesn't matter, but all of
	 * it gives `ERR_ALREADY_BUILT`.
	 */
	static bool BuildRail(TileIndex from, TileIndex tile, TileIndex to);
	/**
	 * Removes such a line, as far as it is there. A script that hasn't chosen a rail type yet goes on with the one of
	 * `tile`.
	 */
	static bool RemoveRail(TileIndex from, TileIndex tile, TileIndex to);

	/** The signal that trains see who come onto a tile from its neighbour `front`; `SIGNALTYPE_NONE` for none. */
	static SignalType GetSignalType(TileIndex tile, TileIndex front);
	/**
	 * Builds a signal for trains who come from the tile's neighbour `front`, or for both directions. Where the track
	 * has one already, that one is turned, and nothing else changes: remove it first.
	 */
	static bool BuildSignal(TileIndex tile, TileIndex front, int32_t signal);
	/**
	 * Removes the signals of the track on which trains come from the tile's neighbour `front`. Refused when
	 * `GetSignalType` gives `SIGNALTYPE_NONE`.
	 */
	static bool RemoveSignal(TileIndex tile, TileIndex front);

	/** What a piece of a rail type costs now: one of the `BT_` constants. -1 for anything else. */
	static Money GetBuildCost(int32_t railtype, int32_t build_type);
	/** The speed limit of a rail type, in km/h or nearly so; 0 for none, -1 when it isn't available. */
	static int32_t GetMaxSpeed(int32_t railtype);
};
