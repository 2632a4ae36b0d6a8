/**
 * Building, changing and removing the signals of one track.
 *
 * Clicking on a signal again turns it; other wishes change its type or variant. Invariant: only tracks that don't meet
 * others on their tile have signals.
 */
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail_cmd.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "rail/signal.h"
#include "settings/game_settings.h"
#include "vehicle/train/train.h"
#include "viewport/viewport_func.h"

// Both commands call this once the map holds the new signals, because a full queue is flooded at
// once and must find the new state. The flood enters only tiles of `owner`, so it has to be the
// owner of the track.
static void SignalsChanged(TileIndex tile, Track track, Owner owner)
{
	MarkTileDirtyByTile(tile);
	AddTrackToSignalBuffer(tile, track, owner);
	ZodiNotifyTrackLayoutChange();
}

/* Building. */

static CommandCost CheckSignal(TileIndex tile, const SignalToBuild &wish)
{
	// TakeNextSignalType relies on this: the cycle holds at least one type, since both ends belong
	// to it.
	if (wish.cycle_last < wish.cycle_first) return CMD_ERROR;
	if (!IsPlainRailTile(tile) || !HasTrack(tile, wish.track)) return CMD_ERROR;
	const CommandCost free = EnsureNoTrainOnTrackBits(tile, TrackToTrackBits(wish.track));
	if (free.Failed()) return free;
	// Zero places leave the sides to the command. Other values must name at least one side of this
	// track; SetSignalsOnTrack drops the bits of a parallel track.
	if (wish.places != 0 && (wish.places & SignalOnTrack(wish.track)) == 0) return CMD_ERROR;
	const CommandCost owned = CheckTileOwnership(tile);
	if (owned.Failed()) return owned;
	return TracksOverlap(GetTrackBits(tile)) ? CommandCost(TXT_ERROR_SIGNAL_ON_SWITCH) : CommandCost();
}

/** Turning a signal and changing its type cost nothing. */
static CommandCost GetPriceOfSignal(TileIndex tile, const SignalToBuild &wish)
{
	// Converting needs a signal to convert. This error also keeps ChangeSignals from placing a new
	// one for such a wish.
	if (!HasSignalOnTrack(tile, wish.track)) {
		return wish.convert ? CMD_ERROR : CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_SIGNAL_BUILD]);
	}
	const bool other_variant = GetSignalVariant(tile, wish.track) != wish.GetVariant();
	// Another variant is paid for as clearing plus building. Converting with control swaps the
	// variant whatever the wish names, so it is charged even if that equals the present one.
	if ((wish.places != 0 && other_variant) || (wish.convert && (wish.control || other_variant))) {
		return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_SIGNAL_BUILD] + _price[BPR_SIGNAL_CLEAR]);
	}
	return CommandCost();
}

/** Replaces the signals of one track. */
static void SetSignalsOnTrack(TileIndex tile, Track track, uint8_t signals)
{
	const uint8_t places = SignalOnTrack(track);
	// Only the bits of this track change, so a parallel track keeps its signals. With places
	// 0b1100, present 0b1111 and wanted 0b0100, the result is 0b0011 | 0b0100 = 0b0111.
	SetPresentSignals(tile, (GetPresentSignals(tile) & ~places) | (signals & places));
}

/** The place of a track that path signals take first. */
static uint8_t GetFirstPlace(Track track) { return SignalOnTrack(track) & 0b1010; }

/** A signal that has become a path signal faces only one way. */
static void LetPathSignalFaceOneWay(TileIndex tile, Track track)
{
	const uint8_t places = SignalOnTrack(track);
	const bool both = (GetPresentSignals(tile) & places) == places;
	// The type is read from the map, so callers set it first. Places 0b1100 shrink to 0b1000; a
	// signal that already faces one way keeps its side.
	if (both && IsPbsSignal(GetSignalType(tile, track))) SetSignalsOnTrack(tile, track, GetFirstPlace(track));
}

// The order matters: the type decides whether both sides may stay, and the turns start from the
// sides that are left.
static void PlaceSignal(TileIndex tile, const SignalToBuild &wish)
{
	SetSignalType(tile, wish.track, wish.type);
	SetSignalVariant(tile, wish.track, wish.GetVariant());
	SetSignalsOnTrack(tile, wish.track, SignalOnTrack(wish.track));
	LetPathSignalFaceOneWay(tile, wish.track);
	for (unsigned i = 0; i < wish.turns; i++) CycleSignalSide(tile, wish.track);
}

