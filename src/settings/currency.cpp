/**
 * The table of currencies.
 */
#include "settings/currency.h"

#include <algorithm>

#include "base/date_func.h"
#include "catalogue/texts/currency.h"

/* The blank between amount and symbol does not break. */
#define NB "\xC2\xA0"

/* clang-format off */
const std::array<CurrencySpec, NUM_CURRENCY> origin_currency_specs = {{
	/* rate, separator, euro since, prefix, suffix, position, name */
	{1, "", CF_NOEURO, "£", "", CSP_PREFIX, TXT_CURRENCY_GBP},
	{2, "", CF_NOEURO, "$", "", CSP_PREFIX, TXT_CURRENCY_USD},
	{2, "", CF_ISEURO, "€", "", CSP_PREFIX, TXT_CURRENCY_EUR},
	{220, "", CF_NOEURO, "¥", "", CSP_PREFIX, TXT_CURRENCY_JPY},
	{20, "", 2002, "", NB "S.", CSP_SUFFIX, TXT_CURRENCY_ATS},
	{59, "", 2002, "BEF" NB, "", CSP_PREFIX, TXT_CURRENCY_BEF},
	{2, "", CF_NOEURO, "CHF" NB, "", CSP_PREFIX, TXT_CURRENCY_CHF},
	{41, "", CF_NOEURO, "", NB "Kč", CSP_SUFFIX, TXT_CURRENCY_CZK},
	{3, "", 2002, "DM" NB, "", CSP_PREFIX, TXT_CURRENCY_DEM},
	{11, "", CF_NOEURO, "", NB "kr", CSP_SUFFIX, TXT_CURRENCY_DKK},
	{245, "", 2002, "Pts" NB, "", CSP_PREFIX, TXT_CURRENCY_ESP},
	{9, "", 2002, "", NB "mk", CSP_SUFFIX, TXT_CURRENCY_FIM},
	{10, "", 2002, "FF" NB, "", CSP_PREFIX, TXT_CURRENCY_FRF},
	{500, "", 2002, "", "Dr.", CSP_SUFFIX, TXT_CURRENCY_GRD},
	{378, "", CF_NOEURO, "", NB "Ft", CSP_SUFFIX, TXT_CURRENCY_HUF},
	{130, "", CF_NOEURO, "", NB "Kr", CSP_SUFFIX, TXT_CURRENCY_ISK},
	{2850, "", 2002, "", NB "L.", CSP_SUFFIX, TXT_CURRENCY_ITL},
	{3, "", 2002, "NLG" NB, "", CSP_PREFIX, TXT_CURRENCY_NLG},
	{12, "", CF_NOEURO, "", NB "Kr", CSP_SUFFIX, TXT_CURRENCY_NOK},
	{6, "", CF_NOEURO, "", NB "zł", CSP_SUFFIX, TXT_CURRENCY_PLN},
	{5, "", CF_NOEURO, "", NB "Lei", CSP_SUFFIX, TXT_CURRENCY_RON},
	{50, "", CF_NOEURO, "", NB "p", CSP_SUFFIX, TXT_CURRENCY_RUR},
	{352, "", 2007, "", NB "SIT", CSP_SUFFIX, TXT_CURRENCY_SIT},
	{13, "", CF_NOEURO, "", NB "Kr", CSP_SUFFIX, TXT_CURRENCY_SEK},
	{3, "", CF_NOEURO, "", NB "TL", CSP_SUFFIX, TXT_CURRENCY_YTL},
	{52, "", 2009, "", NB "Sk", CSP_SUFFIX, TXT_CURRENCY_SKK},
	{4, "", CF_NOEURO, "R$" NB, "", CSP_PREFIX, TXT_CURRENCY_BRL},
	{20, "", CF_NOEURO, "", NB "EEK", CSP_SUFFIX, TXT_CURRENCY_EEK},
	{1, "", CF_NOEURO, "", "", CSP_BOTH, TXT_CURRENCY_CUSTOM},
}};
/* clang-format on */

std::array<CurrencySpec, NUM_CURRENCY> _currency_specs = origin_currency_specs;

// Rows are copied whole from origin_currency_specs, so whatever add-ons changed in them, be it
// rate, symbols or euro year, is lost.
void ResetCurrencies(bool preserve_custom)
{
	// The player's currency is the last row, so a shorter count is enough to spare it: 28 rows, 0
	// to 27, in place of 29.
	const int count = preserve_custom ? CUSTOM_CURRENCY_ID : NUM_CURRENCY;
	std::copy_n(origin_currency_specs.begin(), count, _currency_specs.begin());
}

// Bit i stands for row i of the table in use. The mask has 32 bits, so the table can't grow beyond
// 32 rows without a wider type.
uint32_t GetMaskOfAllowedCurrencies()
{
	// Set beforehand, so the player's own currency can be chosen whatever its row says about the
	// euro.
	uint32_t mask = 1u << CUSTOM_CURRENCY_ID;
	for (int i = 0; i < NUM_CURRENCY; i++) {
		const Year to_euro = _currency_specs[i].to_euro;
		// The marks 0 and 1 must be sorted out before to_euro is compared as a year. A row with
		// 2002 is still allowed in 2001 and gone in 2002; the euro itself appears in 2000.
		const bool allowed =
			to_euro == CF_NOEURO || (to_euro == CF_ISEURO ? _cur_year >= FIRST_EURO_YEAR : _cur_year < to_euro);
		if (allowed) mask |= 1u << i;
	}
	return mask;
}

std::vector<StringID> BuildCurrencyDropdown()
{
	std::vector<StringID> names;
	// Replaced currencies are listed too, which keeps a name's position equal to its row and to
	// its bit in GetMaskOfAllowedCurrencies().
	for (const CurrencySpec &currency : _currency_specs) names.push_back(currency.name);
	return names;
}

uint8_t GetNewgrfCurrencyIdConverted(uint8_t grfcurr_id)
{
	// Indexed by the add-on's number, it gives a row of the currency table: 3 becomes 8, the row
	// of TXT_CURRENCY_DEM, and 18 becomes 2, the euro. Whoever moves rows there must change these
	// numbers as well.
	static constexpr uint8_t KZOPatch_To_QVXDIndex[] = {
		0, 1, 12, 8, 3, 10, 14, 19, 4, 5, 9, 11, 13, 6, 17, 16, 23, 21, 2};
	// Numbers from 19 on pass unchanged and are not checked against NUM_CURRENCY.
	return grfcurr_id < std::size(KZOPatch_To_QVXDIndex) ? KZOPatch_To_QVXDIndex[grfcurr_id] : grfcurr_id;
}
