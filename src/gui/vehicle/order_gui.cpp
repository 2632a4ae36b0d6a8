/**
 * The orders window: the list of a vehicle's orders, and all that a player does with them.
 *
 * The buttons act on the selected order, or on the place behind the last one when none is selected. Invariant: the
 * selection stays on its order, wherever that moves and whoever moves it, and goes with it.
 */
#include "gui/vehicle/order_gui.h"

#include <algorithm>
#include <cstdlib>

#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/order.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "grid/tile_map.h"
#include "gui/vehicle/order_from_tile.h"
#include "gui/vehicle/order_menus.h"
#include "gui/vehicle/order_selection.h"
#include "gui/vehicle/order_widgets.h"
#include "gui/vehicle/vehicle_gui.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/draw.h"
#include "window/query.h"
#include "window/window.h"

// A clicked vehicle that an orders window has yet to act on. `OnMouseLoop` takes it once, and
// `StartChoosing` clears it so that an old click does not count for a new choice.
VehicleID _place_clicked_vehicle = INVALID_VEHICLE;

namespace {

// Speeds are stored in the game's own unit and shown in the player's; `ReadConditionValue`
// converts the other way.
int GetShownConditionValue(const Order &order)
{
	const int value = order.GetConditionValue();
	return order.GetConditionVariable() == OCV_MAX_SPEED ? ConvertSpeedToDisplaySpeed(value) : value;
}

/** What a typed number means. */
uint16_t ReadConditionValue(OrderConditionVariable variable, const std::string &text)
{
	constexpr long HIGHEST = 2047;
	constexpr long PERCENT = 100;
	// Text without digits gives 0. The upper bound is applied before the conversion of speeds, so
	// that this works on a small number.
	long value = Clamp(std::strtol(text.c_str(), nullptr, 10), 0L, 0xFFFFL);
	if (variable == OCV_MAX_SPEED) value = ConvertDisplaySpeedToSpeed(value);
	const bool is_percentage = variable == OCV_LOAD_PERCENTAGE || variable == OCV_RELIABILITY;
	// The limit holds for the stored value, hence after the conversion: a load of 250 becomes 100,
	// an uncapped-looking 5000 for another variable becomes 2047.
	return std::min(value, is_percentage ? PERCENT : HIGHEST);
}

// The window's number is the vehicle's index, and the vehicle is looked up by it each time. Player
// actions become commands; the display follows through `OnInvalidateData`, which sets the row
// count and the buttons anew.
struct OrdersWindow : Window {
	OrdersWindow(const WindowDesc &desc, const Vehicle *v)
	{
		this->owner = v->owner;
		this->InitNested(desc, v->index);
		// Needs the owner and the widgets, so it comes after both are set up. With fewer than two
		// station orders the player can point at destinations right away.
		if (_settings_client.gui.quick_goto && this->IsMine() && this->CountStations() < 2) this->OrderClick_Goto();
		// VOC_CONTENTS leaves the selection alone and only brings the row count and the buttons up
		// to date.
		this->OnInvalidateData(VOC_CONTENTS);
	}

	/* What is seen. */

	void OnPaint() override
	{
		if (!this->IsMine()) this->selected = -1;
		// The width tells with which setting the window was laid out, because `UpdateWidgetSize`
		// makes the button 0 wide without timetables. If the setting has changed since, the layout
		// is made again.
		const bool has_timetable = this->GetWidget<NWidgetBase>(W_TIMETABLE)->current_width != 0;
		if (has_timetable != _settings_game.order.timetabling) this->ReInit();
		this->DrawWidgets();
	}

