/** Companies, as scripts see them and manage their own. */
#include "support/script_world.h"

namespace {

// Lets a script ask about companies and change its own: names, presidents, loans, headquarters and
// the renewal of vehicles. Company 0 is the script's own, company 1 is the rival and company 2
// doesn't exist, so each question can be tried on all three. The expected text holds the answer,
// then an error if there is one, then the number of commands in parentheses; a plain "true" means
// that nothing had to be done. Lines in a test follow on from each other, as the loans and
// balances do.
const std::string LETTERS_30(30, 'x');

class ScriptCompanies : public ScriptWorld {};

TEST_F(ScriptCompanies, HaveNamesAndPresidents)
{
	// Set directly in the game, so that the script has a known name to clash with when it tries to
	// take the rival's.
	this->rival->custom_name = "Rival Transport";
	// Thirty letters fit and one more doesn't, but the error differs: a company name is refused as
	// too long, a president's name with ERR_UNKNOWN. Where two calls are joined by ||, the second
	// runs just because the first gave false, so a false answer shows that both were refused. The
	// gender is turned round with 1 - gender, since setting the one that it has already is a
	// failed precondition.
	this->Expect({
		{"AICompany.ResolveCompanyID(AICompany.COMPANY_SELF) + \" \" + AICompany.ResolveCompanyID(1)", "0 1"},
		{"AICompany.ResolveCompanyID(2) + \" \" + AICompany.ResolveCompanyID(-1) + \" \" + "
		 "AICompany.ResolveCompanyID(256)",
			"-1 -1 -1"},
		{"AICompany.IsMine(AICompany.COMPANY_SELF) && AICompany.IsMine(0) && !AICompany.IsMine(1) && "
		 "!AICompany.IsMine(-1)",
			"true"},
		{"AICompany.SetName(\"" + LETTERS_30 + "\")", "true (1)"},
		{"AICompany.GetName(0)", LETTERS_30},
		{"AICompany.SetName(\"" + LETTERS_30 + "x\")", "false ERR_PRECONDITION_STRING_TOO_LONG"},
		{"AICompany.SetName(\"\") || AICompany.SetPresidentName(null)", "false ERR_PRECONDITION_FAILED"},
		{"AICompany.SetName(AICompany.GetName(1))", "false ERR_NAME_IS_NOT_UNIQUE"},
		{"AICompany.GetName(2) == null && AICompany.GetPresidentName(2) == \"\"", "true"},
		{"AICompany.SetPresidentName(\"Ann Other\") && AICompany.GetPresidentName(254) == \"Ann Other\"", "true (1)"},
		{"AICompany.SetPresidentName(\"" + LETTERS_30 + "x\")", "false ERR_UNKNOWN"},
		{"local other = 1 - AICompany.GetPresidentGender(0); return AICompany.SetPresidentGender(other) && "
		 "AICompany.GetPresidentGender(0) == other",
			"true (1)"},
		{"AICompany.SetPresidentGender(AICompany.GetPresidentGender(0))", "false ERR_PRECONDITION_FAILED"},
		{"AICompany.SetPresidentGender(2) || AICompany.SetPresidentGender(-1)", "false ERR_PRECONDITION_FAILED"},
		{"AICompany.GetPresidentGender(2)", "-1"},
	});
}

TEST_F(ScriptCompanies, BorrowMoney)
{
	this->company->money = 150'000;
	this->company->loan = 100'000;
	// Starting from 150000 with a loan of 100000, borrowing 20000 more gives 170000, and paying
	// back all 120000 leaves 50000. A minimum of 15000 is rounded up to the next step of 10000, so
	// the loan becomes 20000 and the balance 70000; the company is then worth 70000 - 20000 =
	// 50000. An exact amount of 15000 isn't rounded but refused.
	this->Expect({
		{"AICompany.GetLoanAmount() + \" \" + AICompany.GetLoanInterval() + \" \" + AICompany.GetBankBalance(0)",
			"100000 10000 150000"},
		{"AICompany.SetLoanAmount(100000)", "true"},
		{"AICompany.SetLoanAmount(120000)", "true (1)"},
		{"AICompany.GetLoanAmount() + \" \" + AICompany.GetBankBalance(AICompany.COMPANY_SELF)", "120000 170000"},
		{"AICompany.SetLoanAmount(0) && AICompany.GetBankBalance(0) == 50000", "true (1)"},
		{"AICompany.SetMinimumLoanAmount(15000) && AICompany.GetLoanAmount() == 20000", "true (1)"},
		{"AICompany.SetMinimumLoanAmount(20000)", "true"},
		{"AICompany.SetLoanAmount(15000)", "false ERR_PRECONDITION_FAILED"},
		{"AICompany.SetLoanAmount(-10000)", "false ERR_PRECONDITION_FAILED"},
		{"AICompany.SetLoanAmount(AICompany.GetMaxLoanAmount() + 10000)", "false ERR_PRECONDITION_FAILED"},
		{"AICompany.SetMinimumLoanAmount(2147483647)", "false ERR_PRECONDITION_FAILED"},
		{"AICompany.GetCompanyValue(0) + \" \" + AICompany.GetCompanyValue(2) + \" \" + AICompany.GetBankBalance(2)",
			"50000 -1 -1"},
	});
	// Less than the loan of 20000 that is left from the lines above. The value would be 5000 -
	// 20000 = -15000, but it is never given as less than 1 for a company that exists.
	this->company->money = 5'000;
	EXPECT_EQ(this->Run("AICompany.SetLoanAmount(0)"), "false ERR_PRECONDITION_FAILED") << "it can't be paid back";
	EXPECT_EQ(this->Run("AICompany.GetCompanyValue(0)"), "1");
}

TEST_F(ScriptCompanies, HaveHeadquartersAndRenewVehicles)
{
	this->Name("here", TileXY(10, 10));
	// Renewal settings out of range are brought to the nearest limit and still succeed: 20 months
	// become 12, -20 become -12, and 5000000 becomes 2000000. For a company that doesn't exist the
	// headquarters are -1, but the renewal settings are 0.
	this->Expect({
		{"AICompany.GetCompanyHQ(0) + \" \" + AICompany.GetCompanyHQ(2)", "-1 -1"},
		{"AICompany.BuildCompanyHQ(here) && AICompany.GetCompanyHQ(AICompany.COMPANY_SELF) == here", "true (1)"},
		{"AICompany.BuildCompanyHQ(63)", "false ERR_PRECONDITION_FAILED"},
		{"AICompany.SetAutoRenewStatus(true) && AICompany.GetAutoRenewStatus(0) && !AICompany.GetAutoRenewStatus(1)",
			"true (1)"},
		{"AICompany.SetAutoRenewMonths(20) && AICompany.GetAutoRenewMonths(0) == 12", "true (1)"},
		{"AICompany.SetAutoRenewMonths(-20) && AICompany.GetAutoRenewMonths(0) == -12", "true (1)"},
		{"AICompany.SetAutoRenewMoney(5000000) && AICompany.GetAutoRenewMoney(0) == 2000000", "true (1)"},
		{"AICompany.GetAutoRenewMonths(2) + \" \" + AICompany.GetAutoRenewMoney(2)", "0 0"},
	});
}

} // namespace
