/**
 * The window with a vehicle's figures, where it gets its name and its service interval.
 */
#include <algorithm>

#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/train.h"
#include "catalogue/texts/vehicle.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "gui/vehicle/vehicle_details.h"
#include "gui/vehicle/vehicle_gui.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "window/draw.h"
#include "window/query.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Shows one vehicle's age, performance, profit, reliability and service interval, and turns clicks
// into commands that rename it or change that interval. ShowVehicleDetailsWindow picks one of two
// layouts, for trains or for the other types; both are served by the same window class, which
// tells them apart by the vehicle's type or by which widgets exist. The window keeps just the
// vehicle's index as its number and looks the vehicle up again in each handler. Texts read their
// values from the shared parameters of SetDParam, so these are set right before a text is measured
// or drawn.
enum VehicleDetailsWidgets {
	W_CAPTION,
	W_RENAME,
	W_TOP,
	W_LONGER,
	W_SHORTER,
	W_INTERVAL,
	W_MIDDLE,
	W_PARTS,
	W_SCROLLBAR, ///< behind its list
	// The first of TDW_TAB_END numbers in a row: a tab's widget is W_TABS plus the tab, so the
	// totals are W_TABS + 3. It has to stay the last name here, as OnClick takes numbers from here
	// on for tabs.
	W_TABS,
};

constexpr auto TITLE = Row{
	CloseBox{},
	Caption{W_CAPTION, TXT_VEHICLE_DETAILS_CAPTION, TXT_COMMON_TIP_TITLE_BAR},
	PushTextButton{W_RENAME, TXT_VEHICLE_DETAILS_RENAME, MinSize{40, 0}, TextLines{1, 4}},
	ShadeBox{},
	StickyBox{},
};
constexpr auto TOP = Panel{W_TOP, MinSize{405, 42}, Resize{1, 0}};
constexpr auto SHORTER = ArrowButton{W_SHORTER, ARROW_DECREASE, Tip{TXT_VEHICLE_DETAILS_TIP_SERVICE_SHORTER}};
constexpr auto LONGER = ArrowButton{W_LONGER, ARROW_INCREASE, Tip{TXT_VEHICLE_DETAILS_TIP_SERVICE_LONGER}};
constexpr auto INTERVAL = Panel{W_INTERVAL, Fill{1, 1}, Resize{1, 0}};
// Shared by the four tabs, so that they grow sideways together and keep their height.
constexpr Fill WIDE{1, 0};
constexpr Resize WIDER{1, 0};

// W_MIDDLE has no scrollbar, so its height is computed from the vehicle in UpdateWidgetSize and
// must hold all that DrawDetails writes.
constexpr Widgets _nested_nontrain_vehicle_details_widgets{
	COLOUR_GREY,
	TITLE,
	TOP,
	Panel{W_MIDDLE, MinSize{405, 45}, Resize{1, 0}},
	Row{SHORTER, LONGER, INTERVAL, ResizeBox{}},
};

// Trains have a scrolled list in place of W_MIDDLE; OnInvalidateData relies on that widget being
// absent here.
constexpr Widgets _nested_train_vehicle_details_widgets{
	COLOUR_GREY,
	TITLE,
	TOP,
	Row{Matrix{W_PARTS, MinSize{393, 45}, Rows{4}}, VScrollbar{W_SCROLLBAR}},
	Row{SHORTER, LONGER, INTERVAL},
	Row{
		PushTextButton{Index{W_TABS + TDW_TAB_CARGO}, TXT_TRAIN_DETAILS_TAB_CARGO, TXT_TRAIN_DETAILS_TIP_TAB_CARGO,
			MinSize{96, 12}, WIDE, WIDER},
		PushTextButton{Index{W_TABS + TDW_TAB_INFO}, TXT_TRAIN_DETAILS_TAB_INFORMATION,
			TXT_TRAIN_DETAILS_TIP_TAB_INFORMATION, MinSize{99, 12}, WIDE, WIDER},
		PushTextButton{Index{W_TABS + TDW_TAB_CAPACITY}, TXT_TRAIN_DETAILS_TAB_CAPACITIES,
			TXT_TRAIN_DETAILS_TIP_TAB_CAPACITIES, MinSize{99, 12}, WIDE, WIDER},
		PushTextButton{Index{W_TABS + TDW_TAB_TOTALS}, TXT_TRAIN_DETAILS_TAB_TOTAL, TXT_TRAIN_DETAILS_TIP_TAB_TOTAL,
			MinSize{99, 12}, WIDE, WIDER},
		ResizeBox{},
	},
};

constexpr WindowDesc _nontrain_vehicle_details_desc{
	.default_width = 405,
	.default_height = 113,
	.cls = WCL_VEHICLE_DETAILS,
	.parent_cls = WCL_VEHICLE_VIEW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_nontrain_vehicle_details_widgets,
};

