/**
 * Industries of old savegames.
 */
#include <algorithm>

#include "industry/industry.h"
#include "industry/industry_func.h"
#include "industry/industrytype.h"
#include "saveload/convert.h"

void ForgetFounder(Industry *i) { i->founder = OWNER_NONE; }

/** What an industry makes of what was told by its type alone. */
void SetIndustryCargos(Industry *i)
{
	const IndustrySpec *spec = GetIndustrySpec(i->type);
	std::ranges::copy(spec->produced_cargo, i->produced_cargo.begin());
	std::ranges::copy(spec->accepted_cargo, i->accepted_cargo.begin());
}

/** Fields didn't know their farm, so they were cleared. */
void PlantFields(Industry *i) { PlantFirstFields(i); }
