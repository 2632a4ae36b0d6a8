/**
 * Articulated vehicles: add-ons hang further parts on an engine, which are bought and sold with it.
 */
#pragma once

#include "cargo/cargo_type.h"

struct Vehicle;

/** The next part that came with a vehicle, or null. */
const Vehicle *GetNextArticulatedPart(const Vehicle *v);

/** Builds the parts that an add-on hangs on a new front. */
void AddArticulatedParts(Vehicle *first);
/** Reports an add-on whose parts are not what it announced. */
void CheckConsistencyOfArticulatedVehicle(const Vehicle *v);
/** Whether the parts carry more than one cargo; `cargo_type`, if given, receives a single one. */
bool IsArticulatedVehicleCarryingDifferentCargos(const Vehicle *v, CargoID *cargo_type);
