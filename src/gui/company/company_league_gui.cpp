/** The companies in the order of their rating, with the titles that they have earned. */
#include <algorithm>

#include "base/math_func.h"
#include "catalogue/texts/date.h"
#include "catalogue/texts/league.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "gui/company/graph_gui.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/sortlist.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Lists the companies from the best rating down, each with its rank, icon, name and title. The
// order is kept between paintings: OnInvalidateData and the timer ask for a new one, and OnPaint
// collects and sorts before it draws. DrawRow finds its company through this list by the number of
// the row. It also uses the widths that UpdateWidgetSize has stored, so rows are divided in the
// way they were measured.
enum CompanyLeagueWidgets { W_LIST };

constexpr Widgets _nested_company_league_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_LEAGUE_TABLE_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{W_LIST, Rows{MAX_COMPANIES}, MinSize{400, 0}, Resize{0, 0}},
};

constexpr WindowDesc _company_league_desc{
	.cls = WCL_COMPANY_LEAGUE,
	.nwid_parts = _nested_company_league_widgets,
};

constexpr int ICON_COLUMN = 24; ///< between ranks and names
constexpr int SPARE_WIDTH = 30; ///< for names that become longer

/** The highest titles are each given for one step only. */
constexpr StringID _performance_titles[] = {
	TXT_LEAGUE_TITLE_1,
	TXT_LEAGUE_TITLE_1,
	TXT_LEAGUE_TITLE_2,
	TXT_LEAGUE_TITLE_2,
	TXT_LEAGUE_TITLE_3,
	TXT_LEAGUE_TITLE_3,
	TXT_LEAGUE_TITLE_4,
	TXT_LEAGUE_TITLE_4,
	TXT_LEAGUE_TITLE_5,
	TXT_LEAGUE_TITLE_5,
	TXT_LEAGUE_TITLE_6,
	TXT_LEAGUE_TITLE_6,
	TXT_LEAGUE_TITLE_7,
	TXT_LEAGUE_TITLE_8,
	TXT_LEAGUE_TITLE_9,
	TXT_LEAGUE_TITLE_10,
};

/** The rating that counts here: that of the quarter before the last completed one. */
int GetRating(CompanyID company) { return Company::Get(company)->history[1].performance; }

// Each step of POINTS_PER_TITLE moves one entry on in the table of 16. Three and a half steps give
// entry 3, which is still the second title. Ratings below 0 get the first entry, and those of 16
// steps or more the last.
StringID GetPerformanceTitle(int rating)
{
	return _performance_titles[Clamp<int>(rating / POINTS_PER_TITLE, 0, std::size(_performance_titles) - 1)];
}

// Measuring and drawing both fill the line through this function, so they can't disagree about the
// order of its parameters.
void SetLineParameters(CompanyID company, StringID title)
{
	SetDParam(0, company);
	SetDParam(1, company);
	SetDParam(2, title);
}

struct CompanyLeagueWindow : Window {
	CompanyLeagueWindow(const WindowDesc &desc, int number)
	{
		// The list starts empty; the request makes the first painting fill it.
		this->companies.RequestRebuild();
		this->InitNested(desc, number);
	}

	void OnInvalidateData(int message) override
	{
		// Companies have come or gone only with this message. With others the same companies
		// remain, and sorting them again is enough.
		if (message == LIST_REBUILD) {
			this->companies.RequestRebuild();
		} else {
			this->companies.RequestResort();
		}
	}

	void OnTick() override
	{
		// Ratings can change without a message, so the order is also renewed from time to time.
		if (this->companies.TickResortTimer()) this->SetDirty();
	}

	void OnPaint() override
	{
		if (this->companies.IsRebuildRequested()) {
			// Without this the companies from before would stand in the list twice.
			this->companies.clear();
			for (const Company *c : Company::Iterate()) this->companies.push_back(c->index);
			this->companies.MarkRebuilt();
			this->vscroll.SetCount(this->companies.size());
		}
		this->companies.Sort(PerformanceSorter);
		this->DrawWidgets();
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_LIST) return;
		// Which title is widest depends on language and font, so it is measured. Each name is then
		// combined with it, because a company can earn another title while the window is open.
		const StringID widest_title = *std::ranges::max_element(
			_performance_titles, {}, [](StringID title) { return GetStringBoundingBox(title).width; });
		uint32_t line_width = GetStringBoundingBox(widest_title).width;
		for (const Company *c : Company::Iterate()) {
			SetLineParameters(c->index, widest_title);
			line_width = std::max(line_width, GetStringBoundingBox(TXT_LEAGUE_TABLE_LINE).width);
		}
		this->ordinal_width = static_cast<int>(MeasureTexts(TXT_DATE_DAY_1, MAX_COMPANIES).width) + 5;
		this->text_width = static_cast<int>(line_width) + SPARE_WIDTH;
		// On a narrow screen the window gets less than the lines need; DrawRow then cuts the text.
		const int width = std::min(this->ordinal_width + ICON_COLUMN + this->text_width, _screen.width);
		size->width = std::max<uint32_t>(size->width, width);
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const CompanyID company = this->companies[row];
		// The texts for the ranks follow one another, so row 0 gets the first and row 1 the
		// second. The column was measured over the same texts.
		DrawString(r.TakeStart(this->ordinal_width + 1, 1), TXT_DATE_DAY_1 + row, TC_BLACK);
		const int icon_y = r.top + (r.Height() - 10) / 2 + 1;
		DrawCompanyIcon(company, r.TakeStart(ICON_COLUMN - 6, 0).left, icon_y);
		SetLineParameters(company, GetPerformanceTitle(GetRating(company)));
		/* Names can be so long that the screen is too narrow: then they are cut, and don't cover the icon. */
		DrawString(r.TakeEnd(std::min(this->text_width + 1, r.Width())), TXT_LEAGUE_TABLE_LINE);
	}

private:
	// The higher rating comes first: for a with 700 and b with 500 the result is -200, which puts
	// a before b.
	static int PerformanceSorter(const CompanyID &a, const CompanyID &b) { return GetRating(b) - GetRating(a); }

	GUIList<CompanyID> companies;
	int ordinal_width = 0; ///< of the column with the ranks
	int text_width = 0;
};

} // namespace

void ShowCompanyLeagueTable() { AllocateWindowDescFront<CompanyLeagueWindow>(_company_league_desc, 0); }