	/** Behind the last order, a row tells that this is the end. */
	void DrawRow(RowRect r, int, int row) const override
	{
		const Vehicle *v = this->GetVehicle();
		const bool is_selected = row == this->selected;
		r.TakeStart(4);
		r.TakeEnd(4);
		if (const Order *order = v->GetOrder(row)) return DrawOrderString(r, v, order, row, is_selected, false);
		// Skips the column of order numbers, so that the text lines up with those of the orders
		// above.
		r.TakeStart(GetOrderNumberWidth(v));
		DrawString(
			r, v->IsOrderListShared() ? TXT_ORDER_END_OF_SHARED_LIST : TXT_ORDER_END_OF_LIST, MarkRow(r, is_selected));
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		if (widget == W_TIMETABLE && !_settings_game.order.timetabling) size->width = 0;
		if (widget == W_CONDITION_VARIABLE) MakeRoomFor(size, padding, _order_conditional_variable);
		if (widget == W_CONDITION_COMPARATOR) MakeRoomFor(size, padding, _order_conditional_condition);
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) SetDParam(0, this->window_number);
		if (widget != W_CONDITION_VALUE) return;
		const Order *order = this->GetSelectedOrder();
		// With no jump selected the parameter is 0, so no number is left over from another text.
		const bool is_jump = order != nullptr && order->IsType(OT_CONDITIONAL);
		SetDParam(0, is_jump ? GetShownConditionValue(*order) : 0);
	}

	/* What the player does. */

	void OnRowClick(int, int row, int, int) override { this->ClickList(row); }

	void OnClick(Point pt, int widget, int) override
	{
		switch (widget) {
			case W_LIST: this->ClickList(-1); break; // below the last row
			case W_TIMETABLE: ShowTimetableWindow(this->GetVehicle()); break;
			case W_SHARED: ShowVehicleListWindow(this->GetVehicle()); break;
			case W_SKIP: this->OrderClick_Skip(); break;
			case W_DELETE: this->OrderClick_Delete(); break;
			case W_REFIT: this->Refit(); break;
			case W_CONDITION_VALUE: this->AskConditionValue(); break;
			default:
				if (const auto *nw = this->GetWidget<NWidgetLeaf>(widget); nw != nullptr) {
					const bool on_button = nw->type == WGT_DROPDOWN_BTN && nw->ButtonHit(pt);
					// The main part of a split button acts at once and its arrow opens the menu. A
					// widget of another type has no main part in this sense and goes straight to
					// `OpenMenu`.
					on_button ? this->PressButton(widget) : this->OpenMenu(widget);
				}
				break;
		}
	}

	EventState OnKeyPress(char32_t, uint16_t keycode) override
	{
		constexpr struct {
			uint16_t keycode;
			int widget;
		} KEYS[] = {
			{'D', W_SKIP}, {'F', W_DELETE}, {'G', W_GO_TO}, {'H', W_NON_STOP}, {'J', W_FULL_LOAD}, {'K', W_UNLOAD}};
		if (!this->IsMine()) return ES_NOT_HANDLED;
		for (const auto &key : KEYS) {
			if (key.keycode != keycode) continue;
			// The key of a disabled button does nothing but still counts as handled, so it does
			// not set off something else.
			if (!this->IsWidgetDisabled(key.widget)) this->PressButton(key.widget);
			return ES_HANDLED;
		}
		return ES_NOT_HANDLED;
	}

	void OnDropdownSelect(int widget, int value) override
	{
		switch (widget) {
			case W_NON_STOP: this->OrderClick_Nonstop(value); break;
			case W_FULL_LOAD: this->OrderClick_FullLoad(value); break;
			case W_UNLOAD: this->OrderClick_Unload(value); break;
			case W_SERVICE: this->OrderClick_Service(value); break;
			case W_CONDITION_VARIABLE: this->Modify(MOF_COND_VARIABLE, value); break;
			case W_CONDITION_COMPARATOR: this->Modify(MOF_COND_COMPARATOR, value); break;
			case W_GO_TO: this->ChooseNewOrder(value); break;
			default: break;
		}
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		const Order *order = this->GetSelectedOrder();
		// The order is looked up again because the list can change while the question is open. A
		// cancelled or empty answer leaves the value as it is.
		if (!text.has_value() || text->empty() || order == nullptr) return;
		this->Modify(MOF_COND_VALUE, ReadConditionValue(order->GetConditionVariable(), *text));
	}

