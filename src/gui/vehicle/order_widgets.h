/**
 * The numbers of the orders window's widgets, and its forms.
 */
#pragma once

struct Vehicle;
struct WindowDesc;

enum OrderWidgets {
	W_CAPTION,
	W_TIMETABLE,
	W_LIST,
	W_SCROLLBAR,
	W_SKIP,
	W_DELETE,
	W_NON_STOP,
	W_GO_TO,
	W_FULL_LOAD,
	W_UNLOAD,
	W_REFIT,
	W_SERVICE,
	W_CONDITION_VARIABLE,
	W_CONDITION_COMPARATOR,
	W_CONDITION_VALUE,
	W_PLANES_LEFT,
	W_PLANES_MIDDLE,
	W_PLANES_RIGHT,
	W_PLANES, ///< the whole row, for ships and aircraft
	W_SHARED,
};

/** For trains and road vehicles, for ships and aircraft, or to look at other companies' orders. */
const WindowDesc &GetOrdersDesc(const Vehicle *v);
