/**
 * Stand-ins for orders: nobody has any.
 */
#include "program/stand_in.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"

STAND_IN void RemoveOrderFromAllVehicles(OrderType, DestinationID) {}
STAND_IN void DeleteVehicleOrders(Vehicle *, bool) {}
STAND_IN void InvalidateVehicleOrder(const Vehicle *, int) {}
STAND_IN void OrderList::Initialize(Order *, Vehicle *v)
{
	this->num_vehicles = 1;
	this->first_shared = v;
}
STAND_IN void OrderList::RemoveVehicle(Vehicle *v)
{
	this->num_vehicles--;
	if (v == this->first_shared) this->first_shared = v->NextShared();
}
