/**
 * The paths that road vehicles drive inside a tile, point by point.
 *
 * A vehicle's drive state, the side of the road and the lane choose a path; its frame is the place on it. Invariant:
 * a path that isn't empty leads to its last entry, a marker that tells where it leaves the tile.
 */
#pragma once

#include <cstdint>

#include "grid/direction_type.h"
#include "grid/track_type.h"

struct RoadVehicle;

/** A point of a path, or a marker. */
struct RoadDriveEntry {
	enum Kind : uint8_t {
		POINT,
		NEXT_TILE, ///< the path leaves the tile through an edge
		TURNED,    ///< the vehicle has turned round, and drives towards an edge
	};

	uint8_t x = 0; ///< inside the tile
	uint8_t y = 0;
	Kind kind = NEXT_TILE;
	DiagDirection edge = DIAGDIR_NE; ///< of markers
};

/* Frames at which paths are begun, or something happens. */
constexpr uint8_t RVC_DEFAULT_START_FRAME = 0;
constexpr uint8_t RVC_TURN_AROUND_START_FRAME = 1;
constexpr uint8_t RVC_DEPOT_START_FRAME = 6;
constexpr uint8_t RVC_DRIVE_THROUGH_STOP_FRAME = 11;
constexpr uint8_t RVC_TURN_AROUND_START_FRAME_SHORT_TRAM = 16;
constexpr uint8_t RVC_START_FRAME_AFTER_LONG_TRAM = 21;

/** An entry of the path that a vehicle takes in a drive state; `overtaking` leads along the other lane. */
const RoadDriveEntry &GetRoadDriveEntry(const RoadVehicle *v, uint8_t drive_state, uint8_t overtaking, unsigned frame);
/** How long the path of a drive state is, with its last marker; 0 when there is none. */
unsigned GetRoadPathLength(const RoadVehicle *v, uint8_t drive_state, uint8_t overtaking);
/** Where a vehicle stops in the bay of its drive state. */
uint8_t GetBayStopFrame(uint8_t drive_state);
