/** The rules by which companies replace engines. */
#include "vehicle/autoreplace.h"

#include "vehicle/group.h"

EngineRenewPool _enginerenew_pool("EngineRenew");

namespace {

/** What points to the rule for an engine in a group; what it points to is null when there is none. */
EngineRenew **FindRule(EngineRenewList *list, EngineID engine, GroupID group)
{
	EngineRenew **link = list;
	while (*link != nullptr && ((*link)->from_engine != engine || (*link)->group != group)) link = &(*link)->next;
	return link;
}

EngineID FindReplacement(EngineRenewList list, EngineID engine, GroupID group)
{
	const EngineRenew *rule = *FindRule(&list, engine, group);
	return rule == nullptr ? INVALID_ENGINE : rule->to_engine;
}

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
	if (rule == nullptr && !EngineRenew::CanAllocateItem()) return CMD_ERROR;
	if (!(flags & DCF_EXECUTE)) return CommandCost();

	if (rule == nullptr) {
		rule = EngineRenew::Create(from, to, group);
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

EngineID EngineReplacement(EngineRenewList list, EngineID engine, GroupID group)
{
	const EngineID own = FindReplacement(list, engine, group);
	if (own != INVALID_ENGINE || !FollowsGeneralRules(group)) return own;
	return FindReplacement(list, engine, ALL_GROUP);
}
