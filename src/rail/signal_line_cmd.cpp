/**
 * Signals at equal distances along a track.
 *
 * They are like the one on the first tile, if there is one. A line is a drag over the map, or it follows the track
 * wherever that leads, until there is more than one way. Invariant: the walk comes to an end, at the latest where it
 * began.
 */
#include "command/command_func.h"
#include "command/command_procs.h"
#include "grid/landscape.h"
#include "map/bridge_map.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "road/road_map.h"

namespace {

/** A place on the line. */
struct LinePosition {
	TileIndex tile;
	Trackdir trackdir;
	unsigned half_tiles = 0; ///< from the beginning; corner tracks count one, straight ones two
};

/** What stands at each place: like the first signal, or as wished. */
struct SignalStyle {
	SignalType type;
	bool semaphore;
	bool along;   ///< for trains that go where the line goes
	bool against; ///< for those that come from there

	SignalStyle(const SignalLine &line, const LinePosition &start)
	{
		const Track track = TrackdirToTrack(start.trackdir);
		this->type = line.type;
		this->semaphore = line.semaphore;
		uint8_t signals = IsPbsSignal(line.type) ? SignalAlongTrackdir(start.trackdir) : SignalOnTrack(track);
		if (HasSignalOnTrack(start.tile, track)) {
			const SignalType present = GetSignalType(start.tile, track);
			this->type = IsPbsSignal(present) ? present : SIGTYPE_NORMAL;
			this->semaphore = GetSignalVariant(start.tile, track) == SIG_SEMAPHORE;
			signals = GetPresentSignals(start.tile) & SignalOnTrack(track);
		}
		this->along = (signals & SignalAlongTrackdir(start.trackdir)) != 0;
		this->against = (signals & SignalAgainstTrackdir(start.trackdir)) != 0;
	}

	uint32_t PlacesOn(Trackdir trackdir) const
	{
		return (this->along ? SignalAlongTrackdir(trackdir) : 0) |
			   (this->against ? SignalAgainstTrackdir(trackdir) : 0);
	}
};

/** The next tile of a drag. */
void StepAlongDrag(LinePosition &at)
{
	at.tile += ToTileIndexDiff(_trackdelta[at.trackdir]);
	at.half_tiles += IsDiagonalTrackdir(at.trackdir) ? 2 : 1;
	at.trackdir = NextTrackdir(at.trackdir);
}

/** The only way on behind an edge, or INVALID_TRACKDIR. */
Trackdir GetOnlyWayOn(TileIndex next, DiagDirection exit)
{
	const TrackStatus status = GetTileTrackStatus(next, TRANSPORT_RAIL, 0);
	if (TracksOverlap(TrackStatusToTrackBits(status))) return INVALID_TRACKDIR;
	const TrackdirBits ways = TrackStatusToTrackdirBits(status) & DiagdirReachesTrackdirs(exit);
	return CountBits(static_cast<uint16_t>(ways)) == 1 ? FindFirstTrackdir(ways) : INVALID_TRACKDIR;
}

/** Follows the track to the next tile; false where a line of signals ends. */
bool StepAlongTrack(LinePosition &at, bool remove)
{
	const DiagDirection exit = TrackdirToExitdir(at.trackdir);
	at.tile = TileAddWrap(at.tile, _tileoffs_by_diagdir[exit]);
	if (at.tile == INVALID_TILE) return false;
	at.trackdir = GetOnlyWayOn(at.tile, exit);
	if (at.trackdir == INVALID_TRACKDIR) return false;

	switch (GetTileType(at.tile)) {
		case MP_RAILWAY:
			if (IsRailDepot(at.tile)) return false;
			if (!remove && HasSignalOnTrack(at.tile, TrackdirToTrack(at.trackdir))) return false;
			at.half_tiles++;
			if (IsDiagonalTrackdir(at.trackdir)) at.half_tiles = (at.half_tiles + 1) & ~1u;
			return true;

		case MP_ROAD: // only a crossing has rails
			at.half_tiles += 2;
			return true;

		case MP_TUNNELBRIDGE: {
			if (GetTunnelBridgeDirection(at.tile) != exit) return false;
			const TileIndex other = GetOtherTunnelBridgeEnd(at.tile);
			at.half_tiles += 2 + 2 * DistanceManhattan(at.tile, other);
			at.tile = other;
			return true;
		}

		default: return false;
	}
}

/** Whether a line can begin on a tile. */
bool CanStartLine(TileIndex tile, const SignalLine &line)
{
	return line.density != 0 && IsPlainRailTile(tile) && HasTrack(tile, line.track);
}

/** Builds or removes the signal of one place. */
CommandCost ChangeSignalAt(
	const LinePosition &at, const SignalLine &line, const SignalStyle &style, DoCommandFlag flags)
{
	const Track track = TrackdirToTrack(at.trackdir);
	if (line.remove) return DoCommand(at.tile, SignalToRemove{track}, flags, CMD_REMOVE_SINGLE_SIGNAL);
	const SignalToBuild signal{.track = track,
		.type = style.type,
		.semaphore = style.semaphore,
		.control = line.control,
		.keep = at.half_tiles == 0,
		.places = style.PlacesOn(at.trackdir)};
	return DoCommand(at.tile, signal, flags, CMD_BUILD_SINGLE_SIGNAL);
}

CommandCost CmdSignalTrackHelper(TileIndex start, DoCommandFlag flags, const SignalLine &line)
{
	if (!CanStartLine(start, line)) return CMD_ERROR;
	Trackdir first_trackdir = TrackToTrackdir(line.track);
	const CommandCost valid = ValidateAutoDrag(&first_trackdir, start, line.end);
	if (valid.Failed()) return valid;

	LinePosition at{start, first_trackdir};
	const SignalStyle style(line, at);
	const bool everywhere = line.remove && line.autofill;
	CommandCost total(EXPENSES_CONSTRUCTION);
	CommandCost refusal = CMD_ERROR;
	bool changed = false;
	for (;;) {
		if (everywhere || at.half_tiles % (2 * line.density) == 0) {
			const CommandCost cost = ChangeSignalAt(at, line, style, flags);
			if (cost.Succeeded()) {
				total.AddCost(cost);
				changed = true;
			} else {
				refusal = cost;
			}
		}

		if (line.autofill) {
			if (!StepAlongTrack(at, line.remove) || (at.tile == start && at.trackdir == first_trackdir)) break;
		} else {
			if (at.tile == line.end) break;
			StepAlongDrag(at);
		}
	}
	return changed ? total : refusal;
}

} // namespace

CommandCost CmdBuildSignalTrack(TileIndex tile, DoCommandFlag flags, const SignalLine &line)
{
	return CmdSignalTrackHelper(tile, flags, line);
}

CommandCost CmdRemoveSignalTrack(TileIndex tile, DoCommandFlag flags, const SignalLine &line)
{
	SignalLine removal = line;
	removal.remove = true;
	return CmdSignalTrackHelper(tile, flags, removal);
}
