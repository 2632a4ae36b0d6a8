/**
 * Heightmaps: pictures whose brightness is the height of the land.
 *
 * They come from players. A picture that cannot be used changes nothing, and the player hears why.
 */
#pragma once

#include "files/file_to_load.h"

/** Gives the whole map the heights of a picture. */
void LoadHeightmap(const FileToLoad &file);
/** Tells the size of such a picture in pixels. It is read whole: whoever chooses a damaged one hears of it now. */
bool GetHeightmapDimensions(const FileToLoad &file, unsigned *width, unsigned *height);