constexpr WindowDesc _train_vehicle_details_desc{
	.default_width = 405,
	.default_height = 178,
	.cls = WCL_VEHICLE_DETAILS,
	.parent_cls = WCL_VEHICLE_VIEW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_train_vehicle_details_widgets,
};

/** A company's usual interval for a type; 0 when it has no vehicles serviced. */
uint16_t GetUsualInterval(const VehicleDefaultSettings &settings, VehicleType type)
{
	// Aircraft are the default case. OnPaint only asks whether the result is 0, which greys out
	// both arrows.
	switch (type) {
		case VEH_TRAIN: return settings.servint_trains;
		case VEH_ROAD: return settings.servint_roadveh;
		case VEH_SHIP: return settings.servint_ships;
		default: return settings.servint_aircraft;
	}
}

/** What DrawRoadVehDetails and its siblings need. */
int GetHeightOfDetails(const Vehicle *v)
{
	const int font = GetCharacterHeight(FS_NORMAL);
	// With a font 10 pixels high an aircraft needs 5 * 10 + 6 = 56 pixels, and a ship or a single
	// lorry 4 * 10 + 5 = 45.
	if (v->type == VEH_AIRCRAFT) return 5 * font + 6;
	if (!v->HasArticulatedPart()) return 4 * font + 5;
	int height = 3 * font + 19;
	// Starts with the front part itself. Each part that can carry something adds a line, parts
	// without capacity add none: two loading parts and a font of 10 give 49 + 2 * 11 = 71.
	for (; v != nullptr; v = v->Next()) {
		if (v->cargo_capacity != 0) height += font + 1;
	}
	return height;
}

void DrawDetails(const Vehicle *v, int left, int right, int y)
{
	// Trains never get here, because their window has no W_MIDDLE; what is left for the default is
	// aircraft.
	switch (v->type) {
		case VEH_ROAD: return DrawRoadVehDetails(RoadVehicle::From(v), left, right, y);
		case VEH_SHIP: return DrawShipDetails(Ship::From(v), left, right, y);
		default: return DrawAircraftDetails(Aircraft::From(v), left, right, y);
	}
}

void SetAge(const Vehicle *v)
{
	// Parameter 0 is itself a text, nested in the line about age and running cost. MakeRoomForTop
	// must fill it the same way when it measures that line.
	SetDParam(0, v->IsOld() ? TXT_VEHICLE_DETAILS_AGE_OLD : TXT_VEHICLE_DETAILS_AGE);
	// Ages are kept in days and shown in whole years, rounded down: 1000 days give 2.
	SetDParam(1, v->age / DAYS_IN_LEAP_YEAR);
	SetDParam(2, v->max_age / DAYS_IN_LEAP_YEAR);
	// The running cost has eight binary places, which are dropped here: 25600 is shown as 100.
	SetDParam(3, v->GetRunningCost() >> 8);
}

/** The text about speed, for trains also about what they pull. */
StringID GetPerformanceText(const Vehicle *v)
{
	const Train *train = Train::From(v);
	// From gives null for a vehicle of another type, which then needs just one parameter.
	if (train == nullptr) {
		SetDParam(0, v->GetDisplayMaxSpeed());
		return TXT_VEHICLE_DETAILS_SPEED;
	}
	SetDParam(0, train->consist_weight);
	SetDParam(1, train->consist_power);
	SetDParam(2, train->GetDisplayMaxSpeed());
	SetDParam(3, train->max_tractive_effort / 1000);
	// Parameter 3 is set in either case, but the force is only told on rail types where it
	// matters.
	return HasTractiveEffort(train->rail_type) ? TXT_TRAIN_DETAILS_WEIGHT_POWER_SPEED_FORCE
											   : TXT_TRAIN_DETAILS_WEIGHT_POWER_SPEED;
}

struct VehicleDetailsWindow : Window {
	VehicleDetailsWindow(const WindowDesc &desc, int number)
	{
		this->window_number = number; // the height depends on the vehicle
		this->CreateNestedTree(desc);
		const Vehicle *v = Vehicle::Get(number);
		// The tooltips must stand in the catalogue in the order of the vehicle types, since the
		// type is added to the first one. The captions and errors for renaming are chosen the same
		// way. The tree has to be created before the widget can be found.
		this->GetWidget<NWidgetCore>(W_RENAME)->tooltip = TXT_TRAIN_DETAILS_TIP_RENAME + v->type;
		this->FinishInitNested(desc, number);
		this->owner = v->owner;
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		const int font = GetCharacterHeight(FS_NORMAL);
		switch (widget) {
			case W_TOP:
				MakeRoomForTop(size);
				// DrawTop writes four lines and begins one pixel below the edge, which leaves one
				// pixel under them as well.
				size->height = 4 * font + 2;
				break;
			case W_INTERVAL: {
				// Four digits and a date far ahead stand in for the longest line that DrawInterval
				// may have to write.
				constexpr Date FAR_FUTURE = 1'825'000'000;
				SetDParam(0, 9999);
				SetDParam(1, FAR_FUTURE);
				size->width = 0;
				MakeRoomFor(size, {4, 2}, {TXT_VEHICLE_DETAILS_SERVICE_PERCENT, TXT_VEHICLE_DETAILS_SERVICE_DAYS});
				break;
			}
			case W_MIDDLE: size->height = GetHeightOfDetails(this->GetVehicle()); break;
			// The list grows and shrinks by whole lines.
			case W_PARTS: resize->height = GetTrainDetailsLineHeight(); break;
			default: break;
		}
	}

