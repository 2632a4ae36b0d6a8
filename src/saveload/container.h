/**
 * The file around a savegame: a tag that tells the format, the version, and the payload as that format packs it.
 *
 * A file may come from anybody, and a small one can unfold to any size: what isn't a game's size is refused.
 */
#pragma once

#include <cstdio>
#include <functional>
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

/** Adds to a file what becomes of the next bytes. */
using Packer = std::function<void(std::string &file, std::span<const uint8_t> bytes, bool are_last)>;

/** Makes the file of a savegame, a piece at a time: packing takes seven times as long as all else. */
class SavegamePacker {
public:
	/** `format` is the player's choice, such as "zlib:9"; empty for the best one. */
	SavegamePacker(Payload payload, std::string_view format, const SavegameVersion &version = {});

	/** Packs as much as a frame has time for, by bytes: a clock would make no two runs the same. */
	void PackPiece();
	/** Whether the file is complete. */
	bool IsPacked() const { return this->payload.Size() == 0; }

	std::string file;

private:
	Payload payload;   ///< empty when all is packed
	size_t packed = 0; ///< bytes of it
	Packer pack;
};

/** The whole file at once. */
std::string PackSavegame(Payload payload, std::string_view format, const SavegameVersion &version = {});

/** Reads a file of `size` bytes from its current position to its end. */
Savegame UnpackSavegame(FILE *file, size_t size);
