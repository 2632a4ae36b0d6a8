/**
 * One step along a network: where a vehicle that leaves a tile comes to, and how it can go on from there.
 *
 * A tunnel, a bridge and a platform are one step each. All pathfinders and reservations go by these rules, so none can
 * find a way that a vehicle cannot take.
 */
#pragma once

#include "grid/direction_type.h"
#include "grid/map.h"
#include "grid/owner_type.h"
#include "grid/track_type.h"
#include "rail/rail_type.h"

struct RoadVehicle;
struct Ship;
struct Train;

/** Why a step failed. */
enum FollowError : uint8_t {
	FOLLOW_OK,
	FOLLOW_ERR_OWNER,
	FOLLOW_ERR_RAIL_TYPE,
	FOLLOW_ERR_90DEG,
	FOLLOW_ERR_NO_WAY,
	FOLLOW_ERR_RESERVED,
};

/** The only edge that trams can use on a street where their line ends; INVALID_DIAGDIR elsewhere. */
DiagDirection GetSingleTramBit(TileIndex tile);

template <TransportType Ttransport, class VehicleT, bool T90deg_turns_allowed = true, bool Tmask_reserved = false>
struct CFollowTrackT {
	const VehicleT *vehicle = nullptr; ///< null for a walk that belongs to nobody
	Owner vehicle_owner = INVALID_OWNER;
	TileIndex old_tile = INVALID_TILE;
	Trackdir old_trackdir = INVALID_TRACKDIR;
	TileIndex new_tile = INVALID_TILE;
	TrackdirBits new_trackdirs = TRACKDIR_BIT_NONE;
	DiagDirection exit_direction = INVALID_DIAGDIR;
	bool is_tunnel = false;
	bool is_bridge = false;
	bool is_station = false;
	int tiles_skipped = 0; ///< inside the tunnel or bridge, or on the platform
	FollowError error = FOLLOW_OK;
	RailTypes compatible_rail_types = 0;

	/** Rail types, if given, take the place of the vehicle's own. */
	explicit CFollowTrackT(const VehicleT *v, RailTypes rail_types = 0);
	CFollowTrackT(Owner owner, RailTypes rail_types);

	/** Takes the step; false when there is no way on, and `error` tells why. */
	bool Follow(TileIndex old_tile, Trackdir old_td);
	/** Leaves only trackdirs that no path reserves or crosses. */
	bool DropReservedTrackdirs() requires Tmask_reserved;
	/** Speed limit of the last step; INT_MAX for none. */
	int StepSpeedLimit() const;

private:
	bool Fail(FollowError reason);
	bool StepAlongOpenWay();
	bool ReverseInOldTile();
	void LeaveOldTile();
	bool ReverseAtRoadEnd();
	bool QueryNewTileTrackStatus();
	FollowError CheckRails() const;
	FollowError CheckEntry() const;
	void RunToEndOfPlatform();
};

using CFollowTrackRail = CFollowTrackT<TRANSPORT_RAIL, Train>;
using CFollowTrackRailNo90 = CFollowTrackT<TRANSPORT_RAIL, Train, false>;
using CFollowTrackFreeRail = CFollowTrackT<TRANSPORT_RAIL, Train, true, true>;
using CFollowTrackRoad = CFollowTrackT<TRANSPORT_ROAD, RoadVehicle>;
using CFollowTrackWater = CFollowTrackT<TRANSPORT_WATER, Ship>;
using CFollowTrackWaterNo90 = CFollowTrackT<TRANSPORT_WATER, Ship, false>;

extern template struct CFollowTrackT<TRANSPORT_RAIL, Train>;
extern template struct CFollowTrackT<TRANSPORT_RAIL, Train, false>;
extern template struct CFollowTrackT<TRANSPORT_RAIL, Train, true, true>;
extern template struct CFollowTrackT<TRANSPORT_ROAD, RoadVehicle>;
extern template struct CFollowTrackT<TRANSPORT_WATER, Ship>;
extern template struct CFollowTrackT<TRANSPORT_WATER, Ship, false>;
