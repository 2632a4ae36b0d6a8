/**
 * Making worlds.
 *
 * Everything is reset for a map of the wanted size, then land, towns, industries and trees follow in a fixed order.
 * The same seed and settings make the same world.
 */
#pragma once

#include <cstdint>

#include "base/strings_type.h"
#include "files/file_to_load.h"

enum GenWorldMode : uint8_t {
	GW_NEWGAME,
	GW_EMPTY,     ///< flat land
	GW_RANDOM,    ///< only land, for the editor
	GW_HEIGHTMAP, ///< land from a picture
};

/** What gives a new game its land, as `game_creation.land_generator`. */
enum LandGenerator : uint8_t {
	LG_ORIGINAL, ///< hills of given shapes
	LG_PERLIN,   ///< noise
};

/** As `game_creation.water_borders`, in place of a bit for each DiagDirection: draw them. */
constexpr uint8_t RANDOM_BORDERS = 16;

/** As a seed: draw one. */
constexpr uint32_t GENERATE_NEW_SEED = 0xFFFF'FFFF;

using GWDoneProc = void();
using GWAbortProc = void();

/** Makes a world. A call while one is being made does nothing. */
void GenerateWorld(
	GenWorldMode mode, unsigned size_x, unsigned size_y, bool reset_settings, const FileToLoad &heightmap = {});
/** What follows the next world that is made, before anybody can play. */
void GenerateWorldSetCallback(GWDoneProc *proc);
/** What cleans up when making a world is given up. */
void GenerateWorldSetAbortCallback(GWAbortProc *proc);

/** Asks to give up; the next step that is reported does it. */
void AbortGeneratingWorld();
bool IsGeneratingWorldAborted();
/**
 * Gives up while a world is being made: the program goes back to its title screen, or to an empty map in the editor.
 * The player reads the reason, if there is one. Whoever calls this doesn't go on.
 */
[[noreturn]] void HandleGeneratingWorldAbortion(StringID reason = INVALID_STRING_ID);
