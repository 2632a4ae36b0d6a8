/**
 * What the orders window consists of.
 *
 * The upper row of buttons shows one of three planes, for what the selected order is: a station, a depot or a jump.
 */
#include "gui/vehicle/order_widgets.h"

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/order.h"
#include "catalogue/texts/saveload.h"
#include "command/acting.h"
#include "vehicle/vehicle.h"
#include "window/window.h"

using namespace widgets;

namespace {

constexpr MinSize BUTTON{124, 12};
constexpr Fill WIDE{1, 0};
constexpr Resize GROW{1, 0};

constexpr Row TITLE{
	CloseBox{},
	Caption{W_CAPTION, TXT_ORDER_WINDOW_CAPTION},
	PushTextButton{W_TIMETABLE, TXT_ORDER_WINDOW_BUTTON_TIMETABLE, TXT_ORDER_WINDOW_TIP_TIMETABLE, MinSize{61, 14}},
	ShadeBox{},
	StickyBox{},
};
constexpr Row LIST{
	Panel{W_LIST, Rows{6}, MinSize{372, 0}, TXT_ORDER_WINDOW_TIP_LIST},
	VScrollbar{W_SCROLLBAR},
};
constexpr PushImageButton SHARED{W_SHARED, SPR_ICON_SHARED_ORDERS, TXT_ORDER_WINDOW_TIP_SHARED, MinSize{12, 12}};
// The inner row makes its three buttons equally wide; the resize box stands outside it and keeps
// its own size.
constexpr Row LOWER_BUTTONS{
	Row{
		NCF_EQUAL_SIZE,
		PushTextButton{W_SKIP, TXT_ORDER_WINDOW_BUTTON_SKIP, TXT_ORDER_WINDOW_TIP_SKIP, BUTTON, WIDE, GROW},
		PushTextButton{W_DELETE, TXT_SAVELOAD_DELETE, TXT_ORDER_WINDOW_TIP_DELETE, BUTTON, WIDE, GROW},
		DropdownButton{W_GO_TO, TXT_ORDER_WINDOW_BUTTON_GO_TO, TXT_ORDER_WINDOW_TIP_GO_TO, BUTTON, WIDE, GROW},
	},
	ResizeBox{},
};

constexpr DropdownButton NON_STOP{
	W_NON_STOP, TXT_ORDER_WINDOW_BUTTON_NON_STOP, TXT_ORDER_WINDOW_TIP_NON_STOP, BUTTON, WIDE, GROW};
// This button and those below it are used by both forms with buttons, so a change here reaches
// trains and road vehicles as well as ships and aircraft.
constexpr DropdownButton FULL_LOAD{
	W_FULL_LOAD, TXT_ORDER_WINDOW_BUTTON_FULL_LOAD, TXT_ORDER_WINDOW_TIP_FULL_LOAD, BUTTON, WIDE, GROW};
constexpr DropdownButton UNLOAD{
	W_UNLOAD, TXT_ORDER_WINDOW_BUTTON_UNLOAD, TXT_ORDER_WINDOW_TIP_UNLOAD, BUTTON, WIDE, GROW};
constexpr PushTextButton REFIT{W_REFIT, TXT_ORDER_WINDOW_BUTTON_REFIT, TXT_ORDER_WINDOW_TIP_REFIT, BUTTON, WIDE, GROW};
constexpr DropdownButton SERVICE{
	W_SERVICE, TXT_ORDER_WINDOW_BUTTON_SERVICE, TXT_ORDER_WINDOW_TIP_SERVICE, BUTTON, WIDE, GROW};
constexpr Dropdown VARIABLE{W_CONDITION_VARIABLE, TXT_ORDER_CONDITION_LOAD_PERCENTAGE,
	TXT_ORDER_WINDOW_TIP_CONDITION_VARIABLE, BUTTON, WIDE, GROW};
constexpr Dropdown COMPARATOR{
	W_CONDITION_COMPARATOR, TXT_ORDER_COMPARE_EQUALS, TXT_ORDER_WINDOW_TIP_CONDITION_COMPARATOR, BUTTON, WIDE, GROW};
constexpr PushTextButton VALUE{
	W_CONDITION_VALUE, TXT_COMMON_NUMBER_BLACK, TXT_ORDER_WINDOW_TIP_CONDITION_VALUE, BUTTON, WIDE, GROW};

// Each column has planes of its own, because the non-stop button serves stations and depots alike.
// From left to right a station needs planes 0, 0, 0, a depot 0, 1, 1 and a jump 1, 2, 2. Whoever
// adds a plane must keep these places in step with the code that selects them.
constexpr Widgets _nested_orders_train_widgets{
	COLOUR_GREY,
	TITLE,
	LIST,
	Row{
		Row{
			NCF_EQUAL_SIZE,
			Planes{W_PLANES_LEFT, NON_STOP, VARIABLE},
			Planes{W_PLANES_MIDDLE, FULL_LOAD, REFIT, COMPARATOR},
			Planes{W_PLANES_RIGHT, UNLOAD, SERVICE, VALUE},
		},
		SHARED,
	},
	LOWER_BUTTONS,
};

// Without a non-stop button the whole row can change at once: plane 0 is for a station, 1 for a
// depot and 2 for a jump. The rows share the same room, though the last has three buttons and the
// others two.
constexpr Widgets _nested_orders_widgets{
	COLOUR_GREY,
	TITLE,
	LIST,
	Row{
		Planes{
			W_PLANES,
			Row{NCF_EQUAL_SIZE, FULL_LOAD, UNLOAD},
			Row{NCF_EQUAL_SIZE, REFIT, SERVICE},
			Row{NCF_EQUAL_SIZE, VARIABLE, COMPARATOR, VALUE},
		},
		SHARED,
	},
	LOWER_BUTTONS,
};

// Has no buttons to change orders. The resize box, which otherwise stands in the lower row of
// buttons, goes below the scrollbar.
constexpr Widgets _nested_other_orders_widgets{
	COLOUR_GREY,
	TITLE,
	Row{
		Panel{W_LIST, Rows{6}, MinSize{372, 0}, TXT_ORDER_WINDOW_TIP_LIST},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

// Keeps the forms alike in all but their widgets and height. The span only refers to the parts, so
// these must live as long as the description, as the constants above do.
constexpr WindowDesc MakeOrdersDesc(std::span<const NWidgetPart> parts, int16_t height)
{
	return {
		.default_width = 512, // an order fits into a line
		.default_height = height,
		.cls = WCL_VEHICLE_ORDERS,
		.parent_cls = WCL_VEHICLE_VIEW,
		.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
		.nwid_parts = parts,
	};
}
constexpr WindowDesc _orders_train_desc = MakeOrdersDesc(_nested_orders_train_widgets, 100);
constexpr WindowDesc _orders_desc = MakeOrdersDesc(_nested_orders_widgets, 100);
constexpr WindowDesc _other_orders_desc = MakeOrdersDesc(_nested_other_orders_widgets, 86);

} // namespace

const WindowDesc &GetOrdersDesc(const Vehicle *v)
{
	// The owner is checked before the type, so another company's vehicle gets the form without
	// buttons, whatever it is.
	if (v->owner != _local_company) return _other_orders_desc;
	return v->IsOnRailsOrRoad() ? _orders_train_desc : _orders_desc;
}
