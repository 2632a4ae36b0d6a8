/**
 * What the commands for rails take.
 */
#pragma once

#include "command/command_type.h"
#include "grid/direction_type.h"
#include "grid/track_type.h"
#include "rail/rail_type.h"
#include "rail/signal_type.h"

/** What CMD_BUILD_SINGLE_RAIL lays on its tile, and CMD_REMOVE_SINGLE_RAIL takes away. */
struct TrackPiece {
	Track track = TRACK_X;
	RailType rail_type = RAILTYPE_RAIL; ///< only to build

	static TrackPiece Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const { return {this->rail_type, this->track}; }
};

/** The same for a line of pieces from the command's tile on: CMD_BUILD_RAILROAD_TRACK, CMD_REMOVE_RAILROAD_TRACK. */
struct TrackLine {
	TileIndex end = INVALID_TILE;
	Track track = TRACK_X; ///< on the first tile; in a diagonal line, it takes turns with its partner
	RailType rail_type = RAILTYPE_RAIL;
	bool all_or_nothing = false; ///< else it is built up to the first obstacle

	static TrackLine Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_BUILD_TRAIN_DEPOT builds. */
struct TrainDepotToBuild {
	RailType rail_type = RAILTYPE_RAIL;
	DiagDirection exit = DIAGDIR_NE;

	static TrainDepotToBuild Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const { return {this->rail_type, this->exit}; }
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

	static SignalToBuild Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;

	SignalVariant GetVariant() const { return this->semaphore != this->control ? SIG_SEMAPHORE : SIG_ELECTRIC; }
};

/** Signals along a line from the command's tile on: CMD_BUILD_SIGNAL_TRACK, CMD_REMOVE_SIGNAL_TRACK. */
struct SignalLine {
	TileIndex end = INVALID_TILE;
	Track track = TRACK_X;
	SignalType type = SIGTYPE_NORMAL; ///< type and variant count only when the first tile has no signal to copy
	bool semaphore = false;
	bool control = false; ///< the other variant
	bool remove = false;
	bool autofill = false; ///< goes on along the track, through curves and tunnels, up to a junction or signal
	uint8_t density = 1;   ///< tiles from one signal to the next

	static SignalLine Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};

/** What CMD_CONVERT_RAIL makes of all rails between its tile and another one. */
struct RailConversion {
	TileIndex end = INVALID_TILE;
	RailType to = RAILTYPE_RAIL;

	static RailConversion Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const { return {this->end, this->to}; }
};
