/*
 * Lets a script ask about companies and manage its own. Questions look the number up with
 * KnownCompany, which also takes COMPANY_SELF, and answer with a fallback such as -1 or null when
 * nothing is found. Changes take no company number: they check their arguments, mostly with
 * Require, and then send a command through DoCommand. Nothing is written to a Company directly, so
 * later questions read whatever the commands have left there.
 */
#include "ai/api/ai_company.h"

#include "ai/script_convert.h"
#include "base/random_func.h"
#include "catalogue/texts/common.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/economy.h"
#include "company/manager_face.h"
#include "company/performance.h"
#include "grid/tile_map.h"
#include "script/scrmem.h"
#include "settings/find_setting.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/vehicle.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AICompany),
	CONSTANT(AICompany, COMPANY_FIRST),
	CONSTANT(AICompany, COMPANY_LAST),
	CONSTANT(AICompany, COMPANY_SELF),
	CONSTANT(AICompany, COMPANY_INVALID),
	CONSTANT(AICompany, GENDER_MALE),
	CONSTANT(AICompany, GENDER_FEMALE),
	CONSTANT(AICompany, GENDER_INVALID),
	METHOD(AICompany, ResolveCompanyID),
	METHOD(AICompany, IsMine),
	METHOD(AICompany, SetName),
	METHOD(AICompany, GetName),
	METHOD(AICompany, SetPresidentName),
	METHOD(AICompany, GetPresidentName),
	METHOD(AICompany, SetPresidentGender),
	METHOD(AICompany, GetPresidentGender),
	METHOD(AICompany, SetLoanAmount),
	METHOD(AICompany, SetMinimumLoanAmount),
	METHOD(AICompany, GetLoanAmount),
	METHOD(AICompany, GetMaxLoanAmount),
	METHOD(AICompany, GetLoanInterval),
	METHOD(AICompany, GetCompanyValue),
	METHOD(AICompany, GetBankBalance),
	METHOD(AICompany, BuildCompanyHQ),
	METHOD(AICompany, GetCompanyHQ),
	METHOD(AICompany, SetAutoRenewStatus),
	METHOD(AICompany, GetAutoRenewStatus),
	METHOD(AICompany, SetAutoRenewMonths),
	METHOD(AICompany, GetAutoRenewMonths),
	METHOD(AICompany, SetAutoRenewMoney),
	METHOD(AICompany, GetAutoRenewMoney),
};

// The methods below read through this pointer without a test for null, so they count on the
// script's company being there as long as the script runs.
const Company *Self() { return KnownCompany(OWN_COMPANY); }

// The name is turned into its row in the table of company settings, because the command carries
// the row and not the text. The names given below must therefore match that table letter for
// letter.
bool ChangeSetting(const char *name, int32_t value)
{
	const auto row = static_cast<uint32_t>(GetCompanySettingIndex(name));
	return AIObject::DoCommand(0, NewSettingValue{row, value}, CMD_CHANGE_COMPANY_SETTING);
}

} // namespace

const ApiClass AICompany::script_class("AICompany", MEMBERS);

/* ---- Who they are ---- */

int32_t AICompany::ResolveCompanyID(int32_t company)
{
	const Company *c = KnownCompany(company);
	return c != nullptr ? c->index : -1;
}

// Compares the objects and not the numbers, so COMPANY_SELF and the company's real number both
// count as its own.
bool AICompany::IsMine(int32_t company) { return KnownCompany(company) == Self(); }

bool AICompany::SetName(const std::optional<std::string> &name)
{
	return RequireName(name) && DoCommand(0, NewName{.name = *name}, CMD_RENAME_COMPANY);
}

std::optional<std::string> AICompany::GetName(int32_t company)
{
	const Company *c = KnownCompany(company);
	if (c == nullptr) return std::nullopt;
	// The text is given c->index and not the argument, which may be COMPANY_SELF and thus no real
	// company number.
	return GetString(TXT_COMMON_NAME_OF_COMPANY, {c->index});
}

bool AICompany::SetPresidentName(const std::optional<std::string> &name)
{
	// The test for null must come first, as *name may only be read when there is one. Length isn't
	// checked here, so a name that is too long gets as far as the command and is refused there.
	return Require(name && !name->empty()) && DoCommand(0, NewName{.name = *name}, CMD_RENAME_PRESIDENT);
}

std::string AICompany::GetPresidentName(int32_t company)
{
	const Company *c = KnownCompany(company);
	if (c == nullptr) return {};
	return GetString(TXT_COMMON_NAME_OF_PRESIDENT, {c->index});
}

bool AICompany::SetPresidentGender(int32_t gender)
{
	// GENDER_INVALID and other numbers are refused, and so is the present gender: with a man as
	// president only GENDER_FEMALE gets through.
	if (!Require((gender == GENDER_MALE || gender == GENDER_FEMALE) && gender != GetPresidentGender(COMPANY_SELF))) {
		return false;
	}
	// The face starts as random bits, then gets the wanted gender, and is scaled last, so that the
	// scaling already works on a face of that gender. The finished face travels in the command,
	// which has nothing left to choose.
	CompanyManagerFace face = InteractiveRandom();
	SetCompanyManagerFaceBits(face, CMFV_GENDER, gender);
	ScaleAllCompanyManagerFaceBits(face);
	return DoCommand(0, NewManagerFace{face}, CMD_SET_COMPANY_MANAGER_FACE);
}

