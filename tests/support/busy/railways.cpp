/** Tracks, signals, and depots for trains. */
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "support/busy/business.h"

/** A straight line with a branch and a depot at its beginning, and signals all along. */
static bool BuildRailway(Randomizer &dice)
{
	const bool along_x = dice.Next(2) == 0;
	const TileIndex step = along_x ? TileXY(1, 0) : TileXY(0, 1);
	// Next stays below its argument, so the end lies 6 to 15 tiles from the start.
	const unsigned length = 6 + dice.Next(10);
	const RailType rail_type = static_cast<RailType>(dice.Next(RAILTYPE_MAGLEV));
	// Search and building both take their parameters from here, so what was tested is what gets
	// built.
	const auto line_from = [=](TileIndex start) {
		return TrackLine{start + step * length, along_x ? TRACK_X : TRACK_Y, rail_type, true};
	};
	const TileIndex start =
		FindTile(dice, [=](TileIndex t) { return MayDo(CMD_BUILD_RAILROAD_TRACK, t, line_from(t)); });
	if (start == INVALID_TILE || Do(CMD_BUILD_RAILROAD_TRACK, start, line_from(start)).Failed()) return false;

	const TrainDepotToBuild depot{rail_type, along_x ? DIAGDIR_SW : DIAGDIR_SE};
	// The depot stands one tile before the line and opens towards its first tile. Its result is
	// ignored, as is that of the branch: the railway counts without them.
	Do(CMD_BUILD_TRAIN_DEPOT, start - step, depot);
	const TrackPiece branch{along_x ? TRACK_LEFT : TRACK_RIGHT, rail_type};
	Do(CMD_BUILD_SINGLE_RAIL, start + step, branch);

	const SignalLine signals{.end = start + step * length,
		.track = along_x ? TRACK_X : TRACK_Y,
		.type = static_cast<SignalType>(dice.Next(SIGTYPE_END)),
		.semaphore = dice.Next(2) == 0,
		.density = static_cast<uint8_t>(1 + dice.Next(4))};
	// Signals begin two tiles in, behind the branch on the second tile; only their success is
	// reported.
	return Do(CMD_BUILD_SIGNAL_TRACK, start + step * 2, signals).Succeeded();
}

static const Business _railways("railways", 4, BuildRailway);
