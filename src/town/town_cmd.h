/**
 * What the commands of towns take.
 */
#pragma once

#include <string>

#include "command/command_record.h"
#include "town/town_func.h"
#include "town/town_type.h"

/** What CMD_DO_TOWN_ACTION pays a town for. */
struct TownActionToTake {
	uint32_t town = INVALID_TOWN;
	uint32_t action = 0; ///< a TownActions

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->town);
		fields.P2(0, 32, this->action, TOWN_ACTION_END);
	}
};

/** What CMD_FOUND_TOWN founds on its tile. */
struct TownToFound {
	TownSize size = TS_SMALL;
	bool is_city = false;
	TownLayout layout = TL_ORIGINAL;
	bool at_random_place = false; ///< only in the editor
	uint32_t name_seed = 0;
	std::string name = {}; ///< without one the seed makes it

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 2, this->size);
		fields.P1(2, 1, this->is_city);
		fields.P1(3, 3, this->layout, TL_END);
		fields.P1(6, 1, this->at_random_place);
		fields.P2(0, 32, this->name_seed);
		fields.Text(this->name);
	}
};
