/**
 * The window of a depot or hangar: the player buys, sells, starts and stops vehicles there, and puts trains together.
 */
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/depot.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "grid/tile_map.h"
#include "gui/map/place_window.h"
#include "gui/vehicle/depot_cells.h"
#include "gui/vehicle/vehicle_gui.h"
#include "station/depot.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "vehicle/order.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_windows.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/query.h"
#include "window/tooltip.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum DepotWidgets {
	W_CAPTION,
	W_SELL,
	W_SELL_CHAIN,
	W_SELL_ALL,
	W_REPLACE_ALL,
	W_MATRIX,
	W_V_SCROLL,
	W_H_SCROLL,
	W_NEW,
	W_CLONE,
	W_LOCATION,
	W_ORDERED_HERE,
	W_STOP_ALL,
	W_START_ALL,
	W_SELL_CHAIN_PLANES, ///< this one and the next are there for trains only
	W_H_SCROLL_PLANES,
};

// Selling has no click handler, as those two buttons are targets for dropped vehicles. The clone
// button is not a push button because it stays down while its tool is active.
constexpr Widgets _nested_depot_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_DEPOT_TRAIN_CAPTION}, ShadeBox{}, StickyBox{}},
	Row{
		Column{
			Matrix{W_MATRIX, Resize{1, 1}},
			Planes{W_H_SCROLL_PLANES, HScrollbar{W_H_SCROLL}},
		},
		Column{
			ImageButton{W_SELL, SPR_ICON_SELL, TXT_DEPOT_TIP_TRAIN_SELL, MinSize{23, 0}, Fill{0, 1}, Resize{0, 1}},
			Planes{
				W_SELL_CHAIN_PLANES,
				ImageButton{W_SELL_CHAIN, SPR_ICON_SELL_CHAIN, TXT_DEPOT_TIP_SELL_CHAIN, MinSize{23, 0}, Fill{0, 1},
					Resize{0, 1}},
			},
			PushImageButton{W_SELL_ALL, SPR_ICON_SELL_ALL, TXT_DEPOT_TIP_TRAIN_SELL_ALL, MinSize{23, 23}},
			PushImageButton{W_REPLACE_ALL, SPR_ICON_REPLACE_ALL, TXT_DEPOT_TIP_TRAIN_REPLACE_ALL, MinSize{23, 23}},
		},
		VScrollbar{W_V_SCROLL},
	},
	Row{
		Row{
			NCF_EQUAL_SIZE,
			PushTextButton{W_NEW, TXT_DEPOT_NEW_TRAIN, Fill{1, 1}, Resize{1, 0}},
			TextButton{W_CLONE, TXT_DEPOT_CLONE_TRAIN, Fill{1, 1}, Resize{1, 0}},
			PushTextButton{W_LOCATION, TXT_COMMON_LOCATION, TXT_DEPOT_TIP_TRAIN_LOCATION, Fill{1, 1}, Resize{1, 0}},
		},
		PushTextButton{W_ORDERED_HERE, TXT_COMMON_SYMBOL_TRAIN, TXT_DEPOT_TIP_TRAIN_LIST, MinSize{16, 12}, Fill{0, 1}},
		PushImageButton{W_STOP_ALL, SPR_FLAG_STOPPED, TXT_DEPOT_TIP_TRAIN_STOP_ALL, MinSize{16, 12}, Fill{0, 1}},
		PushImageButton{W_START_ALL, SPR_FLAG_RUNNING, TXT_DEPOT_TIP_TRAIN_START_ALL, MinSize{16, 12}, Fill{0, 1}},
		ResizeBox{},
	},
};

constexpr WindowDesc MakeDepotDesc(int16_t width, int16_t height)
{
	return {
		.default_width = width,
		.default_height = height,
		.cls = WCL_VEHICLE_DEPOT,
		.flags = WDFL_AUTO_RAISE,
		.nwid_parts = _nested_depot_widgets,
	};
}
// Indexed by vehicle type, like the symbols below, so the entries stand in the order of
// VehicleType.
constexpr WindowDesc _depot_descs[VEH_COMPANY_END] = {
	MakeDepotDesc(362, 123), MakeDepotDesc(316, 97), MakeDepotDesc(306, 99), MakeDepotDesc(332, 99)};

