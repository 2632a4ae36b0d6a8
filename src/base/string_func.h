/**
 * Texts: formatting, UTF-8, and the gate that every text from outside passes.
 *
 * All texts are UTF-8. The program's own control codes (colours, positions, pictures) are characters from U+E000 on; a
 * text from outside never brings them in, because `str_validate` takes them out.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "base/log.h"

/** A character by its Unicode number. */
using WChar = char32_t;

/** Which typed characters an input takes. */
enum CharSetFilter : uint8_t {
	CS_ALPHANUMERAL,  ///< any printable character
	CS_NUMERAL,       ///< digits
	CS_NUMERAL_SPACE, ///< digits and space
	CS_ALPHA,         ///< any printable character but digits
};

/** What `str_validate` does with characters that a text may not hold. */
enum StringValidation : uint8_t {
	SVS_NONE = 0,
	SVS_ALLOW_NEWLINE = 1 << 0, ///< line feeds stay; the carriage return before one goes
	SVS_IGNORE = 1 << 1,        ///< drop what is not allowed in place of writing '?'
};

/** A formatted text, cut to 4095 bytes. */
std::string str_fmt(const char *format, ...) PRINTF_LIKE(1, 2);

/** Decodes the character at the start of `s`, which must not be empty; a malformed one is '?', one byte long. */
size_t Utf8Decode(WChar *c, std::string_view s);

/** Appends a character; above U+10FFFF it is '?'. */
void Utf8Append(std::string &text, WChar c);

/** The bytes that a character takes, told by its first byte; 0 when no character begins with that byte. */
size_t Utf8EncodedCharLen(char lead);

/** Cuts a text to less than `maxlen` bytes without splitting a character. */
void Utf8TrimString(std::string &text, size_t maxlen);

/** Visits the characters of a text: for (WChar c : Utf8View(text)). */
class Utf8View {
public:
	explicit Utf8View(std::string_view text) : text(text) {}

	class Iterator {
	public:
		explicit Iterator(std::string_view rest) : rest(rest) { this->Read(); }
		WChar operator*() const { return this->c; }
		Iterator &operator++()
		{
			this->rest.remove_prefix(this->length);
			this->Read();
			return *this;
		}
		bool operator!=(const Iterator &other) const { return this->rest.size() != other.rest.size(); }

	private:
		void Read() { this->length = this->rest.empty() ? 0 : Utf8Decode(&this->c, this->rest); }

		std::string_view rest;
		WChar c = 0;
		size_t length = 0;
	};

	Iterator begin() const { return Iterator(this->text); }
	Iterator end() const { return Iterator(this->text.substr(this->text.size())); }

private:
	std::string_view text;
};

/** Whether a character can be seen: not a control character, not one of the program's control codes. */
constexpr bool IsPrintable(WChar c) { return c >= 0x20 && (c < 0xE000 || c > 0xE1FF); }

/** Whether a typed character passes an input's filter. */
bool IsValidChar(WChar key, CharSetFilter filter);

/**
 * The gate for every text that comes from outside: names, files, packets, scripts.
 * What comes out is valid UTF-8 and holds no control characters, control codes or picture characters.
 */
std::string str_validate(std::string_view text, StringValidation settings = SVS_NONE);

/** A text without its colour codes. */
std::string str_strip_colours(std::string_view text);

/** Lowers the ASCII letters of a text. */
void strtolower(std::string &text);

/** Compares without regard to the case of ASCII letters; negative, 0 or positive. */
int StrCompareIgnoreCase(std::string_view a, std::string_view b);
bool StrEqualsIgnoreCase(std::string_view a, std::string_view b);

/** A checksum as 32 upper-case hexadecimal digits. */
std::string md5sumToString(std::span<const uint8_t, 16> md5sum);
