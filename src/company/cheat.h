/**
 * Cheats: what a player may do against the rules, and whether it was ever done in this game.
 */
#pragma once

struct Cheat {
	bool been_used = false;
	bool value = false;
};

/** Saved as they stand, so the order stays. */
struct Cheats {
	Cheat remove_anything;
	Cheat switch_company;
	Cheat money;
	Cheat crossing_tunnels;
	Cheat build_in_pause;
	Cheat no_jet_crash; ///< big aircraft land safely on small airports
	Cheat switch_climate;
	Cheat change_date;
	Cheat setup_production; ///< industries produce what the player says
	Cheat unused;
};
extern Cheats _cheats;

void InitializeCheats();
bool CheatHasBeenUsed();
