/** Graphs and tables of companies: what is drawn is where a calculation by hand puts it. */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "base/date_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/graph.h"
#include "catalogue/texts/money.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/performance.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gui/building_site.h"
#include "gui/company/graph_gui.h"
#include "gui/every_window.h"
#include "settings/climate_type.h"
#include "text/strings_func.h"

namespace {

constexpr auto PLAYER = static_cast<CompanyID>(0);
constexpr auto RIVAL = static_cast<CompanyID>(1);

/* Widgets. */
constexpr int KEY = 0;
constexpr int GRAPH = 1;
// The widget of a company is this number plus its index; the table of details below counts in the
// same way.
constexpr int LEGEND_FIRST_COMPANY = 1;
constexpr int DETAIL_FIRST_COMPANY = 10;

/** As many companies as there can be, with a long history of everything. */
void FoundCompanies()
{
	// Goes on until no further company can be founded, which is reported by a null pointer.
	while (DoStartupNewCompany(false) != nullptr) {}
	Company::Get(RIVAL)->custom_name = "Great Upper Wimbleborough Ways"; // no name is longer
	for (Company *c : Company::Iterate()) {
		// Each company is a quarter younger than the one before it, so the graphs have to cope
		// with histories of different length.
		c->history_count = static_cast<uint8_t>(MAX_HISTORY_QUARTERS - c->index);
		for (int age = 0; age < c->history_count; age++) {
			// Larger for recent quarters and for higher indices, which keeps the curves apart. The
			// newest quarter has age 0 and therefore no expenses.
			const int growth = (MAX_HISTORY_QUARTERS - age) * (c->index + 3);
			c->history[age] = {.income = growth * 12'345,
				.expenses = -growth * age * 1'234,
				.delivered_cargo = growth * 321,
				.performance = growth * 2,
				.company_value = Money(growth) * growth * 123'456};
		}
	}
}

// Makes a function without arguments out of a window's opener, so that it fits into the tables of
// TRY_WINDOWS and the companies are there before the window is.
template <void (*SHOW)()>
void OpenWithCompanies()
{
	FoundCompanies();
	SHOW();
}

/** What the first two companies earned; the rival is two quarters younger. */
void SetIncomes(const std::array<Money, 4> &player, const std::array<Money, 2> &rival)
{
	const auto set = [](CompanyID company, const auto &incomes) {
		Company *c = Company::Get(company);
		c->history_count = static_cast<uint8_t>(incomes.size());
		// The amounts are given from the oldest to the newest, but history starts with the newest:
		// of {14, 100, 50, 56} the 14 goes to history[3] and the 56 to history[0]. The other
		// figures of these quarters become zero.
		for (size_t i = 0; i < incomes.size(); i++) c->history[incomes.size() - 1 - i] = {.income = incomes[i]};
	};
	set(PLAYER, player);
	set(RIVAL, rival);
}

uint32_t GetPixel(int x, int y)
{
	// The highest byte is no part of the colour and is cut off here and in GetShown, so that the
	// two can be compared.
	return static_cast<const uint32_t *>(_screen.dst)[y * _screen.pitch + x] & 0xFF'FF'FF;
}
uint32_t GetShown(int palette_entry) { return _cur_palette[palette_entry].data & 0xFF'FF'FF; }

/** A widget's place on the screen. */
Rect FindOnScreen(WindowClass cls, int widget)
{
	const Window *w = FindWindowById(cls, 0);
	// The widget's rectangle counts from the corner of its window, whereas pixels are read from
	// the corner of the screen.
	const Rect r = w->GetWidget<NWidgetBase>(widget)->GetCurrentRect();
	return {w->left + r.left, w->top + r.top, w->left + r.right, w->top + r.bottom};
}

bool HasCompanyColour(const Rect &r, CompanyID company)
{
	// The colour comes from the table and not from the company itself, so this can still be asked
	// about a company that has been closed down.
	const uint32_t colour = GetShown(_colour_gradient[_company_colours[company]][6]);
	for (int y = r.top; y <= r.bottom; y++) {
		for (int x = r.left; x <= r.right; x++) {
			if (GetPixel(x, y) == colour) return true;
		}
	}
	return false;
}

/** Whether a dot of a company has its middle here. */
testing::AssertionResult HasDot(CompanyID company, int x, int y)
{
	// All nine pixels around the middle must have the colour. A line may continue it above or
	// below, but colour on both sides means that this is part of something taller than a dot.
	const uint32_t colour = GetShown(_colour_gradient[Company::Get(company)->colour][6]);
	for (int dy = -1; dy <= 1; dy++) {
		for (int dx = -1; dx <= 1; dx++) {
			if (GetPixel(x + dx, y + dy) != colour) return testing::AssertionFailure() << x + dx << ", " << y + dy;
		}
	}
	/* Lines leave to one side only. */
	if (GetPixel(x, y - 2) == colour && GetPixel(x, y + 2) == colour) return testing::AssertionFailure() << "too high";
	return testing::AssertionSuccess();
}

// One graph with its input and the places worked out for its dots. A height of 100 is one eighth
// of the grid, so 800 is its top and, with the axis in the middle, 400 stands for zero.
struct GraphCase {
	const char *name;
	void (*show)();
	WindowClass cls;
	bool in_middle; ///< the level axis
	std::array<Money, 4> player;
	std::array<Money, 2> rival;
	int64_t highest; ///< label
	/* Eighths of the grid's height above its foot, in hundredths. */
	int first, last, rival_first, rival_last;
};

// So near the limit of 64 bits that even doubling it would overflow.
constexpr Money HUGE_SUM = int64_t{1} << 62;

// With 112 as the highest label and the axis at the foot, an eighth is worth 14, so 14 stands at
// 100 and 84 at 600. With the axis in the middle an eighth is worth 28: -56 stands at 400 - 200 =
// 200 and 84 at 700. In the last case 2^62 is about 3.64 eighths, which gives 764 above and 36
// below.
const GraphCase _graph_cases[] = {
	/* 100 and a tenth is 110, the next multiple of 8 is 112. */
	{"Income", ShowIncomeGraph, WCL_INCOME_GRAPH, false, {14, 100, 50, 56}, {28, 84}, 112, 100, 400, 200, 600},
	{"Losses", ShowOperatingProfitGraph, WCL_OPERATING_PROFIT, true, {-56, -100, 50, 84}, {0, -28}, 112, 200, 700, 400,
		300},
	{"Zero", ShowIncomeGraph, WCL_INCOME_GRAPH, false, {0, 0, 0, 0}, {0, 0}, 8, 0, 0, 0, 0},
	/* 2^62 * 1.1 = 5072854620270126694.4, rounded up to a multiple of 8. */
	{"Huge", ShowOperatingProfitGraph, WCL_OPERATING_PROFIT, true, {HUGE_SUM, 0, 0, -HUGE_SUM}, {HUGE_SUM / 2, 0},
		5'072'854'620'270'126'696, 764, 36, 582, 400},
};

} // namespace

TRY_WINDOWS(CompanyGraphs, {"OperatingProfit", OpenWithCompanies<ShowOperatingProfitGraph>, WCL_OPERATING_PROFIT},
	{"Income", OpenWithCompanies<ShowIncomeGraph>, WCL_INCOME_GRAPH},
	{"DeliveredCargo", OpenWithCompanies<ShowDeliveredCargoGraph>, WCL_DELIVERED_CARGO},
	{"PerformanceHistory", OpenWithCompanies<ShowPerformanceHistoryGraph>, WCL_PERFORMANCE_HISTORY},
	{"CompanyValue", OpenWithCompanies<ShowCompanyValueGraph>, WCL_COMPANY_VALUE},
	{"GraphLegend", OpenWithCompanies<ShowGraphLegend>, WCL_GRAPH_LEGEND},
	{"PaymentRates", ShowCargoPaymentRates, WCL_PAYMENT_RATES});

TEST(CompanyGraphs, DotsStandWhereTheyBelong)
{
	PlayOnBuildingSite([](Robot &robot) {
		// No quarter may end during the test, as that would shift the histories that were just
		// set.
		_pause_mode = PM_PAUSED_NORMAL;
		DoStartupNewCompany(false);
		for (const GraphCase &c : _graph_cases) {
			SCOPED_TRACE(c.name);
			SetIncomes(c.player, c.rival);
			c.show();
			robot.Wait(2);
			Robot::KeepPicture(std::string("Graph, ") + c.name);
			const Rect r = FindOnScreen(c.cls, GRAPH);

			/* Small letters are 6 pixels high, and there are three lines of them below the grid. */
			const int top = r.top + 5 + 3;
			// What remains between the top line and the three lines of letters is shared by eight
			// rows; the division drops the rest, as pixels are whole.
			const int row = (r.bottom - 4 - 18 - top) / 8;
			uint32_t widest = 0;
			for (int label = 0; label <= 8; label++) {
				SetDParam(0, TXT_MONEY_AMOUNT);
				// Dividing first keeps the largest case within 64 bits, since four times its
				// highest label would not fit. Nothing is lost by it, because the highest label is
				// a multiple of 8. For 112 in the middle the labels run from -112 to 112 in steps
				// of 28.
				SetDParam(1, c.in_middle ? c.highest / 4 * (label - 4) : c.highest / 8 * label);
				widest = std::max(widest, GetStringBoundingBox(TXT_GRAPH_Y_LABEL).width);
			}
			// The grid begins to the right of its widest label, so its place depends on the
			// amounts shown.
			const int left = r.left + 9 + static_cast<int>(widest);
			const int column = (r.right - 5 - left) / 24;
			const int axis = top + row * (c.in_middle ? 4 : 8);
			// These pixels pin down the grid: the axis reaches the end of the last of 24 columns,
			// the top left corner is drawn, and nothing of it lies further left.
			EXPECT_EQ(GetPixel(left + 24 * column - 1, axis), GetShown(215));
			EXPECT_EQ(GetPixel(left, top), GetShown(215));
			EXPECT_NE(GetPixel(left - 1, top + 1), GetShown(215));

			const auto expect_dot = [&](CompanyID company, int quarter, int height) {
				const int x = left + column / 2 + quarter * column;
				// For a height of 700 with the axis in the middle this is 300 hundredths, three
				// rows, above the axis.
				const int y = axis - (height - (c.in_middle ? 400 : 0)) * row / 100;
				EXPECT_TRUE(HasDot(company, x, y)) << "quarter " << quarter;
			};
			if (c.highest != 8) { // else one line hides the other
				expect_dot(PLAYER, 0, c.first);
				expect_dot(PLAYER, 3, c.last);
			}
			// The rival has two quarters only, and they stand in the last two places, because
			// histories are aligned at their newest end.
			expect_dot(RIVAL, 2, c.rival_first);
			expect_dot(RIVAL, 3, c.rival_last);
			// The next case may use the same class of window and must get a new one.
			DeleteWindowById(c.cls, 0);
		}
	});
}

TEST(CompanyGraphs, LegendHidesCompaniesButNoNewOnes)
{
	PlayOnBuildingSite([](Robot &robot) {
		_pause_mode = PM_PAUSED_NORMAL;
		DoStartupNewCompany(false);
		SetIncomes({10, 20, 30, 40}, {30, 10});
		ShowIncomeGraph();
		const auto is_seen = [&](CompanyID company) {
			robot.Wait(2);
			return HasCompanyColour(FindOnScreen(WCL_INCOME_GRAPH, GRAPH), company);
		};
		// The legend is reached through the graph's own button, and closed again so that it does
		// not cover the graph.
		const auto click_legend = [&](int company) {
			robot.Click(WCL_INCOME_GRAPH, 0, KEY);
			robot.Wait();
			robot.Click(WCL_GRAPH_LEGEND, 0, LEGEND_FIRST_COMPANY + company);
			DeleteWindowById(WCL_GRAPH_LEGEND, 0);
		};
		EXPECT_TRUE(is_seen(RIVAL));
		click_legend(RIVAL);
		EXPECT_FALSE(is_seen(RIVAL));
		EXPECT_TRUE(is_seen(PLAYER));

		// The rival is hidden at this moment. A new company with the same index must be visible
		// nevertheless, and so must the one whose place was clicked while it was empty.
		CloseDownCompany(Company::Get(RIVAL));
		click_legend(RIVAL + 1); // nobody yet
		ASSERT_EQ(DoStartupNewCompany(false)->index, RIVAL);
		ASSERT_EQ(DoStartupNewCompany(false)->index, RIVAL + 1);
		SetIncomes({10, 20, 30, 40}, {30, 10});
		Company::Get(RIVAL + 1)->history_count = 3;
		Company::Get(RIVAL + 1)->history[1].income = 5;
		// The histories were changed directly, so the window has to be told to work out its curves
		// again.
		FindWindowById(WCL_INCOME_GRAPH, 0)->InvalidateData();
		EXPECT_TRUE(is_seen(RIVAL));
		EXPECT_TRUE(is_seen(static_cast<CompanyID>(RIVAL + 1)));
	});
}

TEST(PaymentRates, CloseWhenTheCargosChange)
{
	PlayOnBuildingSite([](Robot &robot) {
		ShowCargoPaymentRates();
		robot.Wait(2);
		SetupCargoForClimate(CLIMATE_TOYLAND);
		// There is no wait in between: the window has to be gone as soon as the cargos change,
		// before it could draw them again.
		EXPECT_EQ(FindWindowById(WCL_PAYMENT_RATES, 0), nullptr);
	});
}

TRY_WINDOWS(CompanyTables, {"League", OpenWithCompanies<ShowCompanyLeagueTable>, WCL_COMPANY_LEAGUE},
	{"PerformanceDetail", OpenWithCompanies<ShowPerformanceRatingDetail>, WCL_PERFORMANCE_DETAIL});

TEST(CompanyTables, LeagueRanksByTheQuarterBeforeTheLast)
{
	PlayOnBuildingSite([](Robot &robot) {
		_pause_mode = PM_PAUSED_NORMAL;
		DoStartupNewCompany(false);
		const auto set_ratings = [](int player, int rival) {
			Company::Get(PLAYER)->history[1].performance = player;
			Company::Get(RIVAL)->history[1].performance = rival;
			// The newest quarter would put the player first every time, so a rival at the top
			// shows that it is not the one that counts.
			Company::Get(PLAYER)->history[0].performance = 500;
		};
		const auto find_first = [&] {
			robot.Wait(2);
			Rect row = FindOnScreen(WCL_COMPANY_LEAGUE, 0);
			// Only the top of the list is searched, where the first company stands.
			row.bottom = row.top + 10;
			return HasCompanyColour(row, PLAYER) ? PLAYER : HasCompanyColour(row, RIVAL) ? RIVAL : INVALID_COMPANY;
		};
		set_ratings(100, 200);
		ShowCompanyLeagueTable();
		EXPECT_EQ(find_first(), RIVAL);
		// New figures alone do not change the order. It takes the request to sort, sent below, to
		// bring the player to the top.
		set_ratings(300, 200);
		robot.Wait(5);
		EXPECT_EQ(find_first(), RIVAL) << "the order must be calm";
		InvalidateWindowData(WCL_COMPANY_LEAGUE, 0, LIST_SORT);
		EXPECT_EQ(find_first(), PLAYER);
		CloseDownCompany(Company::Get(PLAYER));
		EXPECT_EQ(find_first(), RIVAL);
	});
}

TEST(CompanyTables, DetailShowsAnyCompany)
{
	PlayOnBuildingSite([](Robot &robot) {
		_pause_mode = PM_PAUSED_NORMAL;
		DoStartupNewCompany(false);
		// This much money fills the bar, so the 2,500,000 of the rival fill a quarter of it. The
		// tolerance of 2 is for whole pixels.
		Company::Get(PLAYER)->money = 10'000'000;
		Company::Get(RIVAL)->money = 2'500'000;
		ShowPerformanceRatingDetail();
		/** How much of the bar for money is green, in percent. */
		const auto measure = [&] {
			robot.Wait(2);
			const Rect r = FindOnScreen(WCL_PERFORMANCE_DETAIL, SCORE_MONEY);
			int green = 0;
			int red = 0;
			for (int x = r.left; x <= r.right; x++) {
				// Each comparison adds 0 or 1. Pixels of other colours, such as those of letters,
				// count for neither side and do not disturb the share.
				green += GetPixel(x, r.top + 3) == GetShown(_colour_gradient[COLOUR_GREEN][4]);
				red += GetPixel(x, r.top + 3) == GetShown(_colour_gradient[COLOUR_RED][4]);
			}
			return green * 100 / (green + red);
		};
		EXPECT_EQ(measure(), 100);
		robot.Click(WCL_PERFORMANCE_DETAIL, 0, DETAIL_FIRST_COMPANY + RIVAL);
		EXPECT_NEAR(measure(), 25, 2);
		// A click on an empty place keeps the company that was chosen before.
		robot.Click(WCL_PERFORMANCE_DETAIL, 0, DETAIL_FIRST_COMPANY + RIVAL + 1); // nobody
		EXPECT_NEAR(measure(), 25, 2);
		CloseDownCompany(Company::Get(RIVAL));
		// The chosen company is gone, so the window has turned to the one that is left, whose bar
		// is full.
		EXPECT_EQ(measure(), 100);

		Company *newcomer = DoStartupNewCompany(false);
		ASSERT_EQ(newcomer->index, RIVAL);
		newcomer->money = 5'000'000;
		// Works out the newcomer's figures with the money that it has just been given; half of
		// what fills the bar gives 50.
		UpdateCompanyRatingAndValue(newcomer, false);
		robot.Click(WCL_PERFORMANCE_DETAIL, 0, DETAIL_FIRST_COMPANY + RIVAL);
		EXPECT_NEAR(measure(), 50, 2);
	});
}
