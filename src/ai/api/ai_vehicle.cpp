/*
 * Lets scripts look at vehicles and give them commands. Nearly every method first turns the number
 * of a vehicle into a pointer with KnownVehicle; questions then answer -1 or another invalid value
 * when there is none, while commands go through Require and return false or INVALID_VEHICLE.
 * Wagons are numbered from the front, which is 0, and the methods about single wagons find them by
 * the same walk along the train. Commands carry the index of a vehicle or wagon in a small struct,
 * and those that differ by type are picked from tables by the type of the vehicle.
 */
#include "ai/api/ai_vehicle.h"

#include "ai/api/ai_game_settings.h"
#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "base/math_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// The REFUSAL lines translate error texts of the game into codes for scripts. Several texts share
// one code: the four about trains, road vehicles, ships and aircraft that aren't available all
// become ERR_VEHICLE_NOT_AVAILABLE, so a script can handle them without asking for the type.
constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIVehicle),

	CONSTANT(AIVehicle, ERR_VEHICLE_BASE),
	CONSTANT(AIVehicle, ERR_VEHICLE_TOO_MANY),
	CONSTANT(AIVehicle, ERR_VEHICLE_NOT_AVAILABLE),
	CONSTANT(AIVehicle, ERR_VEHICLE_BUILD_DISABLED),
	CONSTANT(AIVehicle, ERR_VEHICLE_WRONG_DEPOT),
	CONSTANT(AIVehicle, ERR_VEHICLE_CANNOT_SEND_TO_DEPOT),
	CONSTANT(AIVehicle, ERR_VEHICLE_CANNOT_START_STOP),
	CONSTANT(AIVehicle, ERR_VEHICLE_CANNOT_TURN),
	CONSTANT(AIVehicle, ERR_VEHICLE_CANNOT_REFIT),
	CONSTANT(AIVehicle, ERR_VEHICLE_IS_DESTROYED),
	CONSTANT(AIVehicle, ERR_VEHICLE_NOT_IN_DEPOT),
	CONSTANT(AIVehicle, ERR_VEHICLE_IN_FLIGHT),
	CONSTANT(AIVehicle, ERR_VEHICLE_NO_POWER),
	CONSTANT(AIVehicle, VT_RAIL),
	CONSTANT(AIVehicle, VT_ROAD),
	CONSTANT(AIVehicle, VT_WATER),
	CONSTANT(AIVehicle, VT_AIR),
	CONSTANT(AIVehicle, VT_INVALID),
	CONSTANT(AIVehicle, VS_RUNNING),
	CONSTANT(AIVehicle, VS_STOPPED),
	CONSTANT(AIVehicle, VS_IN_DEPOT),
	CONSTANT(AIVehicle, VS_AT_STATION),
	CONSTANT(AIVehicle, VS_BROKEN),
	CONSTANT(AIVehicle, VS_CRASHED),
	CONSTANT(AIVehicle, VS_INVALID),
	CONSTANT(AIVehicle, VEHICLE_INVALID),

	REFUSAL(TXT_ERROR_TOO_MANY_VEHICLES, AIVehicle::ERR_VEHICLE_TOO_MANY),
	REFUSAL(TXT_ERROR_TRAIN_NOT_AVAILABLE, AIVehicle::ERR_VEHICLE_NOT_AVAILABLE),
	REFUSAL(TXT_ERROR_ROADVEH_NOT_AVAILABLE, AIVehicle::ERR_VEHICLE_NOT_AVAILABLE),
	REFUSAL(TXT_ERROR_SHIP_NOT_AVAILABLE, AIVehicle::ERR_VEHICLE_NOT_AVAILABLE),
	REFUSAL(TXT_ERROR_AIRCRAFT_NOT_AVAILABLE, AIVehicle::ERR_VEHICLE_NOT_AVAILABLE),
	REFUSAL(TXT_ERROR_CANT_BUY_TRAIN, AIVehicle::ERR_VEHICLE_BUILD_DISABLED),
	REFUSAL(TXT_ERROR_CANT_BUY_ROADVEH, AIVehicle::ERR_VEHICLE_BUILD_DISABLED),
	REFUSAL(TXT_ERROR_CANT_BUY_SHIP, AIVehicle::ERR_VEHICLE_BUILD_DISABLED),
	REFUSAL(TXT_ERROR_CANT_BUY_AIRCRAFT, AIVehicle::ERR_VEHICLE_BUILD_DISABLED),
	REFUSAL(TXT_ERROR_WRONG_DEPOT_TYPE, AIVehicle::ERR_VEHICLE_WRONG_DEPOT),
	REFUSAL(TXT_ERROR_CANT_SEND_TRAIN_TO_DEPOT, AIVehicle::ERR_VEHICLE_CANNOT_SEND_TO_DEPOT),
	REFUSAL(TXT_ERROR_CANT_SEND_ROADVEH_TO_DEPOT, AIVehicle::ERR_VEHICLE_CANNOT_SEND_TO_DEPOT),
	REFUSAL(TXT_ERROR_CANT_SEND_SHIP_TO_DEPOT, AIVehicle::ERR_VEHICLE_CANNOT_SEND_TO_DEPOT),
	REFUSAL(TXT_ERROR_CANT_SEND_AIRCRAFT_TO_DEPOT, AIVehicle::ERR_VEHICLE_CANNOT_SEND_TO_DEPOT),
	REFUSAL(TXT_ERROR_NO_ROUTE_TO_DEPOT, AIVehicle::ERR_VEHICLE_CANNOT_SEND_TO_DEPOT),
	REFUSAL(TXT_ERROR_NO_DEPOT_NEARBY, AIVehicle::ERR_VEHICLE_CANNOT_SEND_TO_DEPOT),
	REFUSAL(TXT_ERROR_CANT_STOP_OR_START_TRAIN, AIVehicle::ERR_VEHICLE_CANNOT_START_STOP),
	REFUSAL(TXT_ERROR_CANT_STOP_OR_START_ROADVEH, AIVehicle::ERR_VEHICLE_CANNOT_START_STOP),
	REFUSAL(TXT_ERROR_CANT_STOP_OR_START_SHIP, AIVehicle::ERR_VEHICLE_CANNOT_START_STOP),
	REFUSAL(TXT_ERROR_CANT_STOP_OR_START_AIRCRAFT, AIVehicle::ERR_VEHICLE_CANNOT_START_STOP),
	REFUSAL(TXT_ERROR_CANT_TURN_ROADVEH, AIVehicle::ERR_VEHICLE_CANNOT_TURN),
	REFUSAL(TXT_ERROR_CANT_REVERSE_TRAIN, AIVehicle::ERR_VEHICLE_CANNOT_TURN),
	REFUSAL(TXT_ERROR_CANT_TURN_RAIL_VEHICLE, AIVehicle::ERR_VEHICLE_CANNOT_TURN),
	REFUSAL(TXT_ERROR_TURN_SEVERAL_UNITS, AIVehicle::ERR_VEHICLE_CANNOT_TURN),
	REFUSAL(TXT_ERROR_CANT_REFIT_TRAIN, AIVehicle::ERR_VEHICLE_CANNOT_REFIT),
	REFUSAL(TXT_ERROR_CANT_REFIT_ROADVEH, AIVehicle::ERR_VEHICLE_CANNOT_REFIT),
	REFUSAL(TXT_ERROR_CANT_REFIT_SHIP, AIVehicle::ERR_VEHICLE_CANNOT_REFIT),
	REFUSAL(TXT_ERROR_CANT_REFIT_AIRCRAFT, AIVehicle::ERR_VEHICLE_CANNOT_REFIT),
	REFUSAL(TXT_ERROR_CANT_REFIT_DESTROYED_VEHICLE, AIVehicle::ERR_VEHICLE_IS_DESTROYED),
	REFUSAL(TXT_ERROR_CANT_SELL_DESTROYED_VEHICLE, AIVehicle::ERR_VEHICLE_IS_DESTROYED),
	REFUSAL(TXT_ERROR_TRAIN_NOT_IN_DEPOT, AIVehicle::ERR_VEHICLE_NOT_IN_DEPOT),
	REFUSAL(TXT_ERROR_TRAIN_CHANGE_NOT_IN_DEPOT, AIVehicle::ERR_VEHICLE_NOT_IN_DEPOT),
	REFUSAL(TXT_ERROR_ROADVEH_NOT_IN_DEPOT, AIVehicle::ERR_VEHICLE_NOT_IN_DEPOT),
	REFUSAL(TXT_ERROR_SHIP_NOT_IN_DEPOT, AIVehicle::ERR_VEHICLE_NOT_IN_DEPOT),
	REFUSAL(TXT_ERROR_AIRCRAFT_NOT_IN_DEPOT, AIVehicle::ERR_VEHICLE_NOT_IN_DEPOT),
	REFUSAL(TXT_ERROR_AIRCRAFT_IN_FLIGHT, AIVehicle::ERR_VEHICLE_IN_FLIGHT),
	REFUSAL(TXT_ERROR_TRAIN_HAS_NO_POWER, AIVehicle::ERR_VEHICLE_NO_POWER),

	METHOD(AIVehicle, IsValidVehicle),
	METHOD(AIVehicle, GetNumWagons),
	METHOD(AIVehicle, SetName),
	METHOD(AIVehicle, GetName),
	METHOD(AIVehicle, GetLocation),
	METHOD(AIVehicle, GetEngineType),
	METHOD(AIVehicle, GetWagonEngineType),
	METHOD(AIVehicle, GetUnitNumber),
	METHOD(AIVehicle, GetAge),
	METHOD(AIVehicle, GetWagonAge),
	METHOD(AIVehicle, GetMaxAge),
	METHOD(AIVehicle, GetAgeLeft),
	METHOD(AIVehicle, GetCurrentSpeed),
	METHOD(AIVehicle, GetState),
	METHOD(AIVehicle, GetRunningCost),
	METHOD(AIVehicle, GetProfitThisYear),
	METHOD(AIVehicle, GetProfitLastYear),
	METHOD(AIVehicle, GetCurrentValue),
	METHOD(AIVehicle, GetVehicleType),
	METHOD(AIVehicle, GetRoadType),
	METHOD(AIVehicle, IsInDepot),
	METHOD(AIVehicle, IsStoppedInDepot),
	METHOD(AIVehicle, BuildVehicle),
	METHOD(AIVehicle, CloneVehicle),
	METHOD(AIVehicle, MoveWagon),
	METHOD(AIVehicle, MoveWagonChain),
	METHOD(AIVehicle, GetRefitCapacity),
	METHOD(AIVehicle, RefitVehicle),
	METHOD(AIVehicle, SellVehicle),
	METHOD(AIVehicle, SellWagon),
	METHOD(AIVehicle, SellWagonChain),
	METHOD(AIVehicle, SendVehicleToDepot),
	METHOD(AIVehicle, SendVehicleToDepotForServicing),
	METHOD(AIVehicle, StartStopVehicle),
	METHOD(AIVehicle, ReverseVehicle),
	METHOD(AIVehicle, GetCapacity),
	METHOD(AIVehicle, GetLength),
	METHOD(AIVehicle, GetCargoLoad),
	METHOD(AIVehicle, GetGroupID),
	METHOD(AIVehicle, IsArticulated),
	METHOD(AIVehicle, HasSharedOrders),
	METHOD(AIVehicle, GetReliability),
};

