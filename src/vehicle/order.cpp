/** The pools of orders and of their lists. */
#include "vehicle/order.h"

OrderPool _order_pool("Order");
OrderListPool _orderlist_pool("OrderList");

BackuppedOrders _backup_orders_data;
TileIndex _backup_orders_tile = 0;

void InitializeOrders()
{
	_order_pool.CleanPool();
	_orderlist_pool.CleanPool();
	_backup_orders_tile = 0;
}
