/**
 * Which files hold the running game: that from which it was loaded, and those to which it was saved. Nobody needs to be
 * asked before they are replaced.
 */
#pragma once

#include <set>
#include <string>

inline std::set<std::string> _files_of_game; ///< their paths