AICompany::Gender AICompany::GetPresidentGender(int32_t company)
{
	const Company *c = KnownCompany(company);
	if (c == nullptr) return GENDER_INVALID;
	return static_cast<Gender>(GetCompanyManagerFaceBits(c->manager_face, CMFV_GENDER));
}

/* ---- Money ---- */

bool AICompany::SetLoanAmount(int32_t loan)
{
	const Company *c = Self();
	const bool possible = loan >= 0 && loan % LOAN_INTERVAL == 0 && _economy.max_loan >= loan;
	// Tests what would be in the bank afterwards. With 5000 in the bank and a loan of 30000, going
	// down to 20000 leaves 5000 + 20000 - 30000 = -5000 and is refused. Borrowing is refused too
	// if the balance would still be below 0.
	if (!Require(possible && c->money + loan - c->loan >= 0)) return false;
	// Owing that much already is a success without a command, but only after the checks above have
	// passed.
	if (c->loan == loan) return true;
	const bool more = c->loan < loan;
	// The command takes the size of the change without a sign, and the direction lies in the
	// choice of command. From 30000 to 50000 is an increase by 20000, and back again a decrease by
	// 20000.
	const Money change = more ? Money(loan) - c->loan : c->loan - loan;
	const LoanChange wish = {LOAN_AMOUNT, static_cast<uint32_t>(static_cast<int64_t>(change))};
	return DoCommand(0, wish, more ? CMD_INCREASE_LOAN : CMD_DECREASE_LOAN);
}

bool AICompany::SetMinimumLoanAmount(int32_t loan)
{
	// Rounds up by whole division: if the interval is 10000, 12001 becomes 22000 / 10000 * 10000 =
	// 20000, and 20000 stays as it is. The check below looks at loan itself as well, since a small
	// negative amount such as -5 would round to 0 and pass.
	const int64_t rounded = (loan + LOAN_INTERVAL - 1) / LOAN_INTERVAL * LOAN_INTERVAL;
	if (!Require(loan >= 0 && _economy.max_loan >= rounded)) return false;
	SetLoanAmount(static_cast<int32_t>(rounded));
	// Success is judged by what the company owes now and not by the answer of SetLoanAmount. It is
	// thus also true when the loan was right before and SetLoanAmount refused because of a
	// negative balance.
	return Self()->loan == rounded;
}

Money AICompany::GetLoanAmount() { return Self()->loan; }
Money AICompany::GetMaxLoanAmount() { return _economy.max_loan; }
Money AICompany::GetLoanInterval() { return LOAN_INTERVAL; }

Money AICompany::GetCompanyValue(int32_t company)
{
	const Company *c = KnownCompany(company);
	if (c == nullptr) return -1;
	// The script pays for this answer by the size of both pools, before the value is worked out.
	// Asking about an unknown company returns earlier and costs nothing here.
	_scr_account->Charge(Station::GetPoolSize() + Vehicle::GetPoolSize());
	return CalculateCompanyValue(c);
}

Money AICompany::GetBankBalance(int32_t company)
{
	const Company *c = KnownCompany(company);
	// A balance can really be -1, so scripts that must tell the two apart need ResolveCompanyID.
	return c != nullptr ? c->money : Money(-1);
}

/* ---- Headquarters ---- */

bool AICompany::BuildCompanyHQ(TileIndex tile)
{
	return Require(IsValidTile(tile)) && DoCommand(tile, {}, CMD_BUILD_COMPANY_HQ);
}

TileIndex AICompany::GetCompanyHQ(int32_t company)
{
	const Company *c = KnownCompany(company);
	// An hq_tile of 0 means that there is no headquarters, so it is never handed out as a place.
	return c != nullptr && c->hq_tile != 0 ? c->hq_tile : INVALID_TILE;
}

/* ---- Renewing vehicles ---- */

bool AICompany::SetAutoRenewStatus(bool autorenew) { return ChangeSetting("company.engine_renew", autorenew); }
bool AICompany::SetAutoRenewMonths(int16_t months) { return ChangeSetting("company.engine_renew_months", months); }
bool AICompany::SetAutoRenewMoney(uint32_t money)
{
	// The command takes a signed value. The greatest amount allowed, 2000000, fits into it easily.
	return ChangeSetting("company.engine_renew_money", static_cast<int32_t>(money));
}

bool AICompany::GetAutoRenewStatus(int32_t company)
{
	const Company *c = KnownCompany(company);
	return c != nullptr && c->settings.engine_renew;
}

int16_t AICompany::GetAutoRenewMonths(int32_t company)
{
	const Company *c = KnownCompany(company);
	return c != nullptr ? c->settings.engine_renew_months : int16_t{0};
}

uint32_t AICompany::GetAutoRenewMoney(int32_t company)
{
	const Company *c = KnownCompany(company);
	// 0 can also be a company's own choice, so it doesn't prove that the company is unknown.
	return c != nullptr ? c->settings.engine_renew_money : 0;
}