/** A wagon by its number; null when there is none. */
const Vehicle *FindWagon(VehicleID vehicle, int32_t wagon)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// A negative number has to be refused here, because the loop below wouldn't run for it and
	// would return the front of the train.
	if (v == nullptr || wagon < 0) return nullptr;
	// Other vehicles count as one wagon, even if they consist of several parts.
	if (v->type != VEH_TRAIN) return wagon == 0 ? v : nullptr;
	const Train *t = Train::From(v);
	// In a train of three units, number 2 takes two steps to the last one. Number 3 steps off the
	// end and gives null, and for greater numbers the test of t stops the walk there.
	for (; wagon > 0 && t != nullptr; wagon--) t = t->GetNextUnit();
	return t;
}

/** The same for trains only. */
const Train *FindWagonOfTrain(VehicleID vehicle, int32_t wagon) { return Train::From(FindWagon(vehicle, wagon)); }

/** Adds up something of all parts that carry a cargo; -1 when there is no such vehicle or cargo. */
template <class Amount>
int32_t SumOfParts(VehicleID vehicle, CargoID cargo, const Amount &amount)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// -1 is kept for unknown numbers. A known vehicle without any part for this cargo gets 0.
	if (v == nullptr || KnownCargo(cargo) == nullptr) return -1;
	int32_t sum = 0;
	// Goes by Next and not by GetNextUnit, so parts that aren't units of their own are added as
	// well.
	for (; v != nullptr; v = v->Next()) {
		// What counts is the cargo a part is set to now. Two parts for coal with 20 each and one
		// for mail with 10 give 40 for coal and 10 for mail.
		if (v->cargo_type == cargo) sum += amount(v);
	}
	return sum;
}

