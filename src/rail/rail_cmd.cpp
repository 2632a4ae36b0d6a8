/**
 * Laying and lifting single pieces of track.
 *
 * The first piece makes the tile, and with the last one it becomes land again, or shore. A piece straight across a road
 * makes a level crossing. Invariant: pieces of a tile have one owner and one rail type, and lie on one foundation.
 */
#include "rail/rail_cmd.h"

#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/land.h"
#include "map/water_map.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "rail/signal.h"
#include "road/road_map.h"
#include "town/town_map.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

// A train blocks its own piece and every piece that overlaps it, but not a parallel one. With a
// train on the upper track, a request for the lower one joins both to two tracks that don't touch,
// so it passes; a request for TRACK_X overlaps and fails.
CommandCost EnsureNoTrainOnTrackBits(TileIndex tile, TrackBits tracks)
{
	const bool taken = HasVehicleOnPos(tile, [tracks](Vehicle *v) {
		if (v->type != VEH_TRAIN) return false;
		const TrackBits place = Train::From(v)->track_bits;
		// The first test catches the same piece: the union is then a single track, which has
		// nothing to overlap with.
		return (place & tracks) != 0 || TracksOverlap(place | tracks);
	});
	return taken ? CommandCost(TXT_ERROR_TRAIN_IN_THE_WAY) : CommandCost();
}

// Call this while the track is still on the map, because the search for the train walks along
// reserved pieces. The caller keeps the result and lets that train reserve again after the change;
// null means that there is nobody to help.
Train *FreePathOverTrack(TileIndex tile, Track track)
{
	if ((GetReservedTrackbits(tile) & TrackToTrackBits(track)) == 0) return nullptr;
	Train *const train = GetTrainForReservation(tile, track);
	if (train != nullptr) FreeTrainTrackReservation(train);
	return train;
}

/** The sea may remove what is anybody's. */
static CommandCost MayRemoveRails(TileIndex tile)
{
	return _current_company == OWNER_WATER ? CommandCost() : CheckTileOwnership(tile);
}

// Call this after the map has changed. The owner is passed in because a lifted tile may no longer
// have the one whose signals need an update.
static void TellOfTrack(TileIndex tile, Track track, Owner owner)
{
	MarkTileDirtyByTile(tile);
	AddTrackToSignalBuffer(tile, track, owner);
	ZodiNotifyTrackLayoutChange();
	NotifyWaterwayChange(tile); // on the shore ships pass beside it
}

/* Laying. Each function prices everything but the piece itself. */

/** Whether one more track fits beside those that are there. */
static CommandCost CheckTrackCombination(TileIndex tile, TrackBits new_bits, DoCommandFlag flags)
{
	const TrackBits present = GetTrackBits(tile);
	const TrackBits future = present | new_bits;
	if (future == present) return CommandCost(TXT_ERROR_ALREADY_BUILT);

	// Upper with lower, or left with right, never touch. Any other sum is a junction, which cannot
	// keep signals and which the caller can rule out by flag.
	const bool parallel = future == TRACK_BIT_HORZ || future == TRACK_BIT_VERT;
	if (!parallel && (flags & DCF_NO_TRACK_OVERLAP) != 0) return CommandCost(TXT_ERROR_IMPOSSIBLE_TRACK_COMBINATION);
	if (!parallel && HasSignals(tile)) return CommandCost(TXT_ERROR_REMOVE_SIGNALS_FIRST);
	return CommandCost();
}

/** Track of another type joins only what its trains can use, and takes the rest with it if it has to. */
static CommandCost MakeTypesMatch(TileIndex tile, RailType rt, DoCommandFlag flags)
{
	// The tile keeps its type if engines of the new type have power on it; the new piece then
	// simply takes that type. Only in the opposite case is the tile converted. Say engines of A
	// have power on B, but not the reverse: A laid on B leaves B, while B laid on A turns the tile
	// into B. If neither has power on the other, the command fails.
	const RailType present = GetRailType(tile);
	if (present == rt || HasPowerOnRail(rt, present)) return CommandCost();
	if (!HasPowerOnRail(present, rt)) return CMD_ERROR;
	return DoCommand(tile, RailConversion{tile, rt}, flags, CMD_CONVERT_RAIL);
}

