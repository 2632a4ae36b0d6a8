/** Numbers, money, bytes and measures as people read them. */
#include "text/numbers.h"

#include <algorithm>

#include "base/money.h"
#include "base/string_func.h"
#include "catalogue/texts/unit.h"
#include "settings/currency.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "text/control_codes.h"
#include "text/language.h"
#include "text/strings_func.h"

namespace {

/** How a measure is counted in one system of units. */
struct Unit {
	// Together with the shift this makes a fraction: a metric speed of 100 gives 100 * 103 >> 6 =
	// 160, and the remainder is cut off.
	uint32_t multiplier;
	uint8_t shift; ///< the value times the multiplier is shifted right by this
	StringID text;
};

/* clang-format off */
/** By measure, and by the setting `locale.units`: imperial, metric, SI. */
constexpr Unit UNITS[][3] = {
	/* VELOCITY     */ {{1, 0, TXT_UNIT_SPEED_IMPERIAL}, {103, 6, TXT_UNIT_SPEED_METRIC}, {1831, 12, TXT_UNIT_SPEED_SI}},
	/* POWER        */ {{1, 0, TXT_UNIT_POWER_IMPERIAL}, {1, 0, TXT_UNIT_POWER_METRIC}, {764, 10, TXT_UNIT_POWER_SI}},
	/* WEIGHT       */ {{1, 0, TXT_UNIT_WEIGHT_LONG_TONNES}, {1, 0, TXT_UNIT_WEIGHT_LONG_TONNES}, {1000, 0, TXT_UNIT_WEIGHT_LONG_KILOGRAMS}},
	/* WEIGHT_SHORT */ {{1, 0, TXT_UNIT_WEIGHT_SHORT_TONNES}, {1, 0, TXT_UNIT_WEIGHT_SHORT_TONNES}, {1000, 0, TXT_UNIT_WEIGHT_SHORT_KILOGRAMS}},
	/* VOLUME       */ {{1000, 0, TXT_UNIT_VOLUME_LONG_LITRES}, {1000, 0, TXT_UNIT_VOLUME_LONG_LITRES}, {1, 0, TXT_UNIT_VOLUME_LONG_CUBIC_METRES}},
	/* VOLUME_SHORT */ {{1000, 0, TXT_UNIT_VOLUME_SHORT_LITRES}, {1000, 0, TXT_UNIT_VOLUME_SHORT_LITRES}, {1, 0, TXT_UNIT_VOLUME_SHORT_CUBIC_METRES}},
	/* FORCE        */ {{1, 0, TXT_UNIT_FORCE}, {1, 0, TXT_UNIT_FORCE}, {1, 0, TXT_UNIT_FORCE}},
};
/* clang-format on */

const Unit &GetUnit(Measure measure)
{
	// A setting above 2 uses the last column, so the index stays inside the row.
	return UNITS[static_cast<int>(measure)][std::min<int>(_settings_game.locale.units, 2)];
}

const CurrencySpec &GetCurrency()
{
	// In the menu the currency comes from the settings for new games, elsewhere from those of the
	// running game.
	const GameSettings &settings = _game_mode == GM_MENU ? _settings_newgame : _settings_game;
	return _currency_specs[std::min<int>(settings.locale.currency, NUM_CURRENCY - 1)];
}

std::string_view GetMoneySeparator(const CurrencySpec &currency)
{
	// The player's choice comes first, then the currency's own separator, then the language's. A
	// choice that is set but empty still counts, so groups can stand without a gap.
	const auto &chosen = _settings_game.locale.digit_group_separator_currency;
	if (chosen.has_value()) return *chosen;
	if (!currency.separator.empty()) return currency.separator;
	return GetCurrentLanguage().currency_separator;
}

// Smaller amounts stay exact even in the short form: 999,999 is written in full, 1,000,000 as
// 1,000 with a "k".
constexpr int64_t THOUSANDS_FROM = 1'000'000;
constexpr int64_t MILLIONS_FROM = 999'999'500; ///< what would be shown as a million thousands

} // namespace

void FormatNumber(std::string &out, int64_t number, std::string_view separator, uint64_t digits)
{
	if (number < 0) out += '-';
	// Negating after the cast keeps the lowest int64_t valid: its magnitude, 2^63, does not fit
	// the signed type.
	const uint64_t magnitude = number < 0 ? 0 - static_cast<uint64_t>(number) : static_cast<uint64_t>(number);
	// Zero starts without figures, so `digits` decides alone: 1 gives a single 0, and 0 gives
	// nothing.
	std::string figures = magnitude == 0 ? "" : std::to_string(magnitude);
	// The cap bounds the padding, since the width may come from a text's parameter. A magnitude
	// has at most 19 figures, so the subtraction cannot wrap.
	if (digits > figures.size()) figures.insert(0, std::min<uint64_t>(digits, 20) - figures.size(), '0');
	for (size_t i = 0; i < figures.size(); i++) {
		out += figures[i];
		// In 1234567 this is 6 after the 1 and 3 after the 4, which gives two separators; after
		// the last figure it is 0.
		const size_t left = figures.size() - 1 - i;
		if (left > 0 && left % 3 == 0) out += separator;
	}
}

