/**
 * How orders are told in the lists of the orders and timetable windows.
 *
 * An order's line is one text, whose parts are texts themselves: parameter 0 says how the order is told and takes
 * parameters 1 to 4, parameter 5 is an ending and takes 6 and 7.
 */
#include <array>

#include "cargo/cargotype.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/order.h"
#include "catalogue/texts/timetable.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/vehicle/order_gui.h"
#include "station/depot.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"
#include "window/draw.h"

namespace {

constexpr int GAP = 3; ///< between the arrow, the number and the text

/** Points at the order that a vehicle follows. */
SpriteID GetOrderArrow() { return SPR_ARROW_LEFT_RIGHT + (IsRightToLeft() ? 0 : 1); }

// Marks pairs of unloading and loading that an order must not have; TellStation then tells the
// order as invalid.
constexpr StringID NEVER = INVALID_STRING_ID;

/** By OrderUnloadFlags and OrderLoadFlags. */
constexpr std::array<std::array<StringID, 5>, 5> _station_load_types{{
	{TXT_COMMON_EMPTY, NEVER, TXT_ORDER_LOADING_FULL_ALL, TXT_ORDER_LOADING_FULL_ANY, TXT_ORDER_LOADING_LOAD_NONE},
	{TXT_ORDER_LOADING_UNLOAD_ALL_LOAD, NEVER, TXT_ORDER_LOADING_UNLOAD_ALL_FULL_ALL,
		TXT_ORDER_LOADING_UNLOAD_ALL_FULL_ANY, TXT_ORDER_LOADING_UNLOAD_ALL_LOAD_NONE},
	{TXT_ORDER_LOADING_TRANSFER_LOAD, NEVER, TXT_ORDER_LOADING_TRANSFER_FULL_ALL, TXT_ORDER_LOADING_TRANSFER_FULL_ANY,
		TXT_ORDER_LOADING_TRANSFER_LOAD_NONE},
	{NEVER, NEVER, NEVER, NEVER, NEVER},
	{TXT_ORDER_LOADING_UNLOAD_NONE_LOAD, NEVER, TXT_ORDER_LOADING_UNLOAD_NONE_FULL_ALL,
		TXT_ORDER_LOADING_UNLOAD_NONE_FULL_ANY, NEVER},
}};

// Takes the row by unloading and the column by loading: unload type 1 with load type 2 gives
// TXT_ORDER_LOADING_UNLOAD_ALL_FULL_ALL. Types beyond the table give NEVER instead of reading past
// its end.
StringID GetLoadingText(const Order &order)
{
	const size_t unload = order.GetUnloadType();
	const size_t load = order.GetLoadType();
	if (unload >= _station_load_types.size() || load >= _station_load_types[unload].size()) return NEVER;
	return _station_load_types[unload][load];
}

void TellInvalid(const Order &order)
{
	SetDParam(0, TXT_ORDER_INVALID);
	SetDParam(1, order.dest);
}

// Replaces the empty ending that TellOrder has set. Without a time, that one stays, and parameters
// 6 and 7 are not needed.
void TellTime(StringID ending, int ticks)
{
	if (ticks == 0) return;
	SetDParam(5, ending);
	SetTimetableParams(6, 7, ticks);
}

void TellStation(const Vehicle *v, const Order &order, bool timetable)
{
	const bool passes = (order.GetNonStopType() & ONSF_NO_STOP_AT_DESTINATION) != 0;
	// The table is only asked when loading is to be shown. An order in the timetable, or one that
	// passes its station, is therefore not called invalid for its load flags.
	const StringID loading = timetable || passes ? TXT_COMMON_EMPTY : GetLoadingText(order);
	if (loading == NEVER) return TellInvalid(order);

	SetDParam(0, TXT_ORDER_TO_STATION);
	// The four ways to go must follow each other among the texts, in the order of the flags. Ships
	// and aircraft are told the plain "go to", whatever their flags are.
	SetDParam(1, TXT_ORDER_GO_TO + (v->IsOnRailsOrRoad() ? order.GetNonStopType() : 0));
	SetDParam(2, order.dest);
	SetDParam(3, loading);
	if (timetable) {
		TellTime(TXT_TIMETABLE_ENDING_STAY_FOR, order.wait_time);
	} else if (v->type == VEH_TRAIN && !passes && order.GetStopLocation() < OSL_END) {
		// The check against OSL_END keeps the sum within the texts for stop locations, which must
		// stand in the order of their values.
		SetDParam(5, TXT_ORDER_ENDING_NEAR_END + order.GetStopLocation());
	}
}

void TellDepotAction(const Order &order)
{
	const bool halts = (order.GetDepotActionType() & ODAF_HALT) != 0;
	// A refit takes precedence, as its ending has a form with the stop included; only the refit
	// endings get the cargo in parameter 6.
	if (order.IsRefit()) {
		SetDParam(5, halts ? TXT_ORDER_ENDING_REFIT_STOP : TXT_ORDER_ENDING_REFIT);
		SetDParam(6, CargoSpec::Get(order.refit_cargo)->name);
	} else if (halts) {
		SetDParam(5, TXT_ORDER_ENDING_STOP);
	}
}

void TellDepot(const Vehicle *v, const Order &order, bool timetable)
{
	const bool is_nearest = (order.GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0;
	const bool is_hangar = v->type == VEH_AIRCRAFT;
	const bool service = (order.GetDepotOrderType() & ODTF_SERVICE) != 0;
	const bool non_stop = (order.GetNonStopType() & ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS) != 0;

	// Each of the two texts must be followed directly by its non-stop form, which the 1 selects.
	SetDParam(1, (service ? TXT_ORDER_SERVICE_AT : TXT_ORDER_GO_TO) + (non_stop ? 1 : 0));
	SetDParam(3, is_hangar ? TXT_COMMON_EMPTY : TXT_ORDER_DEPOT_KIND_TRAIN + v->type);
	// Which depot is nearest depends on where the vehicle is, so order.dest is only read in the
	// other branch. There a hangar takes it as it is, while a depot is looked up for its town.
	if (is_nearest) {
		SetDParam(0, TXT_ORDER_TO_NEAREST_DEPOT);
		SetDParam(2, is_hangar ? TXT_ORDER_NEAREST_HANGAR : TXT_ORDER_NEAREST_DEPOT);
	} else {
		SetDParam(0, is_hangar ? TXT_ORDER_TO_HANGAR : TXT_ORDER_TO_DEPOT);
		SetDParam(2, is_hangar ? order.dest : Depot::Get(order.dest)->town);
	}
	if (!timetable) TellDepotAction(order);
}

void TellJump(const Order &order, bool timetable)
{
	const OrderConditionVariable variable = order.GetConditionVariable();
	const OrderConditionComparator comparator = order.GetConditionComparator();
	const int value = order.GetConditionValue();
	const bool is_question = comparator == OCC_IS_TRUE || comparator == OCC_IS_FALSE;

	SetDParam(0, is_question ? TXT_ORDER_JUMP_WHEN : TXT_ORDER_JUMP_WHEN_NUMBER);
	// Comes after the choice by comparator and overrides it, since an unconditional jump has
	// nothing to compare.
	if (variable == OCV_UNCONDITIONALLY) SetDParam(0, TXT_ORDER_JUMP);
	// Orders count from 0 but are shown from 1: a jump to order 0 is told as a jump to 1, as in
	// DrawOrderString.
	SetDParam(1, order.GetConditionSkipToOrder() + 1);
	SetDParam(2, TXT_ORDER_CONDITION_LOAD_PERCENTAGE + variable);
	SetDParam(3, TXT_ORDER_COMPARE_EQUALS + comparator);
	SetDParam(4, variable == OCV_MAX_SPEED ? ConvertSpeedToDisplaySpeed(value) : value);
	// A jump has no stay at a destination, so its wait_time is told as time to travel.
	if (timetable) TellTime(TXT_TIMETABLE_ENDING_TRAVEL_FOR, order.wait_time);
}

void TellOrder(const Vehicle *v, const Order &order, bool timetable)
{
	// Must come before the switch: the functions below replace the ending only where they have
	// one, and an old parameter would show otherwise.
	SetDParam(5, TXT_COMMON_EMPTY);
	switch (order.GetType()) {
		case OT_GOTO_STATION: TellStation(v, order, timetable); break;
		case OT_GOTO_DEPOT: TellDepot(v, order, timetable); break;
		case OT_GOTO_WAYPOINT: {
			const bool non_stop = (order.GetNonStopType() & ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS) != 0;
			SetDParam(0, non_stop ? TXT_ORDER_GO_NON_STOP_TO_WAYPOINT : TXT_ORDER_GO_TO_WAYPOINT);
			SetDParam(1, order.dest);
			break;
		}
		case OT_CONDITIONAL: TellJump(order, timetable); break;
		default: TellInvalid(order); break;
	}
}

} // namespace

int GetOrderNumberWidth(const Vehicle *v)
{
	// Measures the largest number of two or three digits, not the actual one, so that the texts of
	// all rows begin at the same place. With 99 orders it takes 99, with 100 it takes 999.
	SetDParam(0, v->GetNumOrders() > 99 ? 999 : 99);
	return GetStringBoundingBox(TXT_ORDER_INDEX).width + GetSpriteSize(GetOrderArrow()).width + 2 * GAP;
}

void DrawOrderString(RowRect r, const Vehicle *v, const Order *order, int order_index, bool selected, bool timetable)
{
	const Dimension arrow = GetSpriteSize(GetOrderArrow());
	// Asked before the row sets its own parameters, because GetOrderNumberWidth overwrites
	// parameter 0. What remains without the arrow is the number and both gaps.
	const int number_width = GetOrderNumberWidth(v) - arrow.width;
	const int arrow_x = r.TakeStart(arrow.width).left;
	if (order_index == v->current_order_index) {
		// Centres the arrow on the line: a line of 10 and an arrow of 6 put it 2 below the top.
		// The cast keeps the difference signed when the arrow is the higher one.
		DrawSprite(
			GetOrderArrow(), 0, arrow_x, r.top + (GetCharacterHeight(FS_NORMAL) - static_cast<int>(arrow.height)) / 2);
	}

	// The arrow's room has been taken off the row by now, so the mark of a selected order begins
	// behind it.
	const TextColour colour = MarkRow(r, selected);
	const Rect number = r.TakeStart(number_width);
	SetDParam(0, order_index + 1);
	// Ends a gap before the text, so that 9 and 10 line up at their last digit.
	DrawString(number.left, number.right + 1 - GAP, r.top, TXT_ORDER_INDEX, colour, ALIGN_RIGHT | ALIGN_FORCE);

	// Replaces the parameters that the number has used, so the number must be drawn before this.
	TellOrder(v, *order, timetable);
	DrawString(r, TXT_ORDER_LINE, colour);
}
