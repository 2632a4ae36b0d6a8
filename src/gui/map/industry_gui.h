/** The windows of industries. */
#pragma once

void ShowIndustryDirectory();
/** Lets the player fund one, or place it in the scenario editor. */
void ShowBuildIndustryWindow();
