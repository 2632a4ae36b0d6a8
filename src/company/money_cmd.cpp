/** Loans, gifts, the money cheat, and the pause. */
#include <algorithm>

#include "catalogue/texts/error.h"
#include "catalogue/texts/newgrf.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/outside.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "settings/game_settings.h"
#include "window/query.h"
#include "window/window_func.h"

namespace {

/** Whether a loan can change by an amount that a player typed. */
bool IsLoanStep(uint32_t amount)
{
	// Amounts from 2^31 on turn negative in the cast and are refused, as are zero and anything
	// that is not a whole number of intervals.
	return static_cast<int32_t>(amount) >= LOAN_INTERVAL && amount % LOAN_INTERVAL == 0;
}

/** The player has said whether a game that paused itself because of an error shall go on. */
void AskUnsafeUnpauseCallback(Window *, bool confirmed)
{
	// A yes clears the error reason, a no sets it again. It goes through a command, as other
	// changes of the pause do, and leaves PM_PAUSED_NORMAL as it was.
	DoCommandP(0, PauseChange{PM_PAUSED_ERROR, !confirmed}, CMD_PAUSE);
}

bool IsPauseReason(uint32_t reason)
{
	switch (reason) {
		case PM_PAUSED_NORMAL:
		case PM_PAUSED_SAVELOAD:
		case PM_PAUSED_ERROR: return true;
		case PM_PAUSED_JOIN:
		case PM_PAUSED_ACTIVE_CLIENTS: return _networking;
		default: return false;
	}
}

} // namespace

/** Borrows money. */
CommandCost CmdIncreaseLoan(TileIndex, DoCommandFlag flags, const LoanChange &change)
{
	Company *c = Company::GetIfValid(_current_company);
	if (c == nullptr) return CMD_ERROR;
	if (c->loan >= _economy.max_loan) return CommandCost(TXT_ERROR_MAXIMUM_LOAN, {_economy.max_loan});

	Money amount;
	switch (change.method) {
		case LOAN_STEP: amount = LOAN_INTERVAL; break;
		// Above zero, because a loan at the maximum was refused before.
		case LOAN_ALL: amount = _economy.max_loan - c->loan; break;
		case LOAN_AMOUNT:
			if (!IsLoanStep(change.amount) || c->loan + change.amount > _economy.max_loan) return CMD_ERROR;
			amount = change.amount;
			break;
		default: return CMD_ERROR;
	}
	if (c->money + c->loan + amount < c->money) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		c->money += amount;
		c->loan += amount;
		InvalidateCompanyWindows(c);
	}
	// The cost is zero because the money has been added already; an amount here would be counted
	// twice.
	return CommandCost(EXPENSES_OTHER);
}

/** Repays money. */
CommandCost CmdDecreaseLoan(TileIndex, DoCommandFlag flags, const LoanChange &change)
{
	Company *c = Company::GetIfValid(_current_company);
	if (c == nullptr) return CMD_ERROR;
	if (c->loan == 0) return CommandCost(TXT_ERROR_LOAN_REPAID);

	Money amount;
	switch (change.method) {
		case LOAN_STEP: amount = std::min<Money>(c->loan, LOAN_INTERVAL); break;
		case LOAN_ALL: {
			// Repays as many whole intervals as both the loan and the cash cover, but at least
			// one. With an interval of 10,000, a loan of 50,000 and 34,000 in cash, 30,000 is
			// repaid. With too little cash for one interval the amount stays above zero, so that
			// the test below can name what is needed. A loan smaller than an interval is repaid
			// whole.
			const int64_t possible = std::max<int64_t>(std::min(c->loan, c->money), LOAN_INTERVAL);
			amount = std::min<Money>(c->loan, possible - possible % LOAN_INTERVAL);
			break;
		}
		case LOAN_AMOUNT:
			if (!IsLoanStep(change.amount) || c->loan < change.amount) return CMD_ERROR;
			amount = change.amount;
			break;
		default: return CMD_ERROR;
	}
	// One test for all methods, since a single step is chosen without a look at the cash.
	if (c->money < amount) return CommandCost(TXT_ERROR_AMOUNT_REQUIRED, {amount});

	if (flags & DCF_EXECUTE) {
		c->money -= amount;
		c->loan -= amount;
		InvalidateCompanyWindows(c);
	}
	return CommandCost();
}

/** Gives money to another company of a network game. */
CommandCost CmdGiveMoney(TileIndex, DoCommandFlag flags, const MoneyGift &gift)
{
	const Company *c = Company::GetIfValid(_current_company);
	if (c == nullptr || !_settings_game.economy.give_money) return CMD_ERROR;

	// A gift that is too large is cut to MAX_GIFT, not refused, and the giver pays the cut amount.
	const CommandCost amount(EXPENSES_OTHER, std::min<int64_t>(gift.amount, MAX_GIFT));
	// Borrowed money can't be given away: with 100,000 in cash and a loan of 80,000, at most
	// 20,000 can go.
	if (c->money - c->loan < amount.GetCost() || !_networking || !Company::IsValidID(gift.receiver)) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		// The receiver acts for the length of this block, so the negative cost is added to its
		// money. The giver pays by the cost that is returned.
		const ActAs receiver(static_cast<CompanyID>(gift.receiver));
		SubtractMoneyFromCompany(CommandCost(EXPENSES_OTHER, -amount.GetCost()));
	}
	return amount;
}

/**
 * Money out of nowhere.
 */
CommandCost CmdMoneyCheat(TileIndex, DoCommandFlag, const CheatedMoney &wish)
{
	if (_networking) return CMD_ERROR;
	// A negative cost is income. The amount is widened first, so the sign changes in 64 bits.
	return CommandCost(EXPENSES_OTHER, -int64_t{wish.amount});
}

/** Sets or clears one reason to pause. */
CommandCost CmdPause(TileIndex, DoCommandFlag flags, const PauseChange &change)
{
	if (!IsPauseReason(change.reason)) return CMD_ERROR;
	if (!(flags & DCF_EXECUTE)) return CommandCost();

	const PauseMode reason = static_cast<PauseMode>(change.reason);
	// The mode stays as it is here. Only the answer to the question clears the error reason.
	if (reason == PM_PAUSED_NORMAL && (_pause_mode & PM_PAUSED_ERROR) != 0) {
		/* One answer for all players: that of the server. */
		if (!FollowsServer()) {
			ShowQuery(TXT_NEWGRF_UNPAUSE_CAPTION, TXT_NEWGRF_UNPAUSE_QUESTION, nullptr, AskUnsafeUnpauseCallback);
		}
	} else {
		const PauseMode before = _pause_mode;
		// Each reason is a bit of its own, so clearing one leaves the game paused while another is
		// set.
		_pause_mode = change.pause ? before | reason : before & ~reason;
		NetworkHandlePauseChange(before, reason);
	}
	SetWindowDirty(WCL_STATUS_BAR, 0);
	SetWindowDirty(WCL_MAIN_TOOLBAR, 0);
	return CommandCost();
}
