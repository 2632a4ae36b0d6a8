/**
 * Lists that show what is there at the moment when a script makes them. They are empty when the argument means nothing
 * that the script may know of.
 */
#pragma once

#include <cstdint>

#include "ai/api/ai_list.h"
#include "cargo/cargo_type.h"
#include "grid/tile_type.h"
#include "industry/industry_type.h"
#include "station/station_type.h"
#include "vehicle/group_type.h"
#include "vehicle/vehicle_type.h"

/** The bridge types that can be built now. */
void AIBridgeList(AIAbstractList &list);
/** The bridge types that can be built now with so many tiles, both ramps included. */
void AIBridgeList_Length(AIAbstractList &list, uint32_t length);
/** All cargos. */
void AICargoList(AIAbstractList &list);
/** The cargos that an industry accepts. */
void AICargoList_IndustryAccepting(AIAbstractList &list, IndustryID industry);
/** The cargos that an industry produces. */
void AICargoList_IndustryProducing(AIAbstractList &list, IndustryID industry);
/** The tiles of the company's depots, or of its hangars: one of the `TRANSPORT_` constants of `AITile`. */
void AIDepotList(AIAbstractList &list, int32_t transport_type);
/** The engines that the company can buy: one of the `VT_` constants of `AIVehicle`. */
void AIEngineList(AIAbstractList &list, int32_t vehicle_type);
/** The company's groups of vehicles. */
void AIGroupList(AIAbstractList &list);
/** All industries. */
void AIIndustryList(AIAbstractList &list);
/** The industries that accept a cargo. */
void AIIndustryList_CargoAccepting(AIAbstractList &list, CargoID cargo);
/** The industries that produce a cargo. */
void AIIndustryList_CargoProducing(AIAbstractList &list, CargoID cargo);
/** All types of industries in this climate. */
void AIIndustryTypeList(AIAbstractList &list);
/** The rail types that the company can build. */
void AIRailTypeList(AIAbstractList &list);
/** The company's signs. */
void AISignList(AIAbstractList &list);
/** The company's stations that have at least one of some parts: the `STATION_` constants of `AIStation`, added up. */
void AIStationList(AIAbstractList &list, int32_t station_types);
/** The stations in a vehicle's orders. */
void AIStationList_Vehicle(AIAbstractList &list, VehicleID vehicle);
/** All subsidies, on offer or awarded. */
void AISubsidyList(AIAbstractList &list);
/** All towns. */
void AITownList(AIAbstractList &list);
/** The company's vehicles. */
void AIVehicleList(AIAbstractList &list);
/** The company's vehicles of a type that are in no group: one of the `VT_` constants of `AIVehicle`. */
void AIVehicleList_DefaultGroup(AIAbstractList &list, int32_t vehicle_type);
/** The company's vehicles with orders to the depot on a tile, or to the hangars of the airport there. */
void AIVehicleList_Depot(AIAbstractList &list, TileIndex tile);
/** The vehicles of a group. */
void AIVehicleList_Group(AIAbstractList &list, GroupID group);
/** The vehicles that share their orders with a vehicle, and that one itself. */
void AIVehicleList_SharedOrders(AIAbstractList &list, VehicleID vehicle);
/** The company's vehicles with orders to a station or waypoint. */
void AIVehicleList_Station(AIAbstractList &list, StationID station);
/** The waypoints and buoys that the company can use: the `WAYPOINT_` constants of `AIWaypoint`, added up. */
void AIWaypointList(AIAbstractList &list, int32_t waypoint_types);
/** The waypoints and buoys in a vehicle's orders. */
void AIWaypointList_Vehicle(AIAbstractList &list, VehicleID vehicle);
