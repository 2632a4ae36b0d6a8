/**
 * Commands that every type of vehicle obeys.
 */
#include "vehicle/vehicle_cmd.h"

#include "base/bitmath_func.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/news.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "grid/tile_map.h"
#include "map/water_map.h"
#include "newgrf/texts.h"
#include "newgrf/vehicles.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "settings/client_settings.h"
#include "station/airport.h"
#include "station/depot.h"
#include "station/station_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_count.h"
#include "vehicle/vehicle_windows.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

// Answers the commands that work alike for trains, road vehicles, ships and aircraft, and helps
// other code with depots, service intervals and what add-ons have answered. A command finds its
// vehicle, tests owner and conditions, and changes something only with DCF_EXECUTE, so one
// function serves as test and as deed. The mass commands build a list and send a single command
// for each vehicle through DoCommand, which repeats all tests. The tables are indexed by
// VehicleType, so their rows must keep its order.
const Command<VehicleToBuild> _veh_build_proc_table[VEH_COMPANY_END] = {
	CMD_BUILD_RAIL_VEHICLE | CMD_MSG(TXT_ERROR_CANT_BUY_TRAIN),
	CMD_BUILD_ROAD_VEH | CMD_MSG(TXT_ERROR_CANT_BUY_ROADVEH),
	CMD_BUILD_SHIP | CMD_MSG(TXT_ERROR_CANT_BUY_SHIP),
	CMD_BUILD_AIRCRAFT | CMD_MSG(TXT_ERROR_CANT_BUY_AIRCRAFT),
};

const Command<VehicleToSell> _veh_sell_proc_table[VEH_COMPANY_END] = {
	CMD_SELL_RAIL_WAGON | CMD_MSG(TXT_ERROR_CANT_SELL_TRAIN),
	CMD_SELL_ROAD_VEH | CMD_MSG(TXT_ERROR_CANT_SELL_ROADVEH),
	CMD_SELL_SHIP | CMD_MSG(TXT_ERROR_CANT_SELL_SHIP),
	CMD_SELL_AIRCRAFT | CMD_MSG(TXT_ERROR_CANT_SELL_AIRCRAFT),
};

const Command<VehicleRefit> _veh_refit_proc_table[VEH_COMPANY_END] = {
	CMD_REFIT_RAIL_VEHICLE | CMD_MSG(TXT_ERROR_CANT_REFIT_TRAIN),
	CMD_REFIT_ROAD_VEH | CMD_MSG(TXT_ERROR_CANT_REFIT_ROADVEH),
	CMD_REFIT_SHIP | CMD_MSG(TXT_ERROR_CANT_REFIT_SHIP),
	CMD_REFIT_AIRCRAFT | CMD_MSG(TXT_ERROR_CANT_REFIT_AIRCRAFT),
};

const Command<VehicleToDepot> _send_to_depot_proc_table[VEH_COMPANY_END] = {
	CMD_SEND_TRAIN_TO_DEPOT | CMDW_NO_TEST_IN_NETWORK | CMD_MSG(TXT_ERROR_CANT_SEND_TRAIN_TO_DEPOT),
	CMD_SEND_ROAD_VEH_TO_DEPOT | CMD_MSG(TXT_ERROR_CANT_SEND_ROADVEH_TO_DEPOT),
	CMD_SEND_SHIP_TO_DEPOT | CMD_MSG(TXT_ERROR_CANT_SEND_SHIP_TO_DEPOT),
	CMD_SEND_AIRCRAFT_TO_HANGAR | CMD_MSG(TXT_ERROR_CANT_SEND_AIRCRAFT_TO_DEPOT),
};

/** The acting company's vehicle of a number, if it is what players command; else null. */
static Vehicle *GetOwnPrimary(uint32_t index)
{
	// The number comes with the command and may be anything: a wagon, another company's vehicle
	// and an unused number all end as null, so callers need just one test.
	Vehicle *v = Vehicle::GetIfValid(index);
	return v != nullptr && v->owner == _current_company && v->IsPrimaryVehicle() ? v : nullptr;
}

CommandCost FindOwn(VehicleType type, uint32_t index, Vehicle **v)
{
	*v = Vehicle::GetIfValid(index);
	// `*v` is set even when the answer is a refusal, so look at the result before using it.
	return *v == nullptr || (*v)->type != type ? CMD_ERROR : CheckOwnership((*v)->owner);
}