	void OnDragDrop(Point pt, int widget) override
	{
		if (this->GetSelectedOrder() == nullptr) return; // it went while it was dragged
		if (widget == W_DELETE) this->OrderClick_Delete();
		// A drop outside the rows needs no check here, since `MoveTo` ignores a negative row.
		if (widget == W_LIST) this->MoveTo(this->GetRowAt(W_LIST, pt));
	}

	void OnPlaceObject(Point, TileIndex tile) override
	{
		// A jump leads to a row of the list, so clicks on the map mean nothing until one is
		// chosen.
		if (this->chooses_jump) return;
		const Vehicle *clicked = CheckMouseOverVehicle();
		// Vehicles come first because they stand on top of tiles; after them come the visible
		// building, the tile itself and last the station's name. The first that yields an order
		// wins.
		if (clicked != nullptr && this->TakeOrdersOf(clicked)) return;

		/* A high building hides the tile behind it, which is meant when the vehicle has no use for the building. */
		const TileIndex seen = GetTileOfBodyBelowCursor();
		Order order;
		if (IsValidTile(seen) && IsTileType(seen, MP_STATION)) order = GetOrderFromTile(this->GetVehicle(), seen);
		if (order.IsType(OT_NOTHING)) order = GetOrderFromTile(this->GetVehicle(), tile);
		if (order.IsType(OT_NOTHING)) {
			const BaseStation *st = CheckMouseOverStationName();
			if (st != nullptr) order = GetOrderToStation(this->GetVehicle(), *st);
		}
		if (order.IsType(OT_NOTHING)) return;
		// With `quick_goto` the pointer stays in use, so that several destinations can be clicked
		// in a row. It also stays when the command fails, for another try.
		if (this->Insert(order) && !_settings_client.gui.quick_goto) ResetObjectToPlace();
	}

	void OnPlaceObjectAbort() override
	{
		// Runs whenever the pointer is given up, also through `ResetObjectToPlace`, and so is the
		// one place where choosing ends.
		this->chooses_jump = false;
		this->SetWidgetLoweredState(W_GO_TO, false);
		this->SetWidgetDirty(W_GO_TO);
	}

	void OnMouseLoop() override
	{
		// A window that is not choosing leaves the vehicle untouched, since it may be meant for
		// another orders window.
		if (_place_clicked_vehicle == INVALID_VEHICLE || !this->IsMine() || !this->IsWidgetLowered(W_GO_TO)) return;
		// The exchange empties the variable while reading it, so one click is acted on once. The
		// vehicle may be gone by now, hence the check for null.
		const Vehicle *clicked = Vehicle::GetIfValid(std::exchange(_place_clicked_vehicle, INVALID_VEHICLE));
		if (clicked != nullptr) this->TakeOrdersOf(clicked);
	}

	/** Who buys the vehicle's company gets the window that has buttons. */
	void OnTick() override
	{
		const Vehicle *v = this->GetVehicle();
		if (this->HasButtons() || v->owner != _local_company) return;
		// The vehicle was fetched before, because nothing of this window may be used after
		// closing. The old window goes first, so that there are not two for one vehicle.
		this->Close();
		OpenWindow<OrdersWindow>(GetOrdersDesc(v), v);
	}

