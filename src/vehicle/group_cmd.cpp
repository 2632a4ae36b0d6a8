/** Companies make groups, name them, and put vehicles into them. */
#include "vehicle/group_cmd.h"

#include "command/acting.h"
#include "command/command_type.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "vehicle/autoreplace.h"
#include "vehicle/group.h"
#include "vehicle/order.h"
#include "vehicle/train/train.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

/* How the parameters travel. */

namespace {

// Redraws what shows groups after a change. The default owner is read at each call, so it is the
// company whose command is running.
void UpdateGroupList(VehicleType type, Owner owner = _current_company)
{
	const WindowClass lists = GetWindowClassForVehicleType(type);
	InvalidateWindowData(lists, MakeVehicleListNumber(VLK_GROUP, type, owner));
	SetWindowClassesDirty(lists); // those of stations and shared orders tell the groups' names, too
}

// Returns null both for a number without a group and for a group of another company, so callers
// refuse both with one test. DEFAULT_GROUP has no record and gives null as well.
Group *GetOwnGroup(uint32_t index)
{
	Group *g = Group::GetIfValid(index);
	return g != nullptr && g->owner == _current_company ? g : nullptr;
}

void RemoveReplacementRules(GroupID group)
{
	Company *c = Company::GetIfValid(_current_company);
	if (c == nullptr) return;
	for (EngineRenew *rule = c->engine_renewals; rule != nullptr;) {
		// The successor is read first, because the removal may take this rule out of the list.
		EngineRenew *next = rule->next;
		if (rule->group == group) RemoveEngineReplacement(&c->engine_renewals, rule->from_engine, group, DCF_EXECUTE);
		rule = next;
	}
}

// The shared path of the commands that move vehicles. It takes only a primary vehicle of the
// acting company and, unless the target is DEFAULT_GROUP, a group of that company for the same
// vehicle type. All checks come before the test for DCF_EXECUTE, so a trial run gives the same
// verdict as the real one.
CommandCost AddVehicleToGroup(DoCommandFlag flags, GroupID group, Vehicle *v)
{
	if (group != DEFAULT_GROUP) {
		const Group *g = GetOwnGroup(group);
		if (g == nullptr || g->vehicle_type != v->type) return CMD_ERROR;
	}
	if (v->owner != _current_company || !v->IsPrimaryVehicle()) return CMD_ERROR;
	if (!(flags & DCF_EXECUTE)) return CommandCost();

	// The old group must lose the vehicle before v->group changes. Moving into the same group
	// lowers and raises the same count, which leaves it unchanged.
	RemoveVehicleFromGroup(v);
	if (Group *g = Group::GetIfValid(group)) g->num_vehicle++;
	// A train takes its whole chain along, since each part carries a group number and may count as
	// an engine; other types change a single record.
	if (Train *t = Train::From(v)) {
		SetTrainGroupID(t, group);
	} else {
		SetGroupOfPart(v, group);
	}
	InvalidateWindowData(WCL_REPLACE_VEHICLE, v->type, RVM_ENGINES_IN_USE);
	UpdateGroupList(v->type);
	return CommandCost();
}

} // namespace

CommandCost CmdCreateGroup(TileIndex, DoCommandFlag flags, const GroupToCreate &wish)
{
	const VehicleType type = wish.type;
	if (!Group::CanAllocateItem()) return CMD_ERROR;
	if (flags & DCF_EXECUTE) {
		Group *g = Group::Create(_current_company);
		g->vehicle_type = type;
		// Set only on execution, so that the caller can learn the number of the new group.
		_new_group_id = g->index;
		UpdateGroupList(type);
	}
	return CommandCost();
}

