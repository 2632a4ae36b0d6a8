/**
 * Boxes to type into.
 */
#pragma once

#include <cstdint>

extern uint32_t _caret_timer; ///< goes on every frame, and makes the caret blink
