/** How the numbers in add-on files become the game's. */
#include "newgrf/file_numbers.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "catalogue/texts.h"
#include "newgrf/loader.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "settings/settings_type.h"
#include "vehicle/engine.h"

std::vector<TempEngineGRFData> _gted;
std::map<uint32_t, uint32_t> _grf_id_overrides;

static TempEngineGRFData MakeEngineData(const Engine &e)
{
	return {.railtype_label = e.type == VEH_TRAIN ? GetRailTypeInfo(e.rail.railtype)->label : 0};
}

void ResetEngineData()
{
	_gted.clear();
	for (const Engine *e : Engine::Iterate()) {
		_gted.resize(e->index + 1);
		_gted.back() = MakeEngineData(*e);
	}
	_grf_id_overrides.clear();
}

/** Whose engines a file means by its numbers: its own, another one's, or those that all files share. */
static uint32_t GetEngineScope(const GRFFile *file)
{
	if (!_settings_game.vehicle.dynamic_engines) return EngineOverrideManager::INVALID_GRFID;
	const auto other = _grf_id_overrides.find(file->grfid);
	return other != _grf_id_overrides.end() && other->second != 0 ? other->second : file->grfid;
}

/** Whoever is first to change an engine defines it from then on. */
static Engine *TakeEngine(EngineID engine, const GRFFile *file)
{
	Engine *e = Engine::Get(engine);
	if (e->addon.file == nullptr) e->addon.file = file;
	return e;
}

Engine *GetNewEngine(const GRFFile *file, VehicleType type, uint16_t internal_id, bool static_access)
{
	const uint32_t scope = GetEngineScope(file);
	const uint32_t grfid = ByteSwap(file->grfid);
	if (_settings_game.vehicle.dynamic_engines) {
		if (scope != file->grfid) {
			const bool is_loaded = GetFileByGRFID(scope) != nullptr;
			grfmsg(5, "%s from GRFID %x to %x%s", is_loaded ? "Mapping" : "Tried mapping", grfid, ByteSwap(scope),
				is_loaded ? "" : " but target is not loaded");
		}
		const EngineID own = _engine_mngr.GetID(type, internal_id, scope);
		if (own != INVALID_ENGINE) return TakeEngine(own, file);
	}

	const EngineID built_in = _engine_mngr.GetID(type, internal_id, EngineOverrideManager::INVALID_GRFID);
	if (built_in != INVALID_ENGINE) {
		grfmsg(5, "Replaced engine at index %d for GRFID %x, type %d, index %d", built_in, grfid, type, internal_id);
		if (!static_access) _engine_mngr.Reserve(built_in, scope);
		return TakeEngine(built_in, file);
	}

	if (static_access) return nullptr;
	if (!Engine::CanAllocateItem()) {
		grfmsg(0, "There are too many engines, disabling");
		DisableGrf(*_cur_grfconfig, TXT_NEWGRF_NOTHING_LEFT);
		return nullptr;
	}
	Engine *e = Engine::Create(type, internal_id);
	e->addon.file = file;
	const uint8_t substitute = static_cast<uint8_t>(std::min<uint16_t>(internal_id, _engine_counts[type]));
	_engine_mngr.Add({scope, internal_id, type, substitute});
	_gted.resize(std::max<size_t>(_gted.size(), e->index + 1));
	_gted[e->index] = MakeEngineData(*e);
	grfmsg(5, "Created new engine at index %d for GRFID %x, type %d, index %d", e->index, grfid, type, internal_id);
	return e;
}

EngineID GetNewEngineID(const GRFFile *file, VehicleType type, uint16_t internal_id)
{
	return _engine_mngr.GetID(type, internal_id, GetEngineScope(file));
}
