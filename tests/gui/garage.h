/**
 * A depot on the building site, and vehicles in it.
 */
#pragma once

#include "grid/map.h"
#include "vehicle/engine_type.h"
#include "vehicle/vehicle.h"

struct Garage {
	/** Every model of the climate is for sale. */
	explicit Garage(VehicleType type);

	/** A usual model of the type, with its name. A train has two wagons. */
	Vehicle *Buy() const;
	Vehicle *Buy(EngineID engine) const;
	void Sell(const Vehicle *v) const;

	VehicleType type;
	TileIndex depot = 34 * 64 + 36;
};
