/**
 * Orders of old savegames, which had no lists.
 *
 * All orders of a vehicle stood one after the other, and an empty one ended them. The vehicle knew the first one, and
 * who shared its orders knew the same. `LinkVehicles` makes lists of them.
 */
#pragma once

#include "vehicle/order.h"

/** The first order of a vehicle that has no list. */
Order *&OldFirstOrder(Vehicle *v);
/** For a new file: nobody has orders. */
void ForgetOldFirstOrders();

/** An order of 16 bits: its type in bits 0-3, flags in 4-7, and where it leads. */
Order UnpackOldOrder(uint16_t packed);
/** Puts an order into its place, behind the one before it; the place of an empty one stays free. */
void PlaceOldOrder(unsigned place, const Order &order);
