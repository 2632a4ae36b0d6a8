/**
 * The windows with a vehicle's orders and its timetable.
 */
#pragma once

struct Order;
struct Vehicle;

void ShowOrdersWindow(const Vehicle *v);
void ShowTimetableWindow(const Vehicle *v);

/** An order in a line: its number from `left` on, its text from `middle` on. */
void DrawOrderString(const Vehicle *v, const Order *order, int order_index, int y, bool selected, bool timetable,
	int left, int middle, int right);
/** Sets two text parameters to a time as the player wants it: the unit, and how many of it. */
void SetTimetableParams(int unit_param, int number_param, int ticks);
