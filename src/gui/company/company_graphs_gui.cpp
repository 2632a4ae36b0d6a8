/** What the companies did in the last six years, quarter by quarter; the last completed one is at the right. */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/graph.h"
#include "catalogue/texts/money.h"
#include "company/company_base.h"
#include "company/graph_legend.h"
#include "gfx/palette.h"
#include "gui/company/graph_gui.h"
#include "gui/company/graph_window.h"

using namespace widgets;

namespace {

enum CompanyGraphWidgets { W_KEY, W_GRAPH };
// W_DETAIL starts at 1 because W_KEY, which is 0, is used in this window, too: the inherited click
// handler compares with it. W_DETAIL and W_GRAPH are therefore the same number, and must not be
// mixed in one window.
enum PerformanceHistoryWidgets { W_DETAIL = 1, W_PERFORMANCE_GRAPH };

constexpr MinSize BUTTON{50, 0};
constexpr TextLines BUTTON_HEIGHT{1, 4};
constexpr int16_t WIDTH = 576;

constexpr auto MakeGraphWidgets(StringID caption, int16_t height)
{
	return Widgets{
		COLOUR_GREY,
		Row{
			CloseBox{},
			Caption{caption},
			PushTextButton{W_KEY, TXT_GRAPH_BUTTON_KEY, TXT_GRAPH_TIP_KEY, BUTTON, BUTTON_HEIGHT},
			ShadeBox{},
			StickyBox{},
		},
		Panel{W_GRAPH, MinSize{WIDTH, height}},
	};
}

constexpr Widgets _nested_operating_profit_widgets = MakeGraphWidgets(TXT_GRAPH_PROFIT_CAPTION, 160);
constexpr Widgets _nested_income_graph_widgets = MakeGraphWidgets(TXT_GRAPH_INCOME_CAPTION, 128);
constexpr Widgets _nested_delivered_cargo_graph_widgets = MakeGraphWidgets(TXT_GRAPH_CARGO_CAPTION, 128);
constexpr Widgets _nested_company_value_graph_widgets = MakeGraphWidgets(TXT_GRAPH_VALUE_CAPTION, 224);
constexpr Widgets _nested_performance_history_widgets{
	COLOUR_GREY,
	Row{
		CloseBox{},
		Caption{TXT_GRAPH_PERFORMANCE_CAPTION},
		PushTextButton{W_DETAIL, TXT_GRAPH_BUTTON_DETAIL, TXT_GRAPH_TIP_DETAIL, BUTTON, BUTTON_HEIGHT},
		PushTextButton{W_KEY, TXT_GRAPH_BUTTON_KEY, TXT_GRAPH_TIP_KEY, BUTTON, BUTTON_HEIGHT},
		ShadeBox{},
		StickyBox{},
	},
	Panel{W_PERFORMANCE_GRAPH, MinSize{WIDTH, 224}},
};

// The description keeps a span, not a copy, of the parts. They must live as long as it does, which
// is why each widget list is a constant of its own and not a temporary passed in here.
constexpr WindowDesc MakeGraphDesc(WindowClass cls, std::span<const NWidgetPart> parts)
{
	return {.cls = cls, .flags = WDFL_AUTO_RAISE, .nwid_parts = parts};
}

constexpr WindowDesc _operating_profit_desc = MakeGraphDesc(WCL_OPERATING_PROFIT, _nested_operating_profit_widgets);
constexpr WindowDesc _income_graph_desc = MakeGraphDesc(WCL_INCOME_GRAPH, _nested_income_graph_widgets);
constexpr WindowDesc _delivered_cargo_graph_desc =
	MakeGraphDesc(WCL_DELIVERED_CARGO, _nested_delivered_cargo_graph_widgets);
constexpr WindowDesc _performance_history_desc =
	MakeGraphDesc(WCL_PERFORMANCE_HISTORY, _nested_performance_history_widgets);
constexpr WindowDesc _company_value_graph_desc = MakeGraphDesc(WCL_COMPANY_VALUE, _nested_company_value_graph_widgets);

/** A graph with a line for each company; the constructors of the different ones call `InitializeWindow`. */
struct CompanyGraphWindow : BaseGraphWindow {
	using BaseGraphWindow::BaseGraphWindow;

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_KEY) ShowGraphLegend();
	}
	// Runs on each tick, but mostly ends at the comparison in `UpdateStatistics`; an invalidation
	// skips that comparison and refills the datasets.
	void OnTick() override { this->UpdateStatistics(false); }
	void OnInvalidateData(int) override { this->UpdateStatistics(true); }

protected:
	// Picks the plotted figure out of one quarter. It is already called while the window is being
	// constructed, through `InitializeWindow`.
	virtual Money GetGraphData(const EconomyQuarter &quarter) const = 0;

	// Must be called from the constructor of the concrete graph, not from one of this class:
	// filling the datasets calls `GetGraphData`, and its override can be reached only once
	// construction has got to the derived class.
	void InitializeWindow(const WindowDesc &desc, int number)
	{
		// The datasets come first, so that whatever `InitNested` asks of the graph finds them
		// filled.
		this->UpdateStatistics(true);
		this->InitNested(desc, number);
	}

