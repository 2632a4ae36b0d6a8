/**
 * What the commands of groups and of replacement rules take.
 */
#pragma once

#include "command/command_record.h"
#include "vehicle/engine_type.h"
#include "vehicle/group_type.h"
#include "vehicle/vehicle_type.h"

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

/** The rule that CMD_SET_AUTO_REPLACE sets or removes. */
struct ReplacementRule {
	EngineID old_engine = INVALID_ENGINE;
	EngineID new_engine = INVALID_ENGINE; ///< INVALID_ENGINE removes the rule
	GroupID group = ALL_GROUP;            ///< or DEFAULT_GROUP

	void Describe(CommandFields &fields)
	{
		fields.P1(16, 16, this->group);
		fields.P2(0, 16, this->old_engine);
		fields.P2(16, 16, this->new_engine);
	}
};
