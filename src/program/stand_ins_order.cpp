/**
 * Stand-ins for orders: nobody has any.
 */
#include "program/stand_in.h"
#include "vehicle/order.h"

STAND_IN void RemoveOrderFromAllVehicles(OrderType, DestinationID) {}
