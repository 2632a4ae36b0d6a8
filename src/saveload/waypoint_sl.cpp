/**
 * Waypoints of old savegames, in which they were no stations.
 */
#include <vector>

#include "base/date_type.h"
#include "base/strings_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "saveload/chunk.h"
#include "station/station_type.h"
#include "town/town_type.h"

using enum FileType;

struct StationSpec;

struct OldWaypoint {
	unsigned index;
	TileIndex tile;
	TownID town_index;
	Town *town;
	uint16_t town_number;
	StringID name_id;
	std::string name;
	uint8_t deleted;
	Date build_date;
	uint8_t localidx;
	uint32_t grfid;
	const StationSpec *spec;
	Owner owner;
	StationID new_index;
};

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

static constexpr ChunkHandler HANDLERS[] = {{"CHKP", CH_ARRAY}};
const ChunkTable _waypoint_chunk_handlers = HANDLERS;
