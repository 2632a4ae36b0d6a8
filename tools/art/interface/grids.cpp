/*
 * Collects the rows of a block until an empty line or the end of the file closes it, then checks
 * them and turns them into a Picture stored under the block's name.
 */
#include "grids.h"

#include <vector>

#include "tools/catalogue/table.h"

namespace art {

std::map<std::string, Picture> ReadGrids(const std::string &path, uint8_t (*colour_of)(char))
{
	std::map<std::string, Picture> grids;
	catalogue::Place place{path, 0};
	std::string name;
	std::vector<std::string> rows;
	// A name without rows, or several empty lines in a row, adds nothing; a name used twice keeps
	// the later grid.
	const auto finish = [&] {
		if (rows.empty()) return;
		Picture grid(static_cast<int>(rows[0].size()), static_cast<int>(rows.size()));
		for (int row = 0; row < grid.height; row++) {
			if (rows[row].size() != rows[0].size())
				throw catalogue::SourceError(place, "'" + name + "' has rows of different length");
			for (int column = 0; column < grid.width; column++) {
				const char c = rows[row][column];
				const uint8_t colour = c == '.' ? 0 : colour_of(c);
				if (colour == 0 && c != '.')
					throw catalogue::SourceError(place, std::string("'") + c + "' is no colour");
				grid.Set(column, row, colour);
			}
		}
		grids[name] = std::move(grid);
		rows.clear();
	};
	bool in_block = false;
	for (const std::string &line : catalogue::ReadLines(path)) {
		place.line++;
		if (line.empty()) {
			finish();
			in_block = false;
		} else if (line[0] == ';' && !in_block) {
			// Comments count only between blocks; inside one such a line is a row.
			continue;
		} else if (!in_block) {
			name = line;
			in_block = true;
		} else {
			rows.push_back(line);
		}
	}
	finish();
	return grids;
}

} // namespace art
