/**
 * How towns get their names: a generator, and a seed for each town.
 */
#pragma once

#include <cstdint>

struct Town;

/** A generator: a built-in one, or a style of an add-on. */
struct TownNameParams {
	uint32_t grfid = 0; ///< 0: built in
	uint16_t type = 0;  ///< the text of a built-in generator, or the add-on's style

	TownNameParams() = default;
	TownNameParams(uint32_t grfid, uint16_t type) : grfid(grfid), type(type) {}
	/** That of a town; the first built-in one when its add-on is missing. */
	explicit TownNameParams(const Town *t);
	/** That which `game_creation.town_name` stands for. */
	static TownNameParams FromSetting(unsigned town_name);
};
