/**
 * Values of settings as numbers and as texts of the configuration file.
 */
#include "settings/setting_value.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstring>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/math_func.h"
#include "base/string_func.h"

namespace {

// Moves the values of settings between memory, plain numbers and the texts of the configuration
// file, led by the type, kind, limits and names in a row. `string_to_val` turns a text into a
// number without storing it, `Write_ValidateSetting` brings a number within the limits and stores
// it, and `FormatSetting` goes the other way; `load_intlist` and `WriteSettingText` store lists
// and texts directly. Numbers pass through `ReadAs` and `WriteAs`, which copy bytes with `memcpy`,
// so the untyped address is never read through a pointer of another type. Nothing here keeps state
// between calls.
template <typename T>
int64_t ReadAs(const void *variable)
{
	T value;
	std::memcpy(&value, variable, sizeof(value));
	return value;
}

// The cast keeps only the low bytes of a number that is too large for `T`, so a caller that wants
// limits applies them first.
template <typename T>
void WriteAs(void *variable, int64_t number)
{
	const T value = static_cast<T>(number);
	std::memcpy(variable, &value, sizeof(value));
}

// 64 bits hold the range of each signed and unsigned type here, so a `U32` of 4294967295 does not
// turn into -1. A type that is no number gives 0.
int64_t ReadNumber(const void *variable, VarType type)
{
	switch (type) {
		case VarType::BOOL: return ReadAs<bool>(variable);
		case VarType::I8: return ReadAs<int8_t>(variable);
		case VarType::U8: return ReadAs<uint8_t>(variable);
		case VarType::I16: return ReadAs<int16_t>(variable);
		case VarType::U16: return ReadAs<uint16_t>(variable);
		case VarType::I32: return ReadAs<int32_t>(variable);
		case VarType::U32: return ReadAs<uint32_t>(variable);
		default: return 0;
	}
}

void WriteNumber(void *variable, VarType type, int64_t value)
{
	switch (type) {
		case VarType::BOOL: WriteAs<bool>(variable, value != 0); break;
		case VarType::I8: WriteAs<int8_t>(variable, value); break;
		case VarType::U8: WriteAs<uint8_t>(variable, value); break;
		case VarType::I16: WriteAs<int16_t>(variable, value); break;
		case VarType::U16: WriteAs<uint16_t>(variable, value); break;
		case VarType::I32: WriteAs<int32_t>(variable, value); break;
		case VarType::U32: WriteAs<uint32_t>(variable, value); break;
		default: break;
	}
}

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

/** The entry of a list of choices; nothing behind its end. */
std::optional<std::string_view> ChoiceName(std::string_view choices, int64_t index)
{
	// Drops one name and its bar per step: index 2 of "long|short|iso" leaves "iso".
	for (; index > 0; index--) {
		const size_t bar = choices.find('|');
		if (bar == std::string_view::npos) return std::nullopt;
		choices.remove_prefix(bar + 1);
	}
	return choices.substr(0, choices.find('|'));
}

/**
 * The position of a name in a list such as "left|right"; a name that begins with a digit is the number itself.
 * -1 for an unknown name.
 */
int64_t lookup_oneofmany(std::string_view choices, std::string_view name)
{
	// The first character is a digit, so `ParseNumber` has a result to dereference. The number is
	// not compared with the length of the list.
	if (!name.empty() && IsDigit(name[0])) return *ParseNumber(name);

	int64_t index = 0;
	while (true) {
		const size_t bar = choices.find('|');
		if (choices.substr(0, bar) == name) return index;
		if (bar == std::string_view::npos) return -1;
		choices.remove_prefix(bar + 1);
		index++;
	}
}

/** The bits that a text such as "SHOW_SIGNS|FULL_DETAIL" names, or nothing when it has an unknown name. */
std::optional<uint32_t> ParseSet(std::string_view choices, std::string_view text)
{
	constexpr std::string_view SEPARATORS = " \t|";
	uint32_t bits = 0;
	for (size_t start = text.find_first_not_of(SEPARATORS); start != std::string_view::npos;) {
		// No separator follows the last name; the `npos` found then becomes the end of the text.
		const size_t end = std::min(text.find_first_of(SEPARATORS, start), text.size());
		const int64_t bit = lookup_oneofmany(choices, text.substr(start, end - start));
		// One unknown name, or a bit that 32 bits cannot hold, makes the whole text invalid
		// instead of losing a part of it.
		if (bit < 0 || bit > 31) return std::nullopt;
		SetBit(bits, static_cast<uint8_t>(bit));
		start = text.find_first_not_of(SEPARATORS, end);
	}
	return bits;
}

std::string FormatSet(std::string_view choices, uint32_t bits)
{
	std::string text;
	for (uint8_t bit : SetBits(bits)) {
		const std::string_view name = ChoiceName(choices, bit).value_or("");
		if (!text.empty()) text += '|';
		// A bit without a name is written as its number, which `lookup_oneofmany` reads back as
		// the same bit.
		text += name.empty() ? std::to_string(bit) : std::string(name);
	}
	return text;
}

std::string FormatList(const void *array, const SettingDesc &row)
{
	std::string text;
	for (int i = 0; i < row.length; i++) {
		if (i > 0) text += ',';
		text += std::to_string(ReadNumber(static_cast<const char *>(array) + i * VarTypeSize(row.type), row.type));
	}
	return text;
}

} // namespace

