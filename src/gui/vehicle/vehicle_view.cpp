/**
 * The window that follows a vehicle, tells what it is doing, and gives it the everyday commands.
 */
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/roadveh.h"
#include "catalogue/texts/train.h"
#include "catalogue/texts/vehicle.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/vehicle/order_gui.h"
#include "gui/vehicle/vehicle_details.h"
#include "gui/vehicle/vehicle_gui.h"
#include "settings/client_settings.h"
#include "station/depot.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_windows.h"
#include "viewport/scene.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Shows one vehicle in a viewport, with a status bar and a column of command buttons. The window
// number is the vehicle's index, and the vehicle is looked up afresh by it for each event. Stacked
// planes swap buttons in place, depending on whether the vehicle is stopped in a depot; a tick
// checks that and repaints on a change. StatusText turns the vehicle's state into a text and its
// parameters just before drawing. The functions at the end open the window, move it to another
// vehicle, and stop the main view from following one.
enum VehicleViewWidgets {
	W_CAPTION,
	W_VIEW,
	// Numbering jumps to the value of VVW_START_STOP and counts on from there, then jumps again at
	// W_REFIT. An entry added in between must not run into VVW_REFIT.
	W_STATUS = VVW_START_STOP,
	W_CENTRE,
	W_DEPOT,
	W_REFIT = VVW_REFIT,
	W_ORDERS,
	W_DETAILS,
	W_CLONE,
	W_DEPOT_OR_CLONE,
	W_REFIT_OR_TURN,
	W_TURN,
	W_PASS_SIGNAL,
	W_TRAINS_ONLY,
};

/** The planes of W_DEPOT_OR_CLONE, then those of W_REFIT_OR_TURN. */
enum PlaneSelections {
	SEL_DEPOT,
	SEL_CLONE,
	// Starts again at 0, as planes count from 0 in each stack: SEL_REFIT equals SEL_DEPOT and
	// SEL_TURN equals SEL_CLONE. The order must be that of the planes in the widget tree.
	SEL_REFIT = 0,
	SEL_TURN,
};

constexpr MinSize BUTTON{18, 18};

constexpr Widgets _nested_vehicle_view_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_VEHICLE_VIEW_CAPTION, TXT_COMMON_TIP_TITLE_BAR}, ShadeBox{}, StickyBox{}},
	Row{
		Panel{Inset{Padding{2}, Viewport{W_VIEW, MinSize{226, 84}, Padding{1}, Resize{1, 1}}}},
		Column{
			PushImageButton{W_CENTRE, SPR_ICON_CENTRE_VIEW, BUTTON},
			Planes{W_DEPOT_OR_CLONE, PushImageButton{W_DEPOT, SPR_ICON_GOTO_DEPOT, BUTTON},
				PushImageButton{W_CLONE, SPR_ICON_CLONE, BUTTON}},
			Planes{W_TRAINS_ONLY,
				PushImageButton{W_PASS_SIGNAL, SPR_ICON_PASS_SIGNAL, TXT_TRAIN_VIEW_TIP_IGNORE_SIGNAL, BUTTON}},
			Planes{W_REFIT_OR_TURN, PushImageButton{W_REFIT, SPR_ICON_REFIT, BUTTON},
				PushImageButton{W_TURN, SPR_ICON_TURN_AROUND, TXT_ROADVEH_VIEW_TIP_TURN_AROUND, BUTTON}},
			PushImageButton{W_ORDERS, SPR_ICON_ORDERS, BUTTON},
			PushImageButton{W_DETAILS, SPR_ICON_DETAILS, BUTTON},
			Panel{MinSize{18, 0}, Fill{0, 1}, Resize{0, 1}},
		},
	},
	Row{PushPanel{W_STATUS, TextLines{1, 2}, Fill{1, 0}, Resize{1, 0}}, ResizeBox{}},
};

constexpr WindowDesc _vehicle_view_desc{
	.default_width = 250,
	.default_height = 116,
	.cls = WCL_VEHICLE_VIEW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_vehicle_view_widgets,
};

// Higher by 134 - 116 = 18, the height of the one extra button that trains have.
constexpr WindowDesc _train_view_desc{
	.default_width = 250,
	.default_height = 134,
	.cls = WCL_VEHICLE_VIEW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_vehicle_view_widgets,
};

