/*
 * Turns the text of an add-on into tokens and groups these into statements, each with a head and
 * items. ReadStatements runs a Lexer over the text twice, first to find the left margin and then
 * to sort the tokens into Words. Words keeps a place that moves on only past a token that fits, so
 * Fail can name the one that didn't. Strings stay raw in their tokens until StringBytes or
 * EncodeText makes bytes of them.
 */
#include "support/add_on/words.h"

#include <algorithm>
#include <charconv>
#include <cstddef>
#include <functional>
#include <limits>
#include <optional>

#include "base/date_func.h"
#include "base/string_func.h"

namespace add_on {

namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

/** Splits a text into tokens. */
class Lexer {
public:
	explicit Lexer(std::string_view text) : rest(text) {}

	int line = 1;
	int indentation = 0;     ///< of this line
	bool line_begins = true; ///< the next token is the first of its line

	/** Goes to the next token; false at the end. */
	bool Find()
	{
		// Newlines reset the indentation, so just the blanks right before the first token of a
		// line count, a tab as much as a space. Empty lines and comments leave `line_begins` set.
		while (!this->rest.empty()) {
			const char c = this->rest[0];
			if (c == '#') {
				// Stops before the newline, so that the next round counts the line. In a last line
				// without one, find gives npos and min drops all the rest.
				this->rest.remove_prefix(std::min(this->rest.find('\n'), this->rest.size()));
				continue;
			}
			if (c != '\n' && c != ' ' && c != '\t' && c != '\r') return true;
			this->rest.remove_prefix(1);
			if (c == '\n') {
				this->line++;
				this->indentation = 0;
				this->line_begins = true;
			} else if (this->line_begins) {
				this->indentation++;
			}
		}
		return false;
	}

	// Call it only after Find returned true, as it looks at the first character without asking
	// whether there is one.
	Token Read()
	{
		this->line_begins = false;
		const char c = this->rest[0];
		if (c == '"') return this->String();
		// A minus belongs to a number only with a digit right behind it, which leaves "->" to the
		// signs below.
		if (IsDigit(c) || (c == '-' && this->rest.size() > 1 && IsDigit(this->rest[1]))) return this->Number();
		if (IsLetter(c)) {
			const auto end = std::ranges::find_if_not(this->rest, [](char l) { return IsLetter(l) || IsDigit(l); });
			return this->Make(Token::WORD, static_cast<size_t>(end - this->rest.begin()));
		}
		// Dots and > are signs only in these pairs; alone they end in the error below.
		for (std::string_view sign : {"->", "..", ">>"}) {
			if (this->rest.starts_with(sign)) return this->Make(Token::SIGN, sign.size());
		}
		if (std::string_view(":,=()[]*@$&+/%").find(c) == std::string_view::npos)
			throw TextError(this->line, std::string("what does ") + c + " mean?");
		return this->Make(Token::SIGN, 1);
	}

private:
	Token Make(Token::Kind kind, size_t length)
	{
		Token token{.kind = kind, .text = std::string(this->rest.substr(0, length)), .line = this->line};
		this->rest.remove_prefix(length);
		return token;
	}

	Token String()
	{
		size_t end = 1;
		while (end < this->rest.size() && this->rest[end] != '"' && this->rest[end] != '\n') {
			// A backslash takes the next character with it, so \" doesn't end the string. The step
			// of two can pass the end of the text, hence the >= below.
			end += this->rest[end] == '\\' ? 2 : 1;
		}
		if (end >= this->rest.size() || this->rest[end] != '"') throw TextError(this->line, "a string lacks its end");
		Token token = this->Make(Token::STRING, end + 1);
		// Drops the quotes: for "ab" `end` is 3, four characters were taken, and the two from
		// place 1 stay.
		token.text = token.text.substr(1, end - 1);
		return token;
	}

	int64_t Digits(int base)
	{
		int64_t value = 0;
		const auto [end, error] =
			std::from_chars(this->rest.data(), this->rest.data() + this->rest.size(), value, base);
		if (error != std::errc()) throw TextError(this->line, "a number is too large or has no digits");
		this->rest.remove_prefix(static_cast<size_t>(end - this->rest.data()));
		return value;
	}

	/** Whether a sign is next with a digit behind it; takes the sign. */
	bool TakeBeforeDigit(char sign)
	{
		// A sign without a digit behind it stays for the next token, so 5->a is read as 5, -> and
		// a.
		if (this->rest.size() < 2 || this->rest[0] != sign || !IsDigit(this->rest[1])) return false;
		this->rest.remove_prefix(1);
		return true;
	}

