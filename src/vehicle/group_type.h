/**
 * Groups of vehicles by number.
 */
#pragma once

#include <cstddef>
#include <cstdint>

using GroupID = uint16_t;

constexpr GroupID ALL_GROUP = 0xFFFD;     ///< all vehicles, where a replacement rule names a group
constexpr GroupID DEFAULT_GROUP = 0xFFFE; ///< vehicles that are in no other group; it has no record
constexpr GroupID INVALID_GROUP = 0xFFFF;

constexpr size_t MAX_LENGTH_GROUP_NAME_BYTES = 31; ///< with the ending zero
