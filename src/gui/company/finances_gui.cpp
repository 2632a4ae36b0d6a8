/** Where a company's money went in the last years, and its loan, which its player takes and repays here. */
#include <algorithm>
#include <limits>
#include <span>

#include "base/date_func.h"
#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/finance.h"
#include "catalogue/texts/money.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/economy.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/map/place_window.h"
#include "settings/client_settings.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Draws a company's expenses by year with its balance and loan, and sends the commands to borrow
// and repay. Titles, year columns and table height all follow the list from GetExpensesList, and
// they must step down it alike or the rows wouldn't line up. Before drawing, OnPaint checks
// whether the planes or the grouping have changed and lets the window grow instead. Columns are
// measured for max_money, which all these windows share and which is raised when a balance exceeds
// it.
enum CompanyFinancesWidgets {
	W_CAPTION,
	W_TOGGLE_SIZE,
	W_PLANES_TABLE,
	W_TITLES,
	W_FIRST_YEAR,
	W_SECOND_YEAR,
	W_THIRD_YEAR,
	W_PLANES_MAX_LOAN,
	W_BALANCE,
	W_LOAN,
	W_LINE,
	W_TOTAL,
	W_MAX_LOAN,
	W_PLANES_BUTTONS,
	W_BORROW,
	W_REPAY,
};

constexpr Fill WIDE{1, 0};
constexpr Fill HIGH{0, 1};
constexpr MinSize YEAR{86, 0};
constexpr uint8_t COLUMN_GAP = 9;

// Each of the Planes here has a single content, so SetupWidgets either shows plane 0 or hides the
// whole with PLANE_NONE.
constexpr Widgets _nested_company_finances_widgets{
	COLOUR_GREY,
	Row{
		CloseBox{},
		Caption{W_CAPTION, TXT_FINANCE_WINDOW_CAPTION},
		ImageButton{W_TOGGLE_SIZE, SPR_ICON_WINDOW_SIZE, TXT_FINANCE_WINDOW_TIP_SIZE},
		ShadeBox{},
		StickyBox{},
	},
	Planes{
		W_PLANES_TABLE,
		Panel{
			Row{
				Padding{1, 2, 1, 2},
				Spacing{0, COLUMN_GAP, 0},
				Empty{W_TITLES, MinSize{120, 0}, WIDE},
				Empty{W_FIRST_YEAR, YEAR, WIDE},
				Empty{W_SECOND_YEAR, YEAR, WIDE},
				Empty{W_THIRD_YEAR, YEAR, WIDE},
			},
		},
	},
	Panel{
		Row{
			Padding{1, 2, 1, 2},
			Column{
				PlainText{TXT_FINANCE_WINDOW_BALANCE, WIDE},
				PlainText{TXT_FINANCE_WINDOW_LOAN, WIDE},
				Spacer{HIGH},
			},
			Spacer{MinSize{30, 0}},
			Column{
				Empty{W_BALANCE, TextLines{1}},
				Empty{W_LOAN, TextLines{1}},
				Empty{W_LINE, MinSize{0, 2}, WIDE},
				Empty{W_TOTAL, TextLines{1}},
			},
			Planes{
				W_PLANES_MAX_LOAN,
				Row{
					Spacer{MinSize{25, 0}, HIGH},
					Column{
						Spacer{MinSize{0, 10}},
						PlainText{W_MAX_LOAN, TXT_FINANCE_WINDOW_MAX_LOAN},
						Spacer{HIGH},
					},
				},
			},
			Spacer{Fill{1, 1}},
		},
	},
	Planes{
		W_PLANES_BUTTONS,
		Row{
			NCF_EQUAL_SIZE,
			PushTextButton{W_BORROW, TXT_FINANCE_WINDOW_BUTTON_BORROW, TXT_FINANCE_WINDOW_TIP_BORROW, WIDE},
			PushTextButton{W_REPAY, TXT_FINANCE_WINDOW_BUTTON_REPAY, TXT_FINANCE_WINDOW_TIP_REPAY, WIDE},
		},
	},
};

constexpr WindowDesc _company_finances_desc{
	.cls = WCL_FINANCES,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_company_finances_widgets,
};

constexpr ExpensesType SUBTOTAL = INVALID_EXPENSES; ///< in place of an expense: the sum since the last one

