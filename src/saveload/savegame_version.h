/**
 * Which program wrote a savegame, and in which version.
 *
 * What has changed since is told by ranges of versions. Rows of fields have their first and last one, and so have the
 * steps that make today's game of an old one.
 */
#pragma once

#include <limits>

#include "command/savegame_type.h"
#include "settings/setting_desc.h"

struct SavegameVersion {
	uint16_t major = SAVEGAME_VERSION; ///< 0 for all games of the predecessor
	uint8_t minor = 0;                 ///< counted from 2.1 to 17.1
	SavegameType type = SGT_QVXD;
	uint32_t kzop_version = 0; ///< of the patch pack that wrote it

	constexpr uint32_t Number() const { return uint32_t{this->major} << 8 | this->minor; }
	constexpr bool IsOlderThan(uint16_t major, uint8_t minor = 0) const
	{
		return this->Number() < SavegameVersion{major, minor}.Number();
	}
};

/** Versions by their numbers. */
struct VersionRange {
	uint32_t first = 0;
	uint32_t end = std::numeric_limits<uint32_t>::max(); ///< the first one that is too new

	constexpr bool Has(const SavegameVersion &version) const
	{
		return this->first <= version.Number() && version.Number() < this->end;
	}
};

inline constexpr VersionRange ALWAYS;
constexpr VersionRange Before(uint16_t major, uint8_t minor = 0)
{
	return {.end = SavegameVersion{major, minor}.Number()};
}
constexpr VersionRange From(uint16_t major, uint8_t minor = 0)
{
	return {.first = SavegameVersion{major, minor}.Number()};
}
/** What no game has saved since then. */
inline constexpr VersionRange OLD_GAMES = Before(138);
/** Both included. */
constexpr VersionRange Between(uint16_t first, uint16_t last) { return {From(first).first, Before(last + 1).end}; }
