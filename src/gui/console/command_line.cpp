/** Cutting lines into words, and hiding passwords in them. */
#include "gui/console/command_line.h"

#include <algorithm>

#include "gui/console/console_internal.h"
#include "settings/find_setting.h"

namespace {

constexpr size_t MAX_WORDS = 20;
constexpr size_t MAX_LENGTH = 2048; ///< of all words of a line, and of all lines of an alias, with an end for each
constexpr size_t MAX_ALIAS_LINES = 40;

} // namespace

std::vector<TypedWord> SplitCommandLine(std::string_view line)
{
	std::vector<TypedWord> words;
	size_t length = 0;
	bool in_word = false;
	bool in_quotes = false;
	const auto take = [&](size_t at, size_t taken, std::string_view text) {
		if (!in_word) words.push_back({"", at, at});
		in_word = true;
		words.back().text += text;
		words.back().end = at + taken;
		length += text.size();
	};

	for (size_t i = 0; i < line.size() && words.size() < MAX_WORDS && length < MAX_LENGTH; i++) {
		if (line[i] == '"') {
			in_quotes = !in_quotes;
			take(i, 1, "");
		} else if (line.substr(i).starts_with("\\\"") && length + 1 < MAX_LENGTH) {
			take(i, 2, "\"");
			i++;
		} else if (line[i] != ' ' || in_quotes) {
			take(i, 1, line.substr(i, 1));
		} else if (in_word) {
			in_word = false;
			length++;
		}
	}
	return words;
}

namespace {

/** Lines that grow until their room is full. */
class AliasLines {
public:
	void Add(std::string_view text)
	{
		const size_t room = MAX_LENGTH - 1 - this->length;
		this->lines.back() += text.substr(0, room);
		this->length += std::min(text.size(), room);
	}
	void AddQuoted(std::string_view text)
	{
		this->Add("\"");
		this->Add(text);
		this->Add("\"");
	}
	/** False when there may be no more lines. */
	bool BeginLine()
	{
		if (this->lines.size() == MAX_ALIAS_LINES) return false;
		this->lines.emplace_back();
		this->length++;
		return true;
	}
	bool IsFull() const { return this->length >= MAX_LENGTH - 1; }

	std::vector<std::string> lines{""};

private:
	size_t length = 0;
};

/** Adds what stands for a code behind a '%'; false when there is no such argument. */
bool AddArguments(AliasLines &lines, char code, std::span<const std::string> arguments)
{
	if (code == '+') {
		for (const std::string &argument : arguments) {
			lines.AddQuoted(argument);
			lines.Add(" ");
		}
		return true;
	}
	if (code == '!') {
		std::string all;
		for (const std::string &argument : arguments) all += argument + " ";
		lines.AddQuoted(all);
		return true;
	}
	if (code < 'A' || static_cast<size_t>(code - 'A') >= arguments.size()) return false;
	lines.AddQuoted(arguments[code - 'A']);
	return true;
}

} // namespace

std::optional<std::vector<std::string>> ExpandAlias(std::string_view cmdline, std::span<const std::string> arguments)
{
	AliasLines lines;
	for (size_t i = 0; i < cmdline.size() && !lines.IsFull(); i++) {
		switch (cmdline[i]) {
			case '\'': lines.Add("\""); break;
			case ';':
				if (!lines.BeginLine()) return lines.lines;
				i++; // the blank behind it
				break;
			case '%':
				i++;
				if (!AddArguments(lines, i < cmdline.size() ? cmdline[i] : '\0', arguments)) return std::nullopt;
				break;
			default: lines.Add(cmdline.substr(i, 1)); break;
		}
	}
	return lines.lines;
}

/* Passwords. */

