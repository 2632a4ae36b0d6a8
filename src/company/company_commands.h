/**
 * What the commands about companies take, where it is more than a plain number.
 */
#pragma once

#include "command/command_record.h"
#include "company/company_type.h"
#include "grid/owner_type.h"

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

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->mode, CCM_DELETE + 1);
		fields.P2(0, 32, this->subject);
	}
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

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->amount);
		fields.P2(0, 32, this->method, LOAN_AMOUNT + 1);
	}
};

/** What CMD_GIVE_MONEY takes. */
struct MoneyGift {
	uint32_t amount = 0;
	uint32_t receiver = INVALID_COMPANY;

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->amount);
		fields.P2(0, 32, this->receiver);
	}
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

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 8, this->scheme, LS_END);
		fields.P1(8, 2, this->part, LP_END);
		fields.P2(0, 4, this->value);
	}
};

/** What CMD_SET_COMPANY_MANAGER_FACE takes. */
struct NewManagerFace {
	uint32_t face = 0; ///< a CompanyManagerFace

	void Describe(CommandFields &fields) { fields.P2(0, 32, this->face); }
};

/** What the commands take that buy and sell companies and their shares. */
struct OneCompany {
	uint32_t company = INVALID_COMPANY;

	void Describe(CommandFields &fields) { fields.P1(0, 32, this->company); }
};

/** What CMD_MONEY_CHEAT takes. */
struct CheatedMoney {
	int32_t amount = 0; ///< below 0 it goes

	void Describe(CommandFields &fields) { fields.P1(0, 32, this->amount); }
};
