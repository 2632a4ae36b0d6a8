/** What a company's rating is made of: for each part what it has, what it needs, and how much that counts. */
#include <algorithm>
#include <numeric>

#include "base/math_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/league.h"
#include "command/pause.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "company/performance.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gui/company/company_buttons.h"
#include "gui/company/graph_gui.h"
#include "settings/currency.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum PerformanceRatingDetailWidgets {
	W_FIRST_SCORE,                               ///< this and the next ones in the order of ScoreID
	W_FIRST_COMPANY = W_FIRST_SCORE + SCORE_END, ///< and one for each company
};

constexpr int REFRESH_TICKS = 370; ///< five days
constexpr int GAP = 5;             ///< between columns

// In the order of ScoreID, as MakePerformanceDetailPanels() takes them by index.
constexpr StringID performance_tips[SCORE_END] = {
	TXT_LEAGUE_DETAIL_TIP_VEHICLES,
	TXT_LEAGUE_DETAIL_TIP_STATIONS,
	TXT_LEAGUE_DETAIL_TIP_LOWEST_PROFIT,
	TXT_LEAGUE_DETAIL_TIP_LOWEST_INCOME,
	TXT_LEAGUE_DETAIL_TIP_HIGHEST_INCOME,
	TXT_LEAGUE_DETAIL_TIP_DELIVERED,
	TXT_LEAGUE_DETAIL_TIP_CARGO_KINDS,
	TXT_LEAGUE_DETAIL_TIP_MONEY,
	TXT_LEAGUE_DETAIL_TIP_LOAN,
	TXT_LEAGUE_DETAIL_TIP_TOTAL,
};

std::unique_ptr<NWidgetBase> MakeCompanyButtonRows(int *biggest_index)
{
	return MakeCompanyButtons(W_FIRST_COMPANY, TXT_LEAGUE_DETAIL_TIP_COMPANY, biggest_index);
}

std::unique_ptr<NWidgetBase> MakePerformanceDetailPanels(int *biggest_index)
{
	// Equal sizes let UpdateWidgetSize() measure the first panel alone.
	auto parts = std::make_unique<NWidgetVertical>(NCF_EQUAL_SIZE);
	for (int score = 0; score < SCORE_END; score++) {
		*biggest_index = W_FIRST_SCORE + score;
		auto part = std::make_unique<NWidgetBackground>(WGT_PANEL, COLOUR_GREY, *biggest_index);
		part->SetFill(1, 1);
		part->SetDataTip(0, performance_tips[score]);
		parts->Add(std::move(part));
	}
	return parts;
}

constexpr Widgets _nested_performance_rating_detail_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_LEAGUE_DETAIL_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{Subtree{MakeCompanyButtonRows, Padding{0, 1, 1, 2}}},
	Subtree{MakePerformanceDetailPanels},
};

constexpr WindowDesc _performance_rating_detail_desc{
	.cls = WCL_PERFORMANCE_DETAIL,
	.nwid_parts = _nested_performance_rating_detail_widgets,
};

/** What the whole rating needs and counts follows from its parts. */
ScoreInfo GetScoreInfo(int score)
{
	if (score != SCORE_TOTAL) return _score_info[score];
	// Goes through the whole table, so points in the entry of SCORE_TOTAL itself would be counted
	// as well.
	const int points = std::accumulate(std::begin(_score_info), std::end(_score_info), 0,
		[](int sum, const ScoreInfo &info) { return sum + info.score; });
	return {SCORE_MAX, points};
}

// Both texts take the same two parameters, first what the company has and then what it needs, so
// DrawScore() can set them without asking which text it gets.
StringID GetDetailText(int score)
{
	switch (score) {
		case SCORE_MIN_PROFIT:
		case SCORE_MIN_INCOME:
		case SCORE_MAX_INCOME:
		case SCORE_MONEY:
		case SCORE_LOAN: return TXT_LEAGUE_DETAIL_MONEY;
		default: return TXT_LEAGUE_DETAIL_NUMBER;
	}
}

/** Of the longest sum that is written out in the player's currency. */
uint32_t GetDetailWidth()
{
	constexpr int64_t LONGEST = -999'999'499;
	constexpr int HIGH_RATE = 1000;
	const int rate = _currency_specs[GetVisibleSettings().locale.currency].rate;
	// Writing a sum multiplies it by the rate, so it is divided here first: at a rate of 2,
	// -499,999,749 is written as -999,999,498, which is as long as LONGEST. From HIGH_RATE on the
	// amount stays undivided and the column gets wider.
	const int64_t amount = rate < HIGH_RATE ? LONGEST / rate : LONGEST;
	SetDParam(0, amount);
	SetDParam(1, amount);
	return GetStringBoundingBox(TXT_LEAGUE_DETAIL_MONEY).width;
}

// UpdateRatings() has the figures of all companies found anew, at the start and then every
// REFRESH_TICKS; DrawScore() reads those of the chosen company from _score_part.
// UpdateWidgetSize() sets the three columns that DrawScore() draws in, so it has to run first.
struct PerformanceRatingDetailWindow : Window {
	PerformanceRatingDetailWindow(const WindowDesc &desc, int number)
	{
		// Also starts the countdown. From 0, the first tick would take timeout to -1 and past the
		// check in OnTick().
		this->UpdateRatings();
		this->InitNested(desc, number);
		// Sets the states of buttons, so it has to wait until InitNested() has made them. The
		// argument isn't used.
		this->OnInvalidateData(INVALID_COMPANY);
	}

