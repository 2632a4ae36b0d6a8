/** Random commands for groups and engines. */
#include "command/command_func.h"
#include "map/random_commands.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/vehicle.h"

namespace {

/** Any object from a random one on that suits, or the highest number. */
template <class T, typename Suits>
uint32_t AnyOf(Suits suits)
{
	const unsigned begin = Dice(T::GetPoolSize() + 1);
	for (const T *object : T::Iterate(begin)) {
		if (suits(object)) return object->index;
	}
	for (const T *object : T::Iterate()) {
		if (suits(object)) return object->index;
	}
	return 0xFFFF;
}

GroupID OwnGroup()
{
	return AnyOf<Group>([](const Group *g) { return g->owner == _current_company; });
}

Parameters VehicleIntoGroup(TileIndex)
{
	const VehicleID vehicle =
		AnyOf<Vehicle>([](const Vehicle *v) { return v->owner == _current_company && v->IsPrimaryVehicle(); });
	const Vehicle *v = Vehicle::GetIfValid(vehicle);
	const GroupID group = AnyOf<Group>(
		[v](const Group *g) { return g->owner == _current_company && v != nullptr && g->vehicle_type == v->type; });
	return {0, VehicleToGroup{Dice(4) == 0 ? DEFAULT_GROUP : group, vehicle}.Pack()};
}

Parameters AllOfGroup(TileIndex) { return {0, GroupOfType{OwnGroup(), VEH_SHIP}.Pack()}; }

} // namespace

const std::vector<RandomCommand> VEHICLE_COMMANDS = {
	{CMD_CREATE_GROUP, [](TileIndex) { return Parameters(0, Dice(2) == 0 ? unsigned{VEH_SHIP} : Dice(4)); }},
	{CMD_DELETE_GROUP, [](TileIndex) { return Parameters(0, OwnGroup()); }},
	{CMD_RENAME_GROUP, [](TileIndex) { return Parameters(0, OwnGroup()); }},
	{CMD_ADD_VEHICLE_GROUP, VehicleIntoGroup},
	{CMD_ADD_SHARED_VEHICLE_GROUP, AllOfGroup},
	{CMD_REMOVE_ALL_VEHICLES_GROUP, AllOfGroup},
	{CMD_SET_GROUP_REPLACE_PROTECTION,
		[](TileIndex) {
			return Parameters(0, GroupProtection{OwnGroup(), Dice(2) == 0}.Pack());
		}},
	{CMD_RENAME_ENGINE, [](TileIndex) { return Parameters(0, Dice(256)); }},
	{CMD_WANT_ENGINE_PREVIEW,
		[](TileIndex) { return Parameters(0, AnyOf<Engine>([](const Engine *e) { return e->preview_rank == 1; })); }},
};
