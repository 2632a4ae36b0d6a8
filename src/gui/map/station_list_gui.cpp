/**
 * The list of a company's stations, with the cargo that waits at each.
 *
 * Filters and sorting are the player's and hold for the lists of all companies. Rows are numbers of stations: before
 * they are sorted or drawn, those that are gone make the window list all anew.
 */
#include <algorithm>
#include <string>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "cargo/cargopayment.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/station.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/map/place_window.h"
#include "gui/map/station_gui.h"
#include "station/station.h"
#include "station/station_func.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/sortlist.h"
#include "window/window.h"
#include "worldgen/reset.h"

using namespace widgets;

namespace {

// Lists the stations that a company owns, and the neutral ones it uses, with filter buttons above
// and a choice of sort order. The filters are variables of the whole file: a click changes them,
// is shown on the buttons and asks for a new list, but the work itself waits for the next paint. A
// paint first makes sure that each number in the list still stands for a fitting station, then
// sorts, then draws. That order is needed, because the sorters and the drawing of rows look
// stations up without a check.
enum CompanyStationsWidgets {
	W_CAPTION,
	W_LIST,
	W_SCROLLBAR,
	W_FACILITIES, ///< a button for each bit of StationFacility, in their order
	// Five facilities, so the button at W_FACILITIES + i stands for bit i.
	W_ALL_FACILITIES = W_FACILITIES + 5,
	W_NO_CARGO,
	W_ALL_CARGOS,
	W_SORT_ORDER,
	W_SORT_CRITERION,
	W_CARGOS, ///< a button for each slot
	W_END = W_CARGOS + NUM_CARGO,
};

// Five bits, one for each facility button.
constexpr uint8_t ALL_FACILITIES = 0x1F;
constexpr CargoTypes ANY_CARGO = ~CargoTypes{0}; ///< also those that a game hasn't got

/* What the player wants to see. */

uint8_t _facilities = ALL_FACILITIES;
// Whether stations are listed where nothing waits; the cargo filter has no say about those.
bool _include_empty = true;
// Keeps this value until a window opens and narrows it to the cargos of the game.
CargoTypes _cargo_filter = ANY_CARGO;
ListSorting _last_sorting;

bool IsFacilityWidget(int widget) { return widget >= W_FACILITIES && widget < W_ALL_FACILITIES; }
/** The cargo of a button; INVALID_CARGO for other widgets and empty slots. */
CargoID GetCargoOfWidget(int widget)
{
	// The range is tested first, so that CargoSpec::Get is asked only for numbers of slots.
	if (widget < W_CARGOS || widget >= W_END || !CargoSpec::Get(widget - W_CARGOS)->IsValid()) return INVALID_CARGO;
	return static_cast<CargoID>(widget - W_CARGOS);
}

/** With the cargos of add-ons, two buttons stand below each other. */
std::unique_ptr<NWidgetBase> CargoWidgets(int *biggest_index)
{
	constexpr int MOST_IN_ROW = 16;
	// Up to 16 cargos stand in one row. With 17 there are two rows and nine columns, the last of
	// them with a single button.
	const size_t rows = CountBits(_cargo_mask) > MOST_IN_ROW ? 2 : 1;
	auto columns = std::make_unique<NWidgetHorizontal>();
	NWidgetVertical *column = nullptr;
	for (const CargoID cargo : SetBits(_cargo_mask)) {
		if (column == nullptr || column->children.size() == rows) {
			auto next = std::make_unique<NWidgetVertical>();
			// The pointer stays good after the move below, as only the ownership of the column
			// changes hands and not its address.
			column = next.get();
			columns->Add(std::move(next));
		}
		// The number comes from the cargo's slot and not from its place in the row. Slots without
		// a cargo get no button, but their numbers stay reserved, and the biggest index covers
		// them.
		auto button = std::make_unique<NWidgetBackground>(WGT_PANEL, COLOUR_GREY, W_CARGOS + cargo);
		button->SetMinimalSize(14, 11);
		button->SetFill(1, 1);
		button->tooltip = TXT_STATION_LIST_TIP_CARGO;
		column->Add(std::move(button));
	}
	*biggest_index = W_END - 1;
	return columns;
}

// The cargo buttons come from a function, since their number depends on the game that runs and
// can't stand in a constant table.
constexpr Widgets _nested_company_stations_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_STATION_LIST_CAPTION}, ShadeBox{}, StickyBox{}},
	Row{
		TextButton{
			Index{W_FACILITIES}, TXT_COMMON_SYMBOL_TRAIN, TXT_STATION_LIST_TIP_FACILITY, MinSize{14, 11}, Fill{0, 1}},
		TextButton{Index{W_FACILITIES + 1}, TXT_COMMON_SYMBOL_LORRY, TXT_STATION_LIST_TIP_FACILITY, MinSize{14, 11},
			Fill{0, 1}},
		TextButton{
			Index{W_FACILITIES + 2}, TXT_COMMON_SYMBOL_BUS, TXT_STATION_LIST_TIP_FACILITY, MinSize{14, 11}, Fill{0, 1}},
		TextButton{Index{W_FACILITIES + 3}, TXT_COMMON_SYMBOL_AIRCRAFT, TXT_STATION_LIST_TIP_FACILITY, MinSize{14, 11},
			Fill{0, 1}},
		TextButton{Index{W_FACILITIES + 4}, TXT_COMMON_SYMBOL_SHIP, TXT_STATION_LIST_TIP_FACILITY, MinSize{14, 11},
			Fill{0, 1}},
		TextButton{
			W_ALL_FACILITIES, TXT_STATION_LIST_ALL, TXT_STATION_LIST_TIP_ALL_FACILITIES, MinSize{14, 11}, Fill{0, 1}},
		Panel{MinSize{5, 11}, Fill{0, 1}},
		Subtree{CargoWidgets},
		TextButton{W_NO_CARGO, TXT_STATION_LIST_NO_CARGO, TXT_STATION_LIST_TIP_NO_CARGO, MinSize{14, 11}, Fill{0, 1}},
		TextButton{W_ALL_CARGOS, TXT_STATION_LIST_ALL, TXT_STATION_LIST_TIP_ALL_CARGO, MinSize{14, 11}, Fill{0, 1}},
		Panel{Resize{1, 0}, Fill{1, 1}},
	},
	Row{
		SortDirection{W_SORT_ORDER, MinSize{81, 12}},
		SortCriteria{W_SORT_CRITERION, MinSize{163, 12}},
		Panel{Resize{1, 0}, Fill{1, 1}},
	},
	Row{
		Panel{W_LIST, Tip{TXT_STATION_LIST_TIP_ROWS}, Rows{5, TXT_STATION_LIST_NONE}, MinSize{346, 125}},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

constexpr WindowDesc _company_stations_desc{
	.default_width = 358,
	.default_height = 162,
	.cls = WCL_STATION_LIST,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_company_stations_widgets,
};

/* Criteria. */

/** The name that was looked up last: a sort asks for the same one many times in a row. */
StationID _last_station = INVALID_STATION;
// Belongs to _last_station and holds only as long as that station keeps its name, hence the reset
// in OnPaint after a sort.
std::string _last_name;

std::string GetStationName(StationID station) { return GetString(TXT_COMMON_NAME_OF_STATION, {station}); }

int StationNameSorter(const StationID &a, const StationID &b)
{
	// Only the name of `b` is kept. When several stations are compared with the same `b`, its name
	// is put together once, and that of `a` each time.
	if (b != _last_station) {
		_last_station = b;
		_last_name = GetStationName(b);
	}
	return GetStationName(a).compare(_last_name);
}

int StationTypeSorter(const StationID &a, const StationID &b)
{
	// Compares the sets of bits as numbers: a station with only bit 0 (1) comes before one with
	// bits 0 and 1 (3), and both before one with only bit 3 (8).
	return Station::Get(a)->facilities - Station::Get(b)->facilities;
}

/** What it would earn after a steady journey. */
Money GetValueOfWaiting(StationID station)
{
	// Distance and time are the same for all stations, so the values differ only by the cargos and
	// their amounts.
	constexpr unsigned DISTANCE = 20;
	constexpr uint8_t TRANSIT_DAYS = 50;
	Money value = 0;
	// Cargos outside the filter add nothing, so a change of the filter can change this order too.
	for (const CargoID cargo : SetBits(_cargo_filter)) {
		const unsigned units = Station::Get(station)->goods[cargo].cargo.Count();
		if (units != 0) value += GetTransportedGoodsIncome(units, DISTANCE, TRANSIT_DAYS, cargo);
	}
	return value;
}

int StationWaitingSorter(const StationID &a, const StationID &b)
{
	const Money value_a = GetValueOfWaiting(a);
	const Money value_b = GetValueOfWaiting(b);
	// Gives only -1, 0 or 1, as a difference of two sums of money need not fit into an int.
	return (value_a > value_b) - (value_a < value_b);
}

/** The best or worst rating of the cargos in the filter; `start` when there is none. */
template <typename Choose>
int ChooseRating(StationID station, uint8_t start, Choose choose)
{
	// `start` must be a value that loses against any rating: 0 when the best is sought, 255 when
	// the worst is.
	uint8_t rating = start;
	for (const CargoID cargo : SetBits(_cargo_filter)) {
		const GoodsEntry &goods = Station::Get(station)->goods[cargo];
		// Cargos that aren't supplied here are passed over, so that their ratings can't decide the
		// order.
		if (goods.IsSupplied()) rating = choose(rating, goods.rating);
	}
	return rating;
}

int StationRatingMaxSorter(const StationID &a, const StationID &b)
{
	const auto best = [](uint8_t x, uint8_t y) { return std::max(x, y); };
	// A station without a rated cargo counts as 0, level with the very worst.
	return ChooseRating(a, 0, best) - ChooseRating(b, 0, best);
}

/** The station that serves its worst cargo best comes first. */
int StationRatingMinSorter(const StationID &a, const StationID &b)
{
	const auto worst = [](uint8_t x, uint8_t y) { return std::min(x, y); };
	// The operands are swapped to turn the order round: if the worst is 200 at `a` and 50 at `b`,
	// the result is -150 and `a` comes first. A station without a rated cargo counts as 255 and so
	// stands among the foremost.
	return ChooseRating(b, 255, worst) - ChooseRating(a, 255, worst);
}

constexpr SortCriterion<StationID> _criteria[] = {
	{TXT_COMMON_SORT_NAME, StationNameSorter},
	{TXT_STATION_SORT_KIND, StationTypeSorter},
	{TXT_STATION_SORT_WAITING, StationWaitingSorter},
	{TXT_STATION_SORT_RATING_HIGHEST, StationRatingMaxSorter},
	{TXT_STATION_SORT_RATING_LOWEST, StationRatingMinSorter},
};

/* Drawing. */

constexpr int GAUGE_WIDTH = 20; ///< with the gap behind it

/** How much of a cargo waits, its letters, and below them how it is rated. */
void DrawGauge(int x, int y, CargoID cargo, unsigned units, uint8_t rating)
{
	constexpr unsigned FULL = 576;
	constexpr uint8_t PC_RED = 184;
	constexpr uint8_t PC_GREEN = 208;
	const CargoSpec *spec = CargoSpec::Get(cargo);
	const int height = GetCharacterHeight(FS_SMALL);

	// One pixel for 36 units, rounded so that the first appears at 31. From 576 units on the bar
	// stays at its full 16 pixels.
	const int width = (std::min(units, FULL) + 5) / 36;
	if (width != 0) {
		GfxFillRect(x, y, x + width - 1, y + height, spec->rating_colour);
	} else if (units >= 5) {
		// Amounts from 5 to 30 are too small for the bar and get an upright line at the left edge,
		// which rises one pixel for five units: 30 units give 6.
		GfxFillRect(x, y + height - units / 5, x, y + height, spec->rating_colour);
	}
	constexpr int HALF = 8;
	// The letters are fitted to the bar's colour only when it covers more than 8 pixels; on a
	// shorter one they are black.
	const TextColour colour = width > HALF ? GetReadableColour(spec->rating_colour) : TC_BLACK;
	DrawString(x + 1, x + GAUGE_WIDTH - 1, y, spec->abbreviation, colour);

	constexpr uint8_t FULL_RATING = 224;
	const int line = y + height + 2;
	// One pixel for 16 points: a rating of 112 gives 7 green pixels. 224 and above give 14, which
	// is the whole length of the red line.
	const int good = std::min(rating, FULL_RATING) / 16;
	GfxFillRect(x + 1, line, x + 14, line, PC_RED);
	// Drawn over the red line, so it has to come second. At 0 the rectangle would end before it
	// begins.
	if (good != 0) GfxFillRect(x + 1, line, x + good, line, PC_GREEN);
}

struct CompanyStationsWindow : Window {
	CompanyStationsWindow(const WindowDesc &desc, int number)
	{
		// Happens in the first window after InitializeStationGui. Without it the filter would
		// never equal _cargo_mask, and the button for all cargos would not show as pressed.
		if (_cargo_filter == ANY_CARGO) _cargo_filter = _cargo_mask;
		this->sorted_list = &this->stations;
		this->stations.SetSorterTable(_criteria, _last_sorting);
		this->stations.RequestRebuild();
		this->InitNested(desc, number);
		this->owner = static_cast<Owner>(number);
		// Needs the widgets, so it must follow InitNested.
		this->ShowFilters();
	}

	void OnPaint() override
	{
		// Must come first: it throws out numbers of stations that are gone, which the sorters and
		// DrawRow would otherwise look up.
		this->ListStations();
		if (this->stations.Sort()) _last_station = INVALID_STATION; // it may be called otherwise next time
		this->DrawWidgets();
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) {
			SetDParam(0, this->window_number);
			// The count was set by ListStations earlier in the same paint.
			SetDParam(1, this->vscroll.count);
		} else if (const CargoID cargo = GetCargoOfWidget(widget); cargo != INVALID_CARGO) {
			SetDParam(0, CargoSpec::Get(cargo)->name);
		}
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		constexpr uint32_t SYMBOL_HEIGHT = 10;
		constexpr int MANY_STATIONS = 1000; // they are counted when the window is drawn
		if (widget == W_CAPTION) {
			SetDParam(0, this->window_number);
			// The real count isn't known yet, so the caption gets room for a number of four
			// digits.
			SetDParam(1, MANY_STATIONS);
			MakeRoomFor(size, padding, TXT_STATION_LIST_CAPTION);
		} else if (IsFacilityWidget(widget)) {
			size->height = std::max<uint32_t>(GetCharacterHeight(FS_SMALL), SYMBOL_HEIGHT) + padding.height;
		} else if (const CargoID cargo = GetCargoOfWidget(widget); cargo != INVALID_CARGO) {
			// The four extra pixels match DrawWidget, which keeps the coloured field two pixels
			// away from each edge.
			MakeRoomFor(size, {padding.width + 4, padding.height + 4}, CargoSpec::Get(cargo)->abbreviation);
		}
	}

	/** Cargos that are chosen have their colour. */
	void DrawWidget(const Rect &r, int widget) const override
	{
		const CargoID cargo = GetCargoOfWidget(widget);
		if (cargo == INVALID_CARGO) return;
		const CargoSpec *spec = CargoSpec::Get(cargo);
		const bool is_chosen = this->IsWidgetLowered(widget);
		if (is_chosen) GfxFillRect(r.left + 2, r.top + 2, r.right - 2, r.bottom - 2, spec->rating_colour);
		// The letters of a pressed button stand one pixel lower, as `is_chosen` counts as 1.
		const int y = r.top + (r.Height() - GetCharacterHeight(FS_NORMAL)) / 2 + is_chosen;
		DrawString(r.left, r.right, y, spec->abbreviation,
			is_chosen ? GetReadableColour(spec->rating_colour) : TC_BLACK, ALIGN_CENTRE);
	}

	/** As many gauges as there is room for stand behind the name. */
	void DrawRow(RowRect r, int, int row) const override
	{
		const Station &st = *Station::Get(this->stations[row]);
		SetDParam(0, st.index);
		SetDParam(1, st.facilities);
		r.BeginAfter(DrawString(r, TXT_STATION_NAME_ROW), 5);
		// Goes through all cargos of the game and not just those in the filter, so a listed
		// station shows everything that waits there.
		for (const CargoID cargo : SetBits(_cargo_mask)) {
			const GoodsEntry &goods = st.goods[cargo];
			if (goods.cargo.Empty()) continue;
			// The room only shrinks, so once a gauge doesn't fit, no later one does. 65 pixels
			// hold three gauges.
			if (r.Width() < GAUGE_WIDTH) break;
			DrawGauge(r.TakeStart(GAUGE_WIDTH).left, r.top, cargo, goods.cargo.Count(), goods.rating);
		}
	}

	void OnRowClick(int, int row, int, int) override
	{
		// The station may have gone since the list was painted, so unlike DrawRow this has to
		// check.
		const Station *st = Station::GetIfValid(this->stations[row]);
		if (st != nullptr) GoToTile(st->sign_tile);
	}

	void OnClick(Point, int widget, int) override
	{
		if (!ChangeFilter(widget)) return;
		this->ShowFilters();
		this->stations.RequestRebuild();
		this->SetDirty();
	}

	void OnTick() override
	{
		// The pause is tested first, so the timer stands still while the game is paused.
		if (_pause_mode != PM_UNPAUSED || !this->stations.TickResortTimer()) return;
		DEBUG(misc, 3, "Periodic rebuild station list company %d", this->window_number);
		this->SetDirty();
	}

	void OnInvalidateData(int data) override
	{
		// A new list is needed when stations may have come or gone; for other news it is enough to
		// sort the old one again. Both wait for the next paint.
		if (data == LIST_REBUILD) {
			this->stations.RequestRebuild();
		} else {
			this->stations.RequestResort();
		}
	}

private:
	/* Which stations. */

	bool BelongsToCompany(const Station *st) const
	{
		// Null is allowed and belongs to nobody, which lets ListStations pass on whatever
		// GetIfValid returns.
		return st != nullptr && (st->owner == this->window_number || st->owner == OWNER_NONE);
	}

	bool IsListed(const Station &st) const
	{
		if (!this->BelongsToCompany(&st) || (st.facilities & _facilities) == 0) return false;
		// Neutral stations pass the test above for every company; only those that this company
		// uses are to be listed.
		if (st.owner == OWNER_NONE && !HasStationInUse(st.index, static_cast<CompanyID>(this->window_number))) {
			return false;
		}
		CargoTypes waiting = 0;
		for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
			if (!st.goods[cargo].cargo.Empty()) SetBit(waiting, cargo);
		}
		// One waiting cargo in the filter is enough. If cargos 0 and 2 wait, the set is 5: a
		// filter of 4 shows the station, and a filter of 2 hides it.
		return waiting == 0 ? _include_empty : (waiting & _cargo_filter) != 0;
	}

	/** Does so only when it is due. */
	void ListStations()
	{
		// A station that is gone or has passed to another company forces a new list, even if
		// nobody asked for one.
		const bool all_there = std::ranges::all_of(
			this->stations, [this](StationID st) { return this->BelongsToCompany(Station::GetIfValid(st)); });
		if (all_there && !this->stations.IsRebuildRequested()) return;

		DEBUG(misc, 3, "Building station list for company %d", this->window_number);
		this->stations.clear();
		for (const Station *st : Station::Iterate()) {
			if (this->IsListed(*st)) this->stations.push_back(st->index);
		}
		this->stations.shrink_to_fit();
		// Ends the request; while it stood, each paint would build the list again.
		this->stations.MarkRebuilt();
		this->vscroll.SetCount(this->stations.size());
	}

	/* Filters. */

	/** Ctrl adds or takes one; else only what was clicked is left. False when the widget is no filter. */
	static bool ChangeFilter(int widget)
	{
		const CargoID cargo = GetCargoOfWidget(widget);
		if (IsFacilityWidget(widget)) {
			const uint8_t facility = 1 << (widget - W_FACILITIES);
			// With Ctrl the bit is flipped: 0x1F and the second button give 0x1D. Without Ctrl
			// only that bit is left, here 2. If Ctrl takes the last one, no station is listed.
			_facilities = _ctrl_pressed ? _facilities ^ facility : facility;
		} else if (widget == W_ALL_FACILITIES) {
			_facilities = ALL_FACILITIES;
		} else if (widget == W_ALL_CARGOS) {
			_cargo_filter = _cargo_mask;
			_include_empty = true;
		} else if (widget == W_NO_CARGO) {
			if (!_ctrl_pressed) _cargo_filter = 0;
			// Without Ctrl this is always true, and with the cargo filter emptied only stations
			// where nothing waits remain. With Ctrl it is just flipped.
			_include_empty = !_ctrl_pressed || !_include_empty;
		} else if (cargo != INVALID_CARGO) {
			// The filter is emptied before the toggle below, which therefore always switches the
			// clicked cargo on. With Ctrl the toggle may also take it out.
			if (!_ctrl_pressed) _cargo_filter = 0;
			_include_empty = _ctrl_pressed && _include_empty;
			ToggleBit(_cargo_filter, cargo);
		} else {
			return false;
		}
		return true;
	}

	void ShowFilters()
	{
		for (int i = 0; i < W_ALL_FACILITIES - W_FACILITIES; i++) {
			this->SetWidgetLoweredState(W_FACILITIES + i, HasBit(_facilities, i));
		}
		for (const CargoID cargo : SetBits(_cargo_mask)) {
			this->SetWidgetLoweredState(W_CARGOS + cargo, HasBit(_cargo_filter, cargo));
		}
		this->SetWidgetLoweredState(W_ALL_FACILITIES, _facilities == ALL_FACILITIES);
		this->SetWidgetLoweredState(W_NO_CARGO, _include_empty);
		// Pressed only when both hold, which is the state that a click on it brings about.
		this->SetWidgetLoweredState(W_ALL_CARGOS, _include_empty && _cargo_filter == _cargo_mask);
	}

	GUIList<StationID> stations;
};

} // namespace

void InitializeStationGui()
{
	// The next window then takes over the cargos of the game that runs by then. The facilities and
	// the sorting are left as the player set them.
	_cargo_filter = ANY_CARGO;
	_include_empty = true;
}

void ShowCompanyStations(CompanyID company)
{
	if (Company::IsValidID(company)) AllocateWindowDescFront<CompanyStationsWindow>(_company_stations_desc, company);
}
