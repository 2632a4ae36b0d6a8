/**
 * How a line of the console is read.
 *
 * Words are parted by blanks; quotes hold them together, and \" is a quote itself. Passwords among them are never
 * shown: every line passes `HidePasswords` before it is printed, logged or kept.
 */
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct TypedWord {
	std::string text;
	size_t begin; ///< where it stands in its line, with its quotes
	size_t end;
};

/** At most 20 words, the last of which is cut to its first character. */
std::vector<TypedWord> SplitCommandLine(std::string_view line);

/**
 * The lines that an alias stands for. In its text ; parts lines, ' is a quote, %A to %Z are single arguments, %+ is all
 * of them, and %! all of them as one. Nothing when it asks for an argument that isn't there.
 */
std::optional<std::vector<std::string>> ExpandAlias(std::string_view cmdline, std::span<const std::string> arguments);

std::string HidePasswords(std::string_view line);
/** The same for the text of an alias. */
std::string HidePasswordsOfAlias(const std::string &cmdline);
