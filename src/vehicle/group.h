/**
 * Groups: companies sort their vehicles of one type into them.
 */
#pragma once

#include <string>
#include <vector>

#include "base/pool.h"
#include "grid/owner_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/group_type.h"
#include "vehicle/vehicle_type.h"

struct Group;
struct Train;
struct Vehicle;

using GroupPool = Pool<Group, GroupID, 16, 64000>;
extern GroupPool _group_pool;

struct Group : GroupPool::PoolItem<&_group_pool> {
	std::string name;         ///< empty for a default one
	uint16_t num_vehicle = 0; ///< primary vehicles
	Owner owner = INVALID_OWNER;
	VehicleType vehicle_type = VEH_TRAIN;
	bool replace_protection = false;   ///< the company's general replacement rules do not apply
	std::vector<uint16_t> num_engines; ///< cache: vehicles of each engine

	explicit Group(Owner owner = INVALID_OWNER);
};

/** The group that the last CmdCreateGroup made. */
extern GroupID _new_group_id;

void InitializeGroup();
void RemoveAllGroupsForCompany(CompanyID company);
/** How many vehicles of an engine a company has in a group. */
unsigned GetGroupNumEngines(CompanyID company, GroupID group, EngineID engine);

/** A vehicle's front leaves its group. */
void RemoveVehicleFromGroup(const Vehicle *v);
/** Puts one part of a vehicle into a group, which counts engines, but no vehicles. */
void SetGroupOfPart(Vehicle *v, GroupID group);
/** Puts a whole train into a group. */
void SetTrainGroupID(Train *v, GroupID group);
/** Puts a train that was put together anew into its front's group. */
void UpdateTrainGroupID(Train *v);
