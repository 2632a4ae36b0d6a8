/**
 * Windows that show vehicles and engines hear that some have come, gone or taken the place of others.
 */
#pragma once

#include "vehicle/engine_type.h"
#include "vehicle/group_type.h"
#include "vehicle/vehicle_type.h"

struct Vehicle;

/** The local company has more or fewer vehicles of an engine. */
void InvalidateAutoreplaceWindow(EngineID engine);
/** An engine has come or gone for sale. */
void AddRemoveEngineFromAutoreplaceAndBuildWindows(VehicleType type);
/** A vehicle has taken the place of another: windows and views follow the new one. */
void ChangeVehicleViewWindow(VehicleID from, VehicleID to);
void ChangeVehicleViewports(VehicleID from, VehicleID to);
/* A vehicle is about to go: nobody drags or follows it any longer. */
void DeleteDepotHighlightOfVehicle(const Vehicle *v);
void DeleteGroupHighlightOfVehicle(const Vehicle *v);
void StopGlobalFollowVehicle(const Vehicle *v);