constexpr ExpensesType _expenses_list_1[] = {
	EXPENSES_CONSTRUCTION,
	EXPENSES_NEW_VEHICLES,
	EXPENSES_TRAIN_RUN,
	EXPENSES_ROADVEH_RUN,
	EXPENSES_AIRCRAFT_RUN,
	EXPENSES_SHIP_RUN,
	EXPENSES_PROPERTY,
	EXPENSES_TRAIN_INC,
	EXPENSES_ROADVEH_INC,
	EXPENSES_AIRCRAFT_INC,
	EXPENSES_SHIP_INC,
	EXPENSES_LOAN_INT,
	EXPENSES_OTHER,
};

// Has the same 13 expenses as the first list, so the total doesn't depend on the grouping. An
// expense that is missing from a list is also missing from its total, and one that stands there
// twice is counted twice. A SUBTOTAL closes the group above it.
constexpr ExpensesType _expenses_list_2[] = {
	EXPENSES_TRAIN_INC,
	EXPENSES_ROADVEH_INC,
	EXPENSES_AIRCRAFT_INC,
	EXPENSES_SHIP_INC,
	SUBTOTAL,
	EXPENSES_TRAIN_RUN,
	EXPENSES_ROADVEH_RUN,
	EXPENSES_AIRCRAFT_RUN,
	EXPENSES_SHIP_RUN,
	EXPENSES_PROPERTY,
	EXPENSES_LOAN_INT,
	SUBTOTAL,
	EXPENSES_CONSTRUCTION,
	EXPENSES_NEW_VEHICLES,
	EXPENSES_OTHER,
	SUBTOTAL,
};

constexpr int BELOW_SUBTOTAL = 12; ///< more than after other lines
constexpr int LINE_COLOUR = 215;

std::span<const ExpensesType> GetExpensesList()
{
	if (_settings_client.gui.expenses_layout) return _expenses_list_2;
	return _expenses_list_1;
}

uint32_t GetTableHeight()
{
	const std::span list = GetExpensesList();
	// The two lines more are the heading and the total, and the 4 pixels are the gaps of 2 below
	// the heading and above the total. With lines of 10 pixels the first list needs 10 * 15 + 4 =
	// 154, and the second, with 16 entries and 3 subtotals, 36 + 10 * 18 + 4 = 220.
	return std::ranges::count(list, SUBTOTAL) * BELOW_SUBTOTAL + GetCharacterHeight(FS_NORMAL) * (list.size() + 2) + 4;
}

uint32_t GetTitlesWidth()
{
	// The texts of the expenses stand in the order of ExpensesType, one after another; DrawTitles
	// relies on this too.
	Dimension size = MeasureTexts(TXT_FINANCE_EXPENSE_CONSTRUCTION, EXPENSES_END);
	MakeRoomFor(&size, {}, {TXT_FINANCE_WINDOW_TITLE, TXT_FINANCE_WINDOW_TOTAL});
	return size.width;
}

/** The widest column with which the table doesn't leave the screen. */
uint32_t GetRoomForYear()
{
	constexpr uint32_t FRAME = 6;
	// What the titles and the frame leave is shared out evenly, and each year gives up one gap. On
	// a screen of 640 with titles of 120 and three years that is 514 / 3 - 9 = 162.
	return (_screen.width - GetTitlesWidth() - FRAME) / NUM_EXPENSE_YEARS - COLUMN_GAP;
}

/** Positive amounts were spent. Those of the very rich are told in thousands or millions. */
void DrawPrice(Money amount, int left, int right, int y)
{
	const bool earned = amount < 0;
	StringID text = earned ? TXT_FINANCE_WINDOW_INCOME : TXT_FINANCE_WINDOW_EXPENSE;
	if (amount == 0) text = TXT_MONEY_AMOUNT_BLACK; // without a sign
	// The texts for income and expense tell the direction themselves, so the amount is passed
	// without its sign. It must be set before the text is measured.
	SetDParam(0, earned ? -amount : amount);
	// Both edges belong to the column, hence the 1.
	if (static_cast<int>(GetStringBoundingBox(text).width) > right - left + 1) {
		text = earned ? TXT_FINANCE_WINDOW_INCOME_COMPACT : TXT_FINANCE_WINDOW_EXPENSE_COMPACT;
	}
	DrawString(left, right, y, text, TC_KEEP, ALIGN_RIGHT);
}

void DrawSum(const Rect &r, int y, Money sum)
{
	GfxFillRect(r.left, y, r.right, y, LINE_COLOUR);
	DrawPrice(sum, r.left, r.right, y + 2);
}

