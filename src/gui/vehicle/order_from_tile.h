/**
 * What a player means who gives an order by a click on the map.
 */
#pragma once

#include "grid/tile_type.h"

struct Order;
struct Vehicle;

/** The order that leads a vehicle to a clicked tile; of type OT_NOTHING where it has nothing to do. */
Order GetOrderFromTile(const Vehicle *v, TileIndex tile);
/** An order to whichever depot or hangar is nearest. */
Order GetOrderToNearestDepot(const Vehicle *v);