private:
	/** Without `always` only when a quarter, a company or the player's choice is new. */
	void UpdateStatistics(bool always)
	{
		// Starts with the companies that the player has hidden and adds the slots without a
		// company. A company that appears or vanishes thus changes the mask, unless its line is
		// hidden anyway.
		CompanyMask excluded = _legend_excluded_companies;
		int columns = 0;
		for (int i = 0; i < MAX_COMPANIES; i++) {
			const Company *c = Company::GetIfValid(i);
			if (c == nullptr) {
				SetBit(excluded, i);
			} else {
				// The longest history sets the number of columns, even if that company is hidden.
				columns = std::max<int>(columns, c->history_count);
			}
		}
		columns = std::min<int>(columns, this->num_vert_lines);

		// Finds the month at which the leftmost quarter starts, counting back from the current
		// quarter, which is not plotted. With _cur_month 4 and 6 columns it is (1 - 6) * 3 = -15;
		// the loop adds 12 twice and ends at month 9, two years back.
		int first_month = (_cur_month / 3 - columns) * 3;
		Year first_year = _cur_year;
		while (first_month < 0) {
			first_month += 12;
			first_year--;
		}
		// Once the number of columns has reached its limit, a new quarter shows only in the month
		// and year of the start, so these are compared as well.
		if (!always && this->excluded_data == excluded && this->num_on_x_axis == columns &&
			this->month == first_month && this->year == first_year) {
			return;
		}
		this->excluded_data = excluded;
		this->num_on_x_axis = static_cast<uint8_t>(columns);
		this->month = static_cast<uint8_t>(first_month);
		this->year = first_year;
		// Datasets are indexed by company, so the number covers all slots, empty ones included.
		// The loop below leaves the values of empty slots as they were; their bits in
		// excluded_data mark them.
		this->num_dataset = MAX_COMPANIES;
		for (const Company *c : Company::Iterate()) this->FillDataset(c);
		this->SetDirty();
	}

	void FillDataset(const Company *c)
	{
		Dataset &dataset = this->datasets[c->index];
		const int shade = c->colour == COLOUR_GREY ? 1 : 6; // the window is grey, too
		dataset.colour = _colour_gradient[c->colour][shade];
		for (int i = 0; i < this->num_on_x_axis; i++) {
			// The history runs from the newest quarter to older ones, the graph from left to right
			// in time, so the index is turned round. With 24 columns, column 0 takes age 23 and
			// column 23 takes age 0; a company with 5 quarters of history has no data points in
			// columns 0 to 18.
			const int age = this->num_on_x_axis - 1 - i;
			dataset.values[i] = age < c->history_count ? this->GetGraphData(c->history[age]) : INVALID_DATAPOINT;
		}
	}
};

struct OperatingProfitGraphWindow : CompanyGraphWindow {
	OperatingProfitGraphWindow(const WindowDesc &desc, int number) : CompanyGraphWindow(W_GRAPH, true, TXT_MONEY_AMOUNT)
	{
		this->InitializeWindow(desc, number);
	}
	// The sum is a profit only as long as expenses are recorded as negative amounts: 500 and -300
	// give 200.
	Money GetGraphData(const EconomyQuarter &quarter) const override { return quarter.income + quarter.expenses; }
};

struct IncomeGraphWindow : CompanyGraphWindow {
	IncomeGraphWindow(const WindowDesc &desc, int number) : CompanyGraphWindow(W_GRAPH, false, TXT_MONEY_AMOUNT)
	{
		this->InitializeWindow(desc, number);
	}
	Money GetGraphData(const EconomyQuarter &quarter) const override { return quarter.income; }
};

struct DeliveredCargoGraphWindow : CompanyGraphWindow {
	DeliveredCargoGraphWindow(const WindowDesc &desc, int number)
		: CompanyGraphWindow(W_GRAPH, false, TXT_COMMON_NUMBER_GROUPED)
	{
		this->InitializeWindow(desc, number);
	}
	// An amount of cargo, returned as Money only to fit the common signature; the string given to
	// the constructor formats it as a plain number. The performance graph does the same.
	Money GetGraphData(const EconomyQuarter &quarter) const override { return quarter.delivered_cargo; }
};

struct PerformanceHistoryGraphWindow : CompanyGraphWindow {
	PerformanceHistoryGraphWindow(const WindowDesc &desc, int number)
		: CompanyGraphWindow(W_PERFORMANCE_GRAPH, false, TXT_COMMON_NUMBER_GROUPED)
	{
		this->InitializeWindow(desc, number);
	}
	Money GetGraphData(const EconomyQuarter &quarter) const override { return quarter.performance; }

	void OnClick(Point pt, int widget, int click_count) override
	{
		if (widget == W_DETAIL) ShowPerformanceRatingDetail();
		// The key button is left to the base class, so this call must stay.
		CompanyGraphWindow::OnClick(pt, widget, click_count);
	}
};

struct CompanyValueGraphWindow : CompanyGraphWindow {
	CompanyValueGraphWindow(const WindowDesc &desc, int number) : CompanyGraphWindow(W_GRAPH, false, TXT_MONEY_AMOUNT)
	{
		this->InitializeWindow(desc, number);
	}
	Money GetGraphData(const EconomyQuarter &quarter) const override { return quarter.company_value; }
};

} // namespace

// A graph shows all companies together, so the window number names none of them and is 0 for each
// kind.
void ShowOperatingProfitGraph() { AllocateWindowDescFront<OperatingProfitGraphWindow>(_operating_profit_desc, 0); }
void ShowIncomeGraph() { AllocateWindowDescFront<IncomeGraphWindow>(_income_graph_desc, 0); }
void ShowDeliveredCargoGraph() { AllocateWindowDescFront<DeliveredCargoGraphWindow>(_delivered_cargo_graph_desc, 0); }
void ShowPerformanceHistoryGraph()
{
	AllocateWindowDescFront<PerformanceHistoryGraphWindow>(_performance_history_desc, 0);
}
void ShowCompanyValueGraph() { AllocateWindowDescFront<CompanyValueGraphWindow>(_company_value_graph_desc, 0); }
