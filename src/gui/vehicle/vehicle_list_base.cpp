/** Lists of vehicles: sorting them and drawing their rows. */
#include "gui/vehicle/vehicle_list_base.h"

#include <algorithm>

#include "base/log.h"
#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/pause.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/vehicle/names_for_sorting.h"
#include "gui/vehicle/vehicle_gui.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "window/dropdown.h"

namespace {

std::array<ListSorting, VEH_COMPANY_END> _sorting; ///< how the last list of each type was sorted

NamesForSorting _names{TXT_COMMON_NAME_OF_VEHICLE};

/* Values are compared, never subtracted: profits and delays can lie further apart than a number holds. */
template <typename T>
int Compare(T a, T b)
{
	return (a > b) - (a < b);
}

int VehicleNumberSorter(const Vehicle *a, const Vehicle *b) { return Compare(a->unit_number, b->unit_number); }

int VehicleNameSorter(const Vehicle *a, const Vehicle *b) { return _names.Get(a->index).compare(_names.Get(b->index)); }

int VehicleAgeSorter(const Vehicle *a, const Vehicle *b) { return Compare(a->age, b->age); }

int VehicleProfitThisYearSorter(const Vehicle *a, const Vehicle *b)
{
	return Compare<int64_t>(a->GetDisplayProfitThisYear(), b->GetDisplayProfitThisYear());
}

int VehicleProfitLastYearSorter(const Vehicle *a, const Vehicle *b)
{
	return Compare<int64_t>(a->GetDisplayProfitLastYear(), b->GetDisplayProfitLastYear());
}

/** The first cargo decides of which they can carry different amounts. */
int VehicleCargoSorter(const Vehicle *a, const Vehicle *b)
{
	std::array<int, NUM_CARGO> difference{};
	const auto add = [&difference](const Vehicle *v, int sign) {
		for (; v != nullptr; v = v->Next()) {
			if (v->cargo_capacity == 0) continue; // it may have no cargo at all
			difference[v->cargo_type] += sign * v->cargo_capacity;
		}
	};
	add(a, 1);
	add(b, -1);
	const auto found = std::find_if(difference.begin(), difference.end(), [](int units) { return units != 0; });
	return found == difference.end() ? 0 : *found;
}

int VehicleReliabilitySorter(const Vehicle *a, const Vehicle *b) { return Compare(a->reliability, b->reliability); }

int VehicleMaxSpeedSorter(const Vehicle *a, const Vehicle *b)
{
	const Train *ta = Train::From(a);
	const Train *tb = Train::From(b);
	if (ta != nullptr && tb != nullptr) return Compare(ta->parts_max_speed, tb->parts_max_speed);
	return Compare(a->max_speed, b->max_speed);
}

int VehicleModelSorter(const Vehicle *a, const Vehicle *b) { return Compare(a->engine, b->engine); }

int64_t GetValueOfAllParts(const Vehicle *v)
{
	Money value = 0;
	for (; v != nullptr; v = v->Next()) value += v->value;
	return value;
}

int VehicleValueSorter(const Vehicle *a, const Vehicle *b)
{
	return Compare(GetValueOfAllParts(a), GetValueOfAllParts(b));
}

int GetLength(const Vehicle *v)
{
	if (const Train *t = Train::From(v)) return t->consist_length;
	int length = 0;
	for (const RoadVehicle *part = RoadVehicle::From(v); part != nullptr; part = part->Next()) {
		length += part->cached_part_length;
	}
	return length;
}

int VehicleLengthSorter(const Vehicle *a, const Vehicle *b) { return Compare(GetLength(a), GetLength(b)); }

int VehicleTimeToLiveSorter(const Vehicle *a, const Vehicle *b)
{
	return Compare(a->max_age - a->age, b->max_age - b->age);
}

int VehicleTimetableDelaySorter(const Vehicle *a, const Vehicle *b) { return Compare(a->lateness, b->lateness); }

/** Vehicles that are equal stand by their unit numbers. */
template <int (*BY_VALUE)(const Vehicle *, const Vehicle *)>
int SortBy(const VehicleID &a, const VehicleID &b)
{
	const Vehicle *va = Vehicle::Get(a);
	const Vehicle *vb = Vehicle::Get(b);
	const int order = BY_VALUE(va, vb);
	return order != 0 ? order : VehicleNumberSorter(va, vb);
}

/** In the order of `vehicle_sorter_names`. */
constexpr GUIList<VehicleID>::SortFunction *vehicle_sorter_funcs[] = {
	SortBy<VehicleNumberSorter>,
	SortBy<VehicleNameSorter>,
	SortBy<VehicleAgeSorter>,
	SortBy<VehicleProfitThisYearSorter>,
	SortBy<VehicleProfitLastYearSorter>,
	SortBy<VehicleCargoSorter>,
	SortBy<VehicleReliabilitySorter>,
	SortBy<VehicleMaxSpeedSorter>,
	SortBy<VehicleModelSorter>,
	SortBy<VehicleValueSorter>,
	SortBy<VehicleLengthSorter>,
	SortBy<VehicleTimeToLiveSorter>,
	SortBy<VehicleTimetableDelaySorter>,
};

constexpr int MAX_STATIONS = 4; ///< that a row names

bool ShowsOrders(VehicleType type) { return type == VEH_SHIP || type == VEH_AIRCRAFT; }

/** The next stations of a vehicle, with an arrow at the order that it follows. */
void DrawNextStations(const Vehicle *v, int left, int right, int y)
{
	constexpr int ARROW_WIDTH = 10;
	const Order *const current = v->GetOrder(v->current_order_index);
	if (current == nullptr) return;

	const bool rtl = IsRightToLeft();
	int stations = 0;
	const Order *order = current;
	do {
		if (order == current) DrawString(left, right, y, TXT_VEHICLE_LIST_CURRENT_ORDER, TC_BLACK);
		if (order->IsType(OT_GOTO_STATION)) {
			SetDParam(0, order->dest);
			DrawString(rtl ? left : left + ARROW_WIDTH, rtl ? right - ARROW_WIDTH : right, y, TXT_VEHICLE_LIST_STATION);
			y += GetCharacterHeight(FS_NORMAL);
			if (++stations == MAX_STATIONS) return;
		}
		order = order->next != nullptr ? order->next : v->GetOrder(0);
	} while (order != current);
}

/** What a vehicle earns: grey while it is new, then red, yellow or green. */
PaletteID GetProfitColour(const Vehicle *v)
{
	constexpr Date NEW_FOR_DAYS = 2 * 365;
	constexpr int GOOD_PROFIT = 10'000;
	const Money profit = v->GetDisplayProfitLastYear();
	if (v->age <= NEW_FOR_DAYS) return SPR_MAP_COMPANY + COLOUR_GREY;
	if (profit < 0) return SPR_MAP_COMPANY + COLOUR_RED;
	return SPR_MAP_COMPANY + (profit < GOOD_PROFIT ? COLOUR_YELLOW : COLOUR_GREEN);
}

/** Rows of trains and lorries are too low for a text above the picture: it stands at their end. */
void DrawNameOrGroup(const Vehicle *v, int left, int right, int y)
{
	const StringAlignment align = ShowsOrders(v->type) ? ALIGN_LEFT : ALIGN_RIGHT;
	if (!v->name.empty()) {
		SetDParam(0, v->index);
		DrawString(left, right, y, TXT_VEHICLE_LIST_NAME, TC_KEEP, align);
	} else if (v->group != DEFAULT_GROUP) {
		SetDParam(0, v->group);
		DrawString(left, right, y, TXT_VEHICLE_LIST_GROUP, TC_KEEP, align);
	}
}

/** The columns of a row. */
struct Columns {
	int left, right; ///< of the whole row
	int text_left, text_right;
	int image_left, image_right;
	int orders_left, orders_right;
	int profit_x;

