/**
 * What the commands of towns take.
 */
#pragma once

#include "command/command_type.h"
#include "town/town_func.h"
#include "town/town_type.h"

/** What CMD_DO_TOWN_ACTION pays a town for. */
struct TownActionToTake {
	uint32_t town = INVALID_TOWN;
	uint32_t action = TOWN_ACTION_END; ///< a TownActions

	static TownActionToTake Unpack(uint32_t p1, uint32_t p2) { return {p1, p2}; }
	CommandParameters Pack() const { return {this->town, this->action}; }
};

/** What CMD_FOUND_TOWN founds on its tile. The command's text is the name; without one the seed makes it. */
struct TownToFound {
	TownSize size = TS_SMALL;
	bool is_city = false;
	TownLayout layout = TL_ORIGINAL;
	bool at_random_place = false; ///< only in the editor
	uint32_t name_seed = 0;

	static TownToFound Unpack(uint32_t p1, uint32_t p2);
	CommandParameters Pack() const;
};
