/**
 * The lexer: turns the text of a script into tokens.
 *
 * It takes the text one character at a time and never looks further ahead. A line end is no token, but the token after
 * it has '\n' as its previous one: that is how the compiler knows where a statement may end.
 */
#pragma once

#include <string_view>

#include "script/scrmem.h"
#include "script/scrtypes.h"

/** A single character stands for itself. */
enum ScrToken : int32_t {
	TOK_END = 0,
	TOK_IDENTIFIER = 258,
	TOK_STRING_LITERAL = 259,
	TOK_INTEGER = 260,
	TOK_FLOAT = 261,
	TOK_DELEGATE = 262,
	TOK_DELETE = 263,
	TOK_EQUAL = 264,
	TOK_NOT_EQUAL = 265,
	TOK_LESS_EQUAL = 266,
	TOK_GREATER_EQUAL = 267,
	TOK_SWITCH = 268,
	TOK_AND = 270,
	TOK_OR = 271,
	TOK_IF = 272,
	TOK_ELSE = 273,
	TOK_WHILE = 274,
	TOK_BREAK = 275,
	TOK_FOR = 276,
	TOK_DO = 277,
	TOK_NULL = 278,
	TOK_FOREACH = 279,
	TOK_IN = 280,
	TOK_NEW_SLOT = 281,
	TOK_LOCAL = 283,
	TOK_CLONE = 284,
	TOK_FUNCTION = 285,
	TOK_RETURN = 286,
	TOK_TYPEOF = 287,
	TOK_PLUS_ASSIGN = 289,
	TOK_MINUS_ASSIGN = 290,
	TOK_CONTINUE = 291,
	TOK_YIELD = 292,
	TOK_TRY = 293,
	TOK_CATCH = 294,
	TOK_THROW = 295,
	TOK_SHIFT_LEFT = 296,
	TOK_SHIFT_RIGHT = 297,
	TOK_RESUME = 298,
	TOK_DOUBLE_COLON = 299,
	TOK_CASE = 300,
	TOK_DEFAULT = 301,
	TOK_THIS = 302,
	TOK_INCREMENT = 303,
	TOK_DECREMENT = 304,
	TOK_PARENT = 305,
	TOK_USHIFT_RIGHT = 306,
	TOK_CLASS = 307,
	TOK_EXTENDS = 308,
	TOK_CONSTRUCTOR = 310,
	TOK_INSTANCEOF = 311,
	TOK_ELLIPSIS = 312,
	TOK_VARGC = 313,
	TOK_VARGV = 314,
	TOK_TRUE = 315,
	TOK_FALSE = 316,
	TOK_MUL_ASSIGN = 317,
	TOK_DIV_ASSIGN = 318,
	TOK_MOD_ASSIGN = 319,
	TOK_ATTR_OPEN = 320,
	TOK_ATTR_CLOSE = 321,
	TOK_STATIC = 322,
	TOK_ENUM = 323,
	TOK_CONST = 324,
};

class ScrLexer {
public:
	ScrLexer(ScrLexerFeed reader, void *reader_pointer, ScrErrorCallback error, void *error_target)
		: reader(reader), reader_pointer(reader_pointer), on_error(error), error_target(error_target)
	{
	}

	/** Reads the first character. */
	void Init() { this->Next(); }

	/** Reads the next token; its value is in the members below. */
	int32_t Lex();

	/** The keyword with this code; null when there is none. */
	static const char *Tok2Str(int32_t token);

	int32_t current_token = -1;
	int32_t previous_token = -1;
	int32_t current_line = 1;
	int32_t last_token_line = 1; ///< the line on which the search for the latest token began
	int32_t current_column = 0;
	std::string_view string_value; ///< good until the next token
	int32_t integer_value = 0;
	float float_value = 0;

private:
	void Next();
	void Advance();
	bool Accept(char wanted);
	int32_t Select(char second, int32_t pair, int32_t single) { return this->Accept(second) ? pair : single; }
	int32_t Found(int32_t token); ///< makes it the current token
	int32_t ReadToken();
	void SkipBlockComment();
	int32_t ReadID();
	static int32_t GetIDType(std::string_view text);
	int32_t ReadNumber();
	int32_t ReadHexadecimal();
	int32_t ReadOctal();
	int32_t ReadFloat();
	int32_t ReadString(char delimiter, bool verbatim);
	char ReadEscape();
	void Collect(char c);
	[[noreturn]] void Error(const char *message);

	const ScrLexerFeed reader;
	void *const reader_pointer;
	const ScrErrorCallback on_error;
	void *const error_target;
	char current = '\0'; ///< not yet consumed; 0 at the end of the text
	scrvector<char> text;
};
