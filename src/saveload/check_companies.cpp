/** Companies with what belongs to them alone: colours, shares, replacement rules, groups. */
#include <algorithm>

#include "company/company_base.h"
#include "map/unmovable_map.h"
#include "saveload/check.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"

// Three of the numbers stand for no group object and pass without a look at the pool.
static bool IsSoundGroup(GroupID group)
{
	return group == ALL_GROUP || group == DEFAULT_GROUP || group == INVALID_GROUP || Group::IsValidID(group);
}

// `RequireChains` sees only links between rules. A company's pointer to its first rule is another
// way in, so it is tested here that no two lists meet.
static void CheckRenewals()
{
	RequireChains<EngineRenew>([](const EngineRenew *rule) { return rule->next; }, "Replacement rules go round");
	std::vector<bool> is_owned(EngineRenew::GetPoolSize());
	for (const Company *c : Company::Iterate()) {
		if (c->engine_renewals == nullptr) continue;
		Require(!is_owned[c->engine_renewals->index], "Two companies share replacement rules");
		is_owned[c->engine_renewals->index] = true;
	}
	for (const EngineRenew *rule : EngineRenew::Iterate()) {
		// A first rule may not follow another: if a company starts at rule 3, rule 2 may not lead
		// there. All first rules must be marked before this loop.
		Require(rule->next == nullptr || !is_owned[rule->next->index], "Two companies share replacement rules");
		Require(IsSoundGroup(rule->group), "Invalid group of a replacement rule");
	}
}

void CheckLoadedCompanies()
{
	for (const Company *c : Company::Iterate()) {
		Require(c->colour < COLOUR_END, "Invalid colour");
		for (const Livery &livery : c->liveries) {
			Require(livery.colour1 < COLOUR_END && livery.colour2 < COLOUR_END, "Invalid colour");
		}
		for (const CompanyID owner : c->share_owners) {
			// INVALID_COMPANY is a share that nobody holds; a company can't hold its own.
			const bool is_sound = owner == INVALID_COMPANY || (owner != c->index && Company::IsValidID(owner));
			Require(is_sound, "Invalid owner of shares");
		}
		Require(c->last_build_tile < MapSize(), "Invalid place of a company");
		if (c->hq_tile != INVALID_TILE) {
			// The map isn't checked yet, so the range comes before any look at the tile. Section 0
			// is the one from which `CheckUnmovableTile` counts the others.
			const bool is_sound = c->hq_tile < MapSize() && IsUnmovableTile(c->hq_tile, UNMOVABLE_HQ) &&
								  IsTileOwner(c->hq_tile, c->index) && GetCompanyHQSection(c->hq_tile) == 0;
			Require(is_sound, "Invalid headquarters");
		}
	}
	for (const Group *group : Group::Iterate()) {
		Require(Company::IsValidID(group->owner) && group->vehicle_type < VEH_COMPANY_END, "Invalid group");
	}
	CheckRenewals();
}
