/**
 * The building site with all that vehicles of the four types go to: depots, stations and waypoints, where the robot can
 * click them.
 */
#pragma once

#include "base/geometry_type.h"
#include "grid/map.h"
#include "vehicle/order.h"
#include "vehicle/vehicle_type.h"
#include "window/window_type.h"

namespace vehicle_site {

constexpr TileIndex At(unsigned x, unsigned y) { return y * 64 + x; }

constexpr TileIndex TRAIN_DEPOT = At(32, 30);
constexpr TileIndex TRAIN_STATION = At(34, 32);
constexpr TileIndex RAIL_WAYPOINT = At(32, 34);
constexpr TileIndex ROAD_DEPOT = At(36, 32);
constexpr TileIndex BUS_STOP = At(32, 36);
constexpr TileIndex TRUCK_STOP = At(34, 36);
constexpr TileIndex AIRPORT = At(36, 36);
constexpr TileIndex DOCK = At(27, 33);
constexpr TileIndex SHIP_DEPOT = At(26, 35);
constexpr TileIndex BUOY = At(28, 36);

/** Where vehicles of a type are bought. */
TileIndex GetDepot(VehicleType type);

/** Builds it all. */
void Build();
/** A stopped vehicle in its depot. */
VehicleID Buy(VehicleType type);
void AddOrder(VehicleID vehicle, const Order &order, int place = -1);
/** Orders of all kinds that it can have. */
void AddAllOrders(VehicleID vehicle);

/** Where a row of the list in an orders or timetable window is on the screen; it is scrolled there. */
Point GetRow(WindowClass cls, VehicleID vehicle, int row);

} // namespace vehicle_site
