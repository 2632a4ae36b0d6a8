/**
 * Vehicles that come to station tiles; the procedure table of these tiles names this.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"

struct Vehicle;

uint32_t VehicleEnter_Station(Vehicle *v, TileIndex tile, int x, int y);
