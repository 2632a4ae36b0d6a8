/**
 * Global variables in savegames: the date, counters, the random generator, and the place that the player looks at.
 */
#include "base/date_func.h"
#include "base/random_func.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "map/land.h"
#include "map/tree.h"
#include "saveload/chunk.h"
#include "saveload/view.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/vehicle_tick.h"

using enum FileType;

/* clang-format off */

static constexpr auto _date_desc = FieldsOf<Globals>(
	GLOBAL(_date, U16, 0, 30),
	GLOBAL(_date, I32, 31),
	GLOBAL(_date_fract, U16),
	GLOBAL(_tick_counter, U16),
	SKIPPED(2), // a counter of vehicles
	GLOBAL(_age_cargo_skip_counter, U8),
	SKIPPED(1, 0, 45),
	GLOBAL(_cur_tileloop_tile, U16, 0, 5),
	GLOBAL(_cur_tileloop_tile, U32, 6),
	GLOBAL(_disaster_delay, U16),
	SKIPPED(2, 0, 119),
	GLOBAL(_random.state[0], U32),
	GLOBAL(_random.state[1], U32),
	SKIPPED(1, 0, 9),
	SKIPPED(4, 10, 119),
	GLOBAL(_cur_company_tick_index, U8),
	LOCAL(GLOBAL(_next_competitor_start, U16, 0, 108)), // only a server counts
	LOCAL(GLOBAL(_next_competitor_start, U32, 109)),
	GLOBAL(_trees_tick_ctr, U8),
	GLOBAL(_pause_mode, U8, 4),
	SKIPPED(4, 11, 119));

// The ranges of two rows for one variable must meet without overlapping: a game of version 5 has
// 16 bits for each coordinate, one of version 6 has 32. If both rows held for a version, the
// variable would be read twice and all that follows would be shifted.
static constexpr auto _view_desc = FieldsOf<Globals>(
	GLOBAL(_saved_scrollpos_x, I16, 0, 5),
	GLOBAL(_saved_scrollpos_x, I32, 6),
	GLOBAL(_saved_scrollpos_y, I16, 0, 5),
	GLOBAL(_saved_scrollpos_y, I32, 6),
	GLOBAL(_saved_scrollpos_zoom, U8));

/* clang-format on */

static void DATE(Archive &archive) { SlGlobList(archive, _date_desc); }
static void VIEW(Archive &archive) { SlGlobList(archive, _view_desc); }

// These chunks have no lengths for single rows, and loading refuses a chunk that isn't used up
// exactly. A row that is added or dropped therefore needs its range of versions, or older games no
// longer load.
static constexpr ChunkHandler HANDLERS[] = {
	{"DATE", CH_RIFF, DATE},
	{"VIEW", CH_RIFF, VIEW},
};
const ChunkTable _misc_chunk_handlers = HANDLERS;
