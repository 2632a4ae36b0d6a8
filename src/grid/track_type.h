/**
 * Track pieces inside a tile, and the ways along them.
 *
 * A tile holds up to six pieces; a train runs along a piece in one of two directions (a trackdir), leaves through one
 * of the four edges and enters the neighbour through the opposite one.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

enum Track : uint8_t {
	TRACK_X,     ///< north-east to south-west
	TRACK_Y,     ///< south-east to north-west
	TRACK_UPPER, ///< along the north corner
	TRACK_LOWER, ///< along the south corner
	TRACK_LEFT,  ///< along the west corner
	TRACK_RIGHT, ///< along the east corner
	TRACK_END,
	INVALID_TRACK = 255,
};
DECLARE_ENUM_INCREMENT(Track)

enum TrackBits : uint8_t {
	TRACK_BIT_NONE = 0,
	TRACK_BIT_X = 1 << TRACK_X,
	TRACK_BIT_Y = 1 << TRACK_Y,
	TRACK_BIT_UPPER = 1 << TRACK_UPPER,
	TRACK_BIT_LOWER = 1 << TRACK_LOWER,
	TRACK_BIT_LEFT = 1 << TRACK_LEFT,
	TRACK_BIT_RIGHT = 1 << TRACK_RIGHT,
	TRACK_BIT_CROSS = TRACK_BIT_X | TRACK_BIT_Y,
	TRACK_BIT_HORZ = TRACK_BIT_UPPER | TRACK_BIT_LOWER,
	TRACK_BIT_VERT = TRACK_BIT_LEFT | TRACK_BIT_RIGHT,
	TRACK_BIT_3WAY_NE = TRACK_BIT_X | TRACK_BIT_UPPER | TRACK_BIT_RIGHT, ///< all that touch the edge
	TRACK_BIT_3WAY_SE = TRACK_BIT_Y | TRACK_BIT_LOWER | TRACK_BIT_RIGHT,
	TRACK_BIT_3WAY_SW = TRACK_BIT_X | TRACK_BIT_LOWER | TRACK_BIT_LEFT,
	TRACK_BIT_3WAY_NW = TRACK_BIT_Y | TRACK_BIT_UPPER | TRACK_BIT_LEFT,
	TRACK_BIT_ALL = TRACK_BIT_CROSS | TRACK_BIT_HORZ | TRACK_BIT_VERT,
	TRACK_BIT_WORMHOLE = 0x40, ///< a vehicle's place: in a tunnel or on a bridge
	TRACK_BIT_DEPOT = 0x80,    ///< a vehicle's place: in a depot
	INVALID_TRACK_BIT = 0xFF,
};
DECLARE_ENUM_AS_BIT_SET(TrackBits)

/** A track and a way of running along it: `track` one way, `track + 8` the other. */
enum Trackdir : uint8_t {
	TRACKDIR_X_NE = 0,
	TRACKDIR_Y_SE = 1,
	TRACKDIR_UPPER_E = 2,
	TRACKDIR_LOWER_E = 3,
	TRACKDIR_LEFT_S = 4,
	TRACKDIR_RIGHT_S = 5,
	TRACKDIR_RVREV_NE = 6, ///< a road vehicle turning round, seen from the edge it came from
	TRACKDIR_RVREV_SE = 7,
	TRACKDIR_X_SW = 8,
	TRACKDIR_Y_NW = 9,
	TRACKDIR_UPPER_W = 10,
	TRACKDIR_LOWER_W = 11,
	TRACKDIR_LEFT_N = 12,
	TRACKDIR_RIGHT_N = 13,
	TRACKDIR_RVREV_SW = 14,
	TRACKDIR_RVREV_NW = 15,
	TRACKDIR_END,
	INVALID_TRACKDIR = 255,
};
DECLARE_ENUM_INCREMENT(Trackdir)

enum TrackdirBits : uint16_t {
	TRACKDIR_BIT_NONE = 0,
	TRACKDIR_BIT_MASK = 0x3F3F, ///< all real ones, without the turning states of road vehicles
	INVALID_TRACKDIR_BIT = 0xFFFF,
};
DECLARE_ENUM_AS_BIT_SET(TrackdirBits)

/** What a tile offers a vehicle: bits 0-15 its trackdirs, bits 16-31 those that face a red signal. */
using TrackStatus = uint32_t;

/** What moves, and so which ways of a tile count. */
enum TransportType : uint8_t {
	TRANSPORT_RAIL,
	TRANSPORT_ROAD,
	TRANSPORT_WATER,
	TRANSPORT_AIR,
	TRANSPORT_END,
	INVALID_TRANSPORT = 255,
};
