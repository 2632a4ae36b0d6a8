/**
 * Cheats in savegames.
 */
#include "company/cheat.h"

#include "saveload/chunk.h"

using enum FileType;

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

static void Save_CHTS() { SlObject(&_cheats, _cheats_desc); }

static constexpr ChunkHandler HANDLERS[] = {{"CHTS", CH_RIFF, Save_CHTS}};
const ChunkTable _cheat_chunk_handlers = HANDLERS;
