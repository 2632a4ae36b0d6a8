/** The list of all industries. */
#include "catalogue/texts.h"
#include "gui/map/directory_window.h"
#include "gui/map/industry_gui.h"
#include "gui/map/industry_texts.h"
#include "industry/industry.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "window/dropdown.h"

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
				TextButton{W_ORDER, TXT_COMMON_SORT_BY, TXT_COMMON_TIP_SORT_ORDER},
				Dropdown{W_CRITERION, TXT_COMMON_ANY_TEXT, TXT_COMMON_TIP_SORT_CRITERION},
				Panel{Fill{1, 0}, Resize{1, 0}},
			},
			Panel{W_LIST, Tip{TXT_INDUSTRY_DIRECTORY_TIP_ROWS}, Fill{1, 0}, Resize{1, 10}},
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

std::string GetNameOfTown(const Industry *i)
{
	SetDParam(0, i->town->index);
	return GetString(TXT_COMMON_NAME_OF_TOWN);
}

/** Last month's, of all cargo. */
int GetTotalProduction(const Industry *i)
{
	int total = 0;
	for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
		if (i->produced_cargo[slot] != INVALID_CARGO) total += i->last_month_production[slot];
	}
	return total;
}

/** The share that was transported: that of the worse served cargo counts first. */
int GetTransportedKey(const Industry *i)
{
	constexpr unsigned NOTHING_PRODUCED = 101;
	std::array<unsigned, INDUSTRY_NUM_OUTPUTS> percent;
	for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
		percent[slot] = i->produced_cargo[slot] == INVALID_CARGO ? NOTHING_PRODUCED
																 : ToPercent(i->last_month_transported_share[slot]);
	}
	const auto [least, most] = std::minmax(percent[0], percent[1]);
	return static_cast<int>(least * 256 + most);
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

constexpr GUIList<IndustryRow>::SortFunction *_sorters[] = {
	IndustryNameSorter, IndustryTypeSorter, IndustryProductionSorter, IndustryTransportedCargoSorter};
constexpr StringID _sorter_names[] = {TXT_COMMON_SORT_NAME, TXT_COMMON_SORT_TYPE, TXT_COMMON_SORT_PRODUCTION,
	TXT_COMMON_SORT_TRANSPORTED, INVALID_STRING_ID};

struct IndustryDirectoryWindow : DirectoryWindow<Industry, IndustryRow> {
	IndustryDirectoryWindow(const WindowDesc &desc, int number) : DirectoryWindow(W_LIST, _sorters)
	{
		this->InitNested(desc, number);
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CRITERION) SetDParam(0, _sorter_names[this->rows.GetSortType()]);
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		constexpr uint32_t ROOM_FOR_ARROW = 22;
		Dimension text{};
		switch (widget) {
			case W_ORDER:
				text = GetStringBoundingBox(TXT_COMMON_SORT_BY);
				text.width += ROOM_FOR_ARROW;
				break;
			case W_CRITERION:
				for (size_t i = 0; i < std::size(_sorters); i++) {
					text = maxdim(text, GetStringBoundingBox(_sorter_names[i]));
				}
				break;
			case W_LIST:
				text = GetStringBoundingBox(TXT_INDUSTRY_DIRECTORY_NONE);
				for (const IndustryRow &row : this->rows) {
					const Industry *i = Industry::GetIfValid(row.index);
					if (i != nullptr) text = maxdim(text, GetStringBoundingBox(this->GetRowText(i)));
				}
				resize->height = text.height;
				text = {text.width + 4, text.height + 2};
				break;
			default: return;
		}
		*size = maxdim(*size, {text.width + padding.width, text.height + padding.height});
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_ORDER) this->DrawSortArrow(W_ORDER);
		if (widget == W_LIST) this->DrawRows(r, TXT_INDUSTRY_DIRECTORY_NONE);
	}

	void OnClick(Point pt, int widget, int click_count) override
	{
		switch (widget) {
			case W_ORDER: this->TurnRound(); break;
			case W_CRITERION: ShowDropDownMenu(this, _sorter_names, this->rows.GetSortType(), W_CRITERION); break;
			default: DirectoryWindow::OnClick(pt, widget, click_count); break;
		}
	}

	void OnDropdownSelect(int, int criterion) override { this->SortBy(criterion); }

protected:
	StringID GetRowText(const Industry *i) const override
	{
		const IndustryToDescribe what{CST_DIR, i->type, Industry::Get(i->index)};
		const auto suffixes = GetProducedSuffixes(what, i->produced_cargo);
		SetDParam(0, i->index);
		unsigned next = 1;
		for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
			if (i->produced_cargo[slot] == INVALID_CARGO) continue;
			SetDParam(next++, i->produced_cargo[slot]);
			SetDParam(next++, i->last_month_production[slot]);
			SetDParamComposed(next++, suffixes[slot]);
		}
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