static CommandCost AddToTracks(TileIndex tile, const TrackPiece &piece, DoCommandFlag flags)
{
	const TrackBits new_bits = TrackToTrackBits(piece.track);
	const CommandCost owned = CheckTileOwnership(tile);
	if (owned.Failed()) return owned;
	if (!IsPlainRail(tile)) return CommandCost(TXT_ERROR_REMOVE_BUILDING_FIRST);
	if (!IsCompatibleRail(GetRailType(tile), piece.rail_type)) {
		return CommandCost(TXT_ERROR_IMPOSSIBLE_TRACK_COMBINATION);
	}
	const CommandCost combination = CheckTrackCombination(tile, new_bits, flags);
	if (combination.Failed()) return combination;
	// Overlap counts here, so a train on a track that the new piece would cross also prevents it.
	const CommandCost free = EnsureNoTrainOnTrackBits(tile, new_bits);
	if (free.Failed()) return free;

	CommandCost cost = CheckRailSlope(GetTileSlope(tile), new_bits, GetTrackBits(tile), tile);
	if (cost.Failed()) return cost;
	// Conversion comes before the new bits are set, so it deals only with the tracks already
	// there; the new piece is paid for by CmdBuildSingleRail.
	cost.AddCost(MakeTypesMatch(tile, piece.rail_type, flags));
	if (cost.Failed()) return cost;

	if (flags & DCF_EXECUTE) {
		SetRailGroundType(tile, RAIL_GROUND_BARREN);
		SetTrackBits(tile, GetTrackBits(tile) | new_bits);
	}
	return cost;
}

/** Whether a road may get a level crossing at all. */
static CommandCost CheckRoadToCross(TileIndex tile, RailType rt)
{
	const Slope tileh = GetTileSlope(tile);
	// Land with one corner or one whole side raised is refused.
	const bool level_on_top =
		tileh == SLOPE_FLAT || tileh == SLOPE_EW || tileh == SLOPE_NS || IsSlopeWithThreeCornersRaised(tileh);
	if (!level_on_top) return CommandCost(TXT_ERROR_LAND_SLOPED_WRONG);
	const CommandCost free = EnsureNoVehicleOnGround(tile);
	// What follows reads data of a normal road. Other road tiles pass here, and LayPiece decides
	// about them.
	if (free.Failed() || !IsNormalRoad(tile)) return free;

	if (HasRoadWorks(tile)) return CommandCost(TXT_ERROR_ROAD_WORKS);
	if (GetOneWayState(tile) != ONEWAY_NONE) return CommandCost(TXT_ERROR_CROSSING_ON_ONE_WAY_ROAD);
	if (GetRailTypeInfo(rt)->type_flags & RTF_NO_LEVEL_CROSSING) {
		return CommandCost(TXT_ERROR_RAIL_TYPE_ALLOWS_NO_CROSSING);
	}
	const bool both = GetRoadTypes(tile) == ROADTYPES_ALL;
	// A crossing stores one axis for both road types. Without this test, a full road with half a
	// tram piece would look like a straight street to IsStreetAcross, which sees only the sum.
	if (both && GetRoadBits(tile, ROADTYPE_ROAD) != GetRoadBits(tile, ROADTYPE_TRAM)) return CMD_ERROR;
	return CommandCost();
}

/** Whether a street runs straight across a new track. */
static bool IsStreetAcross(TileIndex tile, Track track)
{
	// The test for a diagonal track must come before the cast, since only TRACK_X and TRACK_Y have
	// a matching axis. The road bits must be exactly the full straight piece: a half piece or a
	// junction doesn't count.
	return IsNormalRoad(tile) && IsDiagonalTrack(track) &&
		   GetAllRoadBits(tile) == AxisToRoadBits(OtherAxis(static_cast<Axis>(track)));
}

