/**
 * Reads a language file: what the language is like, and the wording of every text.
 */
#pragma once

#include "tools/catalogue/table.h"

namespace catalogue {

/** One line of a language file. */
struct Wording {
	std::string name;      ///< of the text; one text of a run has its place behind it, as in NAME+5
	std::string case_name; ///< grammatical case of this form, as in NAME[genitive]; empty for the usual form
	std::string text;      ///< with its codes in braces
	Place place;
};

struct LanguageFile {
	explicit LanguageFile(const std::string &path);

	std::string path;
	std::map<std::string, Wording, std::less<>> traits; ///< "plural rule" and the like
	std::vector<Wording> wordings;
};

} // namespace catalogue
