/**
 * The file around a savegame: a tag that tells the format, the version, and the payload as that format packs it.
 *
 * A file may come from anybody, and a small one can unfold to any size: what isn't a game's size is refused.
 */
#pragma once

#include <cstdio>
#include <string>
#include <string_view>

#include "saveload/payload.h"
#include "saveload/savegame_version.h"

/** More than any game needs, unpacked or as objects. */
inline constexpr size_t MAX_SAVEGAME_MEMORY = 256 << 20;

struct Savegame {
	SavegameVersion version;
	Payload payload;
	std::vector<uint8_t> old_newgrfs; ///< the list of add-ons that the predecessor's patch pack wrote
};

/** The whole file. `format` is the player's choice, such as "zlib:9"; empty for the best one. */
std::string PackSavegame(const Payload &payload, std::string_view format, const SavegameVersion &version = {});

/** Reads a file of `size` bytes from its current position to its end. */
Savegame UnpackSavegame(FILE *file, size_t size);
