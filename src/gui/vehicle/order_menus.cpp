/** What the menus of the orders window hold, and which entry an order has chosen. */
#include "gui/vehicle/order_menus.h"

#include "catalogue/texts/common.h"
#include "catalogue/texts/order.h"
#include "gui/vehicle/order_widgets.h"
#include "vehicle/order.h"
#include "window/dropdown.h"

namespace {

// The first bit of the place says non-stop and the second says via, so GetNonStopType() can be
// used as the chosen entry without conversion.
constexpr StringID _order_non_stop_drowdown[] = {
	TXT_ORDER_GO_TO, TXT_ORDER_GO_NON_STOP_TO, TXT_ORDER_GO_VIA, TXT_ORDER_GO_NON_STOP_VIA};
// The empty text at place 1 keeps the later entries at their values; HIDE_EMPTY_LOAD leaves it out
// of the open menu.
constexpr StringID _order_full_load_drowdown[] = {TXT_ORDER_MENU_LOAD_IF_AVAILABLE, TXT_COMMON_EMPTY,
	TXT_ORDER_MENU_LOAD_FULL_ALL, TXT_ORDER_MENU_LOAD_FULL_ANY, TXT_ORDER_MENU_LOAD_NONE};
constexpr StringID _order_unload_drowdown[] = {TXT_ORDER_MENU_UNLOAD_IF_ACCEPTED, TXT_ORDER_MENU_UNLOAD_ALL,
	TXT_ORDER_MENU_TRANSFER, TXT_COMMON_EMPTY, TXT_ORDER_MENU_UNLOAD_NONE};
constexpr StringID _order_depot_action_dropdown[] = {
	TXT_ORDER_MENU_DEPOT_ALWAYS_GO, TXT_ORDER_MENU_DEPOT_SERVICE_ONLY, TXT_ORDER_MENU_DEPOT_STOP};
constexpr StringID _variables[] = {TXT_ORDER_CONDITION_LOAD_PERCENTAGE, TXT_ORDER_CONDITION_RELIABILITY,
	TXT_ORDER_CONDITION_MAXIMUM_SPEED, TXT_ORDER_CONDITION_AGE, TXT_ORDER_CONDITION_SERVICE_DUE,
	TXT_ORDER_CONDITION_ALWAYS};
constexpr StringID _comparators[] = {TXT_ORDER_COMPARE_EQUALS, TXT_ORDER_COMPARE_NOT_EQUALS,
	TXT_ORDER_COMPARE_LESS_THAN, TXT_ORDER_COMPARE_LESS_OR_EQUAL, TXT_ORDER_COMPARE_MORE_THAN,
	TXT_ORDER_COMPARE_MORE_OR_EQUAL, TXT_ORDER_COMPARE_IS_TRUE, TXT_ORDER_COMPARE_IS_FALSE};

constexpr StringID _order_goto_dropdown[] = {TXT_ORDER_GO_TO, TXT_ORDER_MENU_NEAREST_DEPOT, TXT_ORDER_MENU_CONDITIONAL};
constexpr StringID _order_goto_dropdown_aircraft[] = {
	TXT_ORDER_GO_TO, TXT_ORDER_MENU_NEAREST_HANGAR, TXT_ORDER_MENU_CONDITIONAL};

// In these masks bit n hides the entry at place n, so 1 << 1 hides the empty text of the load
// menu.
constexpr uint32_t HIDE_EMPTY_LOAD = 1 << 1;
constexpr uint32_t HIDE_EMPTY_UNLOAD = 1 << 3;
constexpr uint32_t HIDE_QUESTIONS = 1 << OCC_IS_TRUE | 1 << OCC_IS_FALSE;
// Complements HIDE_QUESTIONS within the eight comparators: with the questions at places 6 and 7
// that mask is 0xC0, and this one is 0x3F.
constexpr uint32_t HIDE_NUMBERS = 0xFF & ~HIDE_QUESTIONS;

/** The ways to go that a kind of order lacks: waypoints are only passed, depots never. */
uint32_t GetHiddenNonStop(const Order &order)
{
	// Hides places 0 and 1, which leaves a waypoint the two "via" entries; PASSING hides places 2
	// and 3 for the rest.
	constexpr uint32_t STOPPING = 0b0011;
	constexpr uint32_t PASSING = 0b1100;
	if (order.IsType(OT_GOTO_STATION)) return 0;
	return order.IsType(OT_GOTO_WAYPOINT) ? STOPPING : PASSING;
}

int GetDepotAction(const Order &order)
{
	// Halting is tested first, so an order that has both flags shows as a stop and not as a
	// service.
	if ((order.GetDepotActionType() & ODAF_HALT) != 0) return DA_STOP;
	return (order.GetDepotOrderType() & ODTF_SERVICE) != 0 ? DA_SERVICE : DA_ALWAYS_GO;
}

} // namespace

// The header declares both spans extern, which gives these constants external linkage; constinit
// has them filled before any dynamic initialiser could read them.
constinit const std::span<const StringID> _order_conditional_variable = _variables;
constinit const std::span<const StringID> _order_conditional_condition = _comparators;

void ShowGoToMenu(Window *w, VehicleType type)
{
	ShowDropDownMenu(w, type == VEH_AIRCRAFT ? _order_goto_dropdown_aircraft : _order_goto_dropdown, GO_TO, W_GO_TO);
}

void ShowOrderMenu(Window *w, int widget, const Order &order)
{
	const auto open = [w, widget](std::span<const StringID> texts, int chosen, uint32_t hidden) {
		ShowDropDownMenu(w, texts, chosen, widget, 0, hidden);
	};
	switch (widget) {
		case W_NON_STOP: open(_order_non_stop_drowdown, order.GetNonStopType(), GetHiddenNonStop(order)); break;
		case W_FULL_LOAD: open(_order_full_load_drowdown, order.GetLoadType(), HIDE_EMPTY_LOAD); break;
		case W_UNLOAD: open(_order_unload_drowdown, order.GetUnloadType(), HIDE_EMPTY_UNLOAD); break;
		case W_SERVICE: open(_order_depot_action_dropdown, GetDepotAction(order), 0); break;
		case W_CONDITION_VARIABLE: open(_variables, order.GetConditionVariable(), 0); break;
		case W_CONDITION_COMPARATOR: {
			// Whether service is due can only be true or false, so this variable gets the two
			// questions and the others get the comparisons with numbers.
			const bool is_question = order.GetConditionVariable() == OCV_REQUIRES_SERVICE;
			open(_comparators, order.GetConditionComparator(), is_question ? HIDE_NUMBERS : HIDE_QUESTIONS);
			break;
		}
		// A widget without a menu opens nothing, so callers need not sort the widgets first.
		default: break;
	}
}