/** Where only trams ran, road vehicles may cross, too. */
static void MakeCrossing(TileIndex tile, const TrackPiece &piece)
{
	const bool only_trams = GetRoadTypes(tile) == ROADTYPES_TRAM;
	const Owner road_owner = only_trams ? _current_company : GetRoadOwner(tile, ROADTYPE_ROAD);
	const RoadTypes types = only_trams ? ROADTYPES_ALL : GetRoadTypes(tile);
	MakeRoadCrossing(tile, road_owner, GetRoadOwner(tile, ROADTYPE_TRAM), _current_company,
		OtherAxis(static_cast<Axis>(piece.track)), piece.rail_type, types, GetTownIndex(tile));
	UpdateLevelCrossing(tile, false);
}

static CommandCost LayOnOtherGround(TileIndex tile, const TrackPiece &piece, DoCommandFlag flags)
{
	const Slope tileh = GetTileSlope(tile);
	// This is found out before clearing, which in an executing run takes the water off the tile.
	const bool half_in_water = IsTileType(tile, MP_WATER) && IsSlopeWithOneCornerRaised(tileh);
	const TrackBits bits = TrackToTrackBits(piece.track);

	CommandCost cost = CheckRailSlope(tileh, bits, TRACK_BIT_NONE, tile);
	if (cost.Failed()) return cost;
	cost.AddCost(DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR));
	if (cost.Failed()) return cost;
	// If clearing was charged at the water price W, and rough land costs R, the sum is W + R - W =
	// R.
	if (half_in_water) cost.AddCost(_price[BPR_ROUGH_CLEAR] - _price[BPR_WATER_CLEAR]); // the water stays

	if (flags & DCF_EXECUTE) {
		MakeRailNormal(tile, _current_company, bits, piece.rail_type);
		if (half_in_water) SetRailGroundType(tile, RAIL_GROUND_WATER);
	}
	return cost;
}

static CommandCost LayPiece(TileIndex tile, const TrackPiece &piece, DoCommandFlag flags)
{
	if (IsTileType(tile, MP_RAILWAY)) return AddToTracks(tile, piece, flags);
	if (IsTileType(tile, MP_ROAD)) {
		const CommandCost allowed = CheckRoadToCross(tile, piece.rail_type);
		if (allowed.Failed()) return allowed;
		if (IsStreetAcross(tile, piece.track)) {
			if (flags & DCF_EXECUTE) MakeCrossing(tile, piece);
			return CommandCost(EXPENSES_CONSTRUCTION);
		}
		// A crossing with its rails on the other axis goes on to the clearing below, as do bends
		// and junctions.
		if (IsLevelCrossing(tile) && GetCrossingRailTrack(tile) == piece.track) {
			return CommandCost(TXT_ERROR_ALREADY_BUILT);
		}
	}
	return LayOnOtherGround(tile, piece, flags);
}

CommandCost CmdBuildSingleRail(TileIndex tile, DoCommandFlag flags, const TrackPiece &piece)
{
	if (!ValParamRailtype(piece.rail_type)) return CMD_ERROR;

	CommandCost cost(EXPENSES_CONSTRUCTION, RailBuildCost(piece.rail_type));
	cost.AddCost(LayPiece(tile, piece, flags));
	if (cost.Succeeded() && (flags & DCF_EXECUTE) != 0) {
		TellOfTrack(tile, piece.track, _current_company);
		// This needs the new piece on the map: a path that was allowed to end at the end of the
		// line may now have to go further.
		LengthenPathsTo(tile);
	}
	return cost;
}

/* Lifting. */

