/**
 * Stand-ins for what views ask of vehicles and windows: there are none.
 */
#include "program/stand_in.h"
#include "viewport/scene.h"

STAND_IN void ViewportAddVehicles(DrawPixelInfo *) {}
STAND_IN Vehicle *CheckClickOnVehicle(const ViewPort *, int, int) { return nullptr; }