static void ConvertSignal(TileIndex tile, const SignalToBuild &wish)
{
	// With control only the variant is swapped; the type and variant of the wish are ignored.
	if (wish.control) {
		const bool electric = GetSignalVariant(tile, wish.track) == SIG_ELECTRIC;
		SetSignalVariant(tile, wish.track, electric ? SIG_SEMAPHORE : SIG_ELECTRIC);
		return;
	}
	SetSignalType(tile, wish.track, wish.type);
	SetSignalVariant(tile, wish.track, wish.GetVariant());
	LetPathSignalFaceOneWay(tile, wish.track);
}

static void TakeNextSignalType(TileIndex tile, const SignalToBuild &wish)
{
	const unsigned next = GetSignalType(tile, wish.track) + 1;
	// A type outside the cycle enters it at its first type, and the last one wraps round to it. In
	// a cycle from 2 to 4, type 3 becomes 4, while 4 gives 5 and 0 gives 1, so both become 2.
	const bool in_cycle = next >= wish.cycle_first && next <= wish.cycle_last;
	SetSignalType(tile, wish.track, in_cycle ? static_cast<SignalType>(next) : wish.cycle_first);
	LetPathSignalFaceOneWay(tile, wish.track);
}

static void ChangeSignals(TileIndex tile, const SignalToBuild &wish)
{
	// The first signal on the tile starts with all states green and no places taken.
	// SetSignalsOnTrack keeps the bits of the other track, so stale ones would show up there as
	// signals.
	if (!HasSignals(tile)) {
		SetHasSignals(tile, true);
		SetSignalStates(tile, 0b1111);
		SetPresentSignals(tile, 0);
	}

	// The first case that fits wins. Named places are taken as they are, without turns and without
	// making a path signal face one way.
	if (wish.places != 0) {
		SetSignalsOnTrack(tile, wish.track, static_cast<uint8_t>(wish.places));
		SetSignalType(tile, wish.track, wish.type);
		SetSignalVariant(tile, wish.track, wish.GetVariant());
	} else if (!HasSignalOnTrack(tile, wish.track)) {
		PlaceSignal(tile, wish);
	} else if (wish.convert) {
		ConvertSignal(tile, wish);
	} else if (wish.control) {
		TakeNextSignalType(tile, wish);
	} else {
		CycleSignalSide(tile, wish.track);
	}
}

/** Path signals show whether a way is reserved; the others are brought up to date by their blocks. */
static void ShowReservation(TileIndex tile, Track track)
{
	// Floods never set path signals, as MeetSignals returns before it collects them, so their
	// state has to be set here.
	if (!IsPbsSignal(GetSignalType(tile, track))) return;
	const uint8_t signals = GetPresentSignals(tile) & SignalOnTrack(track);
	const uint8_t others = GetSignalStates(tile) & ~signals;
	const bool reserved = (GetRailReservationTrackBits(tile) & TrackToTrackBits(track)) != 0;
	// A set bit is green. If states are 0b1111 and this track has 0b0100, no reservation gives
	// 0b1011; the parallel track's bits stay.
	SetSignalStates(tile, reserved ? others | signals : others);
}

/** Whether a train that has lost its path is in nobody's way where it stands. */
static bool CanWaitWithoutPath(const Train *v)
{
	// A train that is told to stop but still rolls doesn't count as standing. Even one that stands
	// or loads needs a safe waiting position as well.
	const bool stands = (v->status & VS_STOPPED) != 0 && v->speed == 0;
	if (!stands && !v->current_order.IsType(OT_LOADING)) return false;
	return IsSafeWaitingPosition(v, v->tile, v->GetVehicleTrackdir(), true, _settings_game.pf.forbid_90_deg);
}

