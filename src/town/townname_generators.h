/** Makes town names of seeds, in the manner of many languages. */
#pragma once

#include <cstdint>
#include <string>

/** A name in the manner of one generator; the same seed always gives the same name. */
using TownNameGenerator = std::string(uint32_t seed);

constexpr int _nb_orig_names = 21;

/** By the setting `game_creation.town_name`. */
extern TownNameGenerator *const _town_name_generators[_nb_orig_names];
