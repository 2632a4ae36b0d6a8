/**
 * The choice among bridges.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "map/bridge_map.h"
#include "window/sortlist.h"

/* What players chose last. */
extern BridgeType _last_railbridge_type;
extern BridgeType _last_roadbridge_type;
extern ListSorting _last_bridge_sorting;

/** Lets the player choose, or builds the same as last time. `type` is a rail type, or a set of road types. */
void ShowBuildBridgeWindow(TileIndex start, TileIndex end, TransportType transport, uint8_t type);
