/** The windows of towns. */
#pragma once

#include "town/town_type.h"

constexpr uint16_t TOWN_NAME_WIDTH = 130; ///< pixels that a typed name takes at most

void ShowTownDirectory();
void ShowFoundTownWindow();
void ShowTownAuthorityWindow(TownID town);
