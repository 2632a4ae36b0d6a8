/** The tools that build airports. */
#pragma once

void ShowBuildAirToolbar();
