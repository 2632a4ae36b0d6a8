/**
 * Stand-ins for what the change of a setting sets off: there is nothing to find out anew.
 */
#include "program/stand_in.h"
#include "station/station.h"
#include "town/town_func.h"
#include "vehicle/train/train.h"

STAND_IN void UpdateAllTownVirtCoords() {}
STAND_IN void Station::RecomputeIndustriesNearForAll() {}

STAND_IN void Train::ConsistChanged(bool) {}
STAND_IN void Train::CargoChanged() {}
STAND_IN void Train::UpdateAcceleration() {}
STAND_IN int Train::GetCurveSpeedLimit() const { return 0; }