/* By vehicle type. */

constexpr SpriteID vehicle_view_goto_depot_sprites[VEH_COMPANY_END] = {
	SPR_ICON_GOTO_DEPOT, SPR_ICON_GOTO_DEPOT + 1, SPR_ICON_GOTO_DEPOT + 3, SPR_ICON_GOTO_DEPOT + 2};

bool CanTurn(VehicleType type) { return type == VEH_TRAIN || type == VEH_ROAD; }

/** What a vehicle is doing, in a line; sets the text's parameters. */
class StatusText {
public:
	explicit StatusText(const Vehicle *v) : v(v), train(Train::From(v)) {}

	// The first match wins: a crash hides all else, a breakdown hides a stop, and the order counts
	// only for a vehicle that is neither stopped nor stuck. Parameters are left set for the
	// caller, who must draw the text before others are set.
	StringID Get() const
	{
		if (this->v->IsCrashed()) return TXT_VEHICLE_STATUS_CRASHED;
		// Aircraft are left out, so a counter of 1 doesn't change their text.
		if (this->v->type != VEH_AIRCRAFT && this->v->breakdown_counter == 1) return TXT_VEHICLE_STATUS_BROKEN_DOWN;
		if (this->v->IsStopped()) return this->GetStopped();
		// The train pointer is null for other types, which therefore never count as stuck. A train
		// that is loading shows that instead.
		const bool is_stuck = this->train != nullptr && (this->train->rail_flags & TF_STUCK) != 0;
		if (is_stuck && !this->v->current_order.IsType(OT_LOADING)) return TXT_TRAIN_STATUS_STUCK;
		return this->GetByOrder();
	}

private:
	const Vehicle *v;
	const Train *train; ///< the same, or null

	/** The text, or the one behind it, which also tells the speed. */
	StringID WithSpeed(StringID text, size_t parameter) const
	{
		// Set even when speeds are hidden, in which case the plain text is returned. The parameter
		// is 1 where 0 holds the destination, otherwise 0.
		SetDParam(parameter, this->v->GetDisplaySpeed());
		return text + (_settings_client.gui.vehicle_speed ? 1 : 0);
	}

	StringID GetStopped() const
	{
		if (this->train == nullptr) return TXT_VEHICLE_STATUS_STOPPED;
		// A stopped train may still be rolling, so it counts as stopping until its shown speed is
		// 0. Only then is missing power reported.
		if (this->train->last_shown_speed != 0) return this->WithSpeed(TXT_TRAIN_STATUS_STOPPING, 0);
		return this->train->consist_power == 0 ? TXT_TRAIN_STATUS_NO_POWER : TXT_VEHICLE_STATUS_STOPPED;
	}

	StringID GetByOrder() const
	{
		const Order &order = this->v->current_order;
		// Set for all orders in advance; GetToDepot may replace it with a town, and the text for
		// no orders overwrites it with the speed.
		SetDParam(0, order.dest);
		switch (order.GetType()) {
			case OT_GOTO_STATION: return this->WithSpeed(TXT_VEHICLE_STATUS_TO_STATION, 1);
			case OT_GOTO_WAYPOINT: return this->WithSpeed(TXT_VEHICLE_STATUS_TO_WAYPOINT, 1);
			case OT_GOTO_DEPOT: return this->GetToDepot();
			case OT_LOADING: return TXT_VEHICLE_STATUS_LOADING;
			// A leaving aircraft drops out of the switch and gets one of the texts for having no
			// destination.
			case OT_LEAVESTATION:
				if (this->v->type != VEH_AIRCRAFT) return TXT_VEHICLE_STATUS_LEAVING;
				break;
			default: break;
		}
		// A vehicle that has orders but is following none of the above shows nothing, rather than
		// claiming to have no orders.
		if (this->v->GetNumOrders() != 0) return TXT_COMMON_EMPTY;
		return this->WithSpeed(TXT_VEHICLE_STATUS_NO_ORDERS, 0);
	}

