/**
 * What the player wants to look through.
 */
#pragma once

#include "base/bitmath_func.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"

/** Kinds of objects, by their bits. */
enum TransparencyOption : uint8_t {
	TO_SIGNS,
	TO_TREES,
	TO_HOUSES,
	TO_INDUSTRIES,
	TO_BUILDINGS, ///< depots, stations, locks
	TO_BRIDGES,
	TO_STRUCTURES,
	TO_CATENARY,
	TO_LOADING, ///< loading indicators; never invisible
	TO_END,
};

/** The title screen shows everything. */
inline bool IsTransparencySet(TransparencyOption to) { return HasBit(_transparency_opt, to) && _game_mode != GM_MENU; }
inline bool IsInvisibilitySet(TransparencyOption to) { return IsTransparencySet(to) && HasBit(_invisibility_opt, to); }
