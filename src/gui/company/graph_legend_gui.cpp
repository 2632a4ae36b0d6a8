/** The key to the companies' graphs: whose line is which, and a click hides or shows it. */
#include <algorithm>

#include "base/bitmath_func.h"
#include "catalogue/texts/company.h"
#include "catalogue/texts/graph.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/graph_legend.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/company/graph_gui.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Shows a line for each number that a company can have, and a click on it flips that company's bit
// in _legend_excluded_companies. The graphs share this mask, so a click also tells their windows
// that it has changed. Numbers without a company keep their line, but it stays empty and ignores
// clicks. This way companies can come and go without new widgets.
enum GraphLegendWidgets {
	W_BACKGROUND,
	W_FIRST_COMPANY,
	W_LAST_COMPANY = W_FIRST_COMPANY + MAX_COMPANIES - 1,
};

constexpr int ICON_COLUMN = 19; ///< in front of the names

// Built in a loop because the number of lines follows MAX_COMPANIES. The caller learns through
// biggest_index the highest widget number that was used.
std::unique_ptr<NWidgetBase> MakeNWidgetCompanyLines(int *biggest_index)
{
	auto column = std::make_unique<NWidgetVertical>();
	for (int widget = W_FIRST_COMPANY; widget <= W_LAST_COMPANY; widget++) {
		auto line = std::make_unique<NWidgetBackground>(WGT_PANEL, COLOUR_GREY, widget);
		line->SetMinimalSize(246, 0);
		line->SetMinimalTextLines(1, 2, FS_NORMAL);
		line->SetFill(1, 0);
		line->SetDataTip(0, TXT_GRAPH_KEY_TIP_COMPANY);
		column->Add(std::move(line));
	}
	*biggest_index = W_LAST_COMPANY;
	return column;
}

constexpr Widgets _nested_graph_legend_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_GRAPH_KEY_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{
		W_BACKGROUND,
		Spacer{MinSize{0, 2}},
		Row{Spacer{MinSize{2, 0}}, Subtree{MakeNWidgetCompanyLines}, Spacer{MinSize{2, 0}}},
	},
};

constexpr WindowDesc _graph_legend_desc{
	.cls = WCL_GRAPH_LEGEND,
	.nwid_parts = _nested_graph_legend_widgets,
};

struct GraphLegendWindow : Window {
	GraphLegendWindow(const WindowDesc &desc, int number)
	{
		this->InitNested(desc, number);
		// The lines can be lowered only once the widgets exist; later messages repeat the same
		// step.
		this->OnInvalidateData(0);
	}

	/** A company has come or gone. */
	void OnInvalidateData(int) override
	{
		for (int i = 0; i < MAX_COMPANIES; i++) {
			// A set bit means hidden. If bit 2 is set, the line of company 2 is raised and
			// DrawWidget writes its name in grey.
			const bool shown = Company::IsValidID(i) && !HasBit(_legend_excluded_companies, i);
			this->SetWidgetLoweredState(W_FIRST_COMPANY + i, shown);
		}
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		const int company = widget - W_FIRST_COMPANY;
		// W_BACKGROUND comes before the first line and would give company -1, so the widget is
		// checked before the company.
		if (widget < W_FIRST_COMPANY || !Company::IsValidID(company)) return;
		SetDParam(0, company);
		SetDParam(1, company);
		// Leaves room for the icon in front of the name.
		MakeRoomFor(size, {ICON_COLUMN + 3, 0}, TXT_COMPANY_NAME_AND_NUMBER);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		const int company = widget - W_FIRST_COMPANY;
		if (widget < W_FIRST_COMPANY || !Company::IsValidID(company)) return;
		RowRect row = RowRect::Inside(r);
		DrawCompanyIcon(static_cast<CompanyID>(company), row.TakeStart(ICON_COLUMN - 4, 2).left,
			r.top + (GetCharacterHeight(FS_NORMAL) - 10) / 2 + 2);
		SetDParam(0, company);
		SetDParam(1, company);
		DrawString(row, TXT_COMPANY_NAME_AND_NUMBER, HasBit(_legend_excluded_companies, company) ? TC_GREY : TC_BLACK);
	}

	void OnClick(Point, int widget, int) override
	{
		const int company = widget - W_FIRST_COMPANY;
		if (widget < W_FIRST_COMPANY || !Company::IsValidID(company)) return;
		ToggleBit(_legend_excluded_companies, company);
		// Leads to OnInvalidateData, which raises or lowers the line to match the new bit.
		this->InvalidateData();
		// A graph whose class isn't named here isn't told about the click, so a new graph of
		// companies has to be added.
		for (WindowClass graph :
			{WCL_INCOME_GRAPH, WCL_OPERATING_PROFIT, WCL_DELIVERED_CARGO, WCL_PERFORMANCE_HISTORY, WCL_COMPANY_VALUE}) {
			InvalidateWindowData(graph, 0);
		}
	}
};

} // namespace

void ShowGraphLegend() { AllocateWindowDescFront<GraphLegendWindow>(_graph_legend_desc, 0); }
