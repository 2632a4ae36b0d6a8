/**
 * Engines in savegames: which engine each number stands for, and how each one fares.
 */
#include "vehicle/engine.h"

#include "saveload/chunk.h"

using enum FileType;

/* clang-format off */

static constexpr auto _engine_id_mapping_desc = FieldsOf<EngineMappingEntry>(
	FIELD(grfid, U32),
	FIELD(internal_id, U16),
	FIELD(type, U8),
	FIELD(substitute_id, U8));

static constexpr auto _engine_desc = FieldsOf<Engine>(
	FIELD(intro_date, U16, 0, 30),
	FIELD(intro_date, I32, 31),
	FIELD(age, U16, 0, 30),
	FIELD(age, I32, 31),
	FIELD(reliability, U16),
	FIELD(reliability_decay, U16),
	FIELD(reliability_start, U16),
	FIELD(reliability_max, U16),
	FIELD(reliability_final, U16),
	FIELD(phase1_months, U16),
	FIELD(phase2_months, U16),
	FIELD(phase3_months, U16),
	SKIPPED(1, 0, 120),
	FIELD(flags, U8),
	FIELD(preview_rank, U8),
	FIELD(preview_wait, U8),
	SKIPPED(1, 0, 44),
	FIELD(available_to, U8, 0, 103),
	FIELD(available_to, U16, 104),
	FIELD(name, TEXT, 84),
	SKIPPED(16, 2));

/* clang-format on */

static void Save_EIDS() { SaveRows(_engine_mngr.mapping, _engine_id_mapping_desc); }
static void Save_ENGN() { SavePool<Engine>(_engine_desc); }

static constexpr ChunkHandler HANDLERS[] = {
	{"EIDS", CH_ARRAY, Save_EIDS}, {"ENGN", CH_ARRAY, Save_ENGN}, {"ENGS", CH_RIFF}, // custom names
};
const ChunkTable _engine_chunk_handlers = HANDLERS;
