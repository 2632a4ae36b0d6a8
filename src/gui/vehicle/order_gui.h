/**
 * The windows with a vehicle's orders and its timetable.
 */
#pragma once

#include "base/strings_type.h"

struct Order;
struct Vehicle;

void ShowOrdersWindow(const Vehicle *v);
void ShowTimetableWindow(const Vehicle *v);

/* Lists of orders: numbers stand from `left` on, texts from `middle` on; the sides change where texts are read from the
 * right. */

/** Where the texts begin. */
int GetOrderListMiddle(int left, int right);
/** A text that isn't an order, with its parameters set. */
void DrawOrderListText(StringID text, int y, bool selected, int left, int middle, int right);
/** An order in a line: its number from `left` on, its text from `middle` on. */
void DrawOrderString(const Vehicle *v, const Order *order, int order_index, int y, bool selected, bool timetable,
	int left, int middle, int right);
/** Sets two text parameters to a time as the player wants it: the unit, and how many of it. */
void SetTimetableParams(int unit_param, int number_param, int ticks);
