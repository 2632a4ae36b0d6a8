/** What the waterways toolbar shares with its pickers. */
#pragma once

#include "grid/direction_type.h"
#include "grid/tile_type.h"

struct ConstructionToolbar;

extern Axis _ship_depot_direction;

/* What the tools do where the map is clicked, and the windows that they open. */

void PlaceDocks_Depot(TileIndex tile);
void ShowShipDepotPicker(ConstructionToolbar *toolbar);
void PlaceDocks_Dock(TileIndex tile);
void ShowDockPicker(ConstructionToolbar *toolbar);

/** The tile that a dock on a coast reaches; the coast itself where none can stand. */
TileIndex GetWaterEndOfDock(TileIndex coast);
