/**
 * Reads the tables of assets/.
 *
 * A table is a text with a header line; columns are parted by '|' and padded at will, and a line that begins with '#'
 * is a comment. Every complaint names file and line in the way compilers do, so that an editor leads to it.
 */
#pragma once

#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace catalogue {

/** Where something stands in the sources. */
struct Place {
	std::string file;
	int line = 0;
};

/** A fault in the sources, told as "file:line: error: what". */
struct SourceError : std::runtime_error {
	SourceError(const Place &place, const std::string &what);
};

/** A text file as lines; fails when it can't be read. */
std::vector<std::string> ReadLines(const std::string &path);

/** A text without the blanks around it. */
std::string_view Trim(std::string_view text);

/** A whole number, decimal or 0x...; anything else is a fault at that place. */
uint32_t ParseNumber(std::string_view text, const Place &place);

/** One line of a table; cells are asked for by the name of their column. */
class Row {
public:
	Row(const std::map<std::string, size_t, std::less<>> &columns, std::vector<std::string> cells, Place place)
		: place(std::move(place)), columns(&columns), cells(std::move(cells))
	{
	}

	const std::string &operator[](std::string_view column) const;
	uint32_t Number(std::string_view column) const { return ParseNumber((*this)[column], this->place); }

	Place place;

private:
	const std::map<std::string, size_t, std::less<>> *columns;
	std::vector<std::string> cells;
};

/** A whole table. */
class Table {
public:
	explicit Table(const std::string &path);
	Table(const Table &) = delete;

	std::vector<Row> rows;

private:
	std::map<std::string, size_t, std::less<>> columns;
};

} // namespace catalogue
