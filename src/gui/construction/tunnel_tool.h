/** The tools that build tunnels. */
#pragma once

#include "command/command_type.h"
#include "map/bridge.h"
#include "viewport/tilehighlight.h"

/** Marks the tunnel that a click would build. */
void MarkTunnelFrom(TileIndex tile, const TunnelToBuild &tunnel);
/** Both kinds of tunnels are heard, or show where they could not end; `tool` has built this one. */
void AfterTunnel(const CommandCost &result, TileIndex tile, PlaceProc *tool);
