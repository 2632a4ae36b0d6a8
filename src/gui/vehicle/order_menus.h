/**
 * The menus below the buttons of the orders window. An entry's place is the value that it stands for.
 */
#pragma once

#include <span>

#include "base/strings_type.h"
#include "vehicle/vehicle_type.h"

struct Order;
struct Window;

/* What a jump can depend on. */
extern const std::span<const StringID> _order_conditional_variable;
extern const std::span<const StringID> _order_conditional_condition;

/** The ways to a new order. */
enum GoToMenu { GO_TO, GO_TO_NEAREST_DEPOT, GO_TO_JUMP };
void ShowGoToMenu(Window *w, VehicleType type);

/** The menu of a button that changes an order. */
void ShowOrderMenu(Window *w, int widget, const Order &order);
