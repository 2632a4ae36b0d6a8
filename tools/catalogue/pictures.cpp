/** Looks up pictures by name. */
#include "tools/catalogue/pictures.h"

namespace catalogue {

// Reads sprites.txt into a map from each picture's name to the count of its run, against which
// Code checks the cells of other tables.
Pictures::Pictures(const std::string &assets) : table(assets + "/sprites.txt")
{
	for (const Row &row : this->table.rows) this->counts.emplace(row["name"], row.Number("count"));
}

std::string Pictures::Code(const Row &row, std::string_view column) const
{
	const std::string &cell = row[column];
	if (cell == "-") return "0";
	const size_t plus = cell.find('+');
	// A bare name means place 0; `name+2` needs a count of at least 3.
	const uint32_t place = plus == std::string::npos ? 0 : ParseNumber(cell.substr(plus + 1), row.place);
	const auto found = this->counts.find(cell.substr(0, plus));
	if (found == this->counts.end() || place >= found->second)
		throw SourceError(row.place, "there is no picture " + cell);
	return cell;
}

} // namespace catalogue
