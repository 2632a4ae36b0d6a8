/**
 * What add-ons can know of the game as a whole.
 */
#pragma once

#include <cstdint>

/** A variable by its number; false when there is none. Some are those of the file that is read. */
bool GetGlobalVariable(uint8_t param, uint32_t *value);
