/**
 * Towns and the numbers of add-on houses in savegames.
 */
#include "town/town.h"

#include "newgrf/override.h"
#include "saveload/chunk.h"
#include "saveload/description.h"

using enum FileType;

/* clang-format off */

static constexpr auto _town_desc = FieldsOf<Town>(
	FIELD(centre_tile, U16, 0, 5),
	FIELD(centre_tile, U32, 6),
	SKIPPED(2, 0, 2),
	SKIPPED(4, 3, 84),
	SKIPPED(2, 0, 91),

	FIELD(name_grfid, U32, 66),
	FIELD(name_style, U16),
	FIELD(name_seed, U32),
	FIELD(custom_name, TEXT, 84),

	FIELD(flags, U8),
	FIELD(statue_companies, U8, 0, 103),
	FIELD(statue_companies, U16, 104),
	SKIPPED(1, 0, 1),
	FIELD(rated_companies, U8, 0, 103),
	FIELD(rated_companies, U16, 104),
	FIRST_OF(ratings, 8, I16, 0, 103),
	FIELD(ratings, I16, 104),
	FIRST_OF(ban_months, 8, I8, 4, 103),
	FIELD(ban_months, I8, 104),

	FIELD(pass_produced_last_month, U16, 0, 8),
	FIELD(mail_produced_last_month, U16, 0, 8),
	FIELD(pass_produced, U16, 0, 8),
	FIELD(mail_produced, U16, 0, 8),
	FIELD(pass_moved_last_month, U16, 0, 8),
	FIELD(mail_moved_last_month, U16, 0, 8),
	FIELD(pass_moved, U16, 0, 8),
	FIELD(mail_moved, U16, 0, 8),
	FIELD(pass_produced_last_month, U32, 9),
	FIELD(mail_produced_last_month, U32, 9),
	FIELD(pass_produced, U32, 9),
	FIELD(mail_produced, U32, 9),
	FIELD(pass_moved_last_month, U32, 9),
	FIELD(mail_moved_last_month, U32, 9),
	FIELD(pass_moved, U32, 9),
	FIELD(mail_moved, U32, 9),
	FIELD(pass_moved_share, U8),
	FIELD(mail_moved_share, U8),
	FIELD(food_received_last_month, U16),
	FIELD(water_received_last_month, U16),
	FIELD(food_received, U16),
	FIELD(water_received, U16),

	FIELD(rebuild_countdown, U8, 0, 53),
	FIELD(growth_countdown, U8, 0, 53),
	FIELD(growth_interval, U8, 0, 53),
	FIELD(rebuild_countdown, U16, 54),
	FIELD(growth_countdown, U16, 54),
	FIELD(growth_interval, I16, 54),
	FIELD(funding_months, U8),
	FIELD(road_works_months, U8),
	FIELD(exclusive_company, U8, 2),
	FIELD(exclusive_months, U8, 2),
	FIELD(is_city, I8, 56),
	FIELD(road_layout, U8, 113),
	SKIPPED(30, 2));

/* clang-format on */

static void HIDS(Archive &archive) { SlMapping(archive, _house_mngr); }

// statue_companies and rated_companies take one byte up to version 103 and two from 104. In step
// with them, FIRST_OF reads only the first 8 ratings and ban_months from old records, where the
// full array would take bytes of the next field. The produced and moved amounts are listed twice
// because they widen from two bytes to four at version 9; rebuild_countdown, growth_countdown and
// growth_interval widen from one to two at 54.
static void CITY(Archive &archive) { SlPool<Town>(archive, _town_desc); }

// Neither entry has a Before or From, so both apply whatever the version, unlike the station
// chunks.
static constexpr ChunkHandler HANDLERS[] = {
	{"HIDS", CH_ARRAY, HIDS},
	{"CITY", CH_ARRAY, CITY},
};
// HANDLERS is private to its file, and others use the same name; the table is what the outside
// gets.
const ChunkTable _town_chunk_handlers = HANDLERS;
