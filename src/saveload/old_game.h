/**
 * Loads the predecessor's games: what the records of the image mean, before the conversions of all old games.
 */
#pragma once

#include "saveload/old_image.h"

struct Savegame;

/** Into an empty world of 256 x 256 tiles. */
void LoadOldGame(const Savegame &game);

/** Gives the bytes of all tiles the meaning that they have in the first version of today's savegames. */
void ConvertOldTiles(OldProgram program);