	Columns(const Rect &r, int number_width, bool with_orders) : left(r.left + 2), right(r.right - 2)
	{
		constexpr int DOT_WIDTH = 8;
		constexpr int IMAGE_WIDTH = 100;
		const int to_orders = std::max(IMAGE_WIDTH + number_width, (this->right - this->left) / 2);
		const bool rtl = IsRightToLeft();
		this->text_left = rtl ? this->left : this->left + number_width;
		this->text_right = rtl ? this->right - number_width : this->right;
		this->orders_left = rtl ? this->left : this->left + to_orders;
		this->orders_right = rtl ? this->right - to_orders : this->right;
		this->image_left = rtl && with_orders ? this->orders_right : this->text_left;
		this->image_right = !rtl && with_orders ? this->orders_left : this->text_right;
		this->profit_x = rtl ? this->right - DOT_WIDTH : this->left;
	}
};

void DrawRow(const Vehicle *v, const Columns &columns, int y, int row_height, VehicleID selected)
{
	constexpr int CLEAR_OF_PROFIT = 2; // trains and lorries have air above them
	const int image_top = ShowsOrders(v->type) ? GetCharacterHeight(FS_SMALL) + 1 : CLEAR_OF_PROFIT;
	DrawVehicleImage(v, columns.image_left, columns.image_right, y + image_top, selected, 0);

	SetDParam(0, v->GetDisplayProfitThisYear());
	SetDParam(1, v->GetDisplayProfitLastYear());
	DrawString(
		columns.text_left, columns.text_right, y + row_height - GetCharacterHeight(FS_NORMAL), TXT_VEHICLE_LIST_PROFIT);
	DrawNameOrGroup(v, columns.image_left, columns.image_right, y); // clear of the orders
	if (ShowsOrders(v->type)) DrawNextStations(v, columns.orders_left, columns.orders_right, y);

	SetDParam(0, v->unit_number);
	DrawString(columns.left, columns.right, y + 2, GetUnitNumberText(v));
	DrawSprite(SPR_COLOUR_DOT, GetProfitColour(v), columns.profit_x, y + GetCharacterHeight(FS_NORMAL) + 3);
}

} // namespace

