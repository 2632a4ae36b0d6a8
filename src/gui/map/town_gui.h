/** The windows of towns. */
#pragma once

void ShowTownDirectory();
void ShowFoundTownWindow();
