/** Which vehicles are in which group, and how many. */
#include "vehicle/group.h"

#include "company/company_base.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "window/window_func.h"

// Engine counts are stored for each group and for each company, but not for the default group,
// whose share is worked out on demand. Code that changes a vehicle's group therefore has to keep
// the counts of real groups in step.
GroupPool _group_pool("Group");
GroupID _new_group_id = INVALID_GROUP;

Group::Group(Owner owner) : owner(owner)
{
	if (Company::IsValidID(owner)) this->num_engines.resize(Engine::GetPoolSize());
}

void InitializeGroup() { _group_pool.CleanPool(); }

void RemoveAllGroupsForCompany(CompanyID company)
{
	for (Group *g : Group::Iterate()) {
		if (g->owner == company) g->Destroy();
	}
}

/** The counts are shorter than the list of engines while that is being made anew. */
static unsigned CountOf(const std::vector<uint16_t> &counts, EngineID engine)
{
	return engine < counts.size() ? counts[engine] : 0;
}

// A valid group answers from its own cache. Otherwise the company's total is the start, and for
// DEFAULT_GROUP the shares of its groups are taken off: 10 in all, with 3 and 4 in groups, leaves
// 3. An unknown company gives 0.
unsigned GetGroupNumEngines(CompanyID company, GroupID group, EngineID engine)
{
	if (const Group *g = Group::GetIfValid(group)) return CountOf(g->num_engines, engine);

	const Company *c = Company::GetIfValid(company);
	unsigned count = c == nullptr ? 0 : CountOf(c->engine_counts, engine);
	if (group != DEFAULT_GROUP) return count;
	for (const Group *g : Group::Iterate()) {
		if (g->owner == company) count -= CountOf(g->num_engines, engine);
	}
	return count;
}

// Lowers only the vehicle count and leaves v->group as it is, so it has to run before the group is
// overwritten.
void RemoveVehicleFromGroup(const Vehicle *v)
{
	if (!v->IsPrimaryVehicle()) return;
	if (Group *g = Group::GetIfValid(v->group)) g->num_vehicle--;
}

void SetGroupOfPart(Vehicle *v, GroupID group)
{
	// The counts move while v->group still names the old group. The default group has no record,
	// so that side is skipped.
	if (v->group != group && v->IsEngineCountable()) {
		if (Group *before = Group::GetIfValid(v->group)) before->num_engines[v->engine]--;
		if (Group *after = Group::GetIfValid(group)) after->num_engines[v->engine]++;
	}
	v->group = group;
}

void SetTrainGroupID(Train *v, GroupID group)
{
	if (!Group::IsValidID(group) && group != DEFAULT_GROUP) return;
	// Starts at the given part and goes towards the rear; parts ahead of it keep their group.
	for (Train *part = v; part != nullptr; part = part->Next()) SetGroupOfPart(part, group);
	InvalidateWindowData(WCL_REPLACE_VEHICLE, VEH_TRAIN, RVM_ENGINES_IN_USE);
}

void UpdateTrainGroupID(Train *v) { SetTrainGroupID(v, v->IsFrontEngine() ? v->group : DEFAULT_GROUP); }