int64_t ReadSetting(const void *variable, const SettingDesc &row) { return ReadNumber(variable, row.type); }

void Write_ValidateSetting(void *variable, const SettingDesc &row, int32_t value)
{
	if (!row.IsNumeric()) return;

	int64_t number = value;
	// Sets of bits have no range, and 0 may lie below the minimum where it means "off". With
	// limits of 5 and 800 and that flag, 3 becomes 5, 900 becomes 800 and 0 stays 0.
	if (row.kind != SK_MANY_OF_MANY && !(value == 0 && (row.flags & SF_ZERO_DISABLES) != 0)) {
		// Large values of a `U32` arrive as negative numbers: 4294967295 comes as -1 and is
		// restored here, before the limits would turn it into the minimum.
		if (row.type == VarType::U32) number = static_cast<uint32_t>(value);
		number = Clamp<int64_t>(number, row.minimum, row.maximum);
	}
	WriteNumber(variable, row.type, number);
}

// The view points into the variable itself, so it must not be used after the text has changed.
std::optional<std::string_view> ReadSettingText(const void *variable, const SettingDesc &row)
{
	if (row.type != VarType::OPTIONAL_TEXT) return *static_cast<const std::string *>(variable);
	return *static_cast<const std::optional<std::string> *>(variable);
}

void WriteSettingText(void *variable, const SettingDesc &row, std::optional<std::string_view> text)
{
	std::string value(text.value_or(""));
	// Length 0 means any length, and 1 is what a row has that names none, such as one for a
	// `CHARACTER`; neither is cut here.
	if (row.length > 1) Utf8TrimString(value, row.length);
	if (row.type == VarType::CHARACTER && !value.empty()) {
		// Keeps the first UTF-8 character with all of its bytes, and at least one byte whatever
		// length is reported.
		value.resize(std::min(value.size(), std::max<size_t>(Utf8EncodedCharLen(value[0]), 1)));
	}

	if (row.type != VarType::OPTIONAL_TEXT) {
		*static_cast<std::string *>(variable) = std::move(value);
	} else if (text.has_value()) {
		*static_cast<std::optional<std::string> *>(variable) = std::move(value);
	} else {
		static_cast<std::optional<std::string> *>(variable)->reset();
	}
}

std::optional<int64_t> ParseNumber(std::string_view text, size_t *end)
{
	size_t pos = std::min(text.find_first_not_of(" \t"), text.size());
	const bool negative = pos < text.size() && text[pos] == '-';
	if (pos < text.size() && (text[pos] == '-' || text[pos] == '+')) pos++;
	if (pos == text.size() || !IsDigit(text[pos])) return std::nullopt;

	int base = 10;
	// A leading 0 means octal, as in C: "010" is 8, and "08" ends after the 0. "0x" counts only
	// with a hexadecimal digit behind it; otherwise the 0 alone is read.
	if (text[pos] == '0') {
		const bool hexadecimal = pos + 2 < text.size() && (text[pos + 1] | 0x20) == 'x' &&
								 isxdigit(static_cast<unsigned char>(text[pos + 2]));
		base = hexadecimal ? 16 : 8;
		if (hexadecimal) pos += 2;
	}

	int64_t value = 0;
	const auto [stop, error] = std::from_chars(text.data() + pos, text.data() + text.size(), value, base);
	// `from_chars` leaves the value untouched when it overflows, so the largest number stands in
	// and callers can clamp it.
	if (error == std::errc::result_out_of_range) value = INT64_MAX;
	if (end != nullptr) *end = static_cast<size_t>(stop - text.data());
	return negative ? -value : value;
}

