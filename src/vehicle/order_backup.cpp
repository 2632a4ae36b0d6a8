/** What a vehicle that is sold leaves to the next one built in its depot. */
#include "vehicle/order.h"

BackuppedOrders _backup_orders_data;
TileIndex _backup_orders_tile = 0;
