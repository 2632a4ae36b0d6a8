#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ai/api/ai_error.h"
#include "ai/api/checks.h"
#include "base/money.h"
#include "grid/tile_type.h"

/** Companies. A script can ask about all of them, and manages its own. */
class AICompany : public AIObject {
public:
	static const ApiClass script_class;

	enum CompanyID : int32_t {
		COMPANY_FIRST = 0,          ///< companies have numbers from here on
		COMPANY_LAST = 15,          ///< and below this one
		COMPANY_SELF = OWN_COMPANY, ///< the script's own company, whatever its number
		COMPANY_INVALID = -1,
	};

	enum Gender : int32_t {
		GENDER_MALE,
		GENDER_FEMALE,
		GENDER_INVALID = -1,
	};

	/** The number of a company, also for `COMPANY_SELF`; `COMPANY_INVALID` when there is no such company. */
	static int32_t ResolveCompanyID(int32_t company);
	/** Whether it is the script's own company. */
	static bool IsMine(int32_t company);
	/** Gives the company a name of 30 bytes at most, which no other company has. */
	static bool SetName(const std::optional<std::string> &name);
	/** The name of a company; null when it isn't valid. */
	static std::optional<std::string> GetName(int32_t company);
	/**
	 * Gives the company's president a name that no other president has. One of more than 30 bytes is refused with
	 * `ERR_UNKNOWN`.
	 */
	static bool SetPresidentName(const std::optional<std::string> &name);
	/** The name of a company's president; an empty text when the company isn't valid. */
	static std::string GetPresidentName(int32_t company);
	/** Makes somebody else president, a man or a woman. Refused when the president is one already. */
	static bool SetPresidentGender(int32_t gender);
	/** Whether a company's president is a man or a woman; `GENDER_INVALID` when the company isn't valid. */
	static Gender GetPresidentGender(int32_t company);

	/**
	 * Borrows or repays money until the company owes exactly so much: a multiple of `GetLoanInterval()`, up to
	 * `GetMaxLoanAmount()`. What is repaid must be there.
	 */
	static bool SetLoanAmount(int32_t loan);
	/** The same for any amount, which is rounded up to a multiple. */
	static bool SetMinimumLoanAmount(int32_t loan);
	/** How much the company owes. */
	static Money GetLoanAmount();
	/** How much it can owe at most, now. */
	static Money GetMaxLoanAmount();
	/** The steps in which one borrows and repays. */
	static Money GetLoanInterval();
	/** What a company is worth: all that it owns, less its loan, and at least 1. -1 when it isn't valid. */
	static Money GetCompanyValue(int32_t company);
	/** The money that a company has; -1 when it isn't valid. Its own can be less than 0. */
	static Money GetBankBalance(int32_t company);

	/** Builds the company's headquarters on a square of 2 x 2 tiles, from its northern one on; or moves them there. */
	static bool BuildCompanyHQ(TileIndex tile);
	/** The northern tile of a company's headquarters; -1 when it has none, or isn't valid. */
	static TileIndex GetCompanyHQ(int32_t company);

	/** Chooses whether old vehicles are replaced by new ones of the same model when they are in a depot. */
	static bool SetAutoRenewStatus(bool autorenew);
	/** Whether a company does so; false when it isn't valid. */
	static bool GetAutoRenewStatus(int32_t company);
	/** Chooses how many months after their greatest age they are; less than 0 for before. From -12 to 12. */
	static bool SetAutoRenewMonths(int16_t months);
	/** How many months a company has chosen; 0 when it isn't valid. */
	static int16_t GetAutoRenewMonths(int32_t company);
	/** Chooses how much money has to be left for it, up to 2000000. */
	static bool SetAutoRenewMoney(uint32_t money);
	/** How much money a company has chosen; 0 when it isn't valid. */
	static uint32_t GetAutoRenewMoney(int32_t company);
};
