/** Which way road vehicles take where streets meet, and where they turn round. */
#include "base/random_func.h"
#include "grid/landscape.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/pathfinder.h"
#include "settings/game_settings.h"
#include "station/roadstop.h"
#include "station/station_map.h"
#include "vehicle/road/roadveh_drive.h"

namespace {

// A depot's direction points out of its door, so a vehicle moving that same way would come in
// through the back wall. One road type in common is enough.
bool IsDepotOpenTo(const RoadVehicle *v, TileIndex depot, DiagDirection enterdir)
{
	return IsTileOwner(depot, v->owner) && GetRoadDepotDirection(depot) != enterdir &&
		   (GetRoadTypes(depot) & v->compatible_road_types) != ROADTYPES_NONE;
}

// Vehicles that come from behind, have articulated parts or are of the wrong kind for the bay are
// turned away. With roadveh_queue set a full bay still counts as open; without it a bay must be
// free.
bool IsBayOpenTo(const RoadVehicle *v, TileIndex bay, DiagDirection enterdir)
{
	const RoadStopType type = v->IsBus() ? ROADSTOP_BUS : ROADSTOP_TRUCK;
	if (!IsTileOwner(bay, v->owner) || GetRoadStopDir(bay) == enterdir || v->HasArticulatedPart()) return false;
	if (GetRoadStopType(bay) != type) return false;
	return _settings_game.pf.roadveh_queue || RoadStop::GetByTile(bay, type)->HasFreeBay();
}

/** Whether the tracks let a tram turn on a tile: they go through, or end there. */
bool CanTramTurnOn(TileIndex tile, DiagDirection enterdir)
{
	const RoadBits tracks = GetAnyRoadBits(tile, ROADTYPE_TRAM);
	const RoadBits straight = AxisToRoadBits(DiagDirToAxis(enterdir));
	return (tracks & straight) == straight || tracks == DiagDirToRoadBits(enterdir);
}

// Needs at least one trackdir. The draw runs from 0 to one less than their number, and that many
// are dropped from the front: with three to choose from, a draw of 2 drops two and leaves the
// third.
Trackdir PickAny(TrackdirBits trackdirs)
{
	for (unsigned skipped = RandomRange(CountBits<uint16_t>(trackdirs)); skipped > 0; skipped--) {
		RemoveFirstTrackdir(&trackdirs);
	}
	return FindFirstTrackdir(trackdirs);
}

// The pathfinder is asked only when there is both a destination and a real choice; without a
// destination the vehicle wanders at random.
Trackdir ChooseTrackdir(const RoadVehicle *v, TileIndex tile, DiagDirection enterdir, TrackdirBits trackdirs)
{
	if (v->dest_tile == 0) return PickAny(trackdirs);
	if (HasExactlyOneBit<uint16_t>(trackdirs)) return FindFirstTrackdir(trackdirs);
	return RoadVehicleChooseTrack(v, tile, enterdir, trackdirs);
}

/** The pieces of road that a part needs on its tile, by track. */
constexpr RoadBits required_roadbits[] = {
	ROAD_X, ROAD_Y, ROAD_NW | ROAD_NE, ROAD_SW | ROAD_SE, ROAD_NW | ROAD_SW, ROAD_SE | ROAD_NE, ROAD_X, ROAD_Y};

/** Where the part ahead went that has turned round already, by the way moved on entering. */
Trackdir FindTurnOfPrevious(TileIndex prev_tile, TileIndex tile, DiagDirection enterdir)
{
	static constexpr Trackdir reversed_turn_lookup[2][DIAGDIR_END] = {
		{TRACKDIR_UPPER_W, TRACKDIR_RIGHT_N, TRACKDIR_LEFT_N, TRACKDIR_UPPER_E},
		{TRACKDIR_RIGHT_S, TRACKDIR_LOWER_W, TRACKDIR_LOWER_E, TRACKDIR_LEFT_S},
	};
	// The part ahead is on another tile by now, so the way follows from where that tile lies. For
	// a part that enters towards NE the SW column counts: TRACKDIR_LEFT_N if the other tile has
	// the lower index, else TRACKDIR_LOWER_E.
	return reversed_turn_lookup[prev_tile < tile ? 0 : 1][ReverseDiagDir(enterdir)];
}

Trackdir FindWayOfPrevious(const RoadVehicle *prev, TileIndex tile)
{
	// These states hold no trackdir to copy, so the tile itself gives the way; into a depot it
	// runs against the direction of the door.
	if (prev->drive_state == RVS_WORMHOLE || prev->drive_state == RVS_IN_DEPOT) {
		if (IsTileType(tile, MP_TUNNELBRIDGE)) return DiagDirToDiagTrackdir(GetTunnelBridgeDirection(tile));
		if (IsRoadDepotTile(tile)) return DiagDirToDiagTrackdir(ReverseDiagDir(GetRoadDepotDirection(tile)));
		return INVALID_TRACKDIR;
	}
	if (prev->drive_state >= RVS_IN_DT_ROAD_STOP) return static_cast<Trackdir>(prev->drive_state & RVS_STRAIGHT_MASK);
	return prev->drive_state < TRACKDIR_END ? static_cast<Trackdir>(prev->drive_state) : INVALID_TRACKDIR;
}

} // namespace

