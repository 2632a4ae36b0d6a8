/** The tools that build on water. */
#pragma once

void ShowBuildDocksToolbar();
/** That of the scenario editor. */
void ShowBuildDocksScenToolbar();
