/** The tools that build roads and tramways. */
#pragma once

#include "road/road_type.h"

void ShowBuildRoadToolbar(RoadType roadtype);
/** That of the scenario editor. */
void ShowBuildRoadScenToolbar();
