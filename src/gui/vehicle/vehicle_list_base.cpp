/** Lists of vehicles: sorting them and drawing their rows. */
#include "gui/vehicle/vehicle_list_base.h"

#include <algorithm>

#include "base/log.h"
#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/vehicle.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/pause.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/vehicle/names_for_sorting.h"
#include "gui/vehicle/vehicle_gui.h"
#include "text/strings_func.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "window/dropdown.h"

namespace {

// Fills, sorts and draws the lists of vehicles that windows show, and sends commands for a whole
// list. BuildVehicleList collects the vehicles' indices when a rebuild was requested,
// SortVehicleList then orders them by the chosen criterion, and DrawVehicle paints single rows.
// OnInvalidateData requests a rebuild or just a new sorting, and SortNowAndThen has the window
// repainted from time to time. As the list holds indices, not vehicles, each row is looked up
// again when it is drawn.
std::array<ListSorting, VEH_COMPANY_END> _sorting; ///< how the last list of each type was sorted

// Holds names during one sorting, so that they need not be made again for each comparison;
// SortVehicleList empties it afterwards.
NamesForSorting _names{TXT_COMMON_NAME_OF_VEHICLE};

/* Values are compared, never subtracted: profits and delays can lie further apart than a number holds. */
template <typename T>
int Compare(T a, T b)
{
	// Gives 1, 0 or -1: for 3 and 5 it is 0 - 1 = -1.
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
	// One sum per cargo: the parts of `a` add their capacity and those of `b` take theirs away. If
	// both hold 40 of cargo 0 and only `b` holds 20 of cargo 5, the first sum that is not 0 is
	// -20, and `a` comes first. Only the sign of the result matters.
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
	// Trains are compared by the limit of their parts; the plain maximum serves for the other
	// types.
	if (ta != nullptr && tb != nullptr) return Compare(ta->parts_max_speed, tb->parts_max_speed);
	return Compare(a->max_speed, b->max_speed);
}

int VehicleModelSorter(const Vehicle *a, const Vehicle *b) { return Compare(a->engine, b->engine); }

int64_t GetValueOfAllParts(const Vehicle *v)
{
	Money value = 0;
	// Counts wagons and articulated parts too, not just the front.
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
	const RoadVehicle *rv = RoadVehicle::From(v);
	// Ships and aircraft all get 0 and would count as equal; HAVE_LENGTH limits this criterion to
	// the other two types.
	return rv != nullptr ? rv->consist_length : 0;
}

int VehicleLengthSorter(const Vehicle *a, const Vehicle *b) { return Compare(GetLength(a), GetLength(b)); }

int VehicleTimeToLiveSorter(const Vehicle *a, const Vehicle *b)
{
	// Negative for vehicles beyond their greatest age, which puts them before all that have time
	// left.
	return Compare(a->max_age - a->age, b->max_age - b->age);
}

int VehicleTimetableDelaySorter(const Vehicle *a, const Vehicle *b) { return Compare(a->lateness, b->lateness); }

/** Vehicles that are equal stand by their unit numbers. */
template <int (*BY_VALUE)(const Vehicle *, const Vehicle *)>
int SortBy(const VehicleID &a, const VehicleID &b)
{
	// The indices are taken as valid without a check, so the list must be up to date when it is
	// sorted.
	const Vehicle *va = Vehicle::Get(a);
	const Vehicle *vb = Vehicle::Get(b);
	const int order = BY_VALUE(va, vb);
	return order != 0 ? order : VehicleNumberSorter(va, vb);
}

// One bit for each vehicle type, at the position of its number.
constexpr uint32_t HAVE_LENGTH = 1 << VEH_TRAIN | 1 << VEH_ROAD;

// Each comparison is wrapped in SortBy, which turns indices into vehicles and settles ties.
constexpr SortCriterion<VehicleID> _criteria[] = {
	/* name, comparison, and for which types */
	{TXT_COMMON_SORT_NUMBER, SortBy<VehicleNumberSorter>},
	{TXT_COMMON_SORT_NAME, SortBy<VehicleNameSorter>},
	{TXT_COMMON_SORT_AGE, SortBy<VehicleAgeSorter>},
	{TXT_COMMON_SORT_PROFIT_THIS_YEAR, SortBy<VehicleProfitThisYearSorter>},
	{TXT_COMMON_SORT_PROFIT_LAST_YEAR, SortBy<VehicleProfitLastYearSorter>},
	{TXT_COMMON_SORT_TOTAL_CAPACITY, SortBy<VehicleCargoSorter>},
	{TXT_COMMON_SORT_RELIABILITY, SortBy<VehicleReliabilitySorter>},
	{TXT_COMMON_SORT_MAX_SPEED, SortBy<VehicleMaxSpeedSorter>},
	{TXT_COMMON_SORT_MODEL, SortBy<VehicleModelSorter>},
	{TXT_COMMON_SORT_VALUE, SortBy<VehicleValueSorter>},
	{TXT_COMMON_SORT_LENGTH, SortBy<VehicleLengthSorter>, HAVE_LENGTH},
	{TXT_COMMON_SORT_LIFE_LEFT, SortBy<VehicleTimeToLiveSorter>},
	{TXT_COMMON_SORT_TIMETABLE_DELAY, SortBy<VehicleTimetableDelaySorter>},
};

constexpr int MAX_STATIONS = 4; ///< that a row names

// Decides the height of rows, where the picture stands, how names are aligned and whether stations
// are listed; these must agree, or texts overlap.
bool ShowsOrders(VehicleType type) { return type == VEH_SHIP || type == VEH_AIRCRAFT; }

/** The next stations of a vehicle, with an arrow at the order that it follows. */
void DrawNextStations(const Vehicle *v, RowRect r)
{
	constexpr int ARROW_WIDTH = 10;
	const Order *const current = v->GetOrder(v->current_order_index);
	// A vehicle without orders has nothing to list.
	if (current == nullptr) return;

	int stations = 0;
	const Order *order = current;
	// Keeps the full width for the arrow, while `r` gives up its start and holds the names.
	Rect with_arrow = r;
	r.TakeStart(ARROW_WIDTH);
	// Goes once around the orders, from the current one past the end to the first, until it is
	// back or four stations are named. With the orders A, depot, B and the depot as the current
	// one, it lists B and then A.
	do {
		// Drawn even if the current order is no station: no line is used up by then, so the arrow
		// stands beside the next station that is named.
		if (order == current) DrawString(with_arrow, TXT_VEHICLE_LIST_CURRENT_ORDER, TC_BLACK);
		if (order->IsType(OT_GOTO_STATION)) {
			SetDParam(0, order->dest);
			DrawString(r, TXT_VEHICLE_LIST_STATION);
			// Both rectangles move down together. Only stations use up a line.
			with_arrow.top = r.top += GetCharacterHeight(FS_NORMAL);
			if (++stations == MAX_STATIONS) return;
		}
		order = order->next != nullptr ? order->next : v->GetOrder(0);
	} while (order != current);
}

/** The colour tells whether a vehicle is in a depot, or old. */
StringID GetUnitNumberText(const Vehicle *v)
{
	// The depot comes first: an old vehicle in a depot is shown as being in the depot.
	if (v->IsInDepot()) return TXT_VEHICLE_UNIT_NUMBER_IN_DEPOT;
	return v->IsOld() ? TXT_VEHICLE_UNIT_NUMBER_OLD : TXT_COMMON_PLAIN_NUMBER;
}

/** What a vehicle earns: grey while it is new, then red, yellow or green. */
PaletteID GetProfitColour(const Vehicle *v)
{
	constexpr Date NEW_FOR_DAYS = 2 * 365;
	constexpr int GOOD_PROFIT = 10'000;
	const Money profit = v->GetDisplayProfitLastYear();
	// Age is asked before profit, so a new vehicle stays grey even with a loss, up to and
	// including day 730. After that, last year's -1 is red, 0 to 9999 yellow and 10000 green.
	if (v->age <= NEW_FOR_DAYS) return SPR_MAP_COMPANY + COLOUR_GREY;
	if (profit < 0) return SPR_MAP_COMPANY + COLOUR_RED;
	return SPR_MAP_COMPANY + (profit < GOOD_PROFIT ? COLOUR_YELLOW : COLOUR_GREEN);
}

/** Rows of trains and lorries are too low for a text above the picture: it stands at their end. */
void DrawNameOrGroup(const Vehicle *v, const Rect &r)
{
	const StringAlignment align = ShowsOrders(v->type) ? ALIGN_LEFT : ALIGN_RIGHT;
	// A name takes precedence over the group. Without a name and in the default group no text is
	// drawn.
	if (!v->name.empty()) {
		SetDParam(0, v->index);
		DrawString(r, TXT_VEHICLE_LIST_NAME, TC_KEEP, align);
	} else if (v->group != DEFAULT_GROUP) {
		SetDParam(0, v->group);
		DrawString(r, TXT_VEHICLE_LIST_GROUP, TC_KEEP, align);
	}
}

} // namespace