int32_t string_to_val(const SettingDesc &row, std::string_view text)
{
	const std::string shown(text);
	switch (row.kind) {
		case SK_NUMBER: {
			size_t end = 0;
			// `end` stays 0 when there is no number, so "abc" is reported and gives 0, while an
			// empty text gives 0 without a report.
			const int64_t value = ParseNumber(text, &end).value_or(0);
			if (end != text.size()) ShowInfoF("ini: trailing characters at end of setting '%s'", row.key);
			if (row.type == VarType::U32)
				return static_cast<int32_t>(static_cast<uint32_t>(Clamp<int64_t>(value, INT32_MIN, UINT32_MAX)));
			return ClampToI32(value);
		}

		case SK_BOOL:
			if (text == "true" || text == "on" || text == "1") return 1;
			if (text == "false" || text == "off" || text == "0") return 0;
			ShowInfoF("ini: invalid setting value '%s' for '%s'", shown.c_str(), row.key);
			return 0;

		case SK_ONE_OF_MANY: {
			int64_t value = lookup_oneofmany(row.choices, text);
			// Names of older files are tried only after the current ones have failed.
			if (value < 0 && row.convert != nullptr) value = row.convert(text);
			if (value >= 0) return ClampToI32(value);
			break;
		}

		case SK_MANY_OF_MANY:
			if (const std::optional<uint32_t> bits = ParseSet(row.choices, text)) return static_cast<int32_t>(*bits);
			break;

		default: return 0;
	}

	ShowInfoF("ini: invalid value '%s' for '%s'", shown.c_str(), row.key);
	return 0;
}

bool load_intlist(std::string_view text, void *array, int count, VarType type)
{
	// Numbers are gathered here first, so that a text found wrong halfway leaves the array as it
	// was. A list can have 64 numbers at most.
	std::array<int64_t, 64> values{};
	int found = 0;
	while (!text.empty()) {
		size_t end = 0;
		const std::optional<int64_t> value = ParseNumber(text, &end);
		if (!value.has_value() || found == static_cast<int>(values.size())) return false;
		if (end < text.size() && text[end] != ',' && text[end] != ' ') return false;
		values[found++] = *value;
		if (text.substr(end) == ",") return false; // the next number is missing
		text.remove_prefix(std::min(end + 1, text.size()));
	}
	if (found != count) return false;

	for (int i = 0; i < count; i++) WriteNumber(static_cast<char *>(array) + i * VarTypeSize(type), type, values[i]);
	return true;
}

std::string FormatSetting(const void *variable, const SettingDesc &row)
{
	switch (row.kind) {
		case SK_NUMBER: return std::to_string(ReadSetting(variable, row));
		case SK_BOOL: return ReadSetting(variable, row) != 0 ? "true" : "false";
		case SK_ONE_OF_MANY: {
			const int64_t value = ReadSetting(variable, row);
			const std::optional<std::string_view> name = ChoiceName(row.choices, value);
			// Digits stand in for a value behind the last name, and are read back as that value.
			return name.has_value() ? std::string(*name) : std::to_string(value);
		}
		case SK_MANY_OF_MANY: return FormatSet(row.choices, static_cast<uint32_t>(ReadSetting(variable, row)));
		case SK_INT_LIST: return FormatList(variable, row);
		case SK_STRING: return std::string(ReadSettingText(variable, row).value_or(""));
	}
	NOT_REACHED();
}

// The positions agree with those in `LANDSCAPES`: "desert" gives 2, as "tropic" does there.
int32_t ConvertLandscape(std::string_view name)
{
	return static_cast<int32_t>(lookup_oneofmany("normal|hilly|desert|candy", name));
}
