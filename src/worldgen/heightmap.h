/**
 * Heightmaps: pictures whose brightness is the height of the land.
 *
 * They come from players. A picture that cannot be used changes nothing, and the player hears why.
 */
#pragma once

#include <string>

/** Gives the whole map the heights of a picture; `_file_to_saveload` tells its format. */
void LoadHeightmap(const std::string &filename);
/** Tells the size of such a picture in pixels. It is read whole: whoever chooses a damaged one hears of it now. */
bool GetHeightmapDimensions(const std::string &filename, unsigned *width, unsigned *height);
