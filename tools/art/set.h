/**
 * Puts all drawings together into the files of a graphics set.
 */
#pragma once

#include <string>

#include "catalogue.h"
#include "standins.h"

namespace art {

/**
 * Runs all groups side by side and gathers what they draw. Throws std::runtime_error when two groups draw the same
 * number.
 */
Sheet DrawAll();

/** Writes the six files and their description; says on stderr what went wrong. */
bool WriteSet(const Sheet &sheet, const SpriteTable &table, const std::string &folder);

} // namespace art
