/**
 * Groups: companies sort their vehicles of one type into them.
 */
#pragma once

#include <string>
#include <vector>

#include "base/pool.h"
#include "command/command_record.h"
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

/** What CMD_CREATE_GROUP takes. */
struct GroupToCreate {
	VehicleType type = VEH_TRAIN;

	void Describe(CommandFields &fields) { fields.P1(0, 3, this->type, VEH_COMPANY_END); }
};

/** What CMD_DELETE_GROUP takes. */
struct GroupToDelete {
	uint32_t group = INVALID_GROUP;

	void Describe(CommandFields &fields) { fields.P1(0, 32, this->group); }
};

/** What CMD_ADD_VEHICLE_GROUP takes. */
struct VehicleToGroup {
	GroupID group = DEFAULT_GROUP;
	VehicleID vehicle = INVALID_VEHICLE;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->group);
		fields.P2(0, 32, this->vehicle);
	}
};

/** What CMD_ADD_SHARED_VEHICLE_GROUP and CMD_REMOVE_ALL_VEHICLES_GROUP take. */
struct GroupOfType {
	GroupID group = INVALID_GROUP;
	VehicleType type = VEH_TRAIN;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->group);
		fields.P2(0, 3, this->type, VEH_COMPANY_END);
	}
};

/** What CMD_SET_GROUP_REPLACE_PROTECTION takes. */
struct GroupProtection {
	GroupID group = INVALID_GROUP;
	bool is_protected = false;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->group);
		fields.P2(0, 1, this->is_protected);
	}
};