namespace {

constexpr char HIDDEN[] = "********";

bool IsControlCharacter(char c) { return static_cast<unsigned char>(c) < ' '; }

/** Which words of a command are secret; 0 is the command itself, and means none. */
struct SecretWords {
	std::string_view command;
	size_t password; ///< that of a setting only if the word before names such a one
	size_t commands; ///< a word that holds commands itself
};
constexpr SecretWords _secret_words[] = {
	{"rcon", 1, 2},
	{"company_pw", 1, 0},
	{"join", 2, 0},
	{"setting", 2, 0},
	{"setting_newgame", 2, 0},
	{"alias", 0, 2},
};

bool IsPasswordSetting(std::string_view name)
{
	const SettingDesc *row = GetSettingFromName(name);
	return row != nullptr ? IsPassword(*row) : name.find("pass") != std::string_view::npos;
}

/**
 * Follows the words of a line through all aliases to the commands that get them. For that each word begins with a mark,
 * a control character that no real line holds.
 */
class PasswordSearch {
public:
	/** Whether a word turned out to be a password. */
	bool IsSecret(size_t word) const { return this->lines_left < 0 || (this->secret_marks >> word & 1) != 0; }
	bool FoundAny() const { return this->lines_left < 0 || this->found_any; }

	static std::string Mark(size_t word, const std::string &text) { return static_cast<char>(word + 1) + text; }

	/** Lines parted as in an alias. */
	void LookAtLines(std::string_view lines)
	{
		for (size_t begin = 0; begin <= lines.size();) {
			const size_t end = std::min(lines.find(';', begin), lines.size());
			this->LookAtLine(lines.substr(begin, end - begin));
			begin = end + 1;
		}
	}

	void LookAtLine(std::string_view line)
	{
		if (this->lines_left < 0 || --this->lines_left < 0) return; // aliases that call each other: all is suspicious
		std::vector<std::string> words;
		for (const TypedWord &word : SplitCommandLine(line)) words.push_back(word.text);
		this->LookAt(words);
	}

	void LookAt(std::span<const std::string> words)
	{
		if (words.empty()) return;
		const std::string name = WithoutMarks(words[0]);
		if (IConsoleCmdGet(name) == nullptr) {
			if (const IConsoleAlias *alias = IConsoleAliasGet(name)) {
				for (const std::string &line :
					ExpandAlias(alias->cmdline, words.subspan(1)).value_or(std::vector<std::string>())) {
					this->LookAtLine(line);
				}
				return;
			}
		}

		const auto row = std::ranges::find(_secret_words, name, &SecretWords::command);
		if (row == std::end(_secret_words)) return;
		if (row->password != 0 && row->password < words.size()) {
			const bool is_setting = name.starts_with("setting");
			if (!is_setting || IsPasswordSetting(WithoutMarks(words[1]))) this->Found(words[row->password]);
		}
		if (row->commands != 0 && row->commands < words.size()) {
			PasswordSearch inner;
			inner.lines_left = this->lines_left;
			inner.LookAtLines(WithoutMarks(words[row->commands]));
			this->lines_left = inner.lines_left;
			if (inner.FoundAny()) this->Found(words[row->commands]);
		}
	}

private:
	static std::string WithoutMarks(std::string text)
	{
		std::erase_if(text, IsControlCharacter);
		return text;
	}

	void Found(const std::string &word)
	{
		for (const char c : word) {
			if (IsControlCharacter(c) && c != 0) this->secret_marks |= 1u << (c - 1);
		}
		const std::string text = WithoutMarks(word);
		this->found_any |= !text.empty() && text[0] != '%'; // an alias only passes it on
	}

	int lines_left = 200;
	uint32_t secret_marks = 0;
	bool found_any = false;
};

} // namespace

std::string HidePasswords(std::string_view line)
{
	std::string shown(line);
	std::ranges::replace_if(shown, IsControlCharacter, ' ');
	const std::vector<TypedWord> words = SplitCommandLine(shown);
	std::vector<std::string> marked;
	for (const TypedWord &word : words) marked.push_back(PasswordSearch::Mark(marked.size(), word.text));
	PasswordSearch search;
	search.LookAt(marked);

	for (size_t i = words.size(); i-- > 1;) {
		if (search.IsSecret(i)) shown.replace(words[i].begin, words[i].end - words[i].begin, HIDDEN);
	}
	return shown;
}

std::string HidePasswordsOfAlias(const std::string &cmdline)
{
	PasswordSearch search;
	search.LookAtLines(cmdline);
	return search.FoundAny() ? HIDDEN : cmdline;
}
