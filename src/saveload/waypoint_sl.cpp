/**
 * Waypoints of old savegames, in which they were no stations.
 */
#include "saveload/chunk.h"
#include "saveload/old_names.h"
#include "saveload/old_waypoints.h"

using enum FileType;

// index keeps the number from the file, as the place in the deque differs once a number is left
// out.
std::deque<OldWaypoint> _old_waypoints;

/* clang-format off */
static constexpr auto _old_waypoint_desc = FieldsOf<OldWaypoint>(
	FIELD(tile, U16, 0, 5),
	FIELD(tile, U32, 6),
	FIELD(town_index, U16, 12, 121),
	FIELD(town, REFERENCE, 122),
	FIELD(town_number, U8, 12, 88),
	FIELD(town_number, U16, 89),
	FIELD(name_id, STRING_ID, 0, 83),
	FIELD(name, TEXT, 84),
	FIELD(deleted, U8),
	FIELD(build_date, U16, 3, 30),
	FIELD(build_date, I32, 31),
	FIELD(localidx, U8, 3),
	FIELD(grfid, U32, 17),
	FIELD(owner, U8, 101));
/* clang-format on */

static void CHKP(Archive &archive)
{
	// An empty optional ends the loop, so record 0 is read like the others.
	while (const std::optional<unsigned> index = archive.IterateArray()) {
		archive.TakeMemory(sizeof(OldWaypoint));
		OldWaypoint &wp = _old_waypoints.emplace_back(OldWaypoint{.index = *index});
		SlObject(archive, &wp, _old_waypoint_desc);
		// Up to version 83 a record has only the number name_id, so the text is fetched here; from
		// 84 on name is read directly.
		if (archive.Version().IsOlderThan(84)) wp.name = CopyFromOldName(wp.name_id, archive.Version());
	}
}

static constexpr ChunkHandler HANDLERS[] = {{"CHKP", CH_ARRAY, CHKP, Before(123)}};
const ChunkTable _waypoint_chunk_handlers = HANDLERS;
