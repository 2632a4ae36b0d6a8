/** The window that plants trees. */
#pragma once

void ShowBuildTreesToolbar();
