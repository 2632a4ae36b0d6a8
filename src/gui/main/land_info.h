/** What there is to know of a tile. */
#pragma once

/** Takes the tool that asks a tile, or puts it away. */
void PlaceLandBlockInfo();
