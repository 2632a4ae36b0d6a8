/**
 * What the sources of aircraft share, and nobody else needs.
 */
#pragma once

#include "vehicle/vehicle_type.h"

class AirportFTAClass;
struct Aircraft;
struct Station;

/** The ways at the airport it flies to; the circle for those that have none. */
const AirportFTAClass &GetWays(const Aircraft *v);
/** Whether aircraft can be serviced at a station. */
bool HasHangar(const Station *st);

/** As its owner would; false when there is no hangar for it. */
bool SendToHangar(Aircraft *v, DepotCommand command);

/** The aircraft has reached its position: it looks for the next one. */
void LeavePosition(Aircraft *v);

/** Moves an aircraft one step on its way. */
void FlyOneStep(Aircraft *v);

void CrashAirplane(Aircraft *v);
/** A wreck burns; false when it has vanished. */
bool HandleCrashedAircraft(Aircraft *v);