const std::array<StringID, 14> BaseVehicleListWindow::vehicle_sorter_names = {
	TXT_COMMON_SORT_NUMBER,
	TXT_COMMON_SORT_NAME,
	TXT_COMMON_SORT_AGE,
	TXT_COMMON_SORT_PROFIT_THIS_YEAR,
	TXT_COMMON_SORT_PROFIT_LAST_YEAR,
	TXT_COMMON_SORT_TOTAL_CAPACITY,
	TXT_COMMON_SORT_RELIABILITY,
	TXT_COMMON_SORT_MAX_SPEED,
	TXT_COMMON_SORT_MODEL,
	TXT_COMMON_SORT_VALUE,
	TXT_COMMON_SORT_LENGTH,
	TXT_COMMON_SORT_LIFE_LEFT,
	TXT_COMMON_SORT_TIMETABLE_DELAY,
	INVALID_STRING_ID,
};

BaseVehicleListWindow::BaseVehicleListWindow(VehicleType type) : vtype(type)
{
	if (type >= VEH_COMPANY_END) NOT_REACHED();
	this->vehicle_list.SetSorterTable(vehicle_sorter_funcs);
	this->vehicle_list.ApplySorting(_sorting[type]);
	this->vehicle_list.RequestRebuild();
	this->vehicle_list.TickResortTimer();
}

void BaseVehicleListWindow::OnClose() { _sorting[this->vtype] = this->vehicle_list.GetSorting(); }

void BaseVehicleListWindow::BuildVehicleList(Owner owner, uint16_t index, VehicleListKind kind)
{
	if (!this->vehicle_list.IsRebuildRequested()) return;
	DEBUG(misc, 3, "Building vehicle list for company %d at station %d", owner, index);

	VehicleList found;
	GenerateVehicleSortList(&found, this->vtype, owner, index, kind);
	this->vehicle_list.clear();
	unsigned highest = 0;
	for (const Vehicle *v : found) {
		this->vehicle_list.push_back(v->index);
		highest = std::max<unsigned>(highest, v->unit_number);
	}
	this->number_digits = highest >= 1000 ? 4 : highest >= 100 ? 3 : 2;
	this->vehicle_list.MarkRebuilt();
	this->vscroll.SetCount(this->vehicle_list.size());
}

void BaseVehicleListWindow::SortVehicleList()
{
	this->vehicle_list.Sort();
	_names.Forget();
}

const Vehicle *BaseVehicleListWindow::GetListedVehicle(int row) const
{
	if (row < 0 || static_cast<size_t>(row) >= this->vehicle_list.size()) return nullptr;
	const Vehicle *v = Vehicle::GetIfValid(this->vehicle_list[row]);
	return v != nullptr && v->type == this->vtype && v->IsPrimaryVehicle() ? v : nullptr;
}