/** The tile without one of its tracks. */
static void LiftPiece(TileIndex tile, Track track)
{
	// Owner and tracks are noted first, because clearing the tile loses both.
	const Owner owner = GetTileOwner(tile);
	const TrackBits present = GetTrackBits(tile);
	const TrackBits left = present & ~TrackToTrackBits(track);
	Train *const train = FreePathOverTrack(tile, track);

	if (left != TRACK_BIT_NONE) {
		SetTrackBits(tile, left);
		// A parallel track may be reserved by another train and must stay so: with both horizontal
		// tracks reserved, lifting the upper one keeps the lower one's reservation.
		SetTrackReservation(tile, GetRailReservationTrackBits(tile) & left);
	} else if (GetRailGroundType(tile) == RAIL_GROUND_WATER && IsSlopeWithOneCornerRaised(GetTileSlope(tile))) {
		MakeShore(tile);
	} else {
		DoClearSquare(tile);
	}

	/* Where two straight tracks crossed, a block falls apart. */
	if (present == TRACK_BIT_CROSS) TellOfTrack(tile, track == TRACK_X ? TRACK_Y : TRACK_X, owner);
	TellOfTrack(tile, track, owner);
	// This comes last, so that the new path is sought on the changed map and cannot lead over the
	// lifted piece.
	if (train != nullptr) TryPathReserve(train, true);
}

static CommandCost RemoveFromTracks(TileIndex tile, Track track, DoCommandFlag flags)
{
	const CommandCost owned = MayRemoveRails(tile);
	if (owned.Failed()) return owned;
	const CommandCost free = EnsureNoTrainOnTrackBits(tile, TrackToTrackBits(track));
	if (free.Failed()) return free;
	if (!HasTrack(tile, track)) return CMD_ERROR;

	CommandCost cost(EXPENSES_CONSTRUCTION, RailClearCost(GetRailType(tile)));
	// The signal goes first and adds its own cost; if it can't be removed, the track stays, too.
	if (HasSignalOnTrack(tile, track))
		cost.AddCost(DoCommand(tile, SignalToRemove{track}, flags, CMD_REMOVE_SINGLE_SIGNAL));
	if (cost.Succeeded() && (flags & DCF_EXECUTE) != 0) LiftPiece(tile, track);
	return cost;
}

/** The crossing becomes a street again. */
static void LiftFromCrossing(TileIndex tile, Track track)
{
	// On a crossing this is the owner of the rails, and it has to be read before the tile becomes
	// a road.
	const Owner owner = GetTileOwner(tile);
	Train *const train = FreePathOverTrack(tile, track);
	MakeRoadNormal(tile, GetCrossingRoadBits(tile), GetRoadTypes(tile), GetTownIndex(tile),
		GetRoadOwner(tile, ROADTYPE_ROAD), GetRoadOwner(tile, ROADTYPE_TRAM));
	TellOfTrack(tile, track, owner);
	if (train != nullptr) TryPathReserve(train, true);
}

static CommandCost RemoveFromCrossing(TileIndex tile, Track track, DoCommandFlag flags)
{
	const CommandCost owned = MayRemoveRails(tile);
	if (owned.Failed()) return owned;
	const bool company_is_gone = (flags & DCF_NO_PAYMENT) != 0;
	// Normally even a road vehicle on the crossing prevents this. When a company is wound up, its
	// rails go regardless, and the street stays under whatever is there.
	const CommandCost free = company_is_gone ? CommandCost() : EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;

	const CommandCost cost(EXPENSES_CONSTRUCTION, RailClearCost(GetRailType(tile)));
	if (flags & DCF_EXECUTE) LiftFromCrossing(tile, track);
	return cost;
}

// Only the track of the piece matters here, not its rail type. Depots, stations and tiles without
// rails give an error.
CommandCost CmdRemoveSingleRail(TileIndex tile, DoCommandFlag flags, const TrackPiece &piece)
{
	const Track track = piece.track;
	if (IsPlainRailTile(tile)) return RemoveFromTracks(tile, track, flags);
	if (IsLevelCrossingTile(tile) && GetCrossingRailTrack(tile) == track) return RemoveFromCrossing(tile, track, flags);
	return CMD_ERROR;
}
