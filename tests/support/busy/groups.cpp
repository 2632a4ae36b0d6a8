/** How companies sort their vehicles. */
#include <string>

#include "command/rename.h"
#include "support/busy/business.h"
#include "vehicle/group.h"
#include "vehicle/group_cmd.h"
#include "vehicle/vehicle.h"

/** A new group takes in some of the vehicles that are in none. */
static bool SortVehicles(Randomizer &dice)
{
	const auto type = static_cast<VehicleType>(dice.Next(VEH_COMPANY_END));
	if (Do(CMD_CREATE_GROUP, 0, GroupToCreate{type}).Failed()) return false;
	// Kept for the commands below, which all name the group by this number; group 7 is called
	// "Region 7".
	const GroupID group = _new_group_id;
	const std::string name = "Region " + std::to_string(group);
	Do(CMD_RENAME_GROUP, 0, NewName{group, name});
	Do(CMD_SET_GROUP_REPLACE_PROTECTION, 0, GroupProtection{group, dice.Next(2) == 0});

	for (const Vehicle *v : Vehicle::Iterate()) {
		const bool is_mine = v->owner == _current_company && v->type == type && v->IsPrimaryVehicle();
		// Vehicles that already have a group stay there. The dice are thrown last, only for those
		// that could join, and about one in three does.
		if (!is_mine || v->group != DEFAULT_GROUP || dice.Next(3) != 0) continue;
		Do(CMD_ADD_VEHICLE_GROUP, 0, VehicleToGroup{group, v->index});
	}
	return true;
}

static const Business _groups("groups", 2, SortVehicles);