Trackdir GetTurnRoundTrackdir(DiagDirection enterdir)
{
	static constexpr Trackdir _road_reverse_table[DIAGDIR_END] = {
		TRACKDIR_RVREV_NE, TRACKDIR_RVREV_SE, TRACKDIR_RVREV_SW, TRACKDIR_RVREV_NW};
	return _road_reverse_table[enterdir];
}

TrackStatus GetRoadStatusFor(const RoadVehicle *v, TileIndex tile)
{
	// An index past the end of the map gives no trackdirs, which RoadFindPathToDest takes for a
	// dead end and the check for overtaking for a blocked tile.
	return tile < MapSize() ? GetTileTrackStatus(tile, TRANSPORT_ROAD, v->compatible_road_types) : 0;
}

// Gives the way to follow, a trackdir for turning round when the tile can't be entered, or
// INVALID_TRACKDIR when the chosen way has a red signal.
Trackdir RoadFindPathToDest(RoadVehicle *v, TileIndex tile, DiagDirection enterdir)
{
	const TrackStatus status = GetRoadStatusFor(v, tile);
	TrackdirBits trackdirs = TrackStatusToTrackdirBits(status) & DiagdirReachesTrackdirs(enterdir);
	if (trackdirs == TRACKDIR_BIT_NONE) return GetTurnRoundTrackdir(enterdir);
	if (IsRoadDepotTile(tile) && !IsDepotOpenTo(v, tile, enterdir)) return GetTurnRoundTrackdir(enterdir);
	if (IsStandardRoadStopTile(tile) && !IsBayOpenTo(v, tile, enterdir)) return GetTurnRoundTrackdir(enterdir);

	if (v->reverse_counter != 0 && (v->road_type != ROADTYPE_TRAM || CanTramTurnOn(tile, enterdir))) {
		// The wish to turn is used up even when the tile is the vehicle's own, where it goes on to
		// choose a way as usual. A tram on tracks that don't let it turn keeps the wish for a
		// later tile.
		v->reverse_counter = 0;
		if (tile != v->tile) return GetTurnRoundTrackdir(enterdir);
	}

	const Trackdir choice = ChooseTrackdir(v, tile, enterdir, trackdirs);
	return HasBit(TrackStatusToRedSignals(status), choice) ? INVALID_TRACKDIR : choice;
}

Trackdir FollowPreviousRoadVehicle(
	const RoadVehicle *v, const RoadVehicle *prev, TileIndex tile, DiagDirection enterdir, bool already_reversed)
{
	// A part ahead that is still on this part's tile, when this one is about to leave it, has
	// turned round, so this one must do the same.
	if (prev->tile == v->tile && !already_reversed) return GetTurnRoundTrackdir(enterdir);

	const bool prev_is_on_road = prev->drive_state != RVS_WORMHOLE && prev->drive_state != RVS_IN_DEPOT;
	// Once the turn is made, the state of a part ahead on the road describes this tile only while
	// that part is still on it.
	const Trackdir td = prev_is_on_road && already_reversed && prev->tile != tile
							? FindTurnOfPrevious(prev->tile, tile, enterdir)
							: FindWayOfPrevious(prev, tile);
	if (td == INVALID_TRACKDIR || tile >= MapSize()) return INVALID_TRACKDIR;
	// Opposite trackdirs are 8 apart and need the same pieces, so trackdir 9 looks up entry 1,
	// ROAD_Y. One of the needed pieces is enough.
	const bool has_road = (GetAnyRoadBits(tile, v->road_type, true) & required_roadbits[td & 7]) != ROAD_NONE;
	return has_road ? td : INVALID_TRACKDIR;
}
