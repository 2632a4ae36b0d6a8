/**
 * Making a world takes a while: each step tells how far it is.
 *
 * The progress window answers. Whoever makes something says how much work there is, and then counts it.
 */
#pragma once

#include <cstdint>

enum GenWorldProgress : uint8_t {
	GEN_MAP,         ///< the map is laid out
	GEN_LANDSCAPE,   ///< heights, water, deserts
	GEN_ROUGH_ROCKY, ///< rough land and rocks
	GEN_TOWNS,
	GEN_INDUSTRIES,
	GEN_OBJECTS,
	GEN_TREES,
	GEN_GAME,      ///< companies, engines, disasters
	GEN_TILE_LOOP, ///< the land comes to life
	GEN_START,     ///< the game begins
	GEN_END,
};

/** A new world begins. */
void PrepareGenerateWorldProgress();
/** Begins a step with an amount of work; 0 changes nothing. */
void SetGeneratingWorldProgress(GenWorldProgress step, unsigned total);
/** One more unit of the step is done. */
void IncreaseGeneratingWorldProgress(GenWorldProgress step);
