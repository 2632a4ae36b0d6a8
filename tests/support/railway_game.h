/**
 * Whole games of trains on flat land: a company builds a railway by commands, and its trains carry coal both ways.
 *
 * Invariant: every build and machine plays the same game.
 */
#pragma once

#include <vector>

#include "grid/map.h"
#include "grid/track_type.h"
#include "pathfinder/pathfinder_type.h"
#include "rail/rail_type.h"
#include "rail/signal_type.h"
#include "station/station_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/train/train.h"

/** Rails, and what runs on them. */
struct RailwayKind {
	RailType rails;
	EngineID engine;
	EngineID wagon; ///< for coal
};
constexpr RailwayKind OLD_RAILWAY = {RAILTYPE_RAIL, 26, 28};
constexpr RailwayKind MAGLEV = {RAILTYPE_MAGLEV, 86, 90}; ///< with two heads

class RailwayGame {
public:
	RailwayGame(unsigned size_x, unsigned size_y, const RailwayKind &kind);

	/** It has always some coal, and a power station beside it takes more. */
	StationID BuildStation(TileIndex tile, unsigned platforms, unsigned length);
	void BuildDepot(TileIndex tile, DiagDirection exit);
	/** A depot above a track along x, which trains leave and reach from both sides. */
	void BuildDepotBeside(TileIndex track);
	void BuildTrack(TileIndex tile, Track track);
	/** Along x. */
	void BuildLine(TileIndex from, TileIndex to);
	/** Only for trains on this trackdir. */
	void BuildSignal(TileIndex tile, Trackdir td, SignalType type);
	/** For both directions. */
	void BuildSignals(TileIndex tile, Track track, SignalType type);

	/** Buys a train and sends it out; it goes from station to station. */
	Train *StartTrain(TileIndex depot, unsigned wagons, const std::vector<StationID> &stations);

	static void Run(int ticks);

protected:
	const RailwayKind kind;
};

/**
 * Trains of different lengths on a line with a single track between two stations. They pass each other on three
 * loops; the line has a hill, a tunnel, a bridge and two depots.
 */
class SingleTrackLine : public RailwayGame {
public:
	struct Options {
		PathfinderChoice pathfinder = VPF_ZODI;
		TrainAccelerationModel acceleration = TAM_ORIGINAL;
		SignalType loop_signals = SIGTYPE_PBS_ONEWAY;
		std::vector<unsigned> wagons = {1, 2, 3, 1, 4, 0, 1, 2, 3, 1}; ///< of each train
	};
	explicit SingleTrackLine(const Options &options);

	static constexpr unsigned ROW = 30;
	StationID north_east;
	StationID south_west;
	std::vector<Train *> trains;

private:
	void BuildStationThroat(unsigned signals, unsigned switches, Trackdir out);
	void BuildLoop(unsigned begin, unsigned end, SignalType signals);
};

/** Twenty stations with a hundred junctions, and as many trains as wanted, of an engine and five wagons. */
class RailwayNetwork : public RailwayGame {
public:
	explicit RailwayNetwork(unsigned num_trains);

private:
	void BuildRow(unsigned row);
	void BuildBend(TileIndex from, TileIndex to, Track first, Track last);
	void BuildJunctions(unsigned row, unsigned x);

	std::vector<StationID> stations;
	std::vector<TileIndex> depots; ///< one before each station
};

/**
 * A grid of lines with a junction of all tracks wherever two cross, and a train that goes from corner to corner: each
 * way there is one among thousands. Nothing is harder for those who look for a way.
 */
class RailwayLattice : public RailwayGame {
public:
	/** There are as many lines along x as along y; signals stand between all junctions, or none at all. */
	RailwayLattice(unsigned lines, bool has_signals);
};
