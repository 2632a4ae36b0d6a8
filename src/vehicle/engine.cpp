/** Which engines there are, and who can use them. */
#include "vehicle/engine.h"

#include "base/bitmath_func.h"
#include "catalogue/texts/engine.h"
#include "company/company_base.h"
#include "newgrf/callbacks.h"
#include "rail/rail.h"
#include "vehicle/group.h"
#include "vehicle/vehicle.h"

EnginePool _engine_pool("Engine");
EngineOverrideManager _engine_mngr;

// The add-on takes the upper 32 bits, the number in its file the 16 from bit 8 on, and the type
// the low 8. Add-on 1, number 2 and type 3 give 0x0000000100000203. The substitute is left out, so
// it plays no part in a search.
static uint64_t MakeKey(const EngineMappingEntry &entry)
{
	return uint64_t{entry.grfid} << 32 | uint32_t{entry.internal_id} << 8 | entry.type;
}

// Only the mapping and its index change; the pool follows with SetupEngines.
void EngineOverrideManager::ResetToDefaultMapping()
{
	this->mapping.clear();
	for (VehicleType type = VEH_TRAIN; type < VEH_COMPANY_END; ++type) {
		for (uint8_t i = 0; i < _engine_counts[type]; i++) this->mapping.push_back({INVALID_GRFID, i, type, i});
	}
	this->UpdateIndex();
}

void EngineOverrideManager::UpdateIndex()
{
	this->index.clear();
	EngineID engine = 0;
	// The number is the place in the mapping. Entries with equal keys all stay in the index,
	// because the number is part of each pair.
	for (const EngineMappingEntry &entry : this->mapping) this->index.emplace(MakeKey(entry), engine++);
}

void EngineOverrideManager::Add(const EngineMappingEntry &entry)
{
	// The size before the entry is appended is its number, so the index comes first.
	this->index.emplace(MakeKey(entry), static_cast<EngineID>(this->mapping.size()));
	this->mapping.push_back(entry);
}

void EngineOverrideManager::Reserve(EngineID engine, uint32_t grfid)
{
	EngineMappingEntry &entry = this->mapping[engine];
	// The old pair has to go while the entry still has its old add-on; afterwards its key could
	// not be made again, and GetID would still find the engine under it.
	this->index.erase({MakeKey(entry), engine});
	entry.grfid = grfid;
	this->index.emplace(MakeKey(entry), engine);
}

EngineID EngineOverrideManager::GetID(VehicleType type, uint16_t local_id, uint32_t grfid) const
{
	const uint64_t key = MakeKey({.grfid = grfid, .internal_id = local_id, .type = type});
	// Pairs are sorted by key and then by number, so this finds the lowest number: of engines 300
	// and 412 with the same key, 300.
	const auto first = this->index.lower_bound({key, 0});
	return first != this->index.end() && first->first == key ? first->second : INVALID_ENGINE;
}

Engine::Engine(VehicleType type, uint16_t local_id) : type(type), addon{.local_id = local_id}, sort_position(local_id)
{
	if (local_id >= _engine_counts[type]) {
		this->info.model_life = NEVER_EXPIRES;
		this->info.climates = CLIMATE_NONE;
		return;
	}

	// The common tables count through all types, but each type's own table starts at 0. With an
	// offset of 100, local number 5 reads entry 105 here and entry 5 below.
	const unsigned number = _engine_offsets[type] + local_id;
	this->info = _orig_engine_info[number];
	this->info.name_text = TXT_ENGINE_MODEL_NAME + number;
	switch (type) {
		case VEH_TRAIN:
			this->rail = _orig_rail_vehicle_info[local_id];
			this->sprite_index = this->rail.sprite_index;
			// IsWagon reads the rail record, so this must wait until that is filled.
			if (this->IsWagon()) this->info.model_life = NEVER_EXPIRES;
			break;
		case VEH_ROAD:
			this->road = _orig_road_vehicle_info[local_id];
			this->sprite_index = this->road.sprite_index;
			break;
		case VEH_SHIP:
			this->ship = _orig_ship_vehicle_info[local_id];
			this->sprite_index = this->ship.sprite_index;
			break;
		default:
			this->air = _orig_aircraft_vehicle_info[local_id];
			this->sprite_index = this->air.sprite_index;
			break;
	}
}

void SetupEngines()
{
	// Only in an empty pool do the new engines get the numbers of their places in the mapping.
	_engine_pool.CleanPool();
	_engine_mngr.UpdateIndex();
	for (const EngineMappingEntry &entry : _engine_mngr.mapping) Engine::Create(entry.type, entry.internal_id);
}

void SetCachedEngineCounts()
{
	// All counts get their full size before the first vehicle is counted, as they are indexed by
	// engine without a check.
	for (Company *c : Company::Iterate()) c->engine_counts.assign(Engine::GetPoolSize(), 0);
	for (Group *g : Group::Iterate()) g->num_engines.assign(Engine::GetPoolSize(), 0);

	for (const Vehicle *v : Vehicle::Iterate()) {
		if (!v->IsEngineCountable()) continue;
		if (Company *c = Company::GetIfValid(v->owner)) c->engine_counts[v->engine]++;
		if (Group *g = Group::GetIfValid(v->group)) g->num_engines[v->engine]++;
	}
}

bool IsEngineBuildable(EngineID engine, VehicleType type, CompanyID company)
{
	const Engine *e = Engine::GetIfValid(engine);
	const Company *c = Company::GetIfValid(company);
	if (e == nullptr || c == nullptr || e->type != type) return false;
	if (!HasBit(e->available_to, company) || e->info.name_text == TXT_ENGINE_INVALID) return false;
	// The rail record means something only for trains, so the type decides first. One compatible
	// rail type that the company has is enough.
	return type != VEH_TRAIN || (GetRailTypeInfo(e->rail.railtype)->compatible_types & c->rail_types) != 0;
}

bool IsEngineRefittable(EngineID engine)
{
	const Engine *e = Engine::GetIfValid(engine);
	if (e == nullptr || !e->CanCarryCargo() || e->info.refit_mask == 0) return false;
	/* Vehicles that have kinds of the same cargo can be refitted from one to the other. */
	if (e->addon.Answers(CBID_VEHICLE_CARGO_SUFFIX)) return true;
	// Its present cargo does not count as a refit. With cargo 2, a mask of 0b100 leaves nothing,
	// while 0b101 leaves cargo 0.
	return (e->info.refit_mask & ~(1U << e->info.cargo_type)) != 0;
}

StringID GetEngineCategoryName(EngineID engine)
{
	// Unlike the questions above, this one needs an engine that exists.
	const Engine *e = Engine::Get(engine);
	switch (e->type) {
		case VEH_TRAIN: return GetRailTypeInfo(e->rail.railtype)->texts[RTT_NEW_ENGINE];
		case VEH_ROAD: return TXT_ENGINE_CATEGORY_ROADVEH;
		case VEH_SHIP: return TXT_ENGINE_CATEGORY_SHIP;
		default: return TXT_ENGINE_CATEGORY_AIRCRAFT;
	}
}