bool SellPart(VehicleID vehicle, int32_t wagon, bool with_rest)
{
	const Train *part = FindWagonOfTrain(vehicle, wagon);
	// The command gets the index of the wagon itself, not that of the train. It needs no tile,
	// hence the 0. If the wagon isn't found, the && keeps the null pointer from being read.
	return Require(part != nullptr) &&
		   AIObject::DoCommand(0, VehicleToSell{part->index, with_rest}, CMD_SELL_RAIL_WAGON);
}

bool MovePart(VehicleID vehicle, int32_t wagon, int32_t dest_vehicle, int32_t dest_wagon, bool with_rest)
{
	const Train *part = FindWagonOfTrain(vehicle, wagon);
	// Both ends of the move are looked up before the command is sent, so a wrong number at either
	// end leaves the trains as they are.
	if (!Require(part != nullptr)) return false;
	TrainPartToMove what = {.part = part->index, .with_rest = with_rest};
	// Without a destination, behind keeps its default and dest_wagon is ignored. Otherwise behind
	// names the unit that the moved part is to follow: a dest_wagon of 0 means right after the
	// front of that train.
	if (dest_vehicle != AIVehicle::VEHICLE_INVALID) {
		const Train *behind = FindWagonOfTrain(dest_vehicle, dest_wagon);
		if (!Require(behind != nullptr)) return false;
		what.behind = behind->index;
	}
	return AIObject::DoCommand(0, what, CMD_MOVE_RAIL_VEHICLE);
}

