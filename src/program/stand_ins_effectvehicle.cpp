/**
 * Stand-ins for smoke, sparks and the like.
 */
#include "program/stand_in.h"
#include "vehicle/effectvehicle.h"

// Creates no effect vehicle: all three ways to ask for one return null, so a caller has to check
// the pointer before it uses the effect.
STAND_IN EffectVehicle *CreateEffectVehicle(int, int, int, EffectVehicleType) { return nullptr; }
STAND_IN EffectVehicle *CreateEffectVehicleAbove(int, int, int, EffectVehicleType) { return nullptr; }
STAND_IN EffectVehicle *CreateEffectVehicleRel(const Vehicle *, int, int, int, EffectVehicleType) { return nullptr; }
STAND_IN void EffectVehicle::UpdateDeltaXY(Direction) {}
STAND_IN bool EffectVehicle::Tick() { return true; }
