/**
 * Vehicles at stations and in depots.
 */
#pragma once

#include <cstdint>

#include "base/strings_type.h"
#include "command/command_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/order_type.h"
#include "vehicle/vehiclelist.h"

struct Station;
struct Vehicle;

/** A vehicle is in a depot with all its parts: it is serviced and follows its depot order. */
void VehicleEnterDepot(Vehicle *v);
void VehicleServiceInDepot(Vehicle *v);
/** Keeps a vehicle in the depot until the end of the tick, when it may be replaced. */
void VehicleEnteredDepotThisTick(Vehicle *v);
/** Whether such a vehicle goes on by itself after that. */
void SetRestartAfterAutoreplace(const Vehicle *v, bool restart);
/** A command has brought a vehicle there, as when a train turns round in the door: no end of a tick restarts it. */
void GoOnBetweenTicks(Vehicle *v);

/** A vehicle that was told of the nearest depot, or hangar, turns there at once. */
void TurnTowardsDepot(Vehicle *v, DestinationID destination, bool reverse);

/** How full a whole vehicle is; `colour`, if given, receives the text that shows it. */
uint8_t CalcPercentVehicleFilled(const Vehicle *front, StringID *colour);
bool CanVehicleUseStation(EngineID engine, const Station *st);
bool CanVehicleUseStation(const Vehicle *v, const Station *st);