	/** The vehicle's orders have changed: `data` is a VehicleOrderChange or an OrderMove. */
	void OnInvalidateData(int data) override
	{
		if (data == VOC_LIST_REPLACED) {
			// The rows now stand for other orders, so there is nothing to follow.
			this->Select(-1);
		} else if (data != VOC_VEHICLE_REPLACED && data != VOC_CONTENTS && this->selected >= 0) {
			// Only a value that is none of the VehicleOrderChange constants tested above may be
			// unpacked as a move.
			this->Select(FollowSelectedOrder(this->selected, OrderMove::Unpack(data)));
		}
		// One more than the orders, for the row that marks the end.
		this->vscroll.SetCount(this->GetVehicle()->GetNumOrders() + 1);
		this->UpdateButtonState();
	}

private:
	const Vehicle *GetVehicle() const { return Vehicle::Get(this->window_number); }
	bool HasButtons() const { return this->GetWidget<NWidgetCore>(W_SKIP) != nullptr; }
	// The layout without buttons lacks their widgets. Code that uses a button's widget without a
	// check for null relies on this being true.
	bool IsMine() const { return this->owner == _local_company && this->HasButtons(); }

	/** The order that the buttons change; null when none is selected. */
	const Order *GetSelectedOrder() const
	{
		// The row behind the last order has no order either, so there the result is null as well.
		return this->selected < 0 ? nullptr : this->GetVehicle()->GetOrder(this->selected);
	}
	/** Where new orders go. */
	VehicleOrderID GetPlace() const
	{
		const VehicleOrderID end = this->GetVehicle()->GetNumOrders();
		// With three orders, a selected row 1 gives 1, while no selection or the end row 3 gives
		// 3.
		return this->selected >= 0 && this->selected < end ? this->selected : end;
	}
	int CountStations() const
	{
		int stations = 0;
		// Counts orders and not different stations: two orders to the same station make 2.
		// Waypoints do not count.
		for (const Order *order = this->GetVehicle()->GetOrder(0); order != nullptr; order = order->next) {
			if (order->IsType(OT_GOTO_STATION)) stations++;
		}
		return stations;
	}

	/** What was opened for the selected order goes with the selection. */
	void Select(int row)
	{
		// A selection that only moves to another row keeps its child windows, because it still
		// means the same order.
		if (row < 0 && this->selected >= 0) this->DeleteChildWindows();
		this->selected = row;
	}

	template <class Record>
	bool Give(const Record &what, Command<Record> cmd, StringID error) const
	{
		// In a network game success comes back before the orders have changed, so callers must not
		// expect the new list yet.
		return DoCommandP(this->GetVehicle()->tile, what, cmd | CMD_MSG(error)).Succeeded();
	}
	void ModifyAt(VehicleOrderID place, ModifyOrderFlags what, int value) const
	{
		// The value travels as 16 bits without sign, so a toggle has to replace its -1 before it
		// gets here.
		const OrderChange wish{this->GetVehicle()->index, place, what, static_cast<uint16_t>(value)};
		this->Give(wish, CMD_MODIFY_ORDER, TXT_ERROR_CANT_CHANGE_ORDER);
	}
	void Modify(ModifyOrderFlags what, int value) const
	{
		// Without this test `GetPlace` would name the place behind the last order, where there is
		// nothing to modify.
		if (this->GetSelectedOrder() != nullptr) this->ModifyAt(this->GetPlace(), what, value);
	}

	/* The list. */

	void ClickList(int row)
	{
		// Must be read before the reset, which ends the choice and clears the flag.
		const bool was_choosing = this->chooses_jump;
		ResetObjectToPlace();
		if (was_choosing) return this->InsertJump(row);

		const Order *order = row < 0 ? nullptr : this->GetVehicle()->GetOrder(row);
		// A Ctrl click only shows the destination on the map; selection and child windows stay. An
		// order without a location scrolls nowhere.
		if (_ctrl_pressed && order != nullptr) {
			const TileIndex where = order->GetLocation(this->GetVehicle());
			if (where != INVALID_TILE) ScrollMainWindowToTile(where);
			return;
		}

		this->DeleteChildWindows();
		if (row < 0 || !this->IsMine()) {
			this->selected = -1;
		} else if (row != this->selected) {
			this->selected = row;
			// Pressing on a new row also begins a drag, which ends in `OnDragDrop`. The end row
			// has no order to drag.
			if (order != nullptr) SetObjectToPlaceWnd(SPR_CURSOR_MOUSE, 0, HLS_DRAG, this);
		} else if (order != nullptr && order->IsType(OT_GOTO_STATION) && this->GetVehicle()->type == VEH_TRAIN) {
			// A click on the row that is already selected moves a train's stopping place on by
			// one, and the remainder leads from the last back to the first.
			this->ModifyAt(row, MOF_STOP_LOCATION, (order->GetStopLocation() + 1) % OSL_END);
		}
		this->UpdateButtonState();
	}