	StringID GetToDepot() const
	{
		const Order &order = this->v->current_order;
		// An aircraft keeps the order's destination as parameter 0. For others the text wants the
		// depot's town, or INVALID_TOWN when the depot is gone.
		if (this->v->type != VEH_AIRCRAFT) {
			const Depot *depot = Depot::GetIfValid(order.dest);
			SetDParam(0, depot != nullptr ? depot->town : INVALID_TOWN);
		}
		const bool stays = (order.GetDepotActionType() & ODAF_HALT) != 0;
		// Each type has two texts in a row, without and with speed, hence the factor 2. A type of
		// value 1 with speeds shown ends up 2 * 1 + 1 = 3 behind the first.
		return this->WithSpeed((stays ? TXT_TRAIN_STATUS_TO_DEPOT : TXT_TRAIN_STATUS_SERVICE) + 2 * this->v->type, 1);
	}
};

// One refittable part is enough. Trains and road vehicles are searched along the whole chain; for
// other types the loop ends after the first part.
bool IsRefittable(const Vehicle *v)
{
	if (!v->IsStoppedInDepot()) return false;
	const bool with_parts = v->type == VEH_TRAIN || v->type == VEH_ROAD;
	for (const Vehicle *part = v; part != nullptr; part = with_parts ? part->Next() : nullptr) {
		if (IsEngineRefittable(part->engine)) return true;
	}
	return false;
}

struct VehicleViewWindow : Window {
	VehicleViewWindow(const WindowDesc &desc, int number)
	{
		this->CreateNestedTree(desc);
		const Vehicle *v = Vehicle::Get(number);
		this->owner = v->owner;
		// SetLooks comes before FinishInitNested, since the size of the view depends on whether it
		// has hidden W_TRAINS_ONLY.
		this->SetLooks(v->type);
		this->ChoosePlanes(v);
		this->FinishInitNested(desc, number);
		// Reads window_number, which this constructor doesn't set itself, so it has to follow
		// FinishInitNested.
		this->GetWidget<NWidgetViewport>(W_VIEW)->InitializeViewport(
			this, VIEWPORT_FOLLOW_VEHICLE | this->window_number, ZOOM_NORMAL);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_VIEW) return;
		size->width = 226;
		// Trains need 84 + 18 = 102 to match their extra button.
		size->height = this->IsOfTrain() ? 102 : 84;
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) SetDParam(0, this->window_number);
	}

	void OnPaint() override
	{
		const Vehicle *v = this->GetVehicle();
		const bool is_others = v->owner != _local_company;
		this->SetWidgetsDisabledState(is_others, W_DEPOT, W_CLONE, W_TURN, W_PASS_SIGNAL);
		// Refitting has a condition of its own besides ownership, so it is kept out of the shared
		// call above.
		this->SetWidgetDisabledState(W_REFIT, is_others || !IsRefittable(v));
		if (const Train *train = Train::From(v)) {
			this->SetWidgetLoweredState(W_PASS_SIGNAL, train->proceed_mode == TPM_SIGNAL);
		}
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_STATUS) return;
		constexpr int GAP = 2;
		const Vehicle *v = this->GetVehicle();
		const SpriteID flag = v->IsStopped() ? SPR_FLAG_STOPPED : SPR_FLAG_RUNNING;
		RowRect row = RowRect::Inside(r);
		// Takes the flag and its gap off the row, so the text is centred in what remains.
		const int flag_x = row.TakeStart(GetSpriteSize(flag).width, GAP).left;
		DrawSprite(flag, 0, flag_x, row.top);
		const StringID text = StatusText(v).Get();
		DrawString(row, text, TC_KEEP, ALIGN_CENTRE);
	}

	void OnClick(Point, int widget, int) override
	{
		const Vehicle *v = this->GetVehicle();
		const VehicleType type = v->type;
		switch (widget) {
			case W_STATUS: return this->ClickStatus(v);
			case W_CENTRE: return Centre(v);
			case W_DEPOT: {
				const DepotCommand how = _ctrl_pressed ? DEPOT_COMMAND_SERVICE : DEPOT_COMMAND_NONE;
				DoCommandP(v->tile, VehicleToDepot{.id = v->index, .command = how}, _send_to_depot_proc_table[type]);
				return;
			}
			case W_REFIT: return ShowVehicleRefitWindow(v, INVALID_VEH_ORDER_ID, this);
			// Ctrl gives the second meaning of a button: the timetable here, service only for the
			// depot, shared orders for cloning.
			case W_ORDERS: return _ctrl_pressed ? ShowTimetableWindow(v) : ShowOrdersWindow(v);
			case W_DETAILS: return ShowVehicleDetailsWindow(v);
			case W_CLONE:
				DoCommandP(v->tile, VehicleToClone{.vehicle = v->index, .share_orders = _ctrl_pressed},
					CMD_CLONE_VEHICLE | CMD_MSG(TXT_ERROR_CANT_BUY_TRAIN + type), CcCloneVehicle);
				return;
			case W_TURN: return Turn(v);
			case W_PASS_SIGNAL:
				DoCommandP(
					v->tile, OneVehicle{v->index}, CMD_FORCE_TRAIN_PROCEED | CMD_MSG(TXT_ERROR_CANT_IGNORE_SIGNAL));
				return;
			default: return;
		}
	}

	void OnTick() override
	{
		// A vehicle enters or leaves its depot without a click here, so this is polled; repainting
		// is saved while nothing changes.
		if (this->ChoosePlanes(this->GetVehicle())) this->SetDirty();
	}

	void OnResize() override
	{
		// The constructor makes the viewport last, so a resize before that has none to update.
		if (this->viewport != nullptr) this->GetWidget<NWidgetViewport>(W_VIEW)->UpdateViewportCoordinates(this);
	}