BaseVehicleListWindow::BaseVehicleListWindow(VehicleType type) : vtype(type)
{
	// The type is an index into `_sorting`, which has room for the types below VEH_COMPANY_END
	// only.
	if (type >= VEH_COMPANY_END) NOT_REACHED();
	this->sorted_list = &this->vehicle_list;
	this->vehicle_list.SetSorterTable(_criteria, _sorting[type], type);
	// Without this request the first BuildVehicleList would return at once and leave the list
	// empty.
	this->vehicle_list.RequestRebuild();
	this->vehicle_list.TickResortTimer();
}

void BaseVehicleListWindow::BuildVehicleList(Owner owner, uint16_t index, VehicleListKind kind)
{
	// Makes it cheap to call this often: the vehicles are gathered only after a request.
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
	// Room for at least two digits, so that short lists do not look cramped: 7 gives 2, 250 gives
	// 3 and 1200 gives 4. DrawVehicle derives the width of the number's column from it.
	this->number_digits = highest >= 1000 ? 4 : highest >= 100 ? 3 : 2;
	this->vehicle_list.MarkRebuilt();
	this->vscroll.SetCount(this->vehicle_list.size());
}

void BaseVehicleListWindow::SortVehicleList()
{
	this->vehicle_list.Sort();
	// A vehicle may be renamed before the next sorting, which must not see the old names.
	_names.Forget();
}

