/**
 * Stand-ins for the windows of vehicles: nothing opens.
 */
#include "command/clicked.h"
#include "gui/vehicle/order_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "newgrf/loaded.h"
#include "program/stand_in.h"
#include "vehicle/vehicle_windows.h"

// Requests to open, refresh or resize windows for vehicles end here without effect. Arguments are
// ignored and no state changes, so callers may make these calls in whatever order they like.
STAND_IN void ShowReplaceGroupVehicleWindow(GroupID, VehicleType) {}
STAND_IN void ShowDepotWindow(TileIndex, VehicleType) {}
STAND_IN void InvalidateAutoreplaceWindow(EngineID, GroupID) {}
STAND_IN void AddRemoveEngineFromAutoreplaceAndBuildWindows(VehicleType) {}
STAND_IN void DeleteDepotHighlightOfVehicle(const Vehicle *) {}
STAND_IN void InitDepotWindowBlockSizes() {}
