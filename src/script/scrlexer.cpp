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
	if (c >= 'a' && c <= 'f') return c - 'a' + 10;
	if (c >= 'A' && c <= 'F') return c - 'A' + 10;
	return -1;
}

constexpr bool IsIdentifierStart(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

constexpr bool IsControl(char c) { return (c > 0 && c < ' ') || c == 0x7F; }

} // namespace

const char *ScrLexer::Tok2Str(int32_t token)
{
	const Keyword *found = std::ranges::find(KEYWORDS, token, [](const Keyword &row) -> int32_t { return row.token; });
	return found == std::end(KEYWORDS) ? nullptr : found->text.data();
}

void ScrLexer::Error(const char *message)
{
	_error(_error_target, message);
	NOT_REACHED();
}

/* ---- Characters ---- */

void ScrLexer::Next()
{
	constexpr int32_t CHARACTER_DELAY = 8; // with what the compiler makes of it
	_scr_account->Delay(CHARACTER_DELAY);
	const int32_t c = _reader(_reader_pointer);
	if (c > 0xFF) Error("Invalid character");
	_current = static_cast<char>(c);
}

void ScrLexer::Advance()
{
	Next();
	_current_column++;
}

bool ScrLexer::Accept(char wanted)
{
	if (_current != wanted) return false;
	Advance();
	return true;
}

void ScrLexer::Collect(char c)
{
	if (_text.size() >= static_cast<size_t>(SCR_MAX_STRING_LENGTH)) Error(SCR_ERROR_STRING_LENGTH);
	_text.push_back(c);
}

/* ---- Tokens ---- */

int32_t ScrLexer::Found(int32_t token)
{
	_previous_token = std::exchange(_current_token, token);
	return token;
}

int32_t ScrLexer::Lex()
{
	_last_token_line = _current_line;
	for (;;) {
		switch (_current) {
			case '\0': return TOK_END;
			case '\t':
			case '\r':
			case ' ': Advance(); continue;
			case '\n':
				_current_line++;
				Found('\n');
				Next();
				_current_column = 1;
				continue;
			case '/':
				Advance();
				if (Accept('*')) {
					SkipBlockComment();
					continue;
				}
				if (_current == '/') {
					while (_current != '\n' && _current != '\0') Advance();
					continue;
				}
				if (Accept('=')) return Found(TOK_DIV_ASSIGN);
				return Found(Select('>', TOK_ATTR_CLOSE, '/'));
			default: return Found(ReadToken());
		}
	}
}

void ScrLexer::SkipBlockComment()
{
	for (;;) {
		switch (_current) {
			case '\0': Error("missing \"*/\" in comment");
			case '*':
				Advance();
				if (Accept('/')) return;
				continue;
			case '\n': _current_line++; break;
			default: break;
		}
		Advance();
	}
}

/** Reads a token that is neither blank nor comment and doesn't begin with a slash. */
int32_t ScrLexer::ReadToken()
{
	const char first = _current;
	if (IsDigit(first)) return ReadNumber();
	if (IsIdentifierStart(first)) return ReadID();
	if (first == '"' || first == '\'') return ReadString(first, false);
	if (IsControl(first)) Error("unexpected character(control)");

	Advance();
	switch (first) {
		case '@':
			if (_current != '"') Error("string expected");
			return ReadString('"', true);
		case '=': return Select('=', TOK_EQUAL, '=');
		case '<':
			if (Accept('=')) return TOK_LESS_EQUAL;
			if (Accept('-')) return TOK_NEW_SLOT;
			if (Accept('<')) return TOK_SHIFT_LEFT;
			return Select('/', TOK_ATTR_OPEN, '<');
		case '>':
			if (Accept('=')) return TOK_GREATER_EQUAL;
			if (Accept('>')) return Select('>', TOK_USHIFT_RIGHT, TOK_SHIFT_RIGHT);
			return '>';
		case '!': return Select('=', TOK_NOT_EQUAL, '!');
		case '.':
			if (!Accept('.')) return '.';
			if (!Accept('.')) Error("invalid token '..'");
			return TOK_ELLIPSIS;
		case '&': return Select('&', TOK_AND, '&');
		case '|': return Select('|', TOK_OR, '|');
		case ':': return Select(':', TOK_DOUBLE_COLON, ':');
		case '*': return Select('=', TOK_MUL_ASSIGN, '*');
		case '%': return Select('=', TOK_MOD_ASSIGN, '%');
		case '-':
			if (Accept('=')) return TOK_MINUS_ASSIGN;
			return Select('-', TOK_DECREMENT, '-');
		case '+':
			if (Accept('=')) return TOK_PLUS_ASSIGN;
			return Select('+', TOK_INCREMENT, '+');
		default: return static_cast<uint8_t>(first);
	}
}