CommandCost CheckIsInDepot(const Vehicle *v, StringID is_wreck)
{
	// The front is asked, as it holds the state of the whole chain, but the wreck test below is
	// for the part itself. Adding the type picks the message, so the four texts must stay
	// consecutive and in the order of the types.
	if (!v->First()->IsStoppedInDepot()) return CommandCost(TXT_ERROR_TRAIN_NOT_IN_DEPOT + v->type);
	return v->IsCrashed() ? CommandCost(is_wreck) : CommandCost();
}

bool IsDepotOf(VehicleType type, TileIndex tile)
{
	switch (type) {
		case VEH_TRAIN: return IsRailDepotTile(tile);
		case VEH_ROAD: return IsRoadDepotTile(tile);
		case VEH_SHIP: return IsShipDepotTile(tile);
		default: return IsHangar(tile);
	}
}

bool HasOwnDepot(const Vehicle *v)
{
	// Depots of several types share one pool, so the tile tells both the type and the owner.
	for (const Depot *depot : Depot::Iterate()) {
		if (IsDepotOf(v->type, depot->tile) && IsTileOwner(depot->tile, v->owner)) return true;
	}
	return false;
}

bool CanBuildVehicleInfrastructure(VehicleType type)
{
	if (!Company::IsValidID(_local_company)) return false;
	if (_settings_client.gui.always_build_infrastructure) return true;

	// With a limit of 0 no vehicle can be added, so only those that the company still has are a
	// reason to build: with two ships left, docks stay available.
	if (GetVehicleLimit(type) == 0) {
		unsigned counts[VEH_COMPANY_END];
		CountCompanyVehicles(_local_company, counts);
		return counts[type] > 0;
	}
	// Otherwise one model that the company may buy is enough, even if it has no vehicle yet.
	for (const Engine *e : Engine::Iterate()) {
		if (e->type == type && HasBit(e->available_to, _local_company)) return true;
	}
	return false;
}

uint16_t GetUsualServiceInterval(const Vehicle *front)
{
	// Indexed by type, so the front must be of one of the four company types and belong to a
	// company.
	static constexpr uint16_t VehicleDefaultSettings::*INTERVALS[VEH_COMPANY_END] = {
		&VehicleDefaultSettings::servint_trains,
		&VehicleDefaultSettings::servint_roadveh,
		&VehicleDefaultSettings::servint_ships,
		&VehicleDefaultSettings::servint_aircraft,
	};
	return Company::Get(front->owner)->settings.vehicle.*INTERVALS[front->type];
}

// The order list itself isn't passed on here. The index taken over must lie within the list of
// `v`, so that list has to match the old one.
void TakeOverService(Vehicle *v, const Vehicle *before)
{
	constexpr VehicleStateFlags TIMETABLE =
		VSF_TIMETABLE_STARTED | VSF_AUTOFILL_TIMETABLE | VSF_AUTOFILL_KEEP_WAIT_TIME;
	v->unit_number = before->unit_number;
	v->current_order_index = before->current_order_index;
	v->current_order = before->current_order;
	v->dest_tile = before->dest_tile;
	v->profit_this_year = before->profit_this_year;
	v->profit_last_year = before->profit_last_year;
	v->current_order_time = before->current_order_time;
	v->lateness = before->lateness;
	v->timetable_start = before->timetable_start;
	// Only the timetable bits change hands. If `v` has a timetable started and `before` hasn't,
	// the bit is cleared; the other flags of `v` stay as they were.
	v->state_flags = (v->state_flags & ~TIMETABLE) | (before->state_flags & TIMETABLE);
	v->service_interval = before->service_interval;
}

void AskAddOnsAgain(Vehicle *front)
{
	// Must come first, or the updates below could work with remembered answers.
	ForgetVariables(front);
	if (Train *t = Train::From(front)) t->ConsistChanged(false);
	if (RoadVehicle *rv = RoadVehicle::From(front)) RoadVehUpdateCache(rv);
	if (Aircraft *a = Aircraft::From(front)) UpdateAircraftCache(a);
}

/** Whether it is one of a company, with parts that an add-on answers for. */
static bool HasAddOn(const Vehicle *front)
{
	if (front->type >= VEH_COMPANY_END) return false;
	while (front != nullptr && GetEngineGRF(front->engine) == nullptr) front = front->Next();
	return front != nullptr;
}

