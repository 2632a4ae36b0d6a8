/**
 * Texts: formatting, UTF-8, and the gate that every text from outside passes.
 */
#include "base/string_func.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace {

constexpr size_t FORMAT_BUFFER = 4096; ///< a formatted text is shorter than this

constexpr WChar SCC_SETX = 0xE000;  ///< control code followed by one byte
constexpr WChar SCC_SETXY = 0xE001; ///< control code followed by two bytes
constexpr WChar SCC_FIRST_COLOUR = 0xE033;
constexpr WChar SCC_LAST_COLOUR = 0xE043;
constexpr WChar FIRST_SPRITE_CHAR = 0xE200;
constexpr WChar LAST_SPRITE_CHAR = 0xE2FF;

bool IsContinuation(char c) { return (static_cast<uint8_t>(c) & 0xC0) == 0x80; }

char ToLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }

} // namespace

std::string str_fmt(const char *format, ...)
{
	char buffer[FORMAT_BUFFER];
	va_list arguments;
	va_start(arguments, format);
	const int length = std::vsnprintf(buffer, sizeof(buffer), format, arguments);
	va_end(arguments);
	// vsnprintf returns the length that the whole text would have had, so a cut text needs the
	// minimum: 5000 becomes 4095. A negative result means failure and gives an empty text.
	return length < 0 ? std::string() : std::string(buffer, std::min<size_t>(length, sizeof(buffer) - 1));
}

size_t Utf8EncodedCharLen(char lead)
{
	const uint8_t byte = static_cast<uint8_t>(lead);
	if (byte < 0x80) return 1;
	if ((byte & 0xE0) == 0xC0) return 2;
	if ((byte & 0xF0) == 0xE0) return 3;
	if ((byte & 0xF8) == 0xF0) return 4;
	return 0;
}

size_t Utf8Decode(WChar *c, std::string_view s)
{
	static constexpr WChar LOWEST[] = {0, 0, 0x80, 0x800, 0x10000}; // below it the form is longer than needed

	const size_t length = Utf8EncodedCharLen(s[0]);
	if (length == 1) {
		*c = static_cast<uint8_t>(s[0]);
		return 1;
	}

	*c = '?';
	// From here on each early return leaves the '?' set above and a length of 1, so a caller moves
	// on by one byte and tries again there.
	if (length == 0 || length > s.size()) return 1;

	// The shift leaves the lead byte's own bits, 0x0F for a form of three bytes. E2 82 AC gives
	// 0x02, then 0x82, then 0x20AC.
	WChar value = static_cast<uint8_t>(s[0]) & (0x7F >> length);
	for (size_t i = 1; i < length; i++) {
		if (!IsContinuation(s[i])) return 1;
		value = value << 6 | (static_cast<uint8_t>(s[i]) & 0x3F);
	}
	// C0 80 would decode to 0 and is refused here, so a zero in a longer form cannot end a text
	// early in str_validate.
	if (value < LOWEST[length] || value > 0x10FFFF) return 1;
	*c = value;
	return length;
}

void Utf8Append(std::string &text, WChar c)
{
	if (c < 0x80) {
		text += static_cast<char>(c);
	} else if (c < 0x800) {
		text += static_cast<char>(0xC0 | c >> 6);
		text += static_cast<char>(0x80 | (c & 0x3F));
	} else if (c < 0x10000) {
		text += static_cast<char>(0xE0 | c >> 12);
		text += static_cast<char>(0x80 | (c >> 6 & 0x3F));
		text += static_cast<char>(0x80 | (c & 0x3F));
	} else if (c <= 0x10FFFF) {
		text += static_cast<char>(0xF0 | c >> 18);
		text += static_cast<char>(0x80 | (c >> 12 & 0x3F));
		text += static_cast<char>(0x80 | (c >> 6 & 0x3F));
		text += static_cast<char>(0x80 | (c & 0x3F));
	} else {
		text += '?';
	}
}

