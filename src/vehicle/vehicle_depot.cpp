/**
 * Vehicles and depots: how they are sent there, and what happens to them inside.
 */
#include "catalogue/texts/error.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/news.h"
#include "command/outside.h"
#include "command/script_event.h"
#include "newgrf/vehicles.h"
#include "pathfinder/pathfinder.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "settings/client_settings.h"
#include "station/airport.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehiclelist.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"

// Sends vehicles to depots and does what is due when they arrive. SendToDepotByCommand takes one
// vehicle or a whole list; for a list it runs one command per vehicle. Vehicle::SendToDepot finds
// a depot and writes it into current_order, or changes that order if the vehicle is already on its
// way. On arrival, VehicleEnterDepot does the work of the type, stops, hides and services the
// vehicle, and then has FulfilDepotOrder act on current_order. That order is thus the link between
// sending and arriving.
static void TrainEntersDepot(Train *t)
{
	SetDepotReservation(t->tile, false);
	// The tile looks different only to a player who has reservations shown, so the others are
	// spared the redraw.
	if (_settings_client.gui.show_track_reservation) MarkTileDirtyByTile(t->tile);
	UpdateSignalsOnSegment(t->tile, INVALID_DIAGDIR, t->owner);
	t->rail_flags &= ~TF_REVERSE_TOGGLE;
	t->wait_ticks = 0;
	t->proceed_mode = TPM_NONE;
	t->ConsistChanged(true);
}

static void ShipEntersDepot(Ship *ship)
{
	ship->ship_state = TRACK_BIT_DEPOT;
	ship->UpdateViewport(true, true);
}

/** What only its own type does there. */
static void EnterDepotByType(Vehicle *v)
{
	// From gives null for a vehicle of another type, so at most one of the three branches runs.
	// Road vehicles have nothing of their own to do.
	if (Train *t = Train::From(v)) TrainEntersDepot(t);
	if (Ship *ship = Ship::From(v)) ShipEntersDepot(ship);
	if (Aircraft *a = Aircraft::From(v)) HandleAircraftEnterHangar(a);
}