void AskAddOnsAgain()
{
	bool has_new_length = false;
	for (Vehicle *v : Vehicle::Iterate()) {
		// Only the front of each chain goes on, since the call below deals with the whole chain.
		if (v->Previous() != nullptr || !HasAddOn(v)) continue;
		const Train *t = Train::From(v);
		// Read before asking again, which overwrites it: 64 before and 72 after sets the flag.
		const uint16_t length = t == nullptr ? 0 : t->consist_length;
		AskAddOnsAgain(v);
		has_new_length |= t != nullptr && t->consist_length != length;
	}
	// Once, after the loop, when all trains have their new lengths.
	if (has_new_length) CheckTrainsLengths();
}

CommandCost CmdChangeServiceInt(TileIndex, DoCommandFlag flags, const NewServiceInterval &wish)
{
	Vehicle *v = GetOwnPrimary(wish.vehicle);
	// A value out of range is refused, not corrected. If the limit were 800, a wish for 900 would
	// come back as 800, differ and fail.
	if (v == nullptr || wish.interval != GetServiceIntervalClamped(wish.interval, v->owner)) return CMD_ERROR;
	if (flags & DCF_EXECUTE) {
		v->service_interval = wish.interval;
		SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);
	}
	return CommandCost();
}

CommandCost CmdRenameVehicle(TileIndex, DoCommandFlag flags, const NewName &wish)
{
	Vehicle *v = GetOwnPrimary(wish.thing);
	if (v == nullptr) return CMD_ERROR;
	/* A vehicle that takes another's place has its name for a moment. */
	const bool may_repeat = (flags & DCF_REPLACING) != 0;
	const CommandCost allowed =
		may_repeat ? CheckNameLength(wish.name) : CheckNewName<Vehicle>(wish.name, &Vehicle::name);
	if (allowed.Failed() || !(flags & DCF_EXECUTE)) return allowed;

	v->name = wish.name;
	// Lists may be sorted by name, so they have to be sorted again.
	InvalidateWindowClassesData(GetWindowClassForVehicleType(v->type), LIST_SORT);
	MarkWholeScreenDirty();
	return CommandCost();
}

/** What its own type has against starting or stopping a vehicle. */
static CommandCost CheckStartStopByType(const Vehicle *v)
{
	const Train *t = Train::From(v);
	// Only starting needs power; a moving train without any can still be stopped.
	if (t != nullptr && t->IsStopped() && t->consist_power == 0) return CommandCost(TXT_ERROR_TRAIN_HAS_NO_POWER);

	const Aircraft *a = Aircraft::From(v);
	// Relies on the order of the states: all from the first to the last named here count as
	// flight.
	const bool flies = a != nullptr && a->state >= HEADING_START_TAKEOFF && a->state <= HEADING_HELI_END_LANDING;
	return flies && !a->IsCrashed() ? CommandCost(TXT_ERROR_AIRCRAFT_IN_FLIGHT) : CommandCost();
}

/** What its add-on has against it. */
static CommandCost CheckStartStopByAddon(const Vehicle *v)
{
	constexpr uint8_t NOTHING = 0xFF;
	const std::optional<uint16_t> answer = GetVehicleCallback(CBID_VEHICLE_START_STOP_CHECK, 0, 0, v->engine, v);
	// No answer, or a low byte of 0xFF, permits it: 0x12FF passes, while 0x1203 is a refusal and
	// is turned into a text.
	if (!answer.has_value() || GB(*answer, 0, 8) == NOTHING) return CommandCost();
	return RefuseWithAddonText(GetTextOfAnswer(GetEngineGRF(v->engine), answer).value_or(TXT_ERROR_ADDON_REFUSES));
}

CommandCost CmdStartStopVehicle(TileIndex, DoCommandFlag flags, const VehicleToStartStop &order)
{
	Vehicle *v = GetOwnPrimary(order.vehicle);
	if (v == nullptr) return CMD_ERROR;
	const bool replacing = (flags & DCF_REPLACING) != 0;
	CommandCost allowed = CheckStartStopByType(v);
	// `ask_addon` counts only while vehicles are replaced; in other cases the add-on is asked even
	// when it is false.
	if (allowed.Succeeded() && (order.ask_addon || !replacing)) allowed = CheckStartStopByAddon(v);
	if (allowed.Failed() || !(flags & DCF_EXECUTE)) return allowed;

	// Has to be tested before the status flips, as a vehicle just started no longer counts as
	// stopped in the depot.
	if (v->IsStoppedInDepot() && !replacing) {
		DeleteVehicleNews(v->index, static_cast<StringID>(TXT_NEWS_ADVICE_TRAIN_IN_DEPOT + v->type));
	}
	// The command toggles and carries no wanted state, so sending it twice changes nothing in the
	// end.
	v->status ^= VS_STOPPED;
	if (v->type != VEH_TRAIN) v->speed = 0; // trains brake
	v->MarkDirty();
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
	SetWindowDirty(WCL_VEHICLE_DEPOT, v->tile);
	SetWindowClassesDirty(GetWindowClassForVehicleType(v->type));
	return CommandCost();
}

