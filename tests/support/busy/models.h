/** Which vehicle a company buys. */
#pragma once

#include <vector>

#include "support/busy/business.h"
#include "vehicle/engine.h"

/** A random model that the acting company can buy and that suits; INVALID_ENGINE for none. */
template <typename Suits>
EngineID ChooseModel(Randomizer &dice, VehicleType type, Suits suits)
{
	std::vector<EngineID> models;
	for (const Engine *e : Engine::Iterate()) {
		if (IsEngineBuildable(e->index, type, _current_company) && suits(e)) models.push_back(e->index);
	}
	return models.empty() ? INVALID_ENGINE : models[dice.Next(models.size())];
}

/** For a cargo that it carries without a refit. */
inline EngineID ChooseModelFor(Randomizer &dice, VehicleType type, CargoID cargo)
{
	return ChooseModel(dice, type, [cargo](const Engine *e) { return e->info.cargo_type == cargo; });
}
