/**
 * One step along a network.
 *
 * It is the innermost work of every search: it allocates nothing and reads only tiles. Transport and turns are known
 * when it is compiled, so that each follower consists only of its own rules.
 */
#include "pathfinder/follow_track.h"

#include <algorithm>
#include <limits>

#include "grid/landscape.h"
#include "grid/track_func.h"
#include "map/bridge.h"
#include "map/bridge_map.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/base_station.h"
#include "station/station_map.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

// Only a tile whose tram bits are exactly one edge counts as an end of line; none, or two and
// more, give INVALID_DIAGDIR, as does a tile that is not normal road.
DiagDirection GetSingleTramBit(TileIndex tile)
{
	if (!IsNormalRoadTile(tile)) return INVALID_DIAGDIR;
	switch (GetRoadBits(tile, ROADTYPE_TRAM)) {
		case ROAD_NE: return DIAGDIR_NE;
		case ROAD_SE: return DIAGDIR_SE;
		case ROAD_SW: return DIAGDIR_SW;
		case ROAD_NW: return DIAGDIR_NW;
		default: return INVALID_DIAGDIR;
	}
}

namespace {

// Without a vehicle the answer is no, so such a road follower goes by the rules of buses and
// lorries.
bool IsTram(const RoadVehicle *v) { return v != nullptr && HasRoadType(v->compatible_road_types, ROADTYPE_TRAM); }

TrackdirBits GetAllTrackdirs(TileIndex tile, TransportType transport, RoadTypes types = ROADTYPES_NONE)
{
	return TrackStatusToTrackdirBits(GetTileTrackStatus(tile, transport, types)) & TRACKDIR_BIT_MASK;
}

inline TrackdirBits GetRailTrackdirs(TileIndex tile)
{
	if (IsPlainRailTile(tile)) return TrackBitsToTrackdirBits(GetTrackBits(tile)); // most tiles are
	return GetAllTrackdirs(tile, TRANSPORT_RAIL);
}

TrackdirBits GetRoadTrackdirs(TileIndex tile, const RoadVehicle *v)
{
	const RoadTypes types = v == nullptr ? ROADTYPES_NONE : v->compatible_road_types;
	const TrackdirBits trackdirs = GetAllTrackdirs(tile, TRANSPORT_ROAD, types);
	// For a tram, a tile without trackdirs may still be the end of its line. It then gets both
	// directions of the straight track through the one edge that has a bit, so that it can run in
	// and come back out.
	if (trackdirs != TRACKDIR_BIT_NONE || !IsTram(v)) return trackdirs;
	const DiagDirection end_of_line = GetSingleTramBit(tile);
	if (end_of_line == INVALID_DIAGDIR) return TRACKDIR_BIT_NONE;
	return TrackToTrackdirBits(DiagDirToDiagTrack(end_of_line));
}

/** Whether a bay, or the end of a tram line, closes an edge of a tile. */
bool IsEdgeClosed(TileIndex tile, DiagDirection edge, const RoadVehicle *v)
{
	// A bay is open at one edge alone, and this decides for trams too. Other tiles are closed only
	// to trams, and only when a single tram bit lies at a different edge.
	if (IsStandardRoadStopTile(tile)) return GetRoadStopDir(tile) != edge;
	if (!IsTram(v)) return false;
	const DiagDirection end_of_line = GetSingleTramBit(tile);
	return end_of_line != INVALID_DIAGDIR && end_of_line != edge;
}

} // namespace

template <TransportType T, class V, bool Turns, bool Mask>
CFollowTrackT<T, V, Turns, Mask>::CFollowTrackT(const V *v, RailTypes rail_types)
	: vehicle(v), vehicle_owner(v == nullptr ? INVALID_OWNER : v->owner), compatible_rail_types(rail_types)
{
	if constexpr (T == TRANSPORT_RAIL) {
		// Zero stands for "whatever the vehicle can use"; rail types that are given take
		// precedence over the vehicle's own.
		if (rail_types == 0 && v != nullptr) this->compatible_rail_types = v->compat_rail_types;
	}
}

// There is no vehicle here to fill in rail types: on rails, a zero stays zero and CheckRails then
// refuses every tile.
template <TransportType T, class V, bool Turns, bool Mask>
CFollowTrackT<T, V, Turns, Mask>::CFollowTrackT(Owner owner, RailTypes rail_types)
	: vehicle_owner(owner), compatible_rail_types(rail_types)
{
}

template <TransportType T, class V, bool Turns, bool Mask>
bool CFollowTrackT<T, V, Turns, Mask>::Fail(FollowError reason)
{
	this->error = reason;
	return false;
}

