/** Reads the tables of assets/ (see table.h). */
#include "tools/catalogue/table.h"

#include <charconv>
#include <fstream>

namespace catalogue {

// Reads text files as lines and tables as rows whose cells are found by column name. Table splits
// each line at its bars, takes the first as the header and gives each Row its Place, which a
// SourceError from a later lookup or ParseNumber puts before its message.
SourceError::SourceError(const Place &place, const std::string &what)
	: std::runtime_error(place.file + ":" + std::to_string(place.line) + ": error: " + what)
{
}

std::vector<std::string> ReadLines(const std::string &path)
{
	std::ifstream in(path, std::ios::binary);
	if (!in) throw SourceError({path, 0}, "can't be read");

	std::vector<std::string> lines;
	for (std::string line; std::getline(in, line);) {
		// Files are read as binary, so the '\r' of a Windows line ending has to go here.
		if (!line.empty() && line.back() == '\r') line.pop_back();
		lines.push_back(line);
	}
	return lines;
}

std::string_view Trim(std::string_view text)
{
	size_t begin = text.find_first_not_of(" \t");
	if (begin == std::string_view::npos) return {};
	return text.substr(begin, text.find_last_not_of(" \t") - begin + 1);
}

uint32_t ParseNumber(std::string_view text, const Place &place)
{
	bool hex = text.starts_with("0x");
	std::string_view digits = hex ? text.substr(2) : text;
	uint32_t value = 0;
	auto [end, status] = std::from_chars(digits.data(), digits.data() + digits.size(), value, hex ? 16 : 10);
	// Empty text, a sign, trailing characters and values beyond 32 bits all end here: "12x" stops
	// before the x.
	if (status != std::errc{} || end != digits.data() + digits.size()) {
		throw SourceError(place, "'" + std::string(text) + "' is not a number");
	}
	return value;
}

const std::string &Row::operator[](std::string_view column) const
{
	auto found = this->columns->find(column);
	if (found == this->columns->end()) throw SourceError(this->place, "no column '" + std::string(column) + "'");
	return this->cells[found->second];
}

static std::vector<std::string> SplitCells(std::string_view line)
{
	std::vector<std::string> cells;
	for (;;) {
		size_t bar = line.find('|');
		cells.emplace_back(Trim(line.substr(0, bar)));
		// Text behind the last bar is a cell too, even if empty: "a||" gives three cells.
		if (bar == std::string_view::npos) return cells;
		line.remove_prefix(bar + 1);
	}
}

Table::Table(const std::string &path)
{
	Place place{path, 0};
	for (const std::string &line : ReadLines(path)) {
		// Counted before blanks and comments are skipped, so places match the file.
		place.line++;
		if (Trim(line).empty() || line[0] == '#') continue;

		std::vector<std::string> cells = SplitCells(line);
		if (this->columns.empty()) {
			for (size_t i = 0; i < cells.size(); i++) this->columns[cells[i]] = i;
			continue;
		}
		if (cells.size() != this->columns.size()) {
			throw SourceError(place, std::to_string(cells.size()) + " cells in a table of " +
										 std::to_string(this->columns.size()) + " columns");
		}
		// The row keeps a pointer to `columns`, so the table must outlive its rows.
		this->rows.emplace_back(this->columns, std::move(cells), place);
	}
	if (this->columns.empty()) throw SourceError(place, "no header line");
}

} // namespace catalogue
