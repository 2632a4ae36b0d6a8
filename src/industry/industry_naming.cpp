/** What industries are called: after their town and type. */
#include "catalogue/texts/industry.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "text/names.h"
#include "town/town.h"

// Builds an industry's name as a text with two parameters, its town and its type's name; an index
// without an industry gives an empty Naming.
Naming GetIndustryNaming(uint32_t industry)
{
	const Industry *i = Industry::GetIfValid(industry);
	if (i == nullptr) return {};
	const TownID town = i->town != nullptr ? i->town->index : INVALID_TOWN;
	return {.text = TXT_INDUSTRY_FULL_NAME, .parameters = {town, GetIndustrySpec(i->type)->name_text}};
}