void DrawTitles(const Rect &r)
{
	const int line_height = GetCharacterHeight(FS_NORMAL);
	// The 2 pixels are those that DrawSum leaves below its line, so the word stands level with the
	// sum.
	const auto draw_total = [&r](int y) {
		DrawString(r.left, r.right, y + 2, TXT_FINANCE_WINDOW_TOTAL, TC_KEEP, ALIGN_RIGHT);
	};
	DrawString(r.left, r.right, r.top, TXT_FINANCE_WINDOW_TITLE, TC_KEEP, ALIGN_CENTRE, true);
	int y = r.top + line_height + 2;
	for (const ExpensesType type : GetExpensesList()) {
		if (type == SUBTOTAL) {
			draw_total(y);
			// Together with the step that follows, a subtotal moves on by BELOW_SUBTOTAL and a
			// line. DrawYear has to do the same.
			y += BELOW_SUBTOTAL;
		} else {
			DrawString(r.left, r.right, y, TXT_FINANCE_EXPENSE_CONSTRUCTION + type);
		}
		y += line_height;
	}
	draw_total(y);
}

/** A column of the table; `age` is 0 for this year. */
void DrawYear(const Rect &r, const Company *c, int age)
{
	const int line_height = GetCharacterHeight(FS_NORMAL);
	SetDParam(0, _cur_year - age);
	DrawString(r.left, r.right, r.top, TXT_FINANCE_WINDOW_YEAR, TC_KEEP, ALIGN_RIGHT, true);

	Money subtotal = 0;
	Money total = 0;
	int y = r.top + line_height + 2;
	for (const ExpensesType type : GetExpensesList()) {
		if (type == SUBTOTAL) {
			DrawSum(r, y, subtotal);
			// The subtotal starts again for the next group while the total runs on: after an
			// income of -500 and costs of 200 the subtotals are -500 and 200, and the total is
			// -300.
			subtotal = 0;
			y += BELOW_SUBTOTAL;
		} else {
			const Money cost = c->expenses_by_year[age][type];
			subtotal += cost;
			total += cost;
			// An expense of nothing leaves its cell empty; sums are drawn even when they are 0.
			if (cost != 0) DrawPrice(cost, r.left, r.right, y);
		}
		y += line_height;
	}
	DrawSum(r, y, total);
}

struct CompanyFinancesWindow : Window {
	CompanyFinancesWindow(const WindowDesc &desc, int company)
	{
		this->owner = static_cast<Owner>(company);
		this->CreateNestedTree(desc);
		this->window_number = company;
		this->SetupWidgets();
		// This has to come before the window is measured, so that the columns are made for the new
		// max_money at once. The result doesn't matter here, as nothing has a size yet that would
		// need to grow.
		this->MakeRoomForMoney();
		this->FinishInitNested(desc, company);
	}

	void SetStringParameters(int widget) const override
	{
		switch (widget) {
			case W_CAPTION:
				SetDParam(0, this->window_number);
				SetDParam(1, this->window_number);
				break;
			case W_MAX_LOAN: SetDParam(0, _economy.max_loan); break;
			case W_BORROW:
			case W_REPAY: SetDParam(0, LOAN_INTERVAL); break;
			default: break;
		}
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		// Measures both signs, because a column must have room for either.
		const auto fit_money = [size] {
			SetDParam(0, max_money);
			MakeRoomFor(size, {}, {TXT_FINANCE_WINDOW_INCOME, TXT_FINANCE_WINDOW_EXPENSE});
		};
		switch (widget) {
			case W_TITLES: *size = {std::max(size->width, GetTitlesWidth()), GetTableHeight()}; break;
			case W_FIRST_YEAR:
			case W_SECOND_YEAR:
			case W_THIRD_YEAR:
				// The column is made for max_money, but not wider than the screen allows. Amounts
				// that don't fit then are shortened by DrawPrice. The height is that of the
				// titles, so the rows stay level.
				fit_money();
				*size = {std::min(size->width, GetRoomForYear()), GetTableHeight()};
				break;
			case W_BALANCE:
			case W_LOAN:
			case W_TOTAL: fit_money(); break;
			case W_MAX_LOAN: // it grows with the prices
				SetDParam(0, max_money);
				MakeRoomFor(size, {}, TXT_FINANCE_WINDOW_MAX_LOAN);
				break;
			default: break;
		}
	}

