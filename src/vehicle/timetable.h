/**
 * Timetables: how long vehicles should travel and wait for each order.
 */
#pragma once

#include <cstdint>

#include "vehicle/order_type.h"

struct Vehicle;

/** Sets a time of an existing order, for all that share it: of travelling, or else of waiting. */
void ChangeTimetable(Vehicle *v, VehicleOrderID order_number, uint16_t time, bool is_journey);
/** A vehicle begins another list: it is neither early nor late there, and measures no times until it is told to. */
void ForgetTimetable(Vehicle *v);
