/** The price list of the general pathfinder. */
#include "pathfinder/npf/cost.h"

#include "grid/landscape.h"
#include "map/bridge_map.h"
#include "pathfinder/destination.h"
#include "pathfinder/npf/traveller.h"
#include "pathfinder/road_stop_cost.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"

namespace {

// Prices one step of a search, with a function for each kind of transport that adds up the tile,
// its slope, curves and whatever else slows a vehicle there. Lengths count 100 for a straight tile
// and 70 for a corner, and the penalties from the settings are on the same scale. For trains the
// node's flags carry a memory of the signals passed so far: the signal cost updates them, and the
// costs of a red last signal and of reserved track read them afterwards.
const NPFSettings &Penalties() { return _settings_game.pf.npf; }

int GetTrackLength(Trackdir td) { return IsDiagonalTrackdir(td) ? NPF_TILE_LENGTH : NPF_CORNER_LENGTH; }

/** From one head of a tunnel or bridge to the other. */
int GetTilesToOtherEnd(TileIndex head) { return GetTunnelBridgeLength(head, GetOtherTunnelBridgeEnd(head)) + 1; }
/** Whether the way comes to a head from inside. */
bool ComesOut(const TrackPlace &head)
{
	// The direction of a head points to the other head, so a way that leaves against it has
	// crossed already.
	return GetTunnelBridgeDirection(head.tile) == ReverseDiagDir(TrackdirToExitdir(head.td));
}

// With 3 tiles between the heads, a tunnel costs 100 going in and 400 coming out, while a bridge
// costs 300 at each head.
int GetTunnelBridgeCost(const TrackPlace &head)
{
	if (IsBridge(head.tile)) return NPF_TILE_LENGTH * (GetTilesToOtherEnd(head.tile) - 1);
	return ComesOut(head) ? NPF_TILE_LENGTH * GetTilesToOtherEnd(head.tile) : NPF_TILE_LENGTH;
}

/** Compares the heights a quarter of a tile before and behind the edge through which the way leaves. */
int64_t GetSlopeCost(const TrackPlace &place)
{
	constexpr int CLIMB = 2; // smaller steps are no slope
	const TileIndexDiffC dir = _tileoffs_by_diagdir[TrackdirToExitdir(place.td)];
	// Beyond the edge of the map there is no height to compare with.
	if (TileAddWrap(place.tile, dir) == INVALID_TILE) return 0;
	const auto get_height = [&](int from_centre) {
		const int x = TileX(place.tile) * TILE_SIZE + TILE_SIZE / 2 + dir.x * from_centre;
		const int y = TileY(place.tile) * TILE_SIZE + TILE_SIZE / 2 + dir.y * from_centre;
		return static_cast<int>(GetSlopeZ(x, y));
	};
	// The edge lies half a tile from the centre, so these points are a quarter of a tile to either
	// side of it. The difference is signed: going down costs nothing.
	const bool climbs = get_height(TILE_SIZE * 3 / 4) - get_height(TILE_SIZE / 4) >= CLIMB;
	return climbs ? Penalties().npf_rail_slope_penalty : 0; // road vehicles pay the same
}

/* Roads. */

int64_t GetRoadStationCost(const TrackPlace &place)
{
	const NPFSettings &pf = Penalties();
	const RoadStopPenalties stops = {
		pf.npf_road_drive_through_penalty, pf.npf_road_dt_occupied_penalty, pf.npf_road_bay_occupied_penalty};
	return NPF_TILE_LENGTH + GetRoadStopCost(place.tile, TrackdirToExitdir(place.td), stops);
}

int64_t GetRoadTileCost(const TrackPlace &place)
{
	switch (GetTileType(place.tile)) {
		case MP_STATION: return GetRoadStationCost(place);
		case MP_TUNNELBRIDGE: return GetTunnelBridgeCost(place);
		case MP_ROAD:
			// Curves count as a full tile too; their penalty is added in NPFRoadPathCost.
			return NPF_TILE_LENGTH + (IsLevelCrossing(place.tile) ? int64_t{Penalties().npf_crossing_penalty} : 0);
		default: return 0;
	}
}

/* Rails. */

int64_t GetRailStationCost(const Train *v, const TrackPlace &place)
{
	const NPFSettings &pf = Penalties();
	const int64_t cost = NPF_TILE_LENGTH + int64_t{pf.npf_rail_station_penalty};
	const bool is_ordered = IsRailWaypoint(place.tile) && v->current_order.IsType(OT_GOTO_WAYPOINT) &&
							v->current_order.dest == GetStationIndex(place.tile);
	// Only at the waypoint that the train is ordered to does it matter whether it can wait behind.
	// If it can't, that costs as much as a red last signal.
	if (!is_ordered || CanTrainWaitBehind(v, place.tile, place.td)) return cost;
	return cost + pf.npf_rail_lastred_penalty;
}

int64_t GetRailTileCost(const Train *v, const TrackPlace &place)
{
	switch (GetTileType(place.tile)) {
		case MP_TUNNELBRIDGE: return GetTunnelBridgeCost(place);
		case MP_RAILWAY: return GetTrackLength(place.td);
		case MP_ROAD: return NPF_TILE_LENGTH;
		case MP_STATION: return GetRailStationCost(v, place);
		default: return 0;
	}
}

int64_t PassFacingSignal(AyStarNode *node, SignalType type)
{
	const NPFSettings &pf = Penalties();
	int64_t cost = 0;
	if (GetSignalStateByTrackdir(node->key.tile, node->key.td) == SIGNAL_STATE_GREEN) {
		// The flag speaks of the latest signal only, so a green one wipes out a red one before it.
		node->flags &= ~NPF_FLAG_LAST_SIGNAL_RED;
	} else {
		// Must be read before the flag is set further down. A red path signal that comes first
		// costs nothing but still counts as seen, so a red block signal after it is free as well.
		const bool is_first = (node->flags & NPF_FLAG_SEEN_SIGNAL) == 0;
		const bool is_exit = type == SIGTYPE_EXIT || type == SIGTYPE_COMBO;
		/* Path signals are always red until a path is reserved. */
		if (is_first && !IsPbsSignal(type)) {
			cost = is_exit ? pf.npf_rail_firstred_exit_penalty : pf.npf_rail_firstred_penalty;
		}
		node->flags |= NPF_FLAG_LAST_SIGNAL_RED;
	}

	if ((node->flags & NPF_FLAG_SEEN_SIGNAL) == 0) {
		node->flags |= NPF_FLAG_SEEN_SIGNAL;
	} else {
		// The first signal sets SEEN, the second 2ND, and the third and all later ones 3RD.
		node->flags |= (node->flags & NPF_FLAG_2ND_SIGNAL) == 0 ? NPF_FLAG_2ND_SIGNAL : NPF_FLAG_3RD_SIGNAL;
	}
	node->flags &= ~NPF_FLAG_LAST_SIGNAL_BLOCK;
	if (!IsPbsSignal(type)) node->flags |= NPF_FLAG_LAST_SIGNAL_BLOCK;
	return cost;
}

int64_t GetSignalCost(AyStarNode *node)
{
	const TrackPlace place = node->key;
	if (!IsPlainRailTile(place.tile) || !HasSignals(place.tile)) return 0;
	const SignalType type = GetSignalType(place.tile, TrackdirToTrack(place.td));
	// Goes before the test of the 3RD flag, so that a third signal on this very tile already
	// counts there.
	const int64_t cost = HasSignalOnTrackdir(place.tile, place.td) ? PassFacingSignal(node, type) : 0;
	// True as well for a path signal that faces both ways, which is thus passed from the front and
	// from behind at once.
	const bool passes_back = HasSignalOnTrackdir(place.tile, ReverseTrackdir(place.td)) && IsPbsSignal(type);
	if (!passes_back || (node->flags & NPF_FLAG_3RD_SIGNAL) != 0) return cost;
	return cost + Penalties().npf_rail_pbs_signal_back_penalty;
}

/** Track that others have reserved, as long as it lies near and paths are reserved there. */
int64_t GetReservedTrackCost(const AyStarNode &node)
{
	const TrackPlace &place = node.key;
	if ((node.flags & (NPF_FLAG_3RD_SIGNAL | NPF_FLAG_LAST_SIGNAL_BLOCK)) != 0) return 0;
	if (!TrackOverlapsTracks(GetReservedTrackbits(place.tile), TrackdirToTrack(place.td))) return 0;
	const int64_t penalty = Penalties().npf_rail_pbs_cross_penalty;
	// The step skips the tiles inside, so the far head answers for them: with 3 between the heads
	// it costs 4 penalties, and the near head 1.
	const bool is_far_end = IsTileType(place.tile, MP_TUNNELBRIDGE) && ComesOut(place);
	return is_far_end ? penalty * GetTilesToOtherEnd(place.tile) : penalty;
}

} // namespace