CommandCost CmdMassStartStopVehicle(TileIndex tile, DoCommandFlag flags, const VehiclesToStartStop &order)
{
	VehicleList list;
	if (!order.from_list) {
		BuildDepotVehicleList(order.type, tile, &list);
	} else if (!GenerateVehicleSortList(&list, order.type, _current_company, order.list_id, order.list_kind)) {
		return CMD_ERROR;
	}

	for (const Vehicle *v : list) {
		// As the single command toggles, vehicles already in the wanted state must be left out:
		// with `start` set, only stopped ones go on.
		if (v->IsStopped() != order.start) continue;
		const bool is_inside = v->type == VEH_TRAIN ? v->IsInDepot() : v->IsHidden();
		// Vehicles of a depot must really be inside; those of a list are taken wherever they are.
		if (!order.from_list && !is_inside) continue;
		const VehicleToStartStop one{.vehicle = v->index, .ask_addon = false};
		DoCommand(tile, one, flags, CMD_START_STOP_VEHICLE); // some may refuse
	}
	return CommandCost();
}

CommandCost CmdDepotSellAllVehicles(TileIndex tile, DoCommandFlag flags, const VehiclesInDepot &wish)
{
	const VehicleType type = wish.type;
	VehicleList list;
	BuildDepotVehicleList(type, tile, &list, &list);
	CommandCost cost(EXPENSES_NEW_VEHICLES);
	bool any_sold = false; // perhaps for nothing
	for (const Vehicle *v : list) {
		const VehicleToSell order{.vehicle = v->index, .with_rest = true};
		const CommandCost sold = DoCommand(tile, order, flags, _veh_sell_proc_table[type]);
		any_sold |= sold.Succeeded();
		if (sold.Succeeded()) cost.AddCost(sold);
	}
	// Refused sales are passed over. It fails only when nothing was sold, which includes an empty
	// depot.
	return any_sold ? cost : CMD_ERROR;
}

static bool IsOwnDepot(TileIndex tile)
{
	const bool is_depot = IsRailDepotTile(tile) || IsRoadDepotTile(tile) || IsShipDepotTile(tile) || IsHangar(tile);
	// The owner is read only once the tile is known to be a depot.
	return is_depot && GetTileOwner(tile) == _current_company;
}

CommandCost CmdDepotMassAutoReplace(TileIndex tile, DoCommandFlag flags, const VehiclesInDepot &wish)
{
	const VehicleType type = wish.type;
	if (!IsOwnDepot(tile)) return CMD_ERROR;

	VehicleList list;
	BuildDepotVehicleList(type, tile, &list, &list, true);
	/* Each replacement takes vehicles away. */
	std::vector<VehicleID> numbers;
	// Numbers are kept because pointers in the list would dangle once their vehicles are gone;
	// each number is looked up again before use.
	for (const Vehicle *v : list) numbers.push_back(v->index);

	CommandCost cost(EXPENSES_NEW_VEHICLES);
	CommandCost refusal;
	bool any_replaced = false;
	for (VehicleID number : numbers) {
		const Vehicle *v = Vehicle::GetIfValid(number);
		if (v == nullptr || !v->IsInDepot()) continue;
		const CommandCost replaced = DoCommand(0, OneVehicle{number}, flags, CMD_AUTOREPLACE_VEHICLE);
		any_replaced |= replaced.Succeeded();
		if (replaced.Succeeded()) {
			cost.AddCost(replaced);
		} else if (replaced.GetErrorMessage() != TXT_ERROR_NOTHING_TO_REPLACE) {
			refusal = replaced;
		}
	}
	// One success outweighs all refusals; without any, the last real refusal is reported. If every
	// vehicle merely had nothing to replace, the command succeeds at no cost.
	return refusal.Failed() && !any_replaced ? refusal : cost;
}
