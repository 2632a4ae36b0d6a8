/**
 * The catalogue of texts: which number each name has.
 *
 * Invariant: no two texts share a number, and a text that language files word lies where the game looks for texts of a
 * language pack.
 */
#pragma once

#include "tools/catalogue/table.h"

namespace catalogue {

/** A text, or a run of texts with one name. */
struct Text {
	std::string name;
	std::string group; ///< "error" for TXT_ERROR_...: those that share a header
	uint16_t number = 0;
	uint16_t count = 1;     ///< length of the run
	bool made = false;      ///< the game writes it itself: language files have no wording
	std::string parameters; ///< what code sets before it shows the text
	std::string shown;      ///< where players meet it
	Place place;
};

class TextCatalogue {
public:
	/** Reads texts.txt and gives every text its number. */
	explicit TextCatalogue(const std::string &path);

	/** The text of that name, or nullptr. */
	const Text *Find(std::string_view name) const;

	std::vector<Text> texts; ///< in the order of the file

private:
	std::map<std::string, size_t, std::less<>> by_name;
};

} // namespace catalogue