constexpr StringID _list_symbols[VEH_COMPANY_END] = {
	TXT_COMMON_SYMBOL_TRAIN, TXT_COMMON_SYMBOL_LORRY, TXT_COMMON_SYMBOL_SHIP, TXT_COMMON_SYMBOL_AIRCRAFT};

VehicleID GetIndex(const Vehicle *v) { return v != nullptr ? v->index : INVALID_VEHICLE; }

/** Puts a part of a train, or a whole one, where it was dropped: before a wagon, or behind a train without one. */
void TrainDepotMoveVehicle(const Train *wagon, const Vehicle *selected, const Vehicle *head)
{
	// Dropping something on itself changes nothing.
	if (wagon == selected) return;
	const Vehicle *behind = nullptr;
	if (wagon != nullptr) {
		// Going before a wagon means going behind its predecessor. In a train A-B-C, C dropped on
		// B goes behind A.
		behind = wagon->Previous();
		if (behind == nullptr) return; // nothing goes before the front
	} else if (head != nullptr) {
		behind = Vehicle::Get(head->index)->Last();
	}
	// It is there already: B dropped on C in A-B-C would have to go behind itself.
	if (behind == selected) return;
	// Without a wagon or a train under it, there is no vehicle to go behind, and INVALID_VEHICLE
	// asks for a row of its own. Ctrl is passed on and takes along what follows.
	const TrainPartToMove move{selected->index, GetIndex(behind), _ctrl_pressed};
	DoCommandP(selected->tile, move, CMD_MOVE_RAIL_VEHICLE | CMD_MSG(TXT_ERROR_CANT_MOVE_VEHICLE));
}

/** Tells what a vehicle carries, or with `whole_chain` also those behind it. */
void ShowCargoTooltip(const Vehicle *v, bool whole_chain)
{
	CargoArray capacity;
	CargoArray load;
	unsigned vehicles = 0;
	for (const Vehicle *part = v; part != nullptr; part = part->Next()) {
		// Also keeps a part without a valid cargo from indexing outside the arrays.
		if (part->cargo_capacity != 0 && part->cargo_type < NUM_CARGO) {
			capacity[part->cargo_type] += part->cargo_capacity;
			load[part->cargo_type] += part->cargo.Count();
		}
		// Only trains are counted and cut short. Their articulated parts are one vehicle, so the
		// loop goes on to the last of them before it counts. For other types it runs through the
		// whole chain in any case.
		if (v->type != VEH_TRAIN || part->HasArticulatedPart()) continue;
		vehicles++;
		if (!whole_chain) break;
	}

	std::string details;
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		// Tests the capacity and not the load, so an empty vehicle still tells what it could
		// carry.
		if (capacity[cargo] == 0) continue;
		details += GetString(TXT_DEPOT_TIP_CARGO_LINE, {cargo, load[cargo], cargo, capacity[cargo]});
	}
	const bool counts = whole_chain && v->type == VEH_TRAIN;
	// The first parameter differs with the text: the number of vehicles for a whole train, the
	// model otherwise.
	GuiShowTooltips(counts ? TXT_DEPOT_TIP_TRAIN_CARGO : TXT_DEPOT_TIP_VEHICLE_CARGO,
		{counts ? vehicles : v->engine, StringParameter(std::move(details))});
}

