/**
 * Main lines for freight: two tracks with signals, a station with two platforms and switches at each end, and several
 * trains. An industry beside one end produces what the other's works take.
 *
 * Both ends are built alike, seen from outside: `End` turns the pieces. Invariant: trains leave an end on its row 0 and
 * arrive on its row 1, which is the other end's row 0.
 */
#include <algorithm>

#include "grid/track_func.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "station/station_cmd.h"
#include "support/busy/business.h"
#include "support/busy/models.h"
#include "support/busy/trades.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/* Places along the line, from the depots behind the platforms on. */
constexpr int DEPOT = -1;
constexpr int PLATFORM = 0;
constexpr int PLATFORM_LENGTH = 4;
constexpr int EXIT_SIGNALS = 4;
constexpr int SWITCHES = 5; ///< two tiles
constexpr int ENTRY_SIGNAL = 7;
constexpr int SIGNAL_DISTANCE = 5; ///< a whole train fits between two

/** One end of the line: `outwards` leads from its platforms to the other end. */
struct End {
	TileIndex corner; ///< the last platform tile of row 0
	DiagDirection outwards;

	TileIndex At(int along, int row) const
	{
		const TileIndexDiff across = TileOffsByDiagDir(this->IsAlongX() ? DIAGDIR_SE : DIAGDIR_SW);
		return this->corner + TileOffsByDiagDir(this->outwards) * along + (this->IsTurned() ? -across : across) * row;
	}
	bool IsAlongX() const { return DiagDirToAxis(this->outwards) == AXIS_X; }
	bool IsTurned() const { return this->outwards == DIAGDIR_NE || this->outwards == DIAGDIR_NW; }

	/** The piece that lies at this end like the given one at an end that leads to the south-west. */
	Track Turn(Track track) const
	{
		static constexpr Track PIECES[DIAGDIR_END][TRACK_END] = {
			{TRACK_X, TRACK_Y, TRACK_LOWER, TRACK_UPPER, TRACK_RIGHT, TRACK_LEFT}, // north-east
			{TRACK_Y, TRACK_X, TRACK_UPPER, TRACK_LOWER, TRACK_RIGHT, TRACK_LEFT}, // south-east
			{TRACK_X, TRACK_Y, TRACK_UPPER, TRACK_LOWER, TRACK_LEFT, TRACK_RIGHT}, // south-west
			{TRACK_Y, TRACK_X, TRACK_LOWER, TRACK_UPPER, TRACK_LEFT, TRACK_RIGHT}, // north-west
		};
		return PIECES[this->outwards][track];
	}

	TileArea Platforms() const { return {this->At(PLATFORM, 0), this->At(PLATFORM_LENGTH - 1, 1)}; }
	auto Station() const
	{
		const Axis axis = DiagDirToAxis(this->outwards);
		return RailStationToBuild{.axis = axis, .platforms = 2, .length = PLATFORM_LENGTH, .look = ChooseStationLook()};
	}
	TrainDepotToBuild Depot() const { return TrainDepotToBuild{.exit = this->outwards}; }

	/** Whether there is flat land without roads for the depot, the station, its signals and switches. */
	bool Fits() const
	{
		for (int along = EXIT_SIGNALS; along <= ENTRY_SIGNAL; along++) {
			for (int row : {0, 1}) {
				const TileIndex tile = this->At(along, row);
				if (GetTileSlope(tile) != SLOPE_FLAT) return false;
				if (!MayDo(CMD_BUILD_SINGLE_RAIL, tile, TrackPiece{TRACK_UPPER})) return false;
			}
		}
		return MayDo(CMD_BUILD_TRAIN_DEPOT, this->At(DEPOT, 0), this->Depot()) &&
			   MayDo(CMD_BUILD_RAIL_STATION, this->Platforms().tile, this->Station());
	}

	void BuildSignal(int along, int row, SignalType type, DiagDirection way) const
	{
		const Trackdir trackdir = DiagDirToDiagTrackdir(way);
		const SignalToBuild signal = {
			.track = TrackdirToTrack(trackdir), .type = type, .places = SignalAlongTrackdir(trackdir)};
		Do(CMD_BUILD_SINGLE_SIGNAL, this->At(along, row), signal);
	}