	/** Drops the selected order on a row; behind the last one it becomes the last. */
	void MoveTo(int row)
	{
		const int last = this->GetVehicle()->GetNumOrders() - 1;
		// With four orders, a drop on the end row 4 becomes row 3. An empty list gives -1 and is
		// left alone.
		const int to = std::min(row, last);
		if (to < 0 || to == this->selected) return;
		const OrderToMove wish{
			this->GetVehicle()->index, static_cast<VehicleOrderID>(this->selected), static_cast<VehicleOrderID>(to)};
		if (!this->Give(wish, CMD_MOVE_ORDER, TXT_ERROR_CANT_MOVE_ORDER)) return;
		this->Select(-1);
		this->UpdateButtonState();
	}

	/* Buttons. */

	void PressButton(int widget)
	{
		// No flag has this value, so it never equals the current setting, and the handlers take
		// any negative value as a wish to switch.
		constexpr int TOGGLE = -1;
		switch (widget) {
			case W_SKIP: this->OrderClick_Skip(); break;
			case W_DELETE: this->OrderClick_Delete(); break;
			case W_GO_TO: this->OrderClick_Goto(); break;
			case W_NON_STOP: this->OrderClick_Nonstop(TOGGLE); break;
			case W_FULL_LOAD: this->OrderClick_FullLoad(TOGGLE); break;
			case W_UNLOAD: this->OrderClick_Unload(TOGGLE); break;
			case W_SERVICE: this->OrderClick_Service(TOGGLE); break;
			default: break;
		}
	}

	void OpenMenu(int widget)
	{
		// Only this menu works without a selected order, since a new order can go to the end.
		if (widget == W_GO_TO) {
			ShowGoToMenu(this, this->GetVehicle()->type);
		} else if (const Order *order = this->GetSelectedOrder()) {
			ShowOrderMenu(this, widget, *order);
		}
	}

	void OrderClick_Skip()
	{
		const Vehicle *v = this->GetVehicle();
		const VehicleOrderID count = v->GetNumOrders();
		// With fewer than two orders there is nowhere to skip to, and a Ctrl skip to the current
		// order would change nothing.
		if (count < 2 || (_ctrl_pressed && v->current_order_index == this->GetPlace())) return;
		// The remainder wraps round: with three orders, 2 leads to 0.
		const VehicleOrderID to = _ctrl_pressed ? this->GetPlace() : (v->current_order_index + 1) % count;
		this->Give(OrderOfVehicle{v->index, to}, CMD_SKIP_TO_ORDER,
			_ctrl_pressed ? TXT_ERROR_CANT_SKIP_TO_ORDER : TXT_ERROR_CANT_SKIP_ORDER);
	}

	/** On the row behind the last order: gives up all orders. */
	void OrderClick_Delete()
	{
		/* In a network game the order is still there until the command comes back. */
		const int next = this->selected + (_networking ? 1 : 0);
		const OrderOfVehicle wish{this->GetVehicle()->index, this->GetPlace()};
		if (!this->Give(wish, CMD_DELETE_ORDER, TXT_ERROR_CANT_DELETE_ORDER)) return;
		// Deleting row 1 of four selects the order after it. Alone, three are left and it has
		// moved up to row 1. In a network all four are still there, so row 2 is taken, and the
		// selection follows when the deletion arrives. After the last order nothing is selected.
		// `next` was worked out before the command because that can already change the selection.
		this->Select(next < this->GetVehicle()->GetNumOrders() ? next : -1);
		this->UpdateButtonState();
	}

