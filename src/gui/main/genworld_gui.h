/**
 * The windows that make new worlds.
 */
#pragma once

#include <cstdint>

/** Asks what the next world shall be like. */
void ShowGenerateLandscape();
/** The same for a world on the heightmap in `_file_to_saveload`. */
void ShowHeightmapLoad();
/** Asks nothing, and makes a world from a seed. */
void StartNewGameWithoutGUI(uint32_t seed);
void StartScenarioEditor();
