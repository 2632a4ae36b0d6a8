/**
 * Plain drawings for numbers that no group draws yet: the right size at the right place, and what kind of thing it is.
 */
#pragma once

#include <map>
#include <string>

#include "catalogue.h"
#include "tools/catalogue/table.h"

namespace art {

/** The catalogue of pictures, by number. */
class SpriteTable {
public:
	explicit SpriteTable(const std::string &path);

	struct Run {
		std::string name;
		std::string file;
		std::string size;
		std::string used_by;
		int first = 0;
		int count = 0;
		SetFile holder = SetFile::BASE; ///< the file that needs it first
	};

	/** The run that holds a number in a file, or nullptr. */
	const Run *Find(SetFile file, int number) const;

	/** All runs, in the order of the catalogue. */
	const std::vector<Run> &Runs() const { return this->runs; }

	/** Every number of the extra file with the type of its block. */
	const std::map<int, int> &ExtraNumbers() const { return this->extra_numbers; }

private:
	std::vector<Run> runs;
	std::map<std::pair<SetFile, int>, size_t> by_number; ///< by the first number of a run
	std::map<int, int> extra_numbers;
};

Drawing DrawStandIn(const SpriteTable &table, SetFile file, int number);

} // namespace art
