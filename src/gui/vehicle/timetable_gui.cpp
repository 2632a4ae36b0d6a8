/**
 * The timetable window: how long a vehicle waits for each order and travels between them, and whether it is on time.
 *
 * Each order has two rows: its stay, and the journey to the next order, whose time is kept with that one. Invariant:
 * the selection stays on its order, wherever that moves, and goes with it.
 */
#include <algorithm>
#include <cstdlib>

#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/order.h"
#include "catalogue/texts/timetable.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/options/date_gui.h"
#include "gui/vehicle/order_gui.h"
#include "gui/vehicle/order_selection.h"
#include "gui/vehicle/timetable_arrivals.h"
#include "gui/vehicle/vehicle_gui.h"
#include "settings/client_settings.h"
#include "text/strings_func.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "window/draw.h"
#include "window/query.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum TimetableWidgets {
	W_CAPTION,
	W_ORDERS,
	W_LIST,
	W_LIST_SCROLLBAR, ///< has no width; with it the wheel turns the list
	W_DATES,
	W_SCROLLBAR,
	W_SUMMARY,
	W_START,
	W_CHANGE_TIME,
	W_CLEAR_TIME,
	W_RESET_LATENESS,
	W_AUTOFILL,
	W_EXPECTED,
	W_SHARED,
	W_DATES_PLANES,
	W_EXPECTED_PLANES,
};

constexpr Fill FILL{1, 1};
constexpr Resize GROW{1, 0};

constexpr Widgets _nested_timetable_widgets{
	COLOUR_GREY,
	Row{
		CloseBox{},
		Caption{W_CAPTION, TXT_TIMETABLE_WINDOW_CAPTION},
		PushTextButton{W_ORDERS, TXT_TIMETABLE_WINDOW_BUTTON_ORDERS, TXT_TIMETABLE_WINDOW_TIP_ORDERS, MinSize{61, 14}},
		ShadeBox{},
		StickyBox{},
	},
	Row{
		Panel{W_LIST, TXT_TIMETABLE_WINDOW_TIP_LIST, Rows{8}, MinSize{388, 0}},
		VScrollbar{W_LIST_SCROLLBAR, MinSize{0, 0}},
		Planes{W_DATES_PLANES, Panel{W_DATES, Rows{8}, MinSize{110, 0}, Fill{0, 1}, Resize{0, 1}}},
		VScrollbar{W_SCROLLBAR},
	},
	Panel{W_SUMMARY, MinSize{400, 22}, Resize{1, 0}},
	Row{
		Row{
			NCF_EQUAL_SIZE,
			Column{
				NCF_EQUAL_SIZE,
				PushTextButton{W_CHANGE_TIME, TXT_TIMETABLE_WINDOW_BUTTON_CHANGE_TIME,
					TXT_TIMETABLE_WINDOW_TIP_CHANGE_TIME, FILL, GROW},
				PushTextButton{W_CLEAR_TIME, TXT_TIMETABLE_WINDOW_BUTTON_CLEAR_TIME,
					TXT_TIMETABLE_WINDOW_TIP_CLEAR_TIME, FILL, GROW},
			},
			Column{
				NCF_EQUAL_SIZE,
				PushTextButton{W_START, TXT_TIMETABLE_WINDOW_BUTTON_START, TXT_TIMETABLE_WINDOW_TIP_START, FILL, GROW},
				PushTextButton{W_RESET_LATENESS, TXT_TIMETABLE_WINDOW_BUTTON_RESET_LATE,
					TXT_TIMETABLE_WINDOW_TIP_RESET_LATE, FILL, GROW},
			},
			Column{
				NCF_EQUAL_SIZE,
				PushTextButton{
					W_AUTOFILL, TXT_TIMETABLE_WINDOW_BUTTON_AUTOFILL, TXT_TIMETABLE_WINDOW_TIP_AUTOFILL, FILL, GROW},
				Planes{
					W_EXPECTED_PLANES,
					PushTextButton{
						W_EXPECTED, TXT_COMMON_ANY_TEXT_BLACK, TXT_TIMETABLE_WINDOW_TIP_EXPECTED, FILL, GROW},
					Panel{FILL, GROW},
				},
			},
		},
		Column{
			PushImageButton{W_SHARED, SPR_ICON_SHARED_ORDERS, TXT_ORDER_WINDOW_TIP_SHARED, Fill{0, 1}},
			ResizeBox{Fill{0, 1}},
		},
	},
};

