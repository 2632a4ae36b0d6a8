/**
 * The window in which the player picks a date.
 */
#pragma once

#include "base/date_type.h"

struct Window;

using SetDateCallback = void(const Window *parent, Date date);

/** `initial_date` 0 is today. */
void ShowSetDateWindow(
	Window *parent, int window_number, Date initial_date, Year min_year, Year max_year, SetDateCallback *callback);
