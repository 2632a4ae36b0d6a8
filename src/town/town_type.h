/**
 * Towns by number, and what a new one can be.
 */
#pragma once

#include <cstddef>
#include <cstdint>

using TownID = uint16_t;

constexpr TownID INVALID_TOWN = 0xFFFF;

/** The pattern of a town's roads. */
enum TownLayout : uint8_t {
	TL_ORIGINAL,
	TL_BETTER_ROADS,
	TL_2X2_GRID,
	TL_3X3_GRID,
	TL_RANDOM, ///< of a town still to be founded
	TL_END,
};

enum TownSize : uint8_t {
	TS_SMALL,
	TS_MEDIUM,
	TS_LARGE,
	TS_RANDOM,
	TS_END,
};

/** A building of a town, or a part of one: a row of `_house_specs`. */
using HouseID = uint16_t;

constexpr size_t NUM_HOUSES = 512;
constexpr size_t HOUSE_CLASS_MAX = 403; ///< classes that add-ons can put houses in; 0 is none
constexpr HouseID INVALID_HOUSE_ID = 0xFFFF;

/** What the directory of towns hears when its data has changed. */
enum TownDirectoryMessage : uint8_t {
	TDM_TOWNS, ///< a town has come or gone
	TDM_ORDER, ///< one has another name or population
};
