/*
 * Turns a stream of characters into tokens, one for each call of Lex. `current` is a single
 * character of lookahead: a reading method starts at the first character not yet consumed and
 * leaves the one after its token there, so it must be filled before the first Lex. Names, numbers
 * and texts are gathered in the one buffer `text`, which each of them starts afresh, and their
 * values are left in members beside the returned token. Errors go to the callback and don't come
 * back.
 */
#include "script/scrlexer.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "base/log.h"

namespace {

struct Keyword {
	std::string_view text;
	ScrToken token;
};

// Searched in both directions, by text in GetIDType and by token in Tok2Str, so texts and tokens
// must each be unique.
constexpr Keyword KEYWORDS[] = {
	{"while", TOK_WHILE},
	{"do", TOK_DO},
	{"if", TOK_IF},
	{"else", TOK_ELSE},
	{"break", TOK_BREAK},
	{"continue", TOK_CONTINUE},
	{"return", TOK_RETURN},
	{"null", TOK_NULL},
	{"function", TOK_FUNCTION},
	{"local", TOK_LOCAL},
	{"for", TOK_FOR},
	{"foreach", TOK_FOREACH},
	{"in", TOK_IN},
	{"typeof", TOK_TYPEOF},
	{"delegate", TOK_DELEGATE},
	{"delete", TOK_DELETE},
	{"try", TOK_TRY},
	{"catch", TOK_CATCH},
	{"throw", TOK_THROW},
	{"clone", TOK_CLONE},
	{"yield", TOK_YIELD},
	{"resume", TOK_RESUME},
	{"switch", TOK_SWITCH},
	{"case", TOK_CASE},
	{"default", TOK_DEFAULT},
	{"this", TOK_THIS},
	{"parent", TOK_PARENT},
	{"class", TOK_CLASS},
	{"extends", TOK_EXTENDS},
	{"constructor", TOK_CONSTRUCTOR},
	{"instanceof", TOK_INSTANCEOF},
	{"vargc", TOK_VARGC},
	{"vargv", TOK_VARGV},
	{"true", TOK_TRUE},
	{"false", TOK_FALSE},
	{"static", TOK_STATIC},
	{"enum", TOK_ENUM},
	{"const", TOK_CONST},
};

/* Scripts are ASCII outside their texts, whatever the player's locale says. */

constexpr bool IsDigit(char c) { return c >= '0' && c <= '9'; }

constexpr bool IsOctalDigit(char c) { return c >= '0' && c <= '7'; }

/** The value of a hexadecimal digit, or -1. */
constexpr int32_t HexDigit(char c)
{
	if (IsDigit(c)) return c - '0';
	// For 'b' this is 1 + 10 = 11.
	if (c >= 'a' && c <= 'f') return c - 'a' + 10;
	if (c >= 'A' && c <= 'F') return c - 'A' + 10;
	return -1;
}

constexpr bool IsIdentifierStart(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

// Bytes above 0x7F don't count as control characters, whether char is signed or not: they are
// either negative or greater than a space.
constexpr bool IsControl(char c) { return (c > 0 && c < ' ') || c == 0x7F; }

} // namespace

const char *ScrLexer::Tok2Str(int32_t token)
{
	const Keyword *found = std::ranges::find(KEYWORDS, token, [](const Keyword &row) -> int32_t { return row.token; });
	// The caller gets a C string, which works because the texts are literals and so end in a zero.
	// Tokens without a row, such as operators, give null.
	return found == std::end(KEYWORDS) ? nullptr : found->text.data();
}

void ScrLexer::Error(const char *message)
{
	this->on_error(this->error_target, message);
	NOT_REACHED();
}

/* ---- Characters ---- */

void ScrLexer::Next()
{
	constexpr int32_t CHARACTER_DELAY = 8; // with what the compiler makes of it
	_scr_account->Delay(CHARACTER_DELAY);
	const int32_t c = this->reader(this->reader_pointer);
	// The reader returns a wider integer, so that a value that is no byte is noticed before the
	// cast cuts it down.
	if (c > 0xFF) this->Error("Invalid character");
	this->current = static_cast<char>(c);
}

void ScrLexer::Advance()
{
	this->Next();
	this->current_column++;
}

bool ScrLexer::Accept(char wanted)
{
	if (this->current != wanted) return false;
	this->Advance();
	return true;
}

void ScrLexer::Collect(char c)
{
	// Tested before the character is added, so a text may reach the maximum length but not pass
	// it.
	if (this->text.size() >= static_cast<size_t>(SCR_MAX_STRING_LENGTH)) this->Error(SCR_ERROR_STRING_LENGTH);
	this->text.push_back(c);
}

/* ---- Tokens ---- */

int32_t ScrLexer::Found(int32_t token)
{
	this->previous_token = std::exchange(this->current_token, token);
	return token;
}

int32_t ScrLexer::Lex()
{
	// Taken before blanks are skipped, so this is the line on which the previous token ended.
	this->last_token_line = this->current_line;
	for (;;) {
		switch (this->current) {
			// The end is not consumed, so further calls return TOK_END again.
			case '\0': return TOK_END;
			case '\t':
			case '\r':
			case ' ': this->Advance(); continue;
			case '\n':
				this->current_line++;
				// A line break is recorded but not returned. The token after it then finds '\n' in
				// previous_token, which shows that it begins a new line.
				this->Found('\n');
				// Next and not Advance, because the column starts over.
				this->Next();
				this->current_column = 1;
				continue;
			case '/':
				this->Advance();
				if (this->Accept('*')) {
					this->SkipBlockComment();
					continue;
				}
				// Stops in front of the line break, which the switch above then counts and
				// records.
				if (this->current == '/') {
					while (this->current != '\n' && this->current != '\0') this->Advance();
					continue;
				}
				if (this->Accept('=')) return this->Found(TOK_DIV_ASSIGN);
				return this->Found(this->Select('>', TOK_ATTR_CLOSE, '/'));
			default: return this->Found(this->ReadToken());
		}
	}
}

void ScrLexer::SkipBlockComment()
{
	for (;;) {
		switch (this->current) {
			case '\0': this->Error("missing \"*/\" in comment");
			case '*':
				this->Advance();
				if (this->Accept('/')) return;
				continue;
			case '\n': this->current_line++; break;
			default: break;
		}
		this->Advance();
	}
}

/** Reads a token that is neither blank nor comment and doesn't begin with a slash. */
int32_t ScrLexer::ReadToken()
{
	const char first = this->current;
	if (IsDigit(first)) return this->ReadNumber();
	if (IsIdentifierStart(first)) return this->ReadID();
	if (first == '"' || first == '\'') return this->ReadString(first, false);
	if (IsControl(first)) this->Error("unexpected character(control)");

	// Numbers, names and texts above start with their first character still in `current`.
	// Operators have it consumed here, so that the tests below see the second one.
	this->Advance();
	switch (first) {
		case '@':
			// The quote stays in `current`, as ReadString skips the opening delimiter itself.
			if (this->current != '"') this->Error("string expected");
			return this->ReadString('"', true);
		case '=': return this->Select('=', TOK_EQUAL, '=');
		case '<':
			// Each Accept consumes what it matches, so the longest operator wins: ">>>" is taken
			// as one token, not as ">>" and ">".
			if (this->Accept('=')) return TOK_LESS_EQUAL;
			if (this->Accept('-')) return TOK_NEW_SLOT;
			if (this->Accept('<')) return TOK_SHIFT_LEFT;
			return this->Select('/', TOK_ATTR_OPEN, '<');
		case '>':
			if (this->Accept('=')) return TOK_GREATER_EQUAL;
			if (this->Accept('>')) return this->Select('>', TOK_USHIFT_RIGHT, TOK_SHIFT_RIGHT);
			return '>';
		case '!': return this->Select('=', TOK_NOT_EQUAL, '!');
		case '.':
			if (!this->Accept('.')) return '.';
			if (!this->Accept('.')) this->Error("invalid token '..'");
			return TOK_ELLIPSIS;
		case '&': return this->Select('&', TOK_AND, '&');
		case '|': return this->Select('|', TOK_OR, '|');
		case ':': return this->Select(':', TOK_DOUBLE_COLON, ':');
		case '*': return this->Select('=', TOK_MUL_ASSIGN, '*');
		case '%': return this->Select('=', TOK_MOD_ASSIGN, '%');
		case '-':
			if (this->Accept('=')) return TOK_MINUS_ASSIGN;
			return this->Select('-', TOK_DECREMENT, '-');
		case '+':
			if (this->Accept('=')) return TOK_PLUS_ASSIGN;
			return this->Select('+', TOK_INCREMENT, '+');
		// Without the cast to an unsigned byte, 0xE9 could become token -23 instead of 233.
		default: return static_cast<uint8_t>(first);
	}
}

int32_t ScrLexer::ReadID()
{
	this->text.clear();
	do {
		this->Collect(this->current);
		this->Advance();
	} while (IsIdentifierStart(this->current) || IsDigit(this->current));
	this->string_value = {this->text.data(), this->text.size()};
	return GetIDType(this->string_value);
}

/** The keyword's token, or that of a plain name. */
int32_t ScrLexer::GetIDType(std::string_view text)
{
	// The whole word has to match, case included, so "While" is a plain name.
	const Keyword *found = std::ranges::find(KEYWORDS, text, &Keyword::text);
	return found == std::end(KEYWORDS) ? TOK_IDENTIFIER : found->token;
}

/* ---- Numbers ---- */

int32_t ScrLexer::ReadNumber()
{
	this->text.assign(1, this->current);
	this->Advance();
	// A leading zero alone doesn't make a number octal: "017" does, while "0", "0.5" and "08" go
	// on as decimal.
	if (this->text[0] == '0') {
		if (this->Accept('x') || this->Accept('X')) return this->ReadHexadecimal();
		if (IsOctalDigit(this->current)) return this->ReadOctal();
	}

	for (; IsDigit(this->current); this->Advance()) this->Collect(this->current);
	if (this->current == '.' || this->current == 'e' || this->current == 'E') return this->ReadFloat();

	uint32_t value = 0;
	// Unsigned arithmetic wraps without an error when the number is too large: 4294967297 becomes
	// 1.
	for (const char digit : this->text) value = value * 10 + (digit - '0');
	this->integer_value = static_cast<int32_t>(value);
	return TOK_INTEGER;
}

int32_t ScrLexer::ReadHexadecimal()
{
	constexpr int32_t MAX_DIGITS = 8;
	uint32_t value = 0;
	int32_t digits = 0;
	for (; HexDigit(this->current) >= 0; this->Advance()) {
		// Eight digits fill the 32 bits exactly, so 0xFFFFFFFF is accepted and becomes -1. Leading
		// zeros count as digits too.
		if (++digits > MAX_DIGITS) this->Error("too many digits for an Hex number");
		value = value * 16 + HexDigit(this->current);
	}
	this->integer_value = static_cast<int32_t>(value);
	return TOK_INTEGER;
}

int32_t ScrLexer::ReadOctal()
{
	uint32_t value = 0;
	for (; IsOctalDigit(this->current); this->Advance()) value = value * 8 + (this->current - '0');
	// An 8 or 9 after octal digits is refused, so "018" doesn't fall apart into two numbers. "017"
	// gives 1 * 8 + 7 = 15.
	if (IsDigit(this->current)) this->Error("invalid octal number");
	this->integer_value = static_cast<int32_t>(value);
	return TOK_INTEGER;
}

/** Goes on after the digits before the point. Whatever doesn't continue a valid number is dropped. */
int32_t ScrLexer::ReadFloat()
{
	// An exponent is allowed only after a point, and once for each point: "1.5e3" passes, "1e3" is
	// an error. A second point is collected as well, but strtod stops there, so "1.2.3" gives 1.2.
	bool may_have_exponent = false;
	while (IsDigit(this->current) || this->current == '.' || this->current == 'e' || this->current == 'E') {
		const char c = this->current;
		if (c == '.') {
			may_have_exponent = true;
		} else if (!IsDigit(c)) {
			if (!may_have_exponent) this->Error("invalid numeric format");
			may_have_exponent = false;
			this->Collect(c);
			this->Advance();
			if (this->current == '+' || this->current == '-') {
				this->Collect(this->current);
				this->Advance();
			}
			if (!IsDigit(this->current)) this->Error("exponent expected");
		}
		// After an exponent's letter and sign, this takes its first digit, which the check above
		// has made sure of.
		this->Collect(this->current);
		this->Advance();
	}
	// strtod needs a terminated string, and the buffer has no zero of its own.
	this->Collect('\0');
	this->float_value = static_cast<float>(std::strtod(this->text.data(), nullptr));
	return TOK_FLOAT;
}

/* ---- Texts ---- */

int32_t ScrLexer::ReadString(char delimiter, bool verbatim)
{
	this->text.clear();
	this->Advance();
	if (this->current == '\0') this->Error("error parsing the string");
	for (;;) {
		if (this->current == delimiter) {
			this->Advance();
			// The first quote is consumed by now. If another follows in a verbatim text, it is
			// collected below as an ordinary character, so @"a""b" holds a"b.
			if (!verbatim || this->current != delimiter) break;
			/* Two in a row stand for one. */
		}
		if (this->current == '\0') this->Error("unfinished string");
		if (this->current == '\n') {
			if (!verbatim) this->Error("newline in a constant");
			// Verbatim texts may span lines, and the break itself becomes part of the text.
			this->current_line++;
		}
		if (this->current == '\\' && !verbatim) {
			this->Advance();
			this->Collect(this->ReadEscape());
			// Skips the delimiter test for the escaped character, so \" doesn't end the text.
			continue;
		}
		this->Collect(this->current);
		this->Advance();
	}

	if (delimiter == '\'') {
		if (this->text.empty()) this->Error("empty constant");
		// Counts bytes, so a character encoded in several bytes is too long.
		if (this->text.size() > 1) this->Error("constant too long");
		// The signed type gives the same result whether or not char is signed: '\xFF' is -1.
		this->integer_value = static_cast<signed char>(this->text[0]);
		return TOK_INTEGER;
	}
	// Passed with its length, as the escape \0 may put a zero in the middle of the text.
	this->string_value = {this->text.data(), this->text.size()};
	return TOK_STRING_LITERAL;
}

/** Reads what follows a backslash. */
char ScrLexer::ReadEscape()
{
	const char c = this->current;
	if (c == '\0') this->Error("unfinished string");
	this->Advance();
	switch (c) {
		case 't': return '\t';
		case 'a': return '\a';
		case 'b': return '\b';
		case 'n': return '\n';
		case 'r': return '\r';
		case 'v': return '\v';
		case 'f': return '\f';
		case '0': return '\0';
		case '\\':
		case '"':
		case '\'': return c;
		case 'x': {
			constexpr int32_t MAX_DIGITS = 4;
			if (HexDigit(this->current) < 0) this->Error("hexadecimal number expected");
			uint32_t value = 0;
			// Takes up to four digits but keeps only the low byte: \x41 is 'A', while \x1234 gives
			// 0x34. A hexadecimal digit that follows is swallowed too, so \x41B gives 0x1B.
			for (int32_t i = 0; i < MAX_DIGITS && HexDigit(this->current) >= 0; i++, this->Advance()) {
				value = value * 16 + HexDigit(this->current);
			}
			return static_cast<char>(value);
		}
		default: this->Error("unrecognised escaper char");
	}
}
