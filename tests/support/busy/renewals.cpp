/** How companies replace one model by another: what stands in depots at once, all others when they come there. */
#include <set>
#include <utility>
#include <vector>

#include "support/busy/business.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/group_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** All that can take the place of a model. */
std::vector<EngineID> FindBetterModels(EngineID old)
{
	std::vector<EngineID> models;
	for (const Engine *e : Engine::Iterate()) {
		if (CheckAutoreplaceValidity(old, e->index, _current_company)) models.push_back(e->index);
	}
	return models;
}

/** A model that the company uses gives way to another one. */
bool ReplaceModel(Randomizer &dice)
{
	std::vector<const Vehicle *> fleet;
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->owner == _current_company && v->IsPrimaryVehicle()) fleet.push_back(v);
	}
	if (fleet.empty()) return false;
	const Vehicle *v = fleet[dice.Next(fleet.size())];
	const std::vector<EngineID> models = FindBetterModels(v->engine);
	if (models.empty()) return false;
	const ReplacementRule rule{v->engine, models[dice.Next(models.size())], ALL_GROUP};
	if (Do(CMD_SET_AUTO_REPLACE, 0, rule).Failed()) return false;

	std::set<std::pair<TileIndex, VehicleType>> depots; // replaced vehicles are gone
	for (const Vehicle *inside : fleet) {
		if (inside->IsInDepot()) depots.emplace(inside->tile, inside->type);
	}
	for (const auto &[depot, type] : depots) Do(CMD_DEPOT_MASS_AUTO_REPLACE, depot, VehiclesInDepot{type});
	return true;
}

const Business _renewals("vehicle renewals", 1, ReplaceModel);

} // namespace