	/** After the tracks. */
	void Build(int length) const
	{
		Do(CMD_BUILD_TRAIN_DEPOT, this->At(DEPOT, 0), this->Depot());
		Do(CMD_BUILD_RAIL_STATION, this->Platforms().tile, this->Station());
		static constexpr Track PIECES[2][2] = {{TRACK_RIGHT, TRACK_LEFT}, {TRACK_LOWER, TRACK_UPPER}};
		for (int along : {0, 1}) {
			for (int row : {0, 1}) {
				const TrackPiece piece{this->Turn(PIECES[along][row])};
				Do(CMD_BUILD_SINGLE_RAIL, this->At(SWITCHES + along, row), piece);
			}
		}
		for (int row : {0, 1}) this->BuildSignal(EXIT_SIGNALS, row, SIGTYPE_PBS, this->outwards);
		for (int along = ENTRY_SIGNAL; along + ENTRY_SIGNAL + SIGNAL_DISTANCE <= length; along += SIGNAL_DISTANCE) {
			this->BuildSignal(along, 1, SIGTYPE_PBS_ONEWAY, ReverseDiagDir(this->outwards));
		}
	}
};

struct MainLine {
	End near;
	End far;
	int length; ///< from one end's last platform tile to the other's

	TrackLine Track(int row) const
	{
		const TileIndex end = this->far.At(EXIT_SIGNALS, 1 - row);
		return TrackLine{.end = end, .track = this->near.Turn(TRACK_X), .all_or_nothing = true};
	}
	bool Fits() const
	{
		if (!this->near.Fits() || !this->far.Fits()) return false;
		return MayDo(CMD_BUILD_RAILROAD_TRACK, this->near.At(EXIT_SIGNALS, 0), this->Track(0)) &&
			   MayDo(CMD_BUILD_RAILROAD_TRACK, this->near.At(EXIT_SIGNALS, 1), this->Track(1));
	}
	void Build() const
	{
		for (int row : {0, 1}) Do(CMD_BUILD_RAILROAD_TRACK, this->near.At(EXIT_SIGNALS, row), this->Track(row));
		for (const End &end : {this->near, this->far}) end.Build(this->length);
	}
};

bool OpenLine(Randomizer &dice)
{
	constexpr int SHORTEST_LINE = 35;
	constexpr int LONGEST_LINE = 75;
	constexpr int TRAINS = 4;
	const Trade trade = Trade::Choose(dice);
	const int length = SHORTEST_LINE + static_cast<int>(dice.Next(LONGEST_LINE - SHORTEST_LINE));
	const DiagDirection outwards = dice.Next(2) == 0 ? DIAGDIR_SW : DIAGDIR_SE;

	MainLine line;
	TileIndex source = INVALID_TILE;
	TileIndex works = INVALID_TILE;
	const TileIndex place = FindTile(dice, [&](TileIndex tile) {
		constexpr unsigned MARGIN = 10;
		const unsigned along = outwards == DIAGDIR_SW ? TileX(tile) : TileY(tile);
		const unsigned across = outwards == DIAGDIR_SW ? TileY(tile) : TileX(tile);
		if (std::min(along, across) < MARGIN) return false;
		if (along + length + MARGIN > MapMaxX() || across + MARGIN > MapMaxX()) return false;
		const End near = {tile, outwards};
		line = {near, {near.At(length, 1), ReverseDiagDir(outwards)}, length};
		if (!line.Fits()) return false;
		const TileArea ground(line.near.At(DEPOT, 0), line.far.At(DEPOT, 0));
		source = FindSite(trade.source, line.near.Platforms(), ground);
		works = source == INVALID_TILE ? source : FindSite(trade.works, line.far.Platforms(), ground);
		return works != INVALID_TILE;
	});
	if (place == INVALID_TILE) return false;
	line.Build();
	FundIndustry(trade.source, source);
	FundIndustry(trade.works, works);
	return StartTrains(trade.cargo, TRAINS,
		{line.near.At(DEPOT, 0), line.near.At(PLATFORM, 0), line.far.At(DEPOT, 0), line.far.At(PLATFORM, 0)});
}

const Business _main_lines("main lines", 1, OpenLine);

} // namespace
