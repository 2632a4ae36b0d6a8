/** The questions that vehicles ask the general pathfinder. */
#include "pathfinder/npf/npf.h"

#include "grid/map.h"
#include "grid/track_func.h"
#include "pathfinder/npf/search.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

namespace {

/* Trains. */

NPFTraveller GetTraveller(const Train *v)
{
	return {.transport = TRANSPORT_RAIL, .owner = v->owner, .rail_types = v->compat_rail_types};
}

TrackPlace GetFront(const Train *v) { return {v->tile, v->GetVehicleTrackdir()}; }
/** The other end, as if it led. */
TrackPlace GetRear(const Train *v)
{
	while (v->Next() != nullptr) v = v->Next();
	// The last vehicle heads for the front of the train, so its trackdir is turned round to lead
	// away from it. An invalid one has no reverse and is handed on as it is.
	const Trackdir td = v->GetVehicleTrackdir();
	return {v->tile, td == INVALID_TRACKDIR ? td : ReverseTrackdir(td)};
}

/** Whether a way begins at the rear. */
bool IsReverse(const NPFTargetResult &result) { return (result.node.flags & NPF_FLAG_REVERSE) != 0; }

/* Road vehicles. */

NPFTraveller GetTraveller(const RoadVehicle *v)
{
	return {.transport = TRANSPORT_ROAD, .owner = v->owner, .road_types = v->compatible_road_types};
}

} // namespace

// The search starts where the train's reservation ends, not at the tile it is about to enter, so
// the tile and direction given are not used.
TrainPath NPFTrainChooseTrack(const Train *v, TileIndex, DiagDirection, TrackBits tracks, bool reserve)
{
	const NPFTraveller traveller = GetTraveller(v);
	const NPFStationOrTile destination(v);
	const PBSTileInfo origin = FollowTrainReservation(v);
	NPFSearch search(traveller, destination, v, reserve);
	search.AddStart({origin.tile, origin.trackdir}, NPF_FLAG_IGNORE_START_TILE);
	const NPFTargetResult result = search.Route();
	/* Without a trackdir the train is there already, or there is no choice at all. */
	if (result.best_trackdir == INVALID_TRACKDIR) return {.track = FindFirstTrack(tracks), .found = true};
	// The track is handed on even if `found` is false, so the caller has a direction to take in
	// either case.
	return {.track = TrackdirToTrack(result.best_trackdir), .found = result.found, .target = result.reserved};
}

// Both ends start in one search and compete at equal cost; the flag on the resulting node tells
// from which of them the way came.
bool NPFTrainCheckReverse(const Train *v)
{
	const NPFTraveller traveller = GetTraveller(v);
	const NPFStationOrTile destination(v);
	NPFSearch search(traveller, destination, v, false);
	search.AddStart(GetFront(v));
	search.AddStart(GetRear(v), NPF_FLAG_REVERSE);
	return IsReverse(search.Route());
}

NearestDepotResult NPFTrainFindNearestDepot(const Train *v, uint32_t max_cost)
{
	// As much as 1000 straight tiles at NPF_TILE_LENGTH, so that a depot ahead is preferred unless
	// it is dearer by more than that.
	constexpr int REVERSE_COST = 100'000;
	const NPFTraveller traveller = GetTraveller(v);
	const NPFAnyDepot destination(TRANSPORT_RAIL);
	NPFSearch search(traveller, destination, v, false);
	search.AddStart(GetFront(v));
	search.AddStart(GetRear(v), NPF_FLAG_REVERSE, REVERSE_COST);
	search.SetLimit(max_cost);
	const NPFTargetResult result = search.Route();
	if (!result.found) return {};
	return {
		.tile = result.node.key.tile,
		.best_length = static_cast<uint32_t>(result.best_path_cost),
		.reverse = IsReverse(result),
	};
}

bool NPFTrainFindNearestSafeTile(const Train *v, TileIndex tile, Trackdir td, bool override_railtype)
{
	NPFTraveller traveller = GetTraveller(v);
	// Adds to the types that the train can use already; none is taken away.
	if (override_railtype) traveller.rail_types |= GetRailTypeInfo(v->rail_type)->compatible_types;
	const NPFAnySafeTile destination(v);
	NPFSearch search(traveller, destination, v, true);
	search.AddStart({tile, td}, NPF_FLAG_IGNORE_START_TILE | NPF_FLAG_IGNORE_RESERVED);
	// What counts is whether the reserved way ends at a safe place, not merely whether the search
	// found one.
	return search.Route().reserved.safe;
}

Trackdir NPFRoadVehicleChooseTrack(const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs)
{
	const NPFTraveller traveller = GetTraveller(v);
	const NPFStationOrTile destination(v);
	NPFSearch search(traveller, destination);
	// The search starts one step back, heading for `tile`, so that its first step leads onto that
	// tile and picks among the trackdirs there. For a vehicle entering to the south-west, this is
	// the neighbour to the north-east.
	const TileIndex behind = TileAddByDiagDir(tile, ReverseDiagDir(enterdir));
	search.AddStart({behind, DiagDirToDiagTrackdir(enterdir)}, NPF_FLAG_IGNORE_START_TILE);
	const Trackdir best = search.Route().best_trackdir;
	// The vehicle needs some trackdir to go on with, so without a result it takes the first one on
	// offer.
	return best == INVALID_TRACKDIR ? FindFirstTrackdir(trackdirs) : best;
}

NearestDepotResult NPFRoadVehicleFindNearestDepot(const RoadVehicle *v, uint32_t max_cost)
{
	const Trackdir td = v->GetVehicleTrackdir();
	if (td == INVALID_TRACKDIR) return {};
	const NPFTraveller traveller = GetTraveller(v);
	const NPFAnyDepot destination(TRANSPORT_ROAD);
	NPFSearch search(traveller, destination);
	search.AddStart({v->tile, td});
	// Unlike for trains, turning round costs nothing extra here and isn't flagged, so the result
	// doesn't tell which way the depot lies.
	search.AddStart({v->tile, ReverseTrackdir(td)});
	search.SetLimit(max_cost);
	const NPFTargetResult result = search.Route();
	if (!result.found) return {};
	return {.tile = result.node.key.tile, .best_length = static_cast<uint32_t>(result.best_path_cost)};
}

Track NPFShipChooseTrack(const Ship *v, TileIndex tile, DiagDirection enterdir, TrackBits)
{
	const NPFTraveller traveller{.transport = TRANSPORT_WATER, .owner = v->owner};
	const NPFStationOrTile destination(v);
	NPFSearch search(traveller, destination);
	const TileIndex behind = TileAddByDiagDir(tile, ReverseDiagDir(enterdir));
	// A ship starts with its own trackdir instead of a straight one, because NPFWaterPathCost
	// compares the first step with it to charge for curves.
	search.AddStart({behind, v->GetVehicleTrackdir()}, NPF_FLAG_IGNORE_START_TILE);
	const Trackdir best = search.Route().best_trackdir;
	// There is no fallback to the tracks on offer as for road vehicles; the caller must deal with
	// INVALID_TRACK.
	return best == INVALID_TRACKDIR ? INVALID_TRACK : TrackdirToTrack(best);
}
