/** What companies pay towns for. */
#include "support/busy/business.h"
#include "town/town.h"
#include "town/town_cmd.h"

static bool PayTown(Randomizer &dice)
{
	// Drawn from the size of the pool, not from a list of towns, so the number may belong to no
	// town.
	const uint32_t town = dice.Next(static_cast<uint32_t>(Town::GetPoolSize()));
	const uint32_t action = dice.Next(TOWN_ACTION_END);
	return Do(CMD_DO_TOWN_ACTION, 0, TownActionToTake{town, action}).Succeeded();
}

static const Business _town_actions("town actions", 4, PayTown);
