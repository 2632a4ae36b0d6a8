/**
 * What all windows that offer engines share.
 */
#pragma once

#include "base/strings_type.h"
#include "gfx/gfx_type.h"
#include "vehicle/engine_type.h"

/** Draws an engine's picture with its middle at a point, cut at both sides. */
void DrawVehicleEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal);

/** A text that tells an engine's price, speed, power and capacity; its parameters are set with it. */
StringID GetEngineInfoString(EngineID engine);
