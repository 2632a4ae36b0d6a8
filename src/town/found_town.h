/**
 * How towns begin, in new worlds and by command.
 */
#pragma once

#include "command/command_type.h"
#include "grid/tile_type.h"
#include "town/town_type.h"

struct Town;

/** What a new town is like. */
struct NewTown {
	uint32_t name_seed = 0;
	TownSize size = TS_RANDOM;
	bool is_city = false;
	TownLayout layout = TL_ORIGINAL;
	bool manual = false; ///< somebody chose the place; cities of the world's own grow larger at once
};

CommandCost TownCanBePlacedHere(TileIndex tile);
/** Founds a town on a tile that suits, and lets it grow. */
Town *DoCreateTown(TileIndex tile, const NewTown &plan);
/** Looks for a place; null when there is none after so many tries. */
Town *CreateRandomTown(unsigned tries, const NewTown &plan);
/** Fills the editor's map with towns; false when none could be founded. */
bool FoundManyTowns(TownLayout layout);
