/** The number of a text. `catalogue/texts.h` has a constant for each. */
#pragma once

#include <cstdint>

using StringID = uint16_t;

/** No text at all. */
constexpr StringID INVALID_STRING_ID = 0xFFFF;