	Token Number()
	{
		const std::string_view begin = this->rest;
		Token token{.kind = Token::NUMBER, .line = this->line};
		// Must come before the decimal branch, which would take 0x10 for a size of 0 by 10.
		if (this->rest.starts_with("0x")) {
			this->rest.remove_prefix(2);
			token.number = this->Digits(16);
		} else {
			token.number = this->Digits(10);
			if (this->TakeBeforeDigit('x')) {
				token.kind = Token::SIZE;
				token.height = static_cast<int>(this->Digits(10));
			} else if (this->TakeBeforeDigit('-')) {
				// The number before was the year. Months count from 0 in the game, so 1950-12-31
				// is passed on as 1950, 11 and 31.
				const int64_t month = this->Digits(10);
				if (!this->TakeBeforeDigit('-') || month < 1 || month > 12)
					throw TextError(this->line, "a date looks like 1950-12-31");
				token.kind = Token::DATE;
				token.number = ConvertYMDToDate(
					static_cast<Year>(token.number), static_cast<Month>(month - 1), static_cast<Day>(this->Digits(10)));
			}
		}
		if (!this->rest.empty() && IsLetter(this->rest[0])) throw TextError(this->line, "a number ends in a letter");
		// Keeps the number as it was written, since Fail quotes the text of a token.
		token.text = begin.substr(0, begin.size() - this->rest.size());
		return token;
	}

	std::string_view rest;
};

struct TextCode {
	std::string_view name;
	uint8_t code;
};

constexpr TextCode TEXT_CODES[] = {
	{"newline", 0x0D},
	{"small", 0x0E},
	{"large", 0x0F},
	{"dword", 0x7B}, // signed numbers of four bytes, two and one
	{"short", 0x7C},
	{"byte", 0x7D},
	{"word", 0x7E},
	{"money", 0x7F},
	{"text", 0x80},
	{"date", 0x82},
	{"short_date", 0x83},
	{"speed", 0x84},
	{"drop", 0x85},
	{"rotate", 0x86},
	{"volume", 0x87},
};

/** Reads the backslash at `place`, which goes to the last character read. */
char Escaped(const Token &token, size_t &place)
{
	// The lexer ends no string right behind a lone backslash, so a character follows. For \x0D
	// `place` goes from the backslash to the D, and the caller's loop then steps beyond it.
	place++;
	if (token.text[place] != 'x') return token.text[place];
	int byte = 0;
	const char *digits = token.text.data() + place + 1;
	// Ends at the string's end if that is nearer, so a lone digit fails the check for two.
	const char *end = token.text.data() + std::min(place + 3, token.text.size());
	if (std::from_chars(digits, end, byte, 16).ptr != digits + 2)
		throw TextError(token.line, "a byte in a string looks like \\x0D");
	place += 2;
	return static_cast<char>(byte);
}

uint8_t FindTextCode(const Token &token, std::string_view name)
{
	// Names go first; anything else must be two characters that read as one hexadecimal number, so
	// {7E} gives 0x7E.
	const auto *row = std::ranges::find(TEXT_CODES, name, &TextCode::name);
	if (row != std::end(TEXT_CODES)) return row->code;
	int code = 0;
	const char *end = name.data() + name.size();
	if (name.size() != 2 || std::from_chars(name.data(), end, code, 16).ptr != end)
		throw TextError(token.line, "texts know no code {" + std::string(name) + "}");
	return static_cast<uint8_t>(code);
}

} // namespace

// A string in quotes never matches, even if it spells a keyword.
bool Words::NextIs(std::string_view text) const
{
	return (this->NextIs(Token::WORD) || this->NextIs(Token::SIGN)) && this->tokens[this->next].text == text;
}

bool Words::Has(std::string_view sign) const
{
	return std::ranges::any_of(this->tokens.begin() + static_cast<std::ptrdiff_t>(this->next), this->tokens.end(),
		[&](const Token &token) { return token.kind == Token::SIGN && token.text == sign; });
}

bool Words::Take(std::string_view text)
{
	if (!this->NextIs(text)) return false;
	this->next++;
	return true;
}

void Words::Expect(std::string_view text)
{
	if (!this->Take(text)) this->Fail("expected " + std::string(text));
}

// The reference points into this object's tokens, so it holds only as long as they do and until
// the next Add.
const Token &Words::Take(Token::Kind kind, std::string_view expected)
{
	if (!this->NextIs(kind)) this->Fail("expected " + std::string(expected));
	return this->tokens[this->next++];
}

int64_t Words::Number(int64_t low, int64_t high)
{
	if (!this->NextIs(Token::DATE) && !this->NextIs(Token::NUMBER)) this->Fail("expected a number");
	// Checks the range before moving on, so that Fail names this number and not the one behind it.
	// A date passes as its count of days.
	const int64_t number = this->tokens[this->next].number;
	if (number < low || number > high)
		this->Fail("expected a number from " + std::to_string(low) + " to " + std::to_string(high));
	this->next++;
	return number;
}

