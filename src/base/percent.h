/**
 * Shares that are kept in a byte, such as what stations get of an industry's cargo.
 */
#pragma once

#include <cstdint>

/** A share as players and scripts see it; 255 are all. */
constexpr int ToPercent(uint8_t share) { return share * 101 / 256; }