// The result is in the fields: new_tile, new_trackdirs and exit_direction say where the vehicle
// can go on. They mean something only after true; after false they may be half changed, and error
// holds the reason.
template <TransportType T, class V, bool Turns, bool Mask>
bool CFollowTrackT<T, V, Turns, Mask>::Follow(TileIndex old_tile, Trackdir old_td)
{
	this->old_tile = old_tile;
	this->old_trackdir = old_td;
	// A follower is used for many steps, so what the last one left in these fields must not leak
	// into this one.
	this->error = FOLLOW_OK;
	this->exit_direction = TrackdirToExitdir(old_td);
	this->is_tunnel = this->is_bridge = this->is_station = false;
	this->tiles_skipped = 0;

	const bool is_open = this->StepAlongOpenWay();
	if (!is_open) {
		// Comes before the closed edge is tested: a tram that heads away from its single bit faces
		// an edge that counts as closed, and would be refused instead of turned. A turn ends the
		// step, as the vehicle enters no other tile.
		if (this->ReverseInOldTile()) return true;
		if constexpr (T == TRANSPORT_ROAD) {
			if (IsEdgeClosed(old_tile, this->exit_direction, this->vehicle)) return this->Fail(FOLLOW_ERR_NO_WAY);
		}
		this->LeaveOldTile();
	}
	// An error is noted only when turning back fails too. A successful turn at the road's end
	// skips the checks below, which concern entering another tile.
	if (!this->QueryNewTileTrackStatus()) return this->ReverseAtRoadEnd() || this->Fail(FOLLOW_ERR_NO_WAY);

	// Between two open tiles there is no depot door, bay or tunnel mouth to mind, so only owner
	// and rail type remain to be checked.
	const FollowError refusal = is_open ? this->CheckRails() : this->CheckEntry();
	if (refusal != FOLLOW_OK) return this->Fail(refusal);
	if (!is_open) {
		if constexpr (T == TRANSPORT_RAIL) this->RunToEndOfPlatform();
		if constexpr (T == TRANSPORT_ROAD) this->is_station = IsRoadStopTile(this->new_tile);
	}

	// Until here the trackdirs are all those of the tile; this keeps the ones that begin at the
	// edge where the vehicle comes in.
	this->new_trackdirs &= DiagdirReachesTrackdirs(this->exit_direction);
	if (this->new_trackdirs == TRACKDIR_BIT_NONE) return this->Fail(FOLLOW_ERR_NO_WAY);
	// Done last, so that FOLLOW_ERR_90DEG means that there was a way and only the sharp turn
	// forbids it.
	if constexpr (!Turns) {
		this->new_trackdirs &= ~TrackdirCrossesTrackdirs(old_td);
		if (this->new_trackdirs == TRACKDIR_BIT_NONE) return this->Fail(FOLLOW_ERR_90DEG);
	}
	return true;
}

/**
 * Takes a step along plain track, or from street to street, as most are: there, no edge is closed to trains, buses and
 * lorries. False when it is another kind of step.
 */
template <TransportType T, class V, bool Turns, bool Mask>
inline bool CFollowTrackT<T, V, Turns, Mask>::StepAlongOpenWay()
{
	if constexpr (T == TRANSPORT_WATER) return false;
	if constexpr (T == TRANSPORT_ROAD) {
		// Trams take the long way because their line may end on a normal road tile, which only
		// ReverseInOldTile and IsEdgeClosed notice.
		if (IsTram(this->vehicle)) return false;
	}
	const auto is_open = T == TRANSPORT_RAIL ? IsPlainRailTile : IsNormalRoadTile;
	if (!is_open(this->old_tile)) return false;
	// Is written even if the answer is false; Follow then sets it again in ReverseInOldTile or
	// LeaveOldTile before reading it.
	this->new_tile = TileAddByDiagDir(this->old_tile, this->exit_direction);
	return is_open(this->new_tile);
}

/** Inside a depot, and at the end of a tram line, a vehicle turns round where it is. */
template <TransportType T, class V, bool Turns, bool Mask>
bool CFollowTrackT<T, V, Turns, Mask>::ReverseInOldTile()
{
	// Starts as the present heading, so a tile without a rule of its own compares equal below and
	// nothing is turned. The same goes for a vehicle that already faces the depot's door.
	DiagDirection only_exit = this->exit_direction;
	if constexpr (T == TRANSPORT_RAIL) {
		if (IsRailDepotTile(this->old_tile)) only_exit = GetRailDepotDirection(this->old_tile);
	} else if constexpr (T == TRANSPORT_ROAD) {
		const DiagDirection back = ReverseDiagDir(this->exit_direction);
		if (IsRoadDepotTile(this->old_tile)) {
			// With a single bit at the north-east, a tram heading south-west has its back to the
			// only exit and must turn; one heading north-east just leaves.
			only_exit = GetRoadDepotDirection(this->old_tile);
		} else if (IsTram(this->vehicle) && GetSingleTramBit(this->old_tile) == back) {
			only_exit = back;
		}
	}
	if (only_exit == this->exit_direction) return false;

	this->new_tile = this->old_tile;
	this->new_trackdirs = TrackdirToTrackdirBits(ReverseTrackdir(this->old_trackdir));
	this->exit_direction = only_exit;
	return true;
}

