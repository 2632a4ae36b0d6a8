/**
 * What the frames of windows and those of their widgets are made of.
 */
#pragma once

#include <cstdint>

#include "base/geometry_type.h"
#include "gfx/colours_type.h"
#include "gfx/palette.h"
#include "window/draw.h"

inline constexpr int ARROW_WIDTH = 12; ///< of the arrow part of buttons that open a list

/* Shades of a colour, from dark to light. */
inline constexpr int SHADE_DISABLED = 2; ///< also of buttons that stay pressed
inline constexpr int SHADE_DARK = 3;
inline constexpr int SHADE_GRID_DARK = 4;
inline constexpr int SHADE_FACE = 5;
inline constexpr int SHADE_LOWERED_FACE = 6;
inline constexpr int SHADE_LIGHT = 7;
inline constexpr int SHADE_OWNER = 4; ///< of title bars in the colour of a company

inline uint8_t Shade(Colours colour, int shade) { return _colour_gradient[colour & 0xF][shade]; }

constexpr FrameFlags Lowered(bool lowered) { return lowered ? FRAME_LOWERED : FRAME_NONE; }

constexpr Rect Shrink(const Rect &r, int by) { return {r.left + by, r.top + by, r.right - by, r.bottom - by}; }

/**
 * Buttons that stay pressed are dark meanwhile, because the small display hides the difference between raised and
 * lowered ones. Tells the colour of the face.
 */
uint8_t DrawTextButton(const Rect &r, Colours colour, bool lowered, bool stays_pressed);