// The list can be older than the vehicles. An index that is no longer valid, or now belongs to
// another type or to a mere part, gives null, as does a row outside the list.
const Vehicle *BaseVehicleListWindow::GetListedVehicle(int row) const
{
	if (row < 0 || static_cast<size_t>(row) >= this->vehicle_list.size()) return nullptr;
	const Vehicle *v = Vehicle::GetIfValid(this->vehicle_list[row]);
	return v != nullptr && v->type == this->vtype && v->IsPrimaryVehicle() ? v : nullptr;
}

void BaseVehicleListWindow::DrawVehicle(RowRect r, int row, VehicleID selected) const
{
	constexpr int DOT_WIDTH = 9;
	constexpr int IMAGE_WIDTH = 100;
	constexpr int CLEAR_OF_PROFIT = 2; // trains and lorries have air above them
	const Vehicle *v = this->GetListedVehicle(row);
	if (v == nullptr) return;

	const int line_height = GetCharacterHeight(FS_NORMAL);
	const int number_width = GetDigitWidth() * this->number_digits + 2;
	// The column for the picture gets half the row less the number, but no less than 100. For a
	// row of 300 and a number of 14 that is 136; for one of 200 it would be 86 and becomes 100.
	const int middle = std::max(IMAGE_WIDTH, (r.right - r.left) / 2 - number_width);
	RowRect beside_dot = r;
	const Rect dot = beside_dot.TakeStart(DOT_WIDTH);
	RowRect beside_number = r;
	beside_number.TakeStart(number_width);
	RowRect orders = beside_number;
	orders.TakeStart(middle);
	const bool has_orders = ShowsOrders(v->type);
	// Takes the start from a copy, as `beside_number` is still needed whole for the profit. Types
	// without listed orders use all of the width for the picture.
	const Rect image = has_orders ? RowRect(beside_number).TakeStart(middle + 1) : beside_number;

	const int image_top = has_orders ? GetCharacterHeight(FS_SMALL) + 1 : CLEAR_OF_PROFIT;
	DrawVehicleImage(v, image.left, image.right, r.top + image_top, selected, 0);
	SetDParam(0, v->GetDisplayProfitThisYear());
	SetDParam(1, v->GetDisplayProfitLastYear());
	// Stands on the last line of the row, whatever its height.
	DrawString(beside_number.left, beside_number.right, r.bottom + 1 - line_height, TXT_VEHICLE_LIST_PROFIT);
	DrawNameOrGroup(v, image); // clear of the orders
	if (has_orders) DrawNextStations(v, orders);

	SetDParam(0, v->unit_number);
	DrawString(r.left, r.right, r.top + 2, GetUnitNumberText(v), TC_BLACK);
	DrawSprite(SPR_COLOUR_DOT, GetProfitColour(v), dot.left, r.top + line_height + 3);
}

