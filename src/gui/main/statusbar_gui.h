/**
 * The bar at the lower edge: date, news, money.
 */
#pragma once

#include "window/statusbar_type.h"

void ShowStatusBar();
/** Whether news still run through it. */
bool IsNewsTickerShown();
