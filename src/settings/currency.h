/**
 * The currencies in which money is shown. The game itself counts in the first one.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/date_type.h"
#include "base/strings_type.h"

inline constexpr int NUM_CURRENCY = 29;
inline constexpr int CURRENCY_EURO = 2;
inline constexpr int CUSTOM_CURRENCY_ID = NUM_CURRENCY - 1;

/** `CurrencySpec::to_euro` of currencies that stay, and of the euro itself; any other value is a year. */
inline constexpr Year CF_NOEURO = 0;
inline constexpr Year CF_ISEURO = 1;

inline constexpr Year FIRST_EURO_YEAR = 2000;

/** Where a currency's symbol stands. */
enum CurrencySymbolPosition : uint8_t {
	CSP_PREFIX,
	CSP_SUFFIX,
	CSP_BOTH,
};

struct CurrencySpec {
	uint16_t rate = 1;     ///< amounts are multiplied by this; never 0
	std::string separator; ///< between groups of three digits; empty: that of the language
	Year to_euro = CF_NOEURO;
	std::string prefix;
	std::string suffix;
	CurrencySymbolPosition symbol_pos = CSP_BOTH;
	StringID name = 0;
};

/** The table in use; add-ons change it, and the player the last row. */
extern std::array<CurrencySpec, NUM_CURRENCY> _currency_specs;

/** The table as it was made. */
extern const std::array<CurrencySpec, NUM_CURRENCY> origin_currency_specs;

/** Puts the table back; `preserve_custom` leaves the player's own currency alone. */
void ResetCurrencies(bool preserve_custom);

/** The currencies that can be chosen this year, a bit each; those that the euro has replaced are gone. */
uint32_t GetMaskOfAllowedCurrencies();

/** The names of all currencies, in the table's order. */
std::vector<StringID> BuildCurrencyDropdown();

/** The currency that an add-on means by a number. */
uint8_t GetNewgrfCurrencyIdConverted(uint8_t grfcurr_id);