// The window number is the tile of the depot. Vehicles are looked up again when the window is
// painted after a change, and at each click, since the cells may have changed in between. Dragging
// and cloning both occupy the cursor: `selected` belongs to a drag, the lowered clone button to
// the other tool. The changes to vehicles themselves go out as commands.
struct DepotWindow : Window {
	DepotWindow(TileIndex depot, VehicleType type) : type(type), cells(type, depot)
	{
		const WindowDesc &desc = _depot_descs[type];
		this->CreateNestedTree(desc);
		// Needs the widgets that were just created, and must be done before FinishInitNested(), so
		// that the window starts with the texts and planes of its type.
		this->SetupWidgetData();
		this->owner = GetTileOwner(depot);
		this->FinishInitNested(desc, static_cast<int>(depot));
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) this->SetNameParameter();
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *fill, Dimension *resize) override
	{
		if (widget != W_MATRIX) return;
		constexpr uint32_t LEAST_ROOM_FOR_TRAIN = 58;
		// The sizes read next are zero or out of date until this has run.
		this->cells.Measure();
		const uint32_t width = this->cells.GetWidth();
		const uint32_t height = this->cells.GetHeight();
		// The least size is a number of whole cells, such as 5 by 5 for road vehicles. Only the
		// width for trains is free: it changes by single pixels, while other types gain or lose a
		// column at a time.
		switch (this->type) {
			case VEH_TRAIN: *size = {width + LEAST_ROOM_FOR_TRAIN, 6 * height}; break;
			case VEH_ROAD: *size = {5 * width, 5 * height}; break;
			default: *size = {3 * width, 3 * height}; break;
		}
		*resize = {this->type == VEH_TRAIN ? 1 : width, height};
		*fill = *resize;
	}

	void OnResize() override
	{
		auto *matrix = this->GetWidget<NWidgetCore>(W_MATRIX);
		this->vscroll.SetCapacityFromWidget(this, W_MATRIX);
		int columns = 1;
		if (this->type == VEH_TRAIN) {
			// For trains the horizontal bar counts pixels of their pictures, without the header
			// and the column of lengths. For other types the bar is hidden and merely holds the
			// number of columns.
			this->hscroll.SetCapacity(this->cells.GetRoomForTrain(static_cast<int>(matrix->current_width)));
		} else {
			this->hscroll.SetCapacityFromWidget(this, W_MATRIX);
			columns = this->hscroll.capacity;
		}
		matrix->SetGrid(columns, this->vscroll.capacity);
	}

	void OnPaint() override
	{
		// The vehicles come first because the scroll bars are set from their number and lengths.
		if (this->must_find_vehicles) this->cells.FindVehicles();
		this->must_find_vehicles = false;
		this->vscroll.SetCount(this->cells.CountRows(this->GetView().columns));
		if (this->type == VEH_TRAIN) this->hscroll.SetCount(this->cells.GetLongestTrain());

		// The depot of another company can be looked at, located and asked for its vehicle list,
		// but nothing in it can be changed.
		this->SetWidgetsDisabledState(this->owner != _local_company, W_STOP_ALL, W_START_ALL, W_SELL, W_SELL_CHAIN,
			W_SELL_ALL, W_NEW, W_CLONE, W_REPLACE_ALL);
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_MATRIX) this->cells.Draw(r, this->GetView(), this->selected);
	}

	void OnClick(Point pt, int widget, int) override
	{
		const auto depot = static_cast<TileIndex>(this->window_number);
		switch (widget) {
			case W_MATRIX: this->ClickCell(this->FindSpot(pt)); break;
			case W_SELL_ALL: this->AskToSellAll(); break;
			case W_REPLACE_ALL:
				DoCommandP(depot, VehiclesInDepot{this->type},
					CMD_DEPOT_MASS_AUTO_REPLACE | CMD_MSG(TXT_ERROR_CANT_REPLACE_VEHICLES));
				break;
			case W_NEW:
				// Ends a tool that is still active, such as cloning, before the player turns to
				// buying.
				ResetObjectToPlace();
				ShowBuildVehicleWindow(depot, this->type);
				break;
			case W_CLONE: this->ToggleCloneTool(); break;
			case W_LOCATION: GoToTile(depot); break;
			case W_ORDERED_HERE:
				ShowVehicleListWindow(
					static_cast<CompanyID>(this->owner), this->type, VLK_DEPOT, this->GetDestinationOfOrders());
				break;
			case W_STOP_ALL:
			case W_START_ALL: {
				const VehiclesToStartStop all = {.type = this->type, .start = widget == W_START_ALL};
				DoCommandP(depot, all, CMD_MASS_START_STOP_VEHICLE);
				break;
			}
			default: break;
		}
	}

	void OnRightClick(Point pt, int widget) override
	{
		if (widget != W_MATRIX) return;
		const DepotSpot spot = this->FindSpot(pt);
		// Null behind the end of a train and in the empty row, where the general help is shown
		// instead.
		const Vehicle *v = GetDragged(spot);
		if (spot.action == DepotAction::DRAG && v != nullptr) {
			ShowCargoTooltip(v, _ctrl_pressed);
		} else {
			GuiShowTooltips(TXT_DEPOT_TIP_TRAIN_CELLS + this->type);
		}
	}

	void OnDragDrop(Point pt, int widget) override
	{
		// Taken before anything else, so the drag is over wherever the vehicle lands. The result
		// is null if it has vanished in the meantime.
		const Vehicle *dropped = this->TakeSelected();
		_cursor.vehicle_chain = false;
		if (dropped == nullptr) return;
		if (widget == W_MATRIX) {
			this->DropOnCell(dropped, this->FindSpot(pt));
		} else if ((widget == W_SELL || widget == W_SELL_CHAIN) && !this->IsWidgetDisabled(widget)) {
			// A drop is not a click, so the button is pressed here, and OnTimeout() raises it
			// again.
			this->HandleButtonClick(widget);
			this->Sell(dropped, widget == W_SELL_CHAIN || _ctrl_pressed);
		}
	}

	/** What is dragged takes all behind it along while Ctrl is held. */
	EventState OnCTRLStateChange() override
	{
		if (this->selected == INVALID_VEHICLE) return ES_NOT_HANDLED;
		_cursor.vehicle_chain = _ctrl_pressed;
		this->SetWidgetDirty(W_MATRIX);
		return ES_HANDLED;
	}

	/** A vehicle is hard to hit while it drives, so anywhere in the view of its own window will do. */
	void OnPlaceObject(Point, TileIndex) override
	{
		const Vehicle *v = CheckMouseOverVehicle();
		const Window *w = FindWindowFromPt(_cursor.pos.x, _cursor.pos.y);
		if (v == nullptr && w->window_class == WCL_VEHICLE_VIEW) v = Vehicle::Get(w->window_number);
		if (v != nullptr) this->Clone(v);
	}

	/** Takes the vehicle that was clicked in a depot. */
	void OnMouseLoop() override
	{
		// The click may have come from any depot window, including this one; the one whose clone
		// button is down takes it.
		if (_place_clicked_vehicle == INVALID_VEHICLE || !this->IsWidgetLowered(W_CLONE)) return;
		// Resets the number in the same step, so that one click buys one vehicle. The clicked one
		// may have gone since.
		const Vehicle *v = Vehicle::GetIfValid(std::exchange(_place_clicked_vehicle, INVALID_VEHICLE));
		if (v != nullptr) this->Clone(v);
	}

	// Cloning and dragging both take the cursor through SetObjectToPlaceWnd(), so the marks of
	// both are cleared here, whichever has ended.
	void OnPlaceObjectAbort() override
	{
		this->SetWidgetLoweredState(W_CLONE, false);
		this->SetWidgetDirty(W_CLONE);
		this->TakeSelected();
	}

	/** The buttons on which something was dropped. */
	void OnTimeout() override
	{
		this->SetWidgetsLoweredState(false, W_SELL, W_SELL_CHAIN);
		this->SetDirty();
	}

	// Only leaves a mark; several changes before the next paint then cost a single search.
	void OnInvalidateData(int) override { this->must_find_vehicles = true; }

	VehicleID GetSelected() const { return this->selected; }