CommandCost CmdBuildSingleSignal(TileIndex tile, DoCommandFlag flags, const SignalToBuild &wish)
{
	const CommandCost allowed = CheckSignal(tile, wish);
	if (allowed.Failed()) return allowed;
	// Keeping an existing signal is a success that costs nothing and changes nothing, but only
	// after the checks have passed.
	if (wish.keep && HasSignalOnTrack(tile, wish.track)) return CommandCost();
	const CommandCost cost = GetPriceOfSignal(tile, wish);

	// The price may be an error, as for converting where no signal is. Without DCF_EXECUTE the map
	// stays untouched.
	if (cost.Succeeded() && (flags & DCF_EXECUTE) != 0) {
		// The path is freed before the signals change and sought again after them, so that the new
		// search meets the new signals.
		Train *const train = FreePathOverTrack(tile, wish.track);
		ChangeSignals(tile, wish);
		ShowReservation(tile, wish.track);
		SignalsChanged(tile, wish.track, _current_company);
		if (train != nullptr && !CanWaitWithoutPath(train)) TryPathReserve(train, true);
		LengthenPathsTo(tile);
	}
	return cost;
}

/* Removing. */

/** The train that waits before a path signal, or has reserved its way up to there. */
static Train *FindTrainAtPathSignal(TileIndex tile, Track track)
{
	if (!IsPbsSignal(GetSignalType(tile, track))) return nullptr;
	const Trackdir forward = TrackToTrackdir(track);
	for (Trackdir td : {forward, ReverseTrackdir(forward)}) {
		// Trains that obey this signal come against `td`, so they stand or have reserved on the
		// tile beyond the exit of `td`. If the signal faces both ways, the first side with a
		// reservation decides.
		if (!HasSignalOnTrackdir(tile, ReverseTrackdir(td))) continue;
		const DiagDirection exit = TrackdirToExitdir(td);
		const TileIndex next = TileAddWrap(tile, _tileoffs_by_diagdir[exit]);
		// Beyond the border of the map no train can wait.
		if (next == INVALID_TILE) continue;
		const TrackBits reserved = GetReservedTrackbits(next) & DiagdirReachesTracks(exit);
		if (reserved != TRACK_BIT_NONE) return GetTrainForReservation(next, FindFirstTrack(reserved));
	}
	return nullptr;
}

static void TakeSignalsAway(TileIndex tile, Track track)
{
	const bool reserved = (GetRailReservationTrackBits(tile) & TrackToTrackBits(track)) != 0;
	// A reservation on the track itself belongs to a train whose path leads past the signal;
	// otherwise one may wait before it. Both searches need the old state, so they come before the
	// signals go.
	Train *train = reserved ? GetTrainForReservation(tile, track) : FindTrainAtPathSignal(tile, track);
	if (train != nullptr && train->track_bits == TRACK_BIT_DEPOT) train = nullptr; // only its wagons are still outside
	/* Now, while the signal still parts its way from that of the train ahead. */
	if (train != nullptr && (train->rail_flags & TF_STUCK) == 0) FreeTrainTrackReservation(train);

	SetSignalsOnTrack(tile, track, 0);
	// Only when the parallel track has no signals either does the tile stop being one with
	// signals. FollowLine can then pass over it, as GetOnlyExit turns down tiles with signals.
	if (GetPresentSignals(tile) == 0) {
		SetSignalStates(tile, 0);
		SetHasSignals(tile, false);
		SetSignalVariant(tile, INVALID_TRACK, SIG_ELECTRIC);
	}
	// The company at work may be OWNER_WATER, for which a flood would stop at the first tile of
	// another owner.
	SignalsChanged(tile, track, GetTileOwner(tile));
	if (train != nullptr && !CanWaitWithoutPath(train)) TryPathReserve(train, true, !NeedsWayAtOnce(train));
	LengthenPathsTo(tile);
}

CommandCost CmdRemoveSingleSignal(TileIndex tile, DoCommandFlag flags, const SignalToRemove &signal)
{
	const Track track = signal.track;
	if (!IsPlainRailTile(tile) || !HasTrack(tile, track)) return CMD_ERROR;
	const CommandCost free = EnsureNoTrainOnTrackBits(tile, TrackToTrackBits(track));
	if (free.Failed()) return free;
	if (!HasSignalOnTrack(tile, track)) return CMD_ERROR;
	// OWNER_WATER may take signals from tiles that it doesn't own.
	const CommandCost owned = _current_company == OWNER_WATER ? CommandCost() : CheckTileOwnership(tile);
	if (owned.Failed()) return owned;

	if (flags & DCF_EXECUTE) TakeSignalsAway(tile, track);
	// The price is for the track: one clearing, whether its signals face one way or both. It is
	// the same when the command only asks.
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_SIGNAL_CLEAR]);
}
