/**
 * Stand-ins for orders: nobody has any.
 */
#include "program/stand_in.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"

// Keeps just enough of orders for vehicles to run without a schedule: single orders can be made
// and the count of sharing vehicles is kept, but lookups find no order and nothing is deleted.
STAND_IN void RemoveOrderFromAllVehicles(OrderType, DestinationID) {}
STAND_IN void DeleteVehicleOrders(Vehicle *, bool) {}
STAND_IN void InvalidateVehicleOrder(const Vehicle *, int) {}
STAND_IN void OrderList::Initialize(Order *, Vehicle *v)
{
	// The list starts with v as its only vehicle; the order passed in is not stored.
	this->num_vehicles = 1;
	this->first_shared = v;
}
STAND_IN void OrderList::RemoveVehicle(Vehicle *v)
{
	this->num_vehicles--;
	// The head moves on through v's own link, so v must still be linked to the next vehicle when
	// this is called.
	if (v == this->first_shared) this->first_shared = v->NextShared();
}
STAND_IN void Order::MakeGoToDepot(DestinationID destination, OrderDepotTypeFlags order, OrderNonStopFlags non_stop,
	OrderDepotActionFlags action, CargoID cargo, uint8_t subtype)
{
	// The non-stop flags share a byte with the type, from bit 6 up: a value of 1 adds 64.
	this->type = OT_GOTO_DEPOT | non_stop << 6;
	// The action sits above the lower four bits: order 2 with action 1 gives 2 + 16 = 18.
	this->flags = order | action << 4;
	this->dest = destination;
	this->refit_cargo = cargo;
	this->refit_subtype = subtype;
}
STAND_IN void Order::MakeLoading(bool ordered)
{
	this->type = OT_LOADING;
	// A stop that was ordered keeps its flags, as loading still needs them; otherwise old ones
	// must not linger.
	if (!ordered) this->flags = 0;
}
STAND_IN void Order::MakeLeaveStation()
{
	this->type = OT_LEAVESTATION;
	this->flags = 0;
}
STAND_IN void Order::MakeDummy()
{
	this->type = OT_DUMMY;
	this->flags = 0;
}
STAND_IN Order *OrderList::GetOrderAt(int) const { return nullptr; }
STAND_IN void Vehicle::IncrementOrderIndex() {}
STAND_IN bool VehicleHasDepotOrders(const Vehicle *) { return false; }
STAND_IN void UpdateVehicleTimetable(Vehicle *, bool) {}
STAND_IN uint16_t GetServiceIntervalClamped(unsigned interval, CompanyID) { return interval; }
STAND_IN bool Order::ShouldStopAtStation(const Vehicle *, StationID) const { return false; }