/** Whether this is where an order of its list leads, whichever depot it says. */
static bool IsInOrderedDepot(const Vehicle *v, const Order &order)
{
	// Looks up the list entry by the current index, so this must be asked before
	// IncrementOrderIndex moves on.
	const Order *real_order = v->GetOrder(v->current_order_index);
	const bool is_listed = (order.GetDepotOrderType() & ODTF_PART_OF_ORDERS) != 0;
	if (!is_listed || real_order == nullptr || (real_order->GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0)
		return true;
	// The order of an aircraft names a station, not a tile, so the station around the hangar is
	// compared.
	return v->type == VEH_AIRCRAFT ? order.dest == GetStationIndex(v->tile) : v->dest_tile == v->tile;
}

/** The refit that an order asks for; without it the vehicle doesn't go on. */
static void RefitByOrder(Vehicle *v, const Order &order)
{
	// The refit is done in the name of the owner, whoever is acting at the moment.
	const ActAs owner(v->owner);
	const VehicleRefit refit{.vehicle = v->index, .cargo = order.refit_cargo, .subtype = order.refit_subtype};
	const CommandCost result = DoCommand(v->tile, refit, DCF_EXECUTE, _veh_refit_proc_table[v->type]);
	const bool is_local = v->owner == _local_company;
	if (result.Failed()) {
		SetRestartAfterAutoreplace(v, false);
		if (!is_local) return;
		SetDParam(0, v->index);
		AddVehicleNewsItem(TXT_NEWS_ADVICE_REFIT_FAILED, NEWS_SUB_ADVICE, v->index);
	} else if (result.GetCost() != 0) {
		// The yearly profit is kept in 256ths: a refit for 500 takes 128000 off it. A refit that
		// costs nothing skips this and the animation.
		v->profit_this_year -= result.GetCost() * 256;
		if (is_local) ShowCostOrIncomeAnimation(v->x_pos, v->y_pos, v->z_pos, result.GetCost());
	}
}

static void WaitInDepot(Vehicle *v)
{
	SetRestartAfterAutoreplace(v, false);
	if (v->owner == _local_company) {
		SetDParam(0, v->index);
		// The type is added to the text for trains, so the texts for the other types must follow
		// it in the order of VehicleType.
		AddVehicleNewsItem(static_cast<StringID>(TXT_NEWS_ADVICE_TRAIN_IN_DEPOT + v->type), NEWS_SUB_ADVICE, v->index);
	}
	SendScriptEvent(v->owner, {.type = AI_ET_VEHICLE_WAITING_IN_DEPOT, .vehicle = v->index});
}

static void FulfilDepotOrder(Vehicle *v)
{
	// A copy is needed because the next line overwrites current_order, while the steps below still
	// read the old order.
	const Order order = v->current_order;
	v->current_order.MakeDummy();
	// The index isn't moved here, so the list entry still stands and the vehicle can head for its
	// real depot.
	if (!IsInOrderedDepot(v, order)) return; // only passing through: it goes on to the right one

	if (order.IsRefit()) RefitByOrder(v, order);
	if ((order.GetDepotOrderType() & ODTF_PART_OF_ORDERS) != 0) {
		// The timetable is updated while the index still points to this order; the index moves on
		// after that.
		UpdateVehicleTimetable(v, true);
		v->IncrementOrderIndex();
	}
	if ((order.GetDepotActionType() & ODAF_HALT) != 0) WaitInDepot(v);
}

void VehicleEnterDepot(Vehicle *v)
{
	SetWindowClassesDirty(GetWindowClassForVehicleType(v->type));
	EnterDepotByType(v);
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	if (v->type != VEH_TRAIN) InvalidateWindowData(WCL_VEHICLE_DEPOT, v->tile);
	SetWindowDirty(WCL_VEHICLE_DEPOT, v->tile);

	v->status |= VS_HIDDEN;
	v->speed = 0;
	// Service comes before the order is looked at, so a vehicle that is only passing through gets
	// it too.
	VehicleServiceInDepot(v);
	TriggerVehicle(v, VEHICLE_TRIGGER_DEPOT); // and it waits for the end of the tick
	if (v->current_order.IsType(OT_GOTO_DEPOT)) FulfilDepotOrder(v);
	GoOnBetweenTicks(v);
}

/** An order to the nearest depot names none as long as none is found. */
static bool GoesToDepot(const Vehicle *v)
{
	const Order &order = v->current_order;
	return order.IsType(OT_GOTO_DEPOT) && (order.GetDepotActionType() & ODAF_NEAREST_DEPOT) == 0;
}

/** A vehicle that already goes to a depot is told to do something else there, or not to go. */
static CommandCost ChangeDepotOrder(Vehicle *v, DoCommandFlag flags, DepotCommand command)
{
	Order &order = v->current_order;
	const bool halts = (order.GetDepotActionType() & ODAF_HALT) != 0;
	const bool only_service = (command & DEPOT_COMMAND_SERVICE) != 0;
	// True when the new command differs from the present order. A vehicle that is to halt and is
	// now asked for service only has true == true, so its order is changed; asked to halt once
	// more it has false == true, so its order is cancelled.
	const bool is_other_wish = only_service == halts;
	// Repeating the same wish normally cancels the trip. With this flag it fails instead, and the
	// vehicle stays on its way.
	if (!is_other_wish && (command & DEPOT_COMMAND_DONT_CANCEL) != 0) return CMD_ERROR;
	if ((flags & DCF_EXECUTE) == 0) return CommandCost();

	if (is_other_wish) {
		// As a manual order it no longer belongs to the list, so on arrival FulfilDepotOrder
		// leaves the order index and the timetable alone.
		order.SetDepotOrderType(ODTF_MANUAL);
		order.SetDepotActionType(only_service ? ODAF_SERVICE_ONLY : ODAF_HALT);
	} else {
		// Without this step the index would still point to the depot order that was just
		// cancelled.
		if ((order.GetDepotOrderType() & ODTF_PART_OF_ORDERS) != 0) v->IncrementOrderIndex();
		order.MakeDummy();
	}
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
	return CommandCost();
}

void TurnTowardsDepot(Vehicle *v, DestinationID destination, bool reverse)
{
	if (v->type == VEH_TRAIN && reverse) {
		const ActAs owner(v->owner);
		DoCommand(v->tile, TrainToTurn{.vehicle = v->index}, DCF_EXECUTE, CMD_REVERSE_TRAIN_DIRECTION);
	}
	Aircraft *a = Aircraft::From(v);
	// An aircraft in flight needs a new course only if it was heading for another airport.
	if (a != nullptr && a->state == HEADING_FLYING && a->target_airport != destination) {
		AircraftNextAirportPos_and_Order(a);
	}
}

CommandCost Vehicle::SendToDepot(DoCommandFlag flags, DepotCommand command)
{
	// Indexed by vehicle type, so the texts must keep the order of VehicleType.
	static constexpr StringID NO_DEPOT[VEH_COMPANY_END] = {
		TXT_ERROR_NO_ROUTE_TO_DEPOT,
		TXT_ERROR_NO_DEPOT_NEARBY,
		TXT_ERROR_NO_DEPOT_NEARBY,
		TXT_ERROR_CANT_SEND_AIRCRAFT_TO_DEPOT,
	};
	if (!this->IsPrimaryVehicle() || this->owner != _current_company) return CMD_ERROR;
	if (this->IsCrashed() || this->IsStoppedInDepot()) return CMD_ERROR;
	if (GoesToDepot(this)) return ChangeDepotOrder(this, flags, command);

	TileIndex location;
	DestinationID destination;
	bool reverse = false; // ships and road vehicles leave it alone
	// The search comes before the test run ends, so a test already reports that no depot can be
	// reached.
	if (!this->FindClosestDepot(&location, &destination, &reverse)) return CommandCost(NO_DEPOT[this->type]);
	if ((flags & DCF_EXECUTE) == 0) return CommandCost();

	// Must come before the order is replaced: LeaveStation reads the loading order, and it takes
	// the vehicle off the station's loading list.
	if (this->current_order.IsType(OT_LOADING)) this->LeaveStation();
	this->dest_tile = location;
	this->current_order.MakeGoToDepot(destination, ODTF_MANUAL);
	if ((command & DEPOT_COMMAND_SERVICE) == 0) this->current_order.SetDepotActionType(ODAF_HALT);
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, this->index, VVW_START_STOP);

	TurnTowardsDepot(this, destination, reverse);
	return CommandCost();
}

