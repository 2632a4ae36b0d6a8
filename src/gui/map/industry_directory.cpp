/** The list of all industries. */
#include "base/percent.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/industry.h"
#include "gui/map/directory_window.h"
#include "gui/map/industry_gui.h"
#include "gui/map/industry_texts.h"
#include "industry/industry.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "window/draw.h"

using namespace widgets;

namespace {

enum IndustryDirectoryWidgets {
	W_ORDER,
	W_CRITERION,
	W_LIST,
	W_SCROLLBAR,
};

constexpr Widgets _nested_industry_directory_widgets{
	COLOUR_BROWN,
	Row{CloseBox{}, Caption{TXT_INDUSTRY_DIRECTORY_CAPTION}, ShadeBox{}, StickyBox{}},
	Row{
		Column{
			Row{
				SortDirection{W_ORDER},
				SortCriteria{W_CRITERION},
				Panel{Fill{1, 0}, Resize{1, 0}},
			},
			Panel{W_LIST, Tip{TXT_INDUSTRY_DIRECTORY_TIP_ROWS}, Rows{.if_empty = TXT_INDUSTRY_DIRECTORY_NONE}},
		},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

constexpr WindowDesc _industry_directory_desc{
	.default_width = 428,
	.default_height = 190,
	.cls = WCL_INDUSTRY_DIRECTORY,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_industry_directory_widgets,
};

std::string GetNameOfTown(const Industry *i) { return GetString(TXT_COMMON_NAME_OF_TOWN, {i->town->index}); }

/** Last month's, of all cargo. */
int GetTotalProduction(const Industry *i)
{
	int total = 0;
	for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
		// Unused slots are passed over, so whatever number stands in them doesn't reach the sum.
		if (i->produced_cargo[slot] != INVALID_CARGO) total += i->last_month_production[slot];
	}
	return total;
}

/** The share that was transported: that of the worse served cargo counts first. */
int GetTransportedKey(const Industry *i)
{
	// One more than a full 100 percent, so an empty slot never counts as the worse served one.
	constexpr int NOTHING_PRODUCED = 101;
	std::array<int, INDUSTRY_NUM_OUTPUTS> percent;
	for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
		percent[slot] = i->produced_cargo[slot] == INVALID_CARGO ? NOTHING_PRODUCED
																 : ToPercent(i->last_month_transported_share[slot]);
	}
	const auto [least, most] = std::minmax(percent[0], percent[1]);
	// The worse share weighs 256 times as much, and the better one, at most 101, can't outweigh a
	// single percent of it. Shares of 40 and 75 give 10315; a lone cargo with 40 gives 10341 and
	// comes just behind. An industry without cargo gets 25957, the highest key. Only slots 0 and 1
	// are read.
	return least * 256 + most;
}

struct IndustryRow {
	IndustryID index;
	IndustryType type;
	int production;
	int transported;
	std::string town;

	explicit IndustryRow(const Industry *i)
		: index(i->index),
		  type(i->type),
		  production(GetTotalProduction(i)),
		  transported(GetTransportedKey(i)),
		  town(GetNameOfTown(i))
	{
	}
	static TileIndex GetPlace(const Industry *i) { return i->location.tile; }
};

int IndustryNameSorter(const IndustryRow &a, const IndustryRow &b) { return a.town.compare(b.town); }

int IndustryTypeSorter(const IndustryRow &a, const IndustryRow &b)
{
	// Equal types are ordered by town, and IndustryProductionSorter falls back on this order in
	// turn, so rows with equal production are grouped by type and then by town.
	return a.type != b.type ? a.type - b.type : IndustryNameSorter(a, b);
}

int IndustryProductionSorter(const IndustryRow &a, const IndustryRow &b)
{
	return a.production != b.production ? a.production - b.production : IndustryTypeSorter(a, b);
}

int IndustryTransportedCargoSorter(const IndustryRow &a, const IndustryRow &b)
{
	return a.transported != b.transported ? a.transported - b.transported : IndustryNameSorter(a, b);
}

constexpr SortCriterion<IndustryRow> _criteria[] = {
	{TXT_COMMON_SORT_NAME, IndustryNameSorter},
	{TXT_COMMON_SORT_TYPE, IndustryTypeSorter},
	{TXT_COMMON_SORT_PRODUCTION, IndustryProductionSorter},
	{TXT_COMMON_SORT_TRANSPORTED, IndustryTransportedCargoSorter},
};

struct IndustryDirectoryWindow : DirectoryWindow<Industry, IndustryRow> {
	// The base class has filled the rows by the time InitNested runs, so UpdateWidgetSize has
	// texts to measure.
	IndustryDirectoryWindow(const WindowDesc &desc, int number) : DirectoryWindow(_criteria)
	{
		this->InitNested(desc, number);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_LIST) return;
		for (const IndustryRow &row : this->rows) {
			const Industry *i = Industry::GetIfValid(row.index);
			if (i != nullptr) MakeRoomFor(size, {4, 2}, this->GetRowText(i));
		}
	}

protected:
	StringID GetRowText(const Industry *i) const override
	{
		const IndustryToDescribe what{CST_DIR, i->type, Industry::Get(i->index)};
		// Made before the first SetDParam, because making them formats texts of add-ons, which
		// could disturb parameters already set for the row.
		const auto suffixes = GetProducedSuffixes(what, i->produced_cargo);
		SetDParam(0, i->index);
		// Parameter 0 is the industry. Each cargo then takes three, for cargo, amount and suffix,
		// and the shares follow after all of these, in the same order.
		unsigned next = 1;
		for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
			if (i->produced_cargo[slot] == INVALID_CARGO) continue;
			SetDParam(next++, i->produced_cargo[slot]);
			SetDParam(next++, i->last_month_production[slot]);
			SetDParamComposed(next++, suffixes[slot]);
		}
		// Must be worked out before the shares move `next` on. It is 1, 4 or 7 after no, one or
		// two cargos, and the division gives 0, 1 or 2. With two cargos the shares land in
		// parameters 7 and 8.
		const unsigned count = next / 3;
		for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
			if (i->produced_cargo[slot] != INVALID_CARGO) {
				SetDParam(next++, ToPercent(i->last_month_transported_share[slot]));
			}
		}
		if (count == 0) return TXT_INDUSTRY_DIRECTORY_ROW_NO_CARGO;
		return count == 1 ? TXT_INDUSTRY_DIRECTORY_ROW_ONE_CARGO : TXT_INDUSTRY_DIRECTORY_ROW_TWO_CARGOS;
	}
};

} // namespace

void ShowIndustryDirectory() { AllocateWindowDescFront<IndustryDirectoryWindow>(_industry_directory_desc, 0); }
