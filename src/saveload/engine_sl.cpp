/**
 * Engines in savegames: which engine each number stands for, and how each one fares.
 */
#include "vehicle/engine.h"

#include <map>

#include "saveload/after_load.h"
#include "saveload/chunk.h"
#include "saveload/old_names.h"

using enum FileType;

/* clang-format off */

static constexpr auto _engine_id_mapping_desc = FieldsOf<EngineMappingEntry>(
	FIELD(grfid, U32),
	FIELD(internal_id, U16),
	FIELD(type, U8),
	FIELD(substitute_id, U8));

// Skipped rows still take up their bytes in the versions they name. Version 50 has the spare byte
// before flags but no longer the one before available_to, which is itself one byte wide until
// version 103.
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

/** The engines are made by the add-ons later on; until then their records wait here, by number. */
static std::map<EngineID, Engine> _temp_engine;

void ForgetTempDataEngines() { _temp_engine.clear(); }
// An unknown number gets a fresh record, so ENGS can name an engine that has none yet. Pointers
// stay good while others are added, but not beyond ForgetTempDataEngines or CopyTempEngineData.
Engine *GetTempDataEngine(EngineID index) { return &_temp_engine[index]; }

void TakeSavedFigures(Engine *e, const Engine &saved)
{
	// Copied one by one, so that all else in the engine stays as its add-on made it. A field that
	// joins _engine_desc has to be added here as well, or its saved value is lost.
	e->name = saved.name;
	e->intro_date = saved.intro_date;
	e->age = saved.age;
	e->reliability = saved.reliability;
	e->reliability_decay = saved.reliability_decay;
	e->reliability_start = saved.reliability_start;
	e->reliability_max = saved.reliability_max;
	e->reliability_final = saved.reliability_final;
	e->phase1_months = saved.phase1_months;
	e->phase2_months = saved.phase2_months;
	e->phase3_months = saved.phase3_months;
	e->flags = saved.flags;
	e->preview_rank = saved.preview_rank;
	e->preview_wait = saved.preview_wait;
	e->available_to = saved.available_to;
}

void CopyTempEngineData()
{
	for (Engine *e : Engine::Iterate()) {
		// Looked up with find, as GetTempDataEngine would create an empty record and its zeros
		// would overwrite the engine. An engine without a record keeps its own figures, and
		// records without an engine are dropped.
		const auto found = _temp_engine.find(e->index);
		if (found != _temp_engine.end()) TakeSavedFigures(e, found->second);
	}
	_temp_engine.clear();
}

static void EIDS(Archive &archive) { SlList(archive, _engine_mngr.mapping, _engine_id_mapping_desc); }

static Engine *MakeTempEngine(Archive &archive, unsigned index)
{
	// Checked before the cast, which could turn a number that is too large into a valid one.
	if (index >= EnginePool::MAX_SIZE) SlErrorCorrupt("Invalid engine number");
	archive.TakeMemory(sizeof(Engine));
	return GetTempDataEngine(static_cast<EngineID>(index));
}

// MakeTempEngine makes the records go to _temp_engine instead of the pool.
static void ENGN(Archive &archive) { SlPool<Engine>(archive, _engine_desc, MakeTempEngine); }

/** Names that players gave to the first engines, while those had none in their records. */
static std::array<StringID, 256> _old_engine_names;
// No count is given, so the row covers the whole array: 256 numbers of 2 bytes, 512 bytes in all.
static constexpr auto _old_engine_names_desc = FieldsOf<Globals>(GLOBAL(_old_engine_names, STRING_ID));

static void ENGS(Archive &archive)
{
	SlGlobList(archive, _old_engine_names_desc);
	if (!archive.IsLoading()) return;
	EngineID engine = 0;
	for (StringID id : _old_engine_names) {
		const std::string name = CopyFromOldName(id, archive.Version());
		// Without a name nothing is touched, so no needless record arises.
		if (!name.empty()) GetTempDataEngine(engine)->name = name;
		// The place in the array is the engine's number, so nameless ones count, too.
		engine++;
	}
}

static constexpr ChunkHandler HANDLERS[] = {
	{"EIDS", CH_ARRAY, EIDS},
	{"ENGN", CH_ARRAY, ENGN},
	{"ENGS", CH_RIFF, ENGS, OLD_GAMES},
};
const ChunkTable _engine_chunk_handlers = HANDLERS;