CommandCost CmdDeleteGroup(TileIndex, DoCommandFlag flags, const GroupToDelete &wish)
{
	Group *g = GetOwnGroup(wish.group);
	if (g == nullptr) return CMD_ERROR;
	if (!(flags & DCF_EXECUTE)) return CommandCost();

	// Kept in a local because the group is gone by the time the lists are refreshed.
	const VehicleType type = g->vehicle_type;
	for (Vehicle *v : Vehicle::Iterate()) {
		// Each part is changed, not just the fronts. No counts need moving: those of the group
		// vanish with it, and the default group's share is the company's total less the remaining
		// groups.
		if (v->type == type && v->group == g->index) v->group = DEFAULT_GROUP;
	}
	// Copied orders may still name this group, and its number must not outlive it there.
	if (_backup_orders_data.group == g->index) _backup_orders_data.group = DEFAULT_GROUP;
	RemoveReplacementRules(g->index);
	if (g->owner == _local_company) DeleteWindowById(WCL_REPLACE_VEHICLE, type);
	g->Destroy();
	UpdateGroupList(type);
	return CommandCost();
}

CommandCost CmdRenameGroup(TileIndex, DoCommandFlag flags, const NewName &wish)
{
	Group *g = GetOwnGroup(wish.thing);
	if (g == nullptr) return CMD_ERROR;
	const CommandCost allowed = CheckNewName<Group>(wish.name, &Group::name);
	// A trial run returns the verdict on the name and changes nothing.
	if (allowed.Failed() || !(flags & DCF_EXECUTE)) return allowed;

	g->name = wish.name;
	UpdateGroupList(g->vehicle_type);
	return CommandCost();
}

CommandCost CmdAddVehicleGroup(TileIndex, DoCommandFlag flags, const VehicleToGroup &wish)
{
	const auto [group, vehicle] = wish;
	Vehicle *v = Vehicle::GetIfValid(vehicle);
	return v == nullptr ? CMD_ERROR : AddVehicleToGroup(flags, group, v);
}

/** Who shares orders with a vehicle of the group comes into it, too. */
CommandCost CmdAddSharedVehicleGroup(TileIndex, DoCommandFlag flags, const GroupOfType &wish)
{
	const auto [group, type] = wish;
	if (!Group::IsValidID(group)) return CMD_ERROR;
	if (!(flags & DCF_EXECUTE)) return CommandCost();

	// Walks order lists rather than vehicles, so each set of sharers is handled once. If B alone
	// of A, B and C is in the group, the search stops at B and the second loop then starts over
	// from the first sharer, adding A and C.
	for (const OrderList *orders : OrderList::Iterate()) {
		const Vehicle *member = orders->first_shared;
		if (member == nullptr || member->type != type) continue;
		while (member != nullptr && member->group != group) member = member->NextShared();
		if (member == nullptr) continue;
		for (Vehicle *v = orders->first_shared; v != nullptr; v = v->NextShared()) {
			// Ownership and type are checked in here for each vehicle. One that is refused stays
			// where it was, and the command still succeeds.
			if (v->group != group) AddVehicleToGroup(flags, group, v);
		}
	}
	UpdateGroupList(type);
	return CommandCost();
}

CommandCost CmdRemoveAllVehiclesGroup(TileIndex, DoCommandFlag flags, const GroupOfType &wish)
{
	const auto [group, type] = wish;
	if (GetOwnGroup(group) == nullptr) return CMD_ERROR;
	if (!(flags & DCF_EXECUTE)) return CommandCost();

	for (Vehicle *v : Vehicle::Iterate()) {
		// Only primary vehicles are passed on, because AddVehicleToGroup refuses others and moves
		// the rest of a train itself.
		if (v->type == type && v->group == group && v->IsPrimaryVehicle()) AddVehicleToGroup(flags, DEFAULT_GROUP, v);
	}
	UpdateGroupList(type);
	return CommandCost();
}

CommandCost CmdSetGroupReplaceProtection(TileIndex, DoCommandFlag flags, const GroupProtection &wish)
{
	const auto [group, is_protected] = wish;
	Group *g = GetOwnGroup(group);
	if (g == nullptr) return CMD_ERROR;
	if (flags & DCF_EXECUTE) {
		g->replace_protection = is_protected;
		UpdateGroupList(g->vehicle_type);
		// Protection decides whether the general replacement rules apply to the group, so the
		// replacement window has to follow, too.
		InvalidateWindowData(WCL_REPLACE_VEHICLE, g->vehicle_type);
	}
	return CommandCost();
}