bool SendToDepot(VehicleID vehicle, DepotCommand command)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// One command struct serves all types, and the table supplies the procedure for it. The
	// entries must therefore be in the order of the vehicle types.
	return Require(v != nullptr) &&
		   AIObject::DoCommand(0, VehicleToDepot{v->index, command}, _send_to_depot_proc_table[v->type]);
}

} // namespace

const ApiClass AIVehicle::script_class("AIVehicle", MEMBERS);

/* ---- The vehicle itself ---- */

bool AIVehicle::IsValidVehicle(VehicleID vehicle) { return KnownVehicle(vehicle) != nullptr; }

bool AIVehicle::SetName(VehicleID vehicle, const std::optional<std::string> &name)
{
	// The vehicle is checked first, so its error is the one reported if both are wrong. The name
	// is dereferenced below, which relies on RequireName refusing an empty optional.
	if (!Require(IsValidVehicle(vehicle)) || !RequireName(name)) return false;
	return DoCommand(0, NewName{vehicle, *name}, CMD_RENAME_VEHICLE);
}

std::optional<std::string> AIVehicle::GetName(VehicleID vehicle)
{
	if (!IsValidVehicle(vehicle)) return std::nullopt;
	return GetString(TXT_COMMON_NAME_OF_VEHICLE, {vehicle});
}

