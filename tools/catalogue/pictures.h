/**
 * Which pictures there are: tables that name one are checked when they are read.
 */
#pragma once

#include "tools/catalogue/table.h"

namespace catalogue {

class Pictures {
public:
	explicit Pictures(const std::string &assets);

	/** `-`, a name, or a name and its place in the run, as the game's code says it. */
	std::string Code(const Row &row, std::string_view column) const;

private:
	Table table;
	std::map<std::string, uint32_t, std::less<>> counts;
};

} // namespace catalogue
