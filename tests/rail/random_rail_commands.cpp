/** Commands of rails, for the dice. */
#include "command/command_func.h"
#include "map/random_commands.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"

namespace {

// Throws start at 0 and stay below the given number, so each of them is a valid track.
Track AnyTrack() { return static_cast<Track>(Dice(TRACK_END)); }
RailType AnyRailType() { return Dice(4) == 0 ? RAILTYPE_ELECTRIC : RAILTYPE_RAIL; }

/** From the beginning to the end of a line. */
TileIndexDiff WayAlong(Track track, int length)
{
	// Upper and lower tracks run where x grows as y shrinks, left and right ones where both grow.
	// A length of 3 gives 3, -3 for an upper track, and a negative length goes the other way.
	switch (track) {
		case TRACK_X: return TileDiffXY(length, 0);
		case TRACK_Y: return TileDiffXY(0, length);
		case TRACK_UPPER:
		case TRACK_LOWER: return TileDiffXY(length, -length);
		default: return TileDiffXY(length, length);
	}
}

// Lengths from -6 to 6. The cast comes before the subtraction so that low throws become negative.
TileIndexDiff AnyWayAlong(Track track) { return WayAlong(track, static_cast<int>(Dice(13)) - 6); }

/** The next tile where a company can do it, if anywhere. */
template <typename MakeParameters>
Parameters FindWhereItWorks(TileIndex t, auto cmd, MakeParameters from)
{
	// The command is merely tried, as DCF_EXECUTE isn't set. The parameters are made for each tile
	// tried and once more for the chosen one, so they must come out the same both times: the dice
	// are thrown before the search, not in the callback.
	t = NextTile(t,
		[&](TileIndex i) { return IsPlainRailTile(i) && DoCommand(i, from(i), DCF_NO_STRUCTURES, cmd).Succeeded(); });
	// When no tile works, the parameters are still made, for whatever tile the search returned.
	// Callbacks that read tracks have to check for plain rail themselves.
	return Parameters{t, from(t)};
}

SignalToBuild AnySignal()
{
	// Drawn ahead of the rest, because the end of the cycle lies between it and the last type.
	const SignalType first = static_cast<SignalType>(Dice(SIGTYPE_END));
	return {.track = AnyTrack(),
		.type = static_cast<SignalType>(Dice(SIGTYPE_END)),
		.semaphore = Dice(2) == 0,
		.control = Dice(4) == 0,
		.convert = Dice(4) == 0,
		.cycle_first = first,
		.cycle_last = static_cast<SignalType>(first + Dice(SIGTYPE_END - first)),
		.turns = static_cast<uint8_t>(Dice(3))};
}

/** A track of a tile, one with signals if there is any. */
Track GetSignalledTrack(TileIndex tile)
{
	TrackBits tracks = GetTrackBits(tile);
	// Tracks are taken off one by one until one has signals. If none has, the last is returned.
	// The tile must be plain rail.
	Track track = RemoveFirstTrack(&tracks);
	while (tracks != TRACK_BIT_NONE && !HasSignalOnTrack(tile, track)) track = RemoveFirstTrack(&tracks);
	return track;
}

Parameters AnySignalLine(TileIndex t, Command<SignalLine> cmd)
{
	SignalLine line = {.track = AnyTrack(),
		.type = static_cast<SignalType>(Dice(SIGTYPE_END)),
		.semaphore = Dice(2) == 0,
		.autofill = Dice(2) == 0,
		.density = static_cast<uint8_t>(1 + Dice(4))};
	const int length = Dice(6);
	return FindWhereItWorks(t, cmd, [&](TileIndex start) {
		// To remove signals, the line has to follow a track that has some, which differs from tile
		// to tile. The end is worked out afterwards, as it depends on that track.
		if (cmd == CMD_REMOVE_SIGNAL_TRACK && IsPlainRailTile(start)) line.track = GetSignalledTrack(start);
		line.end = start + WayAlong(line.track, length);
		return line;
	});
}

} // namespace

// Each entry pairs a command with a maker of parameters for a given tile. Some makers use that
// tile as it is, others search on from it for one where the command would succeed.
const std::vector<RandomCommand> RAIL_COMMANDS = {
	{CMD_BUILD_RAILROAD_TRACK,
		[](TileIndex t) {
			// The track is kept, since the end of the line has to fit the same track.
			const Track track = AnyTrack();
			return Parameters{t, TrackLine{t + AnyWayAlong(track), track, AnyRailType(), Dice(4) == 0}};
		}},
	{CMD_REMOVE_RAILROAD_TRACK,
		[](TileIndex t) {
			const Track track = AnyTrack();
			// Kept as an offset, so the line has the same shape wherever the search tries it.
			const TileIndexDiff to_end = AnyWayAlong(track);
			return FindWhereItWorks(t, CMD_REMOVE_RAILROAD_TRACK, [=](TileIndex start) {
				return TrackLine{start + to_end, track};
			});
		}},
	{CMD_BUILD_SINGLE_RAIL,
		[](TileIndex t) {
			return Parameters{t, TrackPiece{AnyTrack(), AnyRailType()}};
		}},
	{CMD_REMOVE_SINGLE_RAIL,
		[](TileIndex t) {
			const TrackPiece piece{AnyTrack()};
			return FindWhereItWorks(t, CMD_REMOVE_SINGLE_RAIL, [=](TileIndex) { return piece; });
		}},
	{CMD_BUILD_TRAIN_DEPOT,
		[](TileIndex t) {
			const DiagDirection exit = static_cast<DiagDirection>(Dice(DIAGDIR_END));
			return Parameters{t, TrainDepotToBuild{AnyRailType(), exit}};
		}},
	{CMD_BUILD_SINGLE_SIGNAL,
		[](TileIndex t) {
			const SignalToBuild signal = AnySignal();
			return FindWhereItWorks(t, CMD_BUILD_SINGLE_SIGNAL, [=](TileIndex) { return signal; });
		}},
	{CMD_REMOVE_SINGLE_SIGNAL,
		[](TileIndex t) {
			return FindWhereItWorks(t, CMD_REMOVE_SINGLE_SIGNAL, [](TileIndex i) {
				// A tile without plain rail has no tracks to read, so it gets default parameters.
				return IsPlainRailTile(i) ? SignalToRemove{GetSignalledTrack(i)} : SignalToRemove{};
			});
		}},
	{CMD_BUILD_SIGNAL_TRACK, [](TileIndex t) { return AnySignalLine(t, CMD_BUILD_SIGNAL_TRACK); }},
	{CMD_REMOVE_SIGNAL_TRACK, [](TileIndex t) { return AnySignalLine(t, CMD_REMOVE_SIGNAL_TRACK); }},
	{CMD_CONVERT_RAIL,
		[](TileIndex t) {
			const RailType to = static_cast<RailType>(Dice(2));
			// Two separate statements, because the order in which arguments of a call are
			// evaluated isn't fixed, and the same dice could give another area. Each side spans 1
			// to 6 tiles.
			const int dy = Dice(6);
			const int dx = Dice(6);
			const TileIndexDiff to_end = TileDiffXY(dx, dy);
			return FindWhereItWorks(t, CMD_CONVERT_RAIL, [=](TileIndex i) { return RailConversion{i + to_end, to}; });
		}},
};