void BaseVehicleListWindow::SortNowAndThen()
{
	// While the game is paused the timer is not even asked, so it does not run on.
	if (_pause_mode != PM_UNPAUSED || !this->vehicle_list.TickResortTimer()) return;
	DEBUG(misc, 3, "Periodic resort %d list company %d", this->vtype, this->owner);
	this->SetDirty();
}

void BaseVehicleListWindow::OnInvalidateData(int data)
{
	if (data == LIST_REBUILD) {
		this->vehicle_list.RequestRebuild();
	} else {
		// The same vehicles stay listed, but what they are sorted by may have changed.
		this->vehicle_list.RequestResort();
	}
}

void BaseVehicleListWindow::CloseDropdownOf(int widget)
{
	// The button of an open menu is lowered, so a menu that belongs to another button stays open.
	if (this->IsWidgetLowered(widget)) HideDropDownMenu(this);
}

void BaseVehicleListWindow::StartOrStopAll(VehicleListKind kind, uint16_t id, bool start) const
{
	// With `from_list` set, the kind and the id say which vehicles are meant, so no tile is
	// needed.
	const VehiclesToStartStop all{
		.type = this->vtype, .start = start, .from_list = true, .list_kind = kind, .list_id = id};
	DoCommandP(0, all, CMD_MASS_START_STOP_VEHICLE);
}

void BaseVehicleListWindow::SendAllToDepot(VehicleListKind kind, uint16_t id, bool only_service) const
{
	const DepotCommand how = only_service ? DEPOT_COMMAND_SERVICE : DEPOT_COMMAND_NONE;
	// With the flag for mass sending, `id` names the list and not a single vehicle.
	const VehicleToDepot all{.id = id, .command = how | DEPOT_COMMAND_MASS_SEND, .list_kind = kind};
	DoCommandP(0, all, _send_to_depot_proc_table[this->vtype]);
}

unsigned GetVehicleListHeight(VehicleType type, unsigned divisor)
{
	constexpr unsigned SHIP_OR_AIRCRAFT = 33;
	const unsigned stations_and_profit = (MAX_STATIONS + 1) * GetCharacterHeight(FS_NORMAL);
	constexpr unsigned TRAIN_OR_LORRY = 14;
	const unsigned small = GetCharacterHeight(FS_SMALL); // the name stands above the picture, the profit below
	// Ships and aircraft need the larger of two heights: with fonts of 6 and 10 these are 33 + 12
	// = 45 for name, picture and profit, and 5 * 10 = 50 for four stations and the profit. A train
	// gets 14 + 12 = 26.
	const unsigned height =
		ShowsOrders(type) ? std::max(SHIP_OR_AIRCRAFT + 2 * small, stations_and_profit) : TRAIN_OR_LORRY + 2 * small;
	return Align(height, divisor);
}

void DepotSortList(VehicleList *list)
{
	// This list holds vehicles, not indices, so SortBy is not needed. Vehicles with equal numbers
	// keep their order.
	std::stable_sort(
		list->begin(), list->end(), [](const Vehicle *a, const Vehicle *b) { return VehicleNumberSorter(a, b) < 0; });
}

// Sets the choice for each type back to the default, so that windows opened later begin with that.
void InitializeGUI() { _sorting.fill({}); }
