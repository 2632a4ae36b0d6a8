/**
 * A look at later orders: a path that reaches the current destination may have to lead on.
 *
 * Invariant: afterwards the train follows its order as before.
 */
#pragma once

#include "vehicle/order.h"
#include "vehicle/train/train.h"

class VehicleOrderSaver {
public:
	explicit VehicleOrderSaver(Train *v);
	~VehicleOrderSaver();
	VehicleOrderSaver(const VehicleOrderSaver &) = delete;
	VehicleOrderSaver &operator=(const VehicleOrderSaver &) = delete;

	/** Makes the next order current that leads somewhere; false when there is none. */
	bool SwitchToNextOrder(bool skip_first);

private:
	bool Follow(const Order &order);

	Train *v;
	Order current_order;
	TileIndex dest_tile;
	StationID last_station;
	VehicleOrderID current_order_index;
	VehicleOrderID index;      ///< of the order that is looked at
	bool misses_depot = false; ///< there is none ahead; all orders to the nearest one lead nowhere
};