protected:
	void OnClose() override
	{
		// The windows opened from here carry the same vehicle number and close along with this
		// one.
		for (WindowClass cls : {WCL_VEHICLE_ORDERS, WCL_VEHICLE_REFIT, WCL_VEHICLE_DETAILS, WCL_VEHICLE_TIMETABLE}) {
			DeleteWindowById(cls, this->window_number, false);
		}
	}

private:
	/** It closes before its vehicle goes. */
	const Vehicle *GetVehicle() const { return Vehicle::Get(this->window_number); }
	// SetLooks hides that stack for all but trains, which makes it serve as the record of the
	// type.
	bool IsOfTrain() const { return !this->GetWidget<NWidgetStacked>(W_TRAINS_ONLY)->IsHidden(); }

	void SetLooks(VehicleType type)
	{
		this->GetWidget<NWidgetCore>(W_DEPOT)->data = vehicle_view_goto_depot_sprites[type];
		this->GetWidget<NWidgetCore>(W_CLONE)->data = SPR_ICON_CLONE + type;
		if (type == VEH_TRAIN) {
			this->GetWidget<NWidgetCore>(W_TURN)->tooltip = TXT_TRAIN_VIEW_TIP_REVERSE;
		} else {
			this->GetWidget<NWidgetStacked>(W_TRAINS_ONLY)->SetDisplayedPlane(PLANE_NONE);
		}

		struct Tip {
			int widget;
			StringID first;
		};
		static constexpr Tip TIPS[] = {
			{W_STATUS, TXT_TRAIN_VIEW_TIP_STATUS},
			{W_CENTRE, TXT_TRAIN_VIEW_TIP_CENTRE},
			{W_REFIT, TXT_TRAIN_VIEW_TIP_REFIT},
			{W_DEPOT, TXT_TRAIN_VIEW_TIP_DEPOT},
			{W_ORDERS, TXT_TRAIN_VIEW_TIP_ORDERS},
			{W_DETAILS, TXT_TRAIN_VIEW_TIP_DETAILS},
			{W_CLONE, TXT_TRAIN_VIEW_TIP_CLONE},
		};
		// The texts for each tip follow one another by vehicle type. W_TURN isn't in the table
		// because only trains differ from the tip in the widget tree.
		for (const Tip &tip : TIPS) this->GetWidget<NWidgetCore>(tip.widget)->tooltip = tip.first + type;
	}

	bool SelectPlane(int widget, PlaneSelections plane)
	{
		NWidgetStacked *planes = this->GetWidget<NWidgetStacked>(widget);
		// Reports no change when the plane is already up, which keeps OnTick from repainting all
		// the time.
		if (planes->displayed_plane == plane) return false;
		planes->SetDisplayedPlane(plane);
		return true;
	}

	/** In a depot it can be cloned and refitted, on its way sent there and turned round. True when that has changed. */
	bool ChoosePlanes(const Vehicle *v)
	{
		const bool in_depot = v->IsStoppedInDepot();
		const bool first = this->SelectPlane(W_DEPOT_OR_CLONE, in_depot ? SEL_CLONE : SEL_DEPOT);
		// Ships and aircraft can't turn, so they keep the refit button even on their way. Both
		// calls are made before the || below, which would otherwise skip the second once the first
		// had changed.
		const bool second = this->SelectPlane(W_REFIT_OR_TURN, in_depot || !CanTurn(v->type) ? SEL_REFIT : SEL_TURN);
		return first || second;
	}

	static void ClickStatus(const Vehicle *v)
	{
		if (!_ctrl_pressed) {
			DoCommandP(v->tile, VehicleToStartStop{.vehicle = v->index, .ask_addon = false},
				CMD_START_STOP_VEHICLE | CMD_MSG(TXT_ERROR_CANT_STOP_OR_START_TRAIN + v->type));
			return;
		}
		// With Ctrl nothing is started or stopped: the main view goes to where the current order
		// leads, if that is a place.
		const TileIndex tile = v->current_order.GetLocation(v);
		if (tile != INVALID_TILE) ScrollMainWindowToTile(tile);
	}

	/** The main view goes there, or follows the vehicle. */
	static void Centre(const Vehicle *v)
	{
		const Window *main = FindWindowById(WCL_MAIN_WINDOW, 0);
		// Following needs the main view at ZOOM_NORMAL; at other zooms Ctrl acts like a plain
		// click and scrolls there once.
		if (_ctrl_pressed && main != nullptr && main->viewport->zoom == ZOOM_NORMAL) {
			main->viewport->follow_vehicle = v->index;
		} else {
			ScrollMainWindowTo(v->x_pos, v->y_pos, v->z_pos);
		}
	}

	static void Turn(const Vehicle *v)
	{
		// The other branch is for road vehicles alone, as ChoosePlanes never shows W_TURN for
		// ships and aircraft.
		if (v->type == VEH_TRAIN) {
			DoCommandP(v->tile, TrainToTurn{.vehicle = v->index},
				CMD_REVERSE_TRAIN_DIRECTION | CMD_MSG(TXT_ERROR_CANT_REVERSE_TRAIN));
		} else {
			DoCommandP(v->tile, OneVehicle{v->index}, CMD_TURN_ROAD_VEH | CMD_MSG(TXT_ERROR_CANT_TURN_ROADVEH));
		}
	}
};

} // namespace