int32_t AIVehicle::GetUnitNumber(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr ? v->unit_number : -1;
}

AIVehicle::VehicleType AIVehicle::GetVehicleType(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// The VT_ constants must have the same numbers as the types of the game. ReverseVehicle
	// depends on this too, as it switches on the result.
	return v != nullptr ? static_cast<VehicleType>(v->type) : VT_INVALID;
}

int32_t AIVehicle::GetRoadType(VehicleID vehicle)
{
	// From gives null for other types as well, so -1 means either no such vehicle or not a road
	// vehicle.
	const RoadVehicle *rv = RoadVehicle::From(KnownVehicle(vehicle));
	return rv != nullptr ? rv->road_type : -1;
}

GroupID AIVehicle::GetGroupID(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr ? v->group : INVALID_GROUP;
}

bool AIVehicle::HasSharedOrders(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr && v->IsOrderListShared();
}

/* ---- What it does ---- */

TileIndex AIVehicle::GetLocation(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	if (v == nullptr) return INVALID_TILE;
	if (v->type != VEH_AIRCRAFT) return v->tile;
	// The tile of an aircraft is worked out from its position, which need not lie above the map.
	// The clamp pulls it back to a column that exists: on a map 256 tiles wide, column 300 becomes
	// 254. The row is treated alike.
	const int x = Clamp<int>(v->x_pos / TILE_SIZE, 0, MapSizeX() - 2);
	const int y = Clamp<int>(v->y_pos / TILE_SIZE, 0, MapSizeY() - 2);
	return TileXY(x, y);
}

int32_t AIVehicle::GetCurrentSpeed(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr ? v->GetDisplaySpeed() : -1;
}

AIVehicle::VehicleState AIVehicle::GetState(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	if (v == nullptr) return VS_INVALID;
	// The order decides, as several of these can hold at once. A crash hides everything else, and
	// a vehicle that is broken down and stopped in a depot is reported as VS_BROKEN.
	if (v->IsCrashed()) return VS_CRASHED;
	if (v->breakdown_counter != 0) return VS_BROKEN;
	// Has to precede the general test for stopped vehicles, which would otherwise answer
	// VS_STOPPED here. A vehicle that is in a depot without being stopped doesn't get VS_IN_DEPOT;
	// IsInDepot finds it.
	if (v->IsStoppedInDepot()) return VS_IN_DEPOT;
	if (v->IsStopped()) return VS_STOPPED;
	return v->current_order.IsType(OT_LOADING) ? VS_AT_STATION : VS_RUNNING;
}

bool AIVehicle::IsInDepot(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr && v->IsInDepot();
}

bool AIVehicle::IsStoppedInDepot(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr && v->IsStoppedInDepot();
}

/* ---- What it costs, and how long it lasts ---- */

int32_t AIVehicle::GetAge(VehicleID vehicle) { return GetWagonAge(vehicle, 0); }

int32_t AIVehicle::GetMaxAge(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr ? v->max_age : -1;
}

int32_t AIVehicle::GetAgeLeft(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// Falls below 0 once a vehicle is older than its maximum: 5475 - 5500 gives -25. So -1 alone
	// doesn't prove that the vehicle is unknown.
	return v != nullptr ? v->max_age - v->age : -1;
}

int32_t AIVehicle::GetReliability(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// Scales 0 to 65535 to 0 to 100, with the product taken before the shift. The factor is 101
	// because the shift rounds down: 65535 * 101 >> 16 is 100, while a factor of 100 would end at
	// 99. Half of the range, 32768, gives 50.
	return v != nullptr ? v->reliability * 101 >> 16 : -1;
}

