/**
 * What add-ons can know of the game as a whole.
 */
#pragma once

#include <cstdint>
#include <optional>

struct GRFFile;

/** A variable by its number; nothing when there is none. Some differ by the file that asks, which may be null. */
std::optional<uint32_t> GetGlobalVariable(uint8_t variable, const GRFFile *file);
