/** Loans, gifts, pauses, names and colours: what companies do without touching the map. */
#include "support/company_world.h"

#include "catalogue/texts/error.h"
#include "command/pause.h"
#include "command/rename.h"
#include "company/company_commands.h"
#include "company/manager_face.h"
#include "support/slow_network.h"
#include "text/strings_func.h"

using CompanyCommands = CompanyAndRival;

// Runs each loan command on a given balance and checks that money and loan change by the same
// amount.
TEST_F(CompanyCommands, BorrowAndRepay)
{
	// Loans move in steps of 10,000. LOAN_ALL borrows up to the limit (50,000 + 250,000 = 300,000)
	// or repays as many whole steps as the money covers: 34,999 repays 30,000, and 5,000 repays
	// nothing. Amounts that aren't whole steps or exceed the loan are refused without a message of
	// their own, which is INVALID_STRING_ID.
	const struct {
		Command<LoanChange> cmd;
		int money, loan;
		uint32_t amount;
		LoanMethod method;
		int change; ///< 0: refused
		StringID error;
	} cases[] = {
		{CMD_INCREASE_LOAN, 0, 290'000, 0, LOAN_STEP, 10'000, 0},
		{CMD_INCREASE_LOAN, 0, 300'000, 0, LOAN_STEP, 0, TXT_ERROR_MAXIMUM_LOAN},
		{CMD_INCREASE_LOAN, 0, 50'000, 0, LOAN_ALL, 250'000, 0},
		{CMD_INCREASE_LOAN, 0, 0, 20'000, LOAN_AMOUNT, 20'000, 0},
		{CMD_INCREASE_LOAN, 0, 0, 15'000, LOAN_AMOUNT, 0, INVALID_STRING_ID},
		{CMD_INCREASE_LOAN, 0, 0, static_cast<uint32_t>(-10'000), LOAN_AMOUNT, 0, INVALID_STRING_ID},
		{CMD_INCREASE_LOAN, 0, 0, 0, static_cast<LoanMethod>(3), 0, INVALID_STRING_ID},
		{CMD_DECREASE_LOAN, 34'999, 100'000, 0, LOAN_ALL, -30'000, 0},
		{CMD_DECREASE_LOAN, 5'000, 100'000, 0, LOAN_ALL, 0, TXT_ERROR_AMOUNT_REQUIRED},
		{CMD_DECREASE_LOAN, 50'000, 20'000, 30'000, LOAN_AMOUNT, 0, INVALID_STRING_ID},
		{CMD_DECREASE_LOAN, 50'000, 0, 0, LOAN_STEP, 0, TXT_ERROR_LOAN_REPAID},
	};
	for (const auto &c : cases) {
		// Both are set anew for each row, so no case depends on the one before.
		this->company->money = c.money;
		this->company->loan = c.loan;
		const CommandCost result = DoCommandP(0, LoanChange{c.method, c.amount}, c.cmd);
		EXPECT_EQ(result.Succeeded(), c.change != 0);
		// For a refused command the change is 0, so this also checks that nothing was touched.
		EXPECT_EQ(this->company->money, c.money + c.change);
		EXPECT_EQ(this->company->loan, c.loan + c.change);
		if (c.change == 0) {
			EXPECT_EQ(result.GetErrorMessage(), c.error);
		}
	}
}

TEST_F(CompanyCommands, GiveOnlyWhatTheyOwn)
{
	// Without a network game even a gift of 1 is refused.
	EXPECT_TRUE(DoCommandP(0, MoneyGift{1, this->other->index}, CMD_GIVE_MONEY).Failed());
	const SlowNetwork network;
	this->company->money = 50'000'000;
	EXPECT_TRUE(
		DoCommandP(0, MoneyGift{30'000'000, this->other->index}, CMD_GIVE_MONEY | CMDW_FROM_NETWORK).Succeeded());
	// 30,000,000 were asked for, but one gift moves at most 20,000,000. The receiver had 100,000
	// of its own.
	EXPECT_EQ(this->company->money, 30'000'000);
	EXPECT_EQ(this->other->money, 20'100'000);
	// There is no company 9 to receive it.
	EXPECT_TRUE(DoCommandP(0, MoneyGift{1, 9}, CMD_GIVE_MONEY | CMDW_FROM_NETWORK).Failed());
}

TEST_F(CompanyCommands, PauseForSeveralReasons)
{
	// This reason can't be set by the command, and the next line shows that two reasons can't be
	// set at once.
	EXPECT_TRUE(DoCommandP(0, PauseChange{PM_PAUSED_JOIN, true}, CMD_PAUSE).Failed());
	EXPECT_TRUE(DoCommandP(0, PauseChange{PM_PAUSED_NORMAL | PM_PAUSED_ERROR, true}, CMD_PAUSE).Failed());
	EXPECT_TRUE(DoCommandP(0, PauseChange{PM_PAUSED_NORMAL, true}, CMD_PAUSE).Succeeded());
	EXPECT_TRUE(DoCommandP(0, PauseChange{PM_PAUSED_ERROR, true}, CMD_PAUSE).Succeeded());
	EXPECT_TRUE(
		DoCommandP(0, PauseChange{PM_PAUSED_NORMAL, false}, CMD_PAUSE).Succeeded()); // the player is asked first
	// The command succeeded, but the pause stays until the player has answered. With the error
	// reason gone, the same request below works at once.
	EXPECT_EQ(_pause_mode, PM_PAUSED_NORMAL | PM_PAUSED_ERROR);
	EXPECT_TRUE(DoCommandP(0, PauseChange{PM_PAUSED_ERROR, false}, CMD_PAUSE).Succeeded());
	EXPECT_TRUE(DoCommandP(0, PauseChange{PM_PAUSED_NORMAL, false}, CMD_PAUSE).Succeeded());
	EXPECT_EQ(_pause_mode, PM_UNPAUSED);
}

TEST_F(CompanyCommands, NamePresidentsAndCompanies)
{
	const std::string longest(30, 'x');
	EXPECT_TRUE(DoCommandP(0, NewName{.name = "Ada"}, CMD_RENAME_PRESIDENT).Succeeded());
	// Naming the president also names a company that has no name of its own yet.
	EXPECT_EQ(this->company->custom_name, "Ada Transport");
	// The name is already in use, and it makes no difference that the company itself has it.
	EXPECT_EQ(DoCommandP(0, NewName{.name = "Ada Transport"}, CMD_RENAME_COMPANY).GetErrorMessage(),
		TXT_ERROR_NAME_NOT_UNIQUE);
	// 30 characters are the limit, so one more is refused.
	EXPECT_TRUE(DoCommandP(0, NewName{.name = longest + 'x'}, CMD_RENAME_COMPANY).Failed());
	EXPECT_TRUE(DoCommandP(0, NewName{.name = longest}, CMD_RENAME_COMPANY).Succeeded());
	// An empty name takes the custom name away again.
	EXPECT_TRUE(DoCommandP(0, {}, CMD_RENAME_COMPANY).Succeeded());
	EXPECT_TRUE(this->company->custom_name.empty());

	// From here to the end of the test, commands are given by the other company.
	const ActAs second(this->other->index);
	EXPECT_TRUE(DoCommandP(0, NewName{.name = longest}, CMD_RENAME_PRESIDENT).Succeeded());
	EXPECT_TRUE(this->other->custom_name.empty()); // too long with "Transport"
}

TEST_F(CompanyCommands, PaintVehicles)
{
	// Returns whether the command accepted the change; value is a colour or, for LP_IN_USE, 0 or
	// 1.
	const auto paint = [](LiveryScheme scheme, LiveryPart part, uint8_t value) {
		return DoCommandP(0, LiveryChange{scheme, part, value}, CMD_SET_COMPANY_COLOUR).Succeeded();
	};
	// The main colour of another company can't be taken.
	EXPECT_FALSE(paint(LS_DEFAULT, LP_COLOUR1, this->other->colour));
	EXPECT_FALSE(paint(LS_END, LP_COLOUR1, 1));
	EXPECT_FALSE(paint(LS_BUS, LP_END, 1));
	EXPECT_TRUE(paint(LS_BUS, LP_COLOUR1, COLOUR_PALE_GREEN));
	EXPECT_EQ(this->company->liveries[LS_BUS].colour1, COLOUR_PALE_GREEN);
	EXPECT_TRUE(paint(LS_BUS, LP_IN_USE, 1));
	// The default scheme is marked as in use as soon as another scheme is, and is unmarked when
	// the last one is switched off.
	EXPECT_TRUE(this->company->liveries[LS_DEFAULT].in_use);
	EXPECT_TRUE(paint(LS_BUS, LP_IN_USE, 0));
	EXPECT_FALSE(this->company->liveries[LS_DEFAULT].in_use);

	CompanyManagerFace face = 4; // of no kind
	EXPECT_TRUE(DoCommandP(0, NewManagerFace{face}, CMD_SET_COMPANY_MANAGER_FACE).Failed());
	face = GE_MAN_1;
	SetCompanyManagerFaceBits(face, CMFV_EYEBROWS, 15); // men have 12
	EXPECT_TRUE(DoCommandP(0, NewManagerFace{face}, CMD_SET_COMPANY_MANAGER_FACE).Failed());
	// Only the kind of face changes and the eyebrows stay at 15: the range of a part depends on
	// the kind, and this one has that many.
	SetCompanyManagerFaceBits(face, CMFV_GEN_ETHN, GE_WOMAN_1);
	EXPECT_TRUE(DoCommandP(0, NewManagerFace{face}, CMD_SET_COMPANY_MANAGER_FACE).Succeeded());
}