Money AIVehicle::GetRunningCost(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// The shift divides by 256 and drops the fraction, so 2600 becomes 10.
	return v != nullptr ? v->GetRunningCost() >> 8 : Money(-1);
}

Money AIVehicle::GetProfitThisYear(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr ? v->GetDisplayProfitThisYear() : Money(-1);
}

Money AIVehicle::GetProfitLastYear(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr ? v->GetDisplayProfitLastYear() : Money(-1);
}

Money AIVehicle::GetCurrentValue(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr ? v->value : Money(-1);
}

/* ---- Parts and cargo ---- */

int32_t AIVehicle::GetNumWagons(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	if (v == nullptr) return -1;
	int32_t count = 1;
	// Steps over units just as FindWagon does, so the valid wagon numbers run from 0 to this count
	// less 1. A front with three units behind it gives 4. For other types From returns null, the
	// loop doesn't start, and the count stays 1.
	for (const Train *t = Train::From(v); t != nullptr && (t = t->GetNextUnit()) != nullptr;) count++;
	return count;
}

EngineID AIVehicle::GetEngineType(VehicleID vehicle) { return GetWagonEngineType(vehicle, 0); }

EngineID AIVehicle::GetWagonEngineType(VehicleID vehicle, int32_t wagon)
{
	const Vehicle *part = FindWagon(vehicle, wagon);
	// Number 0 always exists for a known vehicle, which is why GetEngineType can simply ask for
	// it.
	return part != nullptr ? part->engine : INVALID_ENGINE;
}

int32_t AIVehicle::GetWagonAge(VehicleID vehicle, int32_t wagon)
{
	const Vehicle *part = FindWagon(vehicle, wagon);
	return part != nullptr ? part->age : -1;
}

bool AIVehicle::IsArticulated(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	return v != nullptr && v->HasArticulatedPart();
}

int32_t AIVehicle::GetLength(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// Only trains and road vehicles have this length. Ships, aircraft and unknown vehicles all
	// fall through to -1.
	if (const Train *t = Train::From(v)) return t->consist_length;
	const RoadVehicle *rv = RoadVehicle::From(v);
	return rv != nullptr ? rv->consist_length : -1;
}

int32_t AIVehicle::GetCapacity(VehicleID vehicle, CargoID cargo)
{
	// Tells the capacity as the vehicle is fitted now. What it could hold after a change of cargo
	// is the question for GetRefitCapacity.
	return SumOfParts(vehicle, cargo, [](const Vehicle *part) { return part->cargo_capacity; });
}

int32_t AIVehicle::GetCargoLoad(VehicleID vehicle, CargoID cargo)
{
	return SumOfParts(vehicle, cargo, [](const Vehicle *part) { return part->cargo.Count(); });
}

/* ---- Commands ---- */

VehicleID AIVehicle::BuildVehicle(TileIndex depot, EngineID engine)
{
	// Comes first because Engine::Get below needs the number of an engine that exists.
	if (!Require(CanBuyEngine(engine))) return INVALID_VEHICLE;
	const auto type = Engine::Get(engine)->type;
	// Passes its own error code, so that a script can tell a type switched off in the settings
	// from an engine it can't buy.
	if (!Require(!AIGameSettings::IsDisabledVehicleType(type), ERR_VEHICLE_BUILD_DISABLED)) return INVALID_VEHICLE;
	const VehicleToBuild what{engine};
	// The 0 is a fixed value for success and not the number of the new vehicle; that is the
	// business of the callback DoCommandReturnVehicleID, which has to be handed over with the
	// command. CloneVehicle works the same way.
	return DoCommand(depot, what, _veh_build_proc_table[type], DoCommandReturnVehicleID) ? 0 : INVALID_VEHICLE;
}

VehicleID AIVehicle::CloneVehicle(TileIndex depot, VehicleID vehicle, bool share_orders)
{
	if (!Require(IsValidVehicle(vehicle))) return INVALID_VEHICLE;
	const VehicleToClone what{vehicle, share_orders};
	return DoCommand(depot, what, CMD_CLONE_VEHICLE, DoCommandReturnVehicleID) ? 0 : INVALID_VEHICLE;
}

