/**
 * Reads the text that tells what is in an add-on: statements, each with a head and items.
 *
 * A statement begins at the left margin. Its items follow a colon or stand on indented lines below, and commas part
 * them, too. Whoever reads the words takes them from front to back; what doesn't fit ends with the line's number.
 */
#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace add_on {

/** Says what is wrong with a text, and in which line. */
class TextError : public std::runtime_error {
public:
	TextError(int line, const std::string &what)
		: std::runtime_error("line " + std::to_string(line) + ": " + what), line(line)
	{
	}

	int line;
};

struct Token {
	enum Kind : uint8_t {
		WORD,
		SIGN,
		STRING, ///< its backslashes and codes still stand in it
		NUMBER,
		DATE, ///< as the day that the game counts
		SIZE, ///< 32x12
	};

	Kind kind;
	std::string text;
	int64_t number = 0; ///< of a size the width
	int height = 0;
	int line = 0;
};

/** A word that stands for a number. */
struct Name {
	std::string_view name;
	int number;
};

/** Words of one line, taken one by one. */
class Words {
public:
	Words() = default;
	explicit Words(int line) : line(line) {}

	void Add(Token token) { this->tokens.push_back(std::move(token)); }

	bool AtEnd() const { return this->next == this->tokens.size(); }
	bool NextIs(Token::Kind kind) const { return !this->AtEnd() && this->tokens[this->next].kind == kind; }
	/** Whether this word or sign is next. */
	bool NextIs(std::string_view text) const;
	/** Whether a sign is still to come. */
	bool Has(std::string_view sign) const;
	/** Takes a word or sign if it is next. */
	bool Take(std::string_view text);
	/** The same for one that must be there. */
	void Expect(std::string_view text);

	/** Takes what must be next; `expected` names it for the writer of the text. */
	const Token &Take(Token::Kind kind, std::string_view expected);
	int64_t Number(int64_t low, int64_t high);
	/** A number that fits into so many bytes; a negative one comes as these bytes hold it. */
	uint32_t Bytes(int bytes);
	int Byte() { return static_cast<int>(this->Bytes(1)); }
	int Word() { return static_cast<int>(this->Bytes(2)); }
	/** The number that a word of a list stands for, or a byte itself. */
	int Named(std::span<const Name> names, std::string_view expected);
	/** Takes "* 8", or nothing for a thing that stands for itself. */
	int Times();

	/** Complains about words that nobody took. */
	void MustEnd() const;
	/** Names the line and the next word. */
	[[noreturn]] void Fail(const std::string &what) const;

	int line = 0;

private:
	std::vector<Token> tokens;
	size_t next = 0;
};

struct Statement {
	Words head;
	std::vector<Words> items;
};

std::vector<Statement> ReadStatements(std::string_view text);

/** The bytes of a string, for labels and raw data: \x0D is a byte, and a backslash takes the meaning off any sign. */
std::string StringBytes(const Token &token);

/**
 * A string as texts of add-ons hold it. {7E} is the code 0x7E of such texts, and the usual ones have names. Texts with
 * characters outside ASCII are marked as UTF-8.
 */
std::string EncodeText(const Token &token);

} // namespace add_on