	void OnPaint() override
	{
		// A shaded window is left alone until it is opened again. After growing, the planes and
		// the height are as wanted, so the next painting goes on to draw.
		if (!this->IsShaded() && (this->SetupWidgets() || this->HasOtherLayout())) {
			GrowWindow(this, 0);
			return;
		}
		const Money loan = this->GetCompany()->loan;
		// The limit can change while the window is open, so it is compared at each painting.
		this->SetWidgetDisabledState(W_BORROW, loan == _economy.max_loan);
		this->SetWidgetDisabledState(W_REPAY, loan == 0);
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		const Company *c = this->GetCompany();
		switch (widget) {
			case W_TITLES: DrawTitles(r); break;
			case W_FIRST_YEAR:
			case W_SECOND_YEAR:
			case W_THIRD_YEAR: {
				/* The oldest year comes first. After the date was changed a company may be founded in the future. */
				const int oldest = Clamp<int>(_cur_year - c->founding_year, 0, NUM_EXPENSE_YEARS - 1);
				// The three widgets must have consecutive numbers. With three years kept, a
				// company founded two years ago has oldest 2 and its columns show the ages 2, 1
				// and 0. One founded this year has 0, then -1 and -2, so its second and third
				// columns stay empty.
				const int age = oldest - (widget - W_FIRST_YEAR);
				if (age >= 0) DrawYear(r, c, age);
				break;
			}
			case W_BALANCE: DrawAmount(r, c->money); break;
			case W_LOAN: DrawAmount(r, c->loan); break;
			case W_LINE: GfxFillRect(r.left, r.top, r.right, r.top, LINE_COLOUR); break;
			case W_TOTAL: DrawAmount(r, c->money - c->loan); break;
			default: break;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		// Ctrl turns one step into the whole: as much as can be borrowed or repaid.
		const LoanChange change{_ctrl_pressed ? LOAN_ALL : LOAN_STEP};
		switch (widget) {
			case W_TOGGLE_SIZE:
				this->small = !this->small;
				// The planes are switched before the window grows, so that it is measured in its
				// new form. OnPaint then finds nothing left to change.
				this->SetupWidgets();
				// In a shaded window the player wouldn't see what his click did.
				if (this->IsShaded()) this->SetShaded(false);
				GrowWindow(this, 0);
				break;
			case W_BORROW: DoCommandP(0, change, CMD_INCREASE_LOAN | CMD_MSG(TXT_ERROR_CANT_BORROW)); break;
			case W_REPAY: DoCommandP(0, change, CMD_DECREASE_LOAN | CMD_MSG(TXT_ERROR_CANT_REPAY_LOAN)); break;
			default: break;
		}
	}

	void OnHundredthTick() override
	{
		if (this->MakeRoomForMoney()) GrowWindow(this, 0);
	}

private:
	const Company *GetCompany() const { return Company::Get(this->window_number); }

	/** Shows what belongs to the form of the window and to its company; true when that was something else before. */
	bool SetupWidgets()
	{
		const int if_large = this->small ? PLANE_NONE : 0;
		const struct {
			int widget;
			int plane;
		} wanted[] = {
			{W_PLANES_TABLE, if_large},
			{W_PLANES_MAX_LOAN, if_large},
			{W_PLANES_BUTTONS, this->window_number == _local_company ? 0 : PLANE_NONE},
		};
		bool changed = false;
		for (const auto &[widget, plane] : wanted) {
			auto *planes = this->GetWidget<NWidgetStacked>(widget);
			// The comparison has to come before the plane is set. The loop doesn't stop at the
			// first difference, because the other planes must be set too.
			changed |= planes->displayed_plane != plane;
			planes->SetDisplayedPlane(plane);
		}
		return changed;
	}

	/** The player has changed how expenses are grouped. */
	bool HasOtherLayout() const
	{
		// The height gives the layout away, since the second list has more lines and subtotals
		// than the first. In the small form the table is hidden and its height says nothing.
		return !this->small && this->GetWidget<NWidgetBase>(W_TITLES)->current_height != GetTableHeight();
	}

	/** True when the columns must become wider. */
	bool MakeRoomForMoney() const
	{
		const Money money = this->GetCompany()->money;
		if (money <= max_money) return false;
		// Raising the limit well beyond the balance keeps the window from growing again soon. From
		// 2,147,483,647 a balance of 3 billion leads to about 8.6 billion, four times the old
		// limit, and one of 10 billion to 20 billion, twice the balance.
		max_money = std::max(money * 2, max_money * 4);
		return true;
	}

	static void DrawAmount(const Rect &r, Money amount)
	{
		SetDParam(0, amount);
		DrawString(r.left, r.right, r.top, TXT_MONEY_AMOUNT_BLACK, TC_KEEP, ALIGN_RIGHT);
	}

	static inline Money max_money = std::numeric_limits<int32_t>::max(); ///< for which all columns have room

	bool small = false; ///< only balance and loan
};

} // namespace

void ShowCompanyFinances(CompanyID company)
{
	// GetCompany needs an existing company, so other numbers open nothing.
	if (Company::IsValidID(company)) AllocateWindowDescFront<CompanyFinancesWindow>(_company_finances_desc, company);
}
