/** Makes the headers with the constants of texts, pictures and sounds. */
#pragma once

#include <string>

namespace catalogue {

/** Reads the catalogues in `assets` and writes texts.h, sprites.h and sounds.h into `folder`. */
void WriteHeaders(const std::string &assets, const std::string &folder);

}  // namespace catalogue
