/**
 * What wagons and lorries carry.
 *
 * A body fills a room on a chassis: the same for a wagon and for lorries of all generations, so that a player knows a
 * cargo by its shape wherever it travels.
 */
#pragma once

#include "rolling.h"

namespace art::world {

enum class Load : uint8_t {
	PASSENGERS,
	COAL,
	MAIL,
	OIL,
	LIVESTOCK,
	GOODS,
	GRAIN,
	WOOD,
	IRON_ORE,
	STEEL,
	VALUABLES,
	FOOD,
	PAPER,
	COPPER_ORE,
	WATER,
	FRUIT,
	RUBBER,
	// toyland
	SUGAR,
	CANDYFLOSS,
	TOFFEE,
	BUBBLES,
	BATTERIES,
	COLA,
	PLASTIC,
	SWEETS,
	TOYS,
	FIZZY_DRINKS,
	TOY_MAIL,
	TOY_PASSENGERS,
};

struct Room {
	double back, front, floor; ///< along x, and in pixels
	double side = 1.25;        ///< half the width
};

void AddBody(Model &m, Load load, bool full, const Room &room);

/** A wagon on bogies, or on the smooth skirt of monorail and maglev. */
enum class Chassis : uint8_t { BOGIES, SMOOTH, TOY };
Model WagonFor(Load load, bool full, Chassis chassis);

/** Lorries of 1930, 1965 and 1995, and wooden ones. */
enum class Era : uint8_t { FIRST, SECOND, THIRD, TOY };
Model LorryFor(Load load, bool full, Era era);

} // namespace art::world
