/**
 * Groups of vehicles in savegames.
 */
#include "vehicle/group.h"

#include "saveload/chunk.h"

using enum FileType;

/* clang-format off */
static constexpr auto _group_desc = FieldsOf<Group>(
	FIELD(name, STRING_ID, 0, 83),
	FIELD(name, TEXT, 84),
	FIELD(num_vehicle, U16),
	FIELD(owner, U8),
	FIELD(vehicle_type, U8),
	FIELD(replace_protection, I8));
/* clang-format on */

static void GRPS(Archive &archive) { SlPool<Group>(archive, _group_desc); }

// In an array, each element has its length before it and its place is its number, so empty
// elements keep the numbers of later groups right.
static constexpr ChunkHandler HANDLERS[] = {{"GRPS", CH_ARRAY, GRPS}};
const ChunkTable _group_chunk_handlers = HANDLERS;
