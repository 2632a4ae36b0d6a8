/**
 * What the commands about companies take, where it is more than a plain number.
 */
#pragma once

#include "base/bitmath_func.h"
#include "command/command_type.h"
#include "company/company_type.h"

enum CompanyCtrlMode : uint32_t {
	CCM_FOUND_FOR_CLIENT,
	CCM_FOUND_FOR_AI,
	CCM_DELETE,
};

/** What CMD_COMPANY_CTRL does. */
struct CompanyControl {
	CompanyCtrlMode mode = CCM_FOUND_FOR_CLIENT;
	/** The client that plays the new company; a computer player's wanted number; the company to delete. */
	uint32_t subject = 0;

	static CompanyControl Unpack(uint32_t p1, uint32_t p2) { return {static_cast<CompanyCtrlMode>(p1), p2}; }
	CommandParameters Pack() const { return {this->mode, this->subject}; }
};

enum LoanMethod : uint32_t {
	LOAN_STEP,
	LOAN_ALL,    ///< as much as possible
	LOAN_AMOUNT, ///< as much as the player says
};

/** How much CMD_INCREASE_LOAN borrows and CMD_DECREASE_LOAN repays. */
struct LoanChange {
	LoanMethod method = LOAN_STEP;
	uint32_t amount = 0; ///< only for LOAN_AMOUNT

	static LoanChange Unpack(uint32_t p1, uint32_t p2) { return {static_cast<LoanMethod>(p2), p1}; }
	CommandParameters Pack() const { return {this->amount, this->method}; }
};

/** What CMD_GIVE_MONEY takes. */
struct MoneyGift {
	uint32_t amount = 0;
	uint32_t receiver = INVALID_COMPANY;

	static MoneyGift Unpack(uint32_t p1, uint32_t p2) { return {p1, p2}; }
	CommandParameters Pack() const { return {this->amount, this->receiver}; }
};

enum LiveryPart : uint8_t {
	LP_COLOUR1,
	LP_COLOUR2,
	LP_IN_USE,
	LP_END,
};

/** What CMD_SET_COMPANY_COLOUR sets for a group of vehicles. */
struct LiveryChange {
	LiveryScheme scheme = LS_DEFAULT;
	LiveryPart part = LP_COLOUR1;
	uint8_t value = 0; ///< 0 to 15: the colour, or whether the group has colours of its own

	static LiveryChange Unpack(uint32_t p1, uint32_t p2)
	{
		return {static_cast<LiveryScheme>(GB(p1, 0, 8)), static_cast<LiveryPart>(GB(p1, 8, 2)),
			static_cast<uint8_t>(GB(p2, 0, 4))};
	}
	CommandParameters Pack() const { return {static_cast<uint32_t>(this->scheme | this->part << 8), this->value}; }
};
