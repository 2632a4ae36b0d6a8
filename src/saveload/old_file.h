/**
 * Files of the predecessor: a title with its checksum, and the image of `saveload/old_image.h`, packed in runs.
 *
 * A file may come from anybody, and a few bytes can unfold to any length. Invariant: no more is kept than the image and
 * the list of add-ons; all else is skipped run by run.
 */
#pragma once

#include <cstdio>

#include "saveload/container.h"

/**
 * Reads a file of `size` bytes from its current position. The payload is the whole image. In KZO it is longer than its
 * parts tell when a patch pack gave it room for more vehicles; what that pack had hidden in the map is gone.
 */
Savegame UnpackOldSavegame(FILE *file, size_t size);

/** Ends loading: the game can't be used. */
[[noreturn]] void RefuseOldGame(const char *fault);