/** To the neighbour, or to the other end of a tunnel or bridge. */
template <TransportType T, class V, bool Turns, bool Mask>
void CFollowTrackT<T, V, Turns, Mask>::LeaveOldTile()
{
	// The direction of a head points into the tunnel or onto the bridge. A vehicle that has come
	// across heads the other way, and so steps to the neighbour.
	const bool goes_in =
		IsTileType(this->old_tile, MP_TUNNELBRIDGE) && GetTunnelBridgeDirection(this->old_tile) == this->exit_direction;
	if (!goes_in) {
		this->new_tile = TileAddByDiagDir(this->old_tile, this->exit_direction);
		return;
	}
	this->new_tile = GetOtherTunnelBridgeEnd(this->old_tile);
	this->is_bridge = IsBridge(this->old_tile);
	this->is_tunnel = !this->is_bridge;
	this->tiles_skipped = GetTunnelBridgeLength(this->old_tile, this->new_tile);
}

/** Finds all trackdirs of the new tile, wherever they lead. Beyond the border of the map there are none. */
template <TransportType T, class V, bool Turns, bool Mask>
bool CFollowTrackT<T, V, Turns, Mask>::QueryNewTileTrackStatus()
{
	if constexpr (T == TRANSPORT_RAIL) {
		this->new_trackdirs = GetRailTrackdirs(this->new_tile);
	} else if constexpr (T == TRANSPORT_ROAD) {
		this->new_trackdirs = GetRoadTrackdirs(this->new_tile, this->vehicle);
	} else {
		this->new_trackdirs = GetAllTrackdirs(this->new_tile, T);
	}
	return this->new_trackdirs != TRACKDIR_BIT_NONE;
}

/** Where a road ends, lorries and buses turn round; trams cannot. */
template <TransportType T, class V, bool Turns, bool Mask>
bool CFollowTrackT<T, V, Turns, Mask>::ReverseAtRoadEnd()
{
	if constexpr (T == TRANSPORT_ROAD) {
		if (IsTram(this->vehicle)) return false;
		// Whoever ran north-east off the road now leaves south-west: the old tile is asked again,
		// and only trackdirs that start in the new direction stay.
		this->exit_direction = ReverseDiagDir(this->exit_direction);
		this->new_tile = this->old_tile;
		this->is_station = IsRoadStopTile(this->new_tile);
		// The answer can be ignored, since an empty set stays empty in the next line and the
		// return value tells it.
		this->QueryNewTileTrackStatus();
		this->new_trackdirs &= DiagdirReachesTrackdirs(this->exit_direction);
		return this->new_trackdirs != TRACKDIR_BIT_NONE;
	}
	return false;
}

/** Whether the track of the new tile is made for the vehicle. */
template <TransportType T, class V, bool Turns, bool Mask>
FollowError CFollowTrackT<T, V, Turns, Mask>::CheckRails() const
{
	if constexpr (T != TRANSPORT_RAIL) return FOLLOW_OK;
	// Comes before the rail type, so foreign track is no way at all, whatever its type.
	if (!IsTileOwner(this->new_tile, this->vehicle_owner)) return FOLLOW_ERR_NO_WAY;
	// The rail type is a bit number: a mask of binary 101 admits types 0 and 2, but not 1.
	return HasBit(this->compatible_rail_types, GetRailType(this->new_tile)) ? FOLLOW_OK : FOLLOW_ERR_RAIL_TYPE;
}

/** Whether the vehicle may enter the new tile from where it comes. */
template <TransportType T, class V, bool Turns, bool Mask>
FollowError CFollowTrackT<T, V, Turns, Mask>::CheckEntry() const
{
	const TileIndex tile = this->new_tile;
	// The side of the new tile that is crossed: who leaves to the north-east comes in at the
	// south-west edge.
	const DiagDirection edge = ReverseDiagDir(this->exit_direction);
	if constexpr (T == TRANSPORT_ROAD) {
		if (IsEdgeClosed(tile, edge, this->vehicle)) return FOLLOW_ERR_NO_WAY;
		if (IsRoadDepotTile(tile)) {
			if (GetRoadDepotDirection(tile) != edge) return FOLLOW_ERR_NO_WAY;
			if (!IsTileOwner(tile, this->vehicle_owner)) return FOLLOW_ERR_OWNER;
		}
	} else if constexpr (T == TRANSPORT_RAIL) {
		if (IsRailDepotTile(tile) && GetRailDepotDirection(tile) != edge) return FOLLOW_ERR_NO_WAY;
		if (const FollowError refusal = this->CheckRails(); refusal != FOLLOW_OK) return refusal;
	}
	// Whoever comes through arrives at the far head from inside, against its direction. Without
	// this exception the test below would refuse every crossing. From outside, a head can be
	// entered only along its direction, not from the side.
	const bool from_inside = this->is_tunnel || this->is_bridge;
	const bool at_head = IsTileType(tile, MP_TUNNELBRIDGE) && !from_inside;
	return at_head && GetTunnelBridgeDirection(tile) != this->exit_direction ? FOLLOW_ERR_NO_WAY : FOLLOW_OK;
}

