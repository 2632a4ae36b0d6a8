/** The windows of towns. */
#pragma once

#include "town/town_type.h"

void ShowTownDirectory();
void ShowFoundTownWindow();
void ShowTownAuthorityWindow(TownID town);