	void Refit()
	{
		const Vehicle *v = this->GetVehicle();
		if (this->GetSelectedOrder() == nullptr) return;
		// The refit window is a child of this one and so closes when the selection goes. Ctrl
		// skips it and takes the refit out of the order.
		if (!_ctrl_pressed) return ShowVehicleRefitWindow(v, this->GetPlace(), this);
		const OrderRefit none{
			.vehicle = v->index, .place = this->GetPlace(), .cargo = CARGO_NO_REFIT, .subtype = CARGO_NO_REFIT};
		DoCommandP(v->tile, none, CMD_ORDER_REFIT);
	}

	void OrderClick_Nonstop(int value)
	{
		const Order *order = this->GetSelectedOrder();
		const VehicleType type = this->GetVehicle()->type;
		if (order == nullptr || (type != VEH_TRAIN && type != VEH_ROAD) || value == order->GetNonStopType()) return;
		// The exclusive or flips only the bit for stations on the way; whether the vehicle stops
		// at the destination stays as it was.
		this->Modify(
			MOF_NON_STOP, value >= 0 ? value : order->GetNonStopType() ^ ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS);
	}

	void OrderClick_FullLoad(int value)
	{
		const Order *order = this->GetSelectedOrder();
		if (order == nullptr || value == order->GetLoadType()) return;
		// From the default the toggle leads to OLF_FULL_LOAD_ANY, and from each other type, not
		// just that one, back to the default.
		const int other = order->GetLoadType() == OLF_LOAD_IF_POSSIBLE ? OLF_FULL_LOAD_ANY : OLF_LOAD_IF_POSSIBLE;
		this->Modify(MOF_LOAD, value >= 0 ? value : other);
	}

	void OrderClick_Unload(int value)
	{
		const Order *order = this->GetSelectedOrder();
		if (order == nullptr || value == order->GetUnloadType()) return;
		const int other = order->GetUnloadType() == OUF_UNLOAD_IF_POSSIBLE ? OUF_UNLOAD : OUF_UNLOAD_IF_POSSIBLE;
		this->Modify(MOF_UNLOAD, value >= 0 ? value : other);
	}

	void OrderClick_Service(int value)
	{
		const Order *order = this->GetSelectedOrder();
		if (order == nullptr) return;
		// A wish is one of the DA_ actions while the order holds flags, so the two are not
		// compared as in the other handlers.
		const int other = (order->GetDepotOrderType() & ODTF_SERVICE) != 0 ? DA_ALWAYS_GO : DA_SERVICE;
		this->Modify(MOF_DEPOT_ACTION, value >= 0 ? value : other);
	}

	void AskConditionValue()
	{
		constexpr int BYTES = 5;
		constexpr int WIDTH = 100;
		const Order *order = this->GetSelectedOrder();
		if (order == nullptr) return;
		// The question starts from the present value in the player's unit; the answer arrives in
		// `OnQueryTextFinished`.
		SetDParam(0, GetShownConditionValue(*order));
		ShowQueryString(
			TXT_COMMON_PLAIN_NUMBER, TXT_ORDER_QUERY_CONDITION_VALUE_CAPTION, BYTES, WIDTH, this, CS_NUMERAL);
	}

	/* New orders. */

	/** Takes the pointer: the next click names a destination, or the row to which a jump leads. */
	void StartChoosing(bool jump)
	{
		_place_clicked_vehicle = INVALID_VEHICLE;
		// Comes before the flag and the button: taking the pointer ends an earlier choice, and
		// `OnPlaceObjectAbort` would clear them again.
		SetObjectToPlaceWnd(ANIMCURSOR_PICKSTATION, 0, HLS_AREA, this);
		this->chooses_jump = jump;
		this->SetWidgetLoweredState(W_GO_TO, true);
		this->SetWidgetDirty(W_GO_TO);
	}