	/** Companies have come or gone. */
	void OnInvalidateData(int) override
	{
		// A company that still exists stays chosen; otherwise the one with the lowest index takes
		// its place. If there is none, INVALID_COMPANY remains and DrawWidget() draws nothing.
		if (!Company::IsValidID(company)) {
			company = INVALID_COMPANY;
			for (const Company *c : Company::Iterate()) company = std::min(company, c->index);
		}
		for (int i = 0; i < MAX_COMPANIES; i++) {
			this->SetWidgetDisabledState(W_FIRST_COMPANY + i, !Company::IsValidID(i));
			this->SetWidgetLoweredState(W_FIRST_COMPANY + i, i == company);
		}
	}

	void OnTick() override
	{
		// The pause is checked first, so the countdown stands still while the game is paused.
		if (_pause_mode != PM_UNPAUSED || --this->timeout != 0) return;
		this->UpdateRatings();
		this->SetDirty();
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget < W_FIRST_COMPANY || this->IsWidgetDisabled(widget)) return;
		company = static_cast<CompanyID>(widget - W_FIRST_COMPANY);
		// Leads to OnInvalidateData(), which moves the pressed state to the button of the new
		// company.
		this->InvalidateData();
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_FIRST_SCORE) return; // the others take the same size
		SetDParam(0, SCORE_MAX);
		const int points_width = static_cast<int>(GetStringBoundingBox(TXT_COMMON_NUMBER_BLACK).width);
		SetDParam(0, 100);
		const int bar_width = static_cast<int>(GetStringBoundingBox(TXT_LEAGUE_DETAIL_PERCENT).width) + 20;

		// Columns follow one another with GAP between them and 7 pixels at either end. If info
		// ends at 200 and the bar is 60 wide, the bar runs from 205 to 265 and detail begins at
		// 270.
		this->info = {
			7, 7 + static_cast<int>(MeasureTexts(TXT_LEAGUE_SCORE_VEHICLES, SCORE_END).width) + points_width + 2};
		this->bar = {this->info.right + GAP, this->info.right + GAP + bar_width};
		this->detail = {this->bar.right + GAP, this->bar.right + GAP + static_cast<int>(GetDetailWidth())};
		size->width = std::max<uint32_t>(size->width, this->detail.right + 7);
		size->height = GetCharacterHeight(FS_NORMAL) + 10;
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (company == INVALID_COMPANY) return;
		if (widget < W_FIRST_COMPANY) {
			this->DrawScore(r, widget - W_FIRST_SCORE);
		} else {
			DrawCompanyButton(this, r, W_FIRST_COMPANY, widget);
		}
	}

private:
	/** A column, counted from where reading begins. */
	struct Span {
		int left;
		int right;
	};

	void UpdateRatings()
	{
		for (Company *c : Company::Iterate()) UpdateCompanyRatingAndValue(c, false);
		this->timeout = REFRESH_TICKS;
	}

	void DrawScore(const Rect &r, int score) const
	{
		const auto place = [&r](Span span) -> Span {
			// Where reading begins at the right, At() turns the order of the two ends around, and
			// std::minmax() restores it. The braces matter: given two plain arguments it would
			// return references to temporaries that are already gone.
			const auto [left, right] = std::minmax({RowRect(r).At(span.left), RowRect(r).At(span.right)});
			return {left, right};
		};
		const auto [needed, points] = GetScoreInfo(score);
		const int value = _score_part[company][score];
		// Keeps the bar within its column and the percentage between 0 and 100; a loss counts as
		// 0. The last column still shows the value as it is.
		const int counted = Clamp(value, 0, needed);
		const int y = r.top + 5;

		const Span info = place(this->info);
		DrawString(info.left, info.right, y, TXT_LEAGUE_SCORE_VEHICLES + score);
		SetDParam(0, points);
		DrawString(info.left, info.right, y, TXT_COMMON_NUMBER_BLACK, TC_KEEP, ALIGN_RIGHT);

		const int bar_width = this->bar.right - this->bar.left;
		// Calculated in 64 bits, as 10,000,000 * 300 already exceeds an int. With 1,000 of 4,000
		// and a bar of 100 pixels, green takes the first 25. Here and in the percentage, needed
		// must not be 0.
		const int reached = this->bar.left + static_cast<int>(int64_t{counted} * bar_width / needed);
		const int bar_bottom = r.top + 3 + GetCharacterHeight(FS_NORMAL) + 4;
		const auto fill = [&](Span span, Colours colour) {
			// Both ends belong to a rectangle, so an empty part would still paint a line one pixel
			// wide.
			if (span.left == span.right) return;
			const Span part = place(span);
			GfxFillRect(part.left, r.top + 3, part.right, bar_bottom, _colour_gradient[colour][4]);
		};
		// Red comes first, because the two parts share the pixels at reached and green is to keep
		// them.
		fill({reached, this->bar.right}, COLOUR_RED);
		fill({this->bar.left, reached}, COLOUR_GREEN);

		const Span bar = place(this->bar);
		// Rounds down, so 999 of 1,000 shows 99 and only a part that is fully reached shows 100.
		SetDParam(0, int64_t{counted} * 100 / needed);
		DrawString(bar.left, bar.right, y, TXT_LEAGUE_DETAIL_PERCENT, TC_KEEP, ALIGN_CENTRE);

		const Span detail = place(this->detail);
		SetDParam(0, score == SCORE_LOAN ? int64_t{needed} - value : value); // of the loan only the rest counts
		SetDParam(1, needed);
		DrawString(detail.left, detail.right, y, GetDetailText(score));
	}

	static inline CompanyID company = INVALID_COMPANY; ///< shown by the next window, too

	int timeout = 0; ///< ticks until the figures are found anew
	Span info{};     ///< label and points
	Span bar{};
	Span detail{};
};

} // namespace

void ShowPerformanceRatingDetail()
{
	AllocateWindowDescFront<PerformanceRatingDetailWindow>(_performance_rating_detail_desc, 0);
}
