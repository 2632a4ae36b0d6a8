/**
 * What the commands for rails take.
 */
#pragma once

#include "command/command_record.h"
#include "grid/direction_type.h"
#include "grid/map.h"
#include "grid/track_type.h"
#include "rail/rail_type.h"
#include "rail/signal_type.h"

/** What CMD_BUILD_SINGLE_RAIL lays on its tile, and CMD_REMOVE_SINGLE_RAIL takes away. */
struct TrackPiece {
	Track track = TRACK_X;
	RailType rail_type = RAILTYPE_RAIL; ///< only to build

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 4, this->rail_type);
		fields.P2(0, 3, this->track, TRACK_END);
	}
};

/** The same for a line of pieces from the command's tile on: CMD_BUILD_RAILROAD_TRACK, CMD_REMOVE_RAILROAD_TRACK. */
struct TrackLine {
	TileIndex end = INVALID_TILE;
	Track track = TRACK_X; ///< on the first tile; in a diagonal line, it takes turns with its partner
	RailType rail_type = RAILTYPE_RAIL;
	bool all_or_nothing = false; ///< else it is built up to the first obstacle

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->end, MapSize());
		fields.P2(0, 4, this->rail_type);
		fields.P2(4, 3, this->track, TRACK_END);
		fields.P2(8, 1, this->all_or_nothing);
	}
};

/** What CMD_BUILD_TRAIN_DEPOT builds. */
struct TrainDepotToBuild {
	RailType rail_type = RAILTYPE_RAIL;
	DiagDirection exit = DIAGDIR_NE;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 4, this->rail_type);
		fields.P2(0, 2, this->exit);
	}
};

/** What CMD_BUILD_SINGLE_SIGNAL builds, or does to the signal that is there: it is turned, unless told otherwise. */
struct SignalToBuild {
	Track track = TRACK_X;
	SignalType type = SIGTYPE_NORMAL;
	bool semaphore = false;
	bool control = false; ///< of a new signal the other variant; of an old one the next type, or to convert the variant
	bool convert = false; ///< the old signal gets this type and variant
	bool keep = false;    ///< an old signal stays as it is
	SignalType cycle_first = SIGTYPE_NORMAL; ///< types that take turns
	SignalType cycle_last = SIGTYPE_NORMAL;
	uint8_t turns = 0;   ///< how often a new signal is turned at once
	uint32_t places = 0; ///< which of the tile's places hold signals; 0 for the usual ones

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 3, this->track, TRACK_END);
		fields.P1(3, 1, this->control);
		fields.P1(4, 1, this->semaphore);
		fields.P1(5, 3, this->type, SIGTYPE_END);
		fields.P1(8, 1, this->convert);
		fields.P1(9, 3, this->cycle_first, SIGTYPE_END);
		fields.P1(12, 3, this->cycle_last, SIGTYPE_END);
		fields.P1(15, 2, this->turns);
		fields.P1(17, 1, this->keep);
		fields.P2(0, 32, this->places);
	}

	SignalVariant GetVariant() const { return this->semaphore != this->control ? SIG_SEMAPHORE : SIG_ELECTRIC; }
};

/** From which track CMD_REMOVE_SINGLE_SIGNAL takes all signals. */
struct SignalToRemove {
	Track track = TRACK_X;

	void Describe(CommandFields &fields) { fields.P1(0, 3, this->track, TRACK_END); }
};

/** Signals along a line from the command's tile on: CMD_BUILD_SIGNAL_TRACK, CMD_REMOVE_SIGNAL_TRACK. */
struct SignalLine {
	static constexpr unsigned MAX_DENSITY = 20;

	TileIndex end = INVALID_TILE;
	Track track = TRACK_X;
	SignalType type = SIGTYPE_NORMAL; ///< type and variant count only when the first tile has no signal to copy
	bool semaphore = false;
	bool control = false; ///< the other variant
	bool remove = false;
	bool autofill = false; ///< goes on along the track, through curves and tunnels, up to a junction or signal
	uint8_t density = 1;   ///< tiles from one signal to the next

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->end, MapSize());
		fields.P2(0, 3, this->track, TRACK_END);
		fields.P2(3, 1, this->control);
		fields.P2(4, 1, this->semaphore);
		fields.P2(5, 1, this->remove);
		fields.P2(6, 1, this->autofill);
		fields.P2(7, 3, this->type, SIGTYPE_END);
		fields.P2(24, 8, this->density, MAX_DENSITY + 1);
	}
};

/** What CMD_CONVERT_RAIL makes of all rails between its tile and another one. */
struct RailConversion {
	TileIndex end = INVALID_TILE;
	RailType to = RAILTYPE_RAIL;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->end, MapSize());
		fields.P2(0, 4, this->to);
	}
};
