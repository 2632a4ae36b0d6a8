/** Reads a language file (see language.h). */
#include "tools/catalogue/language.h"

#include <algorithm>

namespace catalogue {

LanguageFile::LanguageFile(const std::string &path) : path(path)
{
	Place place{path, 0};
	// Blank lines and remarks are counted too, so that an error names the line an editor shows.
	for (const std::string &line : ReadLines(path)) {
		place.line++;
		if (Trim(line).empty() || line[0] == '#') continue;

		size_t colon = line.find(':');
		// Only the first colon divides; later ones belong to the wording.
		if (colon == std::string::npos) throw SourceError(place, "a line is NAME : wording");
		std::string_view text = std::string_view(line).substr(colon + 1);
		// For an empty wording `find_first_not_of` gives npos, and the minimum keeps the cut
		// within the text.
		text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size())); // a space at the end counts
		Wording wording{
			.name = std::string(Trim(std::string_view(line).substr(0, colon))),
			.text = std::string(text),
			.place = place,
		};
		if (!wording.name.starts_with("TXT_")) {
			if (!this->traits.emplace(wording.name, wording).second)
				throw SourceError(place, wording.name + " is there twice");
			continue;
		}
		if (wording.name.back() == ']') {
			size_t bracket = wording.name.find('[');
			if (bracket == std::string::npos) throw SourceError(place, "a form for a case is NAME[case] : wording");
			// The 2 stands for both brackets: `TXT_A[dative]` has 13 characters with `[` at 5,
			// which leaves 6 for `dative`. It is read before the name is cut to `TXT_A`.
			wording.case_name = wording.name.substr(bracket + 1, wording.name.size() - bracket - 2);
			wording.name.resize(bracket);
		}
		this->wordings.push_back(std::move(wording));
	}
}

} // namespace catalogue
