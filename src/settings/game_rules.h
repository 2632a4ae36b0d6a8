/**
 * Settings of the running game that rules ask all over the world.
 *
 * Who needs no other one does without `game_settings.h`, and isn't compiled again whenever a setting is added.
 */
#pragma once

#include "settings/climate_type.h"

Climate GetClimate();
/** Whether land may reach the edges of the map. Then the first column and row are void, too; else they are sea. */
bool HasFreeformEdges();
/** Whether foundations carry what stands on slopes. */
bool CanBuildOnSlopes();
/** Whether land may be reshaped under what stands on it. */
bool AllowsAutoslope();
