/**
 * Companies pay and earn.
 *
 * Invariant: every booking is found in the company's money and, by what it was for, in its expenses of the year.
 */
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_type.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "window/window_func.h"

CommandCost CheckCompanyHasMoney(const CommandCost &cost)
{
	const Company *c = Company::GetIfValid(_current_company);
	// Earnings and free actions pass even for a company in debt, and everything passes when no
	// valid company is acting. With 500 in hand, a cost of 500 passes and 501 is refused.
	if (c == nullptr || cost.GetCost() <= 0 || cost.GetCost() <= c->money) return CommandCost();
	return CommandCost(TXT_ERROR_NOT_ENOUGH_CASH, {cost.GetCost()});
}

/** What counts as earned or spent in the quarter; investments and gifts do neither. */
static Money *GetQuarterlySum(Company *c, ExpensesType type)
{
	switch (type) {
		case EXPENSES_TRAIN_INC:
		case EXPENSES_ROADVEH_INC:
		case EXPENSES_AIRCRAFT_INC:
		case EXPENSES_SHIP_INC: return &c->cur_quarter.income;
		case EXPENSES_TRAIN_RUN:
		case EXPENSES_ROADVEH_RUN:
		case EXPENSES_AIRCRAFT_RUN:
		case EXPENSES_SHIP_RUN:
		case EXPENSES_PROPERTY:
		case EXPENSES_LOAN_INT: return &c->cur_quarter.expenses;
		default: return nullptr;
	}
}

static void SubtractMoneyFromAnyCompany(Company *c, const CommandCost &cost)
{
	const Money amount = cost.GetCost();
	// Returns before the type is looked at, so a cost of zero needs no valid kind of expenses.
	if (amount == 0) return;
	const ExpensesType type = cost.GetExpensesType();
	// The type is an index into the yearly expenses, so it has to be checked before anything is
	// booked.
	if (type >= EXPENSES_END) error("%s", "A cost belongs to no kind of expenses");

	c->money -= amount;
	c->expenses_by_year[0][type] += amount;
	Money *quarterly_sum = GetQuarterlySum(c, type);
	// The quarterly sums have the opposite sign of the yearly table: a running cost of 100 adds
	// 100 to the year's expenses but takes the quarter's to -100, and an income, being a negative
	// cost, raises the quarter's income.
	if (quarterly_sum != nullptr) *quarterly_sum -= amount;

	InvalidateCompanyWindows(c);
}

void SubtractMoneyFromCompany(const CommandCost &cost)
{
	Company *c = Company::GetIfValid(_current_company);
	if (c != nullptr) SubtractMoneyFromAnyCompany(c, cost);
}

// The company has to exist, as the result of the lookup is used unchecked. What is less than a
// whole unit stays in `money_fraction` until later bookings complete it.
void SubtractMoneyFromCompanyFract(CompanyID company, const CommandCost &cost)
{
	Company *c = Company::Get(company);
	const uint8_t before = c->money_fraction;
	c->money_fraction = static_cast<uint8_t>(before - static_cast<int64_t>(cost.GetCost()));

	Money whole = cost.GetCost() >> 8;
	// A fraction that grew has wrapped around, so one more unit is due. With 10 before and a cost
	// of 300, it becomes 222 and 2 units are paid: 512 less the 212 gained is 300.
	if (c->money_fraction > before) whole += 1;
	if (whole != 0) SubtractMoneyFromAnyCompany(c, CommandCost(cost.GetExpensesType(), whole));
}

void InvalidateCompanyWindows(const Company *company)
{
	if (company->index == _local_company) SetWindowDirty(WCL_STATUS_BAR, 0);
	SetWindowDirty(WCL_FINANCES, company->index);
}