void BaseVehicleListWindow::DrawVehicleListItems(VehicleID selected, int row_height, const Rect &r) const
{
	const Columns columns(r, GetDigitWidth() * this->number_digits + 2, ShowsOrders(this->vtype));
	int y = r.top;
	for (int row = this->vscroll.position; this->vscroll.IsVisible(row); row++, y += row_height) {
		if (const Vehicle *v = this->GetListedVehicle(row)) DrawRow(v, columns, y, row_height, selected);
	}
}

void BaseVehicleListWindow::SortNowAndThen()
{
	if (_pause_mode != PM_UNPAUSED || !this->vehicle_list.TickResortTimer()) return;
	DEBUG(misc, 3, "Periodic resort %d list company %d", this->vtype, this->owner);
	this->SetDirty();
}

void BaseVehicleListWindow::OnInvalidateData(int data)
{
	if (data == LIST_REBUILD) {
		this->vehicle_list.RequestRebuild();
	} else {
		this->vehicle_list.RequestResort();
	}
}

void BaseVehicleListWindow::MeasureSortButton(Dimension *size, const Dimension &padding)
{
	constexpr unsigned ROOM_FOR_ARROW = 22;
	const Dimension text = GetStringBoundingBox(TXT_COMMON_SORT_BY);
	size->width = std::max(size->width, text.width + padding.width + ROOM_FOR_ARROW);
	size->height = std::max(size->height, text.height + padding.height);
}

void BaseVehicleListWindow::DrawSortDirection(int widget) const
{
	this->DrawSortButtonState(widget, this->vehicle_list.IsDescending() ? SORT_BTN_DOWN : SORT_BTN_UP);
}

void BaseVehicleListWindow::FlipSortOrder()
{
	this->vehicle_list.FlipSortOrder();
	this->SetDirty();
}

void BaseVehicleListWindow::ChooseCriterion(int widget)
{
	const uint32_t hidden = ShowsOrders(this->vtype) ? 1 << SORT_BY_LENGTH : 0;
	ShowDropDownMenu(this, vehicle_sorter_names, this->vehicle_list.GetSortType(), widget, 0, hidden);
}

void BaseVehicleListWindow::CloseDropdownOf(int widget)
{
	if (this->IsWidgetLowered(widget)) HideDropDownMenu(this);
}

void BaseVehicleListWindow::StartOrStopAll(VehicleListKind kind, uint16_t id, bool start) const
{
	const VehiclesToStartStop all{
		.type = this->vtype, .start = start, .from_list = true, .list_kind = kind, .list_id = id};
	DoCommandP(0, all.Pack(), CMD_MASS_START_STOP_VEHICLE);
}

void BaseVehicleListWindow::SendAllToDepot(VehicleListKind kind, uint16_t id, bool only_service) const
{
	const DepotCommand how = only_service ? DEPOT_COMMAND_SERVICE : DEPOT_COMMAND_NONE;
	const VehicleToDepot all{.id = id, .command = how | DEPOT_COMMAND_MASS_SEND, .list_kind = kind};
	DoCommandP(0, all.Pack(), _send_to_depot_proc_table[this->vtype]);
}

StringID GetUnitNumberText(const Vehicle *v)
{
	constexpr Date LAST_YEAR = 366;
	if (v->IsInDepot()) return TXT_VEHICLE_UNIT_NUMBER_IN_DEPOT;
	return v->age > v->max_age - LAST_YEAR ? TXT_VEHICLE_UNIT_NUMBER_OLD : TXT_COMMON_NUMBER_BLACK;
}

unsigned GetVehicleListHeight(VehicleType type, unsigned divisor)
{
	constexpr unsigned SHIP_OR_AIRCRAFT = 33;
	const unsigned stations_and_profit = (MAX_STATIONS + 1) * GetCharacterHeight(FS_NORMAL);
	constexpr unsigned TRAIN_OR_LORRY = 14;
	const unsigned small = GetCharacterHeight(FS_SMALL); // the name stands above the picture, the profit below
	const unsigned height =
		ShowsOrders(type) ? std::max(SHIP_OR_AIRCRAFT + 2 * small, stations_and_profit) : TRAIN_OR_LORRY + 2 * small;
	return Align(height, divisor);
}

void DepotSortList(VehicleList *list)
{
	std::stable_sort(
		list->begin(), list->end(), [](const Vehicle *a, const Vehicle *b) { return VehicleNumberSorter(a, b) < 0; });
}

void InitializeGUI() { _sorting.fill({}); }
