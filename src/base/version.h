/** Which program this is. Saved games, servers and add-ons compare these. */
#pragma once

#include <cstdint>

extern const char _quarvex_revision[]; ///< the version as people read it
extern const char _quarvex_build_date[];
extern const uint8_t _quarvex_revision_modified; ///< 0: built from exactly that version, 1: perhaps not, 2: changed

/** The version as add-ons and scripts read it: major and minor number in the top two groups of four bits. */
inline constexpr uint32_t _quarvex_newgrf_version = 0x1058'531E;
