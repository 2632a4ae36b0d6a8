/** Who may build roads and tram tracks. */
#include "base/bitmath_func.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "road/road_func.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "vehicle/engine.h"

// Checks a set of road types against the stored `road_types` of a company, and works out such a
// set from the road vehicles offered to it. Loading fills the stored set from GetCompanyRoadtypes,
// and the check doesn't look at engines itself.
bool HasRoadTypesAvail(CompanyID company, RoadTypes types)
{
	if (company == OWNER_TOWN || _game_mode == GM_EDITOR || _generating_world) return (types & ROADTYPES_TRAM) == 0;

	const Company *c = Company::GetIfValid(company);
	// Ordinary road is allowed even without vehicles: with empty `road_types`, asking for both
	// gives 3 & ~1 = 2, so it is refused for the trams.
	return c != nullptr && (types & ~(c->road_types | ROADTYPES_ROAD)) == 0;
}

bool ValParamRoadType(RoadType rt) { return HasRoadTypesAvail(_current_company, RoadTypeToRoadTypes(rt)); }

RoadTypes GetCompanyRoadtypes(CompanyID company)
{
	RoadTypes types = ROADTYPES_NONE;
	for (const Engine *e : Engine::Iterate()) {
		if (e->type != VEH_ROAD || !HasBit(e->info.climates, GetClimate())) continue;
		if (!e->IsOfferedTo(company)) continue;
		types |= e->IsTram() ? ROADTYPES_TRAM : ROADTYPES_ROAD;
	}
	return types;
}