uint32_t Words::Bytes(int bytes)
{
	// One byte gives a limit of 256 and takes -128 to 255; the mask turns -1 into 255. Four bytes
	// need the 64 bits here, as the limit is then 2 to the power of 32.
	const int64_t limit = int64_t{1} << (8 * bytes);
	return static_cast<uint32_t>(this->Number(-limit / 2, limit - 1) & (limit - 1));
}

int Words::Named(std::span<const Name> names, std::string_view expected)
{
	if (this->NextIs(Token::NUMBER)) return this->Byte();
	for (const Name &row : names) {
		if (this->Take(row.name)) return row.number;
	}
	this->Fail("expected " + std::string(expected));
}

int Words::Times() { return this->Take("*") ? static_cast<int>(this->Number(0, 0xFFFF)) : 1; }

void Words::MustEnd() const
{
	if (!this->AtEnd()) this->Fail("expected nothing more");
}

void Words::Fail(const std::string &what) const
{
	// With no token left to name, the line is the one where these words began.
	if (this->AtEnd()) throw TextError(this->line, what + " at the end");
	const Token &token = this->tokens[this->next];
	throw TextError(token.line, what + " at " + token.text);
}

std::vector<Statement> ReadStatements(std::string_view text)
{
	// The margin is that of the line furthest left, so a text may be indented as a whole: with
	// lines at 4, 4 and 8 blanks, those at 4 begin statements.
	int margin = std::numeric_limits<int>::max();
	for (Lexer lexer(text); lexer.Find(); lexer.Read()) {
		if (lexer.line_begins) margin = std::min(margin, lexer.indentation);
	}

	std::vector<Statement> statements;
	int depth = 0; // of brackets
	bool in_head = false;
	for (Lexer lexer(text); lexer.Find();) {
		// Asked before Read, which clears the flag. Within brackets a new line begins neither a
		// statement nor an item.
		const bool line_begins = lexer.line_begins && depth == 0;
		Token token = lexer.Read();
		if (line_begins && lexer.indentation == margin) {
			statements.push_back({.head = Words(token.line), .items = {}});
			in_head = true;
		} else if (line_begins) {
			if (statements.empty()) throw TextError(token.line, "the first line stands further right than others");
			statements.back().items.emplace_back(token.line);
			in_head = false;
		}
		Statement &statement = statements.back();
		const char sign = token.kind == Token::SIGN ? token.text[0] : 0;
		if (sign == '[' || sign == '(') depth++;
		if ((sign == ']' || sign == ')') && --depth < 0) throw TextError(token.line, "a bracket was never opened");
		// Only a colon ends a head, and only commas part items, both outside brackets. "a: b, c(d,
		// e)" gives the head a and the items b and c(d, e).
		if (depth == 0 && sign == (in_head ? ':' : ',')) {
			statement.items.emplace_back(token.line);
			in_head = false;
		} else {
			(in_head ? statement.head : statement.items.back()).Add(std::move(token));
		}
	}
	if (depth > 0) throw TextError(statements.back().head.line, "a bracket is never closed");
	// Drops items without words, such as the one that a colon at the end of a line opens before
	// the indented lines. Nobody has taken words yet, so AtEnd means empty here.
	for (Statement &statement : statements) std::erase_if(statement.items, std::mem_fn(&Words::AtEnd));
	return statements;
}

std::string StringBytes(const Token &token)
{
	std::string bytes;
	for (size_t i = 0; i < token.text.size(); i++) {
		bytes += token.text[i] == '\\' ? Escaped(token, i) : token.text[i];
	}
	return bytes;
}

std::string EncodeText(const Token &token)
{
	constexpr WChar UTF8_MARK = 0xDE;
	constexpr WChar CODES = 0xE000; // where UTF-8 texts have them
	const std::string &text = token.text;
	// Looks at the raw text, where an escape like \xC3 is still plain ASCII and doesn't make it
	// UTF-8.
	const bool utf8 = std::ranges::any_of(text, [](char c) { return (c & 0x80) != 0; });
	std::string encoded;
	if (utf8) Utf8Append(encoded, UTF8_MARK);
	for (size_t i = 0; i < text.size(); i++) {
		if (text[i] == '\\') {
			encoded += Escaped(token, i);
		} else if (text[i] == '{') {
			const size_t end = std::min(text.find('}', i), text.size());
			const uint8_t code = FindTextCode(token, std::string_view(text).substr(i + 1, end - i - 1));
			// In UTF-8 a code becomes a character of its own, {7E} being U+E07E; elsewhere it is
			// the single byte 0x7E.
			if (utf8) {
				Utf8Append(encoded, CODES + code);
			} else {
				encoded += static_cast<char>(code);
			}
			i = end;
		} else {
			encoded += text[i];
		}
	}
	return encoded;
}

} // namespace add_on
