/** The record of cheats. */
#include "company/cheat.h"

// Holds one record for the whole game, replaced by an empty one at the start.
Cheats _cheats;

void InitializeCheats() { _cheats = {}; }

bool CheatHasBeenUsed()
{
	// A cheat missing from this list would go unnoticed; `value` does not count.
	const Cheat *const all[] = {&_cheats.remove_anything, &_cheats.switch_company, &_cheats.money,
		&_cheats.crossing_tunnels, &_cheats.build_in_pause, &_cheats.no_jet_crash, &_cheats.switch_climate,
		&_cheats.change_date, &_cheats.setup_production, &_cheats.unused};
	for (const Cheat *cheat : all) {
		if (cheat->been_used) return true;
	}
	return false;
}
