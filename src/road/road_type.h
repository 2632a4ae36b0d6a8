/**
 * Roads and trams: their types, and the four pieces that a tile can hold of each.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

enum RoadType : uint8_t {
	ROADTYPE_ROAD,
	ROADTYPE_TRAM,
	ROADTYPE_END,
	INVALID_ROADTYPE = 255,
};
DECLARE_ENUM_INCREMENT(RoadType)

/** A set of road types. */
enum RoadTypes : uint8_t {
	ROADTYPES_NONE = 0,
	ROADTYPES_ROAD = 1 << ROADTYPE_ROAD,
	ROADTYPES_TRAM = 1 << ROADTYPE_TRAM,
	ROADTYPES_ALL = ROADTYPES_ROAD | ROADTYPES_TRAM,
};
DECLARE_ENUM_AS_BIT_SET(RoadTypes)

constexpr RoadTypes RoadTypeToRoadTypes(RoadType rt) { return static_cast<RoadTypes>(1 << rt); }
constexpr bool HasRoadType(RoadTypes set, RoadType rt) { return (set & RoadTypeToRoadTypes(rt)) != 0; }

/** The pieces of a tile, each from its middle to an edge. */
enum RoadBits : uint8_t {
	ROAD_NONE = 0,
	ROAD_NW = 1,
	ROAD_SW = 2,
	ROAD_SE = 4,
	ROAD_NE = 8,
	ROAD_Y = ROAD_NW | ROAD_SE, ///< straight along y
	ROAD_X = ROAD_SW | ROAD_NE, ///< straight along x
	ROAD_ALL = ROAD_X | ROAD_Y,
};
DECLARE_ENUM_AS_BIT_SET(RoadBits)

/** What stands beside a road. */
enum Roadside : uint8_t {
	ROADSIDE_BARREN,
	ROADSIDE_GRASS,
	ROADSIDE_PAVED,
	ROADSIDE_STREET_LIGHTS,
	ROADSIDE_TREES = 5,
	ROADSIDE_GRASS_ROAD_WORKS, ///< the road is being rebuilt, as with the next one
	ROADSIDE_PAVED_ROAD_WORKS,
};

/** Which ways of a straight road are closed; a set. */
enum OneWayState : uint8_t {
	ONEWAY_NONE,
	ONEWAY_NO_FORWARD,  ///< trackdirs 0 to 5 are closed
	ONEWAY_NO_BACKWARD, ///< trackdirs 8 to 13 are closed
	ONEWAY_NO_ACCESS,
};
DECLARE_ENUM_AS_BIT_SET(OneWayState)
