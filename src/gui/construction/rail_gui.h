/**
 * The tools that lay rails.
 */
#pragma once

#include "rail/rail_type.h"

/** Opens the toolbar of a rail type, with one of its buttons pressed unless that is -1. */
void ShowBuildRailToolbar(RailType railtype, int button = -1);
/** The button of the tool that finds its direction by itself. */
constexpr int RAIL_BUTTON_AUTORAIL = 4;
