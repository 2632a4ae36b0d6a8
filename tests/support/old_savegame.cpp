/*
 * Turns the running game into a savegame of an older version, and tries how well such a file
 * loads. MakeOldChunks writes the chunks one by one as named bodies, so a caller can alter them
 * before PackOldChunks joins them into a file. TryOldVersion runs the whole way: it plays, notes
 * the state, saves, loads and compares.
 */
#include "support/old_savegame.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <set>
#include <stdexcept>

#include "saveload/container.h"
#include "saveload/saveload_func.h"
#include "settings/game_settings.h"
#include "support/complete_game.h"
#include "support/game_difference.h"
#include "support/game_state.h"
#include "support/old/archive.h"
#include "support/temp_directory.h"

static constexpr unsigned OLDEST_MAP_SIZE = 256;

OldChunks MakeOldChunks(const SavegameVersion &version, const ChangeField &change)
{
	if (version.IsOlderThan(6) && (MapSizeX() != OLDEST_MAP_SIZE || MapSizeY() != OLDEST_MAP_SIZE)) {
		throw std::runtime_error("Versions below 6 know only maps of 256 x 256 tiles.");
	}
	OldArchive archive(version, change);
	OldChunks chunks;
	const auto has = [&](const std::string &id) {
		return std::ranges::find(chunks, id, &OldChunk::id) != chunks.end();
	};
	for (const ChunkTable *table : _chunk_handlers) {
		for (const ChunkHandler &today : *table) {
			const ChunkHandler *old = FindOldChunk(today.id, version);
			const ChunkHandler &chunk = old != nullptr ? *old : today;
			const std::string id = chunk.id.ToText();
			// The first handler with an id wins: later tables that lead to the same old chunk add
			// nothing, so ids stay unique.
			if (chunk.IsIn(version) && !has(id)) chunks.push_back({id, archive.Write(chunk)});
		}
	}
	/* All names are known only now. */
	const auto names = std::ranges::find(chunks, "NAME", &OldChunk::id);
	// Only the body is replaced, so the chunk keeps its place in the file.
	if (names != chunks.end()) names->body = archive.Write(*FindOldChunk("NAME", version));
	return chunks;
}

std::string PackOldChunks(const OldChunks &chunks, const SavegameVersion &version, std::string_view format)
{
	Payload payload;
	const auto put = [&payload](const std::string &bytes) {
		payload.Append({reinterpret_cast<const uint8_t *>(bytes.data()), bytes.size()});
	};
	for (const OldChunk &chunk : chunks) put(chunk.id + chunk.body);
	// Four zero bytes where the next id would stand end the list.
	put(std::string(4, '\0'));
	return PackSavegame(std::move(payload), format, version);
}

void TryOldVersion(const std::string &version)
{
	char *end = nullptr;
	// Reading stops at the first character that is no digit: "5.1" gives major 5 and leaves end at
	// the dot, so minor becomes 1.
	SavegameVersion old = {.major = static_cast<uint16_t>(std::strtoul(version.c_str(), &end, 10))};
	if (*end == '.') old.minor = static_cast<uint8_t>(std::atoi(end + 1));
	_settings_newgame.construction.freeform_edges = false; // no map had them before version 111
	old.IsOlderThan(6) ? PlayCompleteGame(OLDEST_MAP_SIZE) : PlayCompleteGame();
	// Has to be taken here, as loading replaces the running game.
	const std::string before = GameState();
	const TempDirectory home;
	if (SaveOrLoad(home.Write("old.sav", MakeOldSavegame(old)), SL_LOAD, NO_DIRECTORY) != SL_OK) {
		throw std::runtime_error(GetSaveLoadErrorString());
	}
	std::set<std::string> shown; // one of each
	for (const Difference &change : FindDifferences(before, GameState())) {
		if (!shown.insert(change.kind + change.after).second) continue;
		std::printf("%-32s %s: %s became %s\n", change.kind.c_str(), change.field.c_str(), change.before.c_str(),
			change.after.c_str());
	}
}