	// The lowered button doubles as the sign that a choice is under way, for destinations and
	// jumps alike. A second press gives it up.
	void OrderClick_Goto() { this->IsWidgetLowered(W_GO_TO) ? ResetObjectToPlace() : this->StartChoosing(false); }

	void ChooseNewOrder(int value)
	{
		switch (value) {
			case GO_TO: this->OrderClick_Goto(); break;
			case GO_TO_NEAREST_DEPOT: this->Insert(GetOrderToNearestDepot(this->GetVehicle())); break;
			case GO_TO_JUMP: this->StartChoosing(true); break;
			default: break;
		}
	}

	bool Insert(const Order &order) const
	{
		// The selection is not touched here; it moves when the change is reported to
		// `OnInvalidateData`.
		const OrderToInsert wish{this->GetVehicle()->index, this->GetPlace(), order.Pack()};
		return this->Give(wish, CMD_INSERT_ORDER, TXT_ERROR_CANT_INSERT_ORDER);
	}

	/** A jump to the order in a row; the first order can only jump to itself. */
	void InsertJump(int row) const
	{
		// With three orders rows 0 to 2 will do and the end row 3 will not. An empty list allows
		// row 0, where the new jump itself will be.
		if (row < 0 || row >= std::max<int>(this->GetVehicle()->GetNumOrders(), 1)) return;
		Order order;
		order.MakeConditional(row);
		this->Insert(order);
	}

	/** Shares or copies the orders of a clicked vehicle; false when the click means what is below it. */
	bool TakeOrdersOf(const Vehicle *clicked)
	{
		const Vehicle *v = this->GetVehicle();
		if (clicked->type != v->type) return false;
		// A click on any part of a train means the whole. A chain that has no primary vehicle at
		// its head has no orders to take.
		if (!clicked->IsPrimaryVehicle()) clicked = clicked->First();
		if (!clicked->IsPrimaryVehicle() || clicked == v) return false;
		// A plain click copies only into an empty list, so existing orders are not lost by
		// accident. To replace them by shared ones takes Ctrl.
		if (v->GetNumOrders() != 0 && !_ctrl_pressed) return false;

		const OrdersToClone wish{v->index, clicked->index, _ctrl_pressed ? CO_SHARE : CO_COPY};
		const StringID error = _ctrl_pressed ? TXT_ERROR_CANT_SHARE_ORDERS : TXT_ERROR_CANT_COPY_ORDERS;
		if (this->Give(wish, CMD_CLONE_ORDER, error)) {
			this->Select(-1);
			ResetObjectToPlace();
		}
		// The click is used up even when the command failed; otherwise the tile below would become
		// an order.
		return true;
	}

	/* What the buttons show. */

	enum Plane { PLANE_STATION, PLANE_DEPOT, PLANE_JUMP };

	void ShowPlane(Plane plane)
	{
		const auto show = [this](int widget, int shown) {
			// Layouts differ in which stacks they have, so one that is absent is passed over. The
			// numbers of the enum are the positions of the planes.
			if (auto *planes = this->GetWidget<NWidgetStacked>(widget)) planes->SetDisplayedPlane(shown);
		};
		show(W_PLANES, plane);
		// This stack has one plane for stations and depots together and a second for jumps.
		show(W_PLANES_LEFT, plane == PLANE_JUMP ? 1 : 0);
		show(W_PLANES_MIDDLE, plane);
		show(W_PLANES_RIGHT, plane);
	}