protected:
	// The window for buying has the number of its depot's tile, which is how it is found here.
	void OnClose() override { DeleteWindowById(WCL_BUILD_VEHICLE, this->window_number); }

private:
	/** Texts and pictures for the type. */
	void SetupWidgetData()
	{
		// The type is added to the tip for all buttons, but to the data only by those callers
		// whose text or picture differs between types; the location and the flags look alike for
		// all.
		const auto set = [this](int widget, uint32_t data, StringID tip) {
			this->GetWidget<NWidgetCore>(widget)->SetDataTip(data, tip + this->type);
		};
		set(W_SELL, SPR_ICON_SELL + this->type, TXT_DEPOT_TIP_TRAIN_SELL);
		set(W_SELL_ALL, SPR_ICON_SELL_ALL + this->type, TXT_DEPOT_TIP_TRAIN_SELL_ALL);
		set(W_REPLACE_ALL, SPR_ICON_REPLACE_ALL + this->type, TXT_DEPOT_TIP_TRAIN_REPLACE_ALL);
		set(W_NEW, TXT_DEPOT_NEW_TRAIN + this->type, TXT_DEPOT_TIP_NEW_TRAIN);
		set(W_CLONE, TXT_DEPOT_CLONE_TRAIN + this->type, TXT_DEPOT_TIP_CLONE_TRAIN);
		set(W_LOCATION, TXT_COMMON_LOCATION, TXT_DEPOT_TIP_TRAIN_LOCATION);
		set(W_ORDERED_HERE, _list_symbols[this->type], TXT_DEPOT_TIP_TRAIN_LIST);
		set(W_STOP_ALL, SPR_FLAG_STOPPED, TXT_DEPOT_TIP_TRAIN_STOP_ALL);
		set(W_START_ALL, SPR_FLAG_RUNNING, TXT_DEPOT_TIP_TRAIN_START_ALL);
		this->GetWidget<NWidgetCore>(W_CAPTION)->data = TXT_DEPOT_TRAIN_CAPTION + this->type;
		if (this->type == VEH_TRAIN) return;
		// Other types have no chains to sell and do not scroll sideways.
		for (const int planes : {W_SELL_CHAIN_PLANES, W_H_SCROLL_PLANES}) {
			this->GetWidget<NWidgetStacked>(planes)->SetDisplayedPlane(PLANE_NONE);
		}
	}

	/** A hangar has the name of its airport, a depot that of its town. */
	void SetNameParameter() const
	{
		const auto depot = static_cast<TileIndex>(this->window_number);
		SetDParam(0, this->type == VEH_AIRCRAFT ? GetStationIndex(depot) : Depot::GetByTile(depot)->town);
	}
	uint16_t GetDestinationOfOrders() const
	{
		const auto depot = static_cast<TileIndex>(this->window_number);
		// The depot's own number, not the town's as in the caption, because a town can have
		// several depots.
		return this->type == VEH_AIRCRAFT ? GetStationIndex(depot) : Depot::GetByTile(depot)->index;
	}

	DepotView GetView() const
	{
		const bool is_train = this->type == VEH_TRAIN;
		// Only trains are shifted sideways; for the others the capacity of the same bar is the
		// number of columns.
		return {is_train ? 1 : this->hscroll.capacity, this->vscroll.capacity, this->vscroll.position,
			is_train ? this->hscroll.position : 0};
	}

	/** Vehicles may have come and gone since the last paint. */
	DepotSpot FindSpot(Point pt)
	{
		const Rect r = this->GetWidget<NWidgetBase>(W_MATRIX)->GetCurrentRect();
		this->cells.FindVehicles();
		// The cells expect a point relative to their own corner. The right edge belongs to the
		// widget, so one from 10 to 309 is 300 wide.
		return this->cells.Find({pt.x - r.left, pt.y - r.top}, r.right - r.left + 1, this->GetView());
	}

	static const Vehicle *GetDragged(const DepotSpot &spot)
	{
		// In a train the part under the pointer is meant, not the train, and that is null behind
		// its end. Elsewhere the whole vehicle is.
		return spot.vehicle != nullptr && spot.vehicle->type == VEH_TRAIN ? spot.wagon : spot.vehicle;
	}

	void ClickCell(const DepotSpot &spot)
	{
		if (_thd.tool_style != HLS_NONE) { // another vehicle is wanted
			// The click is only noted, and the window that owns the tool picks it up in
			// OnMouseLoop(). The empty row below the trains gives INVALID_VEHICLE, which counts as
			// no click.
			if (spot.action != DepotAction::NONE) _place_clicked_vehicle = GetIndex(spot.vehicle);
			return;
		}
		switch (spot.action) {
			case DepotAction::NONE: break;
			case DepotAction::DRAG: this->StartDrag(GetDragged(spot)); break;
			case DepotAction::SHOW: ShowVehicleViewWindow(spot.vehicle->index); break;
			case DepotAction::START_STOP:
				DoCommandP(spot.vehicle->tile, VehicleToStartStop{spot.vehicle->index, false},
					CMD_START_STOP_VEHICLE | CMD_MSG(TXT_ERROR_CANT_STOP_OR_START_TRAIN + this->type));
				break;
		}
	}

	/* Dragging. */

	void StartDrag(const Vehicle *v)
	{
		if (v == nullptr) return;
		// Ships and aircraft keep the full length and so get no shift below. A part two units
		// shorter than full is shifted by 4.
		int length = FULL_PART_LENGTH;
		if (const Train *train = Train::From(v)) length = train->part_length;
		if (const RoadVehicle *rv = RoadVehicle::From(v)) length = rv->part_length;

		SetObjectToPlaceWnd(v->GetImage(GetDirectionInWindows()), GetPaletteInWindows(v), HLS_DRAG, this);
		// Set after the cursor has been taken: OnPlaceObjectAbort() clears it, should an earlier
		// tool of this window end there.
		this->selected = v->index;
		_cursor.sprite_x_shift = (FULL_PART_LENGTH - length) * 2;
		_cursor.vehicle_chain = _ctrl_pressed;
		this->SetDirty();
	}

	/** Nothing is dragged any longer; tells what was. */
	const Vehicle *TakeSelected()
	{
		this->SetWidgetDirty(W_MATRIX);
		return Vehicle::GetIfValid(std::exchange(this->selected, INVALID_VEHICLE));
	}

	void DropOnCell(const Vehicle *dropped, const DepotSpot &spot) const
	{
		// A drop on the number, the flag or the length of a train does nothing.
		if (spot.action != DepotAction::DRAG) return;
		// Other vehicles cannot be rearranged, so dropping one on another is ignored.
		if (GetDragged(spot) != dropped) {
			if (this->type == VEH_TRAIN) TrainDepotMoveVehicle(spot.wagon, dropped, spot.vehicle);
		} else if (this->type == VEH_TRAIN && _ctrl_pressed) {
			// Dropped on itself with Ctrl held, a rail vehicle is turned round. Without Ctrl the
			// same gesture is a mere click and opens the window of the vehicle below, if it is a
			// primary one.
			DoCommandP(dropped->tile, TrainToTurn{dropped->index, true},
				CMD_REVERSE_TRAIN_DIRECTION | CMD_MSG(TXT_ERROR_CANT_TURN_RAIL_VEHICLE));
		} else if (spot.vehicle->IsPrimaryVehicle()) {
			ShowVehicleViewWindow(spot.vehicle->index);
		}
	}

	/* Buying and selling. */

	/** The next vehicle that is bought here takes over its orders. */
	void Sell(const Vehicle *v, bool with_rest) const
	{
		// Read before the command, like the orders: after a sale the vehicle must not be touched
		// any more.
		const TileIndex depot = v->tile;
		const bool has_orders = v->IsPrimaryVehicle();
		if (has_orders) {
			BackupVehicleOrders(v);
			_backup_orders_tile = depot;
		}
		// Only trains can be sold with what follows; Ctrl has no effect on other types.
		const VehicleToSell sold = {v->index, this->type == VEH_TRAIN && with_rest};
		const CommandCost result = DoCommandP(depot, sold, _veh_sell_proc_table[this->type]);
		// The vehicle still has its orders if the sale failed, so the next one bought must not get
		// them.
		if (result.Failed() && has_orders) _backup_orders_tile = 0;
	}

	void AskToSellAll()
	{
		// Looks again, so that the question is not asked about a depot that has become empty since
		// the last paint.
		this->cells.FindVehicles();
		if (this->cells.IsEmpty()) return;
		// The caption of the question is that of the window and needs the same parameter.
		this->SetNameParameter();
		ShowQuery(
			TXT_DEPOT_TRAIN_CAPTION + this->type, TXT_DEPOT_SELL_ALL_QUESTION, this, DepotSellAllConfirmationCallback);
	}
	static void DepotSellAllConfirmationCallback(Window *w, bool confirmed)
	{
		// The window may be gone by the time the player answers.
		if (!confirmed || w == nullptr) return;
		const auto *depot = static_cast<DepotWindow *>(w);
		DoCommandP(
			static_cast<TileIndex>(depot->window_number), VehiclesInDepot{depot->type}, CMD_DEPOT_SELL_ALL_VEHICLES);
	}

	void ToggleCloneTool()
	{
		if (this->IsWidgetLowered(W_CLONE)) {
			ResetObjectToPlace();
			return;
		}
		// Forgets a click from before the tool was taken, which OnMouseLoop() would otherwise
		// clone at once.
		_place_clicked_vehicle = INVALID_VEHICLE;
		SetObjectToPlaceWnd(SPR_CURSOR_CLONE + this->type, 0, HLS_AREA, this);
		this->SetWidgetLoweredState(W_CLONE, true);
		this->SetDirty();
	}

	/** Buys a vehicle like the one that was clicked; with Ctrl they share their orders. */
	void Clone(const Vehicle *clicked) const
	{
		// Any part of a vehicle can be clicked, but the whole chain is copied, starting from its
		// front.
		const Vehicle *v = clicked->First();
		// Leaves out vehicles that no company can own and chains of wagons without an engine. The
		// limit also keeps the type within the range of the error texts below.
		if (v->type >= VEH_COMPANY_END || !v->IsPrimaryVehicle()) return;
		DoCommandP(static_cast<TileIndex>(this->window_number), VehicleToClone{v->index, _ctrl_pressed},
			CMD_CLONE_VEHICLE | CMD_MSG(TXT_ERROR_CANT_BUY_TRAIN + v->type), CcCloneVehicle);
		// The tool is good for one vehicle and ends even if the command fails.
		ResetObjectToPlace();
	}

	VehicleType type;
	DepotCells cells;
	// Starts as true, so that the first paint fills the cells.
	bool must_find_vehicles = true;
	VehicleID selected = INVALID_VEHICLE; ///< is dragged
};

} // namespace