int64_t NPFWaterPathCost(const AyStarNode &node, const PathNode &parent)
{
	const NPFSettings &pf = Penalties();
	int64_t cost = GetTrackLength(node.key.td);
	if (IsBuoyTile(node.key.tile) && IsDiagonalTrackdir(node.key.td)) cost += pf.npf_buoy_penalty;
	// Compared with going straight on from the parent, so a start's trackdir matters for the first
	// step.
	if (node.key.td != NextTrackdir(parent.key.td)) cost += pf.npf_water_curve_penalty;
	return cost;
}

int64_t NPFRoadPathCost(const AyStarNode &node)
{
	const int64_t cost = GetRoadTileCost(node.key) + GetSlopeCost(node.key);
	return IsDiagonalTrackdir(node.key.td) ? cost : cost + Penalties().npf_road_curve_penalty;
}

int64_t NPFRailPathCost(const Train *v, AyStarNode *node, const PathNode &parent, bool is_destination)
{
	const NPFSettings &pf = Penalties();
	// GetSignalCost changes the flags, which the lines below read; the other two terms don't touch
	// them, so their order is free.
	int64_t cost = GetRailTileCost(v, node->key) + GetSignalCost(node) + GetSlopeCost(node->key);
	if (is_destination && (node->flags & NPF_FLAG_LAST_SIGNAL_RED) != 0) cost += pf.npf_rail_lastred_penalty;
	if (node->key.td != NextTrackdir(parent.key.td)) cost += pf.npf_rail_curve_penalty;
	// A depot on the way to somewhere else is a place to turn round, and that costs extra.
	if (!is_destination && IsRailDepotTile(node->key.tile)) cost += pf.npf_rail_depot_reverse_penalty;
	return cost + GetReservedTrackCost(*node);
}