	void SetStringParameters(int widget) const override
	{
		// The window's number is the vehicle's index, from which the caption gets the name.
		if (widget == W_CAPTION) SetDParam(0, this->window_number);
	}

	// Button states and the number of lines are brought up to date before DrawWidgets shows them,
	// so a new owner or a changed company setting takes effect with the next paint.
	void OnPaint() override
	{
		const Vehicle *v = this->GetVehicle();
		this->SetWidgetDisabledState(W_RENAME, v->owner != _local_company);
		const bool is_never_serviced = GetUsualInterval(Company::Get(v->owner)->settings.vehicle, v->type) == 0;
		this->SetWidgetsDisabledState(is_never_serviced, W_LONGER, W_SHORTER);
		if (v->type == VEH_TRAIN) {
			// The button of the open tab is disabled, which marks it and keeps it from being
			// pushed again.
			for (int tab = 0; tab < TDW_TAB_END; tab++) {
				this->SetWidgetDisabledState(W_TABS + tab, tab == this->details_tab);
			}
			// Tabs can differ in their number of lines, so the scrollbar is told again after each
			// change of tab.
			this->vscroll.SetCount(GetTrainDetailsWndVScroll(v->index, this->details_tab));
		}
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		const Vehicle *v = this->GetVehicle();
		switch (widget) {
			case W_TOP: return DrawTop(v, r);
			case W_INTERVAL: return DrawInterval(v, r);
			case W_MIDDLE: return DrawMiddle(v, r);
			case W_PARTS:
				return DrawTrainDetails(Train::From(v), r.left + 2, r.right - 2, r.top + 3, this->vscroll.position,
					this->vscroll.capacity, this->details_tab);
			default: return;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		const Vehicle *v = this->GetVehicle();
		switch (widget) {
			case W_RENAME:
				SetDParam(0, v->index);
				ShowQueryString(TXT_COMMON_NAME_OF_VEHICLE, TXT_TRAIN_DETAILS_RENAME_CAPTION + v->type,
					MAX_LENGTH_VEHICLE_NAME_BYTES, 150, this, CS_ALPHANUMERAL, QUERY_SHOW_DEFAULT);
				break;
			case W_LONGER: ChangeInterval(v, 1); break;
			case W_SHORTER: ChangeInterval(v, -1); break;
			default:
				// Widgets without a case of their own, such as W_TOP, lie below W_TABS and do
				// nothing.
				if (widget < W_TABS) return;
				this->details_tab = static_cast<TrainDetailsWindowTabs>(widget - W_TABS);
				// The repaint is what disables the new tab's button and counts its lines.
				this->SetDirty();
		}
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		// No text means that nothing is to be changed. An empty text is still a text and goes out
		// with the command.
		if (!text) return;
		const VehicleType type = this->GetVehicle()->type;
		DoCommandP(0, NewName{this->GetVehicle()->index, *text},
			CMD_RENAME_VEHICLE | CMD_MSG(TXT_ERROR_CANT_NAME_TRAIN + type));
	}

	/** A road vehicle may have got other parts. */
	void OnInvalidateData(int) override
	{
		const NWidgetBase *middle = this->GetWidget<NWidgetBase>(W_MIDDLE);
		// A train's window has no such widget and keeps its height.
		if (middle == nullptr) return;
		const int height = GetHeightOfDetails(this->GetVehicle());
		if (height != static_cast<int>(middle->current_height)) this->ReInit();
	}

private:
	// The result is used unchecked, so the window must be closed before its vehicle is gone.
	const Vehicle *GetVehicle() const { return Vehicle::Get(this->window_number); }

	/** The widest text that the lines at the top may show. */
	static void MakeRoomForTop(Dimension *size)
	{
		constexpr int LARGE = 0x7FFF;
		// The text on trains takes the most parameters, four; texts that take fewer ignore the
		// rest.
		for (int i = 0; i < 4; i++) SetDParam(i, LARGE);
		MakeRoomFor(size, {4, 2},
			{TXT_VEHICLE_DETAILS_SPEED, TXT_TRAIN_DETAILS_WEIGHT_POWER_SPEED,
				TXT_TRAIN_DETAILS_WEIGHT_POWER_SPEED_FORCE, TXT_VEHICLE_DETAILS_PROFIT,
				TXT_VEHICLE_DETAILS_RELIABILITY});
		// The line on age expects a text in parameter 0; the other three keep their large numbers.
		SetDParam(0, TXT_VEHICLE_DETAILS_AGE);
		MakeRoomFor(size, {4, 2}, TXT_VEHICLE_DETAILS_AGE_RUNNING_COST);
	}

	static void DrawTop(const Vehicle *v, const Rect &r)
	{
		int y = r.top + 1;
		// Moves down one line after each text, so the order of the calls is the order on screen.
		// Parameters are set anew before each call, as the texts share them.
		const auto draw = [&r, &y](StringID text) {
			DrawString(r.left + 2, r.right - 2, y, text);
			y += GetCharacterHeight(FS_NORMAL);
		};
		SetAge(v);
		draw(TXT_VEHICLE_DETAILS_AGE_RUNNING_COST);
		draw(GetPerformanceText(v));
		SetDParam(0, v->GetDisplayProfitThisYear());
		SetDParam(1, v->GetDisplayProfitLastYear());
		draw(TXT_VEHICLE_DETAILS_PROFIT);
		// Reliability is a fraction of 65536. Multiplying by 101 lets the highest value reach 100:
		// 65535 * 101 >> 16 is 100, while a factor of 100 would give 99. Half of it, 32768, gives
		// 50.
		SetDParam(0, v->reliability * 101 >> 16);
		SetDParam(1, v->breakdowns_since_service);
		draw(TXT_VEHICLE_DETAILS_RELIABILITY);
	}

	static void DrawInterval(const Vehicle *v, const Rect &r)
	{
		SetDParam(0, v->service_interval);
		SetDParam(1, v->last_service_date);
		const bool in_percent = Company::Get(v->owner)->settings.vehicle.servint_ispercent;
		// Centres the line: in a panel 14 pixels high a font of 10 begins (14 - 10) / 2 = 2 pixels
		// below the top.
		DrawString(r.left + 2, r.right - 2, r.top + (r.bottom - r.top + 1 - GetCharacterHeight(FS_NORMAL)) / 2,
			in_percent ? TXT_VEHICLE_DETAILS_SERVICE_PERCENT : TXT_VEHICLE_DETAILS_SERVICE_DAYS);
	}

	/** The vehicle, and what is to be told of it beside. */
	static void DrawMiddle(const Vehicle *v, const Rect &r)
	{
		constexpr int MIN_IMAGE_WIDTH = 70;
		const int box = std::max<int>(GetSprite(v->GetImage(GetDirectionInWindows()))->width, MIN_IMAGE_WIDTH) + 1;
		RowRect inside({r.left + 2, r.top + 1, r.right - 2, r.bottom});
		// Takes the picture's share off `inside`, so that the texts get what remains.
		const Rect image = inside.TakeStart(box, 3);
		// With INVALID_VEHICLE no picture is framed.
		DrawVehicleImage(v, image.left, image.right, inside.top, INVALID_VEHICLE, 0);
		DrawDetails(v, inside.left, inside.right, inside.top);
	}

	static void ChangeInterval(const Vehicle *v, int direction)
	{
		// From 150 a click leads to 160 or 140, with Ctrl held to 155 or 145.
		const int step = direction * (_ctrl_pressed ? 5 : 10);
		// A step below zero is stopped at 0 before the limits for the owner's company are applied:
		// 5 less 10 goes in as 0, not as -5.
		const int interval = GetServiceIntervalClamped(std::max(v->service_interval + step, 0), v->owner);
		// At a limit the clamped value equals the present one, and no command is sent.
		if (interval == v->service_interval) return;
		DoCommandP(v->tile, NewServiceInterval{v->index, static_cast<uint16_t>(interval)},
			CMD_CHANGE_SERVICE_INT | CMD_MSG(TXT_ERROR_CANT_CHANGE_SERVICE_INTERVAL));
	}

	// Only read for trains; the other layout has no tabs.
	TrainDetailsWindowTabs details_tab = TDW_TAB_CARGO;
};

} // namespace

void ShowVehicleDetailsWindow(const Vehicle *v)
{
	DeleteWindowById(WCL_VEHICLE_ORDERS, v->index, false);
	DeleteWindowById(WCL_VEHICLE_TIMETABLE, v->index, false);
	// The vehicle's index becomes the window's number, by which GetVehicle finds it again.
	AllocateWindowDescFront<VehicleDetailsWindow>(
		v->type == VEH_TRAIN ? _train_vehicle_details_desc : _nontrain_vehicle_details_desc, v->index);
}
