/**
 * The sixteen colours of companies, windows and toys.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

/* Numbers the sixteen colours from 0, so that COLOUR_END is their count; INVALID_COLOUR lies
   outside that range but still fits the byte. */
enum Colours : uint8_t {
	COLOUR_DARK_BLUE,
	COLOUR_PALE_GREEN,
	COLOUR_PINK,
	COLOUR_YELLOW,
	COLOUR_RED,
	COLOUR_LIGHT_BLUE,
	COLOUR_GREEN,
	COLOUR_DARK_GREEN,
	COLOUR_BLUE,
	COLOUR_CREAM,
	COLOUR_MAUVE,
	COLOUR_PURPLE,
	COLOUR_ORANGE,
	COLOUR_BROWN,
	COLOUR_GREY,
	COLOUR_WHITE,
	COLOUR_END,
	INVALID_COLOUR = 255,
};
DECLARE_ENUM_INCREMENT(Colours)