constexpr WindowDesc _timetable_desc{
	.default_width = 580, // an order fits into a line, with its time
	.default_height = 130,
	.cls = WCL_VEHICLE_TIMETABLE,
	.parent_cls = WCL_VEHICLE_VIEW,
	.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_timetable_widgets,
};

// The window is opened with the vehicle's index as its number, so the number serves as the vehicle
// here.
void ChangeTimetableStartCallback(const Window *w, Date date)
{
	const TimetableStart wish{static_cast<VehicleID>(w->window_number), date};
	DoCommandP(0, wish, CMD_SET_TIMETABLE_START | CMD_MSG(TXT_ERROR_CANT_TIMETABLE_VEHICLE));
}

// Typed numbers are multiplied by this and stored ticks divided by it, so both directions follow
// the same setting.
int GetTicksPerUnit() { return _settings_client.gui.timetable_in_ticks ? 1 : DAY_TICKS; }

/** The ticks that a typed number means, as many as an order can keep. */
uint16_t ReadTime(const std::string &text)
{
	constexpr unsigned long long LONGEST = 0xFFFF;
	// The first limit keeps the product below from overflowing, the second makes it fit 16 bits.
	// Text without digits reads as 0, which clears the time.
	const unsigned long long number = std::min(std::strtoull(text.c_str(), nullptr, 10), LONGEST);
	return std::min(number * GetTicksPerUnit(), LONGEST);
}

// Shows the rows and turns clicks into commands. `selected` ties the parts together: buttons,
// query and drawing all derive the order from it through GetPlace, and OnInvalidateData keeps it
// right when the orders change. Each repaint counts the rows and makes the forecast again before
// anything is drawn.
struct TimetableWindow : Window {
	TimetableWindow(const WindowDesc &desc, int number)
	{
		// Looks the vehicle up by the argument, because GetVehicle relies on window_number, and
		// the number is only handed on by FinishInitNested below.
		this->owner = this->Find(number)->owner;
		this->CreateNestedTree(desc);
		// Needs the widget tree to exist, and comes before FinishInitNested so that the layout
		// starts with the right planes.
		this->UpdateSelectionStates();
		this->FinishInitNested(desc, number);
		this->CountRows();
	}

	/* What is seen. */

	void OnPaint() override
	{
		const Vehicle *v = this->GetVehicle();
		const bool is_mine = this->owner == _local_company;
		this->CountRows();
		// Changing and clearing need a selected row whose time can be set; the buttons below
		// concern the whole vehicle and need only its owner.
		this->SetWidgetsDisabledState(!is_mine || !this->CanChangeTime(), W_CHANGE_TIME, W_CLEAR_TIME);
		this->SetWidgetDisabledState(W_SHARED, !is_mine || !v->IsOrderListShared());
		this->SetWidgetsDisabledState(!is_mine, W_START, W_RESET_LATENESS, W_AUTOFILL);
		this->SetWidgetLoweredState(W_AUTOFILL, (v->state_flags & VSF_AUTOFILL_TIMETABLE) != 0);
		// DrawDate reads this copy, so it has to be made before the widgets are drawn.
		this->forecast = ForecastArrivals(v);
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_SUMMARY) this->DrawSummary(r);
	}

	void DrawRow(RowRect r, int widget, int row) const override
	{
		// The list and the dates are two widgets with the same row numbers, so a row's date stands
		// beside its text.
		widget == W_LIST ? this->DrawTimes(r, row) : this->DrawDate(r, row);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		switch (widget) {
			case W_DATES:
				// A date at the far end of the calendar stands for the widest one, so that later
				// years still fit the column.
				SetDParam(0, MAX_YEAR * DAYS_IN_YEAR);
				this->date_width = GetStringBoundingBox(TXT_COMMON_DATE_TINY).width;
				this->kind_width = std::max(GetStringBoundingBox(TXT_TIMETABLE_ARRIVAL_SHORT).width,
					GetStringBoundingBox(TXT_TIMETABLE_DEPARTURE_SHORT).width);
				size->width = this->date_width + this->kind_width + 14;
				break;
			case W_SUMMARY: size->height = 2 * GetCharacterHeight(FS_NORMAL) + 2; break;
			default: break;
		}
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) SetDParam(0, this->window_number);
		// The button's own text only shows another string, whose ID is the parameter; that lets
		// the label change with the mode.
		if (widget == W_EXPECTED) SetDParam(0, this->show_expected ? TXT_TIMETABLE_EXPECTED : TXT_TIMETABLE_SCHEDULED);
	}

	/* What the player does. */

	void OnRowClick(int widget, int row, int, int) override
	{
		// Clicks on the dates select nothing; only the list does.
		if (widget == W_LIST) this->ClickList(row);
		this->SetDirty();
	}

	void OnClick(Point, int widget, int) override
	{
		const Vehicle *v = this->GetVehicle();
		switch (widget) {
			case W_ORDERS: ShowOrdersWindow(v); break;
			case W_LIST: this->ClickList(-1); break; // below the last row
			case W_START: {
				constexpr Year YEARS = 15;
				ShowSetDateWindow(this, v->index, _date, _cur_year, _cur_year + YEARS, ChangeTimetableStartCallback);
				break;
			}
			case W_CHANGE_TIME: this->AskTime(); break;
			case W_CLEAR_TIME: this->SetTime(0); break;
			case W_RESET_LATENESS: Give(OneVehicle{v->index}, CMD_SET_VEHICLE_ON_TIME); break;
			case W_AUTOFILL: {
				const bool fills = (v->state_flags & VSF_AUTOFILL_TIMETABLE) != 0;
				// The second value is the wanted state, the opposite of the present one, so the
				// button works as a switch. Ctrl is passed along with it.
				Give(TimetableAutofill{v->index, !fills, _ctrl_pressed}, CMD_AUTOFILL_TIMETABLE);
				break;
			}
			case W_EXPECTED: this->show_expected = !this->show_expected; break;
			case W_SHARED: ShowVehicleListWindow(v); break;
			default: break;
		}
		this->SetDirty();
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		// Without a text nothing changes, whereas an empty text counts as 0 and clears the time.
		if (text.has_value()) this->SetTime(ReadTime(*text));
	}

	/** The vehicle's orders have changed, or how times are shown: `data` is a VehicleOrderChange or an OrderMove. */
	void OnInvalidateData(int data) override
	{
		// The arrival setting may have changed as well, so the planes are chosen anew before the
		// layout is made again.
		if (data == VOC_CONTENTS) {
			this->UpdateSelectionStates();
			this->ReInit();
		} else if (data == VOC_LIST_REPLACED) {
			// The old row would point at an unrelated order of the new list, so the selection is
			// dropped.
			this->Select(-1);
		} else if (data != VOC_VEHICLE_REPLACED && this->selected >= 0) {
			// What is left is a packed move, insertion or removal of one order. It matters only
			// while a row is selected.
			this->FollowSelection(OrderMove::Unpack(data));
		}
		this->CountRows();
	}

