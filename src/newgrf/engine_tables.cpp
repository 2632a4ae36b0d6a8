/** What add-ons say about engines as long as they are loaded: looks, whose they are, and their order in lists. */
#include <map>
#include <utility>

#include "newgrf/grf_file.h"
#include "newgrf/loader.h"
#include "newgrf/spritegroup.h"
#include "newgrf/vehicles.h"
#include "settings/settings_type.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"

const GRFFile *GetEngineGRF(EngineID engine) { return Engine::Get(engine)->addon.file; }

uint32_t GetEngineGRFID(EngineID engine)
{
	const GRFFile *file = GetEngineGRF(engine);
	return file != nullptr ? file->grfid : 0;
}

void SetCustomEngineSprites(EngineID engine, uint8_t cargo, const SpriteGroup *group)
{
	const SpriteGroup *&place = Engine::Get(engine)->addon.groups[cargo];
	if (place != nullptr) {
		grfmsg(6, "SetCustomEngineSprites: engine %d cargo %d already has group -- replacing", engine, cargo);
	}
	place = group;
}

/* Wagon overrides. */

void SetWagonOverrideSprites(
	EngineID engine, CargoID cargo, const SpriteGroup *group, std::span<const EngineID> train_id)
{
	std::vector<WagonOverride> &overrides = Engine::Get(engine)->overrides;
	for (auto o = overrides.rbegin(); o != overrides.rend() && std::ranges::equal(o->train_id, train_id); ++o) {
		if (o->cargo == cargo) return; // the first one holds
	}
	overrides.push_back({{train_id.begin(), train_id.end()}, cargo, group});
}

const SpriteGroup *GetWagonOverrideSpriteSet(EngineID engine, CargoID cargo, EngineID front_engine)
{
	for (const WagonOverride &o : Engine::Get(engine)->overrides) {
		if (o.cargo != cargo && o.cargo != CT_DEFAULT) continue;
		if (std::ranges::find(o.train_id, front_engine) != o.train_id.end()) return o.group;
	}
	return nullptr;
}

bool UsesWagonOverride(const Vehicle *v)
{
	return v->type == VEH_TRAIN && static_cast<const Train *>(v)->override_group != nullptr;
}

/* The order in lists: files stand together, and each sorts its own engines. */

unsigned ListPositionOfEngine(EngineID engine)
{
	return Engine::Get(engine)->sort_position + (GetEngineGRFID(engine) << 8);
}

namespace {

struct ListOrderChange {
	EngineID engine;
	uint16_t target; ///< the number in its file of the engine that it wants to stand before
};
std::vector<ListOrderChange> _list_order_changes;

void MoveBefore(Engine *e, uint16_t target, const std::vector<Engine *> &list)
{
	const auto next = std::ranges::find(list, target, [](const Engine *other) { return other->addon.local_id; });
	if (next == list.end() || *next == e) return;
	const uint16_t position = (*next)->sort_position;
	for (Engine *other : list) {
		if (other->sort_position >= position) other->sort_position++;
	}
	e->sort_position = position;
}

} // namespace

void AlterVehicleListOrder(EngineID engine, uint16_t target) { _list_order_changes.push_back({engine, target}); }

void CommitVehicleListOrderChanges()
{
	if (_list_order_changes.empty()) return;
	const auto get_list = [](const Engine *e) {
		return std::pair(e->type, _settings_game.vehicle.dynamic_engines ? e->addon.file : nullptr);
	};
	std::map<std::pair<VehicleType, const GRFFile *>, std::vector<Engine *>> lists;
	for (Engine *e : Engine::Iterate()) lists[get_list(e)].push_back(e);

	for (const auto &[engine, target] : _list_order_changes) {
		Engine *e = Engine::Get(engine);
		MoveBefore(e, target, lists[get_list(e)]);
	}
	_list_order_changes.clear();
}
