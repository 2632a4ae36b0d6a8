/** The rules by which companies replace engines. */
#include "vehicle/autoreplace.h"

#include "company/company_base.h"
#include "rail/rail.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/train/train.h"

EngineRenewPool _enginerenew_pool("EngineRenew");

namespace {

/** What points to the rule for an engine in a group; what it points to is null when there is none. */
EngineRenew **FindRule(EngineRenewList *list, EngineID engine, GroupID group)
{
	// Starts at the list's head and goes on through the `next` fields. Whoever writes to the link
	// found can take out the first rule like any other, without a special case.
	EngineRenew **link = list;
	while (*link != nullptr && ((*link)->from_engine != engine || (*link)->group != group)) link = &(*link)->next;
	return link;
}

EngineID FindReplacement(EngineRenewList list, EngineID engine, GroupID group)
{
	const EngineRenew *rule = *FindRule(&list, engine, group);
	return rule == nullptr ? INVALID_ENGINE : rule->to_engine;
}

// The default group always takes the company's rules; other groups do unless they are protected. A
// number that belongs to no group gives false.
bool FollowsGeneralRules(GroupID group)
{
	if (group == DEFAULT_GROUP) return true;
	const Group *g = Group::GetIfValid(group);
	return g != nullptr && !g->replace_protection;
}

} // namespace

void InitializeEngineRenews() { _enginerenew_pool.CleanPool(); }

CommandCost AddEngineReplacement(EngineRenewList *list, EngineID from, EngineID to, GroupID group, DoCommandFlag flags)
{
	EngineRenew *rule = *FindRule(list, from, group);
	// Room in the pool matters only for a new rule; changing an existing one works even when the
	// pool is full.
	if (rule == nullptr && !EngineRenew::CanAllocateItem()) return CMD_ERROR;
	if (!(flags & DCF_EXECUTE)) return CommandCost();

	if (rule == nullptr) {
		rule = EngineRenew::Create(from, to, group);
		// New rules go to the front of the chain. An existing rule only gets another target below,
		// which keeps it the only one for its engine and group.
		rule->next = *list;
		*list = rule;
	}
	rule->to_engine = to;
	return CommandCost();
}

CommandCost RemoveEngineReplacement(EngineRenewList *list, EngineID engine, GroupID group, DoCommandFlag flags)
{
	EngineRenew **link = FindRule(list, engine, group);
	EngineRenew *rule = *link;
	if (rule == nullptr) return CMD_ERROR;
	// A test gets this far too, and so learns whether there is such a rule.
	if (flags & DCF_EXECUTE) {
		*link = rule->next;
		rule->Destroy();
	}
	return CommandCost();
}

void RemoveAllEngineReplacement(EngineRenewList *list)
{
	while (EngineRenew *rule = *list) {
		*list = rule->next;
		rule->Destroy();
	}
}

// Takes one step only: with rules from A to B and from B to C, A gives B. A group's own rule wins
// over the general one.
EngineID EngineReplacement(EngineRenewList list, EngineID engine, GroupID group)
{
	const EngineID own = FindReplacement(list, engine, group);
	if (own != INVALID_ENGINE || !FollowsGeneralRules(group)) return own;
	return FindReplacement(list, engine, ALL_GROUP);
}

EngineID GetNewEngineType(const Vehicle *v, const Company *c)
{
	const Train *t = Train::From(v);
	// Rear heads get no answer of their own.
	if (t != nullptr && t->IsRearDualheaded()) return INVALID_ENGINE;

	const EngineID replacement = EngineReplacement(c->engine_renewals, v->engine, v->group);
	if (replacement != INVALID_ENGINE && IsEngineBuildable(replacement, v->type, c->index)) return replacement;
	// Also reached when a rule exists but its new engine can't be built: an old vehicle is then
	// renewed by its own model.
	return v->NeedsAutorenewing(c) && IsEngineBuildable(v->engine, v->type, c->index) ? v->engine : INVALID_ENGINE;
}

/** Whether one engine can run where the other does. */
static bool HaveSameWays(const Engine *from, const Engine *to)
{
	switch (from->type) {
		case VEH_TRAIN: {
			// One common rail type is enough: 0b011 and 0b110 share 0b010. Wagons and engines
			// never replace each other.
			const RailTypes both = GetRailTypeInfo(from->rail.railtype)->compatible_types &
								   GetRailTypeInfo(to->rail.railtype)->compatible_types;
			return both != 0 && from->IsWagon() == to->IsWagon();
		}
		case VEH_ROAD: return from->IsTram() == to->IsTram();
		case VEH_AIRCRAFT: return from->IsAeroplane() == to->IsAeroplane();
		default: return true;
	}
}

bool CheckAutoreplaceValidity(EngineID from, EngineID to, CompanyID company)
{
	const Engine *old_engine = Engine::Get(from);
	// Buildability is asked for the old engine's type, before HaveSameWays, which looks at the
	// type of `from` alone and reads the same kind of data from both.
	if (from == to || !IsEngineBuildable(to, old_engine->type, company)) return false;
	if (!HaveSameWays(old_engine, Engine::Get(to))) return false;

	const CargoTypes old_cargos = GetUnionOfArticulatedRefitMasks(from, true);
	const CargoTypes new_cargos = GetUnionOfArticulatedRefitMasks(to, true);
	// Engines without cargo can replace any and be replaced by any, as far as cargo goes.
	// Otherwise a single common cargo suffices.
	return old_cargos == 0 || new_cargos == 0 || (old_cargos & new_cargos) != 0;
}