private:
	static const Vehicle *Find(int number) { return Vehicle::Get(number); }
	const Vehicle *GetVehicle() const { return Find(this->window_number); }

	template <class Record>
	static void Give(const Record &what, Command<Record> cmd)
	{
		DoCommandP(0, what, cmd | CMD_MSG(TXT_ERROR_CANT_TIMETABLE_VEHICLE));
	}

	// Two rows for each order: its stay and the journey after it.
	void CountRows() { this->vscroll.SetCount(2 * this->GetVehicle()->GetNumOrders()); }

	void UpdateSelectionStates()
	{
		const bool shows_dates = _settings_client.gui.timetable_arrival_departure;
		// Without dates their column goes away entirely, while the button for expected times gives
		// its place to a blank panel, so the button block keeps its shape.
		this->GetWidget<NWidgetStacked>(W_DATES_PLANES)->SetDisplayedPlane(shows_dates ? 0 : PLANE_NONE);
		this->GetWidget<NWidgetStacked>(W_EXPECTED_PLANES)->SetDisplayedPlane(shows_dates ? 0 : 1);
	}

	/* The selected row. */

	static bool IsTravel(int row) { return row % 2 != 0; }
	/** The order that keeps a row's time; the last journey leads to the first order. */
	static int GetPlace(int row, int num_orders)
	{
		// With 3 orders, row 0 gives order 0, rows 1 and 2 both give order 1, and row 5 gives 3,
		// which is past the end and becomes 0. The journey thus finds its time in the order it
		// leads to.
		const int place = (row + 1) / 2;
		return place < num_orders ? place : 0;
	}
	int GetSelectedPlace() const { return GetPlace(this->selected, this->GetVehicle()->GetNumOrders()); }
	// Null while nothing is selected; callers use that as their test.
	const Order *GetSelectedOrder() const
	{
		return this->selected < 0 ? nullptr : this->GetVehicle()->GetOrder(this->GetSelectedPlace());
	}

	/** What was opened for the selected row goes with the selection. */
	void Select(int row)
	{
		// A query left open would otherwise set its number on the newly selected row, since
		// SetTime looks at the selection only when the answer comes.
		if (this->selected >= 0) this->DeleteChildWindows();
		this->selected = row;
	}

	void ClickList(int row)
	{
		const bool is_row = row >= 0 && row < 2 * this->GetVehicle()->GetNumOrders();
		this->DeleteChildWindows();
		// A second click on the selected row clears the selection, and so does a click outside the
		// rows, which arrives as -1.
		this->selected = is_row && row != this->selected ? row : -1;
	}

	void FollowSelection(OrderMove change)
	{
		const int count = this->GetVehicle()->GetNumOrders();
		// The vehicle already has its new number of orders, but the selected row was numbered
		// under the old one. An insertion has no `from` and gives 1, a removal has no `to` and
		// gives -1, a plain move gives 0; taking this off the count restores the old number, which
		// GetPlace needs to wrap the last journey correctly.
		const int added = (change.from == INVALID_VEH_ORDER_ID ? 1 : 0) - (change.to == INVALID_VEH_ORDER_ID ? 1 : 0);
		const int place = FollowSelectedOrder(GetPlace(this->selected, count - added), change);
		// A negative place means there is no order left to follow; Select then also closes the
		// child windows.
		if (place < 0) return this->Select(-1);
		// Reverses GetPlace. Say row 5, the last of 3 orders' journeys, is selected and a fourth
		// order is added at the end: its time is kept by order 0, which stays, so the row comes
		// out as -1 and becomes 7, the new last journey.
		const int row = 2 * place - (IsTravel(this->selected) ? 1 : 0);
		this->selected = row >= 0 ? row : 2 * count - 1;
	}

	// A conditional order allows a time in its stay row but none in its journey row. Other orders
	// have a stay to set only where the vehicle stops at a station.
	bool CanChangeTime() const
	{
		const Order *order = this->GetSelectedOrder();
		if (order == nullptr) return false;
		if (IsTravel(this->selected)) return !order->IsType(OT_CONDITIONAL);
		const bool stops =
			order->IsType(OT_GOTO_STATION) && (order->GetNonStopType() & ONSF_NO_STOP_AT_DESTINATION) == 0;
		return stops || order->IsType(OT_CONDITIONAL);
	}

	void SetTime(uint16_t ticks) const
	{
		// Both the clear button and the query end up here, and without a selection there is no
		// order to name in the command.
		if (this->GetSelectedOrder() == nullptr) return;
		const TimetableChange wish{this->GetVehicle()->index, static_cast<VehicleOrderID>(this->GetSelectedPlace()),
			IsTravel(this->selected) ? TimetableChange::TRAVEL_TIME : TimetableChange::WAIT_TIME, ticks, ticks};
		Give(wish, CMD_CHANGE_TIMETABLE);
	}

	void AskTime()
	{
		constexpr int BYTES = 31;
		constexpr int WIDTH = 150;
		const Order *order = this->GetSelectedOrder();
		if (order == nullptr) return;
		// Dividing drops the rest, so in days a time shorter than DAY_TICKS gives 0, and the box
		// then opens empty.
		const int time = (IsTravel(this->selected) ? order->travel_time : order->wait_time) / GetTicksPerUnit();
		SetDParam(0, time);
		ShowQueryString(time != 0 ? TXT_COMMON_PLAIN_NUMBER : TXT_COMMON_EMPTY, TXT_TIMETABLE_QUERY_TIME_CAPTION, BYTES,
			WIDTH, this, CS_NUMERAL);
	}

	/* Drawing. */

	void DrawTimes(RowRect r, int row) const
	{
		const Vehicle *v = this->GetVehicle();
		const int place = GetPlace(row, v->GetNumOrders());
		const Order *order = v->GetOrder(place);
		const bool is_selected = row == this->selected;
		if (!IsTravel(row)) return DrawOrderString(r, v, order, place, is_selected, true);
		// Leaves the room that order numbers take, so the journey text lines up with the order
		// texts.
		r.TakeStart(GetOrderNumberWidth(v));
		DrawString(r, GetTravelText(*order), MarkRow(r, is_selected));
	}

	// Leaves string parameters 0 and 1 set for the text it returns, so the caller has to draw
	// before other parameters are set.
	static StringID GetTravelText(const Order &order)
	{
		if (order.IsType(OT_CONDITIONAL)) return TXT_TIMETABLE_NO_TRAVEL;
		if (order.travel_time == 0) return TXT_TIMETABLE_NOT_TIMETABLED;
		SetTimetableParams(0, 1, order.travel_time);
		return TXT_TIMETABLE_TRAVEL_FOR;
	}

	void DrawDate(RowRect r, int row) const
	{
		// The forecast is empty while the timetable hasn't started, and then no dates appear.
		if (row / 2 >= static_cast<int>(this->forecast.stops.size())) return;
		// Here both rows belong to the same stop: the even one shows its arrival, the odd one its
		// departure. In DrawTimes the odd row belongs to the next order instead.
		const StopTimes &stop = this->forecast.stops[row / 2];
		const std::optional<int64_t> &time = IsTravel(row) ? stop.departure : stop.arrival;
		if (!time.has_value()) return;

		const int lateness = this->GetVehicle()->lateness;
		const bool is_late = this->show_expected && lateness > DAY_TICKS;
		const bool is_early = this->show_expected && row / 2 == this->forecast.early_stop && !IsTravel(row);
		// The forecast runs from where the vehicle is now and so contains its lateness; taking
		// that off gives the schedule. If it is 300 ticks late and due at 1000, the schedule says
		// 700. Expected dates keep the 1000 when the delay exceeds a day. When it is early, only
		// the arrival at early_stop is shown as forecast, because the other dates are still shown
		// as scheduled.
		const int64_t offset = is_late || is_early ? 0 : -int64_t{lateness};
		// Done while `r` is still the whole row, before the date and the letter take their parts
		// of it.
		const TextColour colour = MarkRow(r, row == this->selected);
		SetDParam(0, TXT_COMMON_DATE_TINY);
		SetDParam(1, _date + (*time + offset) / DAY_TICKS);
		DrawString(r.TakeEnd(this->date_width + 1), TXT_COMMON_ANY_TEXT, colour);
		SetDParam(0, IsTravel(row) ? TXT_TIMETABLE_DEPARTURE_SHORT : TXT_TIMETABLE_ARRIVAL_SHORT);
		// Only the letter in front takes the colour for early or late; the date keeps that of the
		// row.
		const StringID kind = is_early  ? TXT_COMMON_ANY_TEXT_GREEN
							  : is_late ? TXT_COMMON_ANY_TEXT_RED
										: TXT_COMMON_ANY_TEXT;
		DrawString(r.TakeStart(this->kind_width + 1), kind, colour);
	}

	void DrawSummary(const Rect &r) const
	{
		const Vehicle *v = this->GetVehicle();
		const int y = r.top + 1;
		// A vehicle may have no order list. The line is then left blank, and the punctuality below
		// keeps its place.
		if (v->orders != nullptr && v->orders->timetable_duration != 0) {
			const bool is_complete = v->orders->IsCompleteTimetable();
			SetTimetableParams(0, 1, v->orders->timetable_duration);
			DrawString(r.left + 2, r.right - 2, y,
				is_complete ? TXT_TIMETABLE_TOTAL_TIME : TXT_TIMETABLE_TOTAL_TIME_INCOMPLETE);
		}
		DrawString(r.left + 2, r.right - 2, y + GetCharacterHeight(FS_NORMAL), GetPunctualityText(v));
	}

	static StringID GetPunctualityText(const Vehicle *v)
	{
		// A start date that is set comes before everything else, even for a timetable that already
		// runs.
		if (v->timetable_start != 0) {
			SetDParam(0, TXT_COMMON_DATE_TINY);
			SetDParam(1, v->timetable_start);
			return TXT_TIMETABLE_STARTS_AT;
		}
		if ((v->state_flags & VSF_TIMETABLE_STARTED) == 0) return TXT_TIMETABLE_NOT_STARTED;
		// Less than one shown unit counts as on time, so in days a delay below DAY_TICKS isn't
		// reported as 0 days late.
		if (std::abs(v->lateness) < GetTicksPerUnit()) return TXT_TIMETABLE_ON_TIME;
		SetTimetableParams(0, 1, std::abs(v->lateness));
		return v->lateness < 0 ? TXT_TIMETABLE_EARLY : TXT_TIMETABLE_LATE;
	}

	// Even rows are stays, odd ones journeys; -1 means none is selected.
	int selected = -1; ///< a row
	ArrivalForecast forecast;
	bool show_expected = true;
	// Measured in UpdateWidgetSize and used again by DrawDate, so the text fits the column that
	// was sized for it.
	uint32_t date_width = 0;
	uint32_t kind_width = 0; ///< of the letters before the dates
};

} // namespace

void ShowTimetableWindow(const Vehicle *v)
{
	// The timetable takes the place of this vehicle's details and orders windows.
	DeleteWindowById(WCL_VEHICLE_DETAILS, v->index, false);
	DeleteWindowById(WCL_VEHICLE_ORDERS, v->index, false);
	AllocateWindowDescFront<TimetableWindow>(_timetable_desc, v->index);
}
