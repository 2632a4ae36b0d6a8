/** What add-ons say about engines as long as they are loaded: looks, whose they are, and their order in lists. */
#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "newgrf/grf_file.h"
#include "newgrf/loader.h"
#include "newgrf/spritegroup.h"
#include "newgrf/vehicles.h"
#include "settings/game_settings.h"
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

/** Engines that are sorted among each other. Their positions lie together, since bad files have too many wishes. */
class SortedEngines {
public:
	void Add(const Engine *e)
	{
		this->places.try_emplace(e->addon.local_id, this->engines.size());
		this->engines.push_back(e->index);
		this->positions.push_back(e->sort_position);
	}

	void MoveBefore(EngineID engine, uint16_t target)
	{
		const auto next = this->places.find(target);
		if (next == this->places.end() || this->engines[next->second] == engine) return;
		const uint16_t position = this->positions[next->second];
		for (uint16_t &other : this->positions) other += other >= position;
		this->positions[std::ranges::lower_bound(this->engines, engine) - this->engines.begin()] = position;
	}

	void TellEngines() const
	{
		for (size_t i = 0; i < this->engines.size(); i++) {
			Engine::Get(this->engines[i])->sort_position = this->positions[i];
		}
	}

private:
	std::vector<EngineID> engines;
	std::vector<uint16_t> positions;
	std::map<uint16_t, size_t> places; ///< by the file's number
};

} // namespace

void AlterVehicleListOrder(EngineID engine, uint16_t target) { _list_order_changes.push_back({engine, target}); }

void CommitVehicleListOrderChanges()
{
	if (_list_order_changes.empty()) return;
	const auto get_list = [](const Engine *e) {
		return std::pair(e->type, _settings_game.vehicle.dynamic_engines ? e->addon.file : nullptr);
	};
	std::map<std::pair<VehicleType, const GRFFile *>, SortedEngines> lists;
	for (const Engine *e : Engine::Iterate()) lists[get_list(e)].Add(e);

	for (const auto &[engine, target] : _list_order_changes) {
		lists[get_list(Engine::Get(engine))].MoveBefore(engine, target);
	}
	for (const auto &[key, engines] : lists) engines.TellEngines();
	_list_order_changes.clear();
}
