/**
 * Lines of track, as players drag them over the map.
 *
 * A line runs straight along an axis, or diagonally with two corner tracks that take turns. Invariant: who walks along
 * a line that was found valid comes to its end.
 */
#include <cstdlib>

#include "catalogue/sounds.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/early_end.h"
#include "grid/track_func.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "rail/rail_tile.h"
#include "sound/sound_func.h"
#include "station/station_map.h"

/** Whether a distance is in the direction of a step. */
static bool LeadsTo(int step, int distance) { return distance == 0 || (step != 0 && (step > 0) == (distance > 0)); }

CommandCost ValidateAutoDrag(Trackdir *trackdir, TileIndex start, TileIndex end)
{
	const Track track = TrackdirToTrack(*trackdir);
	if (track >= TRACK_END) return CMD_ERROR;
	const int dx = static_cast<int>(TileX(end)) - static_cast<int>(TileX(start));
	const int dy = static_cast<int>(TileY(end)) - static_cast<int>(TileY(start));

	const auto leads_there = [dx, dy](Trackdir t) {
		TileIndexDiffC step = _trackdelta[t];
		if (!IsDiagonalTrackdir(t)) {
			const TileIndexDiffC next = _trackdelta[NextTrackdir(t)];
			step.x += next.x;
			step.y += next.y;
		}
		return LeadsTo(step.x, dx) && LeadsTo(step.y, dy);
	};
	if (!leads_there(*trackdir)) {
		if (*trackdir != TrackToTrackdir(track)) return CMD_ERROR;
		*trackdir = ReverseTrackdir(*trackdir);
		if (!leads_there(*trackdir)) return CMD_ERROR;
	}

	if (IsDiagonalTrack(track)) return CommandCost();
	const TileIndexDiffC first = _trackdelta[*trackdir];
	const int along_x = std::abs(dx);
	const int along_y = std::abs(dy);
	const bool on_the_line = along_x == along_y || along_x + std::abs(first.y) == along_y + std::abs(first.x);
	return on_the_line ? CommandCost() : CMD_ERROR;
}

/** Gives the command for a single piece on each tile of a line, and adds up what they cost. */
static CommandCost CmdRailTrackHelper(
	TileIndex tile, DoCommandFlag flags, const TrackLine &line, Command<TrackPiece> cmd)
{
	const bool build = cmd == CMD_BUILD_SINGLE_RAIL;
	if (!ValParamRailtype(line.rail_type)) return CMD_ERROR;
	Trackdir trackdir = TrackToTrackdir(line.track);
	const CommandCost valid = ValidateAutoDrag(&trackdir, tile, line.end);
	if (valid.Failed()) return valid;
	if (flags & DCF_EXECUTE) SndPlayTileFx(SND_CONSTRUCTION_RAIL, tile);

	CommandCost total(EXPENSES_CONSTRUCTION);
	CommandCost refusal = build ? CommandCost(TXT_ERROR_ALREADY_BUILT) : CMD_ERROR;
	bool changed = false;
	for (;;) {
		const TrackPiece piece{TrackdirToTrack(trackdir), line.rail_type};
		const CommandCost cost = DoCommand(tile, piece, flags, cmd);
		if (cost.Succeeded()) {
			total.AddCost(cost);
			changed = true;
		} else if (build && cost.GetErrorMessage() != TXT_ERROR_ALREADY_BUILT) {
			if (line.all_or_nothing) return cost;
			refusal = cost;
			const bool has_arrived = tile == line.end && (IsRailDepotTile(tile) || HasStationTileRail(tile));
			if (!has_arrived) _early_end = {tile, cost};
			break;
		}
		if (tile == line.end) break;

		tile += ToTileIndexDiff(_trackdelta[trackdir]);
		trackdir = NextTrackdir(trackdir);
	}
	return changed ? total : refusal;
}

CommandCost CmdBuildRailroadTrack(TileIndex tile, DoCommandFlag flags, const TrackLine &line)
{
	return CmdRailTrackHelper(tile, flags, line, CMD_BUILD_SINGLE_RAIL);
}

CommandCost CmdRemoveRailroadTrack(TileIndex tile, DoCommandFlag flags, const TrackLine &line)
{
	return CmdRailTrackHelper(tile, flags, line, CMD_REMOVE_SINGLE_RAIL);
}
