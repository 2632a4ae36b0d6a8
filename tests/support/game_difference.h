/** What changed between two states of a game. */
#pragma once

#include <string>
#include <vector>

struct Difference {
	std::string kind; ///< the field without numbers of objects, as "VEHS subtype", or "tile 5 m3" for tiles of type 5
	std::string field;
	std::string before; ///< "nothing" for a field that wasn't there
	std::string after;
};

/** Between two texts of `GameState`. */
std::vector<Difference> FindDifferences(const std::string &before, const std::string &after);
