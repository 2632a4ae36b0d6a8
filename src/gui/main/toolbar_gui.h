/**
 * The toolbars of the game and of the scenario editor, and the tools that begin there.
 */
#pragma once

#include "rail/rail_type.h"
#include "road/road_type.h"

/** Opens the toolbar that belongs to what is played. */
void AllocateToolbar();

/** Takes the tool that puts up signs, or puts it away. */
void SelectSignTool();

extern RailType _last_built_railtype; ///< what the toolbar offers first
extern RoadType _last_built_roadtype;
