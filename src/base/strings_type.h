/**
 * Texts by number.
 */
#pragma once

#include <cstdint>

/** A text of the language pack; its constants (`TXT_...`) come from the catalogue. */
using StringID = uint16_t;

constexpr StringID INVALID_STRING_ID = 0xFFFF;
