/**
 * Industries in savegames, and the numbers of add-on industries and their tiles.
 */
#include "industry/industry.h"

#include "newgrf/override.h"
#include "newgrf/storage.h"
#include "saveload/chunk.h"
#include "saveload/description.h"

using enum FileType;

/* clang-format off */

static constexpr auto _industry_desc = FieldsOf<Industry>(
	FIELD(location.tile, U16, 0, 5),
	FIELD(location.tile, U32, 6),
	FIELD(location.w, U8),
	FIELD(location.h, U8),
	FIELD(town, REFERENCE),
	SKIPPED(2, 0, 60),
	FIELD(produced_cargo, U8, 78),
	FIELD(incoming_waiting, U16, 70),
	FIELD(produced_waiting, U16),
	FIELD(production_rate, U8),
	SKIPPED(3, 0, 60),
	FIELD(accepted_cargo, U8, 78),
	FIELD(production_level, U8),
	FIELD(month_production, U16),
	FIELD(month_transported, U16),
	FIELD(last_month_transported_share, U8),
	FIELD(last_month_production, U16),
	FIELD(last_month_transported, U16),

	FIELD(counter, U16),
	FIELD(type, U8),
	FIELD(owner, U8),
	FIELD(random_colour, U8),
	FIELD(last_production_year, U8, 0, 30),
	FIELD(last_production_year, I32, 31),
	FIELD(cargo_delivered, U8),

	FIELD(founder, U8, 70),
	FIELD(construction_date, I32, 70),
	FIELD(construction_kind, U8, 70),
	FIELD(last_cargo_accepted_date, I32, 70),
	FIELD(selected_layout, U8, 73),
	FIELD(storage.storage, U32, 76),
	FIELD(random_triggers, U8, 82),
	FIELD(random_bits, U16, 82),
	SKIPPED(32, 2));

/* clang-format on */

static void SaveLoadIndustry(Archive &archive, Industry &i)
{
	SlObject(archive, &i, _industry_desc);
	if (!archive.IsLoading()) return;
	// The file gives the type as a byte, and the next line uses it as an index, so the check can't
	// come later.
	if (i.type >= NUM_INDUSTRYTYPES) SlErrorCorrupt("Invalid industry type");
	// These lists are no rows of the record, so each loaded industry enters itself in the list of
	// its type.
	_industries_of_type[i.type].push_back(i.index);
}

static void INDY(Archive &archive)
{
	if (archive.IsLoading()) {
		// `SaveLoadIndustry` only appends, so without this the numbers of the former game's
		// industries would stay in the lists.
		_industries_of_type = {};
	} else {
		// Has to happen before the pool is written, because `storage.storage` is one of the rows.
		ClearStorageChanges(false); // else who loads it had what scripts and windows have stored by their questions
	}
	SlPool<Industry>(archive, SaveLoadIndustry);
}
static void IIDS(Archive &archive) { SlMapping(archive, _industry_mngr); }
static void TIDS(Archive &archive) { SlMapping(archive, _industile_mngr); }

// Chunks are loaded in the order of this table, whatever their order in the file, so the
// industries come before both mappings.
static constexpr ChunkHandler HANDLERS[] = {
	{"INDY", CH_ARRAY, INDY},
	{"IIDS", CH_ARRAY, IIDS},
	{"TIDS", CH_ARRAY, TIDS},
};
const ChunkTable _industry_chunk_handlers = HANDLERS;