void Utf8TrimString(std::string &text, size_t maxlen)
{
	size_t kept = 0;
	while (kept < text.size()) {
		const size_t length = std::max<size_t>(1, Utf8EncodedCharLen(text[kept]));
		// Reaching maxlen exactly also stops: with 5, "abcdef" keeps 4 bytes. A last character
		// whose bytes run past the end of the text is dropped.
		if (kept + length >= maxlen || kept + length > text.size()) break;
		kept += length;
	}
	text.resize(kept);
}

bool IsValidChar(WChar key, CharSetFilter filter)
{
	const bool digit = key >= '0' && key <= '9';
	switch (filter) {
		case CS_ALPHANUMERAL: return IsPrintable(key);
		case CS_NUMERAL: return digit;
		case CS_NUMERAL_SPACE: return digit || key == ' ';
		case CS_ALPHA: return IsPrintable(key) && !digit;
	}
	return false;
}

std::string str_validate(std::string_view text, StringValidation settings)
{
	std::string clean;
	clean.reserve(text.size());
	while (!text.empty()) {
		WChar c;
		size_t length = Utf8Decode(&c, text);
		if (c == '\0') break;

		const bool sprite = c >= FIRST_SPRITE_CHAR && c <= LAST_SPRITE_CHAR;
		// Utf8Decode reports a bad byte as '?', which is printable; the first byte tells it from a
		// real '?'. Without this test the bad byte itself would be copied.
		const bool malformed = c == '?' && text[0] != '?';
		if (IsPrintable(c) && !sprite && !malformed) {
			clean.append(text.substr(0, length));
		} else if (c == '\n' && (settings & SVS_ALLOW_NEWLINE)) {
			clean += '\n';
		} else if (c == '\r' && (settings & SVS_ALLOW_NEWLINE) && text.size() > 1 && text[1] == '\n') {
			/* The line feed behind it says it all. */
		} else {
			if (!(settings & SVS_IGNORE)) clean += '?';
			// The bytes behind these codes are arguments, not characters; left in, they would be
			// read as text.
			if (c == SCC_SETX) length += 1;
			if (c == SCC_SETXY) length += 2;
		}
		// A text may end before its arguments do, and remove_prefix must not go past the end.
		text.remove_prefix(std::min(length, text.size()));
	}
	return clean;
}

std::string str_strip_colours(std::string_view text)
{
	std::string plain;
	plain.reserve(text.size());
	while (!text.empty()) {
		WChar c;
		const size_t length = Utf8Decode(&c, text);
		if (c < SCC_FIRST_COLOUR || c > SCC_LAST_COLOUR) plain.append(text.substr(0, length));
		text.remove_prefix(length);
	}
	return plain;
}

void strtolower(std::string &text) { std::transform(text.begin(), text.end(), text.begin(), ToLower); }

int StrCompareIgnoreCase(std::string_view a, std::string_view b)
{
	const size_t common = std::min(a.size(), b.size());
	for (size_t i = 0; i < common; i++) {
		// Unsigned, so that bytes from 0x80 on sort after ASCII whether or not char is signed.
		const int difference = static_cast<uint8_t>(ToLower(a[i])) - static_cast<uint8_t>(ToLower(b[i]));
		if (difference != 0) return difference;
	}
	// All common bytes agree, so the shorter text comes first: "ab" against "ABC" gives -1.
	return static_cast<int>(a.size() > b.size()) - static_cast<int>(a.size() < b.size());
}

bool StrEqualsIgnoreCase(std::string_view a, std::string_view b)
{
	return a.size() == b.size() && StrCompareIgnoreCase(a, b) == 0;
}

std::string md5sumToString(std::span<const uint8_t, 16> md5sum)
{
	std::string text;
	for (uint8_t byte : md5sum) text += str_fmt("%02X", byte);
	return text;
}
