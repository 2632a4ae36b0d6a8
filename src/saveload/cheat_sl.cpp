/**
 * Cheats in savegames.
 */
#include "company/cheat.h"

#include <algorithm>

#include "saveload/chunk.h"

using enum FileType;

// Two rows of a byte each; a wider one would break the count of rows in `CHTS`.
#define CHEAT(name) FIELD(name.been_used, I8), FIELD(name.value, I8)

/* clang-format off */
static constexpr auto _cheats_desc = FieldsOf<Cheats>(
	CHEAT(remove_anything),
	CHEAT(switch_company),
	CHEAT(money),
	CHEAT(crossing_tunnels),
	CHEAT(build_in_pause),
	CHEAT(no_jet_crash),
	CHEAT(switch_climate),
	CHEAT(change_date),
	CHEAT(setup_production),
	CHEAT(unused));
/* clang-format on */

static void CHTS(Archive &archive)
{
	SaveLoadTable rows = _cheats_desc;
	// A chunk with 18 bytes fills the first nine cheats and leaves the last one as it was, instead
	// of reading past the end.
	if (archive.IsLoading()) rows = rows.first(std::min(rows.size(), archive.BytesLeft())); // each is a byte
	SlObject(archive, &_cheats, rows);
}

static constexpr ChunkHandler HANDLERS[] = {{"CHTS", CH_RIFF, CHTS}};
const ChunkTable _cheat_chunk_handlers = HANDLERS;
