/** Kinds of savegames. */
#pragma once

#include <cstdint>

/** Where a savegame came from. */
enum SavegameType : uint32_t {
	SGT_KZO,
	SGT_KZOP1, ///< the first format of the patch pack
	SGT_KZOP2,
	SGT_QVXD, ///< this program
	SGT_KZQ,
	SGT_END,
};
