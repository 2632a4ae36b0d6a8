/**
 * What a player means who gives an order by a click on the map.
 */
#pragma once

#include "grid/tile_type.h"

struct BaseStation;
struct Order;
struct Vehicle;

/** The order that leads a vehicle to a clicked tile; of type OT_NOTHING where it has nothing to do. */
Order GetOrderFromTile(const Vehicle *v, TileIndex tile);
/** The same for a station or waypoint. */
Order GetOrderToStation(const Vehicle *v, const BaseStation &st);
/** An order to whichever depot or hangar is nearest. */
Order GetOrderToNearestDepot(const Vehicle *v);
