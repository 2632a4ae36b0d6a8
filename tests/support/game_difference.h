/** What changed between two states of a game. */
#pragma once

#include <map>
#include <string>

/**
 * The kinds of fields that differ in two texts of `GameState`, without the numbers of objects, as "VEHS subtype" or
 * "tile 5 m3" for tiles of type 5; each with its first change.
 */
std::map<std::string, std::string> FindDifferences(const std::string &before, const std::string &after);