bool AIVehicle::MoveWagon(VehicleID source_vehicle, int32_t source_wagon, int32_t dest_vehicle, int32_t dest_wagon)
{
	return MovePart(source_vehicle, source_wagon, dest_vehicle, dest_wagon, false);
}

bool AIVehicle::MoveWagonChain(VehicleID source_vehicle, int32_t source_wagon, int32_t dest_vehicle, int32_t dest_wagon)
{
	return MovePart(source_vehicle, source_wagon, dest_vehicle, dest_wagon, true);
}

int32_t AIVehicle::GetRefitCapacity(VehicleID vehicle, CargoID cargo)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// An unknown vehicle or cargo is answered with -1 and not through Require, as this is a
	// question and not a command.
	if (v == nullptr || KnownCargo(cargo) == nullptr) return -1;
	const VehicleRefit what{v->index, cargo};
	// The leading colons pick the global function instead of the one inherited from AIObject.
	// DCF_NO_MONEY_CHECK is the only flag, so the refit is tried out without being carried out,
	// and a lack of money doesn't spoil the answer.
	const CommandCost refit = ::DoCommand(0, what, DCF_NO_MONEY_CHECK, _veh_refit_proc_table[v->type]);
	// The capacity comes back in a global variable. It is read right after the command, before
	// another one can overwrite it, and only on success, as a failed attempt may leave an older
	// value there.
	return refit.Succeeded() ? _returned_refit_capacity : -1;
}

bool AIVehicle::RefitVehicle(VehicleID vehicle, CargoID cargo)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// The same struct and table as in GetRefitCapacity, but sent through the DoCommand of
	// AIObject, which makes it a real order.
	return Require(v != nullptr && KnownCargo(cargo) != nullptr) &&
		   DoCommand(0, VehicleRefit{v->index, cargo}, _veh_refit_proc_table[v->type]);
}

bool AIVehicle::SellVehicle(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// Sells by the type of the vehicle, while SellPart always uses the command for rail wagons.
	// Here with_rest isn't given and keeps its default.
	return Require(v != nullptr) && DoCommand(0, VehicleToSell{v->index}, _veh_sell_proc_table[v->type]);
}

bool AIVehicle::SellWagon(VehicleID vehicle, int32_t wagon) { return SellPart(vehicle, wagon, false); }
bool AIVehicle::SellWagonChain(VehicleID vehicle, int32_t wagon) { return SellPart(vehicle, wagon, true); }

bool AIVehicle::SendVehicleToDepot(VehicleID vehicle) { return SendToDepot(vehicle, DEPOT_COMMAND_NONE); }

bool AIVehicle::SendVehicleToDepotForServicing(VehicleID vehicle)
{
	return SendToDepot(vehicle, DEPOT_COMMAND_SERVICE);
}

bool AIVehicle::StartStopVehicle(VehicleID vehicle)
{
	// The command isn't told which of the two is wanted. A script that needs a certain outcome has
	// to look at GetState first.
	return Require(IsValidVehicle(vehicle)) && DoCommand(0, VehicleToStartStop{vehicle}, CMD_START_STOP_VEHICLE);
}

bool AIVehicle::ReverseVehicle(VehicleID vehicle)
{
	// Needs no check of its own: an unknown vehicle has the type VT_INVALID and ends in the
	// default case, together with ships and aircraft.
	switch (GetVehicleType(vehicle)) {
		case VT_RAIL: return DoCommand(0, TrainToTurn{vehicle}, CMD_REVERSE_TRAIN_DIRECTION);
		case VT_ROAD: return DoCommand(0, OneVehicle{vehicle}, CMD_TURN_ROAD_VEH);
		// Goes through Require instead of returning a plain false, so that it fails in the same
		// way as the checks of the other commands.
		default: return Require(false);
	}
}
