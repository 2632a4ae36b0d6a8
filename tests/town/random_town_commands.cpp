/** Commands of towns, for the dice. */
#include "map/random_commands.h"
#include "town/town.h"
#include "town/town_cmd.h"

const std::vector<RandomCommand> TOWN_COMMANDS = {
	{CMD_FOUND_TOWN,
		[](TileIndex t) {
			TownToFound town = {.size = static_cast<TownSize>(Dice(TS_END)), .is_city = Dice(2) == 0};
			town.layout = static_cast<TownLayout>(Dice(TL_END));
			town.name_seed = _dice.Next();
			return Parameters{t, town};
		},
		1}, // then there is no room for another one
	{CMD_DO_TOWN_ACTION,
		[](TileIndex) {
			const uint32_t town = Dice(static_cast<unsigned>(Town::GetNumItems() + 1));
			return Parameters{0, TownActionToTake{town, Dice(TOWN_ACTION_END)}};
		}},
};