void ShowVehicleViewWindow(VehicleID vehicle)
{
	const Vehicle *v = Vehicle::GetIfValid(vehicle);
	// Parts of a vehicle that aren't its head get no window, nor does an index that is no longer
	// in use.
	if (v == nullptr || !v->IsPrimaryVehicle()) return;
	AllocateWindowDescFront<VehicleViewWindow>(v->type == VEH_TRAIN ? _train_view_desc : _vehicle_view_desc, vehicle);
}

// Hands the open windows of one vehicle to another in place, so they stay where the player put
// them. All five classes must go together, because closing the view finds the others by its
// number.
void ChangeVehicleViewWindow(VehicleID from, VehicleID to)
{
	for (WindowClass cls :
		{WCL_VEHICLE_VIEW, WCL_VEHICLE_ORDERS, WCL_VEHICLE_REFIT, WCL_VEHICLE_DETAILS, WCL_VEHICLE_TIMETABLE}) {
		Window *w = FindWindowById(cls, from);
		if (w == nullptr) continue;
		if (GetCallbackWnd() == w) _thd.owner_number = to; // its tool stays in the player's hand
		w->window_number = to;
		if (w->viewport != nullptr) w->viewport->follow_vehicle = to;
		// With INVALID_VEHICLE there is no vehicle to read anew, so the window isn't told to
		// refresh.
		if (to != INVALID_VEHICLE) w->InvalidateData();
	}
}

void StopGlobalFollowVehicle(const Vehicle *v)
{
	const Window *main = FindWindowById(WCL_MAIN_WINDOW, 0);
	// Leaves the main view alone unless it is following this very vehicle.
	if (main == nullptr || main->viewport == nullptr || main->viewport->follow_vehicle != v->index) return;
	ScrollMainWindowTo(v->x_pos, v->y_pos, v->z_pos, true);
	main->viewport->follow_vehicle = WindowViewPort::NO_VEHICLE;
}
