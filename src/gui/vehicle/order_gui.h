/**
 * The windows with a vehicle's orders and its timetable.
 */
#pragma once

#include "window/row.h"

struct Order;
struct Vehicle;

void ShowOrdersWindow(const Vehicle *v);
void ShowTimetableWindow(const Vehicle *v);

/** Room at the beginning of a list's rows, for the numbers of a vehicle's orders. */
int GetOrderNumberWidth(const Vehicle *v);
/** An order in its row: its number, and behind that its text. */
void DrawOrderString(RowRect r, const Vehicle *v, const Order *order, int order_index, bool selected, bool timetable);
/** Sets two text parameters to a time as the player wants it: the unit, and how many of it. */
void SetTimetableParams(int unit_param, int number_param, int ticks);