int32_t ScrLexer::ReadID()
{
	_text.clear();
	do {
		Collect(_current);
		Advance();
	} while (IsIdentifierStart(_current) || IsDigit(_current));
	_string_value = {_text.data(), _text.size()};
	return GetIDType(_string_value);
}

/** The keyword's token, or that of a plain name. */
int32_t ScrLexer::GetIDType(std::string_view text)
{
	const Keyword *found = std::ranges::find(KEYWORDS, text, &Keyword::text);
	return found == std::end(KEYWORDS) ? TOK_IDENTIFIER : found->token;
}

/* ---- Numbers ---- */

int32_t ScrLexer::ReadNumber()
{
	_text.assign(1, _current);
	Advance();
	if (_text[0] == '0') {
		if (Accept('x') || Accept('X')) return ReadHexadecimal();
		if (IsOctalDigit(_current)) return ReadOctal();
	}

	for (; IsDigit(_current); Advance()) Collect(_current);
	if (_current == '.' || _current == 'e' || _current == 'E') return ReadFloat();

	uint32_t value = 0;
	for (const char digit : _text) value = value * 10 + (digit - '0');
	_integer_value = static_cast<int32_t>(value);
	return TOK_INTEGER;
}

int32_t ScrLexer::ReadHexadecimal()
{
	constexpr int32_t MAX_DIGITS = 8;
	uint32_t value = 0;
	int32_t digits = 0;
	for (; HexDigit(_current) >= 0; Advance()) {
		if (++digits > MAX_DIGITS) Error("too many digits for an Hex number");
		value = value * 16 + HexDigit(_current);
	}
	_integer_value = static_cast<int32_t>(value);
	return TOK_INTEGER;
}

int32_t ScrLexer::ReadOctal()
{
	uint32_t value = 0;
	for (; IsOctalDigit(_current); Advance()) value = value * 8 + (_current - '0');
	if (IsDigit(_current)) Error("invalid octal number");
	_integer_value = static_cast<int32_t>(value);
	return TOK_INTEGER;
}

/** Goes on after the digits before the point. Whatever doesn't continue a valid number is dropped. */
int32_t ScrLexer::ReadFloat()
{
	bool may_have_exponent = false;
	while (IsDigit(_current) || _current == '.' || _current == 'e' || _current == 'E') {
		const char c = _current;
		if (c == '.') {
			may_have_exponent = true;
		} else if (!IsDigit(c)) {
			if (!may_have_exponent) Error("invalid numeric format");
			may_have_exponent = false;
			Collect(c);
			Advance();
			if (_current == '+' || _current == '-') {
				Collect(_current);
				Advance();
			}
			if (!IsDigit(_current)) Error("exponent expected");
		}
		Collect(_current);
		Advance();
	}
	Collect('\0');
	_float_value = static_cast<float>(std::strtod(_text.data(), nullptr));
	return TOK_FLOAT;
}

/* ---- Texts ---- */

int32_t ScrLexer::ReadString(char delimiter, bool verbatim)
{
	_text.clear();
	Advance();
	if (_current == '\0') Error("error parsing the string");
	for (;;) {
		if (_current == delimiter) {
			Advance();
			if (!verbatim || _current != delimiter) break;
			/* Two in a row stand for one. */
		}
		if (_current == '\0') Error("unfinished string");
		if (_current == '\n') {
			if (!verbatim) Error("newline in a constant");
			_current_line++;
		}
		if (_current == '\\' && !verbatim) {
			Advance();
			Collect(ReadEscape());
			continue;
		}
		Collect(_current);
		Advance();
	}

	if (delimiter == '\'') {
		if (_text.empty()) Error("empty constant");
		if (_text.size() > 1) Error("constant too long");
		_integer_value = static_cast<signed char>(_text[0]);
		return TOK_INTEGER;
	}
	_string_value = {_text.data(), _text.size()};
	return TOK_STRING_LITERAL;
}

/** Reads what follows a backslash. */
char ScrLexer::ReadEscape()
{
	const char c = _current;
	if (c == '\0') Error("unfinished string");
	Advance();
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
			if (HexDigit(_current) < 0) Error("hexadecimal number expected");
			uint32_t value = 0;
			for (int32_t i = 0; i < MAX_DIGITS && HexDigit(_current) >= 0; i++, Advance()) {
				value = value * 16 + HexDigit(_current);
			}
			return static_cast<char>(value);
		}
		default: Error("unrecognised escaper char");
	}
}
