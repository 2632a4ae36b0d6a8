/**
 * The running game as a file of an old version, to be loaded by tests.
 *
 *     const std::string file = home.Write("old.sav", MakeOldSavegame({.major = 60}));
 *     ASSERT_EQ(SaveOrLoad(file, SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
 *
 * What that version could not hold is lost on the way. Below version 6 the map has to be 256 x 256 tiles large, and
 * numbers of towns, stations and industries must fit into a byte below version 5. A test may write other values than
 * those of the game, and do what it likes to whole chunks before they become a file:
 *
 *     OldChunks chunks = MakeOldChunks({.major = 60}, [](OldField &field) {
 *         if (field.chunk == "CITY" && field.name == "centre_tile") field.value = 0;
 *     });
 *     std::swap(chunks.front(), chunks.back());
 *     home.Write("odd.sav", PackOldChunks(chunks, {.major = 60}));
 */
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "saveload/savegame_version.h"

/** A field that is about to be written; names are those of the tables in `saveload/`. */
struct OldField {
	std::string chunk;     ///< four letters
	int index = -1;        ///< of the object in its chunk
	std::string_view part; ///< of the object, such as "goods"
	int part_number = -1;
	std::string_view name;
	int number = -1;   ///< in an array
	int64_t value = 0; ///< numbers, and references as they stand in the file
	std::string text;
};
using ChangeField = std::function<void(OldField &field)>;

struct OldChunk {
	std::string id;   ///< four letters
	std::string body; ///< with its type in the first byte
};
using OldChunks = std::vector<OldChunk>;

OldChunks MakeOldChunks(const SavegameVersion &version, const ChangeField &change = {});
/** `format` is "none" or "zlib". */
std::string PackOldChunks(const OldChunks &chunks, const SavegameVersion &version, std::string_view format = "zlib");

inline std::string MakeOldSavegame(const SavegameVersion &version)
{
	return PackOldChunks(MakeOldChunks(version), version);
}

/**
 * Plays the complete game, writes it as a version such as "60" or "5.1", loads that, and prints what is no longer the
 * same, once for each new value: to try conversions by hand.
 */
void TryOldVersion(const std::string &version);
