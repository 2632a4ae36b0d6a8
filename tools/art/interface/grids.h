/**
 * Pictures written as text: letters in assets/fonts, icons and cursors in assets/icons.
 *
 * In a file, a block is a line with a name and then the rows of its grid; empty lines part the blocks, and a line that
 * begins with ';' is a comment.
 */
#pragma once

#include <map>
#include <string>

#include "picture.h"

namespace art {

/** Grids by name, '.' is nothing, any other character the colour that `colour_of` gives it (0: unknown). */
std::map<std::string, Picture> ReadGrids(const std::string &path, uint8_t (*colour_of)(char));

} // namespace art