/** A platform is one step: a train that enters it comes to its far end. */
template <TransportType T, class V, bool Turns, bool Mask>
void CFollowTrackT<T, V, Turns, Mask>::RunToEndOfPlatform()
{
	this->is_station = HasStationTileRail(this->new_tile);
	if (!this->is_station) return;
	const BaseStation *station = BaseStation::GetByTile(this->new_tile);
	// The length counts the entered tile as well: 5 tiles give 4 skipped, and new_tile moves 4 on.
	// new_trackdirs still stem from the entered tile, which relies on the track being the same all
	// along the platform.
	this->tiles_skipped = station->GetPlatformLength(this->new_tile, this->exit_direction) - 1;
	this->new_tile += TileOffsByDiagDir(this->exit_direction) * this->tiles_skipped;
}

// To be called after a Follow that returned true, as it narrows the new_trackdirs found there and
// reads is_station, exit_direction and tiles_skipped.
template <TransportType T, class V, bool Turns, bool Mask>
bool CFollowTrackT<T, V, Turns, Mask>::DropReservedTrackdirs() requires Mask
{
	if (this->is_station) {
		const TileIndexDiff step = TileOffsByDiagDir(this->exit_direction);
		// One reserved tile closes the whole platform. With 4 tiles skipped this looks at those 4
		// to 1 behind new_tile; the far end itself is left to the test of its tracks below.
		for (int behind = this->tiles_skipped; behind > 0; behind--) {
			if (!HasStationReservation(this->new_tile - step * behind)) continue;
			this->new_trackdirs = TRACKDIR_BIT_NONE;
			return this->Fail(FOLLOW_ERR_RESERVED);
		}
	}

	const TrackBits reserved = GetReservedTrackbits(this->new_tile);
	TrackBits tracks = TrackdirBitsToTrackBits(this->new_trackdirs);
	while (tracks != TRACK_BIT_NONE) {
		const Track track = RemoveFirstTrack(&tracks);
		// Both directions of a track go at once. Tracks that do not touch a reserved one, such as
		// the parallel one in the opposite corner, stay usable.
		if (TrackOverlapsTracks(reserved, track)) this->new_trackdirs &= ~TrackToTrackdirBits(track);
	}
	return this->new_trackdirs != TRACKDIR_BIT_NONE || this->Fail(FOLLOW_ERR_RESERVED);
}

// Goes by the tile that is left, not the one that is entered; the greatest int means that nothing
// limits the speed.
template <TransportType T, class V, bool Turns, bool Mask>
int CFollowTrackT<T, V, Turns, Mask>::StepSpeedLimit() const
{
	int limit = std::numeric_limits<int>::max();
	if constexpr (T == TRANSPORT_WATER) return limit;
	if (IsBridgeTile(this->old_tile)) {
		const int speed = GetBridgeSpec(GetBridgeType(this->old_tile))->speed;
		limit = T == TRANSPORT_ROAD ? speed * 2 : speed; // road vehicles count in halves
	}
	if constexpr (T == TRANSPORT_RAIL) {
		const int rail_limit = GetRailTypeInfo(GetRailType(this->old_tile))->speed_limit;
		// Zero means no limit and must not reach the minimum, or it would stop every train. A
		// bridge for 120 with rails for 100 gives 100.
		if (rail_limit != 0) limit = std::min(limit, rail_limit);
	}
	return limit;
}

// The members are defined in this file, so other files can link only the combinations listed here;
// a new one needs its own line. DropReservedTrackdirs exists only where the last argument is true.
template struct CFollowTrackT<TRANSPORT_RAIL, Train>;
template struct CFollowTrackT<TRANSPORT_RAIL, Train, false>;
template struct CFollowTrackT<TRANSPORT_RAIL, Train, true, true>;
template struct CFollowTrackT<TRANSPORT_ROAD, RoadVehicle>;
template struct CFollowTrackT<TRANSPORT_WATER, Ship>;
template struct CFollowTrackT<TRANSPORT_WATER, Ship, false>;
