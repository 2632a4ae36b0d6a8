/**
 * The game's sound effects, each told as what is struck, blown or driven.
 */
#pragma once

#include <cstdint>
#include <map>

#include "synth.h"

/** Makes every effect, by its number. */
std::map<uint16_t, synth::Sound> MakeEffects();