	void UpdateButtonState()
	{
		if (!this->IsMine()) return;
		const Vehicle *v = this->GetVehicle();
		const int count = v->GetNumOrders();
		const bool is_shared = v->IsOrderListShared();
		const bool has_end = is_shared || count > 0; // and it can be deleted
		this->SetWidgetDisabledState(W_SKIP, count < 2);
		// With three orders, rows 0 to 3 can be deleted. In an empty list row 0 is the end, which
		// can be deleted only if the list is shared.
		this->SetWidgetDisabledState(W_DELETE, this->selected < 0 || this->selected >= count + (has_end ? 1 : 0));
		this->SetWidgetDisabledState(W_SHARED, !is_shared);

		this->SetWidgetsLoweredState(false, W_NON_STOP, W_FULL_LOAD, W_UNLOAD, W_SERVICE);
		// Everything starts raised and disabled, and `ShowOrder` then enables what suits the
		// order, so no state is left from the previous selection.
		this->SetWidgetsDisabledState(true, W_NON_STOP, W_FULL_LOAD, W_UNLOAD);
		this->ShowPlane(PLANE_STATION);
		if (const Order *order = this->GetSelectedOrder()) this->ShowOrder(*order);
		this->SetDirty();
	}

	void ShowOrder(const Order &order)
	{
		const OrderNonStopFlags non_stop = order.GetNonStopType();
		switch (order.GetType()) {
			case OT_GOTO_STATION:
				// A vehicle that passes its destination neither loads nor unloads there.
				this->SetWidgetsDisabledState((non_stop & ONSF_NO_STOP_AT_DESTINATION) != 0, W_FULL_LOAD, W_UNLOAD);
				this->SetWidgetLoweredState(W_FULL_LOAD, order.GetLoadType() == OLF_FULL_LOAD_ANY);
				this->SetWidgetLoweredState(W_UNLOAD, order.GetUnloadType() == OUF_UNLOAD);
				break;
			case OT_GOTO_DEPOT:
				this->ShowPlane(PLANE_DEPOT);
				this->SetWidgetLoweredState(W_SERVICE, (order.GetDepotOrderType() & ODTF_SERVICE) != 0);
				break;
			// Has nothing of its own to show but still needs the non-stop button, which is set
			// after the switch; jumps and other types return before that.
			case OT_GOTO_WAYPOINT: break;
			case OT_CONDITIONAL: return this->ShowJump(order);
			default: return;
		}
		this->SetWidgetDisabledState(W_NON_STOP, false);
		this->SetWidgetLoweredState(W_NON_STOP, (non_stop & ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS) != 0);
	}

	void ShowJump(const Order &order)
	{
		const OrderConditionVariable variable = order.GetConditionVariable();
		this->ShowPlane(PLANE_JUMP);
		// These widgets are used without a check because `UpdateButtonState` has already made sure
		// that the window has buttons.
		this->GetWidget<NWidgetCore>(W_CONDITION_VARIABLE)->data = _order_conditional_variable[variable];
		this->GetWidget<NWidgetCore>(W_CONDITION_COMPARATOR)->data =
			_order_conditional_condition[order.GetConditionComparator()];
		this->SetWidgetDisabledState(W_CONDITION_COMPARATOR, variable == OCV_UNCONDITIONALLY);
		// Needing service is a matter of yes or no and an unconditional jump tests nothing, so
		// neither has a number to enter.
		this->SetWidgetDisabledState(
			W_CONDITION_VALUE, variable == OCV_REQUIRES_SERVICE || variable == OCV_UNCONDITIONALLY);
	}

	int selected = -1; ///< a row; the one behind the last order can be selected, too
	// True while the pointer waits for a row as the target of a jump, false when it waits for a
	// destination.
	bool chooses_jump = false;
};

} // namespace

void ShowOrdersWindow(const Vehicle *v)
{
	DeleteWindowById(WCL_VEHICLE_DETAILS, v->index, false);
	DeleteWindowById(WCL_VEHICLE_TIMETABLE, v->index, false);
	// A window that is already open is only raised and so keeps its selection.
	if (BringWindowToFrontById(WCL_VEHICLE_ORDERS, v->index) == nullptr) OpenWindow<OrdersWindow>(GetOrdersDesc(v), v);
}
