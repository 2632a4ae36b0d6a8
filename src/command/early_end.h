/**
 * A line of road or track that ends early is a success all the same: the player pays for what was built, and hears
 * where and why it ends.
 */
#pragma once

#include "command/command_type.h"

struct EarlyEnd {
	TileIndex tile = INVALID_TILE; ///< when all was built
	CommandCost obstacle;          ///< what was in the way there
};

/** Of the last command. */
extern EarlyEnd _early_end;