/** Whoever already goes there goes on. */
static CommandCost SendAllVehiclesToDepot(VehicleType type, DoCommandFlag flags, const VehicleToDepot &order)
{
	VehicleList list;
	if (!GenerateVehicleSortList(&list, type, _current_company, order.id, order.list_kind)) return CMD_ERROR;

	const UnchangedRoads roads;
	// Only the service flag is passed on. With the flag for mass sending, each single command
	// would take its vehicle's index for a list and start over.
	const DepotCommand command = DEPOT_COMMAND_DONT_CANCEL | (order.command & DEPOT_COMMAND_SERVICE);
	for (const Vehicle *v : list) {
		const CommandCost result =
			DoCommand(v->tile, VehicleToDepot{v->index, command}, flags, _send_to_depot_proc_table[type]);
		/* A test only asks whether somebody goes. */
		if (result.Succeeded() && (flags & DCF_EXECUTE) == 0) return CommandCost();
	}
	// An executed command succeeds even if some vehicles couldn't go; a test that gets here found
	// none that can.
	return (flags & DCF_EXECUTE) != 0 ? CommandCost() : CMD_ERROR;
}

CommandCost SendToDepotByCommand(VehicleType type, DoCommandFlag flags, const VehicleToDepot &order)
{
	// This flag decides what the id means: a list with it, a vehicle without it.
	if ((order.command & DEPOT_COMMAND_MASS_SEND) != 0) return SendAllVehiclesToDepot(type, flags, order);
	Vehicle *v = Vehicle::GetIfValid(order.id);
	return v == nullptr || v->type != type ? CMD_ERROR : v->SendToDepot(flags, order.command);
}
