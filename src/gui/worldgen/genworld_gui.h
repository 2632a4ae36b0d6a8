/**
 * The windows that make new worlds, and the ways to do so without one.
 *
 * They change the settings of the next game, `_settings_newgame`, and then ask the program for that game.
 */
#pragma once

#include <cstdint>

#include "files/file_to_load.h"

/** What a new world's land is; also the number of the window that asks for it. */
enum GenenerateLandscapeWindowMode : uint8_t {
	GLWM_GENERATE,
	GLWM_HEIGHTMAP,
	GLWM_SCENARIO, ///< flat, for the editor
};

/** Asks what the next world shall be like. */
void ShowGenerateLandscape();
/** The same for a world on a heightmap. */
void ShowHeightmapLoad(const FileToLoad &heightmap);
/** Asks for the size of a new map in the editor. */
void ShowCreateScenario();

/** Closes the windows; before the next frame the world is made. */
void StartGeneratingLandscape(GenenerateLandscapeWindowMode mode, FileToLoad heightmap = {});
/** Asks nothing, and makes a world from a seed, which may be GENERATE_NEW_SEED. */
void StartNewGameWithoutGUI(uint32_t seed);
void StartScenarioEditor();
