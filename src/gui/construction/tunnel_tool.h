/** The tools that build tunnels. */
#pragma once

#include "map/bridge.h"

/** Marks the tunnel that a click would build. */
void MarkTunnelFrom(TileIndex tile, const TunnelToBuild &tunnel);