void ShowDepotWindow(TileIndex tile, VehicleType type)
{
	// An open window is kept as it is, and the orders of a vehicle sold there remain available.
	if (BringWindowToFrontById(WCL_VEHICLE_DEPOT, static_cast<int>(tile)) != nullptr) return;
	OpenWindow<DepotWindow>(tile, type);
	_backup_orders_tile = 0; // a vehicle that is bought now has nothing to do with one that was sold before
}

void DeleteDepotHighlightOfVehicle(const Vehicle *v)
{
	if (_special_mouse_mode != MOUSE_MODE_DRAG_DROP) return;
	// The window is found by the tile of the vehicle, so this works only while that is still the
	// depot's tile. The cast gives null if no window is open there.
	const auto *w = dynamic_cast<DepotWindow *>(FindWindowById(WCL_VEHICLE_DEPOT, static_cast<int>(v->tile)));
	// Dropping the tool ends the drag of a vehicle that is about to be out of reach; drags of
	// others go on.
	if (w != nullptr && w->GetSelected() == v->index) ResetObjectToPlace();
}

void CcCloneVehicle(const CommandCost &result, const CommandContainer &)
{
	// After a failure there is no new vehicle to show.
	if (result.Succeeded()) ShowVehicleViewWindow(_new_vehicle_id);
}