void FormatCommaNumber(std::string &out, int64_t number)
{
	const auto &chosen = _settings_game.locale.digit_group_separator;
	FormatNumber(
		out, number, DropControlCodes(chosen.has_value() ? *chosen : GetCurrentLanguage().thousands_separator));
}

void FormatGenericCurrency(std::string &out, int64_t money, bool compact)
{
	const CurrencySpec &currency = GetCurrency();
	int64_t amount = OverflowSafeInt(money) * static_cast<int>(currency.rate);

	const bool negative = amount < 0;
	if (negative) {
		// SCC_PREVIOUS_COLOUR behind the suffix ends this colour; a return between the two would
		// leave the following text red.
		Utf8Append(out, SCC_COLOUR + 3); // red
		out += '-';
		amount = -OverflowSafeInt(amount);
	}

	/* The prefix and suffix of the player's own currency come from outside. */
	if (currency.symbol_pos != CSP_SUFFIX) out += DropControlCodes(currency.prefix);

	const char *scale = "";
	// Millions are tested first because such amounts pass the test for thousands too.
	if (compact && amount >= MILLIONS_FROM) {
		// Close to the maximum there is no room to add the half, so the amount is cut instead of
		// rounded.
		amount = amount > OverflowSafeInt::MAX - 500'000 ? amount / 1'000'000 : (amount + 500'000) / 1'000'000;
		scale = "M";
	} else if (compact && amount >= THOUSANDS_FROM) {
		amount = (amount + 500) / 1000;
		scale = "k";
	}
	FormatNumber(out, amount, DropControlCodes(GetMoneySeparator(currency)));
	out += scale;

	if (currency.symbol_pos != CSP_PREFIX) out += DropControlCodes(currency.suffix);
	if (negative) Utf8Append(out, SCC_PREVIOUS_COLOUR);
}

void FormatBytes(std::string &out, int64_t number)
{
	static constexpr const char *PREFIXES[] = {"", "Ki", "Mi", "Gi", "Ti", "Pi", "Ei"};

	if (number < 1024) {
		out += std::to_string(number) + " B";
		return;
	}
	int prefix = 1;
	// The number stays in 1024ths of its prefix, which yields the decimals: 5000 has whole 4 and
	// rest 904, and 904 * 100 / 1024 is 88.
	for (; number >= 1024 * 1024; prefix++) number /= 1024;

	const auto &chosen = _settings_game.locale.digit_decimal_separator;
	const std::string separator =
		DropControlCodes(chosen.has_value() ? *chosen : GetCurrentLanguage().decimal_separator);
	const int whole = static_cast<int>(number / 1024);
	const int rest = static_cast<int>(number % 1024);
	out += std::to_string(whole);
	if (whole < 10) {
		out += separator + str_fmt("%02i", rest * 100 / 1024);
	} else if (whole < 100) {
		out += separator + std::to_string(rest * 10 / 1024);
	}
	out += std::string(" ") + PREFIXES[prefix] + "B";
}

Measured ConvertMeasure(Measure measure, int32_t value)
{
	const Unit &unit = GetUnit(measure);
	if (measure == Measure::VELOCITY) {
		// A velocity of 160 becomes 100 here, which metric units show as 160 again.
		const int32_t speed = static_cast<int32_t>(int64_t{value} * 10 / 16);
		return {unit.text, ConvertSpeedToDisplaySpeed(static_cast<uint32_t>(speed))};
	}
	return {unit.text, static_cast<uint64_t>(int64_t{value} * unit.multiplier >> unit.shift)};
}

uint32_t ConvertSpeedToDisplaySpeed(uint32_t speed)
{
	const Unit &unit = GetUnit(Measure::VELOCITY);
	return speed * unit.multiplier >> unit.shift;
}

/** The lowest one that is shown so: what is shown and typed again is shown the same. */
uint32_t ConvertDisplaySpeedToSpeed(uint32_t speed)
{
	const Unit &unit = GetUnit(Measure::VELOCITY);
	// Rounding up undoes the cut: metric 160 gives (10240 + 102) / 103 = 100, shown as 160,
	// whereas 99 would show 159.
	return ((speed << unit.shift) + unit.multiplier - 1) / unit.multiplier;
}
