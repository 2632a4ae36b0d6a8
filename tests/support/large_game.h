/**
 * Games that are far larger than those of the handheld: companies with thousands of vehicles on 1024 x 1024 tiles and
 * more. Measure on them what must not grow faster than the world.
 */
#pragma once

#include <string_view>

/**
 * Loads a large game; false when none has this name. It is made when somebody first asks for it, which takes minutes,
 * and kept beside the program as a savegame of its name.
 */
bool LoadLargeGame(std::string_view name);
