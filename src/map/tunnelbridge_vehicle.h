/**
 * Vehicles that come to the heads of tunnels and bridges.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"

struct Vehicle;

/** The tile type's procedure: lets vehicles into tunnels and onto bridges, and out again. */
uint32_t VehicleEnter_TunnelBridge(Vehicle *v, TileIndex tile, int x, int y);

/** Whether a vehicle in the wormhole is between the two heads, where it can come out again. */
bool IsBetweenHeads(const Vehicle *v);
