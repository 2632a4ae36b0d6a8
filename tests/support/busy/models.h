/** What a company chooses: vehicles, and the look of stations. */
#pragma once

#include <vector>

#include "newgrf/station_spec.h"
#include "station/station_cmd.h"
#include "support/busy/business.h"
#include "vehicle/engine.h"

/** That of an add-on, if there is one. */
inline StationLook ChooseStationLook()
{
	constexpr StationClassID FIRST_OF_ADDONS = static_cast<StationClassID>(STAT_CLASS_WAYP + 1);
	return GetNumStationClasses() > FIRST_OF_ADDONS ? StationLook{FIRST_OF_ADDONS, 0} : StationLook{};
}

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
